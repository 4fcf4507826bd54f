import { naturalPairs, splitWilds } from '../../tilekit/rules/pairs';
import { DISPLAY_COLORS, isWild, playedFace, type Tile, type TileFace } from '../../tilekit/rules/tiles';
import { adjacentGroups, type RackSlots } from './tiles';

/** Tiles laid on the table. */
export interface Meld {
  id: string;
  ownerIndex: number;
  /** "seri" is a run or a group, "cift" one pair. */
  kind: MeldKind;
  /** From left to right as they lie. */
  tiles: Tile[];
}

export type MeldKind = 'seri' | 'cift';

export interface OpeningCheck {
  ok: boolean;
  points: number;
  pairs: boolean;
  /** The text for the player; only when not ok. */
  reason?: string;
}

type Okey = TileFace | null;

// Players read these numbers in words: in rulesText.ts, and in the guide (src/guides/okey101).
export const OPEN_POINTS = 101;
export const PAIR_OPEN_COUNT = 5;
export const RUN_MAX = 13;

/** The faces under which the tiles play that are not wild, and how many wild ones stand beside them. */
function readFaces(tiles: readonly Tile[], okey: Okey): { faces: TileFace[]; wilds: number } {
  const faces: TileFace[] = [];
  for (const tile of tiles) if (!isWild(tile, okey)) faces.push(playedFace(tile, okey));
  return { faces, wilds: tiles.length - faces.length };
}

const oneValueEachColor = (faces: readonly TileFace[]): boolean =>
  faces.every((face, i) => face.value === faces[0].value && faces.findIndex((f) => f.color === face.color) === i);

const isGroup = (faces: readonly TileFace[], wilds: number): boolean => {
  const count = faces.length + wilds;
  return (count === 3 || count === 4) && oneValueEachColor(faces);
};

/** The lowest and highest value of the run that these faces and wild tiles make, or null. */
function runEnds(faces: readonly TileFace[], wilds: number): { low: number; high: number } | null {
  const count = faces.length + wilds;
  if (count < 3 || count > RUN_MAX || faces.length === 0) return null;

  let low = 14;
  let high = 0;
  let seen = 0;
  for (const { color, value } of faces) {
    if (color !== faces[0].color || value < 1 || value > 13 || seen & (1 << value)) return null;
    seen |= 1 << value;
    if (value < low) low = value;
    if (value > high) high = value;
  }
  const spare = wilds - (high - low + 1 - faces.length);
  if (spare < 0) return null;

  // Wild tiles left over are worth more on top, so they go below only when 13 is reached.
  const above = Math.min(spare, 13 - high);
  return { low: low - (spare - above), high: high + above };
}

/** The values that a run of these faces and wild tiles occupies, low to high, or null when they form none. */
export function runValues(faces: readonly TileFace[], wilds: number): number[] | null {
  const run = runEnds(faces, wilds);
  return run && Array.from({ length: run.high - run.low + 1 }, (_, i) => run.low + i);
}

/** Whether the tiles form a run or a group, in whatever order. */
export function validateSet(tiles: readonly Tile[], okey: Okey): boolean {
  if (tiles.length < 3) return false;
  const { faces, wilds } = readFaces(tiles, okey);
  return faces.length === 0 || isGroup(faces, wilds) || runEnds(faces, wilds) !== null;
}

/** Points of the tiles as a set; a wild tile counts what it stands for. */
export function setPoints(tiles: readonly Tile[], okey: Okey): number {
  const { faces, wilds } = readFaces(tiles, okey);
  if (faces.length === 0) return 0;
  if (isGroup(faces, wilds)) return faces[0].value * tiles.length;
  const run = runEnds(faces, wilds);
  return run ? ((run.low + run.high) * (run.high - run.low + 1)) / 2 : 0;
}

const colorPlace = (face: TileFace) => DISPLAY_COLORS.indexOf(face.color);

/** Group order, or value order with wild tiles in the gaps. */
export function orderMeldTiles(tiles: readonly Tile[], okey: Okey): Tile[] {
  const { naturals, wilds } = splitWilds(tiles, okey);
  if (naturals.length === 0) return [...tiles];
  const face = (tile: Tile) => playedFace(tile, okey);

  if (oneValueEachColor(naturals.map(face))) {
    return [...naturals.sort((a, b) => colorPlace(face(a)) - colorPlace(face(b))), ...wilds];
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

/** The order in which a set lies on the table: a run from its low end, each wild tile in the place it stands for. */
export function normalizeSetTilesOrder(tiles: readonly Tile[], okey: Okey): Tile[] {
  const { naturals, wilds } = splitWilds(tiles, okey);
  const values = runValues(
    naturals.map((tile) => playedFace(tile, okey)),
    wilds.length,
  );
  if (!values) return orderMeldTiles(tiles, okey);
  return values.map((value) => naturals.find((tile) => playedFace(tile, okey).value === value) ?? wilds.shift()!);
}

/** The laid set with the new tiles in it, or null when they don't fit. A wild tile makes room and moves to an end. */
export function attachTilesToSet(laid: readonly Tile[], added: readonly Tile[], okey: Okey): Tile[] | null {
  const joined = [...laid, ...added];
  if (added.length === 0 || !validateSet(joined, okey) || !validateSet(laid, okey)) return null;
  return normalizeSetTilesOrder(joined, okey);
}

export const canAttachToMeld = (laid: readonly Tile[], added: readonly Tile[], okey: Okey): boolean =>
  attachTilesToSet(laid, added, okey) !== null;

/** Whether all the tiles split into pairs, at least `minimum` of them. */
export function validatePairs(tiles: readonly Tile[], okey: Okey, minimum: number): boolean {
  if (tiles.length % 2 !== 0 || tiles.length < 2 * Math.max(1, minimum)) return false;
  const { singles, wilds } = naturalPairs(tiles, okey);
  return singles.length <= wilds.length;
}

/** Whether a player may lay these melds: the first time they must be worth enough, later they must fit the opening. */
export function evaluateOpening(
  melds: readonly Tile[][],
  okey: Okey,
  opened: boolean,
  openedWithPairs: boolean,
): OpeningCheck {
  if (melds.length === 0) return { ok: false, points: 0, pairs: false, reason: 'Açılacak per yok' };

  const isPairs = (tiles: Tile[]) => tiles.length === 2 || (!validateSet(tiles, okey) && validatePairs(tiles, okey, 1));
  if (melds.some(isPairs)) {
    const refused = (reason: string) => ({ ok: false, points: 0, pairs: true, reason });
    if (!melds.every(isPairs)) return refused('Çift ve seri aynı anda açılamaz');
    if (opened && !openedWithPairs) return refused('Seriden açtın; çift indiremezsin');
    const needed = opened ? 1 : PAIR_OPEN_COUNT;
    if (melds.every((tiles) => validatePairs(tiles, okey, 1)) && validatePairs(melds.flat(), okey, needed)) {
      return { ok: true, points: 0, pairs: true };
    }
    return refused(opened ? 'Geçersiz çift' : `Çift açılış: en az ${PAIR_OPEN_COUNT} çift gerekir`);
  }

  if (!melds.every((tiles) => validateSet(tiles, okey))) {
    return { ok: false, points: 0, pairs: false, reason: 'Geçersiz seri/per' };
  }
  const points = melds.reduce((sum, tiles) => sum + setPoints(tiles, okey), 0);
  if (opened || points >= OPEN_POINTS) return { ok: true, points, pairs: false };
  return { ok: false, points, pairs: false, reason: `Açılış için en az ${OPEN_POINTS} puan gerekir (${points})` };
}

/** The sets that stand side by side on a rack. */
export const laidValidGroups = (rack: RackSlots, okey: Okey): Tile[][] =>
  adjacentGroups(rack).flatMap((stretch) => (validateSet(stretch, okey) ? [stretch] : cutSets(stretch, okey)));

/** Cuts the longest set out of a stretch, then the longest out of what is left of it, and so on. */
function cutSets(stretch: readonly Tile[], okey: Okey): Tile[][] {
  const used = stretch.map(() => false);
  const sets: Tile[][] = [];
  for (;;) {
    let from = 0;
    let length = 0;
    for (let start = 0; start < stretch.length; start++) {
      let free = start;
      while (free < stretch.length && !used[free]) free++;
      // Only a longer set than the one held is of interest: on equal length the leftmost stays.
      for (let end = free; end - start >= 3 && end - start > length; end--) {
        if (!validateSet(stretch.slice(start, end), okey)) continue;
        from = start;
        length = end - start;
      }
    }
    if (length === 0) return sets;
    used.fill(true, from, from + length);
    sets.push(stretch.slice(from, from + length));
  }
}

export const laidOpenPoints = (rack: RackSlots, okey: Okey): number =>
  laidValidGroups(rack, okey).reduce((sum, tiles) => sum + setPoints(tiles, okey), 0);
