import { CIZ_CANVAS, type CizStroke } from '../../../src/games/ciz/rules/match';
import { linesOf } from './drawings';

type Place = readonly [x: number, y: number];
type Line = Place[];

/** So much shows what is meant: a ball with its seams, a table with its legs. */
const ENOUGH = 7;
/** Of a drawing that everybody knows, two thirds will do. */
const KNOWN = 0.65;
/** From here on two pictures are alike. */
const ALIKE = 0.8;

/** How well somebody could tell from these lines that this word is meant, from 0 to 1. */
export function clarityOf(strokes: readonly CizStroke[], word: string): number {
  const [seen, known] = [linesIn(strokes), linesIn(linesOf(word))];
  // Few lines will do for a bone, if they look like one.
  const enough = likeness(seen, known) > ALIKE ? Math.min(ENOUGH, KNOWN * detailOf(known)) : ENOUGH;
  return Math.min(1, detailOf(seen) / enough);
}

const distance = ([x, y]: Place, [toX, toY]: Place) => Math.hypot(toX - x, toY - y);

/** Each line comes in pieces, of which the next begins where the last one ended. An outline that is closed is done. */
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

/** The middle of a drawing, and its longer side. */
function frameOf(lines: readonly Line[]) {
  const [[left, right], [top, bottom]] = [0, 1].map((axis) => {
    const along = lines.flat().map((place) => place[axis]);
    return along.reduce(([low, high], at) => [Math.min(low, at), Math.max(high, at)], [CIZ_CANVAS, 0]);
  });
  return { x: (left + right) / 2, y: (top + bottom) / 2, side: Math.max(right - left, bottom - top) + 1 };
}

/** So many cells lie along the side of a drawing's frame, as coarse as one remembers it. */
const CELLS = 6;

/** How much line lies in each cell, however large the drawing is and wherever it stands. */
function pictureOf(lines: readonly Line[]): number[] {
  const { x, y, side } = frameOf(lines);
  const cellOf = (fromMiddle: number) => Math.floor(CELLS * (0.5 + fromMiddle / side));
  const places = lines.flat();
  const picture = new Array<number>(CELLS * CELLS).fill(0);
  for (const place of places) picture[cellOf(place[0] - x) + CELLS * cellOf(place[1] - y)] += 1 / places.length;
  // A place that is drawn over and over tells hardly more than one with a single line.
  return picture.map(Math.sqrt);
}

/** From 0 to 1. */
function likeness(one: readonly Line[], other: readonly Line[]): number {
  const picture = pictureOf(other);
  return pictureOf(one).reduce((sum, much, cell) => sum + much * picture[cell], 0);
}

/** How much lines show: many more than few, outlines more than mere lines, dots hardly anything, and zigzags nothing. */
function detailOf(lines: readonly Line[]): number {
  const { side } = frameOf(lines);
  const lengths = lines.map((line) => line.slice(1).reduce((way, place, i) => way + distance(line[i], place), 0));
  return lines.reduce((sum, line, at) => {
    const length = lengths[at];
    const reach = line.reduce((most, place) => Math.max(most, distance(line[0], place)), 0);
    const isClosed = distance(line[0], line.at(-1)!) < 0.3 * reach;
    // The fifth ring in a row tells little that the first one hasn't told.
    const same = lengths.slice(0, at).filter((other) => Math.abs(other - length) < 0.2 * length).length;
    const shown = Math.min(1, (4 * length) / side) * (isClosed ? 3 / (1 + same) : 1);
    return sum + shown / Math.max(1, turnsBack(line, side / 12)) ** 2;
  }, 0);
}

/** How often a line turns back, as a zigzag does and a box doesn't. Smaller steps are the trembling of a hand. */
function turnsBack(line: Line, step: number): number {
  const way = [line[0]];
  for (const place of line) if (distance(place, way.at(-1)!) >= step) way.push(place);
  return way.slice(2).filter((place, i) => distance(way[i], place) < distance(way[i], way[i + 1])).length;
}
