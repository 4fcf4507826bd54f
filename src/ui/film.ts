import type { ViewStyle } from 'react-native';
import { css } from 'react-native-reanimated';

type Look = Pick<ViewStyle, 'opacity' | 'transform'>;

/**
 * Writes a movement down in advance, from 0 to 1 of its time, as a style that plays by itself. Sparks, confetti and tiles
 * that drop onto a table come by the dozen: played from here they need no script for each picture, which would be missing
 * under a finger that drags. Films are made once and kept; `later` starts one with a delay.
 */
export function film(duration: number, look: (t: number) => Look, steps = 24) {
  const frames = Array.from({ length: steps + 1 }, (_, step) => [`${(100 * step) / steps}%`, look(step / steps)]);
  return {
    animationName: css.keyframes<Look>(Object.fromEntries(frames)),
    animationDuration: duration,
    animationTimingFunction: 'linear',
    // What waits shows its first picture, and what is over its last one.
    animationFillMode: 'both',
  } as const;
}

export const later = (delay: number) => ({ animationDelay: delay });

export const outCubic = (t: number): number => 1 - (1 - t) ** 3;
export const outQuad = (t: number): number => 1 - (1 - t) ** 2;
