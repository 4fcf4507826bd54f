import { type HostClockTimes, pickPublicPlayerFields, type TurnBasedSeatView } from '../../engine';
import type { Tile } from '../../tilekit/rules/tiles';
import type { OkeyMatch, OkeyPlayer } from './match';

type SharedFields = Omit<OkeyMatch, 'players' | 'stock'>;
type PublicPlayer = Omit<OkeyPlayer, 'hand' | 'skill'>;

export interface OkeyViewPlayer extends PublicPlayer {
  handCount: number;
  /** Set only if the service hosts the match. */
  connected?: boolean;
}

/** The part of a match that one seat may see. */
export interface OkeySeatView extends SharedFields, Omit<TurnBasedSeatView, keyof SharedFields> {
  stockCount: number;
  myHand: Tile[];
  players: OkeyViewPlayer[];
}

const publicPlayer = (player: PublicPlayer): PublicPlayer => ({
  ...pickPublicPlayerFields(player),
  discards: player.discards,
});

/** The fields that everybody may see. They are listed one by one so that fields added later stay hidden. */
const sharedFields = (match: SharedFields): SharedFields => ({
  gameType: 'okey',
  seq: match.seq,
  tableId: match.tableId,
  tableName: match.tableName,
  stake: match.stake,
  mode: 'TEK',
  format: match.format,
  phase: match.phase,
  round: match.round,
  startScore: match.startScore,
  starter: match.starter,
  turn: match.turn,
  turnSeq: match.turnSeq,
  drawn: match.drawn,
  indicator: match.indicator,
  okey: match.okey,
  firstTurnDone: match.firstTurnDone,
  shownBy: match.shownBy,
  shownTileId: match.shownTileId,
  handDeltas: match.handDeltas,
  winnerSeat: match.winnerSeat,
  finishKind: match.finishKind,
  finishTile: match.finishTile,
  winningGroups: match.winningGroups,
  roundDeltas: match.roundDeltas,
  matchOver: match.matchOver,
});

export const okeyViewFor = (match: OkeyMatch, seat: number, clock?: HostClockTimes): OkeySeatView => ({
  ...sharedFields(match),
  mySeat: seat,
  stockCount: match.stock.length,
  myHand: match.players[seat]?.hand ?? [],
  players: match.players.map((player) => ({ ...publicPlayer(player), handCount: player.hand.length })),
  ...clock,
});

/**
 * Converts a view back into a match, so that the rules can try the moves of the view's own seat. Hidden tiles are
 * blank.
 */
export function projectOkeyView(view: OkeySeatView): OkeyMatch {
  const blanks = (count: number, prefix: string) =>
    Array.from({ length: count }, (_, i): Tile => ({ id: `${prefix}${i}`, color: 'black', value: 0 }));
  return {
    ...sharedFields(view),
    players: view.players.map((player, seat) => ({
      ...publicPlayer(player),
      hand: seat === view.mySeat ? view.myHand : blanks(player.handCount, `?h${seat}-`),
    })),
    stock: blanks(view.stockCount, '?s'),
  };
}
