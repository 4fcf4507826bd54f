import type { ActionResult, AppGet, AppSet } from '../../../core/storeTypes';
import type { ArrangeMode, Arrangement } from '../rules/rack';
import type { SavedGameInfo } from './snapshot';

/** A player as the service's table lists it, bots included. */
export interface TablePlayer {
  id: string;
  name?: string;
  avatarUrl?: string;
  gender?: string;
  level?: number;
}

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

export declare function playSlice(set: AppSet, get: AppGet): PlayActions;
