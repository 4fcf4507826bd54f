import { CIZ_CANVAS, CIZ_COLORS, type CizStroke } from '../../src/games/ciz/rules/match';
import { DRAWABLE, linesOf } from './drawings';

/** So many cells lie along the side of a drawing's frame, as coarse as one remembers it. */
const CELLS = 6;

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
