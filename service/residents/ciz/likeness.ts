import { CIZ_CANVAS, CIZ_COLORS, type CizStroke } from '../../../src/games/ciz/rules/match';
import { DRAWABLE, linesOf } from './drawings';

/** So many cells lie along the side of a drawing's frame, as coarse as one remembers it. */
const CELLS = 6;

/** So many words look enough like the same lines to be taken for each other. */
const ALIKE = 10;

const spanOf = (places: readonly number[]) =>
  places.reduce(([low, high], at) => [Math.min(low, at), Math.max(high, at)], [CIZ_CANVAS, 0]);

/** How much line lies in each cell, however large the drawing is and wherever it stands, and how much is of each colour. */
function pictureOf(strokes: readonly CizStroke[]): number[] {
  const points = strokes.flatMap(({ p, e }) => (e ? [] : p));
  const columns = points.filter((_, i) => i % 2 === 0);
  const rows = points.filter((_, i) => i % 2 === 1);
  const [[left, right], [top, bottom]] = [spanOf(columns), spanOf(rows)];
  const side = Math.max(right - left, bottom - top) + 1;
  const cellOf = (at: number, from: number, to: number) => Math.floor(CELLS * (0.5 + (at - (from + to) / 2) / side));

  const picture = new Array<number>(CELLS * CELLS).fill(0);
  const colours = new Array<number>(CIZ_COLORS.length).fill(0);
  columns.forEach((x, i) => {
    picture[cellOf(x, left, right) + CELLS * cellOf(rows[i], top, bottom)] += 1 / points.length;
  });
  // Black is the pen that everybody begins with: it says nothing about the thing.
  for (const { p, c, e } of strokes) if (c > 0 && !e) colours[c] += p.length / 4 / points.length;
  // A place that is drawn over and over tells hardly more than one with a single line.
  return [...picture, ...colours].map(Math.sqrt);
}

const known = DRAWABLE.map((word) => ({ word, picture: pictureOf(linesOf(word)) }));

/** The words that can be drawn, those first whose drawing looks most like these lines. */
export function looksLike(strokes: readonly CizStroke[]): string[] {
  const seen = pictureOf(strokes);
  const likeness = (picture: number[]) => picture.reduce((sum, much, i) => sum + much * seen[i], 0);
  return known
    .map(({ word, picture }) => ({ word, like: likeness(picture) }))
    .sort((a, b) => b.like - a.like)
    .map(({ word }) => word);
}

type Place = readonly [x: number, y: number];
const distance = ([x, y]: Place, [toX, toY]: Place) => Math.hypot(toX - x, toY - y);

/** Each line comes in pieces, of which the next begins where the last one ended. An outline that is closed is done. */
function linesIn(strokes: readonly CizStroke[]): Place[][] {
  const lines: Place[][] = [];
  let end = '';
  for (const { p, e } of strokes) {
    const places = Array.from({ length: p.length / 2 }, (_, i): Place => [p[2 * i], p[2 * i + 1]]);
    const line = lines.at(-1);
    if (!e && end === places[0].join() && end !== line![0].join()) line!.push(...places);
    else if (!e) lines.push(places);
    end = e ? '' : places.at(-1)!.join();
  }
  return lines;
}

/** How often a line turns back sharply. What is smaller than such a step is the trembling of a hand. */
function turnsBack(line: readonly Place[], step: number): number {
  const way = [line[0]];
  for (const place of line) if (distance(place, way.at(-1)!) >= step) way.push(place);
  return way.filter(([x, y], i) => {
    const [before, after] = [way[i - 1], way[i + 1]];
    if (!before || !after) return false;
    const ahead = (x - before[0]) * (after[0] - x) + (y - before[1]) * (after[1] - y);
    return ahead < -distance(before, [x, y]) * distance([x, y], after) * SHARP;
  }).length;
}

/** The cosine of a turn by 120 degrees: a corner of a box is wider, one of a zigzag is not. */
const SHARP = 0.5;
/** What goes around something shows more than a mere line. */
const OUTLINE = 3;
/** So much shows what is meant: a ball with its seams, a table with its legs. */
const ENOUGH = 7;
/** Of a drawing that everybody knows, two thirds will do. */
const KNOWN = 0.65;

/** How much these lines show: many lines show more than few, dots hardly anything, and zigzags nothing. */
function detailOf(strokes: readonly CizStroke[]): number {
  const lines = linesIn(strokes);
  const [width, height] = [0, 1].map((axis) => {
    const [low, high] = spanOf(lines.flat().map((place) => place[axis]));
    return high - low;
  });
  const side = Math.max(width, height, 1);
  const lengths = lines.map((line) =>
    line.reduce((sum, place, i) => sum + (i > 0 ? distance(line[i - 1], place) : 0), 0),
  );
  const details = lines.map((line, at) => {
    const length = lengths[at];
    const reach = line.reduce((most, place) => Math.max(most, distance(line[0], place)), 0);
    const isClosed = distance(line[0], line.at(-1)!) < 0.3 * reach;
    const size = Math.min(1, (4 * length) / side);
    // The fifth ring in a row tells little that the first one hasn't told.
    const same = lengths.slice(0, at).filter((other) => Math.abs(other - length) < 0.2 * length).length;
    return (size * (isClosed ? OUTLINE / (1 + same) : 1)) / Math.max(1, turnsBack(line, side / 12)) ** 2;
  });
  return details.reduce((sum, detail) => sum + detail, 0);
}

/** How well somebody could tell from these lines that this word is meant, from 0 to 1. */
export function clarityOf(strokes: readonly CizStroke[], word: string): number {
  // Few lines will do for a bone, if they look like one.
  const isAlike = looksLike(strokes).slice(0, ALIKE).includes(word);
  const enough = isAlike ? Math.min(ENOUGH, KNOWN * detailOf(linesOf(word))) : ENOUGH;
  return Math.min(1, detailOf(strokes) / enough);
}
