import { keyboardLift } from './keyboardLift';

test.each([
  ['a window that has shrunk for the keyboard', 300, 800, 500, 0],
  ['a window that has stayed as it was', 300, 800, 800, 300],
  ['a window that has shrunk by a bar', 320, 800, 790, 310],
  ['a screen that was never seen without it', 300, 0, 500, 300],
  ['an error of measurement', 12, 0, 0, 0],
  ['the least that counts', 13, 0, 0, 13],
])('%s', (_situation, keyboard, closed, current, lift) => {
  expect(keyboardLift(keyboard, closed, current)).toBe(lift);
});
