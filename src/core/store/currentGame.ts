import { type GameKey, isNewGame } from '../catalog';
import type { MatchEndRecord, MatchResultRecord } from '../service/onlineConnection';
import { isBot, type Table, type TableMode, type User } from './records';

// `lobbyTable` and `game` of the app store together say where the player is. See also `isMatchRunning`, `isInMatch` and
// `activeMatchOf` below.
//
//   lobbyTable   game                     the player is
//   null         null                     at no table
//   the table    phase "lobby"            in its lobby, or returning to its match if the table's status is "playing"
//   null         phase "lobby"            entering a match of 101 or Okey that is still loading or connecting
//   null         "playing", "finished"    in a match, or between two of its hands
//   null         "finished", matchOver    at its results, or at a match that an error has closed

/**
 * The player's table, from the lobby to the results. The seats are counted from the player's own. A game that holds its
 * match in the app store adds its own fields here.
 */
export interface CurrentGame {
  tableId: string;
  /** If this is absent, the game is 101. */
  gameType?: GameKey;
  /**
   * The match itself isn't in this record, which has at most a copy of what the player sees. The service or the game's
   * own code holds the match.
   */
  online?: boolean;
  /** Whether this phone hosts the match although `online` is set. It then stays saved if the player signs out. */
  isKept?: boolean;
  /** "finished" without `matchOver` is the pause between two hands. */
  phase: 'lobby' | 'playing' | 'finished';
  /** The whole match is over, or an error has closed it. */
  matchOver?: boolean;
  /** In turn order, starting with the player. Always empty in a lobby, and in games other than 101 and Okey. */
  players: readonly { user: User; isBot: boolean }[];
  /** Index in `players` of the player whose turn it is. */
  turnIndex: number;
  round: number;
  maxRounds: number;
  /** Chips that each player stakes. `pot` is the sum at a full table. */
  stake: number;
  pot?: number;
  mode: TableMode;
  tableName?: string;
  startedAt?: number;
  /** The service's id for this match, if known. It distinguishes the match from the next one at the table. */
  playId?: number;
  /**
   * Whether the table is private. Stored only for a 101 match on this phone, because a match that resumes after a
   * restart of the app no longer has its lobby's table.
   */
  isPrivate?: boolean;
}

/** Whether two records of one table belong to different matches. False if either has no `playId`. */
export const isOtherMatch = (one: Pick<CurrentGame, 'playId'>, other: Pick<CurrentGame, 'playId'>): boolean =>
  one.playId !== undefined && other.playId !== undefined && one.playId !== other.playId;

/**
 * The connection to an online 101 match. `createClosedMatchConnectionState` also uses this record, to show why a match
 * has closed.
 */
export interface Okey101ConnectionState {
  tableId: string;
  status: 'connecting' | 'reconnecting' | 'waiting' | 'live' | 'error';
  info?: string;
  end: MatchEndRecord | null;
  result: MatchResultRecord | null;
}

/** Details of a saved 101 match, for the question whether to resume it. */
export interface SavedGameInfo {
  tableId: string;
  tableName: string;
  round: number;
  maxRounds: number;
  savedAt: number;
  stake: number;
  mode: TableMode;
}

/** Returns the store's `game` for the lobby of this table. */
export const createLobbyGame = (table: Table, maxRounds: number): CurrentGame => ({
  tableId: table.id,
  gameType: table.gameType,
  phase: 'lobby',
  players: [],
  turnIndex: 0,
  round: 1,
  maxRounds,
  stake: table.stake,
  pot: table.stake * table.maxPlayers,
  mode: table.mode,
  playId: table.playId,
});

/**
 * Whether this looks like the id of a table at the service. If only this phone knows a table, the service isn't told
 * that a match has started there or that the player has left.
 */
export function isServerTable(tableId: string | null | undefined): tableId is string {
  return !!tableId && !tableId.startsWith('t-new-');
}

/**
 * Whether people can chat at this table. Nobody can chat at the tables of the developers' gallery. The ids of those
 * tables look like the service's, but the service doesn't know them.
 */
export const hasTableChat = (tableId: string | null | undefined): tableId is string =>
  isServerTable(tableId) && !tableId.startsWith('dev-');

/** Whether the player is in a match, or between two of its hands (see the table above). */
export const isMatchRunning = (game: CurrentGame | null): game is CurrentGame =>
  game !== null && game.phase !== 'lobby' && !game.matchOver;

/** Whether the player is in a match, or returning to one. The way back leads through the table's lobby. */
export const isInMatch = ({ game, lobbyTable }: { game: CurrentGame | null; lobbyTable: Table | null }): boolean =>
  isMatchRunning(game) || lobbyTable?.status === 'playing';

/** Returns the match that the player is in or entering, and null if there is none. */
export const activeMatchOf = ({ game, lobbyTable }: { game: CurrentGame | null; lobbyTable: Table | null }) =>
  lobbyTable || game?.matchOver ? null : game;

/** Whether the player is in a match, at its results, or at a match that an error has closed. */
export const isMatchOrResultsOpen = (game: CurrentGame | null): boolean => game !== null && game.phase !== 'lobby';

/** Returns how many of these players aren't bots. */
export const countHumanPlayers = (players: readonly Pick<User, 'id'>[]): number =>
  players.filter((player) => !isBot(player)).length;

/**
 * Whether this is a match of 101 or Okey in which at most one player isn't a bot. The phone usually deals such a match
 * itself.
 */
export const isPhoneBotMatch = ({ gameType, players }: Pick<Table, 'gameType' | 'players'>): boolean =>
  !isNewGame(gameType) && countHumanPlayers(players) < 2;
