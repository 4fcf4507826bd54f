import { normalizeGameKey } from '../../../core/catalog';
import type { CurrentGame, Okey101ConnectionState } from '../../../core/store/currentGame';
import type { User } from '../../../core/store/records';
import type { BotSkill } from '../../engine';
import type { OkeyOfHand, Tile } from '../../tilekit/rules/tiles';
import type { Meld } from '../rules/melds';
import type { FinishKind } from '../rules/penalties';
import type { RackSlots } from '../rules/tiles';

/** One seat of the current game. Seat 0 is this phone's player. */
export interface Okey101SeatState {
  user: User;
  rack: RackSlots;
  /** Penalty points over the whole match: the lowest total is best. */
  score: number;
  isBot: boolean;
  opened: boolean;
  /** Points of the runs and groups that this seat has laid in this hand. Pairs count as 0. */
  openedPoints: number;
  openedWithPairs: boolean;
  /** The `turnSeq` of the turn in which the seat opened; absent until then. The service's views don't include it. */
  openedTurn?: number;
  /** How well the phone plays this seat. Set only in matches on the phone. */
  botSkill?: BotSkill;
}

/**
 * A 101 match, as stored in the app store's `game`. If the match is played on this phone, the record is complete. If
 * the service hosts it, tiles that the player can't see are blank.
 */
export interface GameRecord extends CurrentGame {
  /** Four seats in turn order. */
  players: Okey101SeatState[];
  /** Face down; the last tile is drawn next. */
  stock: Tile[];
  stockCount: number;
  /** One pile for all seats; only its last tile can be taken. */
  discard: Tile[];
  /** Each seat's last discard; null if there is none, or if another seat has taken it. */
  lastDiscardBySeat: (Tile | null)[];
  indicator: Tile | null;
  okeyTile: OkeyOfHand | null;
  tableMelds: Meld[];
  /** Laid out by the player in this turn, but not yet played. */
  pendingMelds: Meld[];
  /** Number of the current turn in this hand, counted from 0. */
  turnSeq: number;
  starterIndex?: number;
  drawnThisTurn: boolean;
  /**
   * Whether the service has yet to respond to a draw from the stock. Only the service knows the tile, so it arrives
   * with a later view.
   */
  drawing?: boolean;
  /** The id of the owed tile, which was taken from the pile in this turn and must be laid or returned. */
  discardDrawTileId: string | null;
  /** Who finished the hand: "me", the user id of another seat, or null for nobody. */
  winnerId: string | null;
  finishKind: FinishKind | null;
  /** Score changes of the hand that just ended, by seat. */
  roundDeltas?: number[];
  /**
   * Whether the player's time ran out in this hand and their turn was played automatically. False again once they are
   * back.
   */
  isLate?: boolean;
  /** End of the turn, or of the pause after a hand, on this phone's monotonic clock. Set only in online games. */
  turnDeadline?: number | null;
}

/** Returns the player's 101 match, or null if there is none to show, as in a lobby or at the table of another game. */
export function get101Game({ game }: { game: CurrentGame | null }): GameRecord | null {
  const isMatch = game !== null && normalizeGameKey(game.gameType) === 'okey101' && game.players.length > 0;
  return isMatch ? (game as GameRecord) : null;
}

/** Returns the state that shows `info` in place of a match that can no longer be played here. */
export const createClosedMatchConnectionState = (info: string): Okey101ConnectionState => ({
  tableId: '',
  status: 'error',
  info,
  end: null,
  result: null,
});
