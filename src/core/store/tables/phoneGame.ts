import type { GameKey } from '../../catalog';
import type { Table, User } from '../records';
import type { TableGame } from '../tableGame';

/** A match as its lobby hands it over. */
export interface MatchStart extends Pick<TableGame, 'stake' | 'maxRounds' | 'mode'> {
  table: Table;
  /** The four players in turn order, the one of this phone first. */
  seated: User[];
  /** The match is to run on the game server, and here only when that can't be reached. */
  online: boolean;
  /** The match had begun before this phone came to it, and may run on the service whoever sits there now. */
  isUnderWay: boolean;
}

/** What the app asks of a game that a phone can play by itself. Its code may come when its first match begins. */
export interface PhoneGame {
  /** Begins a match and writes it into the store's `game`. */
  start(match: MatchStart): void;
  /** Ends whatever runs or connects here, and gives up the seat on the game server. The store's `game` is the caller's. */
  leave(): void;
  /** Stops the match and keeps it on the phone, to be gone on with. False when this match can't be kept. */
  putAside(): boolean;
}

/** A game that is missing here can't be started, so it never takes a stake for nothing. */
export type PhoneGames = Partial<Record<GameKey, PhoneGame>>;
