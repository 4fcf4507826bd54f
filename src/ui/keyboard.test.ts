import { keyboardOverlap, revealScrollY } from './keyboard';

test.each([
  ['no keyboard shows', 800, undefined, 0],
  ['the view is not measured yet', 0, 520, 0],
  ['it covers the lower part', 800, 520.4, 280],
  ['it begins below the view', 500, 520, 0],
])('covers what it should when %s', (_situation, viewBottom, keyboardTop, covered) => {
  expect(keyboardOverlap(viewBottom, keyboardTop)).toBe(covered);
});

test.each([
  ['lies below what can be seen', 900, 464],
  ['lies above it', 380, 364],
  ['is the first of the page', 10, 0],
  ['can be seen', 600, undefined],
])('scrolls just enough for a field that %s', (_situation, fieldTop, scrollTo) => {
  expect(revealScrollY(fieldTop, 48, 400, 500)).toBe(scrollTo);
});
