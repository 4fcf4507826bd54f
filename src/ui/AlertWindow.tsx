/*
 * Draws a dialog as a backdrop and a card inside a layer that fades as a whole. A tap on the
 * backdrop goes to `dismissAlertIfAllowed` and a tap on a button to `closeAlert`, but neither
 * starts the fade here: that depends on `open` alone. When `open` turns false, the layer stays
 * mounted, fades, and calls `onClosed` once the fade time has passed. The layer lives on when one
 * alert follows another, while the card is created anew for each alert id and plays its own
 * entrance.
 */
import { type ReactNode, useEffect } from 'react';
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { type AlertButton, type AlertRecord, closeAlert, dismissAlertIfAllowed } from '../core/alert';
import { AppGradient } from './AppGradient';
import { notTabbable } from './aria';
import { FitText } from './FitText';
import { MultiTouchButton, SheetBackdrop } from './MultiTouchButton';
import { useDecorReduced } from './reducedMotion';
import { colors, radii, spacing } from './theme';

/**
 * Used for the fade and for the timer that reports its end. If the two differed, `onClosed` would
 * come in the middle of the fade or leave an invisible layer blocking touches for longer.
 */
const FADE_MS = 160;

interface AlertWindowProps {
  alert: AlertRecord;
  /** Whether the dialog replaced another one. The backdrop is then already visible, so only the card fades in. */
  chained: boolean;
  /**
   * False starts the fade out. The alert has to be passed on until `onClosed`, since its card is
   * still drawn meanwhile.
   */
  open: boolean;
  onClosed: () => void;
}

/** The content of a dialog's window: the backdrop and the card. */
export const AlertWindow = ({ alert, chained, open, onClosed }: AlertWindowProps) => (
  <AlertLayer open={open} onClosed={onClosed}>
    <SheetBackdrop
      {...notTabbable}
      importantForAccessibility="no"
      style={styles.backdrop}
      onPress={() => dismissAlertIfAllowed(alert, 'backdrop')}
    />
    <AlertCard key={alert.id} alert={alert} chained={chained} />
  </AlertLayer>
);

interface AlertLayerProps {
  open: boolean;
  onClosed: () => void;
  children: ReactNode;
}

/**
 * Fades a dialog in and out. It still blocks touches while it fades out, because the player may tap its button twice.
 */
function AlertLayer({ open, onClosed, children }: AlertLayerProps) {
  const reduced = useDecorReduced();
  // With reduced motion the layer starts out fully visible, so there is no first frame at opacity
  // 0.
  const opacity = useSharedValue(reduced ? 1 : 0);
  useEffect(() => {
    // `Number(open)` is the target opacity: 1 when open, 0 when closing.
    opacity.value = reduced ? Number(open) : withTiming(Number(open), { duration: FADE_MS });
    if (open) return;
    // A timer and not the animation's callback, because reduced motion has no animation to wait
    // for. The opacity then drops to 0 at once, but the layer still blocks touches for the full
    // 160 ms.
    const timer = setTimeout(onClosed, FADE_MS);
    // A dialog that opens during the fade cancels the report, so the window is not closed under
    // it. A new `onClosed` function also restarts the wait, so the parent should pass a stable
    // one.
    return () => clearTimeout(timer);
  }, [open, onClosed, reduced, opacity]);
  const fading = useAnimatedStyle(() => ({ opacity: opacity.value }));
  return <Animated.View style={[styles.layer, fading]}>{children}</Animated.View>;
}

function AlertCard({ alert, chained }: { alert: AlertRecord; chained: boolean }) {
  // The card keeps 20 points free on each side and is at most 340 wide: a window of 360 gives 320,
  // one of 400 gives 340.
  const { width, height } = useWindowDimensions();
  const { title, message, buttons } = alert;
  // One destructive button is enough to colour the strip at the top, even if it is not the primary
  // one.
  const destructive = buttons.some(({ style }) => style === 'destructive');
  // The last button that does not cancel is highlighted: of "Vazgeç" and "Öde", it is "Öde". If
  // there are only cancel buttons, this is undefined and none stands out.
  const primary = buttons.findLast(({ style }) => style !== 'cancel');
  const inRow = buttons.length <= 2;

  return (
    <Animated.View
      accessibilityViewIsModal
      aria-modal
      role="alertdialog"
      style={[styles.card, { width: Math.min(340, width - 40), maxHeight: height - 48 }, useAppearance(chained)]}
    >
      <AppGradient colors={[colors.primaryDark, colors.primaryDarker]} style={styles.face}>
        <View style={[styles.accent, destructive && styles.danger]} />
        {title !== '' && (
          <Text accessibilityRole="header" style={styles.title}>
            {title}
          </Text>
        )}
        {message !== '' && (
          <ScrollView style={styles.messageBox} alwaysBounceVertical={false}>
            <Text style={styles.message}>{message}</Text>
          </ScrollView>
        )}
        <View style={inRow ? styles.row : styles.column}>
          {buttons.map((button, index) => (
            <AlertChoice
              key={index}
              button={button}
              primary={button === primary}
              wide={!inRow}
              onPress={() => closeAlert(alert, button)}
            />
          ))}
        </View>
      </AppGradient>
    </Animated.View>
  );
}

/**
 * Scales the card in. The first dialog fades in together with its layer. When another dialog replaces it, the layer is
 * already visible, so the new card has to fade in by itself.
 */
function useAppearance(chained: boolean) {
  // Progress from 0 to 1 scales the card from 0.94 to 1, so halfway it is at 0.97. With reduced
  // motion it starts at 1, and the card stands still.
  const reduced = useDecorReduced();
  const progress = useSharedValue(reduced ? 1 : 0);
  useEffect(() => {
    progress.value = reduced ? 1 : withTiming(1, { duration: 170 });
  }, [progress, reduced]);
  return useAnimatedStyle(() => ({
    opacity: chained ? progress.value : 1,
    transform: [{ scale: 0.94 + 0.06 * progress.value }],
  }));
}

interface AlertChoiceProps {
  button: AlertButton;
  primary: boolean;
  wide: boolean;
  onPress: () => void;
}

/**
 * The primary button is filled, in the danger colour if it is destructive. A destructive button
 * that is not primary keeps the plain fill and shows its nature by a red label and edge. An empty
 * text falls back to "Tamam".
 */
function AlertChoice({ button, primary, wide, onPress }: AlertChoiceProps) {
  const destructive = button.style === 'destructive';
  const fill = primary ? (destructive ? styles.danger : styles.accentFill) : styles.plain;
  const label = primary
    ? { color: destructive ? '#FFFFFF' : colors.primaryDarker }
    : { color: destructive ? '#FCA5A5' : '#FFFFFF' };
  return (
    <MultiTouchButton
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        !wide && styles.share,
        fill,
        !primary && destructive && styles.dangerEdge,
        pressed && styles.pressed,
      ]}
    >
      <FitText style={[styles.buttonText, label]}>{button.text || 'Tamam'}</FitText>
    </MultiTouchButton>
  );
}

/**
 * `messageBox` and `face` may shrink, so a long message scrolls within the card's maximum height
 * and the buttons stay in sight. `column` is reversed, which puts the last button on top.
 * `dangerEdge` sets only a colour and relies on the border width of `plain`.
 */
const styles = StyleSheet.create({
  layer: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: colors.overlay },
  card: {
    borderRadius: radii.xl,
    shadowColor: '#000000',
    shadowOffset: { width: 0, height: 14 },
    shadowOpacity: 0.35,
    shadowRadius: 30,
    elevation: 14,
  },
  face: {
    flexShrink: 1,
    alignItems: 'center',
    gap: 10,
    padding: spacing.lg,
    paddingTop: 14,
    borderRadius: radii.xl,
    borderWidth: 1,
    borderColor: 'rgba(245, 165, 36, 0.32)',
  },
  accent: { width: 36, height: 4, borderRadius: 2, marginBottom: spacing.xs, backgroundColor: colors.accent },
  accentFill: { backgroundColor: colors.accent },
  danger: { backgroundColor: colors.danger },
  title: { color: '#FFFFFF', fontSize: 18, lineHeight: 24, fontWeight: '700', textAlign: 'center' },
  messageBox: { flexGrow: 0, flexShrink: 1, alignSelf: 'stretch' },
  message: { color: 'rgba(255, 255, 255, 0.78)', fontSize: 14, lineHeight: 21, textAlign: 'center' },
  row: { flexDirection: 'row', alignSelf: 'stretch', gap: 10, marginTop: spacing.sm },
  column: { flexDirection: 'column-reverse', alignSelf: 'stretch', gap: spacing.sm, marginTop: spacing.sm },
  button: {
    minHeight: 46,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: spacing.md,
    borderRadius: radii.md,
  },
  share: { flex: 1 },
  plain: { backgroundColor: 'rgba(255, 255, 255, 0.08)', borderWidth: 1, borderColor: 'rgba(255, 255, 255, 0.14)' },
  dangerEdge: { borderColor: 'rgba(239, 68, 68, 0.7)' },
  pressed: { opacity: 0.82, transform: [{ scale: 0.98 }] },
  buttonText: { fontSize: 15, fontWeight: '700' },
});
