import { useGameSession } from '../../core/service/gameSession';

/** The service's time in the latest view that contained one, and the phone's time when it was recorded here. */
let latest = { serverNow: 0, at: 0 };

function recordServerNow(serverNow: number | undefined) {
  if (serverNow && serverNow !== latest.serverNow) latest = { serverNow, at: Date.now() };
}
recordServerNow(useGameSession.getState().view?.serverNow);
useGameSession.subscribe(({ view }) => recordServerNow(view?.serverNow));

/**
 * Returns how many milliseconds the service's clock is ahead of the phone's, which may be wrong by hours. `serverNow`
 * is the service's time in a view. The view may have arrived some time ago, because a reopened table first shows the
 * view that the phone received last.
 */
export const clockOffset = (serverNow: number): number =>
  serverNow - (serverNow === latest.serverNow ? latest.at : Date.now());

/** Returns the time on the service's clock, or the phone's time if `serverNow` is missing. */
export const serviceNow = (serverNow: number | null | undefined): number =>
  Date.now() + (serverNow ? clockOffset(serverNow) : 0);
