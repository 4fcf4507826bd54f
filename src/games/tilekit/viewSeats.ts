import type { User } from '../../core/store/records';
import { shortestName } from '../../table/match/seatNames';
import type { TurnBasedSeatView } from '../engine';
import { SEATS } from './rules/deal';

/** Returns the view's seats in order, starting with the player's own. */
export const seatOrderFrom = (mySeat: number): number[] =>
  Array.from({ length: SEATS }, (_, seat) => (seat + mySeat) % SEATS);

/** Converts a seat of the view to the player's perspective: 0 is their own, 1 to the right, 2 across, 3 to the left. */
export const relativeSeat = (seat: number, mySeat: number): number => (seat - mySeat + SEATS) % SEATS;

/**
 * Whether the player has missed a turn of this hand and isn't back yet. The host's `afk` mark isn't enough, because it
 * may be left over from the previous hand. The player must also have had a turn in this one.
 */
export const hasMissedTurn = ({
  afk,
  mySeat,
  turn,
  turnSeq,
}: Pick<TurnBasedSeatView, 'afk' | 'mySeat' | 'turn' | 'turnSeq'>) =>
  afk?.[mySeat] === true && turnSeq >= (relativeSeat(turn, mySeat) || SEATS);

/** A seat in the views of both Okey games. */
interface SeatView {
  id: string;
  name: string;
  avatarUrl: string | null;
  level: number;
  isVip: boolean;
  connected?: boolean;
}

/**
 * The deadlines in two views of the same turn differ slightly because of network delay. If they differ by fewer
 * milliseconds than this, the clock keeps the deadline that it already shows, so that it doesn't jump.
 */
const DEADLINE_TOLERANCE_MS = 1500;

/** Returns the player at a seat: the record from the lobby, or one made from the view for somebody who joined later. */
export function resolveUserFromSeatView(
  seatView: SeatView,
  shownUser: User | undefined,
  roster: ReadonlyMap<string, User>,
): User {
  const { id, name, avatarUrl, level, isVip } = seatView;
  const online = seatView.connected !== false;
  if (shownUser?.id === id && shownUser.online === online) return shownUser;
  const rosterEntry = roster.get(id);
  if (rosterEntry) return { ...rosterEntry, online, isVip: isVip ?? rosterEntry.isVip };
  return {
    id,
    name,
    avatarUrl: avatarUrl ?? '',
    level,
    isVip,
    online,
    age: 0,
    city: '',
    gender: 'F',
    rank: 'BRONZ',
    chips: 0,
    followers: 0,
    following: 0,
    earned: 0,
    bio: '',
    photos: [],
  };
}

/** Names with more characters are shortened to one word, to leave space for the player's action. */
const MAX_STATUS_NAME_LENGTH = 10;

/** Returns the status text for another player's turn. */
export const othersTurnLabel = (name: string, hasDrawn: boolean): string =>
  `${name.length > MAX_STATUS_NAME_LENGTH ? shortestName(name) : name} ${hasDrawn ? 'atıyor…' : 'çekiyor…'}`;

/**
 * Converts the end of a turn, or of the pause between two hands, to this phone's monotonic clock. Only the time left is
 * used, so it doesn't matter if the host's clock is wrong. `shownDeadline` is the deadline already shown for the same
 * turn or pause.
 */
export function deadlineOnPhoneClock(
  { deadline, serverNow }: { deadline?: number | null; serverNow?: number },
  shownDeadline: number | null | undefined,
): number | null {
  if (!deadline || !serverNow) return null;
  const end = performance.now() + deadline - serverNow;
  return shownDeadline && Math.abs(shownDeadline - end) < DEADLINE_TOLERANCE_MS ? shownDeadline : end;
}
