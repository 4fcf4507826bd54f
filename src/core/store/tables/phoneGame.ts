import type { GameKey } from '../../catalog';
import type { CurrentGame } from '../currentGame';
import type { Table, User } from '../records';

/** The match that a lobby starts. */
export interface LobbyMatchSetup extends Pick<CurrentGame, 'stake' | 'maxRounds' | 'mode'> {
  table: Table;
  /** The four players in turn order, the local one first. */
  seated: User[];
  /** Play on the game server, and on the phone only if the server can't be reached or has no such match. */
  online: boolean;
  /**
   * The match had begun before this phone joined it. It may be running on the service, even if the player's only
   * opponents are bots by now.
   */
  isUnderWay: boolean;
}

/**
 * The functions that the app needs from a game that a phone can play itself. The game's code may load only when its
 * first match begins.
 */
export interface PhoneMatchActions {
  /** Starts a match and writes it into the store's `game`. */
  start(match: LobbyMatchSetup): void;
  /**
   * Ends any match or connection on this phone and gives up the seat on the game server. The caller replaces the
   * store's `game`.
   */
  leave(): void;
  /** Stops the match and saves it on the phone, to be resumed later. Returns false if this match can't be saved. */
  suspend(): boolean;
}

/**
 * The tile games that this app can play. If one is missing, its matches can't be started, so players don't pay a stake
 * for a match that never begins.
 */
export type PhoneMatchActionsByGame = Partial<Record<GameKey, PhoneMatchActions>>;
