import { normalizeOptions } from '../../../core/catalog';
import { type CardRank, RANK_NAME, RANKS, SUIT_NAME, SUIT_SYMBOL, SUITS, type Suit } from '../../cards/suitsAndRanks';

export interface PistiCard {
  /** Letter of the suit and the rank, such as "D10". */
  id: string;
  suit: Suit;
  rank: CardRank;
}

// Texts for players repeat these numbers, for example in rulesText.ts, in the guide (src/guides/pisti) and in the lobby
// (src/table/lobby/PistiDecor.tsx). Change them there too.
export const PISTI_SEATS = 2;
export const DECK_SIZE = 52;
export const FLOOR_CARDS = 4;
/** Number of floor cards that are dealt face down, at the bottom. */
export const FLOOR_HIDDEN = 3;
export const HAND_SIZE = 4;
export const DEALS = 6;
export const PISTI_POINTS = 10;
export const JACK_PISTI_POINTS = 20;
export const MOST_CARDS_POINTS = 3;
/** The cards that earn points. `card` is the id of one card, such as "C2", or a rank, such as "A" for all aces. */
const CARD_POINTS = {
  club2: { card: 'C2', points: 2 },
  diamond10: { card: 'D10', points: 3 },
  aces: { card: 'A', points: 1 },
  jacks: { card: 'J', points: 1 },
};

export const { target: DEFAULT_TARGET, turn: DEFAULT_TURN_SEC } = normalizeOptions('pisti', null);

export const RANK_ORDER = Object.fromEntries(
  RANKS.map((rank, index) => [rank, rank === 'A' ? 14 : index + 1]),
) as Record<CardRank, number>;

export const makeCard = (suit: Suit, rank: CardRank): PistiCard => ({ id: suit + rank, suit, rank });

export const fullDeck = (): PistiCard[] => SUITS.flatMap((suit) => RANKS.map((rank) => makeCard(suit, rank)));

const cardById = new Map<unknown, PistiCard>(fullDeck().map((card) => [card.id, card]));

export const cardFromId = (id: unknown): PistiCard | null => cardById.get(id) ?? null;

export const cardLabel = (card: PistiCard) => card.rank + SUIT_SYMBOL[card.suit];
export const cardName = (card: PistiCard) => `${SUIT_NAME[card.suit]} ${RANK_NAME[card.rank]}`;

/** Sorts by suit, then from the two up to the ace. */
export function sortCards(cards: readonly PistiCard[]): PistiCard[] {
  return [...cards].sort(
    (a, b) => SUITS.indexOf(a.suit) - SUITS.indexOf(b.suit) || RANK_ORDER[a.rank] - RANK_ORDER[b.rank],
  );
}

export interface PistiCapture {
  captures: boolean;
  /** Points of the pişti that this card makes: 0, 10 or 20. */
  pisti: number;
  /** Number of cards that go to the taker, including the played one. */
  count: number;
}

/** Returns what a card takes from the floor. `pileCount` includes the face-down cards. */
export function captureOf(top: PistiCard | null, pileCount: number, card: PistiCard): PistiCapture {
  if (!top || pileCount <= 0) return { captures: false, pisti: 0, count: 0 };
  const count = pileCount + 1;
  if (card.rank === top.rank) {
    const points = card.rank === 'J' ? JACK_PISTI_POINTS : PISTI_POINTS;
    return { captures: true, pisti: pileCount === 1 ? points : 0, count };
  }
  return card.rank === 'J' ? { captures: true, pisti: 0, count } : { captures: false, pisti: 0, count: 0 };
}

const matchesCard = ({ id, rank }: PistiCard, card: string) => id === card || rank === card;

// Compute the points of each card only once. A bot may add up the points of many cards before each play.
const pointsById = new Map<string, number>(
  fullDeck().map((held) => [
    held.id,
    Object.values(CARD_POINTS).find(({ card }) => matchesCard(held, card))?.points ?? 0,
  ]),
);

export const cardPoints = ({ id }: PistiCard): number => pointsById.get(id) ?? 0;

export const sumPoints = (cards: readonly PistiCard[]) => cards.reduce((sum, card) => sum + cardPoints(card), 0);

/** One seat's tally of a finished round: the points of each entry, and the number of cards it got. */
export interface PistiTally extends Record<'most' | keyof typeof CARD_POINTS | 'pisti', number> {
  cards: number;
  total: number;
}

export function tallyRound(players: readonly { taken: readonly PistiCard[]; pistiPoints: number }[]): PistiTally[] {
  return players.map(({ taken, pistiPoints }, seat) => {
    const pointsOf = (entry: keyof typeof CARD_POINTS) =>
      sumPoints(taken.filter((held) => matchesCard(held, CARD_POINTS[entry].card)));
    const hasMostCards = players.every((other, index) => index === seat || other.taken.length < taken.length);
    const items = {
      most: hasMostCards ? MOST_CARDS_POINTS : 0,
      club2: pointsOf('club2'),
      diamond10: pointsOf('diamond10'),
      aces: pointsOf('aces'),
      jacks: pointsOf('jacks'),
      pisti: pistiPoints,
    };
    return { cards: taken.length, ...items, total: Object.values(items).reduce((sum, points) => sum + points, 0) };
  });
}

/** Returns the seat that won, or null while nobody has reached the target or the leaders are tied. */
export function matchWinner(scores: readonly number[], target: number): number | null {
  const best = Math.max(...scores);
  const leaders = scores.flatMap((score, seat) => (score === best ? [seat] : []));
  return best >= target && leaders.length === 1 ? leaders[0] : null;
}

export function targetOf(options?: Record<string, unknown> | null): number {
  const target = Math.floor(Number(options?.target));
  return Number.isFinite(target) && target > 0 ? target : DEFAULT_TARGET;
}
