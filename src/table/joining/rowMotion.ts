import { useMemo } from 'react';
import { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

/** Animations that the list plays on one of its rows. */
export interface RowMotion {
  /** Moves the row to its place, starting this many points below it. */
  glide(points: number): void;
  appear(): void;
}

export function useRowMotion(duration: number) {
  const shift = useSharedValue(0);
  const shown = useSharedValue(1);
  const motion = useMemo((): RowMotion => {
    return {
      glide(points) {
        shift.value = points;
        shift.value = withTiming(0, { duration });
      },
      appear() {
        shown.value = 0;
        shown.value = withTiming(1, { duration });
      },
    };
  }, [shift, shown, duration]);
  const style = useAnimatedStyle(() => ({ opacity: shown.value, transform: [{ translateY: shift.value }] }));
  return { motion, style, ref: undefined };
}
