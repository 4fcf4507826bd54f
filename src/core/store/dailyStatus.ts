import { dateKey, daysBetween } from '../dailyStreak';
import { isYes } from '../lookup';
import { api } from '../service/api';
import { serviceTime } from '../service/serviceTime';
import { longAgo, stopwatch } from '../stopwatch';
import { stillPlaying } from './lateAnswers';
import { storeGuards } from './storeGuards';
import type { AppState, Store } from './storeTypes';

/** Several places show the reward, and each of them asks. */
const AGAIN_MS = 10_000;
let sinceAsked = longAgo;

/** How long the service's day had still to go when it last said so. */
let dayEnd: { inMs: number; since: () => number } | null = null;

/** Whole seconds until the service's next day; null when it hasn't said when that is. */
export const secsUntilNewDay = (): number | null =>
  dayEnd && Math.max(0, Math.ceil((dayEnd.inMs - dayEnd.since()) / 1000));

const DAY_MS = 86_400_000;
const FIVE_MINUTES_MS = 300_000;

/** How long the day of now still goes on: the service's, or the phone's until the service has told of its own. */
function restOfDay(): number {
  const now = Date.now();
  const left = dayEnd ? dayEnd.inMs - dayEnd.since() : new Date(now).setHours(24, 0, 0, 0) - now;
  // A day that has ended since the service told of it has been followed by another.
  return left > 0 ? left : (left % DAY_MS) + DAY_MS;
}

/** Whether the service has written this time today. */
export const isFromToday = (time: string): boolean => !(Date.parse(time) < serviceTime() + restOfDay() - DAY_MS);

/** The middle of the service's day, by the phone's clock. */
const noonAtService = (): number => Date.now() + restOfDay() - DAY_MS / 2;

/**
 * What the phone's clock shows when the service's shows this date and hour. Until the service has told when its day ends, the
 * two are taken for one. Months count from 0.
 */
export function momentAtService(year: number, month: number, day: number, hours: number, minutes: number): Date {
  if (!dayEnd) return new Date(year, month, day, hours, minutes);
  const afterGreenwich = (noonAtService() % DAY_MS) - DAY_MS / 2;
  // Neither the time that answers take nor a clock that is a little off makes 21:01 of 21:00.
  const shift = Math.round(afterGreenwich / FIVE_MINUTES_MS) * FIVE_MINUTES_MS;
  return new Date(Date.UTC(year, month, day, hours, minutes) + shift);
}

/**
 * The service's day, for the phone's calendar. Abroad, or on a phone whose clock is wrong, the two turn the page at
 * different hours, and the reward comes with the service's.
 */
export function rewardDay(): Date {
  if (!dayEnd) return new Date();
  const noon = new Date(noonAtService());
  return new Date(noon.getUTCFullYear(), noon.getUTCMonth(), noon.getUTCDate(), 12);
}

/**
 * Call it as the service is asked where the streak stands; the result takes the answer over. A reward that is being
 * claimed meanwhile is newer than any answer.
 */
export function expectDailyStatus({ setState }: Store) {
  const isHere = stillPlaying();
  const isNewest = storeGuards.daily.ask();
  sinceAsked = stopwatch();
  return (answer: Awaited<ReturnType<typeof api.dailyStatus>> | null) => {
    const { streak, claimedToday, resetsIn = 0 } = answer ?? {};
    if (resetsIn > 0) dayEnd = { inMs: 1000 * resetsIn, since: stopwatch() };
    if ((streak ?? claimedToday) === undefined || !isHere()) return;
    if (storeGuards.claimingIn === storeGuards.signIns || !isNewest()) return;
    setState((held) => dailyState(Number(streak) || 0, isYes(claimedToday), held));
  };
}

/**
 * Asks where the streak stands. The service says when a new day begins: a phone abroad, or one whose clock is wrong, turns
 * the page at another hour, and another phone of the player may have claimed.
 */
export async function refreshDailyStatus(store: Store): Promise<void> {
  if (!store.getState().isAuthenticated || sinceAsked() < AGAIN_MS) return;
  const takeStatus = expectDailyStatus(store);
  takeStatus(await api.dailyStatus().catch(() => null));
}

/** What the service says of the streak, as the phone's calendar has it. */
function dailyState(
  dailyStreak: number,
  claimedToday: boolean,
  held: AppState,
): Pick<AppState, 'dailyStreak' | 'lastClaimDate'> {
  if (claimedToday) return { dailyStreak, lastClaimDate: dateKey(rewardDay()) };
  // A streak without today's claim ends yesterday; without that date it would begin again at day one.
  if (dailyStreak > 0) {
    const yesterday = rewardDay();
    yesterday.setDate(yesterday.getDate() - 1);
    return { dailyStreak, lastClaimDate: dateKey(yesterday) };
  }
  // The service forgets a streak that has broken. The player is told why it begins anew.
  const hasBroken = daysBetween(held.lastClaimDate, dateKey(rewardDay())) > 1;
  return hasBroken ? held : { dailyStreak: 0, lastClaimDate: '' };
}
