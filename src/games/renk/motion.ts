import { useEffect } from 'react';
import {
  cancelAnimation,
  Easing,
  type EasingFunction,
  ReduceMotion,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useLatest } from '../../ui/useLatest';

/**
 * Use this for animations that tell the player something, so that they run even if the phone is set to reduce motion.
 */
export const IGNORE_REDUCED_MOTION = ReduceMotion.Never;

interface EntranceOptions {
  easing?: EasingFunction;
  delay?: number;
  onDone?: () => void;
}

/** Returns a value that runs from 0 to 1 once, when the view mounts or `delay` milliseconds later. */
export function useEntrance(duration: number, { easing = Easing.linear, delay = 0, onDone }: EntranceOptions = {}) {
  const progress = useSharedValue(0);
  const latestOnDone = useLatest(onDone);
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs once, when the view mounts
  useEffect(() => {
    const finish = () => latestOnDone.current?.();
    const run = withTiming(1, { duration, easing, reduceMotion: IGNORE_REDUCED_MOTION }, (finished) => {
      if (finished) scheduleOnRN(finish);
    });
    progress.value = withDelay(delay, run, IGNORE_REDUCED_MOTION);
    return () => cancelAnimation(progress);
  }, []);
  return progress;
}
