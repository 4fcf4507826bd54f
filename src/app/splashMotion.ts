/*
 * Five shared values, each running from 0 to 1, drive the splash screen's entrance, idle loops and
 * exit. `started` sets off the entrance and both loops, `leaving` runs `exit`, and the end of
 * `exit` calls `onHidden`. The styles mix these values, while `clock` is handed out so that each
 * dot can derive its own phase from it.
 */
import { useEffect } from 'react';
import {
  cancelAnimation,
  Easing,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

/** Animates the splash screen. This runs entirely on the UI thread, because the JS thread is busy starting the app. */
export function useSplashMotion(started: boolean, leaving: boolean, onHidden: () => void) {
  const halo = useSharedValue(0);
  const breath = useSharedValue(0);
  const dots = useSharedValue(0);
  const clock = useSharedValue(0);
  const exit = useSharedValue(0);

  useEffect(() => {
    if (!started) return;
    halo.value = withTiming(1, { duration: 700, easing: Easing.out(Easing.quad) });
    // Reversing on each repeat lets the halo swell and shrink without a jump.
    breath.value = withRepeat(withTiming(1, { duration: 1300, easing: Easing.inOut(Easing.sin) }), -1, true);
    dots.value = withDelay(450, withTiming(1, { duration: 300 }));
    clock.value = withRepeat(withTiming(1, { duration: 1100, easing: Easing.linear }), -1);
    return () => {
      cancelAnimation(breath);
      cancelAnimation(clock);
    };
  }, [started, halo, breath, dots, clock]);

  useEffect(() => {
    if (!leaving) return;
    exit.value = withTiming(1, { duration: 340, easing: Easing.out(Easing.quad) }, (finished) => {
      // A cancelled exit doesn't count as finished, so `onHidden` isn't called then.
      if (finished) scheduleOnRN(onHidden);
    });
  }, [leaving, exit, onHidden]);

  return {
    clock,
    layer: useAnimatedStyle(() => ({ opacity: 1 - exit.value })),
    halo: useAnimatedStyle(() => ({
      opacity: halo.value * (0.75 + 0.25 * breath.value),
      transform: [{ scale: 0.92 + 0.1 * breath.value + 0.25 * exit.value }],
    })),
    logo: useAnimatedStyle(() => ({ transform: [{ scale: 1 + 0.1 * exit.value }] })),
    dots: useAnimatedStyle(() => ({ opacity: dots.value * Math.max(0, 1 - 2 * exit.value) })),
  };
}

export function useSplashDotMotion(index: number, clock: SharedValue<number>) {
  return useAnimatedStyle(() => {
    // Adding 1 keeps the remainder from going negative. Index 2 at clock 0 gives 0.64, where the
    // sine is negative, so that dot rests.
    const phase = (clock.value + 1 - 0.18 * index) % 1;
    const bump = Math.max(0, Math.sin(2 * Math.PI * phase));
    return { opacity: 0.35 + 0.65 * bump, transform: [{ translateY: -5 * bump }] };
  });
}
