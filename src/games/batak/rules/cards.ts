import { type CardRank, SUIT_NAME, SUIT_SYMBOL, SUITS, type Suit } from '../../cards/suitsAndRanks';
import { type Rng, shuffleWith } from '../../random';

export interface BatakCard {
  /** Suit letter and rank, for example "D10". */
  id: string;
  suit: Suit;
  rank: CardRank;
}

/** A card and the seat that played it. */
export interface TrickEntry {
  seat: number;
  card: BatakCard;
}

export const SEATS = 4;
/** Cards in a hand, and tricks in a deal. */
export const HAND_SIZE = 13;
// When these change, also update the waiting room's picture (src/table/lobby/BatakDecor.tsx), the heading "İhale 5’ten
// başlar" and the example bids in the guide (src/guides/batak), and the bid panel in landscape, whose width is meant
// for ten buttons (geometry.ts).
export const MIN_BID = 5;
export const MAX_BID = 13;
/** Shown to the dealer after three passes. */
export const DEALER_MUST_BID_TEXT = `Herkes pas dedi: dağıtan olarak en az ${MIN_BID} söylemelisin.`;

/** Lowest to highest. */
export const RANKS = ['2', '3', '4', '5', '6', '7', '8', '9', '10', 'J', 'Q', 'K', 'A'] as const satisfies CardRank[];

/** Each rank with its ablative suffix, for hints such as "Papazdan büyüğünü at" (play higher than the king). */
const RANK_FROM: Record<CardRank, string> = {
  A: 'Astan',
  K: 'Papazdan',
  Q: 'Kızdan',
  J: 'Valeden',
  10: "10'dan",
  9: "9'dan",
  8: "8'den",
  7: "7'den",
  6: "6'dan",
  5: "5'ten",
  4: "4'ten",
  3: "3'ten",
  2: "2'den",
};

const RANK_VALUE = Object.fromEntries(RANKS.map((rank, index) => [rank, index + 2])) as Record<CardRank, number>;

export const rankValue = (rank: CardRank) => RANK_VALUE[rank];
export const cardValue = (card: BatakCard) => RANK_VALUE[card.rank];

const makeCard = (suit: Suit, rank: CardRank): BatakCard => ({ id: suit + rank, suit, rank });

export const fullDeck = (): BatakCard[] => SUITS.flatMap((suit) => RANKS.map((rank) => makeCard(suit, rank)));

const cardById = new Map<unknown, BatakCard>(fullDeck().map((card) => [card.id, card]));

export const cardOf = (id: unknown): BatakCard | null => cardById.get(id) ?? null;
export const isSuit = (value: unknown): value is Suit => (SUITS as readonly unknown[]).includes(value);

export const cardLabel = (card: BatakCard) => SUIT_SYMBOL[card.suit] + card.rank;

/** Sorts cards by suit, then from the ace down. */
export const sortCards = (cards: readonly BatakCard[]): BatakCard[] =>
  [...cards].sort((a, b) => SUITS.indexOf(a.suit) - SUITS.indexOf(b.suit) || cardValue(b) - cardValue(a));

export function dealHands(rng: Rng): BatakCard[][] {
  const deck = shuffleWith(fullDeck(), rng);
  return Array.from({ length: SEATS }, (_, seat) => sortCards(deck.slice(seat * HAND_SIZE, (seat + 1) * HAND_SIZE)));
}

export const nextSeat = (seat: number) => (seat + 1) % SEATS;
export const partnerOf = (seat: number) => (seat + 2) % SEATS;
/** Partners sit across from each other, so even seats play against odd ones. */
export const teamOf = (seat: number): 0 | 1 => (seat % 2 ? 1 : 0);

export function beats(a: BatakCard, b: BatakCard, ledSuit: Suit, trump: Suit): boolean {
  if (a.suit === b.suit) return cardValue(a) > cardValue(b);
  if (a.suit === trump) return true;
  return b.suit !== trump && a.suit === ledSuit;
}

/** Returns the index of the card that is winning the trick. `cards` are in playing order. */
export function winningIndex(cards: readonly BatakCard[], trump: Suit): number {
  return cards.reduce((best, card, index) => (beats(card, cards[best], cards[0].suit, trump) ? index : best), 0);
}

export const trickWinner = (trick: readonly TrickEntry[], trump: Suit): number =>
  trick[
    winningIndex(
      trick.map((entry) => entry.card),
      trump,
    )
  ].seat;

export interface BiddingState {
  /** The highest bid so far; 0 if there is none. */
  bid: number;
  bidder: number | null;
  passed: readonly boolean[];
}

export function bidOptions({ bid, bidder, passed }: BiddingState, seat: number) {
  const minBid = Math.max(MIN_BID, bid + 1);
  const values = Array.from({ length: Math.max(0, MAX_BID + 1 - minBid) }, (_, i) => minBid + i);
  // Someone has to play the deal, so the last seat can't pass if all others have.
  const othersPassed = passed.every((hasPassed, other) => hasPassed || other === seat);
  return { values, canPass: bidder !== null || !othersPassed };
}

/**
 * Returns what the rules demand of a player who doesn't lead the trick. `playError` and `playHint` both use it. When
 * you change these rules, also change `trackCaps` in bots.ts. It infers from them which cards a seat can't have.
 */
function obligations(hand: readonly BatakCard[], trick: readonly TrickEntry[], trump: Suit) {
  const led = trick[0].card.suit;
  const highest = (suit: Suit) =>
    Math.max(
      0,
      ...trick
        .map(({ card }) => card)
        .filter((card) => card.suit === suit)
        .map(cardValue),
    );
  const holdsAbove = (suit: Suit, value: number) => hand.some((card) => card.suit === suit && cardValue(card) > value);
  const highestTrump = highest(trump);
  const highestLed = highest(led);
  // Once someone has ruffed, no card of the led suit can win the trick.
  const canStillWin = led === trump || highestTrump === 0;
  return {
    led,
    holdsLed: hand.some((card) => card.suit === led),
    holdsTrump: hand.some((card) => card.suit === trump),
    highestLed,
    highestTrump,
    mustBeat: canStillWin && holdsAbove(led, highestLed),
    mustOverTrump: highestTrump > 0 && holdsAbove(trump, highestTrump),
  };
}

const canLeadTrump = (hand: readonly BatakCard[], trump: Suit, trumpBroken: boolean) =>
  trumpBroken || hand.every((card) => card.suit === trump);

/** Returns why the card may not be played, or null if it may. Doesn't check that the card is in the hand. */
export function playError(
  hand: readonly BatakCard[],
  trick: readonly TrickEntry[],
  trump: Suit,
  trumpBroken: boolean,
  card: BatakCard,
): string | null {
  if (trick.length === 0) {
    const allowed = card.suit !== trump || canLeadTrump(hand, trump, trumpBroken);
    return allowed ? null : 'Koz çıkmadan kozla el açamazsın.';
  }
  const { led, holdsLed, holdsTrump, highestLed, highestTrump, mustBeat, mustOverTrump } = obligations(
    hand,
    trick,
    trump,
  );
  const suitName = SUIT_NAME[led];
  if (holdsLed) {
    if (card.suit !== led) return `Renge uymalısın: elinde ${suitName} var.`;
    const tooLow = mustBeat && cardValue(card) < highestLed;
    return tooLow ? `Büyüğünü atmalısın: ortadakinden büyük ${suitName} kartın var.` : null;
  }
  if (!holdsTrump) return null;
  if (card.suit !== trump) return `${suitName} yok: koz atmak zorundasın.`;
  const tooLow = mustOverTrump && cardValue(card) < highestTrump;
  return tooLow ? 'Ortadaki kozdan büyük kozun var: onu atmalısın.' : null;
}

export const legalCards = (
  hand: readonly BatakCard[],
  trick: readonly TrickEntry[],
  trump: Suit,
  trumpBroken: boolean,
): BatakCard[] => hand.filter((card) => playError(hand, trick, trump, trumpBroken, card) === null);

/** Returns a one-line hint on what the player may or must play. */
export function playHint(
  hand: readonly BatakCard[],
  trick: readonly TrickEntry[],
  trump: Suit,
  trumpBroken: boolean,
): string {
  if (trick.length === 0) {
    const cannotLeadTrump = hand.some((card) => card.suit === trump) && !canLeadTrump(hand, trump, trumpBroken);
    return cannotLeadTrump ? 'Eli sen açıyorsun. Koz çıkmadı: kozla açamazsın.' : 'Eli sen açıyorsun.';
  }
  const { led, holdsLed, holdsTrump, highestLed, highestTrump, mustBeat } = obligations(hand, trick, trump);
  const suitName = SUIT_NAME[led];
  if (holdsLed) {
    if (!mustBeat) return `${suitName} açıldı: renge uy.`;
    return `${suitName} açıldı: ${RANK_FROM[RANKS[highestLed - 2]]} büyüğünü at.`;
  }
  if (!holdsTrump) return `${suitName} ve koz yok: istediğin kartı at.`;
  const trumps = hand.filter((card) => card.suit === trump).length;
  const hasTooLowTrump = highestTrump > 0 && legalCards(hand, trick, trump, trumpBroken).length < trumps;
  return hasTooLowTrump ? `${suitName} yok: ortadaki kozdan büyük koz at.` : `${suitName} yok: koz çak.`;
}
