import { normalizeGameKey } from '../../../core/catalog';
import type { User } from '../../../core/store/records';
import type { OnlineGame, TableGame } from '../../../core/store/tableGame';
import type { BotSkill } from '../../engine';
import type { OkeyRecord, Tile } from '../../tilekit/rules/tiles';
import type { Meld } from '../rules/melds';
import type { FinishKind } from '../rules/penalties';
import type { RackSlots } from '../rules/tiles';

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

/**
 * A 101 match, as the app store's `game` holds it. One on the phone is whole in here; one of the service is mirrored from
 * its views.
 */
export interface GameRecord extends TableGame {
  /** Four seats in turn order. */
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
  /** Turns passed in this hand. */
  turnSeq: number;
  starterIndex?: number;
  drawnThisTurn: boolean;
  /** A tile was asked of the stock, and only the service knows which one it is. The next view brings it. */
  drawing?: boolean;
  /** The owed tile: taken from the pile in this turn, it must be laid or given back. */
  discardDrawTileId: string | null;
  /** "me", the user id of another seat, or nobody (yet). */
  winnerId: string | null;
  finishKind: FinishKind | null;
  /** Score changes of the hand that just ended, by seat. */
  roundDeltas?: number[];
  /** The clock has played the player's last turn. */
  isLate?: boolean;
  /** End of the turn on this phone's clock; only the service sets one. */
  turnDeadline?: number | null;
}

/** The player's 101 match; null in a lobby and at the table of any other game. */
export function game101({ game }: { game: TableGame | null }): GameRecord | null {
  const isMatch = game !== null && normalizeGameKey(game.gameType) === 'okey101' && game.players.length > 0;
  return isMatch ? (game as GameRecord) : null;
}

/** What the table says in place of a match that this phone plays no longer. */
export const closedTable = (info: string): OnlineGame => ({
  tableId: '',
  status: 'error',
  info,
  end: null,
  result: null,
});
