import { bodyFields, parseIntegerInRange } from './input';
import type { Seat, SeatUse, StakedMatch } from './state';

// A player may leave a table while their phone is offline, and then continue at the table on another phone. The first
// phone sends its request to leave once it's online again, and adds which match the player left and how long ago. The
// service compares this with the seat, which stores on which phone the player last used it, and when. If the player has
// continued on another phone since, or has entered the next match, the request is out of date: the player stays at the
// table and pays nothing.

/** The `playId` of a player who leaves from the lobby, not from a match. */
export const PLAY_ID_WITHOUT_MATCH = 0;

export interface LeaveRequest extends SeatUse {
  /**
   * Id of the match that the player has left, even if only its results were still showing; `PLAY_ID_WITHOUT_MATCH` if
   * they have left the lobby.
   */
  playId: number;
}

/**
 * Returns which phone did something, and when. The phone sends how long ago that was, because its clock may be wrong.
 */
export const createSeatUse = (phone: string, sent?: unknown): SeatUse => ({
  phone,
  usedAt: Date.now() - (parseIntegerInRange(bodyFields(sent).agoMs, 0, Number.MAX_SAFE_INTEGER) ?? 0),
});

/** Whether `phone` differs from the `known` one. False if none is known. */
export const isDifferentPhone = (phone: string, known?: string) => Boolean(known) && known !== phone;

/** Whether the player has seen the match on any phone. */
export const hasEnteredMatch = ({ begun }: StakedMatch, id: string) => begun?.includes(id) ?? false;

/** By match: ids of the players who have been at it since the service last started. */
const enteredSinceRestart = new WeakMap<StakedMatch, Set<string>>();

/**
 * Whether the player has ever been at the match. If the service was restarted during it, the time before that doesn't
 * count.
 */
export const hasEnteredMatchSinceRestart = (play: StakedMatch, id: string) =>
  enteredSinceRestart.get(play)?.has(id) ?? false;

export function noteEnteredMatch(play: StakedMatch, id: string) {
  if (!hasEnteredMatch(play, id)) play.begun = [...(play.begun ?? []), id];
  enteredSinceRestart.set(play, (enteredSinceRestart.get(play) ?? new Set()).add(id));
}

/** Whether the player has used the seat on another phone since `use`. */
export const isSeatUsedElsewhereSince = (use: SeatUse, { phone, usedAt = 0 }: Seat) =>
  isDifferentPhone(use.phone, phone) && use.usedAt < usedAt;

/** Whether a request to leave is out of date, because the player has continued at the table. */
export function isStaleLeave(leave: LeaveRequest, seat: Seat, play: StakedMatch | null): boolean {
  const isFromCurrentMatch = leave.playId === (play?.startedAt ?? PLAY_ID_WITHOUT_MATCH);
  if (isDifferentPhone(leave.phone, seat.phone)) return !isFromCurrentMatch || isSeatUsedElsewhereSince(leave, seat);
  if (!play) return false;
  // A request to leave the lobby counts until the player has seen the match.
  return leave.playId === PLAY_ID_WITHOUT_MATCH ? hasEnteredMatch(play, seat.playerId) : !isFromCurrentMatch;
}
