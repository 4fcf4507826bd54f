import { SUITS, type Suit } from '../../cards/suitsAndRanks';
import type { BotSkill } from '../../engine';
import type { Rng } from '../../random';
import {
  type BatakCard,
  beats,
  bidOptions,
  cardValue,
  fullDeck,
  legalCards,
  partnerOf,
  rankValue,
  SEATS,
  type TrickEntry,
  teamOf,
  winningIndex,
} from './cards';
import type { BatakState } from './match';
import type { BatakAction } from './steps';

interface Tuning {
  /** Chance of a careless choice, from 0 to 1. */
  slip: number;
  /** Tricks added to the estimate that decides whether the bot bids. */
  optimism: number;
  /** Largest random error of that estimate in either direction, in tricks. */
  noise: number;
  /** Unless the bot has to bid, it passes if its estimate is below the lowest possible bid plus this many tricks. */
  margin: number;
  /** Whether the bot remembers the cards of earlier tricks, considers that opponents may ruff, and draws trumps. */
  count: boolean;
  /** Whether the bot infers which suits a seat has run out of, and how high the seat's cards can still be. */
  voids: boolean;
  /** Whether the bot avoids competing with its partner for the contract and for tricks. */
  partner: boolean;
}

export const BATAK_BOT_TUNING: Record<BotSkill, Tuning> = {
  easy: { slip: 0.3, optimism: 1.6, noise: 1.3, margin: 0, count: false, voids: false, partner: false },
  medium: { slip: 0.07, optimism: 0.5, noise: 0.6, margin: 0, count: true, voids: false, partner: true },
  hard: { slip: 0, optimism: 0, noise: 0, margin: -0.6, count: true, voids: true, partner: true },
};

const TIMEOUT_TUNING: Tuning = { ...BATAK_BOT_TUNING.medium, slip: 0, optimism: 0, noise: 0 };

const isOnTurn = (state: BatakState, seat: number) => state.phase === 'playing' && state.turn === seat;

export function batakBotStep(state: BatakState, seat: number, rng: Rng): BatakAction | null {
  if (!isOnTurn(state, seat)) return null;
  const skill = state.players[seat].skill ?? 'medium';
  const level = Object.hasOwn(BATAK_BOT_TUNING, skill) ? skill : 'medium';
  return decide(state, seat, BATAK_BOT_TUNING[level], rng);
}

/** Returns the action for a seat whose time has run out. It depends only on the match state, not on chance. */
export function batakTimeoutStep(state: BatakState, seat: number): BatakAction | null {
  if (!isOnTurn(state, seat)) return null;
  if (state.stage === 'bid' && bidOptions(state, seat).canPass) return { type: 'pass' };
  return decide(state, seat, TIMEOUT_TUNING, () => 0.5);
}

/** Returns how long a bot waits before it acts. The delay varies with the match state and the seat, not by chance. */
export function batakBotDelayMs({ seq, stage, trick, tricks }: BatakState, seat: number): number {
  const jitter = (seq * 7919 + seat * 131) % 600;
  if (stage === 'bid') return 1000 + jitter;
  if (stage === 'trump') return 1500 + jitter;
  // Before a new trick, leave time to show the previous one and to sweep it up.
  const afterTrick = trick.length === 0 && tricks.length > 0 ? 1200 : 0;
  return 800 + jitter + afterTrick;
}

function decide(state: BatakState, seat: number, tuning: Tuning, rng: Rng): BatakAction {
  const { hand } = state.players[seat];
  if (state.stage === 'bid') return chooseBid(state, seat, tuning, rng);
  if (state.stage === 'trump') {
    const isCareless = tuning.slip > 0 && rng() < tuning.slip;
    return { type: 'trump', suit: isCareless ? longestSuit(hand) : bestTrump(hand) };
  }

  // The trump is set before any card is played.
  const trump = state.trump!;
  const legal = legalCards(hand, state.trick, trump, state.trumpBroken);
  const isCareless = legal.length > 1 && tuning.slip > 0 && rng() < tuning.slip;
  const chooseCard = () => {
    if (legal.length === 1) return legal[0];
    if (isCareless) return legal[Math.floor(rng() * legal.length)];
    const table = readTable(state, seat, trump, tuning);
    return state.trick.length === 0 ? lead(table, legal) : chooseFollow(table, legal);
  };
  return { type: 'play', cardId: chooseCard().id };
}

// --- the bidding

function chooseBid(state: BatakState, seat: number, tuning: Tuning, rng: Rng): BatakAction {
  const { values, canPass } = bidOptions(state, seat);
  const lowestBid: BatakAction = { type: 'bid', value: values[0] };
  if (!canPass) return lowestBid;

  const partner = partnerOf(seat);
  if (state.pairs && tuning.partner && state.bidder === partner) return { type: 'pass' };
  const { hand } = state.players[seat];
  const ownTricks = estimateTricks(hand, state.kozMaca ? 'S' : bestTrump(hand));
  const expectedTricks = ownTricks + (state.pairs ? partnerTricks(state, partner) : 0) + tuning.optimism;
  const randomError = tuning.noise > 0 ? (2 * rng() - 1) * tuning.noise : 0;
  return expectedTricks + randomError >= values[0] + tuning.margin ? lowestBid : { type: 'pass' };
}

/** Estimates how many tricks the partner takes, based on their last bid or pass. */
function partnerTricks({ bids }: BatakState, partner: number): number {
  const lastBid = bids.filter((bid) => bid.seat === partner).at(-1);
  if (!lastBid) return 2.4;
  return lastBid.value === null ? 1.8 : 3;
}

const ofSuit = (cards: readonly BatakCard[], suit: Suit) => cards.filter((card) => card.suit === suit);

/** Estimates how many tricks the hand takes with this trump. */
export function estimateTricks(hand: readonly BatakCard[], trump: Suit): number {
  let tricks = 0;
  let ruffTricks = 0;
  for (const suit of SUITS) {
    const cards = ofSuit(hand, suit);
    if (suit === trump) {
      tricks += trumpTricks(cards);
    } else {
      tricks += sideTricks(cards);
      ruffTricks += [0.9, 0.45, 0.12][cards.length] ?? 0;
    }
  }
  // A short suit brings extra tricks only if the hand has enough trumps to ruff with.
  return tricks + Math.min(ruffTricks, Math.max(0, 0.8 * (ofSuit(hand, trump).length - 2)));
}

function honours(cards: readonly BatakCard[]) {
  const has = (rank: BatakCard['rank']) => cards.some((card) => card.rank === rank);
  return { ace: has('A'), king: has('K'), queen: has('Q'), jack: has('J'), n: cards.length };
}

function trumpTricks(cards: readonly BatakCard[]): number {
  const { ace, king, queen, jack, n } = honours(cards);
  let tricks = 0.8 * Math.max(0, n - 3);
  if (ace) tricks += 1;
  if (king) tricks += ace ? 1 : n >= 2 ? 0.8 : 0.3;
  if (queen) tricks += ace && king ? 0.9 : n >= 3 ? 0.5 : 0.15;
  if (jack) tricks += n >= 4 ? 0.35 : 0.1;
  return tricks;
}

/**
 * Estimates the tricks in a suit other than the trump. High cards of a long suit count less, because somebody soon runs
 * out of that suit and ruffs.
 */
function sideTricks(cards: readonly BatakCard[]): number {
  const { ace, king, queen, n } = honours(cards);
  let tricks = 0;
  if (ace) tricks += n >= 7 ? 0.55 : n >= 5 ? 0.8 : 0.95;
  if (king && ace) tricks += n >= 6 ? 0.45 : 0.75;
  else if (king) tricks += n >= 2 && n <= 5 ? 0.5 : 0.15;
  if (queen && ace && king && n <= 5) tricks += 0.4;
  else if (queen && (ace || king) && n >= 3 && n <= 5) tricks += 0.2;
  return tricks;
}

/** Returns the first element with the highest score. */
const best = <T>(list: readonly T[], scoreOf: (element: T) => number): T => {
  let found = list[0];
  let top = scoreOf(found);
  for (const element of list.slice(1)) {
    const score = scoreOf(element);
    if (score > top) {
      found = element;
      top = score;
    }
  }
  return found;
};

export const bestTrump = (hand: readonly BatakCard[]): Suit =>
  best(SUITS, (suit) => estimateTricks(hand, suit) + 0.01 * ofSuit(hand, suit).length);

const longestSuit = (hand: readonly BatakCard[]): Suit => best(SUITS, (suit) => ofSuit(hand, suit).length);

const highestCard = (cards: readonly BatakCard[]) => best(cards, cardValue);
const lowestCard = (cards: readonly BatakCard[]) => best(cards, (card) => -cardValue(card));

// --- the play

/** The deal as seen from the bot's seat. */
interface Table {
  tuning: Tuning;
  trump: Suit;
  hand: readonly BatakCard[];
  trick: readonly TrickEntry[];
  /** The seats that play after the bot in this trick. */
  later: number[];
  /** The partner's seat; null if the bot plays alone or ignores its partner. */
  partner: number | null;
  /** Cards that may be in the other hands, as far as the bot remembers. */
  unseen: BatakCard[];
  caps: Caps[];
  ourContract: boolean;
}

/** The highest value that a seat can still hold in each suit: 14 if nothing is known, 0 if it has run out. */
type Caps = Record<Suit, number>;

function readTable(state: BatakState, seat: number, trump: Suit, tuning: Tuning): Table {
  const { trick, bidder, pairs } = state;
  const { hand } = state.players[seat];
  const earlierPlays = tuning.count ? state.tricks.flatMap(({ cards }) => cards) : [];
  const seenIds = new Set([...hand, ...[...trick, ...earlierPlays].map((entry) => entry.card)].map((card) => card.id));
  const allTricks = [...state.tricks.map(({ cards }) => cards), trick];
  return {
    tuning,
    trump,
    hand,
    trick,
    later: Array.from({ length: SEATS - 1 - trick.length }, (_, i) => (seat + 1 + i) % SEATS),
    partner: pairs && tuning.partner ? partnerOf(seat) : null,
    unseen: fullDeck().filter((card) => !seenIds.has(card.id)),
    caps: trackCaps(tuning.voids ? allTricks : [], trump),
    ourContract: bidder === seat || (pairs && bidder !== null && teamOf(bidder) === teamOf(seat)),
  };
}

const ACE = rankValue('A');

/**
 * Returns the `Caps` of each seat. Because of the rules in `playError` (cards.ts), the cards that a seat plays can
 * reveal which cards it doesn't have.
 */
function trackCaps(tricks: readonly (readonly TrickEntry[])[], trump: Suit): Caps[] {
  const caps = Array.from({ length: SEATS }, (): Caps => ({ S: ACE, H: ACE, C: ACE, D: ACE }));
  const lowerCap = (seat: number, suit: Suit, value: number) => {
    caps[seat][suit] = Math.min(caps[seat][suit], value);
  };
  let trumpBroken = false;
  for (const [opening, ...others] of tricks) {
    if (!opening) continue;
    const led = opening.card.suit;
    if (led === trump && !trumpBroken) {
      // Until trumps are broken, a seat may lead a trump only if it has no other suit.
      for (const suit of SUITS) if (suit !== trump) lowerCap(opening.seat, suit, 0);
    }
    let topLed = cardValue(opening.card);
    let topTrump = led === trump ? topLed : 0;
    for (const { seat, card } of others) {
      const value = cardValue(card);
      if (card.suit === led) {
        const hadToBeat = led === trump || topTrump === 0;
        if (hadToBeat && value < topLed) lowerCap(seat, led, topLed);
        topLed = Math.max(topLed, value);
        if (led === trump) topTrump = topLed;
        continue;
      }
      lowerCap(seat, led, 0);
      if (card.suit !== trump) lowerCap(seat, trump, 0);
      else if (value < topTrump) lowerCap(seat, trump, topTrump);
      else topTrump = value;
    }
    trumpBroken ||= topTrump > 0;
  }
  return caps;
}

const canHoldAbove = ({ unseen, caps }: Table, seat: number, { suit, rank }: BatakCard) =>
  unseen.some((card) => card.suit === suit && cardValue(card) > rankValue(rank) && cardValue(card) <= caps[seat][suit]);

const canRuff = ({ unseen, caps, trump }: Table, seat: number, suit: Suit) =>
  caps[seat][suit] === 0 && unseen.some((card) => card.suit === trump && cardValue(card) <= caps[seat][trump]);

const isHighest = ({ unseen }: Table, { suit, rank }: BatakCard) =>
  !unseen.some((card) => card.suit === suit && cardValue(card) > rankValue(rank));

/** Whether the card will probably beat those of the opponents who still have to play in this trick. */
function holds(table: Table, card: BatakCard): boolean {
  const { tuning, trump, unseen, later, partner } = table;
  const opponents = later.filter((seat) => seat !== partner);
  if (opponents.some((seat) => canHoldAbove(table, seat, card))) return false;
  const unseenTrumps = ofSuit(unseen, trump).length;
  if (card.suit === trump || !tuning.count || opponents.length === 0 || unseenTrumps === 0) return true;
  if (tuning.voids && opponents.some((seat) => canRuff(table, seat, card.suit))) return false;
  // If few cards of the suit are left, an opponent has probably run out of it and can ruff.
  return ofSuit(unseen, card.suit).length >= opponents.length + (tuning.voids ? 0 : 1);
}

/** Returns the card that the bot will miss least, for a trick that it can't win or leaves to its partner. */
function cheapest(table: Table, cards: readonly BatakCard[]): BatakCard {
  const { hand, trump } = table;
  const canRuffLater = ofSuit(hand, trump).length > 0;
  const costOf = (card: BatakCard) => {
    const emptiesSuit = card.suit !== trump && canRuffLater && ofSuit(hand, card.suit).length === 1;
    return cardValue(card) + (card.suit === trump ? 20 : 0) + (isHighest(table, card) ? 8 : 0) - (emptiesSuit ? 3 : 0);
  };
  return best(cards, (card) => -costOf(card));
}

function lead(table: Table, legal: readonly BatakCard[]): BatakCard {
  const { hand, trump } = table;
  const sideCards = legal.filter((card) => card.suit !== trump);
  const likelyWinners = sideCards.filter((card) => holds(table, card));
  if (likelyWinners.length > 0)
    return best(likelyWinners, (card) => ofSuit(hand, card.suit).length * 100 + cardValue(card));

  const drawingTrump = trumpForDrawing(table, legal);
  if (drawingTrump) return drawingTrump;
  if (sideCards.length === 0) return lowestCard(legal);
  const lowestPerSuit = SUITS.flatMap((suit) => {
    const cards = ofSuit(sideCards, suit);
    return cards.length > 0 ? [{ card: lowestCard(cards), length: cards.length }] : [];
  });
  return best(lowestPerSuit, ({ card, length }) => -riskOf(table, card, length)).card;
}

/** Returns an unbeatable trump if it is worthwhile to lead it. The other players then have to play theirs. */
function trumpForDrawing(table: Table, legal: readonly BatakCard[]): BatakCard | undefined {
  const { tuning, hand, trump, unseen, ourContract } = table;
  const unseenTrumps = ofSuit(unseen, trump).length;
  const isWorthwhile = unseenTrumps > 0 && (ourContract || ofSuit(hand, trump).length > unseenTrumps);
  return tuning.count && isWorthwhile ? ofSuit(legal, trump).find((card) => isHighest(table, card)) : undefined;
}

/** Rates the risk of leading `card`, the lowest of the `length` cards that the bot has in that suit. */
function riskOf(table: Table, card: BatakCard, length: number): number {
  const { tuning, hand, trump, later, partner } = table;
  const value = cardValue(card);
  let risk = value;
  if (ofSuit(hand, trump).length > 0 && length <= 2 && value <= rankValue('J')) risk -= 4;
  if (value >= rankValue('Q') && !isHighest(table, card)) risk += 6;
  if (!tuning.voids) return risk;
  if (later.some((seat) => seat !== partner && canRuff(table, seat, card.suit))) risk += 5;
  if (partner !== null && canRuff(table, partner, card.suit)) risk -= 6;
  return risk;
}

function chooseFollow(table: Table, legal: readonly BatakCard[]): BatakCard {
  const { trick, trump, later, partner } = table;
  const led = trick[0].card.suit;
  const cards = trick.map((entry) => entry.card);
  const winningEntry = trick[winningIndex(cards, trump)];
  const beaters = legal.filter((card) => beats(card, winningEntry.card, led, trump));
  const likelyWinners = later.length > 0 ? beaters.filter((card) => holds(table, card)) : [];

  if (winningEntry.seat === partner) {
    const partnerIsSafe = later.length === 0 || holds(table, winningEntry.card);
    return !partnerIsSafe && likelyWinners.length > 0 ? lowestCard(likelyWinners) : cheapest(table, legal);
  }
  if (beaters.length === 0) return cheapest(table, legal);
  if (likelyWinners.length > 0) return lowestCard(likelyWinners);
  // If no card is likely to win and only one seat plays after the bot, follow suit with the highest card, because it is
  // the hardest to beat.
  const isRuff = beaters[0].suit === trump && led !== trump;
  return later.length === 1 && !isRuff ? highestCard(beaters) : lowestCard(beaters);
}
