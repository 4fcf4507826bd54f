/*
 * Shows one gift of the grid with its price and turns a tap into a call of onPick. An affordable
 * gift is first measured on screen, so that its flight can start from the icon; one that is too
 * expensive shakes, buzzes and is reported after a delay. The parent answers a sent gift by
 * setting launched, which lifts the card and makes its icon vanish. Five shared values between
 * them drive all the animated styles, and reduced leaves out the entrance, press, lift and shake.
 */
import { memo, useEffect, useRef } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import Animated, {
  interpolateColor,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { playUiSfx } from '../../core/sounds';
import { buzz } from '../../core/store/prefs';
import { groupDigits } from '../../core/turkish';
import { GiftMark } from '../../table/gifts/GiftArt';
import { type GiftDef, PREMIUM_GIFT_COST } from '../../table/gifts/gifts';
import { COIN_IMAGE } from '../../ui/Coin';
import { FitText } from '../../ui/FitText';
import { Pressable } from '../../ui/Pressable';
import { withSpring } from '../../ui/spring';
import { colors, shadows } from '../../ui/theme';
import { measureMiddleOf, type WindowPoint } from '../../ui/windowPoint';

interface GiftCardProps {
  gift: GiftDef;
  /** Position in the grid. */
  index: number;
  /** Whether the balance doesn't cover the gift. */
  short: boolean;
  /** Lifts the card, after a tap on it has sent the gift. */
  launched: boolean;
  /**
   * Skips the movements, not the feedback: a refusal still buzzes and plays its sound, and its
   * message then comes without the wait.
   */
  reduced: boolean;
  width: number;
  /**
   * Called for both outcomes. The point is passed only for an affordable gift, and it is missing
   * if the measurement gave no result.
   */
  onPick: (gift: GiftDef, isShort: boolean, point?: WindowPoint) => void;
}

/**
 * These springs are damped weakly enough to overshoot. For RELEASE, critical damping would be 2 ×
 * √(280 × 0.6), about 26, and it has 10.
 */
const APPEAR = { damping: 12, stiffness: 200, mass: 0.8 };
const PRESS_IN = { damping: 22, stiffness: 520, mass: 0.55 };
const RELEASE = { damping: 10, stiffness: 280, mass: 0.6 };
const LIFT = { damping: 11, stiffness: 260 };
/**
 * The steps take 45 + 70 + 65 + 60 + 55 + 50 = 345 ms, just within REFUSED_MS, so the card is at
 * rest when the message comes. The last target must be 0, or the card would stay displaced.
 */
const SHAKE: readonly (readonly [to: number, ms: number])[] = [
  [-1, 45],
  [1, 70],
  [-0.75, 65],
  [0.5, 60],
  [-0.25, 55],
  [0, 50],
];
/** Maximum wait in milliseconds for the icon's position, where the gift starts its flight. */
const MEASURE_TIMEOUT_MS = 80;
/** Milliseconds before a message tells the player that they can't afford a gift. First, its card shakes. */
const REFUSED_MS = 360;
const PICTURE_SIZE = 54;
const HALO_SIZE = 72;

/**
 * The memo compares props by identity, so the parent has to keep onPick stable. A new function on
 * each of its renders would render all the cards again.
 */
export const GiftCard = memo(function GiftCard(props: GiftCardProps) {
  const { gift, index, short, launched, reduced, width, onPick } = props;
  const picture = useRef<View>(null);
  const refusalTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // The measurement in pick can't be cancelled, so this flag stops its result from reaching onPick
  // after the card has gone.
  const isUnmounted = useRef(false);
  const appear = useSharedValue(reduced ? 1 : 0);
  const press = useSharedValue(0);
  const lift = useSharedValue(0);
  const shake = useSharedValue(0);
  const alarm = useSharedValue(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: appears only once
  useEffect(() => {
    // React's Strict Mode runs the cleanup and then the effect again on the same refs. Without
    // this reset, the flag would stay true and taps would do nothing.
    isUnmounted.current = false;
    // Staggers the entrance by position: card 0 starts after 70 ms, card 5 after 345 ms.
    if (!reduced) appear.value = withDelay(70 + 55 * index, withSpring(1, APPEAR));
    return () => {
      isUnmounted.current = true;
      clearTimeout(refusalTimer.current);
    };
  }, []);
  useEffect(() => {
    // When launched goes back to false, the card sinks and its icon returns within 160 ms.
    lift.value = launched && !reduced ? withSpring(1, LIFT) : withTiming(0, { duration: 160 });
  }, [launched, reduced, lift]);

  const refuse = () => {
    if (!reduced) {
      const [first, ...others] = SHAKE.map(([to, duration]) => withTiming(to, { duration }));
      shake.value = withSequence(first, ...others);
      // The price turns red in 80 ms, holds for 240 and fades back in 260. At 580 ms in total, the
      // colour outlasts the shake and is still visible when the message appears.
      alarm.value = withSequence(withTiming(1, { duration: 80 }), withDelay(240, withTiming(0, { duration: 260 })));
    }
    buzz(30);
    playUiSfx('error');
    // Repeated taps restart the wait, so a quick series of them ends in one message rather than
    // several.
    clearTimeout(refusalTimer.current);
    refusalTimer.current = setTimeout(() => onPick(gift, true), reduced ? 0 : REFUSED_MS);
  };
  const pick = async () => {
    // The wait is limited, so a slow measurement delays the gift but doesn't block it. Without a
    // point, the gift is still picked.
    const point = await measureMiddleOf(picture.current, MEASURE_TIMEOUT_MS);
    if (!isUnmounted.current) onPick(gift, false, point ?? undefined);
  };

  // The card starts 26 lower at 0.7 of its size and is opaque once appear reaches two thirds. The
  // minimum caps the opacity, as 1.5 × appear goes beyond 1. Entrance, press and lift multiply
  // into one scale, so they can overlap without cancelling each other.
  const card = useAnimatedStyle(() => ({
    opacity: Math.min(1, 1.5 * appear.value),
    transform: [
      { translateY: 26 * (1 - appear.value) - 8 * lift.value },
      { translateX: 3 * shake.value },
      { scale: (0.7 + 0.3 * appear.value) * (1 - 0.07 * press.value) * (1 + 0.05 * lift.value) },
    ],
  }));
  const frame = useAnimatedStyle(() => ({ opacity: lift.value, transform: [{ scale: 0.92 + 0.08 * lift.value }] }));
  const halo = useAnimatedStyle(() => ({
    opacity: 0.22 * lift.value,
    transform: [{ scale: 0.8 + 0.45 * lift.value }],
  }));
  // Runs opposite to the frame and halo: as the card lifts, the icon grows to 1.4 and fades out,
  // leaving the disc empty as if the gift had taken off.
  const art = useAnimatedStyle(() => ({
    opacity: 1 - lift.value,
    transform: [{ translateY: -8 * lift.value }, { scale: 1 + 0.4 * lift.value }],
  }));
  // Has to be the resting colour of the price, since the alarm blends from it and back to it.
  const background = short ? '#F1F5F9' : gift.soft;
  // The price sits inside the card, so its shake adds to that of the card: at -1 it moves 7 + 3 =
  // 10 to the left and tilts by 8 degrees.
  const price = useAnimatedStyle(() => ({
    backgroundColor: interpolateColor(alarm.value, [0, 1], [background, '#FFD9D3']),
    transform: [{ translateX: 7 * shake.value }, { rotate: `${8 * shake.value}deg` }],
  }));
  // An empty name falls back to the label too, which ?? wouldn't do.
  const name = gift.name || gift.label;
  return (
    <Animated.View style={card}>
      <Animated.View style={[styles.frame, { borderColor: gift.tone }, frame]} />
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${name}, ${groupDigits(gift.cost)} çip`}
        onPressIn={() => {
          if (!reduced) press.value = withSpring(1, PRESS_IN);
        }}
        onPressOut={() => {
          press.value = withSpring(0, RELEASE);
        }}
        onPress={short ? refuse : pick}
        style={[styles.card, { width }]}
      >
        <View ref={picture} collapsable={false} style={[styles.picture, short && styles.dimmed]}>
          <Animated.View style={[styles.halo, { backgroundColor: gift.tone }, halo]} />
          <View style={[styles.disc, { backgroundColor: gift.soft }]}>
            <Animated.View style={art}>
              <GiftMark id={gift.id} color={gift.tone} />
            </Animated.View>
          </View>
        </View>
        {gift.cost >= PREMIUM_GIFT_COST ? (
          <Text maxFontSizeMultiplier={1.2} style={[styles.tag, { backgroundColor: gift.tone }]}>
            ÖZEL
          </Text>
        ) : null}
        <View style={styles.nameLine}>
          <FitText minimumFontScale={0.75} style={[styles.name, short && styles.dimmed]}>
            {name}
          </FitText>
        </View>
        <Animated.View style={[styles.price, price]}>
          <Image source={COIN_IMAGE} style={styles.coin} />
          <FitText minimumFontScale={0.75} maxFontSizeMultiplier={1.1} style={[styles.cost, short && styles.beyond]}>
            {groupDigits(gift.cost)}
          </FitText>
        </Animated.View>
      </Pressable>
    </Animated.View>
  );
});

/**
 * The halo is larger than the picture, so its offset is negative: (54 - 72) / 2 = -9 on the left
 * and top, which centres it.
 */
const styles = StyleSheet.create({
  frame: {
    position: 'absolute',
    top: -2,
    right: -2,
    bottom: -2,
    left: -2,
    borderRadius: 20,
    borderWidth: 2,
    pointerEvents: 'none',
  },
  card: {
    alignItems: 'center',
    paddingVertical: 12,
    // In a narrow card, an eight-digit price needs nearly the full width.
    paddingHorizontal: 2,
    borderRadius: 18,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: '#FFFFFF',
    ...shadows.soft,
  },
  picture: { width: PICTURE_SIZE, height: PICTURE_SIZE },
  halo: {
    position: 'absolute',
    left: (PICTURE_SIZE - HALO_SIZE) / 2,
    top: (PICTURE_SIZE - HALO_SIZE) / 2,
    width: HALO_SIZE,
    height: HALO_SIZE,
    borderRadius: HALO_SIZE / 2,
  },
  disc: {
    width: PICTURE_SIZE,
    height: PICTURE_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: PICTURE_SIZE / 2,
  },
  tag: {
    position: 'absolute',
    top: 6,
    right: 6,
    overflow: 'hidden',
    paddingHorizontal: 4,
    paddingVertical: 1,
    borderRadius: 6,
    color: '#FFFFFF',
    fontSize: 8,
    fontWeight: '900',
    letterSpacing: 0.6,
  },
  // Keeps all cards equally tall, because a long name has a smaller font size.
  nameLine: { maxWidth: '100%', minHeight: 15, justifyContent: 'center', marginTop: 7, paddingHorizontal: 3 },
  name: { color: colors.primaryDark, fontSize: 12, fontWeight: '800' },
  dimmed: { opacity: 0.45 },
  price: {
    maxWidth: '100%',
    minHeight: 17,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 2,
    marginTop: 5,
    paddingHorizontal: 5,
    paddingVertical: 2,
    borderRadius: 999,
  },
  coin: { width: 12, height: 12 },
  cost: { flexShrink: 1, color: colors.primary, fontSize: 11, fontWeight: '800' },
  beyond: { color: colors.textMuted },
});
