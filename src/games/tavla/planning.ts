import type { CheckerSource, CheckerTarget, TavlaMove } from './rules/match';
import {
  legalFromView,
  previewStep,
  type TavlaBoardFields as TavlaBoard,
  type TavlaStep,
  type TavlaView,
} from './rules/view';

// The rules know only single steps: one checker moves by one die. Players think in whole moves, from a place to a
// target.

export type { TavlaBoard };
export type CheckerPlace = CheckerSource | CheckerTarget;

/** A place to which the player can move a checker now, with one or more dice. */
export interface MoveTarget {
  to: CheckerTarget;
  /** The single steps that lead there. */
  path: TavlaStep[];
  /** Sum of the dice used. */
  sum: number;
}

/** The animation of one moving checker. */
export interface Flight {
  id: number;
  seat: number;
  from: CheckerPlace;
  to: CheckerPlace;
  /** The board without the moving checker. */
  base: TavlaBoard;
  dur: number;
  /** Whether this is a hit checker moving to the bar. */
  hit: boolean;
}

const BAR_CODE = 25;
const OFF_CODE = 0;
const MAX_PATH_LENGTH = 4;

export const CHECKER_FLIGHT_MS = { mine: 240, theirs: 440, hit: 340 };

/** Converts a place to a plain number, for code on the UI thread. */
export const codeOf = (place: CheckerPlace) => (place === 'bar' ? BAR_CODE : place === 'off' ? OFF_CODE : place);
export const locOf = (code: number): CheckerPlace => (code === BAR_CODE ? 'bar' : code === OFF_CODE ? 'off' : code);

export const boardOf = ({ points, bar, off }: TavlaBoard): TavlaBoard => ({
  points: [...points],
  bar: [...bar],
  off: [...off],
});

function changeCount(board: TavlaBoard, seat: number, place: CheckerPlace, change: 1 | -1): TavlaBoard {
  const changed = boardOf(board);
  const side = seat === 1 ? 1 : 0;
  if (place === 'bar' || place === 'off') changed[place][side] = Math.max(0, changed[place][side] + change);
  else changed.points[place - 1] += side === 1 ? -change : change;
  return changed;
}

export const lift = (board: TavlaBoard, seat: number, place: CheckerPlace) => changeCount(board, seat, place, -1);
export const drop = (board: TavlaBoard, seat: number, place: CheckerPlace) => changeCount(board, seat, place, 1);

type Route = MoveTarget & { hits: number };

/** Returns the places to which a checker on `from` can move now, each by the shortest path with the fewest hits. */
export function targetsFrom(view: TavlaView, from: CheckerSource): MoveTarget[] {
  const found = new Map<CheckerTarget, Route>();

  function search(current: TavlaView, at: CheckerPlace, path: TavlaStep[], hits: number) {
    for (const step of legalFromView(current)) {
      if (step.from !== at) continue;
      const newPath = [...path, step];
      const target = { to: step.to, path: newPath, sum: newPath.reduce((sum, { die }) => sum + die, 0), hits };
      const knownRoute = found.get(step.to);
      if (!knownRoute) found.set(step.to, target);
      else if (isBetter(target, knownRoute)) Object.assign(knownRoute, target);

      if (step.to === 'off' || newPath.length === MAX_PATH_LENGTH) continue;
      const next = previewStep(current, step);
      if (next.remaining.length > 0) search(next, step.to, newPath, hits + (next.moves.at(-1)?.hit ? 1 : 0));
    }
  }

  search(view, from, [], 0);
  return [...found.values()].map(({ to, path, sum }) => ({ to, path, sum }));
}

const isBetter = (route: Route, other: Route) =>
  (route.path.length - other.path.length || route.hits - other.hits || route.sum - other.sum) < 0;

/** Returns the board after the steps, or null if one of them isn't allowed. */
export function previewPath(view: TavlaView, path: readonly TavlaStep[]): TavlaBoard | null {
  let current = view;
  for (const step of path) {
    const next = previewStep(current, step);
    if (next === current) return null;
    current = next;
  }
  return boardOf(current);
}

/**
 * Returns the board to show while a move that the player has dragged is being sent. This is `preview`, the board after
 * the move, with one exception: a hit checker must not appear on the opponent's bar before it has flown there. So the
 * opponent's bar comes from `live`, the board that the service has confirmed, without the checker that is still flying.
 */
export function optimisticTavlaBoard(
  preview: TavlaBoard,
  live: TavlaBoard,
  flight: Flight | null,
  mySeat: number,
): TavlaBoard {
  const { bar } = flight?.hit ? lift(live, flight.seat, 'bar') : live;
  return { ...preview, bar: mySeat === 1 ? [bar[0], preview.bar[1]] : [preview.bar[0], bar[1]] };
}

/** Returns the board before these moves. */
export const undoMoves = (board: TavlaBoard, moves: readonly TavlaMove[]) =>
  moves.reduceRight((after, { seat, from, to, hit }) => {
    const before = drop(lift(after, seat, to), seat, from);
    return hit && to !== 'off' ? drop(lift(before, 1 - seat, 'bar'), 1 - seat, to) : before;
  }, boardOf(board));

/** Returns the board before these moves, and the flights that animate them. `board` is the board after the moves. */
export function flightsFor(board: TavlaBoard, moves: readonly TavlaMove[], mySeat: number, firstId: number) {
  const before = undoMoves(board, moves);
  const flights: Flight[] = [];
  let current = before;
  const addFlight = (flight: Omit<Flight, 'id'>) => flights.push({ id: firstId + flights.length, ...flight });

  for (const { seat, from, to, hit } of moves) {
    const base = lift(current, seat, from);
    addFlight({
      seat,
      from,
      to,
      base,
      dur: seat === mySeat ? CHECKER_FLIGHT_MS.mine : CHECKER_FLIGHT_MS.theirs,
      hit: false,
    });
    current = drop(base, seat, to);
    if (!hit || to === 'off') continue;
    const other = 1 - seat;
    const cleared = lift(current, other, to);
    addFlight({ seat: other, from: to, to: 'bar', base: cleared, dur: CHECKER_FLIGHT_MS.hit, hit: true });
    current = drop(cleared, other, 'bar');
  }
  return { flights, before };
}

/** Formats dice as "6 ve 5" or "4 kez 3". */
export function diceText(dice: readonly number[]): string {
  if (dice.length > 1 && dice.every((die) => die === dice[0])) return `${dice.length} kez ${dice[0]}`;
  return dice.join(' ve ');
}

/** Returns the dice to draw, and which of them have been played. */
export function diceFaces(dice: readonly number[], remaining: readonly number[]) {
  const double = dice.length > 1 && dice[0] === dice[1];
  const values = double ? [dice[0], dice[0], dice[0], dice[0]] : dice.slice(0, 2);
  const left = [...remaining];
  const used = values.map((value) => {
    const at = left.indexOf(value);
    if (at >= 0) left.splice(at, 1);
    return at < 0;
  });
  // The dice of a double are used up in the order in which they are drawn.
  return { values, used: double ? used.sort((a, b) => Number(b) - Number(a)) : used };
}
