import { type Rank, SUIT_NAME, SUIT_SYMBOL, SUITS, type Suit } from '../../cards/names';
import { type Rng, shuffleWith } from '../../random';

export interface BatakCard {
  /** The suit's letter and the rank: "D10". */
  id: string;
  suit: Suit;
  rank: Rank;
}

/** A card on the table and the seat that played it. */
export interface TrickEntry {
  seat: number;
  card: BatakCard;
}

export const SEATS = 4;
/** Cards in a hand, and tricks in a deal. */
export const HAND_SIZE = 13;
// Change with them: the picture of the waiting room (src/table/lobby/BatakDecor.tsx), the heading "İhale 5’ten başlar" in
// src/guides/batak/guide.tsx, and the panel of the bids, which has room for ten buttons in a row (geometry.ts).
export const MIN_BID = 5;
export const MAX_BID = 13;
/** What the dealer hears after three passes. */
export const DEALER_MUST_BID = `Herkes pas dedi: dağıtan olarak en az ${MIN_BID} söylemelisin.`;

/** From low to high. */
export const RANKS = ['2', '3', '4', '5', '6', '7', '8', '9', '10', 'J', 'Q', 'K', 'A'] as const satisfies Rank[];

/** "Bigger than the king": the rank as the hint names it. */
const RANK_FROM: Record<Rank, string> = {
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

const RANK_VALUE = Object.fromEntries(RANKS.map((rank, index) => [rank, index + 2])) as Record<Rank, number>;

export const rankValue = (rank: Rank) => RANK_VALUE[rank];
export const cardValue = (card: BatakCard) => RANK_VALUE[card.rank];

const makeCard = (suit: Suit, rank: Rank): BatakCard => ({ id: suit + rank, suit, rank });

export const fullDeck = (): BatakCard[] => SUITS.flatMap((suit) => RANKS.map((rank) => makeCard(suit, rank)));

const cardById = new Map<unknown, BatakCard>(fullDeck().map((card) => [card.id, card]));

export const cardOf = (id: unknown): BatakCard | null => cardById.get(id) ?? null;
export const isSuit = (value: unknown): value is Suit => (SUITS as readonly unknown[]).includes(value);

export const cardLabel = (card: BatakCard) => SUIT_SYMBOL[card.suit] + card.rank;

/** As a hand is held: by suit, then from the ace down. */
export const sortCards = (cards: readonly BatakCard[]): BatakCard[] =>
  [...cards].sort((a, b) => SUITS.indexOf(a.suit) - SUITS.indexOf(b.suit) || cardValue(b) - cardValue(a));

export function dealHands(rng: Rng): BatakCard[][] {
  const deck = shuffleWith(fullDeck(), rng);
  return Array.from({ length: SEATS }, (_, seat) => sortCards(deck.slice(seat * HAND_SIZE, (seat + 1) * HAND_SIZE)));
}

export const nextSeat = (seat: number) => (seat + 1) % SEATS;
export const partnerOf = (seat: number) => (seat + 2) % SEATS;
/** Partners sit across from each other: even seats play against odd ones. */
export const teamOf = (seat: number): 0 | 1 => (seat % 2 ? 1 : 0);

export function beats(a: BatakCard, b: BatakCard, ledSuit: Suit, trump: Suit): boolean {
  if (a.suit === b.suit) return cardValue(a) > cardValue(b);
  if (a.suit === trump) return true;
  return b.suit !== trump && a.suit === ledSuit;
}

/** Which of the cards, given in the order in which they were played, has the trick so far. */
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

export interface Bidding {
  /** The highest bid so far; 0 before any. */
  bid: number;
  bidder: number | null;
  passed: readonly boolean[];
}

export function bidOptions({ bid, bidder, passed }: Bidding, seat: number) {
  const lowest = Math.max(MIN_BID, bid + 1);
  const values = Array.from({ length: Math.max(0, MAX_BID + 1 - lowest) }, (_, i) => lowest + i);
  // Somebody has to play the deal, so the last to speak can't pass too.
  const othersPassed = passed.every((hasPassed, other) => hasPassed || other === seat);
  return { values, canPass: bidder !== null || !othersPassed };
}

/**
 * What the rules ask of the player to move: worked out once, read by the check and by the hint. From what nobody may hold
 * back, `trackCaps` in bots.ts concludes what a seat can't have: the two change together.
 */
function duty(hand: readonly BatakCard[], trick: readonly TrickEntry[], trump: Suit) {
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
  // Once somebody has cut, no card of the led suit can take the trick any more.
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

const mayLeadTrump = (hand: readonly BatakCard[], trump: Suit, trumpBroken: boolean) =>
  trumpBroken || hand.every((card) => card.suit === trump);

/** Why the card may not be played, or null. Whether it is in the hand is the caller's question. */
export function playError(
  hand: readonly BatakCard[],
  trick: readonly TrickEntry[],
  trump: Suit,
  trumpBroken: boolean,
  card: BatakCard,
): string | null {
  if (trick.length === 0) {
    const allowed = card.suit !== trump || mayLeadTrump(hand, trump, trumpBroken);
    return allowed ? null : 'Koz çıkmadan kozla el açamazsın.';
  }
  const { led, holdsLed, holdsTrump, highestLed, highestTrump, mustBeat, mustOverTrump } = duty(hand, trick, trump);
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

/** One line for the player to move. */
export function playHint(
  hand: readonly BatakCard[],
  trick: readonly TrickEntry[],
  trump: Suit,
  trumpBroken: boolean,
): string {
  if (trick.length === 0) {
    const held = hand.some((card) => card.suit === trump) && !mayLeadTrump(hand, trump, trumpBroken);
    return held ? 'Eli sen açıyorsun. Koz çıkmadı: kozla açamazsın.' : 'Eli sen açıyorsun.';
  }
  const { led, holdsLed, holdsTrump, highestLed, highestTrump, mustBeat } = duty(hand, trick, trump);
  const suitName = SUIT_NAME[led];
  if (holdsLed) {
    if (!mustBeat) return `${suitName} açıldı: renge uy.`;
    return `${suitName} açıldı: ${RANK_FROM[RANKS[highestLed - 2]]} büyüğünü at.`;
  }
  if (!holdsTrump) return `${suitName} ve koz yok: istediğin kartı at.`;
  const trumps = hand.filter((card) => card.suit === trump).length;
  const narrowed = highestTrump > 0 && legalCards(hand, trick, trump, trumpBroken).length < trumps;
  return narrowed ? `${suitName} yok: ortadaki kozdan büyük koz at.` : `${suitName} yok: koz çak.`;
}
