import { normalizeOptions } from '../../../core/catalog';
import { RANK_NAME, RANKS, type Rank, SUIT_NAME, SUIT_SYMBOL, SUITS, type Suit } from '../../cards/names';

export interface PistiCard {
  /** The suit's letter and the rank: "D10". */
  id: string;
  suit: Suit;
  rank: Rank;
}

// Players read these numbers in words: in rulesText.ts, in the guide (src/guides/pisti), and in the picture of the waiting
// room (src/table/lobby/PistiDecor.tsx).
export const PISTI_SEATS = 2;
export const DECK_SIZE = 52;
export const FLOOR_CARDS = 4;
/** Of the floor cards, the bottom ones that lie face down. */
export const FLOOR_HIDDEN = 3;
export const HAND_SIZE = 4;
export const DEALS = 6;
export const PISTI_POINTS = 10;
export const JACK_PISTI_POINTS = 20;
export const MOST_CARDS_POINTS = 3;

export const { target: DEFAULT_TARGET, turn: DEFAULT_TURN_SEC } = normalizeOptions('pisti', null);

export const RANK_ORDER = Object.fromEntries(
  RANKS.map((rank, index) => [rank, rank === 'A' ? 14 : index + 1]),
) as Record<Rank, number>;

export const makeCard = (suit: Suit, rank: Rank): PistiCard => ({ id: suit + rank, suit, rank });

export const fullDeck = (): PistiCard[] => SUITS.flatMap((suit) => RANKS.map((rank) => makeCard(suit, rank)));

const cardById = new Map<unknown, PistiCard>(fullDeck().map((card) => [card.id, card]));

export const cardFromId = (id: unknown): PistiCard | null => cardById.get(id) ?? null;

export const cardLabel = (card: PistiCard) => card.rank + SUIT_SYMBOL[card.suit];
export const cardName = (card: PistiCard) => `${SUIT_NAME[card.suit]} ${RANK_NAME[card.rank]}`;

/** By suit, then from the two up to the ace. */
export function sortCards(cards: readonly PistiCard[]): PistiCard[] {
  return [...cards].sort(
    (a, b) => SUITS.indexOf(a.suit) - SUITS.indexOf(b.suit) || RANK_ORDER[a.rank] - RANK_ORDER[b.rank],
  );
}

export interface PistiCapture {
  captures: boolean;
  /** Points of a pişti made by this card: 0, 10 or 20. */
  pisti: number;
  /** Cards that go to the taker, the played one included. */
  count: number;
}

/** What a card takes from the floor. `pileCount` counts the face-down cards too. */
export function captureOf(top: PistiCard | null, pileCount: number, card: PistiCard): PistiCapture {
  if (!top || pileCount <= 0) return { captures: false, pisti: 0, count: 0 };
  const count = pileCount + 1;
  if (card.rank === top.rank) {
    const points = card.rank === 'J' ? JACK_PISTI_POINTS : PISTI_POINTS;
    return { captures: true, pisti: pileCount === 1 ? points : 0, count };
  }
  return card.rank === 'J' ? { captures: true, pisti: 0, count } : { captures: false, pisti: 0, count: 0 };
}

export function cardPoints(card: PistiCard): number {
  if (card.rank === 'A' || card.rank === 'J') return 1;
  if (card.id === 'C2') return 2;
  return card.id === 'D10' ? 3 : 0;
}

export const sumPoints = (cards: readonly PistiCard[]) => cards.reduce((sum, card) => sum + cardPoints(card), 0);

/** One seat's account of a finished round. */
export interface PistiTally {
  cards: number;
  most: number;
  club2: number;
  diamond10: number;
  aces: number;
  jacks: number;
  pisti: number;
  total: number;
}

export function tallyRound(players: readonly { taken: readonly PistiCard[]; pistiPoints: number }[]): PistiTally[] {
  return players.map(({ taken, pistiPoints }, seat) => {
    const ranked = (rank: Rank) => taken.filter((card) => card.rank === rank).length;
    const pointsOf = (id: string) => sumPoints(taken.filter((card) => card.id === id));
    const mostOfAll = players.every((other, index) => index === seat || other.taken.length < taken.length);
    const items = {
      most: mostOfAll ? MOST_CARDS_POINTS : 0,
      club2: pointsOf('C2'),
      diamond10: pointsOf('D10'),
      aces: ranked('A'),
      jacks: ranked('J'),
      pisti: pistiPoints,
    };
    return { cards: taken.length, ...items, total: Object.values(items).reduce((sum, points) => sum + points, 0) };
  });
}

/** The seat that has won, or null while play goes on: below the target, or level at the top. */
export function matchWinner(scores: readonly number[], target: number): number | null {
  const best = Math.max(...scores);
  const leaders = scores.flatMap((score, seat) => (score === best ? [seat] : []));
  return best >= target && leaders.length === 1 ? leaders[0] : null;
}

export function targetOf(options?: Record<string, unknown> | null): number {
  const target = Math.floor(Number(options?.target));
  return Number.isFinite(target) && target > 0 ? target : DEFAULT_TARGET;
}
