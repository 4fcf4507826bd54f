import { CIZ_CANVAS, type CizStroke } from '../../../src/games/ciz/rules/match';
import { strokesFor } from './drawings';

type Point = readonly [x: number, y: number];
type Line = Point[];

/** The amount of detail that makes a drawing clear, such as a ball with its seams or a table with its legs. */
const CLEAR_DETAIL = 7;
/** Fraction of the detail in the residents' own drawing that makes a similar drawing clear. */
const KNOWN_FRACTION = 0.65;
/** Above this likeness, two drawings count as alike. */
const MIN_LIKENESS = 0.8;

/** Returns how clearly these strokes show the word, from 0 to 1. */
export function drawingClarityOf(strokes: readonly CizStroke[], word: string): number {
  const [drawn, expected] = [linesIn(strokes), linesIn(strokesFor(word))];
  // Some things, such as a bone, take only a few lines. So strokes that look like the residents' own drawing never need
  // more detail than that drawing has.
  const neededDetail =
    likenessOf(drawn, expected) > MIN_LIKENESS
      ? Math.min(CLEAR_DETAIL, KNOWN_FRACTION * detailOf(expected))
      : CLEAR_DETAIL;
  return Math.min(1, detailOf(drawn) / neededDetail);
}

const distance = ([x, y]: Point, [toX, toY]: Point) => Math.hypot(toX - x, toY - y);

/**
 * Joins the pieces of each line. A piece that starts where the previous line ended continues that line, unless the line
 * also began there.
 */
function linesIn(strokes: readonly CizStroke[]): Line[] {
  const lines: Line[] = [];
  for (const { p, e } of strokes) {
    if (e) continue;
    const points = Array.from({ length: p.length / 2 }, (_, i): Point => [p[2 * i], p[2 * i + 1]]);
    const line = lines.at(-1);
    const isOpen = line && distance(line[0], line.at(-1)!) > 0;
    if (isOpen && distance(line.at(-1)!, points[0]) === 0) line.push(...points);
    else lines.push(points);
  }
  return lines;
}

/** Returns the middle of a drawing and the length of its longer side. */
function frameOf(lines: readonly Line[]) {
  const [[left, right], [top, bottom]] = [0, 1].map((axis) => {
    const coordinates = lines.flat().map((point) => point[axis]);
    return coordinates.reduce(([low, high], at) => [Math.min(low, at), Math.max(high, at)], [CIZ_CANVAS, 0]);
  });
  return { x: (left + right) / 2, y: (top + bottom) / 2, side: Math.max(right - left, bottom - top) + 1 };
}

/**
 * Number of cells along each side of a drawing's frame. There are only a few, so that small differences between two
 * drawings hardly matter.
 */
const GRID_SIZE = 6;

/** Returns how much of the drawing is in each cell, whatever its size and position. */
function pictureOf(lines: readonly Line[]): number[] {
  const { x, y, side } = frameOf(lines);
  const cellOf = (fromMiddle: number) => Math.floor(GRID_SIZE * (0.5 + fromMiddle / side));
  const points = lines.flat();
  const picture = new Array<number>(GRID_SIZE * GRID_SIZE).fill(0);
  for (const point of points) picture[cellOf(point[0] - x) + GRID_SIZE * cellOf(point[1] - y)] += 1 / points.length;
  // Without the square root, a spot that was drawn over many times would count far more than a single line.
  return picture.map(Math.sqrt);
}

/** Returns how much two drawings are alike, from 0 to 1. */
function likenessOf(one: readonly Line[], other: readonly Line[]): number {
  const picture = pictureOf(other);
  return pictureOf(one).reduce((sum, amount, cell) => sum + amount * picture[cell], 0);
}

/**
 * Returns how much detail the lines show. An outline can count as much as three open lines. A zigzag counts less the
 * more often it turns back, and a dot counts nothing.
 */
function detailOf(lines: readonly Line[]): number {
  const { side } = frameOf(lines);
  const lengths = lines.map((line) => line.slice(1).reduce((length, point, i) => length + distance(line[i], point), 0));
  return lines.reduce((sum, line, at) => {
    const length = lengths[at];
    const reach = line.reduce((max, point) => Math.max(max, distance(line[0], point)), 0);
    const isClosed = distance(line[0], line.at(-1)!) < 0.3 * reach;
    // An outline counts less if earlier lines have a similar length: the fifth of five equal rings counts a fifth of
    // the first.
    const similar = lengths.slice(0, at).filter((other) => Math.abs(other - length) < 0.2 * length).length;
    const detail = Math.min(1, (4 * length) / side) * (isClosed ? 3 / (1 + similar) : 1);
    return sum + detail / Math.max(1, countTurns(line, side / 12)) ** 2;
  }, 0);
}

/**
 * Returns how often a line turns back, as a zigzag does and a box doesn't. Considers only points that are at least
 * `minStep` apart, because the trembling of a hand doesn't count.
 */
function countTurns(line: Line, minStep: number): number {
  const path = [line[0]];
  for (const point of line) if (distance(point, path.at(-1)!) >= minStep) path.push(point);
  return path.slice(2).filter((point, i) => distance(path[i], point) < distance(path[i], path[i + 1])).length;
}
