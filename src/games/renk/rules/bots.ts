import { type BotSkill, seatAfter } from '../../engine';
import type { Rng } from '../../random';
import { needsColor, RENK_COLORS, type RenkCardData, type RenkColor } from './cards';
import type { RenkState } from './match';
import type { RenkAction } from './steps';
import { legalOf } from './view';

/** Chance that a bot remembers to call its last card. */
export const SON_KART_SAY: Record<BotSkill, number> = { easy: 0.85, medium: 0.95, hard: 1 };

const EASY_STACK_CHANCE = 0.7;
const EASY_KEEP_CHANCE = 0.2;
const MEDIUM_RANDOM_CHANCE = 0.2;

/**
 * Returns a bot's move. Of the cards in other hands, the bot knows only how many there are and which colour each seat
 * is known to lack.
 */
export function renkBotStep(state: RenkState, seat: number, rng: Rng): RenkAction | null {
  if (!isOnTurn(state, seat)) return null;
  // A missing skill counts as medium. With a skill that isn't in `SON_KART_SAY`, the bot never calls its last card.
  const skill: string = state.players[seat].skill ?? 'medium';
  const { playable } = legalOf(state, seat);
  const callsLastCard = rng() < (Object.hasOwn(SON_KART_SAY, skill) ? SON_KART_SAY[skill as BotSkill] : 0);

  if (state.pending > 0) {
    const stacks = playable.length > 0 && (skill !== 'easy' || rng() < EASY_STACK_CHANCE);
    return stacks ? playAction(state, seat, playable[0], callsLastCard) : { type: 'draw' };
  }
  if (state.drawnId) {
    const keeps = playable.length === 0 || (skill === 'easy' && rng() < EASY_KEEP_CHANCE);
    return keeps ? { type: 'pass' } : playAction(state, seat, playable[0], callsLastCard);
  }
  if (playable.length === 0) return { type: 'draw' };
  return playAction(state, seat, choose(state, seat, skill, playable, rng), callsLastCard);
}

/**
 * Returns the move for a seat whose time ran out. It never adds a draw two to a penalty, and always calls the last
 * card.
 */
export function renkTimeoutStep(state: RenkState, seat: number): RenkAction | null {
  if (!isOnTurn(state, seat)) return null;
  if (state.pending > 0) return { type: 'draw' };
  if (state.drawnId) return { type: 'pass' };
  const { playable } = legalOf(state, seat);
  if (playable.length === 0) return { type: 'draw' };
  const card = pickBest(playable, (held) => mediumScore(state, seat, held));
  return playAction(state, seat, card, true);
}

const isOnTurn = (state: RenkState, seat: number) => state.phase === 'playing' && state.turn === seat;

/** Returns how long a bot waits before it acts. The delay varies with the match state and the seat, not by chance. */
export function renkBotDelayMs(state: RenkState, seat: number): number {
  const variation = (state.seq * 7919 + seat * 104729 + state.turnSeq * 31) % 700;
  if (state.drawnId) return 500 + Math.floor(variation / 2);
  const { last } = state;
  // Wait longer after a pot card and after a play that made somebody draw or lose a turn, because the players then have
  // more to look at.
  const hadEffect =
    last?.kind === 'play' &&
    (last.target !== null || last.skipped !== null || last.forgot || last.card.kind === 'canak');
  return 750 + variation + (hadEffect ? 400 : 0);
}

function choose(state: RenkState, seat: number, skill: string, playable: readonly RenkCardData[], rng: Rng) {
  const anyCard = () => playable[Math.floor(rng() * playable.length)];
  if (skill === 'easy') return anyCard();
  if (skill === 'hard') return pickBest(playable, (card) => hardScore(state, seat, card));
  if (skill === 'medium' && rng() < MEDIUM_RANDOM_CHANCE) return anyCard();
  return pickBest(playable, (card) => mediumScore(state, seat, card) + rng() * 4);
}

/** Returns the card with the highest score. If several share it, returns the first of them. */
function pickBest(cards: readonly RenkCardData[], score: (card: RenkCardData) => number): RenkCardData {
  let best = cards[0];
  let bestScore = -Infinity;
  for (const card of cards) {
    const value = score(card);
    if (value > bestScore) {
      best = card;
      bestScore = value;
    }
  }
  return best;
}

function playAction(state: RenkState, seat: number, card: RenkCardData, callsLastCard: boolean): RenkAction {
  const { hand, skill } = state.players[seat];
  const lackedColor = skill === 'hard' ? state.voids[seatAfter(seat, state.players.length, state.dir)] : null;
  return {
    type: 'play',
    cardId: card.id,
    ...(needsColor(card) && { color: bestColor(hand, card.id, state.color, lackedColor) }),
    ...(hand.length === 2 && { sonKart: callsLastCard }),
  };
}

/** Counts the cards of each colour that stay in the hand after the play. */
function colorCounts(hand: readonly RenkCardData[], playedId: string): Record<RenkColor, number> {
  const counts = { R: 0, Y: 0, G: 0, B: 0 };
  for (const { id, color } of hand) if (color && id !== playedId) counts[color] += 1;
  return counts;
}

/**
 * Returns the colour of which the hand has the most cards. In a tie, `lackedColor` comes first, then the current
 * colour.
 */
export function bestColor(
  hand: readonly RenkCardData[],
  playedId: string,
  current: RenkColor,
  lackedColor: RenkColor | null,
): RenkColor {
  const counts = colorCounts(hand, playedId);
  let best = current;
  for (const color of RENK_COLORS) if (counts[color] > counts[best]) best = color;
  return lackedColor && counts[lackedColor] === counts[best] ? lackedColor : best;
}

/** Returns how many cards the next and the previous seat hold, in the direction of play. */
function neighbourHandSizes({ players, dir }: RenkState, seat: number) {
  const sizeOf = (direction: 1 | -1) => players[seatAfter(seat, players.length, direction)].hand.length;
  return { next: sizeOf(dir), previous: sizeOf(dir === 1 ? -1 : 1) };
}

function mediumScore(state: RenkState, seat: number, card: RenkCardData): number {
  if (!card.color) {
    const isNextSeatClose = card.kind === 'wild4' && neighbourHandSizes(state, seat).next <= 2;
    return { canak: 8, wild: 4, wild4: isNextSeatClose ? 34 : 6 }[card.kind as 'canak' | 'wild' | 'wild4'];
  }
  const counts = colorCounts(state.players[seat].hand, card.id);
  const sameColorCount = counts[card.color];
  const base = (card.kind === 'num' ? 20 : 22) + 3 * sameColorCount;
  const colorChange = card.color === state.color ? 0 : 2 * (sameColorCount - counts[state.color]);
  return base + colorChange + mediumAttack(state, seat, card);
}

/** Returns how the score of a card changes if the next seat has only one or two cards left. */
function mediumAttack(state: RenkState, seat: number, { kind }: RenkCardData): number {
  const { next, previous } = neighbourHandSizes(state, seat);
  if (next > 2) return 0;
  if (kind === 'plus2') return 22;
  if (kind === 'skip') return 18;
  if (kind !== 'rev') return 0;
  if (state.players.length === 2) return 18;
  return previous > 2 ? 10 : -10;
}

/**
 * Rates a card for a hard bot. It plays wild cards only if no coloured card fits, and pot cards last of all. The
 * exception is a wild draw four: the bot plays it early if the next seat has only one or two cards left.
 */
function hardScore(state: RenkState, seat: number, card: RenkCardData): number {
  const { next, previous } = neighbourHandSizes(state, seat);
  if (card.kind === 'wild4') return next <= 2 ? 60 : -97;
  if (card.kind === 'wild') return -98;
  if (!card.color) return -99;

  const seatCount = state.players.length;
  const sameColorCount = colorCounts(state.players[seat].hand, card.id)[card.color];
  const lackedBonus = state.voids[seatAfter(seat, seatCount, state.dir)] === card.color ? 6 : 0;
  return 3 * sameColorCount + lackedBonus + hardAttack();

  function hardAttack(): number {
    if (card.kind === 'num') return 0;
    if (next > 3) return seatCount === 2 ? 2 : -4;
    // Avoid a reverse that would pass the turn to a seat with only one or two cards left.
    return card.kind === 'rev' && seatCount > 2 && previous <= 2 ? -10 : 20;
  }
}
