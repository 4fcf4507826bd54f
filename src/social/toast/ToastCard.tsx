/*
 * Shows one toast as a card that drops in, counts down and leaves. `ToastCard` decides on the look
 * and the spoken text, while `useToastMotion` owns the animations, the swipe and the closing. A
 * tap, an upward swipe and the end of the countdown all go through the same `close`, where the
 * first one wins and the rest are ignored. Taps need care at both ends: a new card lets them
 * through for a moment, and a leaving one keeps catching them.
 */
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  cancelAnimation,
  Easing,
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { ownPropertyOf } from '../../core/lookup';
import type { NoticeKind } from '../../core/noticeKinds';
import { playUiSfx } from '../../core/sounds';
import { buzz } from '../../core/store/prefs';
import { AppGradient } from '../../ui/AppGradient';
import { Avatar } from '../../ui/Avatar';
import { bakedAnimation } from '../../ui/bakedAnimation';
import { EARLY_TAP_MS } from '../../ui/doubleTap';
import { TOUCH_BLOCKING_STYLE } from '../../ui/fingers';
import { useAppSafeArea } from '../../ui/insets';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { TAP_SLOP } from '../../ui/movingFinger';
import { useDecorReduced } from '../../ui/reducedMotion';
import { withSpring } from '../../ui/spring';
import { useReadOut } from '../../ui/useReadOut';
import { WILL_CHANGE } from '../../ui/willChange';
import type { ToastData } from './toast';

/**
 * The two colours form the gradient behind the icon. The first also colours the countdown bar.
 */
interface Look {
  icon: string;
  colors: readonly [string, string];
}

const TOAST_KINDS = {
  message: { icon: '💬', colors: ['#7C6CF2', '#4D43B8'] },
  follow: { icon: '👤', colors: ['#36C2A0', '#1E8C74'] },
  profile_view: { icon: '👀', colors: ['#4C91FA', '#2563EB'] },
  gift: { icon: '🎁', colors: ['#FF6A5C', '#E0453A'] },
  photo: { icon: '📷', colors: ['#F5A524', '#D97706'] },
} satisfies Partial<Record<NoticeKind, Look>>;
/**
 * Used for any kind without an entry above, so a notice of an unfamiliar kind still gets a card.
 */
const ANY_KIND: Look = { icon: '🔔', colors: ['#283652', '#1B2A4A'] };

const SHOWN_MS = 4600;
const LEAVE_MS = 260;
/**
 * The bar's width falls evenly from full to nothing while the card is shown: after 2300 of 4600 ms
 * it is at half. It is built from `SHOWN_MS`, so the bar and the closing timer stay in step.
 */
const COUNTDOWN = bakedAnimation(SHOWN_MS, (t) => ({ transform: [{ scaleX: 1 - t }] }), 1);

const ENTER = { damping: 14, stiffness: 190 };
const MORPH = { damping: 15, stiffness: 150 };
const RING_END = { damping: 6, stiffness: 260, energyThreshold: 1e-4 };
const BACK = { damping: 14, stiffness: 220 };
/**
 * An upward swipe closes the card if it went further than this or was faster than `CLOSE_SPEED`,
 * in points per second.
 */
const CLOSE_DISTANCE = 28;
const CLOSE_SPEED = 600;

interface ToastCardProps {
  toast: ToastData;
  /** Makes the card smaller, so that it covers less of a table. */
  low?: boolean;
  /**
   * Called when the card has disappeared, because the player tapped or swiped it or because its time was up. `isTapped`
   * is true if the player wants to see what the toast is about.
   */
  onClose: (isTapped: boolean) => void;
}

/** A card at the top of the screen that shows what is new. It closes by itself, or at once if tapped or swiped up. */
export function ToastCard({ toast, low = false, onClose }: ToastCardProps) {
  const { avatar, title, body, kind } = toast;
  // Looks at the table's own entries only, so a kind such as "toString" gets the general look and
  // not something inherited from `Object`.
  const { icon, colors } = ownPropertyOf<Look>(TOAST_KINDS, kind) ?? ANY_KIND;
  const { top, left, right } = useAppSafeArea();
  // Read out only the body if it repeats the title, as in "Cem" and "Cem seni takip etmeye başladı", or in "Profiline
  // bakıldı" and "Biri profiline baktı".
  const isBodyEnough = body.startsWith(`${title} `) || (kind === 'profile_view' && body !== '');
  const spokenText = isBodyEnough ? body : `${title}. ${body}`;
  useReadOut(spokenText);
  const { close, isLeaving, drag, wasDragged, card, words, picture } = useToastMotion(onClose);
  const size = low ? 36 : 44;
  // A tap right after the card has appeared was probably meant for what it covers, so the card lets it through.
  const [isUnread, setUnread] = useState(true);
  // The timer passes false to `setUnread`, which removes the style that lets touches through. It
  // runs once per card, so a new text in the same card doesn't start the wait again.
  useEffect(() => {
    const timer = setTimeout(setUnread, EARLY_TAP_MS, false);
    return () => clearTimeout(timer);
  }, []);
  return (
    <View
      testID="toast"
      style={[styles.place, { top: top + (low ? 2 : 6), paddingLeft: left + 12, paddingRight: right + 12 }]}
    >
      {isLeaving ? <View collapsable={false} style={styles.deaf} /> : null}
      <GestureDetector gesture={drag}>
        <Animated.View style={[styles.card, isUnread && styles.unread, WILL_CHANGE, card]}>
          <MultiTouchButton
            accessibilityRole="button"
            accessibilityLabel={spokenText}
            onPress={() => {
              // Letting go after a swipe can also count as a press. Without this check, a card
              // that springs back would open what it is about.
              if (!wasDragged.current) close(true);
            }}
            style={[styles.row, low && styles.lowRow]}
          >
            <Animated.View style={[WILL_CHANGE, picture]}>
              {avatar ? (
                <>
                  <Avatar uri={avatar} size={size} />
                  <AppGradient colors={colors} style={styles.badge}>
                    <Text style={styles.badgeIcon}>{icon}</Text>
                  </AppGradient>
                </>
              ) : (
                <AppGradient colors={colors} style={[styles.orb, { width: size, height: size }]}>
                  <Text style={styles.orbIcon}>{icon}</Text>
                </AppGradient>
              )}
            </Animated.View>
            <Animated.View style={[styles.words, low && styles.lowWords, WILL_CHANGE, words]}>
              <View style={styles.top}>
                <Text numberOfLines={1} style={styles.title}>
                  {title}
                </Text>
                <Text style={styles.now}>şimdi</Text>
              </View>
              {body ? (
                <Text numberOfLines={low ? 1 : 2} style={styles.body}>
                  {body}
                </Text>
              ) : null}
            </Animated.View>
          </MultiTouchButton>
          <View style={styles.track}>
            <Animated.View style={[styles.life, { backgroundColor: colors[0] }, COUNTDOWN]} />
          </View>
        </Animated.View>
      </GestureDetector>
    </View>
  );
}

/**
 * `enter` runs from 0, above the place and invisible, to 1, in place. `morph` runs from a small
 * card without words to the full one. `ring` swings the picture between -1 and 1, and `pull` is
 * how far the finger has moved the card. The three animated styles at the end are computed from
 * these alone.
 */
function useToastMotion(onClose: (isTapped: boolean) => void) {
  const reduced = useDecorReduced();
  // With reduced motion, no entrance runs, so both values have to start at their final 1 or the
  // card would stay invisible.
  const enter = useSharedValue(reduced ? 1 : 0);
  const morph = useSharedValue(reduced ? 1 : 0);
  const ring = useSharedValue(0);
  const pull = useSharedValue(0);
  const start = useSharedValue(0);
  // A ref changes at once, while state would wait for a render. Two calls in quick succession
  // therefore can't both get through.
  const isClosing = useRef(false);
  const wasDragged = useRef(false);

  // The closing timer is set once, on mounting, yet must call the `onClose` of the latest render.
  // Reading it from this ref also keeps `close`, and with it the gesture, from changing whenever
  // the parent renders.
  const latest = useRef(onClose);
  useEffect(() => {
    latest.current = onClose;
  });
  const [isLeaving, setLeaving] = useState(false);
  // `afterMs` is how long to wait before `onClose`. By default that is the length of the leaving
  // animation, or nothing with reduced motion. The countdown passes a longer wait, so the view
  // that catches taps outlasts the card.
  const close = useCallback(
    (isTapped: boolean, afterMs = reduced ? 0 : LEAVE_MS) => {
      if (isClosing.current) return;
      // Set before anything else, so a tap after the time is up can't turn an expired toast into a
      // tapped one.
      isClosing.current = true;
      setLeaving(true);
      setTimeout(() => latest.current(isTapped), afterMs);
      // At 0.4 the words are fully transparent and the card has shrunk to 0.38 + 0.62 * 0.4 =
      // 0.628 of its width.
      if (!reduced) morph.value = withTiming(0.4, { duration: 180 });
      enter.value = reduced ? 0 : withTiming(0, { duration: LEAVE_MS, easing: Easing.in(Easing.cubic) });
    },
    [reduced, enter, morph],
  );

  // biome-ignore lint/correctness/useExhaustiveDependencies: each card enters once
  useEffect(() => {
    // The vibration, the sound and the countdown also apply with reduced motion. Only the
    // animations below are left out.
    buzz(16);
    playUiSfx('notify');
    // A player may be about to tap the card when its time is up. Until `EARLY_TAP_MS` later, an invisible view catches
    // the tap, which would otherwise hit what the card covered.
    const timer = setTimeout(() => close(false, EARLY_TAP_MS), SHOWN_MS);
    if (!reduced) {
      enter.value = withSpring(1, ENTER);
      // Starts 110 ms late, so the card is already dropping when it widens.
      morph.value = withDelay(110, withSpring(1, MORPH));
      // After 260 ms the picture swings like a bell, each time less. At 18 degrees per unit, it
      // turns to 18, -18, 12.6 and -9 degrees before the spring settles it at 0.
      ring.value = withDelay(
        260,
        withSequence(
          withTiming(1, { duration: 70 }),
          withTiming(-1, { duration: 110 }),
          withTiming(0.7, { duration: 100 }),
          withTiming(-0.5, { duration: 90 }),
          withSpring(0, RING_END),
        ),
      );
    }
    // Without clearing the timer, a card removed early would still start to close. `start` isn't
    // in the list because it is never animated.
    return () => {
      clearTimeout(timer);
      for (const value of [enter, morph, ring, pull]) cancelAnimation(value);
    };
  }, []);

  const drag = useMemo(() => {
    // The gesture's callbacks run on the UI thread, but the ref belongs to the JavaScript thread,
    // so they reach this function through `scheduleOnRN`.
    const setDragged = (isDragged: boolean) => {
      wasDragged.current = isDragged;
    };
    // The pan begins only once the finger has moved more than `TAP_SLOP` up or down. Smaller
    // movements stay taps.
    return Gesture.Pan()
      .activeOffsetY([-TAP_SLOP, TAP_SLOP])
      .onBegin(({ absoluteY }) => {
        // The position is noted when the finger lands, so the distance includes the part covered
        // before the pan began. The flag is reset here too, or one swipe would disable later taps.
        start.value = absoluteY;
        scheduleOnRN(setDragged, false);
      })
      .onStart(() => scheduleOnRN(setDragged, true))
      .onUpdate(({ absoluteY }) => {
        // Measured on the screen, not on the card, because the card moves along with the finger.
        const distance = absoluteY - start.value;
        // Upwards the card follows the finger. Downwards it resists: 50 points of movement shift
        // it by 11.
        pull.value = distance < 0 ? distance : 0.22 * distance;
      })
      .onEnd(({ absoluteY, velocityY }) => {
        // Up is negative. A swipe of 30 closes the card, one of exactly 28 springs back, and a
        // flick faster than 600 closes it at any distance. On closing, `pull` keeps its value, so
        // the card leaves from where the finger let go.
        if (absoluteY - start.value < -CLOSE_DISTANCE || velocityY < -CLOSE_SPEED) scheduleOnRN(close, false);
        else pull.value = withSpring(0, BACK);
      });
  }, [close, pull, start]);

  // The spring may carry `enter` past 1, which lets the card dip slightly below its place. The
  // opacity is clamped and is already full at 0.3.
  const card = useAnimatedStyle(() => ({
    opacity: interpolate(enter.value, [0, 0.3], [0, 1], 'clamp'),
    transform: [
      { translateY: -110 * (1 - enter.value) + pull.value },
      { scaleX: 0.38 + 0.62 * morph.value },
      { scaleY: 0.62 + 0.38 * morph.value },
    ],
  }));
  // The words wait until `morph` passes 0.55, when the card is wide enough for them. At 0.775 they
  // are half visible and 3 points below their place.
  const words = useAnimatedStyle(() => ({
    opacity: interpolate(morph.value, [0.55, 1], [0, 1], 'clamp'),
    transform: [{ translateY: interpolate(morph.value, [0.55, 1], [6, 0], 'clamp') }],
  }));
  // Clamping keeps the picture from growing past its full size when the `morph` spring overshoots.
  const picture = useAnimatedStyle(() => ({
    transform: [{ scale: interpolate(morph.value, [0.4, 1], [0.4, 1], 'clamp') }, { rotate: `${18 * ring.value}deg` }],
  }));
  return { close, isLeaving, drag, wasDragged, card, words, picture };
}

/**
 * `place` spans the screen's width but takes no touches itself, so what lies beside the card still
 * works. `deaf` has the same width limit as `card`, so it catches taps where the card was and no
 * further out. `life` shrinks towards its left edge because of `transformOrigin`; by default it
 * would shrink towards the middle.
 */
const styles = StyleSheet.create({
  place: { position: 'absolute', left: 0, right: 0, alignItems: 'center', pointerEvents: 'box-none' },
  deaf: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    width: '100%',
    maxWidth: 520,
    backgroundColor: TOUCH_BLOCKING_STYLE.backgroundColor,
  },
  card: {
    width: '100%',
    maxWidth: 520,
    borderRadius: 24,
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.12)',
    overflow: 'hidden',
    backgroundColor: '#0F1B33',
    shadowColor: '#000000',
    shadowOffset: { width: 0, height: 10 },
    shadowOpacity: 0.3,
    shadowRadius: 20,
    elevation: 12,
  },
  unread: { pointerEvents: 'none' },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 12, paddingHorizontal: 14 },
  lowRow: { paddingVertical: 4 },
  badge: {
    position: 'absolute',
    right: -5,
    bottom: -4,
    width: 22,
    height: 22,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 11,
    borderWidth: 2,
    borderColor: '#0F1B33',
  },
  badgeIcon: { fontSize: 10, lineHeight: 14 },
  orb: { alignItems: 'center', justifyContent: 'center', borderRadius: 22 },
  orbIcon: { fontSize: 20, lineHeight: 26 },
  words: { flex: 1, gap: 2 },
  lowWords: { gap: 0 },
  top: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  title: { flex: 1, color: '#FFFFFF', fontSize: 14, fontWeight: '800' },
  now: { color: '#94A3B8', fontSize: 11 },
  body: { color: '#CBD5E1', fontSize: 13, lineHeight: 18 },
  track: { height: 3, backgroundColor: 'rgba(255,255,255,0.08)' },
  life: { height: 3, transformOrigin: 'left' },
});
