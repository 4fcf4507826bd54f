import type { Tile, TileFace } from '../../tilekit/rules/tiles';
import { tilePoints } from './tiles';

/** How a hand was finished. "kafa" is opening and finishing in one turn. */
export type FinishKind = 'normal' | 'kafa' | 'pairs' | 'okey' | 'okeyKafa' | 'pairsOkey';

/** What a hand's scoring reads of a player. */
export interface ScoredPlayer {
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

// Players read these numbers in words: in rulesText.ts, and in the guide (src/guides/okey101).

/** The finisher's change, the multiplier of a player who has opened, and the price of not having opened. */
const FINISH_RULES: Record<FinishKind, { win: number; openedMul: number; closed: number }> = {
  normal: { win: -101, openedMul: 1, closed: 202 },
  kafa: { win: -202, openedMul: 1, closed: 404 },
  pairs: { win: -202, openedMul: 2, closed: 404 },
  okey: { win: -202, openedMul: 2, closed: 404 },
  okeyKafa: { win: -404, openedMul: 2, closed: 808 },
  pairsOkey: { win: -404, openedMul: 4, closed: 808 },
};

const STOCK_OUT_CLOSED = 202;

export const handPenalty = (rack: ScoredPlayer['rack'], okey: TileFace | null): number =>
  rack.reduce((sum, tile) => sum + (tile ? tilePoints(tile, okey) : 0), 0);

/** `openedBefore`: the finisher had opened in an earlier turn of this hand. */
export const isKafaFinish = (openedBefore: boolean, finished: boolean): boolean => finished && !openedBefore;

export function resolveFinishKind(finish: { discardedOkey: boolean; kafa: boolean; pairs: boolean }): FinishKind {
  if (finish.pairs) return finish.discardedOkey ? 'pairsOkey' : 'pairs';
  if (finish.discardedOkey) return finish.kafa ? 'okeyKafa' : 'okey';
  return finish.kafa ? 'kafa' : 'normal';
}

/** Score changes of a finished hand, one a player. Scores are penalties: the lowest total is best. */
export function roundPenalties(
  players: readonly ScoredPlayer[],
  finisher: number,
  kind: FinishKind,
  okey: TileFace | null,
): number[] {
  const { win, openedMul, closed } = FINISH_RULES[kind];
  return players.map((player, seat) => {
    if (seat === finisher) return win;
    if (!player.opened) return closed;
    return handPenalty(player.rack, okey) * (player.openedWithPairs ? Math.max(2, openedMul) : openedMul);
  });
}

/** Score changes of a hand that ended because the stock ran out. */
export const drawPenalties = (players: readonly ScoredPlayer[], okey: TileFace | null): number[] =>
  players.map((player) => {
    if (!player.opened) return STOCK_OUT_CLOSED;
    return handPenalty(player.rack, okey) * (player.openedWithPairs ? 2 : 1);
  });
