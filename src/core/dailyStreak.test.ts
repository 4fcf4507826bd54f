import { dailyRewards, dateKey, daysBetween, nextDailyReward, resolveDailyStatus } from './dailyStreak';

const NOON = new Date(2026, 2, 10, 12);
const TODAY = '2026-03-10';
const YESTERDAY = '2026-03-09';

test.each([
  ['never', 3, '', 1, 0, {}],
  ['today', 0, TODAY, 1, 1, { claimedToday: true }],
  ['today', 4, TODAY, 4, 4, { claimedToday: true }],
  ['today', 12, TODAY, 10, 10, { claimedToday: true, cycleComplete: true }],
  ['tomorrow, on a phone whose clock went back', 4, '2026-03-11', 4, 4, { claimedToday: true }],
  ['yesterday', 4, YESTERDAY, 5, 4, {}],
  ['yesterday', 10, YESTERDAY, 1, 0, { cycleComplete: true }],
  ['two days ago', 4, '2026-03-08', 1, 0, { streakBroken: true }],
  ['two days ago', -1, '2026-03-08', 1, 0, {}],
])('last claimed %s with a streak of %d', (_when, streak, lastClaim, activeDay, completed, flags) => {
  expect(resolveDailyStatus(streak, lastClaim, NOON)).toEqual({
    activeDay,
    completed,
    claimedToday: false,
    streakBroken: false,
    cycleComplete: false,
    ...flags,
    reward: dailyRewards()[activeDay - 1],
  });
});

test.each([
  [3, 4],
  [10, 1],
  // The service may have shortened the ladder since.
  [11, 1],
])('after day %d comes day %d', (activeDay, next) => {
  expect(nextDailyReward({ ...resolveDailyStatus(0, '', NOON), activeDay }).day).toBe(next);
});

test('a minute over midnight is a day, a whole day is none', () => {
  expect(daysBetween(dateKey(new Date(2026, 9, 24, 23, 59)), dateKey(new Date(2026, 9, 25, 0, 1)))).toBe(1);
  expect(daysBetween(dateKey(new Date(2026, 9, 25, 0, 1)), dateKey(new Date(2026, 9, 25, 23, 59)))).toBe(0);
  expect(daysBetween('2025-12-31', '2026-03-01')).toBe(60);
});
