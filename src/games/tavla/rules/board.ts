// These numbers are also spelled out in rulesText.ts, in the guide (src/guides/tavla) and in the waiting room's picture
// (src/table/lobby/TavlaDecor.tsx).
export const CHECKERS = 15;
export const POINTS = 24;
/** Place of a side's hit checkers until they re-enter. */
export const BAR = 25;
/** Place of a side's borne-off checkers. */
export const OFF = 0;

/**
 * A seat's checkers on each place, from that seat's perspective: it moves from point 24 down to its home, points 1 to
 * 6. Point p of one seat is point 25 − p of the other.
 */
export type SeatCheckers = number[];

/** One checker moved by one die, from the mover's perspective. */
export interface PStep {
  from: number;
  to: number;
  die: number;
}

/** A position in which a whole roll can end. */
export interface FinalPosition {
  me: SeatCheckers;
  op: SeatCheckers;
  /** The first step towards it; null if nothing could be played. */
  first: PStep | null;
  /** Number of dice played. */
  depth: number;
  key: string;
}

/** Converts a seat's own point to the shared numbering, which is that of seat 0. */
export const toAbs = (seat: number, point: number) => (seat === 1 ? 25 - point : point);
/** The inverse of `toAbs`, which is the same mapping. */
export const toPersp = toAbs;

export function startPos(): SeatCheckers {
  const side = new Array<number>(26).fill(0);
  side[24] = 2;
  side[13] = 5;
  side[8] = 3;
  side[6] = 5;
  return side;
}

/** Returns the highest place where the side has a checker; 0 if all are off. */
export function farthest(side: SeatCheckers): number {
  let place = BAR;
  while (place > 0 && side[place] === 0) place--;
  return place;
}

export const allHome = (side: SeatCheckers) => farthest(side) <= 6;

export const pipsOf = (side: SeatCheckers) => side.reduce((sum, count, place) => sum + count * place, 0);

/**
 * Returns the place that a checker on `from` reaches with this die, or null if it may not move. `last` is the side's
 * farthest place; a search over many checkers passes it to save work.
 */
export function stepTarget(
  me: SeatCheckers,
  op: SeatCheckers,
  from: number,
  die: number,
  last = farthest(me),
): number | null {
  if (!(from >= 1 && from <= BAR && die >= 1 && die <= 6)) return null;
  if (!me[from] || (last === BAR && from !== BAR)) return null;
  const to = from - die;
  if (to >= 1) return op[25 - to] >= 2 ? null : to;
  // A die that is larger than needed bears off only the farthest checker.
  return last <= 6 && (to === 0 || from === last) ? OFF : null;
}

/** Moves a checker in place. Returns whether it hit one. */
function doStep(me: SeatCheckers, op: SeatCheckers, from: number, to: number): boolean {
  me[from]--;
  me[to]++;
  if (to === OFF || op[25 - to] !== 1) return false;
  op[25 - to] = 0;
  op[BAR]++;
  return true;
}

function undoStep(me: SeatCheckers, op: SeatCheckers, from: number, to: number, hit: boolean) {
  me[from]++;
  me[to]--;
  if (!hit) return;
  op[25 - to] = 1;
  op[BAR]--;
}

export function applyPStep(me: SeatCheckers, op: SeatCheckers, from: number, to: number) {
  const mine = [...me];
  const theirs = [...op];
  const hit = doStep(mine, theirs, from, to);
  return { me: mine, op: theirs, hit };
}

export const diceToPlay = (a: number, b: number) => (a === b ? [a, a, a, a] : [Math.max(a, b), Math.min(a, b)]);

export function withoutDie(dice: readonly number[], die: number): number[] {
  const at = dice.indexOf(die);
  return dice.filter((_, i) => i !== at);
}

/**
 * Returns every step that a single die allows, regardless of the others: larger dice first, then lower points first.
 */
export function singleSteps(me: SeatCheckers, op: SeatCheckers, dice: readonly number[]): PStep[] {
  const steps: PStep[] = [];
  const last = farthest(me);
  for (let die = 6; die >= 1; die--) {
    if (!dice.includes(die)) continue;
    // While a checker is on the bar, no other one may move.
    for (let from = last === BAR ? BAR : 1; from <= last; from++) {
      const to = stepTarget(me, op, from, die, last);
      if (to !== null) steps.push({ from, to, die });
    }
  }
  return steps;
}

/** Returns how many of these dice can be played one after another, at most. */
export const maxPlayable = (me: SeatCheckers, op: SeatCheckers, dice: readonly number[]) =>
  maxDepth([...me], [...op], dice);

function maxDepth(me: SeatCheckers, op: SeatCheckers, dice: readonly number[]): number {
  // Once all checkers are off, the remaining dice count as played.
  if (dice.length === 0 || me[OFF] === CHECKERS) return dice.length;
  let best = 0;
  for (const { from, to, die } of singleSteps(me, op, dice)) {
    const hit = doStep(me, op, from, to);
    best = Math.max(best, 1 + maxDepth(me, op, withoutDie(dice, die)));
    undoStep(me, op, from, to, hit);
    if (best === dice.length) break;
  }
  return best;
}

/** Returns the steps allowed now. As many dice as possible must be played, and the larger one if only one can be. */
export function legalPSteps(me: SeatCheckers, op: SeatCheckers, dice: readonly number[]): PStep[] {
  const steps = singleSteps(me, op, dice);
  const mine = [...me];
  const theirs = [...op];
  const depths = steps.map(({ from, to, die }) => {
    const hit = doStep(mine, theirs, from, to);
    const depth = 1 + maxDepth(mine, theirs, withoutDie(dice, die));
    undoStep(mine, theirs, from, to, hit);
    return depth;
  });
  const deepest = Math.max(0, ...depths);
  return largerDieOnly(
    steps.filter((_, i) => depths[i] === deepest),
    deepest,
    dice,
    (step) => step.die,
  );
}

/**
 * If only one of two different dice can be played, drops the plays with the smaller one unless the larger is
 * impossible.
 */
function largerDieOnly<T>(plays: T[], depth: number, dice: readonly number[], dieOf: (play: T) => number): T[] {
  if (depth !== 1 || dice.length !== 2 || dice[0] === dice[1]) return plays;
  const larger = Math.max(...plays.map(dieOf));
  return plays.filter((play) => dieOf(play) === larger);
}

/** Returns a position as text, with one letter per place: A for an empty one, B for one checker and so on. */
export const posKey = (me: SeatCheckers, op: SeatCheckers) =>
  String.fromCharCode(...me.map((count) => 65 + count), ...op.map((count) => 65 + count));

/** Returns every distinct position in which a whole roll can end, in the order in which the search finds them. */
export function finalsOf(me: SeatCheckers, op: SeatCheckers, dice: readonly number[]): FinalPosition[] {
  const mine = [...me];
  const theirs = [...op];
  const visited = new Map<number, Set<number>>();
  let finals = new Map<string, FinalPosition>();
  let deepest = 0;

  // Only hit checkers can change the other side: `hits` has a bit for the point of each.
  function visit(left: readonly number[], first: PStep | null, depth: number, hits: number) {
    const cleared = mine[OFF] === CHECKERS;
    const steps = cleared ? [] : singleSteps(mine, theirs, left);
    if (steps.length === 0) return keep(first, cleared ? dice.length : depth);
    for (const step of steps) {
      const { from, to, die } = step;
      const hit = doStep(mine, theirs, from, to);
      const after = withoutDie(left, die);
      const hitsAfter = hit ? hits | (1 << to) : hits;
      if (isNew(after, hitsAfter)) visit(after, first ?? step, depth + 1, hitsAfter);
      undoStep(mine, theirs, from, to, hit);
    }
  }

  /** Whether this position hasn't been reached yet with the same dice left. */
  function isNew(left: readonly number[], hits: number): boolean {
    // `hits` has no bit above 24. The first die left and the number of dice left identify the remaining dice.
    const group = (hits * 5 + left.length) * 7 + (left[0] ?? 0);
    const known = visited.get(group) ?? new Set();
    const position = numberOf(mine);
    if (known.has(position)) return false;
    visited.set(group, known.add(position));
    return true;
  }

  function keep(first: PStep | null, depth: number) {
    if (depth < deepest) return;
    if (depth > deepest) finals = new Map();
    deepest = depth;
    const key = posKey(mine, theirs);
    if (!finals.has(key)) finals.set(key, { me: [...mine], op: [...theirs], first, depth, key });
  }

  visit(dice, null, 0, 0);
  return largerDieOnly([...finals.values()], deepest, dice, (final) => final.first?.die ?? 0);
}

/** `WAYS[n][k]` is the number of ways to place k checkers on n places. */
const WAYS: number[][] = [[1, ...new Array<number>(CHECKERS).fill(0)]];
for (let places = 1; places <= BAR + 1; places++) {
  const ways = [1];
  for (let count = 1; count <= CHECKERS; count++) ways[count] = ways[count - 1] + WAYS[places - 1][count];
  WAYS.push(ways);
}

/** Returns a unique number for each of the 40 billion positions of a side. Numbers are faster to look up than texts. */
function numberOf(side: SeatCheckers): number {
  let number = 0;
  let passed = 0;
  for (let place = BAR; place > OFF; place--) {
    passed += side[place];
    // All positions with fewer checkers from the bar down to here come before this one.
    if (passed > 0) number += WAYS[27 - place][passed - 1];
  }
  return number;
}
