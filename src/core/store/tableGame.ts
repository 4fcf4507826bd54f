import { type GameKey, isNewGame } from '../catalog';
import type { EndRecord, ResultRecord } from '../service/onlineConnection';
import { isBot, type Table, type TableMode, type User } from './records';

// Where the player is, `lobbyTable` and `game` of the app store say together. `isMatchRunning` and `matchOf` below read them.
//
//   lobbyTable   game                     the player is
//   null         null                     at no table
//   the table    phase "lobby"            in its waiting room
//   null         phase "lobby"            on the way into a match of 101 or Okey, which still loads or connects
//   null         "playing", "finished"    in a match, also between two of its hands
//   null         "finished", matchOver    at its results

/**
 * What the player sits at, from the lobby to the results. Every game has one of these, always seen from the player's own
 * seat. A game that keeps its match in the app store adds its own fields to it, which nobody else reads.
 */
export interface TableGame {
  tableId: string;
  /** Absent on a running 101 game. */
  gameType?: GameKey;
  /** The match is not this record's own: the service, or the game's own store, holds it. */
  online?: boolean;
  /** This phone alone plays the match, in the game's own store, and keeps it for a player who signs out. */
  isKept?: boolean;
  /** "finished" is the end of a hand; a match can go on after it. */
  phase: 'lobby' | 'playing' | 'finished';
  /** The last hand has ended. */
  matchOver?: boolean;
  /** In turn order, the player first; empty while only the table is known. */
  players: readonly { user: User; isBot: boolean }[];
  /** The seat on turn. */
  turnIndex: number;
  round: number;
  maxRounds: number;
  /** Chips that each seat has put in, and all of them together. */
  stake: number;
  pot?: number;
  mode: TableMode;
  tableName?: string;
  startedAt?: number;
  /** What the service calls this match, to tell it from the next one. Absent at a table that only this phone knows. */
  playId?: number;
  /** Of a match that the phone may go on with after its next start, when nothing else is left of its lobby. */
  isPrivate?: boolean;
}

/** Two records of one table speak of different matches. One that an earlier version of the app has kept may have no name. */
export const isOtherMatch = (one: Pick<TableGame, 'playId'>, other: Pick<TableGame, 'playId'>): boolean =>
  one.playId !== undefined && other.playId !== undefined && one.playId !== other.playId;

/** How the connection of an online 101 game is doing. */
export interface OnlineGame {
  tableId: string;
  status: 'connecting' | 'reconnecting' | 'waiting' | 'live' | 'error';
  info?: string;
  end: EndRecord | null;
  result: ResultRecord | null;
}

/** What a saved match is called when the player is asked whether to go on with it. */
export interface SavedGameInfo {
  tableId: string;
  tableName: string;
  round: number;
  maxRounds: number;
  savedAt: number;
  stake: number;
  mode: TableMode;
}

/** The player waits at this table. Its match begins with these terms. */
export const gameInLobby = (table: Table, maxRounds: number): TableGame => ({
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

/** Tables that only this phone knows are never started, left or reported at the service. */
export function isServerTable(tableId: string | null | undefined): tableId is string {
  return !!tableId && !tableId.startsWith('t-new-');
}

/** Whether people can talk at the table. Those of the gallery look like the service's own, which knows nothing of them. */
export const hasTalk = (tableId: string | null | undefined): tableId is string =>
  isServerTable(tableId) && !tableId.startsWith('dev-');

/** A match runs, also between two of its hands. */
export const isMatchRunning = (game: TableGame | null): game is TableGame =>
  game !== null && game.phase !== 'lobby' && !game.matchOver;

/** The match that the player has gone into from the lobby, until it is over. This phone may still have to reach it. */
export const matchOf = ({ game, lobbyTable }: { game: TableGame | null; lobbyTable: Table | null }) =>
  lobbyTable || game?.matchOver ? null : game;

/** The player has a table to go back to: a match that runs, or one whose results were not left yet. */
export const hasTable = (game: TableGame | null): boolean => game !== null && game.phase !== 'lobby';

/** How many of these players are people. */
export const peopleAmong = (players: readonly Pick<User, 'id'>[]): number =>
  players.filter((player) => !isBot(player)).length;

/** A match that the phone deals by itself, against its own players. */
export const isAmongBots = ({ gameType, players }: Pick<Table, 'gameType' | 'players'>): boolean =>
  !isNewGame(gameType) && peopleAmong(players) < 2;
