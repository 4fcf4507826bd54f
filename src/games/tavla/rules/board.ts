// These numbers are also in the texts of rulesText.ts and steps.ts, of the guide (src/guides/tavla) and of the waiting
// room's picture (src/table/lobby/TavlaDecor.tsx).
export const CHECKERS = 15;
export const POINTS = 24;
/** Index of the bar, where a side's hit checkers wait until they re-enter. */
export const BAR = 25;
/** Index of the tray, where a side's borne-off checkers lie. */
export const OFF = 0;

/**
 * How many checkers a seat has on each point, on the bar and in the tray. Points are numbered from that seat's
 * perspective: its checkers move from point 24 down to its home, points 1 to 6. Point p of one seat is point 25 − p of
 * the other.
 */
export type SeatCheckerCounts = number[];

/** A move of one checker by one die, with the points numbered from the mover's perspective. */
export interface RelativeTavlaStep {
  from: number;
  to: number;
  die: number;
}

/** A position in which a turn can end, once no more dice can be played. */
export interface TurnEndBoardPosition {
  me: SeatCheckerCounts;
  op: SeatCheckerCounts;
  /** The first step towards this position; null if no die can be played. */
  first: RelativeTavlaStep | null;
  /** Number of dice played. Once all checkers are off, the remaining dice count as played. */
  depth: number;
  key: string;
}

/** Converts a seat's own point to the shared numbering, which is that of seat 0. */
export const toAbs = (seat: number, point: number) => (seat === 1 ? 25 - point : point);
/** Converts a point in seat 0's numbering to the seat's own. The formula is the same in both directions. */
export const toPersp = toAbs;

export function startPos(): SeatCheckerCounts {
  const side = new Array<number>(26).fill(0);
  side[24] = 2;
  side[13] = 5;
  side[8] = 3;
  side[6] = 5;
  return side;
}

/** Returns the highest place where the side has a checker; 0 if all are off. */
export function farthestCheckerPlaceOf(side: SeatCheckerCounts): number {
  let place = BAR;
  while (place > 0 && side[place] === 0) place--;
  return place;
}

export const allHome = (side: SeatCheckerCounts) => farthestCheckerPlaceOf(side) <= 6;

export const pipsOf = (side: SeatCheckerCounts) => side.reduce((sum, count, place) => sum + count * place, 0);

/**
 * Returns where a checker on `from` lands with this die, or null if it may not move. A search over many checkers passes
 * `farthestPlace`, so that it's computed only once.
 */
export function stepTarget(
  me: SeatCheckerCounts,
  op: SeatCheckerCounts,
  from: number,
  die: number,
  farthestPlace = farthestCheckerPlaceOf(me),
): number | null {
  if (!(from >= 1 && from <= BAR && die >= 1 && die <= 6)) return null;
  if (!me[from] || (farthestPlace === BAR && from !== BAR)) return null;
  const to = from - die;
  if (to >= 1) return op[25 - to] >= 2 ? null : to;
  // A die that is larger than needed bears off only the farthest checker.
  return farthestPlace <= 6 && (to === 0 || from === farthestPlace) ? OFF : null;
}

/** Moves a checker by changing the given arrays. Returns whether it hit another one. */
function doStep(me: SeatCheckerCounts, op: SeatCheckerCounts, from: number, to: number): boolean {
  me[from]--;
  me[to]++;
  if (to === OFF || op[25 - to] !== 1) return false;
  op[25 - to] = 0;
  op[BAR]++;
  return true;
}

function undoStep(me: SeatCheckerCounts, op: SeatCheckerCounts, from: number, to: number, hit: boolean) {
  me[from]++;
  me[to]--;
  if (!hit) return;
  op[25 - to] = 1;
  op[BAR]--;
}

export function applyPStep(me: SeatCheckerCounts, op: SeatCheckerCounts, from: number, to: number) {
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
 * Returns every step that one of the dice allows, even if the other dice could then not be played. The steps are sorted
 * by die, the largest first, and then by starting point, the lowest first.
 */
export function singleSteps(
  me: SeatCheckerCounts,
  op: SeatCheckerCounts,
  dice: readonly number[],
): RelativeTavlaStep[] {
  const steps: RelativeTavlaStep[] = [];
  const farthestPlace = farthestCheckerPlaceOf(me);
  for (let die = 6; die >= 1; die--) {
    if (!dice.includes(die)) continue;
    // While there are checkers on the bar, only those may move.
    for (let from = farthestPlace === BAR ? BAR : 1; from <= farthestPlace; from++) {
      const to = stepTarget(me, op, from, die, farthestPlace);
      if (to !== null) steps.push({ from, to, die });
    }
  }
  return steps;
}

/**
 * Returns the largest number of these dice that can be played one after another. Once all checkers are off, the
 * remaining dice count as played.
 */
export const maxPlayable = (me: SeatCheckerCounts, op: SeatCheckerCounts, dice: readonly number[]) =>
  maxDepth([...me], [...op], dice);

function maxDepth(me: SeatCheckerCounts, op: SeatCheckerCounts, dice: readonly number[]): number {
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

/**
 * Returns the steps allowed now. The player has to play as many dice as possible. A player who can use only one of two
 * dice has to use the larger one if possible.
 */
export function legalPSteps(
  me: SeatCheckerCounts,
  op: SeatCheckerCounts,
  dice: readonly number[],
): RelativeTavlaStep[] {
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
 * Filters plays by a rule of the game: a player who can use only one of two different dice has to use the larger one if
 * possible.
 */
function largerDieOnly<T>(plays: T[], depth: number, dice: readonly number[], dieOf: (play: T) => number): T[] {
  if (depth !== 1 || dice.length !== 2 || dice[0] === dice[1]) return plays;
  const larger = Math.max(...plays.map(dieOf));
  return plays.filter((play) => dieOf(play) === larger);
}

/** Returns a position as text, with one letter per place: A for an empty one, B for one checker and so on. */
export const posKey = (me: SeatCheckerCounts, op: SeatCheckerCounts) =>
  String.fromCharCode(...me.map((count) => 65 + count), ...op.map((count) => 65 + count));

/** Returns every position in which the turn can end, each once, in the order in which the search finds them. */
export function finalsOf(
  me: SeatCheckerCounts,
  op: SeatCheckerCounts,
  dice: readonly number[],
): TurnEndBoardPosition[] {
  const mine = [...me];
  const theirs = [...op];
  const visited = new Map<number, Set<number>>();
  let finals = new Map<string, TurnEndBoardPosition>();
  let deepest = 0;

  // `hits` has a bit for each point on which a checker was hit. Nothing else changes the other side, so `hits` and the
  // player's own checkers identify a position.
  function visit(left: readonly number[], first: RelativeTavlaStep | null, depth: number, hits: number) {
    const isCleared = mine[OFF] === CHECKERS;
    const steps = isCleared ? [] : singleSteps(mine, theirs, left);
    if (steps.length === 0) return recordFinal(first, isCleared ? dice.length : depth);
    for (const step of steps) {
      const { from, to, die } = step;
      const hit = doStep(mine, theirs, from, to);
      const diceAfter = withoutDie(left, die);
      const hitsAfter = hit ? hits | (1 << to) : hits;
      if (isNew(diceAfter, hitsAfter)) visit(diceAfter, first ?? step, depth + 1, hitsAfter);
      undoStep(mine, theirs, from, to, hit);
    }
  }

  /** Records the position, and returns whether the search has reached it for the first time with these dice left. */
  function isNew(left: readonly number[], hits: number): boolean {
    // Combine `hits` and the dice left into one number. The dice left are identified by how many they are and by the
    // first one, because all come from the same throw. The result is an exact integer, because `hits` has no bit above
    // 24.
    const group = (hits * 5 + left.length) * 7 + (left[0] ?? 0);
    const positions = visited.get(group) ?? new Set();
    const position = numberOf(mine);
    if (positions.has(position)) return false;
    visited.set(group, positions.add(position));
    return true;
  }

  function recordFinal(first: RelativeTavlaStep | null, depth: number) {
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
function numberOf(side: SeatCheckerCounts): number {
  let number = 0;
  let count = 0;
  for (let place = BAR; place > OFF; place--) {
    count += side[place];
    // Add how many positions have the same checkers below `place - 1` but more on `place - 1`. All of them have lower
    // numbers.
    if (count > 0) number += WAYS[27 - place][count - 1];
  }
  return number;
}
