import { HandSearchCache } from '../../tilekit/rules/handSearchCache';
import { splitWilds } from '../../tilekit/rules/pairs';
import { type ColorAndValue, resolveFalseOkeyTile, TILE_DECK_COLOR_ORDER, type Tile } from '../../tilekit/rules/tiles';
import { normalizeSetTilesOrder, orderMeldTiles, validateSet } from './melds';

/** The best way to lay a hand: the runs and groups with the highest total, and the tiles that are left. */
export interface HandMeldPack {
  melds: Tile[][];
  /** In hand order. */
  remaining: Tile[];
  points: number;
}

/**
 * Returns the best melds in a hand. At least `keep` tiles stay out of the melds: 1 when a bot plans its turn, because
 * it needs a tile to throw, and 0 when the player's rack is arranged.
 */
export function bestMeldPack(hand: readonly Tile[], okey: ColorAndValue | null, keep: number): HandMeldPack {
  return createMeldSearch(hand, okey).pack(keep);
}

/**
 * The points of the best melds in a hand, and the tiles that stay out of them: the ones that aren't wild (`loose`), and
 * the number of wild ones.
 */
export interface HandMeldPackWorth {
  points: number;
  loose: Tile[];
  wildsLeft: number;
}

export interface MeldSearch {
  pack(keep: number): HandMeldPack;
  /** Returns the worth of the hand without one tile, which must not be wild. */
  worthWithout(thrown: Tile): HandMeldPackWorth;
}

const IMPOSSIBLE = -10_000;

// The search calls this very often. With this constant, it doesn't have to look the function up on `Math` each time.
const { clz32 } = Math;

/**
 * Prepares an exhaustive search for the best pack of a hand, with or without one of its tiles. Different choices often
 * leave the same remainder of the hand, so the search stores the result for each remainder.
 *
 * A remainder (`rest`) is a bitmask with one bit for each tile that isn't wild, ordered by value and then by colour. In
 * each step, the search takes the lowest tile and either leaves it out, puts it into a run with higher tiles, or into a
 * group. If several packs are equally good, the search returns the one whose choices come first in that order, so the
 * result for a hand is always the same.
 */
export function createMeldSearch(hand: readonly Tile[], okey: ColorAndValue | null): MeldSearch {
  const { naturals, wilds } = splitWilds(hand, okey);
  const faceIndex = (tile: Tile) => {
    const { color, value } = resolveFalseOkeyTile(tile, okey);
    return (value - 1) * 4 + TILE_DECK_COLOR_ORDER.indexOf(color);
  };
  // Leave out tiles without a value, because they fit no meld. Of two identical tiles, the one further right in the
  // hand comes first.
  const indexedTiles = naturals.map((tile) => ({ tile, at: faceIndex(tile) })).filter(({ at }) => at >= 0);
  indexedTiles.reverse().sort((a, b) => a.at - b.at);
  const sorted = indexedTiles.map(({ tile }) => tile);
  const faceIndexes = indexedTiles.map(({ at }) => at);
  const count = faceIndexes.length;
  const bitsByFace = new Int32Array(52);
  faceIndexes.forEach((at, i) => {
    bitsByFace[at] |= 1 << i;
  });
  const allBits = count === 0 ? 0 : (2 << (count - 1)) - 1;

  // The results for the solved remainders. There is one cache for each `keep`, the number of tiles that still have to
  // stay out of the melds.
  const cachesByKeep: HandSearchCache[] = [];

  // Upper limits for the points of a remainder: the most that its lowest tile and all later tiles of the hand could
  // make together. There is one limit for each lowest tile and each number of wild tiles. If a choice wouldn't beat the
  // best one so far even with that many points, the search skips it.
  const ceilings = new Int16Array((wilds.length + 1) * count);
  const ceiling = (rest: number, wildsLeft: number) =>
    rest === 0 ? 0 : ceilings[wildsLeft * count + 31 - clz32(rest & -rest)];

  /**
   * Returns the most points that melds of `rest` and `wildsLeft` wild tiles can make if at least `keep` tiles stay out.
   */
  function best(rest: number, wildsLeft: number, keep: number): number {
    if (rest === 0) return keep <= wildsLeft ? 0 : IMPOSSIBLE;
    cachesByKeep[keep] ??= new HandSearchCache();
    const cache = cachesByKeep[keep];
    const row = cache.find(rest, wildsLeft);
    if (row >= 0) return cache.pointsAt(row);

    const others = rest & (rest - 1);
    const lowestFace = faceIndexes[31 - clz32(rest ^ others)];
    const value = (lowestFace >> 2) + 1;

    // Leave the tile out.
    let next = others;
    let wildsAfter = wildsLeft;
    let points = best(others, wildsLeft, keep > 0 ? keep - 1 : 0);

    // Try runs in which this is the lowest tile that isn't wild. Wild tiles bridge the gaps. Spare ones can extend the
    // run above its last tile, and below its first one once 13 is reached.
    let restAfterRun = others;
    let spareWilds = wildsLeft;
    let runPoints = value;
    for (let high = value + 1; high <= 13; high++) {
      const candidates = others & bitsByFace[lowestFace + (high - value) * 4];
      runPoints += high;
      if (candidates === 0) {
        if (--spareWilds < 0) break;
        continue;
      }
      restAfterRun ^= candidates & -candidates;
      let total = runPoints;
      for (let extra = 0; extra <= spareWilds; extra++) {
        if (extra > 0) {
          const added = high + extra <= 13 ? high + extra : value - (high + extra - 13);
          if (added < 1) break;
          total += added;
        }
        const left = spareWilds - extra;
        if (high - value + 1 + extra < 3 || total + ceiling(restAfterRun, left) <= points) continue;
        const found = total + best(restAfterRun, left, keep);
        if (found <= points) continue;
        points = found;
        next = restAfterRun;
        wildsAfter = left;
      }
    }

    // Try groups of this tile with every combination of the later colours. If the tile of one of these colours isn't
    // left, add 4 to the size. That makes the group too large to be tried.
    const laterColors = 3 - (lowestFace & 3);
    for (let choice = 0; choice < 1 << laterColors; choice++) {
      let restAfterGroup = others;
      let size = 1;
      for (let i = 0; i < laterColors; i++) {
        if ((choice & (1 << i)) === 0) continue;
        const candidates = others & bitsByFace[lowestFace + 1 + i];
        restAfterGroup ^= candidates & -candidates;
        size += candidates === 0 ? 4 : 1;
      }
      for (let used = size < 3 ? 3 - size : 0; used <= wildsLeft && size + used <= 4; used++) {
        const total = value * (size + used);
        const left = wildsLeft - used;
        if (total + ceiling(restAfterGroup, left) <= points) continue;
        const found = total + best(restAfterGroup, left, keep);
        if (found <= points) continue;
        points = found;
        next = restAfterGroup;
        wildsAfter = left;
      }
    }

    cache.add(rest, wildsLeft, points, next, wildsAfter);
    return points;
  }

  for (let wildsLeft = 0; wildsLeft <= wilds.length; wildsLeft++) {
    for (let i = count - 1; i >= 0; i--) {
      ceilings[wildsLeft * count + i] = best(allBits & (-1 << i), wildsLeft, 0);
    }
  }

  /**
   * Returns the best pack of a remainder, by following the choices that `best` has stored. Each meld consists of the
   * bits of its tiles and its number of wild tiles.
   */
  function follow(from: number, keep: number) {
    const melds: { bits: number; wilds: number }[] = [];
    let loose = from;
    let wildsLeft = wilds.length;
    const points = Math.max(0, best(from, wildsLeft, keep));
    for (let rest = from, toKeep = keep; points > 0 && rest !== 0; ) {
      const cache = cachesByKeep[toKeep];
      const row = cache.find(rest, wildsLeft);
      const next = cache.nextAt(row);
      const used = wildsLeft - cache.wildsAfterAt(row);
      const bits = rest ^ next;
      if ((bits & (bits - 1)) === 0 && used === 0) {
        toKeep = Math.max(0, toKeep - 1);
      } else {
        melds.push({ bits, wilds: used });
        loose ^= bits;
      }
      rest = next;
      wildsLeft -= used;
    }
    return { melds, loose, wildsLeft, points };
  }

  const tilesOf = (bits: number) => sorted.filter((_, i) => (bits >> i) & 1);
  let wholeHand: ReturnType<typeof follow> | undefined;

  return {
    pack(keep) {
      const found = follow(allBits, Math.max(0, keep - (naturals.length - count)));
      const free = [...wilds];
      const melds = found.melds.map(({ bits, wilds: used }) => {
        const tiles = tilesOf(bits);
        const meld = [...tiles, ...Array.from({ length: used }, () => free.pop()!)];
        const isRun = new Set(tiles.map((tile) => resolveFalseOkeyTile(tile, okey).value)).size > 1;
        return isRun ? normalizeSetTilesOrder(meld, okey) : orderMeldTiles(meld, okey);
      });
      const laid = new Set(melds.flat());
      return { melds, remaining: hand.filter((tile) => !laid.has(tile)), points: found.points };
    },

    worthWithout(thrown) {
      wholeHand ??= follow(allBits, 0);
      const sameFace = bitsByFace[faceIndex(thrown)] ?? 0;
      const looseSameFace = wholeHand.loose & sameFace;
      // If the best pack doesn't use all tiles with this face, throwing one of them doesn't change the best pack.
      const found =
        looseSameFace !== 0
          ? { ...wholeHand, loose: wholeHand.loose ^ (looseSameFace & -looseSameFace) }
          : follow(allBits ^ (sameFace & -sameFace), 0);
      return { points: found.points, loose: tilesOf(found.loose), wildsLeft: found.wildsLeft };
    },
  };
}

/** Returns all combinations of `size` elements, in the order of their positions. */
export function combinations<T>(list: readonly T[], size: number): T[][] {
  if (size <= 0) return [[]];
  return list.flatMap((first, i) => combinations(list.slice(i + 1), size - 1).map((rest) => [first, ...rest]));
}

/** Returns the first tile of each colour that is played as this value. */
export function uniqueColorsForValue(tiles: readonly Tile[], okey: ColorAndValue | null, value: number): Tile[] {
  const found = new Map<string, Tile>();
  for (const tile of splitWilds(tiles, okey).naturals) {
    const face = resolveFalseOkeyTile(tile, okey);
    if (face.value === value && !found.has(face.color)) found.set(face.color, tile);
  }
  return [...found.values()];
}

/**
 * Returns valid runs and groups that the hand can form, but not all of them. For example, an okey never fills a gap in
 * a run if the hand has the missing tile.
 */
export function listCandidateMelds(hand: readonly Tile[], okey: ColorAndValue | null): Tile[][] {
  const { naturals, wilds } = splitWilds(hand, okey);
  const meldsByIds = new Map<string, Tile[]>();
  const addMeld = (tiles: Tile[]) => {
    const ids = tiles.map((tile) => tile.id).sort();
    if (validateSet(tiles, okey) && !meldsByIds.has(ids.join())) meldsByIds.set(ids.join(), tiles);
  };
  const addWithWilds = (tiles: Tile[], count: number) => {
    for (const chosenWilds of combinations(wilds, count)) addMeld([...tiles, ...chosenWilds]);
  };

  for (let value = 1; value <= 13; value++) {
    const tiles = uniqueColorsForValue(hand, okey, value);
    for (const size of [3, 4]) {
      for (let wildCount = 0; wildCount <= Math.min(wilds.length, size - 1); wildCount++) {
        for (const chosen of combinations(tiles, size - wildCount)) addWithWilds(chosen, wildCount);
      }
    }
  }
  for (const color of new Set(naturals.map((tile) => resolveFalseOkeyTile(tile, okey).color))) {
    const byValue = new Map<number, Tile>();
    for (const tile of naturals) {
      const face = resolveFalseOkeyTile(tile, okey);
      if (face.color === color && !byValue.has(face.value)) byValue.set(face.value, tile);
    }
    for (let low = 1; low <= 11; low++) {
      for (let high = low + 2; high <= 13; high++) {
        const present: Tile[] = [];
        for (let value = low; value <= high; value++) if (byValue.has(value)) present.push(byValue.get(value)!);
        const missing = high - low + 1 - present.length;
        if (missing <= wilds.length) addWithWilds(present, missing);
      }
    }
  }
  return [...meldsByIds.values()];
}
