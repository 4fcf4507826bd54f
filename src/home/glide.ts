import type { ViewStyle } from 'react-native';
import { Easing, type SharedValue, withTiming } from 'react-native-reanimated';

export const GLIDE_MS = 550;
/** Every glide of the ring. */
const SLIDE_T = { duration: GLIDE_MS, easing: Easing.bezier(0.22, 1, 0.36, 1) };

/** Lets a value glide to `target` from wherever it stands. */
export function glideTo(value: SharedValue<number>, target: number): void {
  'worklet';
  value.value = withTiming(target, SLIDE_T);
}

/** For what is placed by such values; `gliding` is false while it hangs on the finger. */
export function glideStyle(_gliding: boolean): ViewStyle {
  'worklet';
  return {};
}

/** For what comes onto the ring from one of its sides: its place is still far out, and it glides in from there. */
export const arrivalStyle = (_side: number): ViewStyle => ({});
