import type { ViewStyle } from 'react-native';
import { css, cubicBezier } from 'react-native-reanimated';

type Look = Pick<ViewStyle, 'opacity' | 'transform'>;

/**
 * Swings a view between two looks without end. It tells the player what to do next, so it also moves where decoration
 * stands still. Described once and then played without any script: a table may breathe in several places during a drag.
 */
export const breath = (from: Look, to: Look, duration: number, delay = 0) => ({
  animationName: css.keyframes<Look>({ from, to }),
  animationDuration: duration,
  animationDelay: delay,
  animationDirection: 'alternate' as const,
  animationIterationCount: 'infinite' as const,
  animationTimingFunction: cubicBezier(0.37, 0, 0.63, 1),
});
