/*
 * Checks where a released row comes to rest: by its position after a slow drag, by its direction
 * after a flick.
 */
import { computeChatRowOffsetAfterSwipe } from './SwipeChatRow';

// The numbers are `end`, `move`, `speed` and the expected offset.
test.each([
  ['a slow drag past the middle opens the row', 50, 50, 100, 88],
  ['a slow drag short of the middle closes the row', 40, 40, 100, 0],
  ['a quick flick to the right opens the row', 7, 25, 900, 88],
  ['a quick flick to the left closes the row', 65, -25, -900, 0],
  ['an open row that has hardly moved stays open', 80, -21, -100, 88],
])('%s', (_move, end, move, speed, rest) => {
  expect(computeChatRowOffsetAfterSwipe(end, move, speed)).toBe(rest);
});
