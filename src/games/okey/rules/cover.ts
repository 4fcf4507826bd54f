import { HandSearchCache } from '../../tilekit/rules/handSearchCache';
import { splitWilds } from '../../tilekit/rules/pairs';
import { type ColorAndValue, resolveFalseOkeyTile, TILE_DECK_COLOR_ORDER, type Tile } from '../../tilekit/rules/tiles';
import { orderOkeyGroup } from './groups';

type Okey = ColorAndValue | null;

const { clz32 } = Math;

/** A hand whose tiles are divided into groups, each in display order, and the rest. */
export interface HandGrouping {
  groups: Tile[][];
  /** The tiles in no group, in hand order. */
  rest: Tile[];
}

/** How many tiles of a hand its best cover puts into groups, and which tiles are left over. */
export interface HandGroupingSummary {
  /** Number of tiles in groups, including wild ones. */
  covered: number;
  /** For each colour of `TILE_DECK_COLOR_ORDER`, a bitmask of the values left over. Bit 0 is the 1. */
  values: number[];
  /** Number of faces with both tiles left over. */
  twins: number;
  wilds: number;
}

export interface HandGroupingSearch {
  /** Returns how many tiles fit into groups at most, for the whole hand or for the hand without one tile. */
  covered(without?: Tile): number;
  leftover(without?: Tile): HandGroupingSummary;
  cover(): HandGrouping;
}

export const bestCover = (tiles: readonly Tile[], okey: Okey): HandGrouping =>
  createHandGroupingSearch(tiles, okey).cover();

/**
 * Searches for the groups that hold as many tiles of a hand as possible: it takes a group, then continues with the
 * remaining tiles. The results for these remainders are stored. Evaluating the hand without one of its tiles is
 * therefore fast, because most of the remainders are the same.
 *
 * A remainder (`rest`) is a bitmask with one bit for each tile that isn't wild, ordered by colour and then by value.
 * If several groupings hold equally many tiles, the search prefers the first of these choices for the lowest tile: a
 * set, a run upwards, a run that ends with 13 and 1, or no group. Don't change this order. Other tiles would be left
 * over, and bots, which rate a hand by these tiles, would play differently.
 */
export function createHandGroupingSearch(hand: readonly Tile[], okey: Okey): HandGroupingSearch {
  const { naturals, wilds } = splitWilds(hand, okey);
  const cellOf = (tile: Tile) => {
    const { color, value } = resolveFalseOkeyTile(tile, okey);
    return value < 1 ? -1 : TILE_DECK_COLOR_ORDER.indexOf(color) * 13 + value - 1;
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

  const memo = new HandSearchCache();
  // The best choice so far for each tile, by the tile's index. One entry per tile is enough: while `maxCovered` tries
  // the choices for a tile, it calls itself only for later tiles.
  const coveredCounts = new Int8Array(cells.length);
  const restAfter = new Int32Array(cells.length);
  const wildsAfter = new Int8Array(cells.length);

  /** Returns how many tiles of `rest` fit into groups at most, plus the wild tiles in these groups. */
  function maxCovered(rest: number, wildsLeft: number): number {
    if (rest === 0) return 0;
    const entry = memo.find(rest, wildsLeft);
    if (entry >= 0) return memo.pointsAt(entry);

    const others = rest & (rest - 1);
    const index = 31 - clz32(rest ^ others);
    const value = (cells[index] % 13) + 1;
    const color = cells[index] - value + 1;

    // The first group that is as good as leaving the tile out is chosen. After that, only a better group replaces it.
    const leftOut = maxCovered(others, wildsLeft);
    coveredCounts[index] = leftOut - 1;

    trySets(index, others, wildsLeft);
    for (let below = 0; below <= wildsLeft && below < value; below++) {
      tryRunUp(index, color, value, 1 + below, others, wildsLeft - below);
    }
    if (value === 1) tryRunDown(index, color, 14, others, wildsLeft);

    if (coveredCounts[index] < leftOut) {
      coveredCounts[index] = leftOut;
      restAfter[index] = others;
      wildsAfter[index] = wildsLeft;
    }
    memo.add(rest, wildsLeft, coveredCounts[index], restAfter[index], wildsAfter[index]);
    return coveredCounts[index];
  }

  /** Records a group of `size` tiles that leaves `rest`, if this covers more tiles than `coveredCounts[index]`. */
  function tryGroup(index: number, size: number, rest: number, wildsLeft: number) {
    const needed = coveredCounts[index] + 1 - size;
    // First find out how many tiles would be covered if `rest` still had all later tiles of the hand. If even that
    // isn't enough, don't solve `rest`. This check is fast, because there are few such cases and most are already
    // solved.
    const maxInRest = rest === 0 ? 0 : maxCovered(everything & -(rest & -rest), wildsLeft);
    if (maxInRest < needed) return;
    const found = maxCovered(rest, wildsLeft);
    if (found < needed) return;
    coveredCounts[index] = found + size;
    restAfter[index] = rest;
    wildsAfter[index] = wildsLeft;
  }

  function trySets(index: number, others: number, wildsLeft: number) {
    for (let choice = 0; choice < 8; choice++) {
      let rest = others;
      let size = 1;
      for (let i = 0; i < 3 && size > 0; i++) {
        if ((choice & (1 << i)) === 0) continue;
        const cell = cells[index] + 13 * (i + 1);
        const twin = cell < 52 ? others & twins[cell] : 0;
        rest ^= twin & -twin;
        size = twin === 0 ? 0 : size + 1;
      }
      if (size === 0) continue;
      for (let usedWilds = Math.max(0, 3 - size); usedWilds <= wildsLeft && size + usedWilds <= 4; usedWilds++) {
        tryGroup(index, size + usedWilds, rest, wildsLeft - usedWilds);
      }
    }
  }

  /** Tries the run that has reached `high` with `size` tiles, and every longer run. */
  function tryRunUp(index: number, color: number, high: number, size: number, rest: number, wildsLeft: number) {
    if (size >= 3) tryGroup(index, size, rest, wildsLeft);
    // A run that starts with the 1 can't also end with the 1 above the 13.
    if (size === 13 || high === 14) return;
    const twin = high < 13 ? rest & twins[color + high] : 0;
    if (twin !== 0) tryRunUp(index, color, high + 1, size + 1, rest ^ (twin & -twin), wildsLeft);
    if (wildsLeft > 0) tryRunUp(index, color, high + 1, size + 1, rest, wildsLeft - 1);
  }

  /** Like `tryRunUp`, but downwards from the 1 above the 13. */
  function tryRunDown(index: number, color: number, low: number, rest: number, wildsLeft: number) {
    const size = 15 - low;
    if (size >= 3) tryGroup(index, size, rest, wildsLeft);
    if (low === 2) return;
    const twin = rest & twins[color + low - 2];
    if (twin !== 0) tryRunDown(index, color, low - 1, rest ^ (twin & -twin), wildsLeft);
    if (wildsLeft > 0) tryRunDown(index, color, low - 1, rest, wildsLeft - 1);
  }

  /**
   * Retraces the best choices. Returns the cells and the number of wild tiles of each group, and the tiles left over.
   */
  function traceChoices(from: number, allWilds: number) {
    const groups: { cells: number[]; wilds: number }[] = [];
    let loose = from;
    let wildsLeft = allWilds;
    maxCovered(from, wildsLeft);
    for (let rest = from; rest !== 0; ) {
      const entry = memo.find(rest, wildsLeft);
      const nextRest = memo.nextAt(entry);
      const groupBits = rest ^ nextRest;
      const usedWilds = wildsLeft - memo.wildsAfterAt(entry);
      // A choice with a single tile and no wild ones isn't a group. It means that the search left the tile out.
      if ((groupBits & (groupBits - 1)) !== 0 || usedWilds > 0) {
        groups.push({ cells: cells.filter((_, i) => (groupBits >> i) & 1), wilds: usedWilds });
        loose ^= groupBits;
      }
      rest = nextRest;
      wildsLeft -= usedWilds;
    }
    return { groups, loose, wildsLeft };
  }

  /**
   * Returns the remainder and the number of wild tiles for the hand without this tile. If the tile has a twin, the
   * lower of their two bits is removed.
   */
  function without(tile?: Tile): [rest: number, wildsLeft: number] {
    if (!tile) return [everything, wilds.length];
    if (wilds.includes(tile)) return [everything, wilds.length - 1];
    const cell = cellOf(tile);
    return [cell < 0 ? everything : everything ^ (twins[cell] & -twins[cell]), wilds.length];
  }

  return {
    covered: (tile) => maxCovered(...without(tile)),

    leftover(tile) {
      const [from, allWilds] = without(tile);
      const { loose, wildsLeft } = traceChoices(from, allWilds);
      const left: HandGroupingSummary = {
        covered: maxCovered(from, allWilds),
        values: [0, 0, 0, 0],
        twins: 0,
        wilds: wildsLeft,
      };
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
      const freeTiles = [...naturals];
      const freeWilds = [...wilds];
      const groups = traceChoices(everything, wilds.length).groups.map((group) => {
        const tiles = group.cells.map(
          (cell) =>
            freeTiles.splice(
              freeTiles.findIndex((tile) => cellOf(tile) === cell),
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
