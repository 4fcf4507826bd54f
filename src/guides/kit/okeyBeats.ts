import { keyframes, moveTransforms } from '../frame/keyframes';

/** Loop duration of the tile games' scenes in milliseconds. Most keyframes below are made for it. */
export const LOOP_MS = 3600;

/**
 * Keyframes of a piece that pops in at `start` percent of the loop. All these pieces disappear together near the end.
 */
const beat = (start: number) =>
  keyframes({
    [`0%, ${start}%`]: { opacity: 0, transform: [{ translateY: 12 }, { scale: 0.8 }] },
    [`${start + 7}%`]: { opacity: 1, transform: [{ translateY: -3 }, { scale: 1.05 }] },
    [`${start + 11}%, 88%`]: { opacity: 1, transform: [{ translateY: 0 }, { scale: 1 }] },
    '95%, 100%': { opacity: 0, transform: [{ translateY: 0 }, { scale: 0.96 }] },
  });

export const kfS1 = beat(4);
export const kfS2 = beat(16);
export const kfS3 = beat(28);
export const kfS4 = beat(40);
export const kfS5 = beat(52);

/** Keyframes of a piece that appears after those with `kfS1` to `kfS5`. */
export const kfReady = keyframes({
  '0%, 64%': { opacity: 0, transform: [{ scale: 0.85 }] },
  '70%': { opacity: 1, transform: [{ scale: 1.06 }] },
  '74%, 88%': { opacity: 1, transform: [{ scale: 1 }] },
  '95%, 100%': { opacity: 0, transform: [{ scale: 0.96 }] },
});

/** Keyframes of a ring under a finger that taps at `start` percent of the loop. */
const tap = (start: number) =>
  keyframes({
    [start ? `0%, ${start}%` : '0%']: { opacity: 0, transform: [{ scale: 0.5 }] },
    [`${start + 5}%`]: { opacity: 1, transform: [{ scale: 0.7 }] },
    [`${start + 18}%, 100%`]: { opacity: 0, transform: [{ scale: 1.5 }] },
  });

export const kfTapA = tap(0);
export const kfTapB = tap(46);
export const kfTapC = tap(68);

const turned = (rotateY: string) => ({ transform: [{ perspective: 500 }, { rotateY }] });

/** A face-down tile turns over: first its back turns away, then its face turns in. */
export const kfFlipA = keyframes({
  '0%, 8%': turned('0deg'),
  '20%, 90%': turned('90deg'),
  '100%': turned('0deg'),
});
export const kfFlipB = keyframes({
  '0%, 20%': turned('-90deg'),
  '32%, 82%': turned('0deg'),
  '90%, 100%': turned('-90deg'),
});

/** Keyframes of two pieces that alternate. */
export const kfSwapA = keyframes({ '0%, 42%': { opacity: 1 }, '50%, 92%': { opacity: 0 }, '100%': { opacity: 1 } });
export const kfSwapB = keyframes({ '0%, 42%': { opacity: 0 }, '50%, 92%': { opacity: 1 }, '100%': { opacity: 0 } });

const thrown = (x: number, y: number, rotate = '0deg') => moveTransforms(x, y, { rotate });

/** A tile flies from the rack up to the table. */
export const kfThrow = keyframes({
  '0%, 50%': { opacity: 1, transform: thrown(0, 0) },
  '54%': { opacity: 1, transform: thrown(0, -12) },
  '70%': { opacity: 1, transform: thrown(-6, -144, '-8deg') },
  '74%': { opacity: 1, transform: thrown(-6, -136) },
  '78%, 92%': { opacity: 1, transform: thrown(-6, -138) },
  '96%': { opacity: 0, transform: thrown(-6, -138) },
  '97%': { opacity: 0, transform: thrown(0, 0) },
  '100%': { opacity: 1, transform: thrown(0, 0) },
});

export const kfGlow = keyframes({
  '0%, 100%': { opacity: 0.55, transform: [{ scale: 0.94 }] },
  '50%': { opacity: 1, transform: [{ scale: 1.06 }] },
});
