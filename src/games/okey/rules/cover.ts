import { splitWilds } from '../../tilekit/rules/pairs';
import { RestMemo } from '../../tilekit/rules/restMemo';
import { BUILD_COLORS, playedFace, type Tile, type TileFace } from '../../tilekit/rules/tiles';
import { orderOkeyGroup } from './groups';

type Okey = TileFace | null;

const { clz32 } = Math;

/** The groups that take in as many tiles of a hand as possible, in the order in which they are shown. */
export interface Cover {
  groups: Tile[][];
  /** The other tiles, in hand order. */
  rest: Tile[];
}

/** What groups leave over of a hand. */
export interface Leftover {
  /** Tiles in groups, wild ones included. */
  covered: number;
  /** For each colour in build order, a bit for each value of which a tile is left: the 1 is bit 0. */
  values: number[];
  /** Faces of which both tiles are left. */
  twins: number;
  wilds: number;
}

export interface CoverSearch {
  /** The most tiles that fit into groups, of the whole hand or of the hand without one tile. */
  covered(without?: Tile): number;
  leftover(without?: Tile): Leftover;
  cover(): Cover;
}

export const bestCover = (tiles: readonly Tile[], okey: Okey): Cover => searchCovers(tiles, okey).cover();

/**
 * An exhaustive search that answers every question about one hand, also those about the hand without one of its tiles:
 * those hands end in the same rests, and each rest is worked out once.
 *
 * A rest is a number with one bit for each tile that is not wild, ordered by colour and then by value. The search takes
 * the lowest tile and puts it into a set, into a run upwards, at the end of a run that closes with the 1 above the 13, or
 * into nothing. Of equally good covers it finds the one whose choices come first in that order: bots judge a hand by
 * what is left over, so that another order would be another bot.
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

  const memo = new RestMemo();
  // The best choice so far for the tile that the search stands at. It only goes on to later tiles, so each has a place.
  const covers = new Int8Array(cells.length);
  const restAfter = new Int32Array(cells.length);
  const wildsAfter = new Int8Array(cells.length);

  /** The most tiles that fit into groups. */
  function best(rest: number, wildsLeft: number): number {
    if (rest === 0) return 0;
    const known = memo.find(rest, wildsLeft);
    if (known >= 0) return memo.pointsAt(known);

    const others = rest & (rest - 1);
    const at = 31 - clz32(rest ^ others);
    const value = (cells[at] % 13) + 1;
    const color = cells[at] - value + 1;

    // A group counts as soon as it is no worse than leaving the tile out, and after that only when it is better.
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

  /** A group of `size` tiles would leave this rest: notes it when that is better than what is known. */
  function offer(at: number, size: number, rest: number, wildsLeft: number) {
    const enough = covers[at] + 1 - size;
    // With all the tiles from its lowest one on, a rest can only do better.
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

  /** Runs that have reached `high` with `size` tiles, and all that they can grow into. */
  function runUp(at: number, color: number, high: number, size: number, rest: number, wildsLeft: number) {
    if (size >= 3) offer(at, size, rest, wildsLeft);
    // A run that began with the 1 can't close with it.
    if (size === 13 || high === 14) return;
    const twin = high < 13 ? rest & twins[color + high] : 0;
    if (twin !== 0) runUp(at, color, high + 1, size + 1, rest ^ (twin & -twin), wildsLeft);
    if (wildsLeft > 0) runUp(at, color, high + 1, size + 1, rest, wildsLeft - 1);
  }

  /** The same downwards from the 1 above the 13. */
  function runDown(at: number, color: number, low: number, rest: number, wildsLeft: number) {
    const size = 15 - low;
    if (size >= 3) offer(at, size, rest, wildsLeft);
    if (low === 2) return;
    const twin = rest & twins[color + low - 2];
    if (twin !== 0) runDown(at, color, low - 1, rest ^ (twin & -twin), wildsLeft);
    if (wildsLeft > 0) runDown(at, color, low - 1, rest, wildsLeft - 1);
  }

  /** Follows the best choices: the cells and the number of wild tiles of each group. */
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
      // One tile by itself was left out.
      if ((taken & (taken - 1)) !== 0 || used > 0) {
        groups.push({ cells: cells.filter((_, i) => (taken >> i) & 1), wilds: used });
        loose ^= taken;
      }
      rest = next;
      wildsLeft -= used;
    }
    return { groups, loose, wildsLeft };
  }

  /** The rest and the wild tiles of the hand without this tile. Of twins the lower bit always goes first. */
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
