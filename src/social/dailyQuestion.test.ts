/*
 * Checks the daily question's opening time, answer percentages and greeting. The clock tests first
 * set the phone's clock right or wrong, then report the service's time and the time left until the
 * reset. They expect an opening time that fits the phone's clock, even if that clock is wrong.
 */
import { fakeSignIn } from '../core/service/fakePlayer';
import { noteServiceTime } from '../core/service/serviceTime';
import { useAppStore } from '../core/store';
import { dailyStatusResponseReceiver } from '../core/store/dailyStatus';
import { answerPercentages, formatDailyQuestionOpeningTime, greetingForSameAnswer } from './dailyQuestion';

beforeEach(() => fakeSignIn({ id: 'u1' }));

test.each([
  ['2025-03-07 21:30:00', 'bugün 21:30'],
  ['2025-03-08 09:05', 'Cmt 09:05'],
  ['2025-03-14 21:30:00', 'Cum 21:30'],
  ['soon', ''],
  [undefined, ''],
])('shows the opening time %s as "%s"', (nextStart, text) => {
  // The month 2 is March, so the phone shows Friday 7 March. The 14th is a Friday too, but another
  // date, so it gets "Cum" and not "bugün".
  expect(formatDailyQuestionOpeningTime(nextStart, new Date(2025, 2, 7, 23, 50))).toBe(text);
});

test.each([
  ['abroad', 0],
  // Some players set the clock by hand, because their phone has the wrong time zone.
  ['if it is an hour fast', 60],
  ['if it is ten minutes slow', -10],
])("shows the opening time by the phone's own clock %s", (_where, minutesFast) => {
  // It is 15:00 in Turkey, nine hours before midnight. The response took two seconds.
  const time = Date.UTC(2025, 2, 7, 12);
  const now = time + minutesFast * 60_000;
  jest.useFakeTimers({ now });
  noteServiceTime(new Date(time).toUTCString());
  dailyStatusResponseReceiver(useAppStore)({ resetsIn: 9 * 3600 + 2 });
  // The hours count from 15:00 in Turkey, so 11:00 on the next day is 20 hours away.
  for (const [nextStart, hours] of [
    ['2025-03-07 15:30:00', 0.5],
    ['2025-03-07 21:00:00', 6],
    ['2025-03-08 11:00:00', 20],
  ] as const) {
    // The expected text uses local getters, so the test passes in other time zones too.
    const opens = new Date(now + hours * 3_600_000);
    const clock = [opens.getHours(), opens.getMinutes()].map((part) => String(part).padStart(2, '0')).join(':');
    expect(formatDailyQuestionOpeningTime(nextStart, opens)).toBe(`bugün ${clock}`);
  }
  jest.useRealTimers();
});

test('rounds each percentage on its own, and returns zeros if nobody has answered', () => {
  const question = { id: 'q', text: '', options: ['a', 'b', 'c'] };
  expect(answerPercentages({ question, totals: [1, 1, 1] })).toEqual([33, 33, 33]);
  expect(answerPercentages({ question, totals: [3, 1] })).toEqual([75, 25, 0]);
  // The sum 0 is replaced by 1, because 0 / 0 would give NaN.
  expect(answerPercentages({ question, totals: [0, 0, 0] })).toEqual([0, 0, 0]);
  expect(greetingForSameAnswer('')).not.toContain('“');
});
