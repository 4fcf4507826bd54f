import { type ReactNode, useEffect } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  type SharedValue,
  useSharedValue,
  withDelay,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { backAndForthAnimation, endlessSpinStyle } from './bakedAnimation';
import { useDecorReduced } from './reducedMotion';
import { useWhileFocused } from './screenFocus';

interface LoopOptions {
  /** Runs back and forth instead of starting over. */
  reverse?: boolean;
  /** Delay in milliseconds, for the first run only. */
  delay?: number;
  /** The value while decoration is off. */
  still?: number;
  /** Eases in and out. */
  ease?: boolean;
}

/** Returns a value that repeatedly runs from 0 to 1, unless decoration is off. */
export function useLoop(
  duration: number,
  { reverse = false, delay = 0, still = 0, ease = false }: LoopOptions = {},
): SharedValue<number> {
  const reduced = useDecorReduced();
  const value = useSharedValue(still);
  useEffect(() => {
    if (reduced) {
      value.value = still;
      return;
    }
    value.value = 0;
    const easing = ease ? Easing.inOut(Easing.sin) : Easing.linear;
    const runs = withRepeat(withTiming(1, { duration, easing }), -1, reverse);
    value.value = delay > 0 ? withDelay(delay, runs) : runs;
    return () => cancelAnimation(value);
  }, [reduced, value, duration, reverse, delay, still, ease]);
  return value;
}

/**
 * Returns a value that eases from 0 to 1 and back to 0, over and over. Each round takes `duration` milliseconds. While
 * decoration is off, the value is `still`.
 */
export const useBreath = (duration: number, still: number, delay = 0) =>
  useLoop(duration / 2, { reverse: true, ease: true, still, delay });

/** The next value of a movement, and the milliseconds to get there. */
type Swing = readonly [to: number, ms: number];

/**
 * Returns a value that is 0 most of the time, but goes through the values in `swings` every `everyMs`. A timer measures
 * the pauses, because an animation with a delay would request every frame during them.
 */
export function useOccasionalSwing(everyMs: number, swings: readonly Swing[]): SharedValue<number> {
  const reduced = useDecorReduced();
  const value = useSharedValue(0);
  useWhileFocused(() => {
    if (reduced) return;
    const timer = setInterval(() => {
      const moves = swings.map(([to, duration]) => withTiming(to, { duration, easing: Easing.inOut(Easing.quad) }));
      value.value = withSequence(...moves);
    }, everyMs);
    return () => {
      clearInterval(timer);
      cancelAnimation(value);
      value.value = 0;
    };
  }, [reduced, value, everyMs, swings]);
  return value;
}

/** Uneven durations keep the bars from moving in unison. */
const WAVES = [800, 700, 900, 750].map((ms) =>
  backAndForthAnimation({ transform: [{ scaleY: 0.3 }] }, { transform: [{ scaleY: 1 }] }, ms / 2),
);

/** Moving bars, as a symbol for talking. */
export function WaveBars({ color, count = 3, height = 9 }: { color: string; count?: number; height?: number }) {
  const reduced = useDecorReduced();
  return (
    <View style={styles.bars}>
      {WAVES.slice(0, count).map((wave, i) => (
        <Animated.View key={i} style={[styles.bar, { height, backgroundColor: color }, !reduced && wave]} />
      ))}
    </View>
  );
}

interface SpinProps {
  duration?: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

export function Spin({ duration = 14_000, style, children }: SpinProps) {
  const reduced = useDecorReduced();
  return (
    <Animated.View style={[styles.through, style, !reduced && endlessSpinStyle(duration)]}>{children}</Animated.View>
  );
}

const styles = StyleSheet.create({
  bars: { flexDirection: 'row', alignItems: 'center', gap: 1.5 },
  bar: { width: 2, borderRadius: 1 },
  through: { pointerEvents: 'none' },
});
