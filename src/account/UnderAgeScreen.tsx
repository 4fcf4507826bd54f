/*
 * Tells a player who is too young that no account can be created, and shows when this phone may
 * try again. The end of the lock comes from the compliance store, where 0 means no lock. While the
 * screen is mounted, `useLockExpiry` watches that time and sets it back to 0 once it has passed.
 * The screen itself only reads the value.
 */
import { useEffect } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { LEGAL_URLS } from '../core/buildConfig';
import { serviceTime } from '../core/service/serviceTime';
import { onAppActive } from '../platform/appState';
import { openWebPage } from '../platform/links';
import { AppLogo } from '../ui/Buttons';
import { MAX_BOXED_TEXT_FONT_SCALE } from '../ui/boxedText';
import { useAppSafeArea } from '../ui/insets';
import { Pressable } from '../ui/Pressable';
import { colors, spacing } from '../ui/theme';
import { useCompliance } from './compliance';
import { gateStyles } from './gateStyles';

/** About the longest delay that `setTimeout` supports. A lock can seem longer while the phone's clock is wrong. */
const MAX_DELAY_MS = 2_147_000_000;

/** Replaces the sign-in gate while this phone has an age lock. */
export function UnderageScreen() {
  const lockedUntil = useCompliance((state) => state.lockedUntil);
  const { top, bottom } = useAppSafeArea();
  useLockExpiry(lockedUntil);

  return (
    <ScrollView
      style={gateStyles.screen}
      contentContainerStyle={[gateStyles.content, { paddingTop: top + 24, paddingBottom: bottom + 24 }]}
    >
      <View style={gateStyles.column}>
        <AppLogo width={112} style={gateStyles.logo} />
        <View style={styles.badge}>
          <Text maxFontSizeMultiplier={MAX_BOXED_TEXT_FONT_SCALE} style={styles.badgeText}>
            18+
          </Text>
        </View>
        <Text style={gateStyles.title}>Pavra 18 yaş üzeri içindir</Text>
        <Text style={gateStyles.lead}>
          Pavra'yı yalnızca 18 yaşını doldurmuş kişiler kullanabilir. Verdiğin doğum tarihine göre şu an hesap
          oluşturamazsın.
        </Text>
        {lockedUntil > 0 && <Text style={styles.until}>Bu cihazdan tekrar deneme: {formatLockEnd(lockedUntil)}</Text>}
        <Pressable
          accessibilityRole="link"
          style={gateStyles.otherAccount}
          onPress={() => void openWebPage(LEGAL_URLS.childSafety).catch(() => undefined)}
        >
          <Text style={[gateStyles.link, styles.centred]}>Neden? Güvenlik standartlarımız</Text>
        </Pressable>
      </View>
    </ScrollView>
  );
}

/**
 * Ends the lock when its time comes. It checks on mount, when the timer fires and whenever the app
 * becomes active.
 */
function useLockExpiry(lockedUntil: number) {
  useEffect(() => {
    // Also ends the cycle: once `checkLock` has stored 0, the effect runs again and stops here.
    if (lockedUntil === 0) return;
    let timer: ReturnType<typeof setTimeout>;
    const checkLock = () => {
      // The app can become active while a timer is still pending. Clearing it first keeps a single
      // timer alive.
      clearTimeout(timer);
      const left = lockedUntil - serviceTime();
      // A long wait is split up. For a lock of 30 days, 2,592,000,000 ms, the first timer runs for
      // 2,147,000,000 ms and the next check finds about 445,000,000 ms left. A longer delay would
      // overflow `setTimeout` and fire almost at once.
      if (left <= 0) useCompliance.setState({ lockedUntil: 0 });
      else timer = setTimeout(checkLock, Math.min(left, MAX_DELAY_MS));
    };
    checkLock();
    // Timers don't run while the phone is asleep.
    const unsubscribe = onAppActive(checkLock);
    // Without this, a timer or listener from an earlier `lockedUntil` could end a newer lock too
    // soon.
    return () => {
      clearTimeout(timer);
      unsubscribe();
    };
  }, [lockedUntil]);
}

/** Formats a time as DD.MM.YYYY HH:MM in the phone's time zone. */
function formatLockEnd(time: number): string {
  const end = new Date(time);
  const twoDigits = (value: number) => String(value).padStart(2, '0');
  // `getMonth` counts from 0, so March is 2 and becomes `03`.
  const date = `${twoDigits(end.getDate())}.${twoDigits(end.getMonth() + 1)}.${end.getFullYear()}`;
  // The padding turns 9:07 into `09:07` rather than `9:7`.
  return `${date} ${twoDigits(end.getHours())}:${twoDigits(end.getMinutes())}`;
}

/**
 * The badge is a circle because its radius of 46 is half its side of 92. That fixed size is why
 * the text inside has a limit on font scaling.
 */
const styles = StyleSheet.create({
  badge: {
    width: 92,
    height: 92,
    alignItems: 'center',
    justifyContent: 'center',
    alignSelf: 'center',
    borderRadius: 46,
    borderWidth: 4,
    borderColor: colors.primary,
    backgroundColor: colors.surface,
  },
  badgeText: { color: colors.primary, fontSize: 30, fontWeight: '900' },
  centred: { textAlign: 'center' },
  until: { color: colors.text, fontWeight: '700', textAlign: 'center', padding: spacing.sm },
});
