import type { User } from '../../core/store/records';
import { shortestName } from '../../table/match/seatNames';
import type { TurnSeatView } from '../engine';
import { SEATS } from './rules/deal';

/** The view's seats, from the player's own on. */
export const seatsFrom = (mySeat: number): number[] =>
  Array.from({ length: SEATS }, (_, seat) => (seat + mySeat) % SEATS);

/** A seat of the view as the player counts: 0 is their own, 1 to the right, 2 across, 3 to the left. */
export const relativeSeat = (seat: number, mySeat: number): number => (seat - mySeat + SEATS) % SEATS;

/** Whether the clock has played the player's last turn of this hand. The host's mark stays when the next one is dealt. */
export const wasLate = ({ afk, mySeat, turn, turnSeq }: Pick<TurnSeatView, 'afk' | 'mySeat' | 'turn' | 'turnSeq'>) =>
  afk?.[mySeat] === true && turnSeq >= (relativeSeat(turn, mySeat) || SEATS);

/** A seat as the views of both Okey games tell of it. */
interface SeenSeat {
  id: string;
  name: string;
  avatarUrl: string | null;
  level: number;
  isVip: boolean;
  connected?: boolean;
}

/** Two views of one turn give deadlines that differ by the time that they travelled; the clock must not jump for that. */
const SAME_DEADLINE_MS = 1500;

/** The player at a seat: as the lobby knew them, or with what the view says of somebody who came later. */
export function seatUser(seen: SeenSeat, shown: User | undefined, roster: ReadonlyMap<string, User>): User {
  const { id, name, avatarUrl, level, isVip } = seen;
  const online = seen.connected !== false;
  // The same record as before spares the table a redraw of that seat.
  if (shown?.id === id && shown.online === online) return shown;
  const known = roster.get(id);
  if (known) return { ...known, online, isVip: isVip ?? known.isVip };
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

/** A longer name would push what its player does out of the line. */
const STATUS_NAME = 10;

/** What the player does who is on turn. */
export const othersTurnLabel = (name: string, hasDrawn: boolean): string =>
  `${name.length > STATUS_NAME ? shortestName(name) : name} ${hasDrawn ? 'atıyor…' : 'çekiyor…'}`;

/** The end of a turn on this phone's steady clock, whatever the host's clock says. `shown` is that of the same turn. */
export function phoneDeadline(
  { deadline, serverNow }: { deadline?: number | null; serverNow?: number },
  shown: number | null | undefined,
): number | null {
  if (!deadline || !serverNow) return null;
  const end = performance.now() + deadline - serverNow;
  return shown && Math.abs(shown - end) < SAME_DEADLINE_MS ? shown : end;
}
