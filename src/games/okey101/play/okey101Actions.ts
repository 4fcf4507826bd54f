/*
 * Builds the store's actions for a 101 table. An action reads the current game from the store, and
 * the game's online flag decides the path: on the phone, a move computes a new record that is
 * written back, while online the matching function gets the store and handles the move. Laying out
 * and recalling melds work on the phone's record in both cases. Timeouts, bots, rack order and
 * saved games are delegated to functions that take the store or its state.
 */
import type { ActionResult, SavedGameStoreActions, Store } from '../../../core/store/storeTypes';
import type { ArrangeMode } from '../../tilekit/rules/tiles';
import type { ArrangedRack } from '../rules/rack';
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
import { get101Game } from './record';
import { discardSavedGame, loadSavedGame, reorderMyRack, resumeSavedGame, saveOkey101, sortMyRack } from './savedGame';
import {
  adoptAbandonedSeats,
  dealNextRound,
  forceTimeoutTurn,
  runBotTurnIfNeeded,
  type ServiceTablePlayer,
  wakeBotsAfterMove,
} from './turns';

/** The actions at a 101 table. The player is at seat 0. A move that the rules refuse changes nothing. */
export interface Okey101PlayActions {
  /** `slot` is the rack slot where the tile was dropped. */
  drawFromStock(slot?: number): boolean;
  /**
   * The drawn tile is then owed: the turn can't end with a discard until the tile is on the table
   * or has been returned.
   */
  drawFromDiscard(slot?: number): ActionResult;
  returnDiscardDraw(): ActionResult;
  discardTile(tileId: string): ActionResult;

  openLaidSeries(): ActionResult;
  openLaidPairs(): ActionResult;
  openSelected(kind: 'seri' | 'cift', tileIds: string[]): ActionResult;
  recallPending(): void;
  /**
   * Moves pending melds to the table. If there are none and the player has opened, it adds fitting
   * tiles from the rack instead: those in `tileIds`, or as many as fit while keeping one to throw.
   */
  processPending(tileIds?: string[]): ActionResult;
  attachToMeld(meldId: string, tileIds: string[]): ActionResult;

  forceTimeoutTurn(): void;
  runBotTurnIfNeeded(): void;
  startNextRound(): boolean;
  adoptAbandonedSeats(players: ServiceTablePlayer[]): void;

  sortMyRack(mode: ArrangeMode): ArrangedRack | null;
  reorderMyRack(from: number, to: number): void;
}

export function createOkey101Actions(store: Store): Okey101PlayActions & SavedGameStoreActions {
  const { getState: get, setState: set } = store;
  // Evaluated at each call, because the actions are created once while games come and go. Without
  // a game this is false, and the move on the phone then gives the refusal.
  const isOnline = () => get101Game(get())?.online === true;
  // Writes to the store only if the move was accepted. A refusal is passed on with its reason.
  const applyMove = (move: MoveResult): ActionResult => {
    if (!move.ok) return move;
    set({ game: move.game });
    return { ok: true };
  };

  return {
    drawFromStock: (slot) => {
      if (isOnline()) return onlineDrawStock(store, slot);
      // This draw gives a record or null instead of a MoveResult, so it can't go through
      // applyMove, and the caller gets no reason.
      const game = drawFromStock(get101Game(get()), slot);
      if (game) set({ game });
      return game !== null;
    },
    drawFromDiscard: (slot) =>
      isOnline() ? onlineDrawDiscard(store, slot) : applyMove(drawFromDiscard(get101Game(get()), slot)),
    returnDiscardDraw: () => (isOnline() ? onlineReturn(store) : applyMove(returnDiscardDraw(get101Game(get())))),
    discardTile: (tileId) => {
      if (isOnline()) return onlineDiscard(store, tileId);
      const result = applyMove(discardTile(get101Game(get()), tileId));
      // Must follow applyMove: the function receives only the store, so it can't see the discard
      // until the new record is there. After a refused discard the turn hasn't changed, and nobody
      // needs waking.
      if (result.ok) wakeBotsAfterMove(store);
      return result;
    },

    // Pending melds exist only on this phone, even in an online game.
    openLaidSeries: () => applyMove(openLaidSeries(get101Game(get()))),
    openLaidPairs: () => applyMove(openLaidPairs(get101Game(get()))),
    openSelected: (kind, tileIds) => applyMove(openSelected(get101Game(get()), kind, tileIds)),
    recallPending: () => {
      const game = get101Game(get());
      // With no pending melds the store isn't touched, so its subscribers aren't notified for
      // nothing.
      if (game?.pendingMelds.length) set({ game: recallPending(game) });
    },
    processPending: (tileIds) =>
      isOnline() ? onlineProcess(store, tileIds) : applyMove(processPending(get101Game(get()), tileIds)),
    attachToMeld: (meldId, tileIds) =>
      isOnline() ? onlineAttach(store, meldId, tileIds) : applyMove(attachToMeld(get101Game(get()), meldId, tileIds)),

    forceTimeoutTurn: () => forceTimeoutTurn(store),
    runBotTurnIfNeeded: () => runBotTurnIfNeeded(store),
    startNextRound: () => (isOnline() ? onlineNextRound() : dealNextRound(store)),
    adoptAbandonedSeats: (players) => adoptAbandonedSeats(store, players),

    sortMyRack: (mode) => sortMyRack(store, mode),
    reorderMyRack: (from, to) => reorderMyRack(store, from, to),

    saveGameSnapshot: () => saveOkey101(get()),
    loadSavedGame: () => loadSavedGame(store),
    resumeSavedGame: () => resumeSavedGame(store),
    discardSavedGame: () => discardSavedGame(store),
  };
}
