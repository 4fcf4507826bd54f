import { splitWilds } from '../../tilekit/rules/pairs';
import { SearchCache } from '../../tilekit/rules/searchCache';
import { BUILD_COLORS, playedFace, type Tile, type TileFace } from '../../tilekit/rules/tiles';
import { orderOkeyGroup } from './groups';

type Okey = TileFace | null;

const { clz32 } = Math;

/** The groups that hold as many tiles of a hand as possible, each in display order. */
export interface Cover {
  groups: Tile[][];
  /** The other tiles, in hand order. */
  rest: Tile[];
}

/** Tiles of a hand inside and outside the groups of its best cover. */
export interface Leftover {
  /** Number of tiles in groups, including wild ones. */
  covered: number;
  /** For each colour in build order, a bitmask of the values left over. Bit 0 is the 1. */
  values: number[];
  /** Number of faces with both tiles left over. */
  twins: number;
  wilds: number;
}

export interface CoverSearch {
  /** Returns the most tiles that fit into groups, for the whole hand or without one tile. */
  covered(without?: Tile): number;
  leftover(without?: Tile): Leftover;
  cover(): Cover;
}

export const bestCover = (tiles: readonly Tile[], okey: Okey): Cover => searchCovers(tiles, okey).cover();

/**
 * Exhaustively searches a hand for its best groups. The same search also serves the hand without any one of its tiles:
 * those hands share most of their remainders, and each remainder is solved only once.
 *
 * A remainder (`rest`) is a bitmask with one bit for each tile that isn't wild, ordered by colour and then by value.
 * The search takes the lowest tile and tries it in a set, in a run upwards, in a run that ends with the 1 above the 13,
 * and in no group. Of equally good covers it returns the one whose choices come first in that order. Don't change the
 * order: bots judge a hand by its leftover tiles, so they would play differently.
 */
export function searchCovers(hand: readonly Tile[], okey: Okey): CoverSearch {
  const { naturals, wilds } = splitWilds(hand, okey);
  const cellOf = (tile: Tile) => {
    const { color, value } = playedFace(tile, okey);
    return value < 1 ? -1 : BUILD_COLORS.indexOf(color) * 13 + value - 1;
  };
  const cells = naturals
    .map(cellOf)
    .filter((cell) => cell >= 0)
    .sort((a, b) => a - b);
  const twins = new Int32Array(52);
  cells.forEach((cell, i) => {
    twins[cell] |= 1 << i;
  });
  const everything = (1 << cells.length) - 1;

  const memo = new SearchCache();
  // The best choice so far for each tile. The recursion only moves on to later tiles, so one entry per tile is enough.
  const covers = new Int8Array(cells.length);
  const restAfter = new Int32Array(cells.length);
  const wildsAfter = new Int8Array(cells.length);

  /** Returns the most tiles of `rest` that fit into groups. */
  function best(rest: number, wildsLeft: number): number {
    if (rest === 0) return 0;
    const known = memo.find(rest, wildsLeft);
    if (known >= 0) return memo.pointsAt(known);

    const others = rest & (rest - 1);
    const at = 31 - clz32(rest ^ others);
    const value = (cells[at] % 13) + 1;
    const color = cells[at] - value + 1;

    // The first group only has to match leaving the tile out. Each later one has to beat the best so far.
    const leftOut = best(others, wildsLeft);
    covers[at] = leftOut - 1;

    trySets(at, others, wildsLeft);
    for (let below = 0; below <= wildsLeft && below < value; below++) {
      runUp(at, color, value, 1 + below, others, wildsLeft - below);
    }
    if (value === 1) runDown(at, color, 14, others, wildsLeft);

    if (covers[at] < leftOut) {
      covers[at] = leftOut;
      restAfter[at] = others;
      wildsAfter[at] = wildsLeft;
    }
    memo.add(rest, wildsLeft, covers[at], restAfter[at], wildsAfter[at]);
    return covers[at];
  }

  /** Records a group of `size` tiles that leaves `rest`, if it beats the best choice so far. */
  function offer(at: number, size: number, rest: number, wildsLeft: number) {
    const enough = covers[at] + 1 - size;
    // An upper bound: `rest` can't do better than all tiles from its lowest one on.
    const most = rest === 0 ? 0 : best(everything & -(rest & -rest), wildsLeft);
    if (most < enough) return;
    const found = best(rest, wildsLeft);
    if (found < enough) return;
    covers[at] = found + size;
    restAfter[at] = rest;
    wildsAfter[at] = wildsLeft;
  }

  function trySets(at: number, others: number, wildsLeft: number) {
    for (let choice = 0; choice < 8; choice++) {
      let rest = others;
      let size = 1;
      for (let i = 0; i < 3 && size > 0; i++) {
        if ((choice & (1 << i)) === 0) continue;
        const next = cells[at] + 13 * (i + 1);
        const twin = next < 52 ? others & twins[next] : 0;
        rest ^= twin & -twin;
        size = twin === 0 ? 0 : size + 1;
      }
      if (size === 0) continue;
      for (let used = Math.max(0, 3 - size); used <= wildsLeft && size + used <= 4; used++) {
        offer(at, size + used, rest, wildsLeft - used);
      }
    }
  }

  /** Offers the run that has reached `high` with `size` tiles, and every longer one. */
  function runUp(at: number, color: number, high: number, size: number, rest: number, wildsLeft: number) {
    if (size >= 3) offer(at, size, rest, wildsLeft);
    // A run that starts with the 1 can't also end with it.
    if (size === 13 || high === 14) return;
    const twin = high < 13 ? rest & twins[color + high] : 0;
    if (twin !== 0) runUp(at, color, high + 1, size + 1, rest ^ (twin & -twin), wildsLeft);
    if (wildsLeft > 0) runUp(at, color, high + 1, size + 1, rest, wildsLeft - 1);
  }

  /** Like `runUp`, but downwards from the 1 above the 13. */
  function runDown(at: number, color: number, low: number, rest: number, wildsLeft: number) {
    const size = 15 - low;
    if (size >= 3) offer(at, size, rest, wildsLeft);
    if (low === 2) return;
    const twin = rest & twins[color + low - 2];
    if (twin !== 0) runDown(at, color, low - 1, rest ^ (twin & -twin), wildsLeft);
    if (wildsLeft > 0) runDown(at, color, low - 1, rest, wildsLeft - 1);
  }

  /** Follows the best choices. Returns the cells and the number of wild tiles of each group, and what is left over. */
  function follow(from: number, allWilds: number) {
    const groups: { cells: number[]; wilds: number }[] = [];
    let loose = from;
    let wildsLeft = allWilds;
    best(from, wildsLeft);
    for (let rest = from; rest !== 0; ) {
      const known = memo.find(rest, wildsLeft);
      const next = memo.nextAt(known);
      const taken = rest ^ next;
      const used = wildsLeft - memo.wildsAfterAt(known);
      // A single tile without wild ones was left out of all groups.
      if ((taken & (taken - 1)) !== 0 || used > 0) {
        groups.push({ cells: cells.filter((_, i) => (taken >> i) & 1), wilds: used });
        loose ^= taken;
      }
      rest = next;
      wildsLeft -= used;
    }
    return { groups, loose, wildsLeft };
  }

  /**
   * Returns the rest and the number of wild tiles without this tile. Of twins, the lower bit is always removed first.
   */
  function without(tile?: Tile): [rest: number, wildsLeft: number] {
    if (!tile) return [everything, wilds.length];
    if (wilds.includes(tile)) return [everything, wilds.length - 1];
    const cell = cellOf(tile);
    return [cell < 0 ? everything : everything ^ (twins[cell] & -twins[cell]), wilds.length];
  }

  return {
    covered: (tile) => best(...without(tile)),

    leftover(tile) {
      const [from, allWilds] = without(tile);
      const { loose, wildsLeft } = follow(from, allWilds);
      const left: Leftover = { covered: best(from, allWilds), values: [0, 0, 0, 0], twins: 0, wilds: wildsLeft };
      cells.forEach((cell, i) => {
        if (((loose >> i) & 1) === 0) return;
        const color = Math.floor(cell / 13);
        const value = 1 << (cell % 13);
        if (left.values[color] & value) left.twins++;
        left.values[color] |= value;
      });
      return left;
    },

    cover() {
      const free = [...naturals];
      const freeWilds = [...wilds];
      const groups = follow(everything, wilds.length).groups.map((group) => {
        const tiles = group.cells.map(
          (cell) =>
            free.splice(
              free.findIndex((tile) => cellOf(tile) === cell),
              1,
            )[0],
        );
        return orderOkeyGroup([...tiles, ...freeWilds.splice(0, group.wilds)], okey);
      });
      const grouped = new Set(groups.flat());
      return { groups, rest: hand.filter((tile) => !grouped.has(tile)) };
    },
  };
}
