import type { ImageSourcePropType } from 'react-native';
import { LOCAL_AVATARS } from '../../assets/avatars';
import type { User } from '../../core/store/records';
import { avatarSource } from '../../ui/avatarSource';

/** The players by seat. Who claims no free seat of the table takes the first one left. */
export function seatedPlayers<Player extends Pick<User, 'id'>>(
  players: readonly Player[],
  count: number,
  seatOf?: Readonly<Record<string, number>> | null,
): (Player | null)[] {
  const seats: (Player | null)[] = Array.from({ length: count }, () => null);
  const waiting: Player[] = [];
  for (const player of players) {
    const seat = seatOf && Object.hasOwn(seatOf, player.id) ? seatOf[player.id] : -1;
    if (seats[seat] === null) seats[seat] = player;
    else waiting.push(player);
  }
  for (const player of waiting) {
    const free = seats.indexOf(null);
    if (free === -1) break;
    seats[free] = player;
  }
  return seats;
}

/** A face for a seat without a picture: each table has its own mix, the same at every redraw. */
export function seatSource(tableId: string, seat: number): ImageSourcePropType {
  let sum = 3 * seat;
  for (let i = 0; i < tableId.length; i++) sum += tableId.charCodeAt(i);
  return LOCAL_AVATARS[sum % LOCAL_AVATARS.length];
}

/** The picture of whoever sits there, or the seat's own face. */
export const playerPhoto = (tableId: string, player: Pick<User, 'avatarUrl' | 'gender'> | null, seat: number) =>
  player ? avatarSource(player.avatarUrl, player.gender) : seatSource(tableId, seat);
