import type { BotSkill } from '../../engine';
import type { Rng } from '../../random';
import {
  captureOf,
  cardPoints,
  DECK_SIZE,
  fullDeck,
  HAND_SIZE,
  JACK_PISTI_POINTS,
  MOST_CARDS_POINTS,
  PISTI_POINTS,
  type PistiCard,
  sumPoints,
} from './cards';
import type { PistiState } from './match';
import type { PistiAction } from './steps';

type Pick = (state: PistiState, seat: number, rng: Rng) => PistiCard;

/** Pile size and pile points from which a medium bot spends a jack. */
const JACK_PILE_MIN = 4;
const JACK_POINTS_MIN = 2;
/** Value of each captured card towards taking the most cards. */
const CARD_WEIGHT = 0.12;
const UNSEEN_POINTS = MOST_CARDS_POINTS + sumPoints(fullDeck());
const TIE = 1e-9;

const PICK_BY_SKILL: Record<BotSkill, Pick> = { easy: easyPick, medium: mediumPick, hard: hardPick };

export function pistiBotStep(state: PistiState, seat: number, rng: Rng): PistiAction | null {
  if (!mayPlay(state, seat)) return null;
  const skill = state.players[seat].skill ?? 'medium';
  const pick = Object.hasOwn(PICK_BY_SKILL, skill) ? PICK_BY_SKILL[skill] : mediumPick;
  return { type: 'play', cardId: pick(state, seat, rng).id };
}

/** Plays for a seat whose time ran out. Depends only on the match state. */
export function pistiTimeoutStep(state: PistiState, seat: number): PistiAction | null {
  return mayPlay(state, seat) ? { type: 'play', cardId: mediumPick(state, seat, () => 0).id } : null;
}

const mayPlay = (state: PistiState, seat: number) =>
  state.phase === 'playing' && state.turn === seat && state.players[seat]?.hand.length > 0;

/** Returns how long a bot waits. Derived from the match state, so that a replayed match waits the same. */
export function pistiBotDelayMs(state: PistiState, seat: number): number {
  const base = 900 + ((state.seq * 7919 + seat * 131 + state.round * 17) % 601);
  const afterCapture = state.lastMove?.captured ? 600 : 0;
  const freshDeal = state.lastMove && state.players.every((player) => player.hand.length === HAND_SIZE);
  return base + afterCapture + (freshDeal ? 300 : 0);
}

const anyOf = <T>(list: readonly T[], rng: Rng): T => list[Math.min(list.length - 1, Math.floor(rng() * list.length))];

const topOf = (state: PistiState) => state.pile.at(-1) ?? null;
const faceUp = (state: PistiState, cards: readonly PistiCard[]) =>
  cards.filter((card) => !state.hidden.includes(card.id));

function easyPick(state: PistiState, seat: number, rng: Rng): PistiCard {
  const { hand } = state.players[seat];
  const taking = hand.filter((card) => captureOf(topOf(state), state.pile.length, card).captures);
  return taking.length > 0 && rng() < 0.5 ? anyOf(taking, rng) : anyOf(hand, rng);
}

function mediumPick(state: PistiState, seat: number, rng: Rng): PistiCard {
  const { hand } = state.players[seat];
  const top = topOf(state);
  const matching = hand.filter((card) => card.rank === top?.rank);
  if (matching.length > 0) return anyOf(matching, rng);

  const jack = hand.find((card) => card.rank === 'J');
  const others = hand.filter((card) => card.rank !== 'J');
  const worthJack =
    state.pile.length >= JACK_PILE_MIN ||
    sumPoints(faceUp(state, state.pile)) >= JACK_POINTS_MIN ||
    others.length === 0;
  if (jack && top && worthJack) return jack;
  if (others.length === 0) return anyOf(hand, rng);

  const least = Math.min(...others.map(cardPoints));
  return anyOf(
    others.filter((card) => cardPoints(card) === least),
    rng,
  );
}

/** Weighs what each card takes against what the other seat could take next. */
function hardPick(state: PistiState, seat: number, rng: Rng): PistiCard {
  const { hand } = state.players[seat];
  const unseen = unseenFor(state, seat);
  const pileCount = state.pile.length;
  const openPile = faceUp(state, state.pile);
  const average = unseen.total > 0 ? unseen.points / unseen.total : 0;
  const pileValue = sumPoints(openPile) + (pileCount - openPile.length) * average;

  const otherHand = state.players[(seat + 1) % state.players.length].hand.length;
  const lastOfRound = otherHand === 0 && state.deck.length === 0;
  const answers = otherHand === 0 ? HAND_SIZE : otherHand;
  const keepJack = state.deck.length > 0 ? 1.5 : hand.length > 1 ? 0.6 : 0;

  function worthOf(card: PistiCard): number {
    const capture = captureOf(topOf(state), pileCount, card);
    const isJack = card.rank === 'J';
    const gain = pileValue + cardPoints(card) + (pileCount + 1) * CARD_WEIGHT;
    if (capture.captures) return gain + capture.pisti - (isJack && capture.pisti === 0 ? keepJack : 0);
    if (lastOfRound) return state.lastTaker === seat ? gain : -gain;

    const matched = holdChance(unseen.ofRank(card.rank), unseen.total, answers);
    const jacked = isJack ? 0 : holdChance(unseen.ofRank('J'), unseen.total, answers);
    const taken = 1 - (1 - matched) * (1 - jacked);
    const pistiRisk = pileCount > 0 ? 0 : isJack ? JACK_PISTI_POINTS : PISTI_POINTS;
    return -(matched * (gain + pistiRisk) + (taken - matched) * gain) - (isJack ? keepJack : 0);
  }

  let best: PistiCard[] = [];
  let bestValue = -Infinity;
  for (const card of hand) {
    const value = worthOf(card);
    if (value > bestValue + TIE) {
      best = [card];
      bestValue = value;
    } else if (Math.abs(value - bestValue) <= TIE) {
      best.push(card);
    }
  }
  return anyOf(best, rng);
}

/**
 * Sums up the cards unknown to a player with a perfect memory: all but their own hand and those that were ever face up.
 */
function unseenFor(state: PistiState, seat: number) {
  const seen = [
    ...state.players[seat].hand,
    ...faceUp(state, state.pile),
    ...state.players.flatMap((player) => faceUp(state, player.taken)),
  ];
  return {
    total: DECK_SIZE - seen.length,
    points: UNSEEN_POINTS - sumPoints(seen),
    ofRank: (rank: PistiCard['rank']) => 4 - seen.filter((card) => card.rank === rank).length,
  };
}

/** Returns the chance that `drawn` of `total` unseen cards include at least one of `wanted` specific ones. */
export function holdChance(wanted: number, total: number, drawn: number): number {
  if (wanted <= 0 || drawn <= 0) return 0;
  if (total - wanted < drawn) return 1;
  let none = 1;
  for (let i = 0; i < drawn; i++) none *= (total - wanted - i) / (total - i);
  return 1 - none;
}
