import type { BotSkill } from '../../engine';
import { maxBy, tileUsefulness } from '../../tilekit/rules/bots';
import { naturalPairs, splitWilds } from '../../tilekit/rules/pairs';
import { type ColorAndValue, isWild, resolveFalseOkeyTile, type Tile } from '../../tilekit/rules/tiles';
import { bestMeldPack, createMeldSearch, type HandMeldPack } from './meldSearch';
import {
  attachTilesToSet,
  type MeldKind,
  normalizeSetTilesOrder,
  OPEN_POINTS,
  PAIR_OPEN_COUNT,
  setPoints,
} from './melds';
import { tilePoints } from './tiles';

type Okey = ColorAndValue | null;

export interface TurnPlan {
  /** The new melds, including tiles that the plan adds to them. */
  newMelds: Tile[][];
  /** The melds that were already on the table, in the same order, with the tiles that the plan adds to them. */
  tableMelds: Tile[][];
  /** The tiles left in the hand; always at least one. */
  remaining: Tile[];
  points: number;
  /** Whether the new melds are the first that the seat lays in this hand. */
  opens: boolean;
  /** Whether the new melds are pairs. */
  pairs: boolean;
  /** Whether the plan uses the tile from the discard pile. Always false for an easy bot. */
  owedUsed: boolean;
}

/**
 * Returns a number in [0, 1) that depends only on which tiles are given, not on their order. It varies how bots play,
 * but stays the same for the same tiles.
 */
export function rackNoise(tiles: readonly Tile[]): number {
  let hash = 7;
  for (const id of tiles.map((tile) => tile.id).sort()) {
    for (let i = 0; i < id.length; i++) hash = (hash * 31 + id.charCodeAt(i)) % 1_000_003;
  }
  return hash / 1_000_003;
}

export const simpleDiscard = (hand: readonly Tile[], okey: Okey): Tile =>
  maxBy(hand, (tile) => -tileUsefulness(tile, hand, okey));

export const botWantsDiscardTile = (hand: readonly Tile[], tile: Tile | null | undefined, okey: Okey): boolean =>
  !!tile && tileUsefulness(tile, [...hand, tile], okey) >= 12;

/**
 * Rates from 0 to 1 how close a tile is to forming a meld with one other tile of the list. An identical tile doesn't
 * help.
 */
export function linkStrength(tile: Tile, tiles: readonly Tile[], okey: Okey): number {
  if (isWild(tile, okey)) return 1;
  return strongestLink(resolveFalseOkeyTile(tile, okey), playedFaces(splitWilds(tiles, okey).naturals, okey));
}

const playedFaces = (tiles: readonly Tile[], okey: Okey): ColorAndValue[] =>
  tiles.map((tile) => resolveFalseOkeyTile(tile, okey));

/**
 * Returns the strongest link between a face and the others. `faces` may include the face itself, because identical
 * faces have no link.
 */
function strongestLink({ color, value }: ColorAndValue, faces: readonly ColorAndValue[]): number {
  let strongest = 0;
  for (const other of faces) {
    const difference = other.value - value;
    if (difference === 0) {
      if (other.color !== color) strongest = 0.8;
    } else if (difference >= -2 && difference <= 2 && other.color === color) {
      if (difference === 1 || difference === -1) return 1;
      if (strongest === 0) strongest = 0.6;
    }
  }
  return strongest;
}

/** Returns the runs and groups that a seat can lay now, or null. */
export function botTryOpen(hand: readonly Tile[], okey: Okey, opened: boolean): HandMeldPack | null {
  const pack = bestMeldPack(hand, okey, 1);
  if (pack.melds.length === 0 || (!opened && pack.points < OPEN_POINTS)) return null;
  return { ...pack, melds: pack.melds.map((tiles) => normalizeSetTilesOrder(tiles, okey)) };
}

/** Returns the pairs that a seat can lay now, or null. Wild tiles are used only for opening. */
export function botTryPairs(hand: readonly Tile[], okey: Okey, opened: boolean): Tile[][] | null {
  const { pairs, singles, wilds } = naturalPairs(hand, okey);
  const byPointsDescending = (a: Tile, b: Tile) => tilePoints(b, okey) - tilePoints(a, okey);
  pairs.sort(([a], [b]) => byPointsDescending(a, b));

  const missing = opened ? 0 : PAIR_OPEN_COUNT - pairs.length;
  if (missing > 0) {
    if (missing > Math.min(wilds.length, singles.length)) return null;
    singles.sort(byPointsDescending);
    for (let i = 0; i < missing; i++) pairs.push([singles[i], wilds[i]]);
  }
  while (hand.length - 2 * pairs.length < 1) pairs.pop();
  return pairs.length === 0 || (!opened && pairs.length < PAIR_OPEN_COUNT) ? null : pairs;
}

/** Plans what a bot lays and adds to melds in this turn, and whether it uses the tile from the discard pile. */
export function botPlanTurn(
  hand: readonly Tile[],
  okey: Okey,
  opened: boolean,
  table: readonly { kind: MeldKind; tiles: Tile[] }[],
  owedTileId: string | null | undefined,
  openedWithPairs = false,
  skill: BotSkill = 'hard',
): TurnPlan {
  let newMelds: Tile[][] = [];
  let remaining = [...hand];
  let pairs = false;

  if (hand.length > 1) {
    const series = botTryOpen(hand, okey, opened);
    const mayLayPairs = !series && (openedWithPairs || (!opened && skill === 'hard'));
    const pairsToLay = mayLayPairs ? botTryPairs(hand, okey, opened) : null;
    if (series) {
      newMelds = series.melds;
      remaining = series.remaining;
    } else if (pairsToLay) {
      newMelds = pairsToLay;
      remaining = without(hand, pairsToLay.flat());
      pairs = true;
    }
  }

  const tableMelds = table.map((meld) => [...meld.tiles]);
  const canLay = opened || newMelds.length > 0;
  const attachTo = (melds: Tile[][], tile: Tile, isAllowed: (i: number, joined: Tile[]) => boolean) =>
    melds.some((tiles, i) => {
      const joined = attachTilesToSet(tiles, [tile], okey);
      if (!joined || !isAllowed(i, joined)) return false;
      melds[i] = joined;
      return true;
    });
  const pointsOf = (melds: readonly Tile[][]) => melds.reduce((sum, tiles) => sum + setPoints(tiles, okey), 0);
  // Adding a low tile to a run can lower the values that its wild tiles stand for. The new melds must still be worth
  // enough to open.
  const stillOpens = (i: number, joined: Tile[]) =>
    opened || pointsOf(newMelds.map((tiles, at) => (at === i ? joined : tiles))) >= OPEN_POINTS;
  const takesTiles = (i: number) => table[i].kind !== 'cift' && table[i].tiles.length !== 2;
  const attach = (tile: Tile) => {
    if (!(!pairs && attachTo(newMelds, tile, stillOpens)) && !attachTo(tableMelds, tile, takesTiles)) return false;
    remaining = without(remaining, [tile]);
    return true;
  };

  const owed = remaining.find((tile) => tile.id === owedTileId);
  if (owed && canLay && remaining.length >= 2) attach(owed);

  if (canLay && (skill === 'hard' || (skill === 'medium' && rackNoise(hand) >= 0.85))) {
    for (let attached = true; attached && remaining.length > 1; ) {
      attached = false;
      const loose = splitWilds(remaining, okey).naturals;
      loose.sort((a, b) => tilePoints(b, okey) - tilePoints(a, okey));
      for (const tile of loose) if (remaining.length > 1 && attach(tile)) attached = true;
    }
  }

  return {
    newMelds,
    tableMelds,
    remaining,
    points: pairs ? 0 : pointsOf(newMelds),
    opens: newMelds.length > 0 && !opened,
    pairs,
    owedUsed:
      skill !== 'easy' &&
      hand.some((tile) => tile.id === owedTileId) &&
      !remaining.some((tile) => tile.id === owedTileId),
  };
}

const without = (tiles: readonly Tile[], removed: readonly Tile[]): Tile[] =>
  tiles.filter((tile) => !removed.includes(tile));

/** Returns the tile that a bot would throw. The hand must not be empty. */
export function botChooseDiscard(
  hand: readonly Tile[],
  okey: Okey,
  { opened, skill = 'hard' }: { opened: boolean; skill?: BotSkill },
): Tile {
  const { naturals } = splitWilds(hand, okey);
  if (naturals.length <= 1) return naturals[0] ?? hand[0];
  if (skill === 'easy' || (skill === 'medium' && rackNoise(hand) < 0.6)) return simpleDiscard(hand, okey);

  if (opened) return maxBy(naturals, (tile) => tilePoints(tile, okey) - 9 * linkStrength(tile, naturals, okey));

  return maxBy(firstOfEachFace(naturals, okey), closedHandScore(hand, okey));
}

const isSameFace = (one: ColorAndValue, other: ColorAndValue) => one.color === other.color && one.value === other.value;

function firstOfEachFace(tiles: readonly Tile[], okey: Okey): Tile[] {
  const faces = playedFaces(tiles, okey);
  return tiles.filter((_, i) => faces.findIndex((face) => isSameFace(face, faces[i])) === i);
}

/**
 * Returns a function that rates what is left of the hand after throwing a tile, for a seat that hasn't opened. The
 * rating mostly depends on the series or on the pairs, whichever are closer to opening.
 */
function closedHandScore(hand: readonly Tile[], okey: Okey): (thrown: Tile) => number {
  const search = createMeldSearch(hand, okey);
  const { pairs, singles, wilds } = naturalPairs(hand, okey);
  const singleFaces = playedFaces(singles, okey);

  return (thrown) => {
    const { points, loose, wildsLeft } = search.worthWithout(thrown);
    const faces = playedFaces(loose, okey);
    const linkPoints = faces.reduce((sum, face) => sum + strongestLink(face, faces) * face.value, 0);
    const seriesScore = points + 0.45 * linkPoints + 12 * wildsLeft;

    // Throwing a single leaves one single fewer. Breaking up a pair leaves one more.
    const thrownFace = resolveFalseOkeyTile(thrown, okey);
    const wasSingle = singleFaces.some((face) => isSameFace(face, thrownFace));
    const pairsLeft = pairs.length - (wasSingle ? 0 : 1);
    const singlesLeft = singles.length + (wasSingle ? -1 : 1);
    const pairsScore = (pairsLeft + Math.min(wilds.length, singlesLeft)) * (OPEN_POINTS / PAIR_OPEN_COUNT);

    return Math.max(seriesScore, pairsScore) + 0.05 * Math.min(seriesScore, pairsScore) - 0.01 * thrownFace.value;
  };
}
