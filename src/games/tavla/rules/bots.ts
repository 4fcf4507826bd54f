import type { Rng } from '../../random';
import {
  BAR,
  CHECKERS,
  farthestCheckerPlaceOf,
  finalsOf,
  OFF,
  pipsOf,
  type RelativeTavlaStep,
  type SeatCheckerCounts,
  type TurnEndBoardPosition,
  toAbs,
} from './board';
import { checkersBySide, type TavlaState } from './match';
import type { TavlaAction, TavlaMoveAction } from './steps';

/** Weight of each term in a position's score. The higher the `noise`, the more often a bot misses the best position. */
interface BotWeights {
  race: number;
  point: number;
  prime: number;
  hit: number;
  bar: number;
  blot: number;
  stack: number;
  off: number;
  back: number;
  noise: number;
}

const HARD: BotWeights = {
  race: 1,
  point: 1,
  prime: 1,
  hit: 1,
  bar: 1,
  blot: 1,
  stack: 1,
  off: 3,
  back: 1,
  noise: 0,
};
const MEDIUM: BotWeights = { ...HARD, point: 0.8, prime: 0.6, hit: 0.9, blot: 0.7, stack: 0.5, back: 0.7, noise: 1.5 };

export const TAVLA_BOT_WEIGHTS = {
  hard: HARD,
  medium: MEDIUM,
  easy: { ...HARD, back: 0.5, noise: 4 },
  /** Plays for a player who doesn't move in time. */
  auto: { ...MEDIUM, noise: 0 },
};

/** Value of each point that a side holds with two or more checkers. Entry 0 is unused. */
const POINT_VALUES = [
  0, 0.4, 0.8, 1.2, 2, 2.6, 2.4, 2.2, 1.6, 1.2, 1, 0.8, 0.6, 0.5, 0.4, 0.4, 0.4, 0.4, 0.6, 0.8, 1.4, 1.4, 0.9, 0.6, 0.4,
];

/**
 * The 21 different throws. `covers` has a bit for each distance at which the throw can hit a checker. `weight` is how
 * often the throw occurs among the 36 combinations of two dice.
 */
const SHOT_ROLLS: { covers: number; weight: number }[] = [];
for (let low = 1; low <= 6; low++) {
  for (let high = low; high <= 6; high++) {
    const double = low === high;
    const distances = double ? [low, 2 * low, 3 * low, 4 * low] : [low, high, low + high];
    SHOT_ROLLS.push({
      covers: distances.reduce((bits, distance) => bits | (1 << distance), 0),
      weight: double ? 1 : 2,
    });
  }
}

export const tavlaBotStep = (state: TavlaState, seat: number, _rng?: Rng): TavlaAction | null =>
  plannedStep(state, seat, weightsOf(state.players[seat]?.skill));

export const tavlaTimeoutStep = (state: TavlaState, seat: number): TavlaAction | null =>
  plannedStep(state, seat, TAVLA_BOT_WEIGHTS.auto);

function weightsOf(skill = 'medium'): BotWeights {
  return Object.hasOwn(TAVLA_BOT_WEIGHTS, skill)
    ? TAVLA_BOT_WEIGHTS[skill as keyof typeof TAVLA_BOT_WEIGHTS]
    : TAVLA_BOT_WEIGHTS.medium;
}

/**
 * Returns the seat's next action: the throw, or the next step towards the final position with the best score. That
 * position is chosen again before each step. Scores depend only on the match record and don't change during a turn, so
 * all steps lead to the same position.
 */
function plannedStep(state: TavlaState, seat: number, weights: BotWeights): TavlaAction | null {
  if (state.phase !== 'playing' || state.turn !== seat) return null;
  if (!state.rolled) return { type: 'roll' };
  const first = chooseFinal(state, seat, weights)?.first;
  return first ? stepToAction(seat, first) : null;
}

export const stepToAction = (seat: number, { from, to, die }: RelativeTavlaStep): TavlaMoveAction => ({
  type: 'move',
  from: from === BAR ? 'bar' : toAbs(seat, from),
  to: to === OFF ? 'off' : toAbs(seat, to),
  die,
});

function chooseFinal(state: TavlaState, seat: number, weights: BotWeights): TurnEndBoardPosition | null {
  const { me, op } = checkersBySide(state, seat);
  let best: TurnEndBoardPosition | null = null;
  let bestScore = -Infinity;
  for (const final of finalsOf(me, op, state.remaining)) {
    if (!final.first) continue;
    let score = evaluatePosition(final.me, final.op, weights);
    if (weights.noise > 0) {
      const chance = hash01(`${state.round}|${state.turnSeq}|${seat}|${final.key}`);
      score += weights.noise * -Math.log(-Math.log(chance));
    }
    if (score > bestScore || (score === bestScore && best && final.key < best.key)) {
      best = final;
      bestScore = score;
    }
  }
  return best;
}

/** Hashes a text to a number between 0 and 1 that looks random. */
function hash01(text: string): number {
  let hash = 2166136261;
  for (let i = 0; i < text.length; i++) hash = Math.imul(hash ^ text.charCodeAt(i), 16777619);
  hash ^= hash >>> 15;
  hash = Math.imul(hash, 739982445);
  hash ^= hash >>> 12;
  return ((hash >>> 0) + 0.5) / 4294967296;
}

/** Returns how good a position is for side `me`; higher is better. */
export function evaluatePosition(me: SeatCheckerCounts, op: SeatCheckerCounts, weights: BotWeights = HARD): number {
  if (me[OFF] === CHECKERS) return 1_000_000 + (op[OFF] === 0 ? 100_000 : 0);
  const score = (pipsOf(op) - pipsOf(me)) * weights.race + me[OFF] * weights.off;
  if (farthestCheckerPlaceOf(me) + farthestCheckerPlaceOf(op) <= 25) {
    // The two sides have passed each other, so no checker can be hit or blocked any more.
    let outside = 0;
    for (let point = 7; point <= 24; point++) outside += me[point];
    return score - 0.5 * outside;
  }
  const myHomePoints = homePointsHeld(me);
  const opHomePoints = homePointsHeld(op);
  return (
    score +
    rateStructure(me, weights) +
    op[BAR] * (4 + 1.2 * myHomePoints) * weights.hit -
    me[BAR] * (2 + 1.2 * opHomePoints) * weights.bar -
    rateTrapped(me, op) * weights.back -
    (weights.blot > 0 ? rateExposure(me, op, opHomePoints) * weights.blot : 0)
  );
}

function homePointsHeld(side: SeatCheckerCounts): number {
  let points = 0;
  for (let point = 1; point <= 6; point++) if (side[point] >= 2) points++;
  return points;
}

/**
 * Rates how a side's checkers are placed. Held points are good, especially several in a row; stacks of more than four
 * checkers are bad.
 */
function rateStructure(me: SeatCheckerCounts, weights: BotWeights): number {
  let worth = 0;
  let run = 0;
  let longest = 0;
  for (let point = 1; point <= 24; point++) {
    const count = me[point];
    run = count >= 2 ? run + 1 : 0;
    if (run > longest) longest = run;
    if (count >= 2) worth += POINT_VALUES[point] * weights.point;
    if (count > 4) worth -= (count - 4) * 0.6 * weights.stack;
  }
  return longest >= 2 ? worth + (longest - 1) ** 2 * 0.8 * weights.prime : worth;
}

/**
 * Rates how trapped the checkers of `me` are in the home of `op`. A checker counts more if `op` holds many of the six
 * points ahead of it.
 */
function rateTrapped(me: SeatCheckerCounts, op: SeatCheckerCounts): number {
  let danger = 0;
  for (let point = 19; point <= 24; point++) {
    if (me[point] === 0) continue;
    let blockedPoints = 0;
    for (let ahead = point - 6; ahead < point; ahead++) if (op[25 - ahead] >= 2) blockedPoints++;
    danger += me[point] * (0.8 + 0.5 * blockedPoints);
  }
  return danger;
}

/** Estimates the cost of lone checkers: the chance that a throw hits each of them, times what that hit would cost. */
function rateExposure(me: SeatCheckerCounts, op: SeatCheckerCounts, opHomePoints: number): number {
  let attackers = 0;
  for (let place = 1; place <= BAR; place++) if (op[place] > 0) attackers |= 1 << (25 - place);
  let danger = 0;
  for (let point = 1; point <= 24; point++) {
    if (me[point] !== 1) continue;
    const chance = shots(attackers, point) / 36;
    if (chance > 0) danger += chance * (2 + 0.5 * (25 - point) + opHomePoints);
  }
  return danger;
}

/**
 * Returns how many of the 36 throws cover the distance from an attacker to a checker on `point`, even if points on the
 * way are blocked. `attackers` has a bit for each place that has an attacker.
 */
function shots(attackers: number, point: number): number {
  let distances = 0;
  for (let from = 0; from < point; from++) if (attackers & (1 << from)) distances |= 1 << (point - from);
  let hits = 0;
  for (const { covers, weight } of SHOT_ROLLS) if (covers & distances) hits += weight;
  return hits;
}

/** Returns the delay before an automatic step, so that players can follow. It depends only on the match record. */
export function tavlaBotDelayMs(state: TavlaState, seat: number): number {
  const extra = (state.seq * 7919) % 500;
  if (state.phase !== 'playing') return 1500;
  if (!state.rolled) {
    const wasOpponentBlocked = state.lastTurn?.blocked && state.lastTurn.seat !== seat;
    return 900 + extra + (wasOpponentBlocked ? 700 : 0);
  }
  if (state.turnMoves.length > 0) return 550 + Math.round(0.6 * extra);
  return (state.openingTurn ? 1800 : 700) + extra;
}
