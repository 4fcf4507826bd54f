/*
 * Checks the labels of whenLabel at the limits between its units, for odd input and for a phone
 * clock that is wrong. Fake timers fix the phone's time, and noteServiceTime is told the same time
 * before each test, so that ages are exact.
 */
import { noteServiceTime } from '../../core/service/serviceTime';
import { whenLabel } from './whenLabel';

/**
 * Without a zone, this is local time, so the expected date "14.03" doesn't depend on the machine's
 * time zone.
 */
const NOW = '2026-03-20T12:00:00';
beforeEach(() => {
  jest.useFakeTimers({ now: new Date(NOW) });
  noteServiceTime(new Date().toUTCString());
});
afterEach(() => jest.useRealTimers());

const MINUTE = 60;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

test.each([
  [-MINUTE, 'şimdi'],
  [29, 'şimdi'],
  [30, '1 dk'],
  [59 * MINUTE + 29, '59 dk'],
  [59 * MINUTE + 30, '1 sa'],
  [90 * MINUTE, '2 sa'],
  [23.5 * HOUR, '1 g'],
  [1.5 * DAY, '2 g'],
  [6.5 * DAY, '14.03'],
])('after %i seconds, the label is "%s"', (seconds, label) => {
  expect(whenLabel(new Date(Date.now() - 1000 * seconds).toISOString())).toBe(label);
});

test.each([
  ['2026-03-20 11:50:00', '10 dk'],
  ['', ''],
  [undefined, ''],
  ['dün', ''],
])('the label for the time %j is "%s"', (time, label) => {
  expect(whenLabel(time)).toBe(label);
});

test("a new notice isn't shown as old if the phone's clock is three hours ahead", () => {
  jest.setSystemTime(new Date('2026-03-20T12:00:00Z'));
  noteServiceTime('Fri, 20 Mar 2026 09:00:00 GMT');
  expect(whenLabel('2026-03-20T09:00:00Z')).toBe('şimdi');
});
