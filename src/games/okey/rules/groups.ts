import { splitWilds } from '../../tilekit/rules/pairs';
import { type ColorAndValue, DISPLAY_COLOR_ORDER, resolveFalseOkeyTile, type Tile } from '../../tilekit/rules/tiles';

type Okey = ColorAndValue | null;

/**
 * Returns the values that a run of these faces and wild tiles covers, from low to high, or null if they don't form a
 * run. The 1 goes below the 2, or above the 13, where it counts as 14. Wild tiles that fill no gap extend the run
 * upwards, at most to the 13, and then downwards.
 */
export function okeyRunValues(faces: readonly ColorAndValue[], wilds: number): number[] | null {
  const count = faces.length + wilds;
  if (faces.length === 0 || count < 3 || count > 13) return null;
  const values = faces.map((face) => face.value);
  const fits = faces.every(({ color, value }) => color === faces[0].color && value >= 1 && value <= 13);
  if (!fits || new Set(values).size < values.length) return null;
  const run = extendRun(values, wilds, 1, 13);
  if (run || !values.includes(1)) return run;
  const withHighOne = values.map((value) => (value === 1 ? 14 : value));
  return extendRun(withHighOne, wilds, 2, 14);
}

function extendRun(values: readonly number[], wilds: number, minValue: number, maxValue: number): number[] | null {
  const low = Math.min(...values);
  const high = Math.max(...values);
  const spareWilds = wilds - (high - low + 1 - values.length);
  if (spareWilds < 0) return null;
  const wildsAbove = Math.min(spareWilds, maxValue - high);
  const from = low - (spareWilds - wildsAbove);
  return from < minValue ? null : Array.from({ length: values.length + wilds }, (_, i) => from + i);
}

/**
 * Orders a group or pair for display. Sets are sorted by colour, with wild tiles last. Runs are sorted by value, with
 * each wild tile in the place of the tile that it stands for.
 */
export function orderOkeyGroup(tiles: readonly Tile[], okey: Okey): Tile[] {
  const { naturals, wilds } = splitWilds(tiles, okey);
  if (naturals.length === 0) return [...tiles];
  const face = (tile: Tile) => resolveFalseOkeyTile(tile, okey);
  const faces = naturals.map(face);

  const hasOneValue = faces.every(({ value }) => value === faces[0].value);
  const isSet =
    (tiles.length === 3 || tiles.length === 4) && new Set(faces.map(({ color }) => color)).size === faces.length;
  if (hasOneValue && (isSet || wilds.length === 0)) {
    const colorIndex = (tile: Tile) => DISPLAY_COLOR_ORDER.indexOf(face(tile).color);
    return [...naturals.sort((a, b) => colorIndex(a) - colorIndex(b)), ...wilds];
  }

  const values = okeyRunValues(faces, wilds.length);
  if (!values) return [...tiles];
  // Compare modulo 13, because the 1 above the 13 counts as 14.
  return values.map((value) => naturals.find((tile) => face(tile).value % 13 === value % 13) ?? wilds.shift()!);
}
