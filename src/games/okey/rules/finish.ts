import { extractIdenticalPairs } from '../../tilekit/rules/pairs';
import { type ColorAndValue, isWild, type Tile } from '../../tilekit/rules/tiles';
import { bestCover } from './cover';
import { orderOkeyGroup } from './groups';

type Okey = ColorAndValue | null;

export type FinishKind = 'normal' | 'okey' | 'pairs' | 'pairsOkey';

export const OKEY_FINISH_LABEL: Record<FinishKind, string> = {
  normal: 'Eli bitirdi',
  okey: 'Okey atarak bitirdi',
  pairs: 'Çifte bitirdi',
  pairsOkey: 'Çifte okeyle bitirdi',
};

// If you change these points, also change the texts for players in rulesText.ts and in the guide (src/guides/okey).

/** Points that a finish takes from every other player. */
export const OKEY_POINTS: Record<FinishKind, number> = { normal: 2, okey: 4, pairs: 4, pairsOkey: 8 };

/** Hand size between turns. */
export const OKEY_HAND = 14;
/** Hand size after drawing. The seat that starts is dealt this many tiles. */
export const OKEY_HAND_MAX = OKEY_HAND + 1;
export const OKEY_PAIRS = OKEY_HAND / 2;

export type FinishCheck =
  | { ok: true; kind: FinishKind; groups: Tile[][] }
  | {
      ok: false;
      /** A text for the player. */
      reason: string;
      /**
       * Of the 14 tiles besides the chosen one, those left over when as many as possible are in groups. Empty if the
       * hand doesn't have 15 tiles or lacks the chosen one.
       */
      rest: Tile[];
    };

export function okeyFinishKind(byPairs: boolean, endsWithOkey: boolean): FinishKind {
  if (byPairs) return endsWithOkey ? 'pairsOkey' : 'pairs';
  return endsWithOkey ? 'okey' : 'normal';
}

/**
 * Checks whether the player can finish by laying this tile. If the other tiles form both pairs and groups, they count
 * as pairs.
 */
export function checkFinish(hand: readonly Tile[], tileId: string, okey: Okey): FinishCheck {
  const finishTile = hand.find((tile) => tile.id === tileId);
  if (!finishTile) return { ok: false, reason: 'Taş bulunamadı', rest: [] };
  if (hand.length !== OKEY_HAND_MAX) {
    return { ok: false, reason: 'Bitirmek için önce taş çekmelisin (elde 15 taş olmalı).', rest: [] };
  }
  const tiles = hand.filter((tile) => tile !== finishTile);
  const endsWithOkey = isWild(finishTile, okey);

  const { pairs } = extractIdenticalPairs(tiles, okey);
  if (pairs.length === OKEY_PAIRS) {
    return {
      ok: true,
      kind: okeyFinishKind(true, endsWithOkey),
      groups: pairs.map((pair) => orderOkeyGroup(pair, okey)),
    };
  }
  const { groups, rest } = bestCover(tiles, okey);
  if (rest.length === 0) return { ok: true, kind: okeyFinishKind(false, endsWithOkey), groups };
  const reason =
    pairs.length >= 5
      ? `Elin bitmedi: ${pairs.length} çiftin var, çifte bitmek için 7 çift gerekir. Grup olarak da ${rest.length} taş açıkta.`
      : `Elin bitmedi: ${rest.length} taş hiçbir seri ya da pere girmiyor.`;
  return { ok: false, reason, rest };
}

/** Returns the tile in the hand with the same face as the indicator. */
export const indicatorTwin = (hand: readonly Tile[], indicator: Tile): Tile | null =>
  hand.find(
    (tile) =>
      !tile.isFalseOkey && tile.id !== indicator.id && tile.color === indicator.color && tile.value === indicator.value,
  ) ?? null;
