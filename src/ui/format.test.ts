/*
 * Pins the rounding of the three number formats with tables of input and expected text.
 */
import { formatBalance, formatChips, formatNumber } from './format';

// The unit is picked before rounding, so 999,999 stays in K and gives 1000K. Negative amounts keep
// their decimal even beyond 100M.
test.each([
  [0, '0'],
  [999, '999'],
  [1000, '1K'],
  [1250, '1.3K'],
  [1450, '1.4K'],
  [12_345, '12.3K'],
  [999_999, '1000K'],
  [1_000_000, '1M'],
  [12_345_678, '12.3M'],
  [123_456_789, '123M'],
  [1_234_567_890, '1.23B'],
  [123_456_789_012, '123B'],
  [1_500_000_000_000, '1.5T'],
  [-1500, '-1.5K'],
  [-123_456_789, '-123.5M'],
])('formats %d chips as %s', (amount, text) => {
  expect(formatChips(amount)).toBe(text);
});

// 24,960 loses its remainder of 60 to the step of 100, hence 24.9K.
test.each([
  [999, '999'],
  [24_960, '24.9K'],
  [25_000, '25K'],
  [999_999, '999.9K'],
  [4_960_000, '4.9M'],
  [99_990_000, '99.9M'],
  [123_956_789, '123M'],
  [1_999_999_999, '1.99B'],
])('formats a balance of %d as %s', (chips, text) => {
  expect(formatBalance(chips)).toBe(text);
});

test.each([
  [999, '999'],
  [1250, '1.3k'],
  [1_000_000, '1000k'],
  [-1500, '-1500'],
])('formats a count of %d as %s', (count, text) => {
  expect(formatNumber(count)).toBe(text);
});
