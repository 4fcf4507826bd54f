import type { ViewStyle } from 'react-native';
import { css } from 'react-native-reanimated';

type Look = Pick<ViewStyle, 'opacity' | 'transform'>;

/**
 * Precomputes an animation as keyframes that run without JavaScript. `look(t)` returns the style, with `t` running from
 * 0 to 1. Sparks and tiles dropping onto a table come by the dozen, and computing each of their frames in JS would make
 * dragging stutter. Create each animation only once, not in every render; `animationDelayStyle` adds a delay.
 */
export function bakedAnimation(duration: number, look: (t: number) => Look, steps = 24) {
  const frames = Array.from({ length: steps + 1 }, (_, step) => [`${(100 * step) / steps}%`, look(step / steps)]);
  return {
    animationName: css.keyframes<Look>(Object.fromEntries(frames)),
    animationDuration: duration,
    animationTimingFunction: 'linear',
    // Shows the first frame during a delay, and keeps the last one at the end.
    animationFillMode: 'both',
  } as const;
}

export const animationDelayStyle = (delay: number) => ({ animationDelay: delay });

/**
 * Makes an animation stop affecting the view once it is over. Use it for an entrance that ends in the view's normal
 * style.
 */
export const FILL_BACKWARDS_STYLE = { animationFillMode: 'backwards' } as const;

/** Makes an animation repeat forever. */
export const LOOP_FOREVER_STYLE = { animationIterationCount: 'infinite' } as const;

/**
 * Animates back and forth between two styles forever, each way in `duration`. Create it once, outside of components.
 * Leave it out while decoration is off, except for hints about what to do next, such as a slot that waits for a tile.
 */
export const backAndForthAnimation = (from: Look, to: Look, duration: number, delay = 0) =>
  ({
    animationName: css.keyframes<Look>({ from, to }),
    animationDuration: duration,
    animationDelay: delay,
    animationDirection: 'alternate',
    animationIterationCount: 'infinite',
    animationTimingFunction: 'ease-in-out',
    // Shows the first frame during the delay.
    animationFillMode: 'backwards',
  }) as const;

const FULL_TURN = css.keyframes<Look>({
  from: { transform: [{ rotate: '0deg' }] },
  to: { transform: [{ rotate: '360deg' }] },
});

/** Rotates forever, with one turn in `duration`. */
export const endlessSpinStyle = (duration: number) =>
  ({
    animationName: FULL_TURN,
    animationDuration: duration,
    animationIterationCount: 'infinite',
    animationTimingFunction: 'linear',
  }) as const;

export const outCubic = (t: number): number => 1 - (1 - t) ** 3;
export const outQuad = (t: number): number => 1 - (1 - t) ** 2;
