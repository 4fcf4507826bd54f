import { extractIdenticalPairs, splitWilds } from '../../tilekit/rules/pairs';
import { emptySlots, placeBlocksOnRack } from '../../tilekit/rules/placeBlocksOnRack';
import {
  type ArrangeMode,
  type ColorAndValue,
  DISPLAY_COLOR_ORDER,
  isWild,
  resolveFalseOkeyTile,
  type Tile,
} from '../../tilekit/rules/tiles';
import { bestCover, createHandGroupingSearch, type HandGrouping } from './cover';
import { OKEY_HAND, OKEY_HAND_MAX } from './finish';
import { orderOkeyGroup } from './groups';

type Okey = ColorAndValue | null;

/** Size of the player's rack. The slots are numbered row by row, starting with the upper one. */
export const OKEY_RACK = { cols: 10, rows: 2 } as const;
export const OKEY_RACK_SLOTS = OKEY_RACK.cols * OKEY_RACK.rows;

/**
 * Returns the player's rack with the tiles of the current hand. Tiles that were already on the rack keep their slots. A
 * new tile goes to the slot `preferred` if that is free, otherwise to the first free slot.
 */
export function reconcileRack(
  rack: readonly ({ id: string } | null)[],
  hand: readonly Tile[],
  preferred?: number,
): (Tile | null)[] {
  const unplaced = new Map(hand.map((tile) => [tile.id, tile]));
  const slots = emptySlots(OKEY_RACK_SLOTS).map((_, slot) => {
    const tile = unplaced.get(rack[slot]?.id ?? '');
    if (tile) unplaced.delete(tile.id);
    return tile ?? null;
  });
  for (const tile of unplaced.values()) {
    const slot = preferred !== undefined && slots[preferred] === null ? preferred : slots.indexOf(null);
    if (slot >= 0) slots[slot] = tile;
  }
  return slots;
}

/** Places groups side by side. The remaining tiles are placed together too if a row has space for all of them. */
export function placeGroups<Piece>(
  groups: readonly (readonly Piece[])[],
  loose: readonly Piece[],
  cols: number,
  rows: number,
): (Piece | null)[] {
  const { slots, overflow, place } = placeBlocksOnRack(groups, cols, rows);
  const rest = [...overflow, ...loose];
  if (rest.length === 0 || place(rest)) return slots;
  // No row has space for all the remaining tiles, so put each of them into the first free slot.
  for (const piece of rest) if (slots.includes(null)) slots[slots.indexOf(null)] = piece;
  return slots;
}

/**
 * Arranges a hand by groups or by pairs. In the mode `series`, the couples that `coupleUp` finds among the leftover
 * tiles are placed together too.
 */
export function arrangeOkeyRack(tiles: readonly Tile[], okey: Okey, mode: ArrangeMode): (Tile | null)[] {
  const blocksOf = { series: groupBlocks, pairs: pairBlocks }[mode];
  const { blocks, loose } = blocksOf(tiles, okey);
  return placeGroups(blocks, loose, OKEY_RACK.cols, OKEY_RACK.rows);
}

/** Returns a tile's value for sorting. Wild tiles get the highest one. */
const valueRank = (tile: Tile, okey: Okey) => (isWild(tile, okey) ? 99 : resolveFalseOkeyTile(tile, okey).value);

/** Returns a function that compares tiles by colour, then by value. */
const byFace = (okey: Okey) => (a: Tile, b: Tile) => {
  const colorIndex = (tile: Tile) => DISPLAY_COLOR_ORDER.indexOf(resolveFalseOkeyTile(tile, okey).color);
  return colorIndex(a) - colorIndex(b) || valueRank(a, okey) - valueRank(b, okey);
};

function pairBlocks(tiles: readonly Tile[], okey: Okey) {
  const { pairs, leftover } = extractIdenticalPairs(tiles, okey);
  const compare = byFace(okey);
  const blocks = pairs.map((pair) => orderOkeyGroup(pair, okey)).sort(([a], [b]) => compare(a, b));
  return { blocks, loose: leftover.sort(compare) };
}

function groupBlocks(tiles: readonly Tile[], okey: Okey) {
  const { groups, rest } = shownCover(tiles, okey);
  const compare = byFace(okey);
  const isRun = (group: Tile[]) => {
    const [first, ...others] = splitWilds(group, okey).naturals.map((tile) => resolveFalseOkeyTile(tile, okey));
    return others.length > 0 && others.every(({ color }) => color === first.color);
  };
  const runs = groups.filter(isRun).sort(([a], [b]) => compare(a, b));
  const sets = groups.filter((group) => !isRun(group)).sort(([a], [b]) => valueRank(a, okey) - valueRank(b, okey));

  const { naturals, wilds } = splitWilds(rest, okey);
  const { couples, singles } = coupleUp(naturals.sort(compare), okey);
  return { blocks: [...runs, ...sets, ...couples], loose: [...singles, ...wilds] };
}

/**
 * Returns the groups to show on the rack. If all fifteen tiles fit into groups, the player couldn't see which one to
 * finish with. So, if possible, a tile that can finish the hand is left out, preferably an okey.
 */
function shownCover(tiles: readonly Tile[], okey: Okey): HandGrouping {
  const search = createHandGroupingSearch(tiles, okey);
  const cover = search.cover();
  if (tiles.length !== OKEY_HAND_MAX || cover.rest.length > 0) return cover;
  const finishingTiles = tiles.filter((tile) => search.covered(tile) === OKEY_HAND);
  const finishingTile = finishingTiles.find((tile) => isWild(tile, okey)) ?? finishingTiles[0];
  if (!finishingTile) return cover;
  const { groups } = bestCover(
    tiles.filter((tile) => tile !== finishingTile),
    okey,
  );
  return { groups, rest: [finishingTile] };
}

/**
 * Pairs up tiles that need only one more for a group: first tiles of the same colour whose values differ by one, then
 * those whose values differ by two, then equal numbers in different colours.
 */
function coupleUp(sorted: readonly Tile[], okey: Okey): { couples: Tile[][]; singles: Tile[] } {
  const couples: Tile[][] = [];
  let singles = [...sorted];
  const sameColorApart = (distance: number) => (a: ColorAndValue, b: ColorAndValue) =>
    a.color === b.color && b.value - a.value === distance;
  const sameNumber = (a: ColorAndValue, b: ColorAndValue) => a.color !== b.color && a.value === b.value;
  for (const fitTogether of [sameColorApart(1), sameColorApart(2), sameNumber]) {
    for (const tile of sorted) {
      if (!singles.includes(tile)) continue;
      const partner = singles.find((other) =>
        fitTogether(resolveFalseOkeyTile(tile, okey), resolveFalseOkeyTile(other, okey)),
      );
      if (!partner) continue;
      couples.push([tile, partner]);
      singles = singles.filter((other) => other !== tile && other !== partner);
    }
  }
  return { couples, singles };
}
