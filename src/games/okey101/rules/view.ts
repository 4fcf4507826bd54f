import { pickPublicPlayerFields } from '../../engine';
import type { Tile } from '../../tilekit/rules/tiles';
import type { Okey101Match, Okey101Player } from './match';

type SharedFields = Omit<Okey101Match, 'players' | 'stock' | 'meldSeq'>;
type PublicPlayer = Pick<
  Okey101Player,
  'id' | 'name' | 'avatarUrl' | 'isBot' | 'level' | 'isVip' | 'score' | 'opened' | 'openedPoints' | 'openedWithPairs'
>;

export interface Okey101ViewPlayer extends PublicPlayer {
  handCount: number;
  /** Added by the match's host. */
  connected?: boolean;
}

/** The part of a match that one seat may see. */
export interface Okey101View extends SharedFields {
  mySeat: number;
  stockCount: number;
  myHand: Tile[];
  players: Okey101ViewPlayer[];
  /**
   * `deadline` is the end of the turn, or of the pause after a hand. `serverNow` is the time of the view. Both are on
   * the host's clock.
   */
  deadline?: number | null;
  serverNow?: number;
  /**
   * Added by the match's host: for each seat, whether its time ran out and its turn was played automatically. False
   * again once the player is back.
   */
  afk?: boolean[];
}

const publicPlayer = (player: PublicPlayer): PublicPlayer => ({
  ...pickPublicPlayerFields(player),
  opened: player.opened,
  openedPoints: player.openedPoints,
  openedWithPairs: player.openedWithPairs,
});

/**
 * Returns the fields that everyone may see. It copies them one by one, so fields added to the record later stay hidden.
 */
const sharedFields = (match: SharedFields): SharedFields => ({
  seq: match.seq,
  tableId: match.tableId,
  tableName: match.tableName,
  stake: match.stake,
  mode: match.mode,
  phase: match.phase,
  round: match.round,
  maxRounds: match.maxRounds,
  starter: match.starter,
  turn: match.turn,
  turnSeq: match.turnSeq,
  drawn: match.drawn,
  owedTileId: match.owedTileId,
  indicator: match.indicator,
  okey: match.okey,
  discard: match.discard,
  lastDiscardBySeat: match.lastDiscardBySeat,
  melds: match.melds,
  winnerSeat: match.winnerSeat,
  finishKind: match.finishKind,
  roundDeltas: match.roundDeltas,
  matchOver: match.matchOver,
});

/** Returns the view of one seat. `extras` are fields that the host adds. */
export function viewFor<Extras extends object = object>(
  match: Okey101Match,
  seat: number,
  extras?: Extras,
): Okey101View & Extras {
  return {
    ...sharedFields(match),
    mySeat: seat,
    stockCount: match.stock.length,
    myHand: match.players[seat]?.hand ?? [],
    players: match.players.map((player) => ({ ...publicPlayer(player), handCount: player.hand.length })),
    ...(extras as Extras),
  };
}

/** Returns a match record for trying out moves of the view's own seat. The tiles that this seat can't see are blank. */
export function projectView(view: Okey101View): Okey101Match {
  const blanks = (count: number, prefix: string) =>
    Array.from({ length: count }, (_, i): Tile => ({ id: `${prefix}${i}`, color: 'black', value: 0 }));
  return {
    ...sharedFields(view),
    mode: view.mode === 'ESLI' ? 'ESLI' : 'TEK',
    players: view.players.map((player, seat) => ({
      ...publicPlayer(player),
      hand: seat === view.mySeat ? view.myHand : blanks(player.handCount, `?h${seat}-`),
    })),
    stock: blanks(view.stockCount, '?s'),
    meldSeq: 1,
  };
}
