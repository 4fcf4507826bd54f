import type { ImageSourcePropType } from 'react-native';
import { LOCAL_AVATARS } from '../../assets/avatars';
import type { User } from '../../core/store/records';
import { avatarSource } from '../../ui/avatarSource';

/**
 * Returns the player at each seat, or null if the seat is free. A player whose seat is unknown or taken gets the first
 * free one.
 */
export function seatedPlayers<Player extends Pick<User, 'id'>>(
  players: readonly Player[],
  count: number,
  seatOf?: Readonly<Record<string, number>> | null,
): (Player | null)[] {
  const seats: (Player | null)[] = Array.from({ length: count }, () => null);
  const unseatedPlayers: Player[] = [];
  for (const player of players) {
    const seat = seatOf && Object.hasOwn(seatOf, player.id) ? seatOf[player.id] : -1;
    if (seats[seat] === null) seats[seat] = player;
    else unseatedPlayers.push(player);
  }
  for (const player of unseatedPlayers) {
    const freeSeat = seats.indexOf(null);
    if (freeSeat === -1) break;
    seats[freeSeat] = player;
  }
  return seats;
}

/**
 * Returns the avatar for a seat without a player. It depends only on the table and the seat, so it is the same in every
 * render.
 */
export function seatSource(tableId: string, seat: number): ImageSourcePropType {
  let sum = 3 * seat;
  for (let i = 0; i < tableId.length; i++) sum += tableId.charCodeAt(i);
  return LOCAL_AVATARS[sum % LOCAL_AVATARS.length];
}

/** Returns the player's avatar, or the seat's own if nobody sits there. */
export const playerPhoto = (tableId: string, player: Pick<User, 'avatarUrl' | 'gender'> | null, seat: number) =>
  player ? avatarSource(player.avatarUrl, player.gender) : seatSource(tableId, seat);
