import { ownValue } from '../../core/lookup';
import { lowerTr } from '../../core/turkish';

/** What the app knows about the players at the table, apart from the match. */
export type Roster = Partial<Record<string, { name?: string; avatarUrl?: string | null; gender?: string | null }>>;

export interface SeatedView<Player = unknown> {
  mySeat: number;
  players: readonly ({ id: string; name: string; avatarUrl: string | null } & Player)[];
}

/** Returns the name to show for a seat. `stranger` is for a player whose name neither the app nor the match knows. */
export function seatName(view: SeatedView, roster: Roster, seat: number, stranger = 'Rakip'): string {
  if (seat === view.mySeat) return 'Sen';
  const player = view.players[seat];
  return ownValue(roster, player?.id)?.name || player?.name || stranger;
}

/** Longest name that fits under an avatar, and in the text that says whose turn it is. */
export const SEAT_NAME_MAX = 11;

/** Longest name that fits where the player chooses who gets a gift. */
export const RECEIVER_NAME_MAX = 12;

/**
 * Returns the first name. "Misafir 1234" and "Mustafa Ö." stay whole, since only the end distinguishes them from
 * others.
 */
export const firstName = (name: string) => (/ (\d+|\S\.)$/u.test(name) ? name : name.split(' ')[0]);

/**
 * Returns a player's name for a screen reader. That is the first name, since a surname takes as long to say as a card,
 * unless two players share it.
 */
export function spokenName(view: SeatedView, roster: Roster, seat: number, stranger?: string): string {
  const name = seatName(view, roster, seat, stranger);
  const first = (whole: string) => lowerTr(whole.split(' ')[0]);
  const called = view.players.filter((_, other) => first(seatName(view, roster, other, stranger)) === first(name));
  return called.length > 1 ? name : name.split(' ')[0];
}

/** Shortens a name of more than `most` letters to the first name, which says more than a truncated one. */
export const briefName = (name: string, most: number) => (name.length > most ? firstName(name) : name);

/**
 * Like `briefName`, for a table of two. It also drops a guest's number, as there is no other guest to confuse them
 * with.
 */
export const briefRivalName = (name: string, most: number) => (name.length > most ? name.split(' ')[0] : name);

/** Returns a name for the narrowest places. For a guest that is only the number, which says more than "Misafir". */
export const shortestName = (name: string) => / \d+$/.exec(name)?.[0].trim() ?? name.split(' ')[0];

/** Returns the approximate width of a line of bold text, as a multiple of its font size. */
export const nameWidth = (name: string) =>
  [...name].reduce(
    (sum, letter) => sum + (/[ fIİıijlt.]/.test(letter) ? 0.32 : /[MWmw]/.test(letter) ? 0.88 : 0.62),
    0,
  );

/**
 * Returns a name that fits into `room` at font size `size`. If the text may shrink, `least` is the smallest factor, and
 * a guest's name stays whole down to that.
 */
export function nameThatFits(name: string, room: number, size: number, least = 1) {
  const width = nameWidth(name) * size;
  if (width <= room) return name;
  return least * width <= room ? firstName(name) : shortestName(name);
}

export interface Face {
  uri?: string | null;
  gender?: string | null;
}

export function seatFace({ players }: Pick<SeatedView, 'players'>, roster: Roster, seat: number): Face {
  const player = players[seat];
  const known = ownValue(roster, player?.id);
  return { uri: known?.avatarUrl || player?.avatarUrl, gender: known?.gender };
}
