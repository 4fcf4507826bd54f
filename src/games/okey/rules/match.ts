import { clampStartScore, type OkeyFormat } from '../../../core/catalog';
import { countPieces } from '../../checks';
import type { SeatOutcome, SetupSeat, TurnState } from '../../engine';
import type { Rng } from '../../random';
import { dealHands, nextSeat, SEATS } from '../../tilekit/rules/deal';
import { DECK_SIZE, type OkeyRecord, type Tile } from '../../tilekit/rules/tiles';
import { type FinishKind, OKEY_HAND, OKEY_HAND_MAX } from './finish';

export interface OkeySetup {
  seats: SetupSeat[];
  /** The seat that begins; drawn when absent. */
  starter?: number;
  format?: OkeyFormat;
  /** Points that everyone starts with. */
  startScore?: unknown;
  tableId: string;
  tableName?: string;
  stake?: number;
}

export interface OkeyPlayer extends SetupSeat {
  /** In the order received. */
  hand: Tile[];
  /** Points left; they carry over from hand to hand. */
  score: number;
  /** What this seat threw. The last tile lies on top, and only the next seat may take it. */
  discards: Tile[];
}

/** A whole match of four seats, from the first deal to the last hand's end. */
export interface OkeyMatch extends TurnState {
  gameType: 'okey';
  tableId: string;
  tableName: string;
  stake: number;
  /** Nobody plays with a partner. */
  mode: 'TEK';
  format: OkeyFormat;
  startScore: number;
  players: OkeyPlayer[];
  phase: 'playing' | 'finished';
  /** The seat to move has taken its tile. True when a hand begins: its starter begins by throwing. */
  drawn: boolean;
  /** Face down; the last element is drawn next. */
  stock: Tile[];
  indicator: Tile;
  okey: OkeyRecord;
  /** Which seats have ended a turn in this hand. */
  firstTurnDone: boolean[];
  /** Who has shown the indicator's twin in this hand, and which tile it was. */
  shownBy: number | null;
  shownTileId: string | null;
  /** Points that each seat has lost in this hand, as negative numbers. */
  handDeltas: number[];
  winnerSeat: number | null;
  finishKind: FinishKind | null;
  finishTile: Tile | null;
  /** The finisher's other tiles, group by group. */
  winningGroups: Tile[][] | null;
  /** `handDeltas` of a hand that is over. */
  roundDeltas: number[] | null;
}

/** What a new hand puts on the table and takes off it. */
function layHand(starter: number, rng: Rng) {
  const { hands, stock, indicator, okey } = dealHands(OKEY_HAND, starter, rng);
  const table = {
    phase: 'playing' as const,
    starter,
    turn: starter,
    turnSeq: 0,
    drawn: true,
    stock,
    indicator,
    okey,
    firstTurnDone: hands.map(() => false),
    shownBy: null,
    shownTileId: null,
    handDeltas: hands.map(() => 0),
    winnerSeat: null,
    finishKind: null,
    finishTile: null,
    winningGroups: null,
    roundDeltas: null,
    matchOver: false,
  };
  return { hands, table };
}

export function newOkeyMatch(setup: OkeySetup, rng: Rng): OkeyMatch {
  if (setup.seats.length !== SEATS) throw new Error('Okey 4 koltukla oynanır');
  const { hands, table } = layHand(setup.starter ?? Math.floor(rng() * SEATS), rng);
  const startScore = clampStartScore(setup.startScore);
  return {
    gameType: 'okey',
    seq: 1,
    tableId: setup.tableId,
    tableName: setup.tableName || 'Masa',
    stake: Math.max(0, setup.stake ?? 0),
    mode: 'TEK',
    format: setup.format === 'tek' ? 'tek' : 'puan',
    round: 1,
    startScore,
    ...table,
    players: setup.seats.map((seat, i) => ({ ...seat, hand: hands[i], score: startScore, discards: [] })),
  };
}

/** The next hand of a match; the given record itself when there is none to deal. */
export function nextOkeyRound(match: OkeyMatch, rng: Rng): OkeyMatch {
  if (match.phase !== 'finished' || match.matchOver) return match;
  const { hands, table } = layHand(nextSeat(match.starter), rng);
  return {
    ...match,
    seq: match.seq + 1,
    round: match.round + 1,
    ...table,
    players: match.players.map((player, i) => ({ ...player, hand: hands[i], discards: [] })),
  };
}

/** The problems of a record, as texts; none when all 106 tiles lie where they may. */
export function checkOkeyState(match: OkeyMatch): string[] {
  const problems = countPieces({
    piece: 'taş',
    size: DECK_SIZE,
    places: [
      ['istif', match.stock],
      ...match.players.flatMap(({ hand, discards }, seat): [string, Tile[]][] => [
        [`el${seat}`, hand],
        [`atık${seat}`, discards],
      ]),
      ['orta', match.finishTile ? [match.finishTile] : []],
      ['gösterge', [match.indicator]],
    ],
  });
  if (match.turn < 0 || match.turn >= SEATS) problems.push(`geçersiz sıra ${match.turn}`);
  if (match.phase === 'playing') {
    match.players.forEach(({ hand }, seat) => {
      const most = seat === match.turn ? OKEY_HAND_MAX : OKEY_HAND;
      if (hand.length < OKEY_HAND || hand.length > most) problems.push(`el${seat} ${hand.length} taş`);
    });
    if (match.finishTile) problems.push('el sürerken ortada bitiş taşı var');
  }
  if (match.shownBy !== null && !match.players[match.shownBy]) problems.push('gösteren koltuk yok');
  return problems;
}

/** How a match that is over ended for each seat. */
export function okeyMatchOutcome(match: OkeyMatch): SeatOutcome['outcome'][] | null {
  if (match.phase !== 'finished' || !match.matchOver) return null;
  if (match.format === 'tek') {
    return match.players.map((_, seat) => {
      if (match.winnerSeat === null) return 'draw';
      return seat === match.winnerSeat ? 'win' : 'lose';
    });
  }
  // Who finished the last hand does not matter.
  const ranks = okeyRanks(match.players.map((player) => player.score));
  const tied = ranks.filter((rank) => rank === 1).length > 1;
  return ranks.map((rank) => (rank > 1 ? 'lose' : tied ? 'draw' : 'win'));
}

/** Equal scores share a rank, and the next one is left out. */
export const okeyRanks = (scores: readonly number[]): number[] =>
  scores.map((score) => 1 + scores.filter((other) => other > score).length);
