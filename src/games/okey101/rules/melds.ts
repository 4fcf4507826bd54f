import { naturalPairs, splitWilds } from '../../tilekit/rules/pairs';
import {
  type ColorAndValue,
  DISPLAY_COLOR_ORDER,
  isWild,
  resolveFalseOkeyTile,
  type Tile,
} from '../../tilekit/rules/tiles';
import { adjacentGroups, type RackSlots } from './tiles';

/** A run, a group or a pair on the table. */
export interface Meld {
  id: string;
  ownerIndex: number;
  /** "seri" is a run or a group, "cift" a single pair. */
  kind: MeldKind;
  /** From left to right, as shown on the table. */
  tiles: Tile[];
}

export type MeldKind = 'seri' | 'cift';

export interface OpeningCheck {
  ok: boolean;
  points: number;
  pairs: boolean;
  /** The text shown to the player; set only if `ok` is false. */
  reason?: string;
}

type Okey = ColorAndValue | null;

// Texts for players repeat these numbers, for example in rulesText.ts, in tableMoves.ts, in the game's description
// (catalog.ts) and in the guide (src/guides/okey101). Change them there too.
export const OPEN_POINTS = 101;
export const PAIR_OPEN_COUNT = 5;
export const RUN_MAX = 13;

/** Returns the faces that the tiles count as, without the wild ones, and the number of wild tiles. */
function readFaces(tiles: readonly Tile[], okey: Okey): { faces: ColorAndValue[]; wilds: number } {
  const faces: ColorAndValue[] = [];
  for (const tile of tiles) if (!isWild(tile, okey)) faces.push(resolveFalseOkeyTile(tile, okey));
  return { faces, wilds: tiles.length - faces.length };
}

const hasOneValueInDistinctColors = (faces: readonly ColorAndValue[]): boolean =>
  faces.every((face, i) => face.value === faces[0].value && faces.findIndex((f) => f.color === face.color) === i);

const isGroup = (faces: readonly ColorAndValue[], wilds: number): boolean => {
  const count = faces.length + wilds;
  return (count === 3 || count === 4) && hasOneValueInDistinctColors(faces);
};

/** Returns the lowest and highest value of the run that these faces and wild tiles form, or null. */
function runEnds(faces: readonly ColorAndValue[], wilds: number): { low: number; high: number } | null {
  const count = faces.length + wilds;
  if (count < 3 || count > RUN_MAX || faces.length === 0) return null;

  let low = 14;
  let high = 0;
  let seenValues = 0;
  for (const { color, value } of faces) {
    if (color !== faces[0].color || value < 1 || value > 13 || seenValues & (1 << value)) return null;
    seenValues |= 1 << value;
    if (value < low) low = value;
    if (value > high) high = value;
  }
  const spareWilds = wilds - (high - low + 1 - faces.length);
  if (spareWilds < 0) return null;

  // Spare wild tiles score more at the high end of the run, so they go to the low end only once 13 is reached.
  const wildsAbove = Math.min(spareWilds, 13 - high);
  return { low: low - (spareWilds - wildsAbove), high: high + wildsAbove };
}

/**
 * Returns the values covered by the run of these faces and wild tiles in ascending order, or null if they form none.
 */
export function runValues(faces: readonly ColorAndValue[], wilds: number): number[] | null {
  const run = runEnds(faces, wilds);
  return run && Array.from({ length: run.high - run.low + 1 }, (_, i) => run.low + i);
}

/** Whether the tiles form a run or a group, in any order. */
export function validateSet(tiles: readonly Tile[], okey: Okey): boolean {
  if (tiles.length < 3) return false;
  const { faces, wilds } = readFaces(tiles, okey);
  return faces.length === 0 || isGroup(faces, wilds) || runEnds(faces, wilds) !== null;
}

/**
 * Returns the points of the tiles as a group or, if they aren't one, as a run. Returns 0 if they are neither. A wild
 * tile counts as the tile that it stands for.
 */
export function setPoints(tiles: readonly Tile[], okey: Okey): number {
  const { faces, wilds } = readFaces(tiles, okey);
  if (faces.length === 0) return 0;
  if (isGroup(faces, wilds)) return faces[0].value * tiles.length;
  const run = runEnds(faces, wilds);
  return run ? ((run.low + run.high) * (run.high - run.low + 1)) / 2 : 0;
}

const colorIndex = (face: ColorAndValue) => DISPLAY_COLOR_ORDER.indexOf(face.color);

/** Sorts a group by colour. Sorts other tiles by value, with wild tiles in the gaps. */
export function orderMeldTiles(tiles: readonly Tile[], okey: Okey): Tile[] {
  const { naturals, wilds } = splitWilds(tiles, okey);
  if (naturals.length === 0) return [...tiles];
  const face = (tile: Tile) => resolveFalseOkeyTile(tile, okey);

  if (hasOneValueInDistinctColors(naturals.map(face))) {
    return [...naturals.sort((a, b) => colorIndex(face(a)) - colorIndex(face(b))), ...wilds];
  }
  naturals.sort((a, b) => face(a).value - face(b).value);
  const ordered: Tile[] = [];
  naturals.forEach((tile, i) => {
    const missing = i === 0 ? 0 : face(tile).value - face(naturals[i - 1]).value - 1;
    if (missing > 0) ordered.push(...wilds.splice(0, missing));
    ordered.push(tile);
  });
  return [...ordered, ...wilds];
}

/**
 * Returns a set in the order shown on the table: a run starts at its low end, with each wild tile at the value it
 * stands for.
 */
export function normalizeSetTilesOrder(tiles: readonly Tile[], okey: Okey): Tile[] {
  const { naturals, wilds } = splitWilds(tiles, okey);
  const values = runValues(
    naturals.map((tile) => resolveFalseOkeyTile(tile, okey)),
    wilds.length,
  );
  if (!values) return orderMeldTiles(tiles, okey);
  return values.map(
    (value) => naturals.find((tile) => resolveFalseOkeyTile(tile, okey).value === value) ?? wilds.shift()!,
  );
}

/**
 * Returns the laid set with the new tiles added, or null if that isn't possible. If a new tile takes the place of a
 * wild one, the wild tile moves to another place in the set.
 */
export function attachTilesToSet(laid: readonly Tile[], added: readonly Tile[], okey: Okey): Tile[] | null {
  const joined = [...laid, ...added];
  if (added.length === 0 || !validateSet(joined, okey) || !validateSet(laid, okey)) return null;
  return normalizeSetTilesOrder(joined, okey);
}

export const canAttachToMeld = (laid: readonly Tile[], added: readonly Tile[], okey: Okey): boolean =>
  attachTilesToSet(laid, added, okey) !== null;

/** Whether the tiles split completely into pairs, with at least `minimum` of them. */
export function validatePairs(tiles: readonly Tile[], okey: Okey, minimum: number): boolean {
  if (tiles.length % 2 !== 0 || tiles.length < 2 * Math.max(1, minimum)) return false;
  const { singles, wilds } = naturalPairs(tiles, okey);
  return singles.length <= wilds.length;
}

/**
 * Checks whether a player may lay these melds. A player's first melds must be enough to open. After that, pairs are
 * allowed only if the player opened with pairs.
 */
export function evaluateOpening(
  melds: readonly Tile[][],
  okey: Okey,
  opened: boolean,
  openedWithPairs: boolean,
): OpeningCheck {
  if (melds.length === 0) return { ok: false, points: 0, pairs: false, reason: 'Açılacak per yok' };

  const isPairs = (tiles: Tile[]) => tiles.length === 2 || (!validateSet(tiles, okey) && validatePairs(tiles, okey, 1));
  if (melds.some(isPairs)) {
    const refusePairs = (reason: string) => ({ ok: false, points: 0, pairs: true, reason });
    if (!melds.every(isPairs)) return refusePairs('Çift ve seri aynı anda açılamaz');
    if (opened && !openedWithPairs) return refusePairs('Seriden açtın; çift indiremezsin');
    const needed = opened ? 1 : PAIR_OPEN_COUNT;
    if (melds.every((tiles) => validatePairs(tiles, okey, 1)) && validatePairs(melds.flat(), okey, needed)) {
      return { ok: true, points: 0, pairs: true };
    }
    return refusePairs(opened ? 'Geçersiz çift' : `Çift açılış: en az ${PAIR_OPEN_COUNT} çift gerekir`);
  }

  if (!melds.every((tiles) => validateSet(tiles, okey))) {
    return { ok: false, points: 0, pairs: false, reason: 'Geçersiz seri/per' };
  }
  const points = melds.reduce((sum, tiles) => sum + setPoints(tiles, okey), 0);
  if (opened || points >= OPEN_POINTS) return { ok: true, points, pairs: false };
  return { ok: false, points, pairs: false, reason: `Açılış için en az ${OPEN_POINTS} puan gerekir (${points})` };
}

/** Returns the sets that adjacent tiles form on a rack. */
export const laidValidGroups = (rack: RackSlots, okey: Okey): Tile[][] =>
  adjacentGroups(rack).flatMap((stretch) => (validateSet(stretch, okey) ? [stretch] : cutSets(stretch, okey)));

/** Cuts the longest set out of a stretch of tiles, then the longest out of the rest, and so on. */
function cutSets(stretch: readonly Tile[], okey: Okey): Tile[][] {
  const used = stretch.map(() => false);
  const sets: Tile[][] = [];
  for (;;) {
    let bestStart = 0;
    let bestLength = 0;
    for (let start = 0; start < stretch.length; start++) {
      let freeEnd = start;
      while (freeEnd < stretch.length && !used[freeEnd]) freeEnd++;
      // Only look for sets longer than the best one so far, so the leftmost of equally long ones wins.
      for (let end = freeEnd; end - start >= 3 && end - start > bestLength; end--) {
        if (!validateSet(stretch.slice(start, end), okey)) continue;
        bestStart = start;
        bestLength = end - start;
      }
    }
    if (bestLength === 0) return sets;
    used.fill(true, bestStart, bestStart + bestLength);
    sets.push(stretch.slice(bestStart, bestStart + bestLength));
  }
}

export const laidOpenPoints = (rack: RackSlots, okey: Okey): number =>
  laidValidGroups(rack, okey).reduce((sum, tiles) => sum + setPoints(tiles, okey), 0);
