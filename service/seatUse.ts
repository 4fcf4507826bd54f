import { fields, wholeOf } from './input';
import type { Play, Seat, Use } from './state';

// Somebody leaves a table in a tunnel, and plays on there with another phone. The first phone keeps the leave until it has a
// line again, and then says what was left, and how long ago. The seat knows on which phone it was used last, and when. A
// leave from before that is past, as is one from an earlier match: the player stays, and pays nothing for it.

/** What a leave names that was said in the lobby, in place of a match. */
export const LOBBY = 0;

export interface Leave extends Use {
  /** The match that the player has gone into, or its results; `LOBBY` before it. */
  playId: number;
}

/** Reads when a phone has done what it sends. Its own clock may be wrong, so it says how long ago that was. */
export const usedOn = (phone: string, sent?: unknown): Use => ({
  phone,
  usedAt: Date.now() - (wholeOf(fields(sent).agoMs, 0, Number.MAX_SAFE_INTEGER) ?? 0),
});

/** Whether this is another phone than the `known` one, if one is known. */
export const isOtherPhone = (phone: string, known?: string) => Boolean(known) && known !== phone;

/** Whether the player has seen the match on any phone. */
export const hasSeen = ({ begun }: Play, id: string) => begun?.includes(id) ?? false;

/** Who has seen each match since the service was last started. */
const seenLately = new WeakMap<Play, Set<string>>();

/** Whether the player has been at the match since it began, or since the service was stopped in the middle of it. */
export const hasSeenLately = (play: Play, id: string) => seenLately.get(play)?.has(id) ?? false;

export function noteSeen(play: Play, id: string) {
  if (!hasSeen(play, id)) play.begun = [...(play.begun ?? []), id];
  seenLately.set(play, (seenLately.get(play) ?? new Set()).add(id));
}

/** Since this was done, the player has gone on at the seat on another phone. */
export const isOvertaken = (use: Use, { phone, usedAt = 0 }: Seat) =>
  isOtherPhone(use.phone, phone) && use.usedAt < usedAt;

/** Whether the player has gone on at the table since they left: a leave that comes so late changes nothing. */
export function isPast(leave: Leave, seat: Seat, play: Play | null): boolean {
  const isOfNow = leave.playId === (play?.startedAt ?? LOBBY);
  if (isOtherPhone(leave.phone, seat.phone)) return !isOfNow || isOvertaken(leave, seat);
  if (!play) return false;
  // The lobby can be left until its player has seen the match.
  return leave.playId === LOBBY ? hasSeen(play, seat.playerId) : !isOfNow;
}
