import type { GameKey } from '../../catalog';
import type { CurrentGame } from '../currentGame';
import type { Table, User } from '../records';

/** The match that a lobby starts. */
export interface LobbyMatchSetup extends Pick<CurrentGame, 'stake' | 'maxRounds' | 'mode'> {
  table: Table;
  /** The four players in turn order, the local one first. */
  seated: User[];
  /** Play on the game server. If the match doesn't begin there, the phone may play it after all. */
  online: boolean;
  /**
   * The match had begun before this lobby could show its countdown. The service may run it, even if the player's only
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
  /** Ends a match on this phone, or leaves the one on the game server. The caller replaces the store's `game`. */
  leave(): void;
  /** Stops the match and saves it on the phone, to be resumed later. Returns false if this match can't be saved. */
  suspend(): boolean;
}

/** The tile games that this app can play. If one is missing, its matches can't be started. */
export type PhoneMatchActionsByGame = Partial<Record<GameKey, PhoneMatchActions>>;
