import { useGameSession } from '../../core/service/gameSession';

/** When the latest view reached this phone: the service's time in it and the phone's own. */
let latest = { serverNow: 0, at: 0 };

function note(serverNow: number | undefined) {
  if (serverNow && serverNow !== latest.serverNow) latest = { serverNow, at: Date.now() };
}
note(useGameSession.getState().view?.serverNow);
useGameSession.subscribe(({ view }) => note(view?.serverNow));

/**
 * How far the service's clock is ahead of the phone's, which may be wrong by hours, according to a view. The view may be
 * older than the screen that asks: a table that was left for a while and opened again shows the last one it got.
 */
export const clockOffset = (serverNow: number): number =>
  serverNow - (serverNow === latest.serverNow ? latest.at : Date.now());

/** The time on the service's clock; without a view to go by, the phone's. */
export const serviceNow = (serverNow: number | null | undefined): number =>
  Date.now() + (serverNow ? clockOffset(serverNow) : 0);
