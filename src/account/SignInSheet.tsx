/*
 * Shows the sign-in sheet, either as the gate of the app or as a screen that slides over another
 * one. A press on a provider button goes to `useSignIn`, which runs one sign-in at a time and ends
 * with an error in the sheet or an outcome. An outcome makes `useSheetMotion` slide the sheet out,
 * leave the screen and only then show a notice. The gate gets no navigation, so `close` does
 * nothing there and a successful sign-in records no outcome. The remaining components draw the
 * logo, the buttons and the error.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { ActivityIndicator, ScrollView, StatusBar, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  FadeInUp,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle, Path } from 'react-native-svg';
import { scheduleOnRN } from 'react-native-worklets';
import { AppAlert } from '../core/alert';
import { prepareGoogle } from '../core/service/outsideSignIn';
import { playUiSfx } from '../core/sounds';
import { useAppStore } from '../core/store';
import { AppGradient } from '../ui/AppGradient';
import { AppLogo, ScalePress } from '../ui/Buttons';
import { column } from '../ui/column';
import { useAppSafeArea } from '../ui/insets';
import { goBackOrToMain } from '../ui/PageHeader';
import { Pressable } from '../ui/Pressable';
import { useDecorReduced } from '../ui/reducedMotion';
import { useWhileFocused } from '../ui/screenFocus';
import { applySpringToAnimation, withSpring } from '../ui/spring';
import { TapShield } from '../ui/TapShield';
import { colors, radii, spacing } from '../ui/theme';
import { useReadOut } from '../ui/useReadOut';
import { gateStyles } from './gateStyles';
import { LegalLink } from './LegalLink';
import type { SignInProvider, SignInResult } from './signIn';
import { loginAsGuest, loginErrorText, loginWithSocial, PROVIDER_LABEL } from './signIn';

/**
 * Shared by the title and the error line, so both come in with the same spring.
 */
const COME_IN = applySpringToAnimation(FadeInUp, { stiffness: 100, damping: 14 });

/** Usable window height below which the sheet is more compact, to show the terms at its end without scrolling. */
const SHORT_WINDOW_HEIGHT = 680;

/**
 * The part of the navigator that the sheet needs. `isFocused` is called here, and the whole object
 * is handed to `goBackOrToMain`.
 */
interface SheetNavigation {
  isFocused(): boolean;
  canGoBack(): boolean;
  goBack(): void;
  navigate(route: 'Main'): void;
}

interface LoginSheetProps {
  /** Whether the sheet is the sign-in gate of the app, which can't be closed. */
  required?: boolean;
  /**
   * Without it the sheet can't close, even if `required` is false.
   */
  navigation?: SheetNavigation;
  route?: { params?: { message?: string; reason?: string } };
}

/** Signs a player in, or links Google or Facebook to the account that is signed in. */
export function LoginSheet({ required = false, navigation, route }: LoginSheetProps) {
  const { height } = useWindowDimensions();
  const insets = useAppSafeArea();
  // Read only once: a guest who links the account becomes a member, and the texts must not change while the sheet
  // closes.
  const [{ isAuthenticated, user }] = useState(() => useAppStore.getState());
  // The gate never counts as linking, even if the store holds a signed-in account. It therefore
  // greets the player and offers the guest button.
  const linking = !required && isAuthenticated;
  // With a height of 700 and insets of 30 and 24, 646 is left, so the sheet is compact. A height
  // of 800 leaves 746 and the normal layout.
  const short = height - insets.top - insets.bottom < SHORT_WINDOW_HEIGHT;
  // Leaves a gap of 12 below the top inset: 700 - 30 - 12 = 658.
  const maxHeight = height - insets.top - 12;
  // On a short window the gate gets the same minimum and maximum, so it takes all the height it
  // may. Otherwise the minimum is a share of the window: at a height of 800, 720 for the gate and
  // 624 for a sheet that can be closed.
  const minHeight = short && required ? maxHeight : height * (required ? 0.9 : 0.78);

  // Withholding the navigation from the gate is what turns its `close` into a no-op.
  const { backdropStyle, sheetStyle, close } = useSheetMotion(required ? undefined : navigation);
  const { running, error, run } = useSignIn(required, close);
  const texts = sheetTexts(linking, Boolean(user.isGuest), route?.params?.message);

  // A tap on the strip above the sheet closes it. The strip is hidden from screen readers because
  // the labelled ✕ button does the same.
  return (
    <View style={styles.screen}>
      <StatusBar barStyle="light-content" />
      <Animated.View style={[StyleSheet.absoluteFill, backdropStyle]}>
        <AppGradient colors={['rgba(18,28,51,0.72)', 'rgba(18,28,51,0.94)']} style={StyleSheet.absoluteFill} />
      </Animated.View>
      {!required && (
        <Pressable
          accessibilityElementsHidden
          importantForAccessibility="no"
          style={[styles.backdropStrip, { height: insets.top + 28 }]}
          onPress={() => close()}
        />
      )}
      <Animated.View
        style={[
          styles.sheet,
          // Up to `maxHeight`, the sheet grows with the font size, to keep the buttons visible.
          { minHeight, maxHeight, paddingBottom: Math.max(12, insets.bottom) },
          sheetStyle,
        ]}
      >
        <View style={styles.handle} />
        {!required && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="Kapat"
            style={styles.close}
            hitSlop={8}
            onPress={() => close()}
          >
            <Text style={styles.closeText}>✕</Text>
          </Pressable>
        )}
        <FittingScroll short={short}>
          <FloatingLogo width={short ? 72 : 128} />
          <Animated.Text entering={COME_IN} style={gateStyles.title}>
            {texts.title}
          </Animated.Text>
          {/* Errors replace the lead text. Below the buttons, a small phone has hardly any space for them. */}
          {error === null ? (
            <Text style={gateStyles.lead}>{texts.lead}</Text>
          ) : (
            <ErrorLine key={error.count} text={error.text} />
          )}
          {linking && user.isGuest ? (
            <Text style={[gateStyles.hint, styles.centred]}>
              {`${user.name} sen değilsen önce çıkış yap; yoksa bu hesap kalıcı olarak seninkine bağlanır.`}
            </Text>
          ) : null}

          <View style={styles.providers}>
            <ProviderButton provider="google" label="Google ile giriş" running={running} onPress={run} />
            <ProviderButton provider="facebook" label="Facebook ile giriş" running={running} onPress={run} />
            {!linking && (
              <>
                <View style={styles.divider}>
                  <View style={styles.line} />
                  <Text style={gateStyles.hint}>ya da</Text>
                  <View style={styles.line} />
                </View>
                <ProviderButton
                  provider="guest"
                  label="Misafir olarak devam et"
                  hint="Hemen oyna · satın alma kapalı · sonra hesabını bağlayabilirsin"
                  running={running}
                  onPress={run}
                />
              </>
            )}
          </View>

          <Text style={[gateStyles.hint, styles.centred]}>
            Devam ederek <LegalLink page="terms">Kullanım Şartları</LegalLink>'nı kabul etmiş olursun. Kişisel verilerin{' '}
            <LegalLink page="privacy">Gizlilik Politikası ve KVKK Aydınlatma Metni</LegalLink>'ne göre işlenir.
          </Text>
        </FittingScroll>
      </Animated.View>
      {/* While the sheet slides up, a finger aimed at one button may hit the one below it. */}
      <TapShield />
    </View>
  );
}

/**
 * Picks the title and lead for three cases: not linking, a member linking another provider, and a
 * guest. `message` is used only for the guest.
 */
function sheetTexts(linking: boolean, isGuest: boolean, message?: string) {
  if (!linking) {
    return {
      title: 'Hoş geldin',
      lead: 'Google ya da Facebook ile giriş yap, istersen misafir olarak hemen oyna.',
    };
  }
  if (!isGuest) {
    return {
      title: 'Hesabını bağla',
      lead: "Hesabını Google ya da Facebook'a bağla; bir sonraki girişte onunla devam et.",
    };
  }
  // `||` also replaces an empty message with the default text, which `??` would not.
  return {
    title: 'Hesabını kaydet',
    lead:
      message ||
      'Mesaj, arama, Keşfet, takip, hediye ve satın alma için Google ya da Facebook ile giriş yap. Misafir hesabındaki çip ve seviyen yeni hesabına taşınır.',
  };
}

/** Returns the message to show after the sheet has closed, or null if none is needed. */
export function outcomeNotice(provider: SignInProvider, result: SignInResult, wasGuest: boolean): string | null {
  // Continuing as a guest links nothing, so there is nothing to explain.
  if (provider === 'guest') return null;
  const label = PROVIDER_LABEL[provider];
  // Checked before `switched`, so a result with both flags set is reported as linked.
  if (result.linked) {
    return `Hesabın ${label} hesabına bağlandı. Çip ve seviyen korundu, artık satın alma yapabilirsin.`;
  }
  // Only someone who was a guest has a guest account to be told about. A member who switches gets
  // no notice.
  if (result.switched && wasGuest) {
    return `Bu ${label} hesabı zaten kayıtlıydı, o hesaba geçtin. Misafir hesabına bu telefonda "Misafir olarak devam et" ile dönebilirsin.`;
  }
  return null;
}

/**
 * Runs the sign-ins and holds what the sheet shows about them. A success doesn't close the sheet
 * directly: it stores an outcome, and the effect below acts on it once the screen has focus.
 */
function useSignIn(required: boolean, close: (then?: () => void) => void) {
  // The provider being signed in with, or null. It drives the spinner and disables the buttons.
  const [running, setRunning] = useState<SignInProvider | null>(null);
  // `count` becomes the React key of the error line. A different key mounts a new line, which
  // shakes and sounds again even if the text is the same.
  const [error, setError] = useState<{ text: string; count: number } | null>(null);
  // Null means that no sign-in has succeeded yet, while `{ notice: null }` means that one has and
  // the sheet should close without a notice.
  const [outcome, setOutcome] = useState<{ notice: string | null } | null>(null);
  // A ref changes at once, whereas `running` changes only with the next render. Two quick taps
  // could both see `running` as null.
  const busy = useRef(false);
  const mounted = useMounted();

  useEffect(() => prepareGoogle(), []);
  // If another screen covers the sheet by now, the sheet closes when the player returns to it.
  useWhileFocused(() => {
    // The notice is passed to `close` so that it appears after the sheet has gone. If the effect
    // runs again, `close` ignores the second call.
    if (outcome) close(() => outcome.notice && AppAlert.alert('Giriş yapıldı', outcome.notice));
  }, [outcome, close]);

  async function run(provider: SignInProvider) {
    if (busy.current) return;
    busy.current = true;
    setRunning(provider);
    setError(null);
    // Read before the sign-in, because afterwards the store may hold another account and the guest
    // would be forgotten. It reads the store directly, as the values from the last render could be
    // out of date.
    const { isAuthenticated, user } = useAppStore.getState();
    const wasGuest = isAuthenticated && Boolean(user.isGuest);
    try {
      // The callback lets a social sign-in ask, at any point on its way, whether the sheet is
      // still there.
      const result = await (provider === 'guest' ? loginAsGuest() : loginWithSocial(provider, () => mounted.current));
      if (mounted.current && !required) setOutcome({ notice: outcomeNotice(provider, result, wasGuest) });
    } catch (failure) {
      // An empty text means that the failure needs no message; the sheet then just becomes usable
      // again.
      const text = loginErrorText(failure, provider);
      if (mounted.current && text) setError((held) => ({ text, count: (held?.count ?? 0) + 1 }));
    }
    // Reached after success and failure alike, so the next press isn't blocked.
    busy.current = false;
    if (mounted.current) setRunning(null);
  }

  return { running, error, run: (provider: SignInProvider) => void run(provider) };
}

/**
 * Returns the ref itself rather than its value, so that code resuming after an `await` reads the
 * current state and not the one from when it started.
 */
function useMounted() {
  const mounted = useRef(true);
  useEffect(() => {
    // Set again here, because React may run an effect's cleanup and then the effect once more on
    // the same component, as Strict Mode does in development. The initial value alone would then
    // leave it false.
    mounted.current = true;
    return () => {
      mounted.current = false;
    };
  }, []);
  return mounted;
}

/**
 * Slides the sheet in on mount and out on `close`. The two shared values run from 0 to 1 for the
 * backdrop's opacity and from 140 to 0 for the sheet's distance below its place.
 */
function useSheetMotion(navigation?: SheetNavigation) {
  const backdrop = useSharedValue(0);
  const offset = useSharedValue(140);
  // Stays true once closing has begun, since the sheet never slides back in.
  const closing = useRef(false);

  useEffect(() => {
    backdrop.value = withTiming(1, { duration: 260 });
    offset.value = withSpring(0, { damping: 17, stiffness: 150, mass: 0.9 });
  }, [backdrop, offset]);

  // Leaves the screen and then runs `then`. The callback runs even if the screen has already lost
  // focus, so a notice isn't lost when the back button was quicker.
  const leave = useCallback(
    (then?: () => void) => {
      if (!navigation) return;
      // The back button may have closed the sheet already. Don't close the screen below it.
      if (navigation.isFocused()) goBackOrToMain(navigation);
      then?.();
    },
    [navigation],
  );

  const close = useCallback(
    (then?: () => void) => {
      // Repeated taps on ✕ or the backdrop must not leave twice. The `then` of an ignored call is
      // dropped with it.
      if (!navigation || closing.current) return;
      closing.current = true;
      const finish = () => leave(then);
      // The backdrop takes 180 ms and the sheet 240 ms, so the backdrop has faded before the
      // screen goes. Assigning new animations also replaces an entrance that is still running.
      backdrop.value = withTiming(0, { duration: 180 });
      // The completion callback runs on the UI thread, while navigation and alerts belong to the
      // JavaScript thread, so `scheduleOnRN` hands `finish` over. The callback doesn't look at
      // whether the animation finished, so an interrupted one leaves the screen too.
      offset.value = withTiming(60, { duration: 240, easing: Easing.in(Easing.cubic) }, () => scheduleOnRN(finish));
    },
    [navigation, leave, backdrop, offset],
  );

  return {
    close,
    backdropStyle: useAnimatedStyle(() => ({ opacity: backdrop.value })),
    sheetStyle: useAnimatedStyle(() => ({ transform: [{ translateY: offset.value }] })),
  };
}

/** Scrolls only if the content doesn't fit. A sheet that fits doesn't move under the finger. */
function FittingScroll({ short, children }: { short: boolean; children: React.ReactNode }) {
  // Both heights start at 0, so scrolling is off until the layout has been measured.
  const [visible, setVisible] = useState(0);
  const [content, setContent] = useState(0);
  // The extra 1 absorbs rounding: content of 600.5 in a view of 600 doesn't scroll, but content of
  // 602 does.
  return (
    <ScrollView
      scrollEnabled={content > visible + 1}
      showsVerticalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={[styles.content, short && styles.tight]}
      onLayout={(event) => setVisible(event.nativeEvent.layout.height)}
      onContentSizeChange={(_width, height) => setContent(height)}
    >
      {children}
    </ScrollView>
  );
}

/**
 * Lets the logo hover by moving one value between 0 and 1, from which both its height and its tilt
 * follow.
 */
function FloatingLogo({ width }: { width: number }) {
  const reduced = useDecorReduced();
  const float = useSharedValue(0);
  useEffect(() => {
    // With reduced motion the loop never starts. A logo that hasn't moved yet then stays at 0.
    if (reduced) return;
    // -1 repeats without end, and `true` runs every second pass backwards, so the logo doesn't
    // jump back to its start.
    float.value = withRepeat(withTiming(1, { duration: 1800, easing: Easing.inOut(Easing.sin) }), -1, true);
    // An endless animation has to be cancelled when the logo unmounts or motion becomes reduced.
    return () => cancelAnimation(float);
  }, [reduced, float]);
  // At 0 the logo is in its place, tilted by -1.5 degrees; at 0.5 it is 2.5 up and straight; at 1
  // it is 5 up, tilted by 1.5 degrees.
  const style = useAnimatedStyle(() => ({
    transform: [{ translateY: -5 * float.value }, { rotate: `${(float.value - 0.5) * 3}deg` }],
  }));
  return (
    <Animated.View style={[gateStyles.logo, style]}>
      <AppLogo width={width} />
    </Animated.View>
  );
}

interface ProviderButtonProps {
  provider: SignInProvider;
  label: string;
  hint?: string;
  /**
   * The provider whose sign-in is in progress, which may be that of another button, or null.
   */
  running: SignInProvider | null;
  onPress: (provider: SignInProvider) => void;
}

function ProviderButton({ provider, label, hint, running, onPress }: ProviderButtonProps) {
  const isRunning = running === provider;
  // While any sign-in runs, all the buttons are disabled. Only the others are dimmed; the pressed
  // one swaps its arrow for a spinner.
  return (
    <ScalePress
      activeScale={0.97}
      accessibilityLabel={label}
      disabled={running !== null}
      style={[styles.provider, running !== null && !isRunning && styles.dimmed]}
      onPress={() => onPress(provider)}
    >
      <ProviderMark provider={provider} />
      <View style={styles.providerTexts}>
        <Text style={styles.providerLabel}>{label}</Text>
        {hint !== undefined && <Text style={styles.providerHint}>{hint}</Text>}
      </View>
      {isRunning ? <ActivityIndicator color={colors.primary} /> : <Text style={styles.chevron}>›</Text>}
    </ScalePress>
  );
}

/**
 * Draws the icon to the left of the label. Facebook's is a letter in a circle, the others are
 * vector drawings, and whatever isn't Google gets the figure of a person.
 */
function ProviderMark({ provider }: { provider: SignInProvider }) {
  if (provider === 'facebook') {
    return (
      <View style={styles.facebook}>
        <Text style={styles.facebookLetter}>f</Text>
      </View>
    );
  }
  return (
    <Svg width={28} height={28} viewBox="0 0 28 28" fill="none">
      {provider === 'google' ? (
        <>
          <Path d="M14 4a10 10 0 0 1 7 2.9" stroke="#EA4335" strokeWidth={4} />
          <Path d="M6 8a10 10 0 0 1 8-4" stroke="#EA4335" strokeWidth={4} />
          <Path d="M6 20a10 10 0 0 1 0-12" stroke="#FBBC05" strokeWidth={4} />
          <Path d="M20.5 21.6A10 10 0 0 1 6 20" stroke="#34A853" strokeWidth={4} />
          <Path d="M14 14h10a10 10 0 0 1-3.5 7.6" stroke="#4285F4" strokeWidth={4} />
        </>
      ) : (
        <>
          <Circle cx={14} cy={9.5} r={5} stroke={colors.primaryDark} strokeWidth={2} />
          <Path
            d="M4.5 24c0-5 4-8 9.5-8s9.5 3 9.5 8"
            stroke={colors.primaryDark}
            strokeWidth={2}
            strokeLinecap="round"
          />
        </>
      )}
    </Svg>
  );
}

/**
 * Shows an error with a sound and a shake. Both start on mount, so a new error needs a new key to
 * repeat them.
 */
function ErrorLine({ text }: { text: string }) {
  useReadOut(text);
  const shift = useSharedValue(0);
  useEffect(() => {
    playUiSfx('error');
    // Swings 9 left, 9 right, 6 left and 4 right in 230 ms, then springs back to its place.
    shift.value = withSequence(
      withTiming(-9, { duration: 50 }),
      withTiming(9, { duration: 70 }),
      withTiming(-6, { duration: 60 }),
      withTiming(4, { duration: 50 }),
      withSpring(0, { damping: 8, stiffness: 300 }),
    );
  }, [shift]);
  // The shake moves the inner text, because the entering animation already drives the transform of
  // the view around it.
  const style = useAnimatedStyle(() => ({ transform: [{ translateX: shift.value }] }));
  return (
    <Animated.View entering={COME_IN} style={styles.error}>
      <Animated.Text style={[gateStyles.error, style]}>{text}</Animated.Text>
    </Animated.View>
  );
}

/**
 * `close` needs its `zIndex` because the scroll view is rendered after the button and would
 * otherwise cover it. `content` grows to fill a tall sheet and centres its children there. `tight`
 * follows `content` in the style array, so its smaller gap and padding win.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'flex-end' },
  backdropStrip: { position: 'absolute', top: 0, left: 0, right: 0 },
  sheet: {
    ...column,
    borderTopLeftRadius: radii.xxl,
    borderTopRightRadius: radii.xxl,
    backgroundColor: colors.bg,
    overflow: 'hidden',
  },
  handle: {
    alignSelf: 'center',
    width: 44,
    height: 5,
    marginTop: 10,
    borderRadius: 3,
    backgroundColor: colors.border,
  },
  close: {
    position: 'absolute',
    top: 14,
    right: 14,
    zIndex: 1,
    width: 36,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 18,
    backgroundColor: colors.border,
  },
  closeText: { color: colors.textMuted, fontSize: 15, fontWeight: '800' },
  content: {
    flexGrow: 1,
    justifyContent: 'center',
    width: '100%',
    maxWidth: 440,
    alignSelf: 'center',
    gap: spacing.lg,
    paddingHorizontal: spacing.xxl,
    paddingVertical: spacing.lg,
  },
  tight: { gap: 10, paddingVertical: spacing.sm },
  providers: { gap: spacing.md },
  provider: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.lg,
    minHeight: 58,
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.sm,
    borderRadius: radii.lg,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
  },
  dimmed: { opacity: 0.55 },
  providerTexts: { flex: 1, gap: 2 },
  providerLabel: { color: colors.text, fontSize: 16, fontWeight: '700' },
  providerHint: { color: colors.textMuted, fontSize: 12, lineHeight: 16 },
  chevron: { color: colors.textLight, fontSize: 24, lineHeight: 26 },
  facebook: {
    width: 28,
    height: 28,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    backgroundColor: '#1877F2',
  },
  facebookLetter: { color: '#FFFFFF', fontSize: 20, fontWeight: '900', lineHeight: 24 },
  divider: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  line: { flex: 1, height: 1, backgroundColor: colors.border },
  // As high as two lines of the lead text, which the error replaces, at the default font size.
  error: { minHeight: 44, justifyContent: 'center' },
  centred: { textAlign: 'center' },
});
