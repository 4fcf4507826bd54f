import { dateKey, daysBetween } from '../dailyStreak';
import { isYes } from '../lookup';
import { api } from '../service/api';
import { serviceTime } from '../service/serviceTime';
import { stopwatch } from '../stopwatch';
import { sessionGuard } from './staleResponses';
import { storeGuards } from './storeGuards';
import type { Store, StoreState } from './storeTypes';

/** Minimum time between two requests, as several places show the reward and each requests it. */
const MIN_INTERVAL_MS = 10_000;

/** Whole seconds until the service's next day; null if it hasn't reported when that begins. */
export function secsUntilNewDay(): number | null {
  const { dayEnd } = storeGuards;
  return dayEnd && Math.max(0, Math.ceil((dayEnd.inMs - dayEnd.since()) / 1000));
}

const DAY_MS = 86_400_000;
const FIVE_MINUTES_MS = 300_000;

/** Milliseconds left of the current day: the service's, or the phone's until the service has reported its own. */
function msLeftOfDay(): number {
  const { dayEnd } = storeGuards;
  const now = Date.now();
  const left = dayEnd ? dayEnd.inMs - dayEnd.since() : new Date(now).setHours(24, 0, 0, 0) - now;
  // The reported day has ended, so the current one is a later day.
  return left > 0 ? left : (left % DAY_MS) + DAY_MS;
}

/** Whether a timestamp of the service is from its current day. */
export const isFromToday = (time: string): boolean => !(Date.parse(time) < serviceTime() + msLeftOfDay() - DAY_MS);

/** Noon of the service's current day, as a timestamp of the phone's clock. */
const noonAtService = (): number => Date.now() + msLeftOfDay() - DAY_MS / 2;

/**
 * Returns the moment at which the service's clock shows this date and time. Until the service has reported when its day
 * ends, it is assumed to be in the phone's time zone. Months count from 0.
 */
export function momentAtService(year: number, month: number, day: number, hours: number, minutes: number): Date {
  if (!storeGuards.dayEnd) return new Date(year, month, day, hours, minutes);
  const msBehindUtc = (noonAtService() % DAY_MS) - DAY_MS / 2;
  // Rounding to five minutes removes response times and small clock errors, which would turn 21:00 into 21:01.
  const shift = Math.round(msBehindUtc / FIVE_MINUTES_MS) * FIVE_MINUTES_MS;
  return new Date(Date.UTC(year, month, day, hours, minutes) + shift);
}

/**
 * Returns the service's current date for the phone's calendar. On a phone abroad, or one whose clock is wrong, the two
 * days begin at different hours, and the reward follows the service's.
 */
export function rewardDay(): Date {
  if (!storeGuards.dayEnd) return new Date();
  const noon = new Date(noonAtService());
  return new Date(noon.getUTCFullYear(), noon.getUTCMonth(), noon.getUTCDate(), 12);
}

/**
 * Call this when requesting the daily status; the returned function applies the response. The streak in it is ignored
 * while a reward is being claimed, as the claim is newer.
 */
export function dailyStatusReceiver({ setState }: Store) {
  const isStillSignedIn = sessionGuard();
  const isNewest = storeGuards.daily.ask();
  storeGuards.sinceDailyAsked = stopwatch();
  return (answer: Awaited<ReturnType<typeof api.dailyStatus>> | null) => {
    const { streak, claimedToday, resetsIn = 0 } = answer ?? {};
    if (resetsIn > 0) storeGuards.dayEnd = { inMs: 1000 * resetsIn, since: stopwatch() };
    if ((streak ?? claimedToday) === undefined || !isStillSignedIn()) return;
    if (storeGuards.claimingIn === storeGuards.signIns || !isNewest()) return;
    setState((held) => toDailyState(Number(streak) || 0, isYes(claimedToday), held));
  };
}

/**
 * Reloads the daily streak. The phone can't work it out alone: the service's day may begin at another hour, and the
 * player may have claimed the reward on another phone.
 */
export async function refreshDailyStatus(store: Store): Promise<void> {
  if (!store.getState().isAuthenticated || storeGuards.sinceDailyAsked() < MIN_INTERVAL_MS) return;
  const applyStatus = dailyStatusReceiver(store);
  applyStatus(await api.dailyStatus().catch(() => null));
}

/** Converts the service's streak to dates of the phone's calendar. */
function toDailyState(
  dailyStreak: number,
  claimedToday: boolean,
  current: StoreState,
): Pick<StoreState, 'dailyStreak' | 'lastClaimDate'> {
  if (claimedToday) return { dailyStreak, lastClaimDate: dateKey(rewardDay()) };
  // A streak without today's claim was last claimed yesterday. Without that date, it would start again at day one.
  if (dailyStreak > 0) {
    const yesterday = rewardDay();
    yesterday.setDate(yesterday.getDate() - 1);
    return { dailyStreak, lastClaimDate: dateKey(yesterday) };
  }
  // The service reports a broken streak as none. Keep the old one, which shows the player why it starts again.
  const hasBroken = daysBetween(current.lastClaimDate, dateKey(rewardDay())) > 1;
  return hasBroken ? current : { dailyStreak: 0, lastClaimDate: '' };
}
