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

/** For an entrance, which ends where its view stands anyway: once it is over, nothing of it is left to play. */
export const thenRest = { animationFillMode: 'backwards' } as const;

/** For what goes on for as long as its view is there. */
export const again = { animationIterationCount: 'infinite' } as const;

/**
 * There and back between two looks for ever, each way in `duration`. Made once and kept, like a film. What tells the player
 * what to do next, as a slot that waits for a tile, also moves where decoration stands still.
 */
export const swing = (from: Look, to: Look, duration: number, delay = 0) =>
  ({
    animationName: css.keyframes<Look>({ from, to }),
    animationDuration: duration,
    animationDelay: delay,
    animationDirection: 'alternate',
    animationIterationCount: 'infinite',
    animationTimingFunction: 'ease-in-out',
    // What waits for its turn stands as it begins.
    animationFillMode: 'backwards',
  }) as const;

const ROUND = css.keyframes<Look>({
  from: { transform: [{ rotate: '0deg' }] },
  to: { transform: [{ rotate: '360deg' }] },
});

/** Round and round for ever, once in `duration`. */
export const turning = (duration: number) =>
  ({
    animationName: ROUND,
    animationDuration: duration,
    animationIterationCount: 'infinite',
    animationTimingFunction: 'linear',
  }) as const;

export const outCubic = (t: number): number => 1 - (1 - t) ** 3;
export const outQuad = (t: number): number => 1 - (1 - t) ** 2;
