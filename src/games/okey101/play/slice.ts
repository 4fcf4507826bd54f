/*
 * Builds the store's actions for a 101 table and sends each one to the right place. Most moves
 * have two paths: in an online game they go to the functions in `online.ts`, otherwise a rule
 * function works out a new game record, which is then put into the store. Actions on pending melds
 * change only the local record until `processPending`. Turn timing, rack order and saved games are
 * passed on without a check for online play here.
 */
import type { ActionResult, SavedGameActions, Store } from '../../../core/store/storeTypes';
import type { ArrangeMode } from '../../tilekit/rules/tiles';
import type { Arrangement } from '../rules/rack';
import { discardTile, drawFromDiscard, drawFromStock, returnDiscardDraw } from './draws';
import type { MoveResult } from './moves';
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
import { game101 } from './record';
import { discardSavedGame, loadSavedGame, reorderMyRack, resumeSavedGame, saveGame, sortMyRack } from './savedGame';
import {
  adoptAbandonedSeats,
  dealNextRound,
  forceTimeoutTurn,
  runBotTurnIfNeeded,
  type TablePlayer,
  wakeAfterMove,
} from './turns';

/** The actions at a 101 table. All moves are made for seat 0, and a refused move changes nothing. */
export interface PlayActions {
  /** `slot` is the rack slot where the tile was dropped. */
  drawFromStock(slot?: number): boolean;
  /**
   * Unlike a draw from the stock, this returns an `ActionResult`, so a refusal can be passed on to
   * the caller.
   */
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
}

/**
 * The returned actions keep no game of their own. Each one reads the store when it's called, so
 * they stay valid when the game changes.
 */
export function playSlice(store: Store): PlayActions & SavedGameActions {
  const { getState: get, setState: set } = store;
  // Without a 101 game this is false, so the call takes the local path and the rule functions have
  // to handle the missing game.
  const online = () => game101(get())?.online === true;
  // Takes a move that has already been worked out. A refusal is returned as it is and the store
  // stays untouched. A success replaces the whole game in one update, and the caller gets only `{
  // ok: true }`, without the game.
  const play = (move: MoveResult): ActionResult => {
    if (!move.ok) return move;
    set({ game: move.game });
    return { ok: true };
  };

  return {
    drawFromStock: (slot) => {
      if (online()) return onlineDrawStock(store, slot);
      // This function returns a game or null instead of a `MoveResult`, so it can't go through
      // `play`.
      const game = drawFromStock(game101(get()), slot);
      if (game) set({ game });
      return game !== null;
    },
    drawFromDiscard: (slot) =>
      online() ? onlineDrawDiscard(store, slot) : play(drawFromDiscard(game101(get()), slot)),
    returnDiscardDraw: () => (online() ? onlineReturn(store) : play(returnDiscardDraw(game101(get())))),
    discardTile: (tileId) => {
      if (online()) return onlineDiscard(store, tileId);
      const thrown = play(discardTile(game101(get()), tileId));
      // `wakeAfterMove` gets the store and not the game, so the discard must already be stored at
      // this point. A refused discard wakes nothing.
      if (thrown.ok) wakeAfterMove(store);
      return thrown;
    },

    // Pending melds exist only on this phone, even in an online game.
    openLaidSeries: () => play(openLaidSeries(game101(get()))),
    openLaidPairs: () => play(openLaidPairs(game101(get()))),
    openSelected: (kind, tileIds) => play(openSelected(game101(get()), kind, tileIds)),
    recallPending: () => {
      const game = game101(get());
      // With nothing to recall, the store isn't updated, so its subscribers aren't notified for
      // nothing.
      if (game?.pendingMelds.length) set({ game: recallPending(game) });
    },
    processPending: (tileIds) =>
      online() ? onlineProcess(store, tileIds) : play(processPending(game101(get()), tileIds)),
    attachToMeld: (meldId, tileIds) =>
      online() ? onlineAttach(store, meldId, tileIds) : play(attachToMeld(game101(get()), meldId, tileIds)),

    // There is no check for online play here, so any difference for online games has to be made
    // inside these functions.
    forceTimeoutTurn: () => forceTimeoutTurn(store),
    runBotTurnIfNeeded: () => runBotTurnIfNeeded(store),
    startNextRound: () => (online() ? onlineNextRound() : dealNextRound(store)),
    adoptAbandonedSeats: (players) => adoptAbandonedSeats(store, players),

    sortMyRack: (mode) => sortMyRack(store, mode),
    reorderMyRack: (from, to) => reorderMyRack(store, from, to),

    // Saving gets the state as it is at the time of the call, while the three actions below get
    // the store itself.
    saveGameSnapshot: () => saveGame(get()),
    loadSavedGame: () => loadSavedGame(store),
    resumeSavedGame: () => resumeSavedGame(store),
    discardSavedGame: () => discardSavedGame(store),
  };
}
