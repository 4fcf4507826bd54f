import { own } from '../../core/lookup';
import { lowerTr } from '../../core/turkish';

/** What the app knows of the people at the table besides the match. */
export type Roster = Partial<Record<string, { name?: string; avatarUrl?: string | null; gender?: string | null }>>;

export interface SeatedView<Player = unknown> {
  mySeat: number;
  players: readonly ({ id: string; name: string; avatarUrl: string | null } & Player)[];
}

/** `stranger` stands for somebody whom neither the app nor the match can name. */
export function seatName(view: SeatedView, roster: Roster, seat: number, stranger = 'Rakip'): string {
  if (seat === view.mySeat) return 'Sen';
  const player = view.players[seat];
  return own(roster, player?.id)?.name || player?.name || stranger;
}

/** More letters break off under a face, and in the line that says whose turn it is. */
export const SEAT_LETTERS = 11;

/** The same where a gift is chosen for somebody. */
export const RECEIVER_LETTERS = 12;

/** What others call a player. Only the end of "Misafir 1234" or "Mustafa Ö." tells them from another one. */
export const callName = (name: string) => (/ (\d+|\S\.)$/u.test(name) ? name : name.split(' ')[0]);

/** For whoever listens, to whom a surname takes as long as a card: only where two have that name it tells them apart. */
export function spokenName(view: SeatedView, roster: Roster, seat: number, stranger?: string): string {
  const name = seatName(view, roster, seat, stranger);
  const first = (whole: string) => lowerTr(whole.split(' ')[0]);
  const called = view.players.filter((_, other) => first(seatName(view, roster, other, stranger)) === first(name));
  return called.length > 1 ? name : name.split(' ')[0];
}

/** Where a name of more than `most` letters would break off, the first name alone says more. */
export const briefName = (name: string, most: number) => (name.length > most ? callName(name) : name);

/** The same at a table of two, where nobody takes the only guest for another one. */
export const rivalName = (name: string, most: number) => (name.length > most ? name.split(' ')[0] : name);

/** For the narrowest places. There a guest is the number alone, which tells more than "Misafir". */
export const shortestName = (name: string) => / \d+$/.exec(name)?.[0].trim() ?? name.split(' ')[0];

/** About the width of a line of bold letters, in parts of their height. */
export const nameWidth = (name: string) =>
  [...name].reduce(
    (sum, letter) => sum + (/[ fIİıijlt.]/.test(letter) ? 0.32 : /[MWmw]/.test(letter) ? 0.88 : 0.62),
    0,
  );

/**
 * A name in a plate with so much room, in letters of this size. Where they can get smaller, down to the part `least`, a guest
 * keeps the whole name.
 */
export function nameInPlate(name: string, room: number, size: number, least = 1) {
  const width = nameWidth(name) * size;
  if (width <= room) return name;
  return least * width <= room ? callName(name) : shortestName(name);
}

export interface Face {
  uri?: string | null;
  gender?: string | null;
}

export function seatFace({ players }: Pick<SeatedView, 'players'>, roster: Roster, seat: number): Face {
  const player = players[seat];
  const known = own(roster, player?.id);
  return { uri: known?.avatarUrl || player?.avatarUrl, gender: known?.gender };
}
