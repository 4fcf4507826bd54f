import type { GameKey } from '../../../core/catalog';
import type { EndRecord, ResultRecord } from '../../../core/onlineConnection';
import type { Table, TableMode, User } from '../../../core/records';
import type { BotSkill } from '../../engine';
import type { Meld } from '../rules/melds';
import type { FinishKind } from '../rules/penalties';
import type { OkeyRecord, RackSlots, Tile } from '../rules/tiles';

/** One seat of the running game. Seat 0 is the player who holds the phone. */
export interface SeatRecord {
  user: User;
  rack: RackSlots;
  /** Penalty points over the whole match: the lowest total is best. */
  score: number;
  isBot: boolean;
  opened: boolean;
  /** Points of every series laid in this hand; pairs count nothing. */
  openedPoints: number;
  openedWithPairs: boolean;
  /** The `turnSeq` in which the seat opened; absent until then. */
  openedTurn?: number;
  /** How well the bot plays; only seats of a game on the phone have it. */
  botSkill?: BotSkill;
}

export type GamePhase = 'lobby' | 'playing' | 'finished';

/**
 * What the player is playing or about to play, always seen from seat 0.
 * A 101 game on the phone is whole in here; a 101 game of the service is mirrored from its views.
 * The lobby and the games that the service runs only leave a mark here: a record without tiles.
 */
export interface GameRecord {
  tableId: string;
  /** Absent on a 101 game. */
  gameType?: GameKey;
  /** The service holds the game; what stands here is a mirror of it. */
  online?: boolean;
  /** Four seats in turn order, or none while there is no game yet. */
  players: SeatRecord[];
  /** Face down; the last tile is drawn next. */
  stock: Tile[];
  stockCount: number;
  /** One pile for all seats; only its last tile can be taken. */
  discard: Tile[];
  /** What each seat threw last, as long as it lies in the pile. */
  lastDiscardBySeat: (Tile | null)[];
  indicator: Tile | null;
  okeyTile: OkeyRecord | null;
  tableMelds: Meld[];
  /** Laid out by the player in this turn, but not yet played. */
  pendingMelds: Meld[];
  phase: GamePhase;
  turnIndex: number;
  /** Turns passed in this hand. */
  turnSeq: number;
  starterIndex?: number;
  drawnThisTurn: boolean;
  /** The owed tile: taken from the pile in this turn, it must be laid or given back. */
  discardDrawTileId: string | null;
  round: number;
  maxRounds: number;
  stake: number;
  /** What all seats of the table put in together. */
  pot?: number;
  mode: TableMode;
  tableName?: string;
  startedAt?: number;
  /** "me", the user id of another seat, or nobody (yet). */
  winnerId: string | null;
  finishKind: FinishKind | null;
  /** Score changes of the hand that just ended, by seat. */
  roundDeltas?: number[];
  matchOver?: boolean;
  /** End of the turn on this phone's clock; only the service sets one. */
  turnDeadline?: number | null;
}

/** The mark of a lobby: its table's terms and no tiles. The mark of a game that the service runs builds on it. */
export const gameWithoutTiles = (table: Table): GameRecord => ({
  tableId: table.id,
  gameType: table.gameType,
  players: [],
  stock: [],
  stockCount: 0,
  discard: [],
  lastDiscardBySeat: [null, null, null, null],
  indicator: null,
  okeyTile: null,
  tableMelds: [],
  pendingMelds: [],
  phase: 'lobby',
  turnIndex: 0,
  turnSeq: 0,
  drawnThisTurn: false,
  discardDrawTileId: null,
  round: 1,
  maxRounds: 1,
  stake: table.stake,
  pot: table.stake * table.maxPlayers,
  mode: table.mode,
  winnerId: null,
  finishKind: null,
});

/** How the connection of an online 101 game is doing. */
export interface OnlineGame {
  status: 'connecting' | 'reconnecting' | 'waiting' | 'live' | 'error';
  info?: string;
  end: EndRecord | null;
  result: ResultRecord | null;
}

/** Names one turn: timers act only on the turn that they were set for. */
export function turnKeyOf(game: GameRecord): string {
  return [game.tableId, game.round, game.turnSeq ?? 0, game.turnIndex].join('|');
}

/** Tables that only this phone knows are never started, left or reported at the service. */
export function isServerTable(tableId: string | undefined): tableId is string {
  return !!tableId && !tableId.startsWith('t-new-');
}

/** The player has a table to go back to: a match that runs, or one whose results were not left yet. */
export const hasTable = (game: GameRecord | null): boolean =>
  game?.phase === 'playing' || (game?.phase === 'finished' && game.players.length > 0);
