import { restOf } from './SwipeChatRow';

test.each([
  ['a slow drag beyond the middle', 50, 50, 100, 88],
  ['a slow drag that ends before it', 40, 40, 100, 0],
  ['a quick flick of a closed row to the right', 7, 25, 900, 88],
  ['a quick flick of an open row to the left', 65, -25, -900, 0],
  ['an open row that was hardly moved', 80, -21, -100, 88],
])('%s', (_move, end, move, speed, rest) => {
  expect(restOf(end, move, speed)).toBe(rest);
});
