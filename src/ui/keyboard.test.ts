/*
 * Tests the two calculations behind the keyboard handling with plain numbers, without rendering a
 * screen.
 */
import { keyboardOverlap, revealScrollY } from './keyboard';

test.each([
  ['there is no keyboard', 800, undefined, 0],
  ["the view hasn't been measured yet", 0, 520, 0],
  ['the keyboard covers the lower part of the view', 800, 520.4, 280],
  ['the keyboard begins below the view', 500, 520, 0],
])('measures the covered height if %s', (_situation, viewBottom, keyboardTop, covered) => {
  expect(keyboardOverlap(viewBottom, keyboardTop)).toBe(covered);
});

// The visible part runs from 400 to 900. A field at 900 ends at 964 with its margin, so the page
// scrolls to 464.
test.each([
  ['is below the visible part', 900, 464],
  ['is above the visible part', 380, 364],
  ['is the first on the page', 10, 0],
  ['is already visible', 600, undefined],
])('scrolls no further than necessary to a field that %s', (_situation, fieldTop, scrollTo) => {
  expect(revealScrollY(fieldTop, 48, 400, 500)).toBe(scrollTo);
});
