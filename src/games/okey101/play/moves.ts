import { refuse, replaceAt } from '../../engine';
import type { Tile } from '../../tilekit/rules/tiles';
import type { Okey101Match } from '../rules/match';
import type { Meld } from '../rules/melds';
import { applyAction, type Okey101Action } from '../rules/steps';
import { emptyRack, filledTiles, putTile, type RackSlots, toRackSlots } from '../rules/tiles';
import type { GameRecord, Okey101SeatState } from './record';

/** The result of a move: the game record after it, or the reason why it was refused. A refused move changes nothing. */
export type MoveResult = { ok: true; game: GameRecord } | { ok: false; reason: string };

export const accept = (game: GameRecord): MoveResult => ({ ok: true, game });

export const isHandRunning = (game: GameRecord | null): game is GameRecord => game?.phase === 'playing';

/** Runs `move` if it is the player's turn. */
export function ifMyTurn(
  game: GameRecord | null,
  move: (game: GameRecord, me: Okey101SeatState) => MoveResult,
): MoveResult {
  if (!isHandRunning(game)) return refuse('Oyun yok');
  return game.turnIndex === 0 ? move(game, game.players[0]) : refuse('Sıra sende değil');
}

export const withSeatChanges = (game: GameRecord, seat: number, changes: Partial<Okey101SeatState>): GameRecord => ({
  ...game,
  players: replaceAt(game.players, seat, { ...game.players[seat], ...changes }),
});

export const hasTile = (rack: RackSlots, tileId: string) => rack.some((tile) => tile?.id === tileId);

export const tilesInMelds = (melds: Meld[]): Tile[] => melds.flatMap((meld) => meld.tiles);

/** Converts the record to a match for the rules, where tiles in pending melds still belong to the hand. */
export const toRulesMatch = (game: GameRecord): Okey101Match => ({
  ...game,
  seq: 0,
  phase: 'playing',
  tableName: '',
  starter: game.starterIndex ?? 0,
  turn: game.turnIndex,
  drawn: game.drawnThisTurn,
  players: game.players.map(({ user, rack, botSkill, ...player }, seat) => ({
    level: 1,
    isVip: false,
    ...user,
    ...player,
    skill: botSkill,
    hand: seat === 0 ? [...filledTiles(rack), ...tilesInMelds(game.pendingMelds)] : filledTiles(rack),
  })),
  indicator: game.indicator!,
  okey: game.okeyTile!,
  melds: game.tableMelds,
  meldSeq: 1,
  owedTileId: game.discardDrawTileId,
  winnerSeat: null,
  roundDeltas: null,
  matchOver: false,
});

/**
 * Applies an action of a seat according to the rules. A tile that the player draws goes to `slot` on the rack if that
 * is free.
 */
export function playAction(game: GameRecord | null, seat: number, action: Okey101Action, slot?: number): MoveResult {
  if (!isHandRunning(game)) return refuse('Oyun yok');
  const match = toRulesMatch(game);
  const step = applyAction(match, seat, action);
  if (!step.ok) return step;
  const played = recordOf(step.state, match, game, slot);
  return accept(seat === 0 ? { ...played, isLate: false } : played);
}

/** Returns the record after an action that has turned the match `before` into `match`. */
function recordOf(match: Okey101Match, before: Okey101Match, game: GameRecord, slot?: number): GameRecord {
  const now = Date.now();
  const oldMelds = match.melds.slice(0, before.melds.length);
  const newMelds = match.melds
    .slice(before.melds.length)
    // The player's melds stay as they were laid out.
    .map((meld, i) => game.pendingMelds[i] ?? { ...meld, id: `bot-${meld.ownerIndex}-${now}-${i}` });
  const pendingMelds = newMelds.length > 0 ? [] : game.pendingMelds;

  const players = game.players.map((player, seat): Okey101SeatState => {
    const after = match.players[seat];
    if (after === before.players[seat]) return player;
    const { hand, score, opened, openedPoints, openedWithPairs, openedTurn } = after;
    const rack = seat === 0 ? rackFromHand(hand, pendingMelds, player.rack, slot) : toRackSlots(hand);
    return {
      ...player,
      rack,
      score: game.online ? player.score : score,
      opened,
      openedPoints,
      openedWithPairs,
      openedTurn,
    };
  });
  const played: GameRecord = {
    ...game,
    players,
    stock: match.stock,
    stockCount: match.stock.length,
    discard: match.discard,
    lastDiscardBySeat: match.lastDiscardBySeat,
    tableMelds: newMelds.length > 0 ? [...oldMelds, ...newMelds] : match.melds,
    pendingMelds,
    turnIndex: match.turn,
    turnSeq: match.turnSeq,
    drawnThisTurn: match.drawn,
    discardDrawTileId: match.owedTileId,
  };
  // In an online game the service decides how a hand ends. Its next view shows the result.
  if (match.phase === 'playing' || game.online) return played;
  return {
    ...played,
    phase: 'finished',
    winnerId: winnerIdForSeat(players, match.winnerSeat),
    finishKind: match.finishKind,
    roundDeltas: match.roundDeltas ?? undefined,
    matchOver: match.matchOver,
  };
}

/** Returns the `winnerId` of a seat. The player is always "me". */
export function winnerIdForSeat(players: Okey101SeatState[], seat: number | null): string | null {
  if (seat === null) return null;
  return seat === 0 ? 'me' : players[seat].user.id;
}

/**
 * Returns the player's rack without the tiles in pending melds. Tiles that were on the rack stay in their slots, and a
 * new one goes to `slot` if that is free.
 */
export function rackFromHand(
  hand: readonly Tile[],
  pendingMelds: Meld[],
  before: readonly ({ id: string } | null)[],
  slot?: number,
): RackSlots {
  const pendingIds = new Set(tilesInMelds(pendingMelds).map((tile) => tile.id));
  const tilesById = new Map(hand.filter((tile) => !pendingIds.has(tile.id)).map((tile) => [tile.id, tile]));
  let rack = emptyRack();
  before.slice(0, rack.length).forEach((previousTile, at) => {
    const tile = previousTile && tilesById.get(previousTile.id);
    if (!tile) return;
    rack[at] = tile;
    tilesById.delete(tile.id);
  });
  for (const tile of tilesById.values()) rack = putTile(rack, tile, slot);
  return rack;
}
