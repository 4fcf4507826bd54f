import type { ViewStyle } from 'react-native';
import { Easing, type SharedValue, withTiming } from 'react-native-reanimated';

export const GLIDE_MS = 550;
/** Timing of every glide of the ring. */
const SLIDE_T = { duration: GLIDE_MS, easing: Easing.bezier(0.22, 1, 0.36, 1) };

/** Animates a value to `target` from wherever it is. */
export function glideTo(value: SharedValue<number>, target: number): void {
  'worklet';
  value.value = withTiming(target, SLIDE_T);
}

/**
 * Returns an additional style for a view that `glideTo` moves. It is empty here, because only browsers need one.
 * `gliding` is false while the view follows the finger, and when it jumps.
 */
export function glideStyle(_gliding: boolean): ViewStyle {
  'worklet';
  return {};
}

/**
 * Returns an entrance animation for a slide that mounts. It is empty here, because a turning ring already moves its new
 * slides in from the side.
 */
export const slideArrivalStyle = (_side: number): ViewStyle => ({});
