/*
 * Checks how a service time is parsed and how successive responses bound the difference between
 * two clocks. Each range feeds the next `narrowClock` call, so the steps of the second test depend
 * on their order.
 */
import { clockSkew, narrowClock, parseServiceTime } from './lobbyClock';

const noon = Date.UTC(2025, 2, 9, 12);

test.each([
  ['2025-03-09 12:00:00', noon],
  ['2025-03-09T12:00:00.5', noon + 500],
  ['2025-03-09 12:00:00.123456', noon + 123],
  // `Date.parse` alone is too lenient and finds a date in many texts.
  [undefined, null],
  ['', null],
  ['yarın 12', null],
  ['2025-13-09 12:00:00', null],
])("parses the service's time %s as %s", (text, ms) => expect(parseServiceTime(text)).toBe(ms));

test("each response narrows the range of the service's clock, and a response that does not fit replaces the range", () => {
  const whole = narrowClock(null, '2025-03-09 12:00:00', noon - 50, noon + 50);
  expect(whole).toEqual({ lo: -50, hi: 1050 });
  // The fraction makes the resolution 1 ms instead of 1000, so the sample runs from 1250 - 1020 =
  // 230 to 1250 + 1 - 1000 = 251, inside the first range.
  const exact = narrowClock(whole, '2025-03-09 12:00:01.250', noon + 1000, noon + 1020);
  expect(exact).toEqual({ lo: 230, hi: 251 });
  expect(clockSkew(exact!)).toBe(240.5);
  // The phone's clock was set back by an hour.
  const hour = 3_600_000;
  const later = narrowClock(exact, '2025-03-09 12:00:02.000', noon + 2000 - hour, noon + 2010 - hour);
  expect(later).toEqual({ lo: hour - 10, hi: hour + 1 });
  expect(narrowClock(later, 'bozuk', 1, 2)).toBe(later);
  expect(narrowClock(later, '2025-03-09 12:00:02', 2, 1)).toBe(later);
});
