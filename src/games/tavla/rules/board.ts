// Players read these numbers in words: in rulesText.ts, in the guide (src/guides/tavla), and in the picture of the waiting
// room (src/table/lobby/TavlaDecor.tsx).
export const CHECKERS = 15;
export const POINTS = 24;
/** Where a side's hit checkers wait to come in again. */
export const BAR = 25;
/** Where a side's borne-off checkers are counted. */
export const OFF = 0;

/**
 * How many checkers a seat has on each place, as that seat sees the board: it travels from point 24 down to its home,
 * 1 to 6. What is point p for one seat is 25 − p for the other.
 */
export type Side = number[];

/** One checker moved by one die, as the mover sees the board. */
export interface PStep {
  from: number;
  to: number;
  die: number;
}

/** Where a whole roll can end. */
export interface Final {
  me: Side;
  op: Side;
  /** The step that begins the way there; null when nothing could be played. */
  first: PStep | null;
  /** How many dice were played. */
  depth: number;
  key: string;
}

/** Points for everybody are those of seat 0. */
export const toAbs = (seat: number, point: number) => (seat === 1 ? 25 - point : point);
/** The same mapping: it is its own inverse. */
export const toPersp = toAbs;

export function startPos(): Side {
  const side = new Array<number>(26).fill(0);
  side[24] = 2;
  side[13] = 5;
  side[8] = 3;
  side[6] = 5;
  return side;
}

/** The highest place where the side has a checker; 0 when all are off. */
export function farthest(side: Side): number {
  let place = BAR;
  while (place > 0 && side[place] === 0) place--;
  return place;
}

export const allHome = (side: Side) => farthest(side) <= 6;

export const pipsOf = (side: Side) => side.reduce((sum, count, place) => sum + count * place, 0);

/**
 * The place that a checker on `from` reaches with this die, or null when it may not. A search that asks for many
 * checkers gives the place of the last one itself.
 */
export function stepTarget(me: Side, op: Side, from: number, die: number, last = farthest(me)): number | null {
  if (!(from >= 1 && from <= BAR && die >= 1 && die <= 6)) return null;
  if (!me[from] || (last === BAR && from !== BAR)) return null;
  const to = from - die;
  if (to >= 1) return op[25 - to] >= 2 ? null : to;
  // A die that is larger than needed takes off the last checker only.
  return last <= 6 && (to === 0 || from === last) ? OFF : null;
}

/** Moves a checker in place and tells whether it hit one. */
function doStep(me: Side, op: Side, from: number, to: number): boolean {
  me[from]--;
  me[to]++;
  if (to === OFF || op[25 - to] !== 1) return false;
  op[25 - to] = 0;
  op[BAR]++;
  return true;
}

function undoStep(me: Side, op: Side, from: number, to: number, hit: boolean) {
  me[from]++;
  me[to]--;
  if (!hit) return;
  op[25 - to] = 1;
  op[BAR]--;
}

export function applyPStep(me: Side, op: Side, from: number, to: number) {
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

/** Every step that one of the dice allows by itself: the larger die first, and for each die the nearest points first. */
export function singleSteps(me: Side, op: Side, dice: readonly number[]): PStep[] {
  const steps: PStep[] = [];
  const last = farthest(me);
  for (let die = 6; die >= 1; die--) {
    if (!dice.includes(die)) continue;
    // Nobody else moves while a checker is on the bar.
    for (let from = last === BAR ? BAR : 1; from <= last; from++) {
      const to = stepTarget(me, op, from, die, last);
      if (to !== null) steps.push({ from, to, die });
    }
  }
  return steps;
}

/** The largest number of these dice that can be played one after another. */
export const maxPlayable = (me: Side, op: Side, dice: readonly number[]) => maxDepth([...me], [...op], dice);

function maxDepth(me: Side, op: Side, dice: readonly number[]): number {
  // Once the last checker is off, the dice that are left count as played.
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

/** The steps that are allowed now: as many dice as possible must be played, and the larger one if only one can be. */
export function legalPSteps(me: Side, op: Side, dice: readonly number[]): PStep[] {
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

/** When just one of two different dice can be played, it is the larger one if that is possible. */
function largerDieOnly<T>(plays: T[], depth: number, dice: readonly number[], dieOf: (play: T) => number): T[] {
  if (depth !== 1 || dice.length !== 2 || dice[0] === dice[1]) return plays;
  const larger = Math.max(...plays.map(dieOf));
  return plays.filter((play) => dieOf(play) === larger);
}

/** A position as text: a letter for each place, A for an empty one. */
export const posKey = (me: Side, op: Side) =>
  String.fromCharCode(...me.map((count) => 65 + count), ...op.map((count) => 65 + count));

/** Every different position in which a whole roll can end, in the order in which the search comes upon them. */
export function finalsOf(me: Side, op: Side, dice: readonly number[]): Final[] {
  const mine = [...me];
  const theirs = [...op];
  const visited = new Map<number, Set<number>>();
  let finals = new Map<string, Final>();
  let deepest = 0;

  // Of the other side only the checkers hit on the way can differ: `hits` has a bit for the point of each.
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

  /** Whether no other way led to this position with the same dice left. */
  function isNew(left: readonly number[], hits: number): boolean {
    // Hits end at point 24, and at most two different dice are told apart by the first one left and their number.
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

/** WAYS[n][k]: in how many ways k checkers can stand on n places. */
const WAYS: number[][] = [[1, ...new Array<number>(CHECKERS).fill(0)]];
for (let places = 1; places <= BAR + 1; places++) {
  const ways = [1];
  for (let count = 1; count <= CHECKERS; count++) ways[count] = ways[count - 1] + WAYS[places - 1][count];
  WAYS.push(ways);
}

/** Each of the 40 billion ways in which a side can stand has a number of its own; it is found faster than a text. */
function numberOf(side: Side): number {
  let number = 0;
  let passed = 0;
  for (let place = BAR; place > OFF; place--) {
    passed += side[place];
    // All the ways that have fewer checkers down to here come before this one.
    if (passed > 0) number += WAYS[27 - place][passed - 1];
  }
  return number;
}
