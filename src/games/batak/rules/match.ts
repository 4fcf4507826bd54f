import { normalizeOptions } from '../../../core/catalog';
import type { Suit } from '../../cards/suitsAndRanks';
import type { MatchSetup, SetupSeat, TurnBasedMatchState } from '../../engine';
import type { Rng } from '../../random';
import { type BatakCard, dealHands, nextSeat, SEATS, type TrickEntry } from './cards';

export interface BatakPlayer extends SetupSeat {
  /** Match total, updated at the end of each deal. */
  score: number;
  hand: BatakCard[];
  /** Tricks won in this deal. */
  tricks: number;
}

/** One bid or pass in the bidding. A pass has the value null. */
export interface BatakBid {
  seat: number;
  value: number | null;
}

export interface BatakTrick {
  cards: TrickEntry[];
  winner: number;
}

export interface DealScore {
  /** Whether the contract was made. */
  made: boolean;
  deltas: number[];
  /** For the even seats, then the odd ones; null if everybody plays alone. */
  teamTricks: [number, number] | null;
  teamDeltas: [number, number] | null;
}

export interface FinishedDeal extends DealScore {
  round: number;
  bidder: number;
  bid: number;
  trump: Suit;
  tricks: number[];
}

export interface BatakOptions {
  pairs: boolean;
  deals: number;
  /** Whether spades are trump in every deal. */
  kozMaca: boolean;
}

export type BatakStage = 'bid' | 'trump' | 'play';

export interface BatakState extends TurnBasedMatchState, BatakOptions {
  gameType: 'batak';
  phase: 'playing' | 'finished';
  /** The seat before the starter. */
  dealer: number;
  stage: BatakStage;
  bids: BatakBid[];
  passed: boolean[];
  /** The highest bid; 0 if there is none. */
  bid: number;
  /** The seat with the highest bid. Once the bidding is over, it has the contract. */
  bidder: number | null;
  trump: Suit | null;
  trumpBroken: boolean;
  leader: number;
  trick: TrickEntry[];
  tricks: BatakTrick[];
  lastTrick: BatakTrick | null;
  dealResult: FinishedDeal | null;
  results: FinishedDeal[];
  players: BatakPlayer[];
}

export function batakOptions(options?: Record<string, unknown> | null): BatakOptions {
  const { pairs, deals, kozMaca } = normalizeOptions('batak', options);
  return { pairs: pairs === 1, deals, kozMaca: kozMaca === 1 };
}

export function newBatakMatch(setup: MatchSetup, rng: Rng): BatakState {
  if (setup.seats.length !== SEATS) throw new Error('Batak 4 kişiyle oynanır');
  const starter = setup.starter ?? Math.floor(rng() * SEATS);
  return {
    gameType: 'batak',
    seq: 1,
    round: 1,
    turnSeq: 0,
    ...batakOptions(setup.options),
    ...freshDeal(((starter % SEATS) + SEATS) % SEATS),
    results: [],
    players: dealTo(
      setup.seats.map((seat) => ({ ...seat, score: 0 })),
      rng,
    ),
  };
}

/**
 * Starts the next deal, in which the seat after the last starter bids first. Returns `state` itself if a deal is still
 * running or the match is over.
 */
export function nextBatakRound(state: BatakState, rng: Rng): BatakState {
  if (state.phase !== 'finished' || state.matchOver) return state;
  return {
    ...state,
    seq: state.seq + 1,
    round: state.round + 1,
    turnSeq: state.turnSeq + 1,
    ...freshDeal(nextSeat(state.starter)),
    players: dealTo(state.players, rng),
  };
}

const freshDeal = (starter: number) => ({
  phase: 'playing' as const,
  starter,
  dealer: (starter + SEATS - 1) % SEATS,
  turn: starter,
  stage: 'bid' as const,
  bids: [],
  passed: Array<boolean>(SEATS).fill(false),
  bid: 0,
  bidder: null,
  trump: null,
  trumpBroken: false,
  leader: starter,
  trick: [],
  tricks: [],
  lastTrick: null,
  dealResult: null,
  matchOver: false,
});

function dealTo(seats: readonly (SetupSeat & { score: number })[], rng: Rng): BatakPlayer[] {
  const hands = dealHands(rng);
  return seats.map((seat, index) => ({ ...seat, hand: hands[index], tricks: 0 }));
}
