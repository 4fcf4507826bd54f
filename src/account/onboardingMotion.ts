import { useEffect } from 'react';
import {
  cancelAnimation,
  Easing,
  type SharedValue,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';

/**
 * Returns a clock on the UI thread that loops from 0 to 1, or back and forth with `yoyo`. When deactivated, it stops
 * where it is.
 */
export function useLoopClock(active: boolean, duration: number, yoyo = false): SharedValue<number> {
  const clock = useSharedValue(0);
  useEffect(() => {
    if (!active) return;
    // Start at 0. Each loop of `withRepeat` begins at the value that the clock has now.
    clock.value = 0;
    clock.value = withRepeat(
      withTiming(1, { duration, easing: yoyo ? Easing.inOut(Easing.sin) : Easing.linear }),
      -1,
      yoyo,
    );
    return () => cancelAnimation(clock);
  }, [active, duration, yoyo, clock]);
  return clock;
}
