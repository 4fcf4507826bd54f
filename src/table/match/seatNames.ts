import { ownPropertyOf } from '../../core/lookup';
import { lowerTr } from '../../core/turkish';

/**
 * What the app knows about the players at the table, by id. The match has its own data about them, which may be older.
 */
export type NamesAndAvatarsById = Partial<
  Record<string, { name?: string; avatarUrl?: string | null; gender?: string | null }>
>;

export interface MatchWithPlayers<Player = unknown> {
  mySeat: number;
  players: readonly ({ id: string; name: string; avatarUrl: string | null } & Player)[];
}

/**
 * Returns the name to show for a seat. `fallbackName` is for a player whose name neither the app nor the match knows.
 */
export function seatName(
  view: MatchWithPlayers,
  roster: NamesAndAvatarsById,
  seat: number,
  fallbackName = 'Rakip',
): string {
  if (seat === view.mySeat) return 'Sen';
  const player = view.players[seat];
  return ownPropertyOf(roster, player?.id)?.name || player?.name || fallbackName;
}

/** Names with more characters are usually shortened under an avatar and in texts at the table. */
export const SEAT_NAME_MAX = 11;

/** Names with more characters are usually shortened where the player chooses who gets a gift. */
export const RECEIVER_NAME_MAX = 12;

/**
 * Returns the first name. "Misafir 1234" and "Mustafa Ö." stay whole, since only the end distinguishes them from
 * others.
 */
export const firstName = (name: string) => (/ (\d+|\S\.)$/u.test(name) ? name : name.split(' ')[0]);

/**
 * Returns a player's name for a screen reader: the first name, or the whole name if two players share the first one.
 * Surnames would make the announcements longer.
 */
export function spokenName(
  view: MatchWithPlayers,
  roster: NamesAndAvatarsById,
  seat: number,
  fallbackName?: string,
): string {
  const name = seatName(view, roster, seat, fallbackName);
  const firstWordOf = (fullName: string) => lowerTr(fullName.split(' ')[0]);
  const namesakes = view.players.filter(
    (_, other) => firstWordOf(seatName(view, roster, other, fallbackName)) === firstWordOf(name),
  );
  return namesakes.length > 1 ? name : name.split(' ')[0];
}

/** Replaces a name of more than `maxLength` characters with its `firstName`, which says more than a truncated one. */
export const briefName = (name: string, maxLength: number) => (name.length > maxLength ? firstName(name) : name);

/**
 * Like `briefName`, for a table of two. Also drops the number of a guest, because there is no other opponent to confuse
 * them with.
 */
export const briefRivalName = (name: string, maxLength: number) =>
  name.length > maxLength ? name.split(' ')[0] : name;

/** Returns a name for the narrowest places. For a guest that is only the number, which says more than "Misafir". */
export const shortestName = (name: string) => / \d+$/.exec(name)?.[0].trim() ?? name.split(' ')[0];

/** Returns the approximate width of a line of bold text, as a multiple of its font size. */
export const nameWidthInEms = (name: string) =>
  [...name].reduce(
    (sum, letter) => sum + (/[ fIİıijlt.]/.test(letter) ? 0.32 : /[MWmw]/.test(letter) ? 0.88 : 0.62),
    0,
  );

/**
 * Shortens a name that is wider than `maxWidth` at font size `size`. `minScale` says how far the text can shrink to
 * fit. A guest's name is cut down to its number only if shrinking isn't enough.
 */
export function nameThatFits(name: string, maxWidth: number, size: number, minScale = 1) {
  const width = nameWidthInEms(name) * size;
  if (width <= maxWidth) return name;
  return minScale * width <= maxWidth ? firstName(name) : shortestName(name);
}

export interface AvatarInfo {
  uri?: string | null;
  gender?: string | null;
}

export function seatFace(
  { players }: Pick<MatchWithPlayers, 'players'>,
  roster: NamesAndAvatarsById,
  seat: number,
): AvatarInfo {
  const player = players[seat];
  const rosterEntry = ownPropertyOf(roster, player?.id);
  return { uri: rosterEntry?.avatarUrl || player?.avatarUrl, gender: rosterEntry?.gender };
}
