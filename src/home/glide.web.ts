import { StyleSheet, type ViewStyle } from 'react-native';
import type { SharedValue } from 'react-native-reanimated';

// Between two neighbouring positions of the ring, a slide's pose changes almost linearly, so a CSS transition can
// animate it. The browser runs the transition outside the JS thread, which renders the newly selected game at the same
// time.

export const GLIDE_MS = 550;

export function glideTo(value: SharedValue<number>, target: number): void {
  value.value = target;
}

const GLIDE_STYLE = {
  transitionProperty: 'transform, opacity',
  transitionTimingFunction: 'cubic-bezier(0.22, 1, 0.36, 1)',
  transitionDuration: `${GLIDE_MS}ms`,
} as ViewStyle;
const FOLLOW_STYLE = { transitionDuration: '0ms' } as ViewStyle;

export const glideStyle = (gliding: boolean): ViewStyle => (gliding ? GLIDE_STYLE : FOLLOW_STYLE);

const arrivalFrom = (x: number) =>
  ({
    animationKeyframes: { from: { opacity: 0, transform: `translateX(${x}px)` } },
    animationDuration: `${GLIDE_MS}ms`,
    animationTimingFunction: 'cubic-bezier(0.22, 1, 0.36, 1)',
  }) as ViewStyle;
const ARRIVALS = StyleSheet.create({ left: arrivalFrom(-98), middle: arrivalFrom(0), right: arrivalFrom(98) });

export const slideArrivalStyle = (side: number): ViewStyle =>
  side === 0 ? ARRIVALS.middle : side < 0 ? ARRIVALS.left : ARRIVALS.right;
