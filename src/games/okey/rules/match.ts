import { clampStartScore, type OkeyFormat } from '../../../core/catalog';
import { piecePlacementProblems } from '../../checks';
import type { SeatMatchOutcome, SetupSeat, TurnBasedMatchState } from '../../engine';
import type { Rng } from '../../random';
import { dealHands, nextSeat, SEATS } from '../../tilekit/rules/deal';
import { DECK_SIZE, type OkeyOfHand, type Tile } from '../../tilekit/rules/tiles';
import { type FinishKind, OKEY_HAND, OKEY_HAND_MAX } from './finish';

export interface OkeySetup {
  seats: SetupSeat[];
  /** The seat that begins; random if absent. */
  starter?: number;
  format?: OkeyFormat;
  /** `clampStartScore` turns this into the points that each player starts with. */
  startScore?: unknown;
  tableId: string;
  tableName?: string;
  stake?: number;
}

export interface OkeyPlayer extends SetupSeat {
  /** In the order in which the tiles were received. */
  hand: Tile[];
  /** Points left; they carry over from hand to hand. */
  score: number;
  /** This seat's discards. Only the next seat may take the last one. */
  discards: Tile[];
}

/** A whole match of four seats, from the first deal to the end of the last hand. */
export interface OkeyMatch extends TurnBasedMatchState {
  gameType: 'okey';
  tableId: string;
  tableName: string;
  stake: number;
  /** Okey has no partners. */
  mode: 'TEK';
  format: OkeyFormat;
  startScore: number;
  players: OkeyPlayer[];
  phase: 'playing' | 'finished';
  /** Whether the seat to move has drawn. True at the start of a hand, because the starter discards without drawing. */
  drawn: boolean;
  /** Face down; the last element is drawn next. */
  stock: Tile[];
  indicator: Tile;
  okey: OkeyOfHand;
  /** Whether each seat has ended a turn in this hand. */
  firstTurnDone: boolean[];
  /** The seat that has shown the indicator's twin in this hand, and the tile itself. */
  shownBy: number | null;
  shownTileId: string | null;
  /** Points that each seat has lost so far in this hand, as negative numbers. */
  handDeltas: number[];
  winnerSeat: number | null;
  finishKind: FinishKind | null;
  finishTile: Tile | null;
  /** The winner's tiles without `finishTile`, in groups or pairs. */
  winningGroups: Tile[][] | null;
  /** `handDeltas` once the hand is over. */
  roundDeltas: number[] | null;
}

/** Deals a hand. Returns the seats' tiles, and the fields of the match that start afresh with every hand. */
function dealHand(starter: number, rng: Rng) {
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
  const { hands, table } = dealHand(setup.starter ?? Math.floor(rng() * SEATS), rng);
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

/** Deals the next hand of a match. Returns the match unchanged if the current hand isn't over or was the last one. */
export function nextOkeyRound(match: OkeyMatch, rng: Rng): OkeyMatch {
  if (match.phase !== 'finished' || match.matchOver) return match;
  const { hands, table } = dealHand(nextSeat(match.starter), rng);
  return {
    ...match,
    seq: match.seq + 1,
    round: match.round + 1,
    ...table,
    players: match.players.map((player, i) => ({ ...player, hand: hands[i], discards: [] })),
  };
}

/**
 * Describes inconsistencies in a match, such as a missing or duplicate tile among the 106. Returns an empty list if it
 * finds none.
 */
export function checkOkeyState(match: OkeyMatch): string[] {
  const problems = piecePlacementProblems({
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
      const maxTiles = seat === match.turn ? OKEY_HAND_MAX : OKEY_HAND;
      if (hand.length < OKEY_HAND || hand.length > maxTiles) problems.push(`el${seat} ${hand.length} taş`);
    });
    if (match.finishTile) problems.push('el sürerken ortada bitiş taşı var');
  }
  if (match.shownBy !== null && !match.players[match.shownBy]) problems.push('gösteren koltuk yok');
  return problems;
}

/** Returns how the match ended for each seat, or null while it isn't over. */
export function okeyMatchOutcome(match: OkeyMatch): SeatMatchOutcome['outcome'][] | null {
  if (match.phase !== 'finished' || !match.matchOver) return null;
  if (match.format === 'tek') {
    return match.players.map((_, seat) => {
      if (match.winnerSeat === null) return 'draw';
      return seat === match.winnerSeat ? 'win' : 'lose';
    });
  }
  // Only the scores count, not who finished the last hand.
  const ranks = okeyRanks(match.players.map((player) => player.score));
  const isTied = ranks.filter((rank) => rank === 1).length > 1;
  return ranks.map((rank) => (rank > 1 ? 'lose' : isTied ? 'draw' : 'win'));
}

/** Ranks seats by score. Equal scores share a rank, as in 1, 1, 3, 4. */
export const okeyRanks = (scores: readonly number[]): number[] =>
  scores.map((score) => 1 + scores.filter((other) => other > score).length);
