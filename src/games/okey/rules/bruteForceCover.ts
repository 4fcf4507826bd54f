/*
 * Solves a hand by plain recursion and builds the random hands to solve. A hand becomes 52 counts,
 * thirteen per colour from the 1 up, while okeys are passed only as a number. Each step takes the
 * lowest face present, tries its sets, then its runs, and solves what is left. Ties go to the
 * earlier candidate, so this order must match `trySets`, `tryRunUp` and `tryRunDown` in the fast
 * search.
 */
import { type Rng, shuffleWith } from '../../random';
import { TEST_OKEY } from '../../tilekit/rules/testTiles';
import {
  isWild,
  resolveFalseOkeyTile,
  TILE_DECK_COLOR_ORDER,
  type Tile,
  tileDeckWithoutIds,
} from '../../tilekit/rules/tiles';

/**
 * A slow but simple reference for `bestCover`. Tries every group for the first tile, each time with the best cover of
 * the remaining tiles. Of equally good covers, it returns the first one.
 */
export function bruteForceCover(counts: number[], wilds: number): { size: number; groups: TileGroup[] } {
  const first = counts.findIndex((count) => count > 0);
  if (first < 0) return { size: 0, groups: [] };
  const without = (cells: number[]) => counts.map((count, cell) => count - (cells.includes(cell) ? 1 : 0));

  const candidates = [...setsFrom(counts, first, wilds), ...runsFrom(counts, first, wilds)];
  // Size -1 lets the first candidate replace it even if it covers little.
  let best = { size: -1, groups: [] as TileGroup[] };
  for (const group of candidates) {
    const rest = bruteForceCover(without(group.cells), wilds - group.wilds);
    const size = rest.size + group.cells.length + group.wilds;
    if (size > best.size) best = { size, groups: [group, ...rest.groups] };
  }
  // Leaving the tile out comes last and must be strictly better, so a group wins a tie.
  const leftOut = bruteForceCover(without([first]), wilds);
  return leftOut.size > best.size ? leftOut : best;
}

export interface TileGroup {
  cells: number[];
  wilds: number;
}

function setsFrom(counts: number[], first: number, wilds: number): TileGroup[] {
  // Lower colours needn't be checked, because `first` is the lowest face present. Past cell 51 the
  // count is undefined, which fails the comparison.
  const others = [first + 13, first + 26, first + 39].filter((cell) => counts[cell] > 0);
  // Each mask picks a subset: with two other colours, masks 0 to 3 give none, the first, the
  // second and both.
  return Array.from({ length: 1 << others.length }, (_, mask) => [
    first,
    ...others.filter((_cell, i) => mask & (1 << i)),
  ]).flatMap((cells) =>
    [0, 1, 2]
      .filter((used) => used <= wilds && [3, 4].includes(cells.length + used))
      .map((used) => ({ cells, wilds: used })),
  );
}

function runsFrom(counts: number[], first: number, wilds: number): TileGroup[] {
  const base = first - (first % 13);
  const value = (first % 13) + 1;
  const runs: TileGroup[] = [];
  // Records every run of three or more on the way. A real tile is tried before a wild one, which
  // affects ties.
  const grow = (group: TileGroup, low: number, high: number, direction: 1 | -1) => {
    const length = group.cells.length + group.wilds;
    if (length >= 3) runs.push(group);
    const next = direction > 0 ? high + 1 : low - 1;
    // Stopping at 13 tiles keeps a run from using the 1 at both ends.
    if (length === 13 || next > 14 || next < 2) return;
    const ends: [number, number] = direction > 0 ? [low, next] : [next, high];
    const cell = base + next - 1;
    if (next <= 13 && counts[cell] > 0) grow({ ...group, cells: [...group.cells, cell] }, ...ends, direction);
    if (group.wilds < wilds) grow({ ...group, wilds: group.wilds + 1 }, ...ends, direction);
  };
  // Puts wild tiles below the first tile: for a 12 with one wild, the run starts at 12 or at 11.
  for (let below = 0; below <= wilds && below < value; below++) {
    grow({ cells: [first], wilds: below }, value - below, value, 1);
  }
  // The 1 is the lowest cell of its colour, so a run such as 12 13 1 has to be found from its
  // upper end.
  if (value === 1) grow({ cells: [first], wilds: 0 }, 14, 14, -1);
  return runs;
}

export const tileFaceIndex = (tile: Tile) => {
  const { color, value } = resolveFalseOkeyTile(tile, TEST_OKEY);
  return TILE_DECK_COLOR_ORDER.indexOf(color) * 13 + value - 1;
};

/** Returns a hand of mostly neighbouring values, so that many covers are equally good. It has up to two okeys. */
export function createAmbiguousHand(rng: Rng, seed: number): Tile[] {
  const low = 1 + Math.floor(rng() * 13);
  const span = 4 + Math.floor(rng() * 6);
  const deck = shuffleWith(tileDeckWithoutIds(), rng).map((face, i): Tile => ({ id: `c${i}`, ...face }));
  const okeys = deck.filter((tile) => isWild(tile, TEST_OKEY)).slice(0, seed % 3);
  // The window wraps around: with `low` 12 and `span` 4 it takes 12, 13, 1 and 2.
  const nearTiles = deck.filter((tile) => !isWild(tile, TEST_OKEY) && (tile.value - low + 13) % 13 < span);
  return shuffleWith([...okeys, ...nearTiles.slice(0, 11 + (seed % 4) - okeys.length)], rng);
}

/** Counts the tiles of each face, without okeys, in the order in which the search visits the faces. */
export function countTilesByFace(hand: readonly Tile[]): number[] {
  const counts = Array.from({ length: 52 }, () => 0);
  for (const tile of hand) if (!isWild(tile, TEST_OKEY)) counts[tileFaceIndex(tile)]++;
  return counts;
}
