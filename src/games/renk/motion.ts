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

/** What tells the player something moves also where the phone is asked for little motion. */
export const ALWAYS = ReduceMotion.Never;

interface EntranceOptions {
  easing?: EasingFunction;
  delay?: number;
  onDone?: () => void;
}

/** Runs from 0 to 1 once, from when its view appears. */
export function useEntrance(duration: number, { easing = Easing.linear, delay = 0, onDone }: EntranceOptions = {}) {
  const progress = useSharedValue(0);
  const done = useLatest(onDone);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a view appears once
  useEffect(() => {
    const finish = () => done.current?.();
    const run = withTiming(1, { duration, easing, reduceMotion: ALWAYS }, (finished) => {
      if (finished) scheduleOnRN(finish);
    });
    progress.value = withDelay(delay, run, ALWAYS);
    return () => cancelAnimation(progress);
  }, []);
  return progress;
}
