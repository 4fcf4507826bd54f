/*
 * Checks the arithmetic of `keyboardLift` without rendering anything.
 */
import { keyboardLift } from './keyboardLift';

// The numbers are the keyboard's height, the closed and current heights, and the lift: 320 - (800
// - 790) = 310. The last two rows pin the limit from both sides.
test.each([
  ['no lift if the window has shrunk for the keyboard', 300, 800, 500, 0],
  ["the keyboard's full height if the window hasn't shrunk", 300, 800, 800, 300],
  ["the rest of the keyboard's height if the window has shrunk by a bar", 320, 800, 790, 310],
  ["the keyboard's full height if the screen was never measured without it", 300, 0, 500, 300],
  ['no lift for a measurement error', 12, 0, 0, 0],
  ['the smallest lift that counts', 13, 0, 0, 13],
])('returns %s', (_situation, keyboard, closed, current, lift) => {
  expect(keyboardLift(keyboard, closed, current)).toBe(lift);
});
