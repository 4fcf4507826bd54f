import type { ColorAndValue, Tile } from '../../tilekit/rules/tiles';
import { tilePoints } from './tiles';

/** How a hand was finished. "kafa" means opening with runs or groups and finishing in the same turn. */
export type FinishKind = 'normal' | 'kafa' | 'pairs' | 'okey' | 'okeyKafa' | 'pairsOkey';

/** The fields of a player that the score of a hand depends on. */
export interface PlayerToScore {
  opened: boolean;
  openedWithPairs: boolean;
  rack: readonly (Tile | null)[];
}

export const FINISH_LABEL: Record<FinishKind, string> = {
  normal: 'Normal bitiş',
  kafa: 'Kafa',
  pairs: 'Çiftten bitiş',
  okey: 'Okey ile bitiş',
  okeyKafa: 'Okey kafa',
  pairsOkey: 'Çiftten okey',
};

// The rules text (rulesText.ts) and the guide (src/guides/okey101) repeat these numbers. Change them there too.

/**
 * For each kind of finish: the finisher's score change, the minimum factor for the tiles left to players who have
 * opened, and the penalty for players who haven't.
 */
const FINISH_RULES: Record<FinishKind, { win: number; openedMul: number; closed: number }> = {
  normal: { win: -101, openedMul: 1, closed: 202 },
  kafa: { win: -202, openedMul: 1, closed: 404 },
  pairs: { win: -202, openedMul: 2, closed: 404 },
  okey: { win: -202, openedMul: 2, closed: 404 },
  okeyKafa: { win: -404, openedMul: 2, closed: 808 },
  pairsOkey: { win: -404, openedMul: 4, closed: 808 },
};

const STOCK_OUT_CLOSED_PENALTY = 202;

export const handPenalty = (rack: PlayerToScore['rack'], okey: ColorAndValue | null): number =>
  rack.reduce((sum, tile) => sum + (tile ? tilePoints(tile, okey) : 0), 0);

/**
 * Whether the finisher opened and finished in the same turn. `openedBefore` means that they had opened in an earlier
 * one.
 */
export const isKafaFinish = (openedBefore: boolean, finished: boolean): boolean => finished && !openedBefore;

export function resolveFinishKind(finish: { discardedOkey: boolean; kafa: boolean; pairs: boolean }): FinishKind {
  if (finish.pairs) return finish.discardedOkey ? 'pairsOkey' : 'pairs';
  if (finish.discardedOkey) return finish.kafa ? 'okeyKafa' : 'okey';
  return finish.kafa ? 'kafa' : 'normal';
}

/** Returns each player's score change for a finished hand. Scores are penalties, so the lowest total is best. */
export function roundPenalties(
  players: readonly PlayerToScore[],
  finisher: number,
  kind: FinishKind,
  okey: ColorAndValue | null,
): number[] {
  const { win, openedMul, closed } = FINISH_RULES[kind];
  return players.map((player, seat) => {
    if (seat === finisher) return win;
    if (!player.opened) return closed;
    return handPenalty(player.rack, okey) * (player.openedWithPairs ? Math.max(2, openedMul) : openedMul);
  });
}

/** Returns each player's score change for a hand that ended because the stock ran out. */
export const drawPenalties = (players: readonly PlayerToScore[], okey: ColorAndValue | null): number[] =>
  players.map((player) => {
    if (!player.opened) return STOCK_OUT_CLOSED_PENALTY;
    return handPenalty(player.rack, okey) * (player.openedWithPairs ? 2 : 1);
  });
