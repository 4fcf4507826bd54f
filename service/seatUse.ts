import { fields, integerIn } from './input';
import type { DeviceStamp, Play, Seat } from './state';

// A player may leave a table in a tunnel and continue there with another phone. The first phone sends the leave when
// it's online again, and includes which match it left and how long ago. The seat stores on which phone it was last
// used, and when. A leave from before that, or from an earlier match, is out of date: the player stays and pays
// nothing.

/** The `playId` of a player who leaves from the lobby, not from a match. */
export const LOBBY_PLAY_ID = 0;

export interface Leave extends DeviceStamp {
  /** The match that the player has entered, even if it shows its results by now; `LOBBY_PLAY_ID` before that. */
  playId: number;
}

/** Returns when a phone did what it reports. Its clock may be wrong, so it sends how long ago that was. */
export const deviceStamp = (phone: string, sent?: unknown): DeviceStamp => ({
  phone,
  usedAt: Date.now() - (integerIn(fields(sent).agoMs, 0, Number.MAX_SAFE_INTEGER) ?? 0),
});

/** Whether this is another phone than the `known` one, if one is known. */
export const isOtherPhone = (phone: string, known?: string) => Boolean(known) && known !== phone;

/** Whether the player has seen the match on any phone. */
export const hasEntered = ({ begun }: Play, id: string) => begun?.includes(id) ?? false;

/** Ids of the players who have seen each match since the service was last started. */
const enteredSinceRestart = new WeakMap<Play, Set<string>>();

/**
 * Whether the player has been at the match since it began or, if the service was stopped during it, since the restart.
 */
export const hasEnteredSinceRestart = (play: Play, id: string) => enteredSinceRestart.get(play)?.has(id) ?? false;

export function noteEntered(play: Play, id: string) {
  if (!hasEntered(play, id)) play.begun = [...(play.begun ?? []), id];
  enteredSinceRestart.set(play, (enteredSinceRestart.get(play) ?? new Set()).add(id));
}

/** Whether the player has used the seat on another phone since. */
export const isUsedElsewhereSince = (use: DeviceStamp, { phone, usedAt = 0 }: Seat) =>
  isOtherPhone(use.phone, phone) && use.usedAt < usedAt;

/** Whether the player has continued at the table since they left, which makes the leave out of date. */
export function isStaleLeave(leave: Leave, seat: Seat, play: Play | null): boolean {
  const isFromCurrentMatch = leave.playId === (play?.startedAt ?? LOBBY_PLAY_ID);
  if (isOtherPhone(leave.phone, seat.phone)) return !isFromCurrentMatch || isUsedElsewhereSince(leave, seat);
  if (!play) return false;
  // A leave from the lobby counts until the player has seen the match.
  return leave.playId === LOBBY_PLAY_ID ? hasEntered(play, seat.playerId) : !isFromCurrentMatch;
}
