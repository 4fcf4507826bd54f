import { moveSlot } from '../../tilekit/rules/moveSlot';
import { extractIdenticalPairs, splitWilds } from '../../tilekit/rules/pairs';
import { placeBlocksOnRack } from '../../tilekit/rules/placeBlocksOnRack';
import { RACK_COLS, RACK_ROWS } from '../../tilekit/rules/rackSize';
import {
  type ArrangeMode,
  type ColorAndValue,
  DISPLAY_COLOR_ORDER,
  resolveFalseOkeyTile,
  type Tile,
} from '../../tilekit/rules/tiles';
import { bestMeldPack } from './meldSearch';
import { laidOpenPoints, validateSet } from './melds';
import { filledTiles, putTiles, type RackSlots, rackCount } from './tiles';

export interface ArrangedRack {
  rack: RackSlots;
  /** Number of sets. When arranged by pairs, the number of pairs. */
  groups: number;
  /** Number of tiles that didn't fit on the rack. When arranged by pairs, the number of tiles without a partner. */
  leftover: number;
  /** Total points of the sets that adjacent tiles now form. */
  points: number;
}

type Okey = ColorAndValue | null;

const colorIndex = (face: ColorAndValue) => DISPLAY_COLOR_ORDER.indexOf(face.color);

/** Arranges a rack into separate sets or pairs. */
export function arrangeRack(rack: RackSlots, okey: Okey, mode: ArrangeMode): ArrangedRack {
  const arrange = { series: arrangeBySeries, pairs: arrangeByPairs }[mode];
  return arrange(filledTiles(rack), okey);
}

function arrangeBySeries(tiles: Tile[], okey: Okey): ArrangedRack {
  const pack = bestMeldPack(tiles, okey, 0);
  // Sort by the first tile that isn't wild. In a run, that is the lowest one.
  const sets = pack.melds.map((meld) => {
    const faces = splitWilds(meld, okey).naturals.map((tile) => resolveFalseOkeyTile(tile, okey));
    return { meld, first: faces[0], isRun: faces.every((face) => face.color === faces[0].color) };
  });
  const runs = sets.filter((set) => set.isRun);
  runs.sort((a, b) => colorIndex(a.first) - colorIndex(b.first) || a.first.value - b.first.value);
  const groups = sets.filter((set) => !set.isRun);
  groups.sort((a, b) => a.first.value - b.first.value);

  const { naturals, wilds } = splitWilds(pack.remaining, okey);
  const { couples, singles } = clusterRemainder(naturals, okey);
  const blocks = [...runs.map((set) => set.meld), ...groups.map((set) => set.meld), ...couples];
  const rack = placeSeparatedGroups(blocks, [...singles, ...wilds]);
  return {
    rack,
    groups: blocks.filter((block) => validateSet(block, okey)).length,
    leftover: tiles.length - rackCount(rack),
    points: laidOpenPoints(rack, okey),
  };
}

function arrangeByPairs(tiles: Tile[], okey: Okey): ArrangedRack {
  const { pairs, leftover } = extractIdenticalPairs(tiles, okey);
  // Sort by the printed values. Players look for a false okey by what is printed on it, not by the tile that it counts
  // as.
  const isFalseOkey = (tile: Tile) => tile.isFalseOkey || tile.value === 0;
  leftover.sort(
    (a, b) => Number(isFalseOkey(a)) - Number(isFalseOkey(b)) || a.value - b.value || colorIndex(a) - colorIndex(b),
  );
  const rack = placeSeparatedGroups(pairs, leftover);
  return { rack, groups: pairs.length, leftover: leftover.length, points: laidOpenPoints(rack, okey) };
}

/**
 * Splits tiles into couples and singles. The two tiles of a couple have the same colour, and the same value or adjacent
 * ones. Expects no wild tiles.
 */
export function clusterRemainder(tiles: readonly Tile[], okey: Okey): { couples: Tile[][]; singles: Tile[] } {
  const couples: Tile[][] = [];
  const singles: Tile[] = [];
  const value = (tile: Tile) => resolveFalseOkeyTile(tile, okey).value;
  for (const color of DISPLAY_COLOR_ORDER) {
    let free = tiles
      .filter((tile) => resolveFalseOkeyTile(tile, okey).color === color)
      .sort((a, b) => value(a) - value(b));
    for (const difference of [0, 1]) {
      for (const tile of [...free]) {
        if (!free.includes(tile)) continue;
        const partner = free.find((other) => other !== tile && value(other) === value(tile) + difference);
        if (!partner) continue;
        couples.push([tile, partner]);
        free = free.filter((other) => other !== tile && other !== partner);
      }
    }
    singles.push(...free);
  }
  return { couples, singles };
}

/** Fills a rack with the blocks, and then with the leftover tiles, which stay together if there is space. */
export function placeSeparatedGroups(blocks: readonly Tile[][], leftover: readonly Tile[]): RackSlots {
  const { slots, overflow, place, room } = placeBlocksOnRack(blocks, RACK_COLS, RACK_ROWS);
  let rest = [...leftover, ...overflow];
  if (rest.length === 0 || place(rest)) return slots;
  while (rest.length > 0) {
    const chunk = rest.slice(0, room());
    rest = rest.slice(chunk.length);
    if (!place(chunk)) return putTiles(slots, chunk);
  }
  return slots;
}

/** Moves a tile as a drag does, shifting the tiles in its way. */
export const moveRackTile = (rack: RackSlots, from: number, to: number): RackSlots =>
  moveSlot(rack, from, to, RACK_COLS, RACK_ROWS);
