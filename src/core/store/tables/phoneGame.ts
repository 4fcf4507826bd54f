import type { GameKey } from '../../catalog';
import type { CurrentGame } from '../currentGame';
import type { Table, User } from '../records';

/** The match that a lobby starts. */
export interface MatchStart extends Pick<CurrentGame, 'stake' | 'maxRounds' | 'mode'> {
  table: Table;
  /** The four players in turn order, the local one first. */
  seated: User[];
  /** Play on the game server, and on the phone only if the server can't be reached. */
  online: boolean;
  /**
   * The match had begun before this phone joined it, and may run on the service even if only bots are left with the
   * player.
   */
  isUnderWay: boolean;
}

/**
 * The functions that the app needs from a game that a phone can play itself. The game's code may load only when its
 * first match begins.
 */
export interface PhoneGame {
  /** Starts a match and writes it into the store's `game`. */
  start(match: MatchStart): void;
  /**
   * Ends any match or connection on this phone and gives up the seat on the game server. The caller replaces the
   * store's `game`.
   */
  leave(): void;
  /** Stops the match and saves it on the phone, to be resumed later. Returns false if this match can't be saved. */
  suspend(): boolean;
}

/** Games that are missing here can't be started, and so never take a stake for nothing. */
export type PhoneGames = Partial<Record<GameKey, PhoneGame>>;
