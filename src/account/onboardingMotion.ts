import { useEffect } from 'react';
import {
  cancelAnimation,
  Easing,
  type SharedValue,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';

/** A clock on the UI thread that runs from 0 to 1 for ever; with yoyo it swings back. It stops where it stands. */
export function useLoopClock(active: boolean, duration: number, yoyo = false): SharedValue<number> {
  const clock = useSharedValue(0);
  useEffect(() => {
    if (!active) return;
    // A clock that was stopped half-way would otherwise run its remaining way in the time of a whole one.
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
