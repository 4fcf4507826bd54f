import { replaceAt } from '../../engine';
import { nextSeat, prevSeat } from '../../tilekit/rules/deal';
import { isWild, type Tile } from '../../tilekit/rules/tiles';
import { drawPenalties, type FinishKind, isKafaFinish, resolveFinishKind, roundPenalties } from '../rules/penalties';
import { HAND_MAX, type RackSlots, rackCount } from '../rules/tiles';
import type { GameRecord, SeatRecord } from './record';

/** A move is a function from one game record to the next. What it refuses, it leaves as it was. */
export type MoveResult = { ok: true; game: GameRecord } | { ok: false; reason: string };

export const accept = (game: GameRecord): MoveResult => ({ ok: true, game });

export const isPlaying = (game: GameRecord | null): game is GameRecord => game?.phase === 'playing';

export const withSeat = (game: GameRecord, seat: number, changes: Partial<SeatRecord>): GameRecord => ({
  ...game,
  players: replaceAt(game.players, seat, { ...game.players[seat], ...changes }),
});

export const holds = (rack: RackSlots, tileId: string) => rack.some((tile) => tile?.id === tileId);

export const pendingTiles = (game: GameRecord): Tile[] => game.pendingMelds.flatMap((meld) => meld.tiles);

/** Once it lies on the table, the tile taken from the pile is owed no longer. */
export function settleOwed(game: GameRecord): GameRecord {
  const owed = game.discardDrawTileId;
  if (!owed || holds(game.players[0].rack, owed) || pendingTiles(game).some((tile) => tile.id === owed)) return game;
  return { ...game, discardDrawTileId: null };
}

/** The starter's dealt 22 tiles count as drawn, and so do tiles that already lie in front of the rack. */
export const hasDrawn = (game: GameRecord): boolean =>
  game.drawnThisTurn || rackCount(game.players[0].rack) + pendingTiles(game).length >= HAND_MAX;

/** Puts the owed tile back on top of the pile; `rack` is the seat's without it. The turn is as before the draw. */
export function giveBack(game: GameRecord, seat: number, tile: Tile, rack: RackSlots): GameRecord {
  return {
    ...withSeat(game, seat, { rack }),
    discard: [...game.discard, tile],
    lastDiscardBySeat: replaceAt(game.lastDiscardBySeat, prevSeat(seat), tile),
    drawnThisTurn: false,
    discardDrawTileId: null,
  };
}

/** Takes the pile's top tile out; the seat that drew it then owes it to the table. */
export function liftDiscard(game: GameRecord, seat: number): { game: GameRecord; tile: Tile } {
  const tile = game.discard.at(-1)!;
  return {
    tile,
    game: {
      ...game,
      discard: game.discard.slice(0, -1),
      lastDiscardBySeat: replaceAt(game.lastDiscardBySeat, prevSeat(seat), null),
      drawnThisTurn: true,
      discardDrawTileId: tile.id,
    },
  };
}

/** Takes the next tile out of the stock. An empty stock gives none, but the turn counts as drawn. */
export function liftStock(game: GameRecord): { game: GameRecord; tile: Tile | null } {
  const stock = game.stock.slice(0, -1);
  return {
    tile: game.stock.at(-1) ?? null,
    game: { ...game, stock, stockCount: stock.length, drawnThisTurn: true },
  };
}

export const passTurn = (game: GameRecord): GameRecord => ({
  ...game,
  turnIndex: nextSeat(game.turnIndex),
  turnSeq: (game.turnSeq ?? 0) + 1,
  drawnThisTurn: false,
  discardDrawTileId: null,
});

/**
 * Lays `tile`, already off the rack of `seat`, on the pile. With it the seat finishes, the hand runs out of tiles, or
 * the turn passes.
 */
export function settleDiscard(before: GameRecord, seat: number, tile: Tile): GameRecord {
  const game: GameRecord = {
    ...before,
    discard: [...before.discard, tile],
    lastDiscardBySeat: replaceAt(before.lastDiscardBySeat, seat, tile),
    discardDrawTileId: null,
  };
  const { opened, openedTurn, openedWithPairs, rack, user } = game.players[seat];
  const finished = opened && rackCount(rack) === 0;
  const stockOut = game.stock.length === 0;
  if (!finished && !stockOut) return passTurn(game);
  // The service decides how a hand ends; its next view tells.
  if (game.online) return game;
  if (!finished) return endHand(game, drawPenalties(game.players, game.okeyTile), null, null);

  const kind = resolveFinishKind({
    discardedOkey: isWild(tile, game.okeyTile),
    kafa: isKafaFinish(openedTurn !== (game.turnSeq ?? 0), true),
    pairs: openedWithPairs,
  });
  const deltas = roundPenalties(game.players, seat, kind, game.okeyTile);
  return endHand(game, deltas, kind, seat === 0 ? 'me' : user.id);
}

function endHand(
  game: GameRecord,
  deltas: number[],
  finishKind: FinishKind | null,
  winnerId: string | null,
): GameRecord {
  return {
    ...game,
    players: game.players.map((player, seat) => ({ ...player, score: player.score + deltas[seat] })),
    roundDeltas: deltas,
    finishKind,
    winnerId,
    phase: 'finished',
    matchOver: (game.round || 1) >= (game.maxRounds || 1),
  };
}
