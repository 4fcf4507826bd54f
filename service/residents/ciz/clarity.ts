import { CIZ_CANVAS, type CizStroke } from '../../../src/games/ciz/rules/match';
import { strokesFor } from './drawings';

type Place = readonly [x: number, y: number];
type Line = Place[];

/** The amount of detail that makes a drawing clear, such as a ball with its seams or a table with its legs. */
const ENOUGH = 7;
/** The share of a known drawing that is enough to recognize it. */
const KNOWN = 0.65;
/** The likeness from which two drawings count as alike. */
const ALIKE = 0.8;

/** Returns how clearly these strokes show the word, from 0 to 1. */
export function clarityOf(strokes: readonly CizStroke[], word: string): number {
  const [seen, known] = [linesIn(strokes), linesIn(strokesFor(word))];
  // A bone takes only a few lines, so these are enough if they look like one.
  const enough = likeness(seen, known) > ALIKE ? Math.min(ENOUGH, KNOWN * detailOf(known)) : ENOUGH;
  return Math.min(1, detailOf(seen) / enough);
}

const distance = ([x, y]: Place, [toX, toY]: Place) => Math.hypot(toX - x, toY - y);

/**
 * Joins the pieces of each line. A piece that starts where the last one ended continues it, unless that one is a closed
 * outline.
 */
function linesIn(strokes: readonly CizStroke[]): Line[] {
  const lines: Line[] = [];
  for (const { p, e } of strokes) {
    if (e) continue;
    const places = Array.from({ length: p.length / 2 }, (_, i): Place => [p[2 * i], p[2 * i + 1]]);
    const line = lines.at(-1);
    const isOpen = line && distance(line[0], line.at(-1)!) > 0;
    if (isOpen && distance(line.at(-1)!, places[0]) === 0) line.push(...places);
    else lines.push(places);
  }
  return lines;
}

/** Returns the middle of a drawing and the length of its longer side. */
function frameOf(lines: readonly Line[]) {
  const [[left, right], [top, bottom]] = [0, 1].map((axis) => {
    const along = lines.flat().map((place) => place[axis]);
    return along.reduce(([low, high], at) => [Math.min(low, at), Math.max(high, at)], [CIZ_CANVAS, 0]);
  });
  return { x: (left + right) / 2, y: (top + bottom) / 2, side: Math.max(right - left, bottom - top) + 1 };
}

/** Number of cells along each side of a drawing's frame. As coarse as people remember a drawing. */
const CELLS = 6;

/** Returns how much of the drawing is in each cell, whatever its size and position. */
function pictureOf(lines: readonly Line[]): number[] {
  const { x, y, side } = frameOf(lines);
  const cellOf = (fromMiddle: number) => Math.floor(CELLS * (0.5 + fromMiddle / side));
  const places = lines.flat();
  const picture = new Array<number>(CELLS * CELLS).fill(0);
  for (const place of places) picture[cellOf(place[0] - x) + CELLS * cellOf(place[1] - y)] += 1 / places.length;
  // The square root keeps a spot that is drawn over and over from counting much more than a single line.
  return picture.map(Math.sqrt);
}

/** Returns how much two drawings are alike, from 0 to 1. */
function likeness(one: readonly Line[], other: readonly Line[]): number {
  const picture = pictureOf(other);
  return pictureOf(one).reduce((sum, much, cell) => sum + much * picture[cell], 0);
}

/**
 * Returns how much detail the lines show: many more than few, outlines more than open lines, dots hardly anything, and
 * zigzags next to nothing.
 */
function detailOf(lines: readonly Line[]): number {
  const { side } = frameOf(lines);
  const lengths = lines.map((line) => line.slice(1).reduce((way, place, i) => way + distance(line[i], place), 0));
  return lines.reduce((sum, line, at) => {
    const length = lengths[at];
    const reach = line.reduce((most, place) => Math.max(most, distance(line[0], place)), 0);
    const isClosed = distance(line[0], line.at(-1)!) < 0.3 * reach;
    // The fifth ring in a row adds little to the first one.
    const same = lengths.slice(0, at).filter((other) => Math.abs(other - length) < 0.2 * length).length;
    const shown = Math.min(1, (4 * length) / side) * (isClosed ? 3 / (1 + same) : 1);
    return sum + shown / Math.max(1, turnsBack(line, side / 12)) ** 2;
  }, 0);
}

/**
 * Returns how often a line turns back, as a zigzag does and a box doesn't. Shorter steps are only the trembling of a
 * hand.
 */
function turnsBack(line: Line, step: number): number {
  const way = [line[0]];
  for (const place of line) if (distance(place, way.at(-1)!) >= step) way.push(place);
  return way.slice(2).filter((place, i) => distance(way[i], place) < distance(way[i], way[i + 1])).length;
}
