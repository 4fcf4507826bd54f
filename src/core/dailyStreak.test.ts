/*
 * Checks which daily reward a player can claim, which one follows it, and how days between dates
 * are counted. `resolveDailyStatus` gets a fixed `now`, so results don't depend on the day of the
 * run. The expected numbers need a cycle of ten rewards.
 */
import { dailyRewards, dateKey, daysBetween, nextDailyReward, resolveDailyStatus } from './dailyStreak';

/**
 * Months count from 0, so 2 is March. This is local time, as in `dateKey`, so the key is the same
 * in each time zone.
 */
const NOON = new Date(2026, 2, 10, 12);
const TODAY = '2026-03-10';
const YESTERDAY = '2026-03-09';

test.each([
  ['nothing yet', 3, '', 1, 0, {}],
  ['today', 0, TODAY, 1, 1, { claimedToday: true }],
  ['today', 4, TODAY, 4, 4, { claimedToday: true }],
  ['today', 12, TODAY, 10, 10, { claimedToday: true, cycleComplete: true }],
  ['tomorrow (by a clock that was set back since)', 4, '2026-03-11', 4, 4, { claimedToday: true }],
  ['yesterday', 4, YESTERDAY, 5, 4, {}],
  ['yesterday', 10, YESTERDAY, 1, 0, { cycleComplete: true }],
  ['two days ago', 4, '2026-03-08', 1, 0, { streakBroken: true }],
  ['two days ago', -1, '2026-03-08', 1, 0, {}],
])(
  'finds the reward for a player who claimed %s, with a streak of %d',
  (_when, streak, lastClaim, activeDay, completed, flags) => {
    expect(resolveDailyStatus(streak, lastClaim, NOON)).toEqual({
      activeDay,
      completed,
      claimedToday: false,
      streakBroken: false,
      cycleComplete: false,
      ...flags,
      reward: dailyRewards()[activeDay - 1],
    });
  },
);

test.each([
  [3, 4],
  [10, 1],
  // The service may have shortened the list of rewards since.
  [11, 1],
])('day %d is followed by day %d', (activeDay, next) => {
  expect(nextDailyReward({ ...resolveDailyStatus(0, '', NOON), activeDay }).day).toBe(next);
});

test('counts the midnights between two dates, not the hours', () => {
  expect(daysBetween(dateKey(new Date(2026, 9, 24, 23, 59)), dateKey(new Date(2026, 9, 25, 0, 1)))).toBe(1);
  // Where clocks go back on this date, it lasts 25 hours.
  expect(daysBetween(dateKey(new Date(2026, 9, 25, 0, 1)), dateKey(new Date(2026, 9, 25, 23, 59)))).toBe(0);
  // 31 days to January 31, 28 to February 28, and 1 more.
  expect(daysBetween('2025-12-31', '2026-03-01')).toBe(60);
});
