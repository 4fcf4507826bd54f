import { fields, wholeOf } from './input';
import type { Play, Seat, Use } from './state';

// A player can have several phones, and one without a line tells only later what was done on it. So a seat remembers its
// last use, and a leave says when it was and what was left.

/** What a leave names that was said in the lobby, in place of a match. */
export const LOBBY = 0;

export interface Leave extends Use {
  /** The match that the player has gone into, or its results; `LOBBY` before it. */
  playId: number;
}

/** What a phone does, or has done: its own clock may be wrong, so it says how long ago that was. */
export const usedOn = (phone: string, sent?: unknown): Use => ({
  phone,
  usedAt: Date.now() - (wholeOf(fields(sent).agoMs, 0, Number.MAX_SAFE_INTEGER) ?? 0),
});

/** Of the phone that something was done on, no other one may know. */
export const isOtherPhone = (phone: string, known?: string) => Boolean(known) && known !== phone;

/** Whether the player has seen the match on any phone. */
export const hasSeen = ({ begun }: Play, id: string) => begun?.includes(id) ?? false;

export function noteSeen(play: Play, id: string) {
  if (!hasSeen(play, id)) play.begun = [...(play.begun ?? []), id];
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
