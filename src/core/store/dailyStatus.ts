import { dateKey, daysBetween } from '../dailyStreak';
import { isTrueOrOne } from '../lookup';
import { api } from '../service/api';
import { serviceTime } from '../service/serviceTime';
import { startStopwatch } from '../stopwatch';
import { internalStoreState } from './internalStoreState';
import { stillSignedInGuard } from './staleResponses';
import type { Store, StoreState } from './storeTypes';

/**
 * For this long after a request, `refreshDailyStatus` sends no other. Several places show the reward, and each of them
 * reloads the daily status.
 */
const MIN_INTERVAL_MS = 10_000;

/**
 * Returns the whole seconds until the service's next day, and 0 once that has begun. Returns null if the service hasn't
 * reported yet when it begins.
 */
export function secsUntilNewDay(): number | null {
  const { dayEnd } = internalStoreState;
  return dayEnd && Math.max(0, Math.ceil((dayEnd.inMs - dayEnd.since()) / 1000));
}

const DAY_MS = 86_400_000;
const FIVE_MINUTES_MS = 300_000;

/**
 * Returns the milliseconds until the service's current day ends. Until the service has reported that, the phone's own
 * day counts.
 */
function msLeftOfDay(): number {
  const { dayEnd } = internalStoreState;
  const now = Date.now();
  const left = dayEnd ? dayEnd.inMs - dayEnd.since() : new Date(now).setHours(24, 0, 0, 0) - now;
  // If the reported day has already ended, assume that each day after it lasts 24 hours.
  return left > 0 ? left : (left % DAY_MS) + DAY_MS;
}

/** Whether a timestamp of the service is from its current day. If it can't be parsed, it counts as from today. */
export const isFromToday = (time: string): boolean => !(Date.parse(time) < serviceTime() + msLeftOfDay() - DAY_MS);

/** Noon of the service's current day, as a timestamp of the phone's clock. */
const noonAtService = (): number => Date.now() + msLeftOfDay() - DAY_MS / 2;

/**
 * Returns the moment at which the service's clock shows this date and time. Until the service has reported when its day
 * ends, it is assumed to be in the phone's time zone. Months count from 0.
 */
export function fromServiceClock(year: number, month: number, day: number, hours: number, minutes: number): Date {
  if (!internalStoreState.dayEnd) return new Date(year, month, day, hours, minutes);
  const msBehindUtc = (noonAtService() % DAY_MS) - DAY_MS / 2;
  // Rounding to five minutes removes small clock errors. Otherwise, a phone whose clock is a few seconds slow would
  // turn 21:00 into 20:59.
  const shift = Math.round(msBehindUtc / FIVE_MINUTES_MS) * FIVE_MINUTES_MS;
  return new Date(Date.UTC(year, month, day, hours, minutes) + shift);
}

/**
 * Returns a `Date` whose year, month and day are today's at the service. The reward follows the service's day, which
 * may begin at another hour than the phone's, for example if the phone is abroad. Until the service has reported when
 * its day ends, the phone's own date counts.
 */
export function serviceToday(): Date {
  if (!internalStoreState.dayEnd) return new Date();
  const noon = new Date(noonAtService());
  return new Date(noon.getUTCFullYear(), noon.getUTCMonth(), noon.getUTCDate(), 12);
}

/**
 * Call this when requesting the daily status. The returned function applies the response. While a reward is being
 * claimed, it ignores the response's streak, which may not include the claim yet.
 */
export function dailyStatusResponseReceiver({ setState }: Store) {
  const isStillSignedIn = stillSignedInGuard();
  const isNewest = internalStoreState.daily.ask();
  internalStoreState.sinceDailyAsked = startStopwatch();
  return (answer: Awaited<ReturnType<typeof api.dailyStatus>> | null) => {
    const { streak, claimedToday, resetsIn = 0 } = answer ?? {};
    if (resetsIn > 0) internalStoreState.dayEnd = { inMs: 1000 * resetsIn, since: startStopwatch() };
    if ((streak ?? claimedToday) === undefined || !isStillSignedIn()) return;
    if (internalStoreState.claimingIn === internalStoreState.signIns || !isNewest()) return;
    setState((held) => toDailyState(Number(streak) || 0, isTrueOrOne(claimedToday), held));
  };
}

/**
 * Reloads the daily streak. The phone can't work it out alone: the service's day may begin at another hour, and the
 * player may have claimed the reward on another phone.
 */
export async function refreshDailyStatus(store: Store): Promise<void> {
  if (!store.getState().isAuthenticated || internalStoreState.sinceDailyAsked() < MIN_INTERVAL_MS) return;
  const applyStatus = dailyStatusResponseReceiver(store);
  applyStatus(await api.dailyStatus().catch(() => null));
}

/**
 * Converts the service's streak to the fields of the store, which has the date of the last claim instead of
 * `claimedToday`.
 */
function toDailyState(
  dailyStreak: number,
  claimedToday: boolean,
  current: StoreState,
): Pick<StoreState, 'dailyStreak' | 'lastClaimDate'> {
  if (claimedToday) return { dailyStreak, lastClaimDate: dateKey(serviceToday()) };
  // A streak without today's claim can still go on, so date the last claim yesterday. Without that date, the streak
  // would start again at day one.
  if (dailyStreak > 0) {
    const yesterday = serviceToday();
    yesterday.setDate(yesterday.getDate() - 1);
    return { dailyStreak, lastClaimDate: dateKey(yesterday) };
  }
  // The service reports a broken streak as 0. Keep the old streak: it shows the player why they start again at day one.
  const hasBroken = daysBetween(current.lastClaimDate, dateKey(serviceToday())) > 1;
  return hasBroken ? current : { dailyStreak: 0, lastClaimDate: '' };
}
