import { extractIdenticalPairs, laidOpenPoints, splitWilds, validateSet } from './melds';
import { bestMeldPack } from './pack';
import {
  DISPLAY_COLORS,
  emptyRack,
  filledTiles,
  playedFace,
  putTile,
  RACK_COLS,
  RACK_SLOTS,
  type RackSlots,
  ROW_SIZES,
  rackCount,
  type Tile,
  type TileFace,
} from './tiles';

export type ArrangeMode = 'series' | 'pairs';

export interface Arrangement {
  rack: RackSlots;
  /** Sets, or pairs when arranged by pairs. */
  groups: number;
  /** Tiles that found no slot, or tiles in no pair. */
  leftover: number;
  /** What the sets that now stand side by side are worth. */
  points: number;
}

type Okey = TileFace | null;

const colorPlace = (face: TileFace) => DISPLAY_COLORS.indexOf(face.color);

/** Arranges a rack so that each set or pair stands by itself. */
export function arrangeRack(rack: RackSlots, okey: Okey, mode: ArrangeMode): Arrangement {
  return mode === 'pairs' ? arrangeByPairs(filledTiles(rack), okey) : arrangeBySeries(filledTiles(rack), okey);
}

function arrangeBySeries(tiles: Tile[], okey: Okey): Arrangement {
  const pack = bestMeldPack(tiles, okey, 0);
  // Sorted by the first tile that is not wild: in a run that is its lowest.
  const sets = pack.melds.map((meld) => {
    const faces = splitWilds(meld, okey).naturals.map((tile) => playedFace(tile, okey));
    return { meld, first: faces[0], isRun: faces.every((face) => face.color === faces[0].color) };
  });
  const runs = sets.filter((set) => set.isRun);
  runs.sort((a, b) => colorPlace(a.first) - colorPlace(b.first) || a.first.value - b.first.value);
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

function arrangeByPairs(tiles: Tile[], okey: Okey): Arrangement {
  const { pairs, leftover } = extractIdenticalPairs(tiles, okey);
  // Nobody looks for the partner of a false okey by the face that it plays, so printed values count here.
  const isFalseOkey = (tile: Tile) => tile.isFalseOkey || tile.value === 0;
  leftover.sort(
    (a, b) => Number(isFalseOkey(a)) - Number(isFalseOkey(b)) || a.value - b.value || colorPlace(a) - colorPlace(b),
  );
  const rack = placeSeparatedGroups(pairs, leftover);
  return { rack, groups: pairs.length, leftover: leftover.length, points: laidOpenPoints(rack, okey) };
}

/** Couples of twins or neighbours in one colour, and the tiles that stay single. Wild tiles don't belong here. */
export function clusterRemainder(tiles: readonly Tile[], okey: Okey): { couples: Tile[][]; singles: Tile[] } {
  const couples: Tile[][] = [];
  const singles: Tile[] = [];
  const value = (tile: Tile) => playedFace(tile, okey).value;
  for (const color of DISPLAY_COLORS) {
    let free = tiles.filter((tile) => playedFace(tile, okey).color === color).sort((a, b) => value(a) - value(b));
    for (const apart of [0, 1]) {
      for (const tile of [...free]) {
        if (!free.includes(tile)) continue;
        const partner = free.find((other) => other !== tile && value(other) === value(tile) + apart);
        if (!partner) continue;
        couples.push([tile, partner]);
        free = free.filter((other) => other !== tile && other !== partner);
      }
    }
    singles.push(...free);
  }
  return { couples, singles };
}

/** Fills a rack: each block whole in one row, with a gap between neighbours wherever there is room for it. */
export function placeSeparatedGroups(blocks: readonly Tile[][], leftover: readonly Tile[]): RackSlots {
  let rack = emptyRack();
  const filled = ROW_SIZES.map(() => 0);
  const gapOf = (row: number) => (filled[row] > 0 ? 1 : 0);

  const placeInRow = (tiles: readonly Tile[], withGap: boolean) => {
    const fits = (start: number) => start + tiles.length <= RACK_COLS;
    const row = filled.findIndex((fill, i) => fits(fill + (withGap ? gapOf(i) : 0)));
    if (row < 0) return false;
    const start = filled[row] + (withGap ? gapOf(row) : 0);
    tiles.forEach((tile, i) => {
      rack[row * RACK_COLS + start + i] = tile;
    });
    filled[row] = start + tiles.length;
    return true;
  };
  const place = (tiles: readonly Tile[]) => placeInRow(tiles, true) || placeInRow(tiles, false);

  let rest = [...leftover];
  for (const block of blocks) {
    if (block.length === 0) continue;
    const whole = block.slice(0, RACK_COLS);
    if (!place(whole)) rest.push(...whole);
    rest.push(...block.slice(RACK_COLS));
  }

  if (rest.length === 0 || place(rest)) return rack;
  while (rest.length > 0) {
    const room = filled.map((fill, row) => RACK_COLS - fill - gapOf(row)).find((free) => free > 0);
    const chunk = rest.slice(0, room);
    rest = rest.slice(chunk.length);
    if (!place(chunk)) for (const tile of chunk) rack = putTile(rack, tile);
  }
  return rack;
}

/** Moves a tile as a drag does: the tiles that are in its way make room. */
export function moveRackTile(rack: RackSlots, from: number, to: number): RackSlots {
  const isSlot = (slot: number) => slot >= 0 && slot < RACK_SLOTS;
  if (from === to || !isSlot(from) || !isSlot(to)) return rack;
  const slots = emptyRack().map((_, slot) => rack[slot] ?? null);
  const tile = slots[from];
  if (!tile) return slots;

  const row = Math.floor(to / RACK_COLS);
  if (Math.floor(from / RACK_COLS) === row) {
    slots.splice(from, 1);
    slots.splice(to, 0, tile);
    return slots;
  }

  slots[from] = null;
  const displaced = slots[to];
  if (displaced) {
    const gap = nearestGap(slots, row, to);
    if (gap === null) {
      slots[slots.indexOf(null)] = displaced;
    } else {
      slots.splice(gap, 1);
      slots.splice(to, 0, null);
    }
  }
  slots[to] = tile;
  return slots;
}

/** The empty slot of a row that is nearest to `to`, the lower one of two. */
function nearestGap(slots: RackSlots, row: number, to: number): number | null {
  let nearest: number | null = null;
  for (let slot = row * RACK_COLS; slot < (row + 1) * RACK_COLS; slot++) {
    if (slots[slot]) continue;
    if (nearest === null || Math.abs(slot - to) < Math.abs(nearest - to)) nearest = slot;
  }
  return nearest;
}
