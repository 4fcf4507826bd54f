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

type PickCard = (state: PistiState, seat: number, rng: Rng) => PistiCard;

/**
 * Without a matching card, a medium bot spends a jack if the pile has at least this many cards, or face-up cards worth
 * this many points.
 */
const JACK_PILE_MIN = 4;
const JACK_POINTS_MIN = 2;
/** What each captured card is worth besides its own points, because taking the most cards scores points too. */
const CARD_WEIGHT = 0.12;
const ROUND_POINTS = MOST_CARDS_POINTS + sumPoints(fullDeck());
const TIE_MARGIN = 1e-9;

const PICK_BY_SKILL: Record<BotSkill, PickCard> = { easy: easyPick, medium: mediumPick, hard: hardPick };

export function pistiBotStep(state: PistiState, seat: number, rng: Rng): PistiAction | null {
  if (!canPlay(state, seat)) return null;
  const skill = state.players[seat].skill ?? 'medium';
  const pick = Object.hasOwn(PICK_BY_SKILL, skill) ? PICK_BY_SKILL[skill] : mediumPick;
  return { type: 'play', cardId: pick(state, seat, rng).id };
}

/** Returns the move for a seat whose time ran out. It depends only on the match state. */
export function pistiTimeoutStep(state: PistiState, seat: number): PistiAction | null {
  return canPlay(state, seat) ? { type: 'play', cardId: mediumPick(state, seat, () => 0).id } : null;
}

const canPlay = (state: PistiState, seat: number) =>
  state.phase === 'playing' && state.turn === seat && state.players[seat]?.hand.length > 0;

/** Returns how long a bot waits. The delay depends only on the match state, so a replayed match has the same delays. */
export function pistiBotDelayMs(state: PistiState, seat: number): number {
  const base = 900 + ((state.seq * 7919 + seat * 131 + state.round * 17) % 601);
  const afterCapture = state.lastMove?.captured ? 600 : 0;
  const isFreshDeal = state.lastMove && state.players.every((player) => player.hand.length === HAND_SIZE);
  return base + afterCapture + (isFreshDeal ? 300 : 0);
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
  const isJackWorthIt =
    state.pile.length >= JACK_PILE_MIN ||
    sumPoints(faceUp(state, state.pile)) >= JACK_POINTS_MIN ||
    others.length === 0;
  if (jack && top && isJackWorthIt) return jack;
  if (others.length === 0) return anyOf(hand, rng);

  const lowestPoints = Math.min(...others.map(cardPoints));
  return anyOf(
    others.filter((card) => cardPoints(card) === lowestPoints),
    rng,
  );
}

/** Picks a card by what it takes or, if it takes nothing, by what the other seat could take next. */
function hardPick(state: PistiState, seat: number, rng: Rng): PistiCard {
  const { hand } = state.players[seat];
  const unseen = unseenFor(state, seat);
  const pileCount = state.pile.length;
  const openPile = faceUp(state, state.pile);
  const averagePoints = unseen.total > 0 ? unseen.points / unseen.total : 0;
  const pileValue = sumPoints(openPile) + (pileCount - openPile.length) * averagePoints;

  const otherHandCount = state.players[(seat + 1) % state.players.length].hand.length;
  const isLastCard = otherHandCount === 0 && state.deck.length === 0;
  const answerCount = otherHandCount === 0 ? HAND_SIZE : otherHandCount;
  const jackValue = state.deck.length > 0 ? 1.5 : hand.length > 1 ? 0.6 : 0;

  function worthOf(card: PistiCard): number {
    const capture = captureOf(topOf(state), pileCount, card);
    const isJack = card.rank === 'J';
    const gain = pileValue + cardPoints(card) + (pileCount + 1) * CARD_WEIGHT;
    if (capture.captures) return gain + capture.pisti - (isJack && capture.pisti === 0 ? jackValue : 0);
    if (isLastCard) return state.lastTaker === seat ? gain : -gain;

    const matchChance = holdChance(unseen.ofRank(card.rank), unseen.total, answerCount);
    const jackChance = isJack ? 0 : holdChance(unseen.ofRank('J'), unseen.total, answerCount);
    const takeChance = 1 - (1 - matchChance) * (1 - jackChance);
    const pistiRisk = pileCount > 0 ? 0 : isJack ? JACK_PISTI_POINTS : PISTI_POINTS;
    return -(matchChance * (gain + pistiRisk) + (takeChance - matchChance) * gain) - (isJack ? jackValue : 0);
  }

  let best: PistiCard[] = [];
  let bestValue = -Infinity;
  for (const card of hand) {
    const value = worthOf(card);
    if (value > bestValue + TIE_MARGIN) {
      best = [card];
      bestValue = value;
    } else if (Math.abs(value - bestValue) <= TIE_MARGIN) {
      best.push(card);
    }
  }
  return anyOf(best, rng);
}

/**
 * Sums up the cards that a player with a perfect memory can't know. These are all cards except the player's own hand
 * and those that were ever face up. `points` also includes the points for taking the most cards.
 */
function unseenFor(state: PistiState, seat: number) {
  const seenCards = [
    ...state.players[seat].hand,
    ...faceUp(state, state.pile),
    ...state.players.flatMap((player) => faceUp(state, player.taken)),
  ];
  return {
    total: DECK_SIZE - seenCards.length,
    points: ROUND_POINTS - sumPoints(seenCards),
    ofRank: (rank: PistiCard['rank']) => 4 - seenCards.filter((card) => card.rank === rank).length,
  };
}

/** Returns the chance that `drawn` of `total` unseen cards include at least one of `wanted` specific ones. */
export function holdChance(wanted: number, total: number, drawn: number): number {
  if (wanted <= 0 || drawn <= 0) return 0;
  if (total - wanted < drawn) return 1;
  let noneChance = 1;
  for (let i = 0; i < drawn; i++) noneChance *= (total - wanted - i) / (total - i);
  return 1 - noneChance;
}
