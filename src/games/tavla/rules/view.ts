import {
  type HostClockTimes,
  type PublicPlayerFields,
  pickPublicPlayerFields,
  type TurnBasedSeatView,
} from '../../engine';
import {
  applyPStep,
  BAR,
  legalPSteps,
  OFF,
  POINTS,
  pipsOf,
  type RelativeTavlaStep,
  type SeatCheckerCounts,
  toAbs,
  toPersp,
  withoutDie,
} from './board';
import type { OpeningDice } from './dice';
import type { CheckerSource, CheckerTarget, TavlaMove, TavlaRoundResult, TavlaState, TavlaTurn } from './match';

/** The board as both seats receive it, in seat 0's numbering. */
export interface TavlaBoardFields {
  /** Entry i is point i + 1. Positive counts are checkers of seat 0, negative ones of seat 1. */
  points: number[];
  bar: [number, number];
  off: [number, number];
}

interface TavlaViewPlayer extends PublicPlayerFields {
  pips: number;
}

/** The match as one seat sees it. Of the game itself, only the state of the dice generator is secret. */
export interface TavlaView extends TurnBasedSeatView, TavlaBoardFields {
  gameType: 'tavla';
  phase: 'playing' | 'finished';
  target: number;
  rolled: boolean;
  dice: number[];
  remaining: number[];
  openingTurn: boolean;
  opening: OpeningDice;
  moves: TavlaMove[];
  lastTurn: TavlaTurn | null;
  result: TavlaRoundResult | null;
  players: TavlaViewPlayer[];
}

/** A move of one checker by one die, in seat 0's numbering. */
export interface TavlaStep {
  from: CheckerSource;
  to: CheckerTarget;
  die: number;
}

export function tavlaViewFor(state: TavlaState, seat: number, clock?: HostClockTimes): TavlaView {
  return {
    gameType: 'tavla',
    seq: state.seq,
    phase: state.phase,
    round: state.round,
    starter: state.starter,
    turn: state.turn,
    turnSeq: state.turnSeq,
    matchOver: state.matchOver,
    mySeat: seat,
    target: state.target,
    ...boardFields(state.pos),
    rolled: state.rolled,
    dice: state.dice,
    remaining: state.remaining,
    openingTurn: state.openingTurn,
    opening: state.opening,
    moves: state.turnMoves,
    lastTurn: state.lastTurn,
    result: state.result,
    players: state.players.map((player, index) => ({
      ...pickPublicPlayerFields(player),
      pips: pipsOf(state.pos[index]),
    })),
    ...clock,
  };
}

const boardFields = (pos: [SeatCheckerCounts, SeatCheckerCounts]): TavlaBoardFields => ({
  points: absPoints(pos),
  bar: [pos[0][BAR], pos[1][BAR]],
  off: [pos[0][OFF], pos[1][OFF]],
});

export const absPoints = ([first, second]: [SeatCheckerCounts, SeatCheckerCounts]) =>
  Array.from({ length: POINTS }, (_, i) => first[i + 1] - second[POINTS - i]);

export function positionsFromView({ points, bar, off }: TavlaBoardFields): [SeatCheckerCounts, SeatCheckerCounts] {
  const sideOf = (seat: number) => {
    const side: SeatCheckerCounts = new Array<number>(BAR + 1).fill(0);
    for (let point = 1; point <= POINTS; point++) side[toPersp(seat, point)] = countAt({ points }, seat, point);
    side[BAR] = bar[seat] ?? 0;
    side[OFF] = off[seat] ?? 0;
    return side;
  };
  return [sideOf(0), sideOf(1)];
}

/** Returns how many checkers the seat has on a point. */
export function countAt({ points }: Pick<TavlaBoardFields, 'points'>, seat: number, point: number): number {
  const count = points[point - 1] ?? 0;
  return Math.max(0, seat === 1 ? -count : count);
}

/** Returns the seat that has checkers on a point and their number, or null if the point is empty. */
export function checkersAt({ points }: Pick<TavlaBoardFields, 'points'>, point: number) {
  const count = points[point - 1] ?? 0;
  return count === 0 ? null : { seat: count > 0 ? 0 : 1, count: Math.abs(count) };
}

const sideOf = (board: TavlaBoardFields, seat: number) => positionsFromView(board)[seat === 1 ? 1 : 0];

export const pipCount = (board: TavlaBoardFields, seat: number) => pipsOf(sideOf(board, seat));

/** Returns how many of the seat's checkers are in its home, its own points 1 to 6. */
export const homeCount = (board: TavlaBoardFields, seat: number) =>
  sideOf(board, seat)
    .slice(1, 7)
    .reduce((sum, count) => sum + count, 0);

export const canRoll = (view: TavlaView) => view.phase === 'playing' && view.turn === view.mySeat && !view.rolled;

const toStep = (seat: number, { from, to, die }: RelativeTavlaStep): TavlaStep => ({
  from: from === BAR ? 'bar' : toAbs(seat, from),
  to: to === OFF ? 'off' : toAbs(seat, to),
  die,
});

/** Returns the steps that the player may make now. */
export function legalFromView(view: TavlaView): TavlaStep[] {
  return legalSteps(view).map((step) => toStep(view.mySeat, step));
}

function legalSteps(view: TavlaView): RelativeTavlaStep[] {
  const { mySeat, remaining } = view;
  const canMove = view.phase === 'playing' && view.turn === mySeat && view.rolled && remaining.length > 0;
  if (!canMove || (mySeat !== 0 && mySeat !== 1)) return [];
  const pos = positionsFromView(view);
  return legalPSteps(pos[mySeat], pos[1 - mySeat], remaining);
}

/**
 * Returns the view with one of the player's steps made, without passing the turn or ending the round. Returns the same
 * object if the step isn't allowed now.
 */
export function previewStep(view: TavlaView, requested: TavlaStep): TavlaView {
  const { mySeat } = view;
  const step = legalSteps(view).find((legal) => {
    const { from, to, die } = toStep(mySeat, legal);
    return from === requested.from && to === requested.to && die === requested.die;
  });
  if (!step) return view;
  const before = positionsFromView(view);
  const { me, op, hit } = applyPStep(before[mySeat], before[1 - mySeat], step.from, step.to);
  const pos: [SeatCheckerCounts, SeatCheckerCounts] = mySeat === 0 ? [me, op] : [op, me];
  return {
    ...view,
    ...boardFields(pos),
    remaining: withoutDie(view.remaining, step.die),
    moves: [...view.moves, { seat: mySeat, ...toStep(mySeat, step), hit }],
    players: view.players.map((player, seat) => ({ ...player, pips: pipsOf(pos[seat]) })),
  };
}
