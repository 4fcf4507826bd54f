/*
 * Lays out a bar from a tone, a scale and its texts, and hands the spoken texts to the read-out
 * hook. `ActionBar` decides how title, second line and button share the width, and it filters the
 * taps. `BarButton` draws the button in one of two looks and knows nothing of that filter.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { TableText } from '../../table/match/tableText';
import { AppGradient } from '../../ui/AppGradient';
import { useEarlyTapCheck } from '../../ui/doubleTap';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { useReadOut } from '../../ui/useReadOut';
import type { BarTexts } from './barTexts';
import { LineText } from './LineText';
import type { SocialTone } from './tones';

export interface ActionBarButton {
  label: string;
  /**
   * If left out, the button gets the primary look, since the code tests only for `ghost`.
   */
  kind?: 'primary' | 'ghost';
  /**
   * Not shown while the title may take two lines.
   */
  icon?: ReactNode;
  disabled?: boolean;
  /** Spoken instead of the label */
  aria?: string;
  /**
   * Not called for a tap that comes too soon after the label has changed.
   */
  onPress: () => void;
}

interface ActionBarProps extends BarTexts {
  tone: SocialTone;
  scale?: number;
  left?: ReactNode;
  /**
   * Without a button, the padding on the right grows from 6 to 14 to match the left.
   */
  button?: ActionBarButton | null;
  /** Whether the bar has little width. If it has a button, the title can then take two lines, and `sub` is left out. */
  narrow?: boolean;
}

/** Shows what the player can do now or what is going on, with at most one button. */
export function ActionBar({
  tone,
  scale = 1,
  title,
  sub,
  spokenText,
  spokenTextBelow,
  left,
  button,
  narrow,
}: ActionBarProps) {
  useReadOut(spokenText);
  useReadOut(spokenTextBelow);
  // `narrow` has no effect by itself. Without a button, the title stays on one line and shrinks to
  // fit, and `sub` is still shown.
  const wraps = Boolean(narrow && button);
  // Ignore a tap right after the button has changed. After a response, another button may appear in the same place, and
  // the second tap of a double tap isn't meant for it.
  const isEarlyTap = useEarlyTapCheck(button?.label);
  // At a scale of 1.2, a light bar is at least 60 high and a dark one 67.2.
  const bar = {
    minHeight: (tone.dark ? 56 : 50) * scale,
    borderRadius: (tone.dark ? 18 : 17) * scale,
    paddingVertical: 5 * scale,
    paddingLeft: 14 * scale,
    paddingRight: (button ? 6 : 14) * scale,
    gap: (wraps ? 6 : 10) * scale,
    backgroundColor: tone.bar,
    borderColor: tone.barBorder,
  };
  // `icon` and `onPress` must come after the spread of `button`, because they replace its values.
  // If the spread came last, the button's own `onPress` would win and early taps would get
  // through.
  return (
    <View style={[styles.bar, bar, !tone.dark && styles.lifted]}>
      {left}
      <View style={styles.texts}>
        <LineText
          size={12.5 * scale}
          numberOfLines={wraps ? 2 : 1}
          adjustsFontSizeToFit={!wraps}
          style={[styles.heavy, { color: tone.text }]}
        >
          {title}
        </LineText>
        {sub && !wraps ? (
          <LineText size={11 * scale} adjustsFontSizeToFit style={[styles.sub, { color: tone.barSub }]}>
            {sub}
          </LineText>
        ) : null}
      </View>
      {button ? (
        <BarButton
          tone={tone}
          scale={scale}
          side={wraps ? 9 : 14}
          {...button}
          icon={wraps ? null : button.icon}
          onPress={() => void (isEarlyTap() || button.onPress())}
        />
      ) : null}
    </View>
  );
}

interface BarButtonProps extends ActionBarButton {
  tone: SocialTone;
  scale: number;
  /** Space at each end of the button */
  side: number;
}

/**
 * `onPress` is the wrapper made in `ActionBar`, not the caller's handler.
 */
function BarButton({ tone, scale, side, label, kind, icon, disabled = false, aria, onPress }: BarButtonProps) {
  const ghost = kind === 'ghost';
  // The height never falls below 44. At scale 1 both tones are raised to it, from 40 and 38. A
  // dark button starts to grow above a scale of 1.1 and is 60 high at 1.5.
  const buttonStyle = {
    height: Math.max(44, (tone.dark ? 40 : 38) * scale),
    borderRadius: (tone.dark ? 14 : 13) * scale,
    paddingHorizontal: side * scale,
    gap: 6 * scale,
  };
  // Shared by both looks, which differ in what is drawn around it: a bordered view for `ghost`, a
  // gradient for the primary button.
  const content = (
    <>
      {icon}
      <TableText
        size={(ghost ? 13 : 13.5) * scale}
        style={[styles.heavy, { color: ghost ? tone.ghostText : '#FFFFFF' }]}
      >
        {label}
      </TableText>
    </>
  );
  // Being disabled takes precedence over being pressed, so a disabled button keeps an opacity of
  // 0.5 under the finger.
  return (
    <MultiTouchButton
      accessibilityRole="button"
      accessibilityLabel={aria ?? label}
      aria-disabled={disabled}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => ({ opacity: disabled ? 0.5 : pressed ? 0.8 : 1 })}
    >
      {ghost ? (
        <View
          style={[
            styles.button,
            buttonStyle,
            styles.ghost,
            { backgroundColor: tone.ghostBg, borderColor: tone.ghostBorder },
          ]}
        >
          {content}
        </View>
      ) : (
        <AppGradient
          colors={tone.primary}
          locations={[0, 0.58, 1]}
          style={[styles.button, buttonStyle, { boxShadow: `0 4px 10px ${tone.primaryShadow}` }]}
        >
          {content}
        </AppGradient>
      )}
    </MultiTouchButton>
  );
}

/**
 * Fixed values only. Those that depend on the tone or the scale are added where the styles are
 * used.
 */
const styles = StyleSheet.create({
  bar: { flexGrow: 1, flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  lifted: { boxShadow: '0 4px 12px rgba(27,42,74,0.08)' },
  texts: { flex: 1, minWidth: 0, gap: 1 },
  heavy: { fontWeight: '900' },
  sub: { fontWeight: '700' },
  button: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  ghost: { borderWidth: 1 },
});
