import type { ActionResult, AppGet, AppSet } from '../../../core/storeTypes';
import type { ArrangeMode, Arrangement } from '../rules/rack';
import { discardTile, drawFromDiscard, drawFromStock, returnDiscardDraw } from './draws';
import { leaveGame } from './leaving';
import { discardSavedGame, reorderMyRack, resumeSavedGame, saveGame, sortMyRack } from './life';
import type { MoveResult, Store } from './moves';
import {
  onlineAttach,
  onlineDiscard,
  onlineDrawDiscard,
  onlineDrawStock,
  onlineNextRound,
  onlineProcess,
  onlineReturn,
} from './online';
import { attachToMeld, openLaidPairs, openLaidSeries, openSelected, processPending, recallPending } from './opening';
import { readGameSnapshot, type SavedGameInfo, snapshotMeta } from './snapshot';
import { startGameFromLobby } from './start';
import {
  adoptAbandonedSeats,
  dealNextRound,
  forceTimeoutTurn,
  runBotTurnIfNeeded,
  type TablePlayer,
  wakeAfterMove,
} from './turns';

/** Everything the player can do at a 101 table. All of it acts for seat 0; a refused move changes nothing. */
export interface PlayActions {
  startGameFromLobby(options?: { fillBots?: boolean }): boolean;

  /** `slot` is the rack slot where the tile was dropped. */
  drawFromStock(slot?: number): boolean;
  drawFromDiscard(slot?: number): ActionResult;
  returnDiscardDraw(): ActionResult;
  discardTile(tileId: string): ActionResult;

  openLaidSeries(): ActionResult;
  openLaidPairs(): ActionResult;
  openSelected(kind: 'seri' | 'cift', tileIds: string[]): ActionResult;
  recallPending(): void;
  processPending(tileIds?: string[]): ActionResult;
  attachToMeld(meldId: string, tileIds: string[]): ActionResult;

  forceTimeoutTurn(): void;
  runBotTurnIfNeeded(): void;
  startNextRound(): boolean;
  adoptAbandonedSeats(players: TablePlayer[]): void;

  sortMyRack(mode: ArrangeMode): Arrangement | null;
  reorderMyRack(from: number, to: number): void;

  saveGameSnapshot(): Promise<void>;
  loadSavedGame(): Promise<SavedGameInfo | null>;
  resumeSavedGame(): Promise<boolean>;
  discardSavedGame(): Promise<void>;
  leaveGame(options?: { abandon?: boolean }): void;
}

export function playSlice(set: AppSet, get: AppGet): PlayActions {
  const store: Store = { get, set };
  const online = () => get().game?.online === true;
  const play = (move: MoveResult): ActionResult => {
    if (!move.ok) return move;
    set({ game: move.game });
    return { ok: true };
  };

  return {
    startGameFromLobby: (options) => startGameFromLobby(store, options?.fillBots),

    drawFromStock: (slot) => {
      if (online()) return onlineDrawStock(slot);
      const game = drawFromStock(get().game, slot);
      if (game) set({ game });
      return game !== null;
    },
    drawFromDiscard: (slot) => (online() ? onlineDrawDiscard(store, slot) : play(drawFromDiscard(get().game, slot))),
    returnDiscardDraw: () => (online() ? onlineReturn(store) : play(returnDiscardDraw(get().game))),
    discardTile: (tileId) => {
      if (online()) return onlineDiscard(store, tileId);
      const thrown = play(discardTile(get().game, tileId));
      if (thrown.ok) wakeAfterMove(store);
      return thrown;
    },

    // Melds that aren't played yet lie on this phone only, also in an online game.
    openLaidSeries: () => play(openLaidSeries(get().game)),
    openLaidPairs: () => play(openLaidPairs(get().game)),
    openSelected: (kind, tileIds) => play(openSelected(get().game, kind, tileIds)),
    recallPending: () => {
      const { game } = get();
      if (game?.pendingMelds.length) set({ game: recallPending(game) });
    },
    processPending: (tileIds) => (online() ? onlineProcess(store, tileIds) : play(processPending(get().game, tileIds))),
    attachToMeld: (meldId, tileIds) =>
      online() ? onlineAttach(store, meldId, tileIds) : play(attachToMeld(get().game, meldId, tileIds)),

    forceTimeoutTurn: () => forceTimeoutTurn(store),
    runBotTurnIfNeeded: () => runBotTurnIfNeeded(store),
    startNextRound: () => {
      if (!online()) return dealNextRound(store);
      onlineNextRound();
      return true;
    },
    adoptAbandonedSeats: (players) => adoptAbandonedSeats(store, players),

    sortMyRack: (mode) => sortMyRack(store, mode),
    reorderMyRack: (from, to) => reorderMyRack(store, from, to),

    saveGameSnapshot: () => saveGame(get()),
    loadSavedGame: async () => {
      const saved = await readGameSnapshot(get().user.id);
      return saved && snapshotMeta(saved);
    },
    resumeSavedGame: () => resumeSavedGame(store),
    discardSavedGame,
    leaveGame: (options) => leaveGame(store, options?.abandon === true),
  };
}
