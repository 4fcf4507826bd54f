import { piecePlacementProblems } from '../../checks';
import type { SeatMatchOutcome, SetupSeat } from '../../engine';
import type { Rng } from '../../random';
import { dealHands, nextSeat, SEATS } from '../../tilekit/rules/deal';
import { DECK_SIZE, type OkeyOfHand, type Tile } from '../../tilekit/rules/tiles';
import type { Meld } from './melds';
import type { FinishKind } from './penalties';
import { HAND_BASE, HAND_MAX } from './tiles';

export interface Okey101Setup {
  seats: SetupSeat[];
  /** The seat that begins; random if absent. */
  starter?: number;
  tableId: string;
  tableName?: string;
  stake?: number;
  /** No rule depends on this. */
  mode?: 'TEK' | 'ESLI';
  /** Number of hands in the match. */
  maxRounds?: number;
}

export interface Okey101Player extends SetupSeat {
  hand: Tile[];
  /** Penalty points over the whole match: lower is better. */
  score: number;
  opened: boolean;
  /** Points of the runs and groups that this seat has laid in this hand. Pairs count as 0. */
  openedPoints: number;
  openedWithPairs: boolean;
  /** The `turnSeq` of the turn in which the seat opened. */
  openedTurn?: number;
}

/** A match between four seats, from the first deal to the last hand's score. */
export interface Okey101Match {
  seq: number;
  tableId: string;
  tableName: string;
  stake: number;
  mode: 'TEK' | 'ESLI';
  phase: 'playing' | 'finished';
  round: number;
  maxRounds: number;
  starter: number;
  turn: number;
  /** Number of the current turn in this hand, counted from 0. */
  turnSeq: number;
  /** Whether the seat to act has drawn. Also true in the first turn of a hand, in which the starter doesn't draw. */
  drawn: boolean;
  players: Okey101Player[];
  /** Face down; the last element is drawn next. */
  stock: Tile[];
  /** One pile for all seats; only its last element can be taken. */
  discard: Tile[];
  /** Each seat's last discard; null if there is none, or if another seat has taken it. */
  lastDiscardBySeat: (Tile | null)[];
  indicator: Tile;
  okey: OkeyOfHand;
  melds: Meld[];
  /** Number of the next meld. `nextRound` doesn't reset it, so that ids aren't reused. */
  meldSeq: number;
  /** The id of a tile taken from the pile in this turn, which must be laid or returned. */
  owedTileId: string | null;
  winnerSeat: number | null;
  finishKind: FinishKind | null;
  roundDeltas: number[] | null;
  matchOver: boolean;
}

export const hasDrawn = (match: Okey101Match, seat: number): boolean =>
  match.drawn || match.players[seat].hand.length >= HAND_MAX;

/** Deals a hand. Returns the seats' tiles, and the fields of the match that start afresh with every hand. */
function startHand(starter: number, rng: Rng) {
  const { hands, stock, indicator, okey } = dealHands(HAND_BASE, starter, rng);
  const table = {
    phase: 'playing' as const,
    starter,
    turn: starter,
    turnSeq: 0,
    drawn: true,
    stock,
    discard: [],
    lastDiscardBySeat: hands.map(() => null),
    indicator,
    okey,
    melds: [],
    owedTileId: null,
    winnerSeat: null,
    finishKind: null,
    roundDeltas: null,
    matchOver: false,
  };
  return { hands, table };
}

const NOT_OPENED = { opened: false, openedPoints: 0, openedWithPairs: false };

export function newMatch(setup: Okey101Setup, rng: Rng): Okey101Match {
  if (setup.seats.length !== SEATS) throw new Error('101 Okey 4 koltukla oynanır');
  const { hands, table } = startHand(setup.starter ?? Math.floor(rng() * SEATS), rng);
  return {
    seq: 1,
    tableId: setup.tableId,
    tableName: setup.tableName || 'Masa',
    stake: Math.max(0, setup.stake ?? 0),
    mode: setup.mode ?? 'TEK',
    round: 1,
    maxRounds: Math.max(1, setup.maxRounds ?? 1),
    meldSeq: 1,
    ...table,
    players: setup.seats.map((seat, i) => ({ ...seat, hand: hands[i], score: 0, ...NOT_OPENED })),
  };
}

/** Returns the match with its next hand dealt, or the given record if there is no next hand to deal. */
export function nextRound(match: Okey101Match, rng: Rng): Okey101Match {
  if (match.phase !== 'finished' || match.matchOver) return match;
  const { hands, table } = startHand(nextSeat(match.starter), rng);
  return {
    ...match,
    seq: match.seq + 1,
    round: match.round + 1,
    ...table,
    players: match.players.map(({ openedTurn: _, ...seat }, i) => ({ ...seat, hand: hands[i], ...NOT_OPENED })),
  };
}

/**
 * Describes inconsistencies in a match, such as a missing or duplicate tile. Returns an empty list if it finds none.
 */
export function checkState(match: Okey101Match): string[] {
  const problems = piecePlacementProblems({
    piece: 'taş',
    size: DECK_SIZE,
    places: [
      ['istif', match.stock],
      ['yer', match.discard],
      ...match.players.map(({ hand }, seat): [string, Tile[]] => [`el${seat}`, hand]),
      ...match.melds.map(({ id, tiles }): [string, Tile[]] => [`per ${id}`, tiles]),
      ['gösterge', [match.indicator]],
    ],
  });
  if (match.turn < 0 || match.turn >= SEATS) problems.push(`geçersiz sıra ${match.turn}`);
  if (match.phase === 'playing') {
    match.players.forEach(({ hand }, seat) => {
      const max = seat === match.turn ? HAND_MAX : HAND_BASE;
      if (hand.length > max) problems.push(`el${seat} ${hand.length} taş (en fazla ${max})`);
      if (hand.length === 0) problems.push(`el${seat} boş ama el sürüyor`);
    });
  }
  match.lastDiscardBySeat.forEach((last, seat) => {
    if (last && !match.discard.some((tile) => tile.id === last.id)) problems.push(`koltuk ${seat} atığı yerde değil`);
  });
  if (match.owedTileId && !match.players[match.turn]?.hand.some((tile) => tile.id === match.owedTileId)) {
    problems.push('borç taş sıradakinin elinde değil');
  }
  return problems;
}

/** Returns each seat's outcome, or null until the match is over. */
export function matchOutcome(match: Okey101Match): SeatMatchOutcome['outcome'][] | null {
  if (match.phase !== 'finished' || !match.matchOver) return null;
  const winners = winningSeats(match);
  return match.players.map((_, seat) => {
    if (winners.length > 0 && !winners.includes(seat)) return 'lose';
    return winners.length === 1 ? 'win' : 'draw';
  });
}

function winningSeats({ maxRounds, players, winnerSeat, roundDeltas }: Okey101Match): number[] {
  const lowest = (points: number[]) => points.flatMap((value, seat) => (value === Math.min(...points) ? [seat] : []));
  if (maxRounds > 1) return lowest(players.map((player) => player.score));
  if (winnerSeat !== null) return [winnerSeat];
  return roundDeltas && players.some((player) => player.opened) ? lowest(roundDeltas) : [];
}
