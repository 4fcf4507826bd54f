import type { MatchSetup, SetupSeat, TurnBasedMatchState } from '../../engine';
import { type Rng, shuffleWith } from '../../random';
import {
  FLOOR_CARDS,
  FLOOR_HIDDEN,
  fullDeck,
  HAND_SIZE,
  PISTI_SEATS,
  type PistiCard,
  type PistiTally,
  targetOf,
} from './cards';

export interface PistiPlayer extends SetupSeat {
  /** Match total, updated at the end of each round. */
  score: number;
  hand: PistiCard[];
  /** Cards that the player got this round, in order. */
  taken: PistiCard[];
  pistiCount: number;
  pistiPoints: number;
}

export interface PistiMove {
  seat: number;
  card: PistiCard;
  captured: boolean;
  count: number;
  pisti: number;
}

export interface PistiState extends TurnBasedMatchState {
  gameType: 'pisti';
  phase: 'playing' | 'finished';
  target: number;
  /** The starter is always the seat after the dealer. */
  dealer: number;
  lastTaker: number | null;
  lastMove: PistiMove | null;
  roundTally: PistiTally[] | null;
  /** Cards left on the floor at the end of the round, and the seat that got them. */
  leftover: { seat: number; count: number } | null;
  dealNo: number;
  deck: PistiCard[];
  /** Bottom card first. */
  pile: PistiCard[];
  /**
   * Ids of the floor cards that were dealt face down. They stay in this list for the whole round, even after a seat has
   * taken them.
   */
  hidden: string[];
  players: PistiPlayer[];
}

type RoundBase = Omit<PistiState, 'dealNo' | 'deck' | 'pile' | 'hidden' | 'players'>;

export function newPistiMatch(setup: MatchSetup, rng: Rng): PistiState {
  if (setup.seats.length !== PISTI_SEATS) throw new Error('Pişti iki kişiyle oynanır');
  const requestedStarter = setup.starter;
  const starter = requestedStarter === 0 || requestedStarter === 1 ? requestedStarter : Math.floor(rng() * PISTI_SEATS);
  const players = setup.seats.map((seat) => ({
    ...seat,
    score: 0,
    hand: [],
    taken: [],
    pistiCount: 0,
    pistiPoints: 0,
  }));
  const base: RoundBase = {
    gameType: 'pisti',
    seq: 0,
    phase: 'playing',
    round: 1,
    starter,
    turn: starter,
    turnSeq: 1,
    matchOver: false,
    target: targetOf(setup.options),
    dealer: (starter + 1) % PISTI_SEATS,
    ...UNPLAYED,
  };
  return freshRound(base, players, rng);
}

const UNPLAYED = { lastTaker: null, lastMove: null, roundTally: null, leftover: null };

/** Returns the next round, dealt by the next seat. During a round or after the match, returns the same state. */
export function nextPistiRound(state: PistiState, rng: Rng): PistiState {
  if (state.phase !== 'finished' || state.matchOver) return state;
  const dealer = (state.dealer + 1) % state.players.length;
  const starter = (dealer + 1) % state.players.length;
  const base: RoundBase = {
    gameType: 'pisti',
    seq: state.seq + 1,
    phase: 'playing',
    round: state.round + 1,
    starter,
    turn: starter,
    turnSeq: state.turnSeq + 1,
    matchOver: false,
    target: state.target,
    dealer,
    ...UNPLAYED,
  };
  return freshRound(base, state.players, rng);
}

export function freshRound(base: RoundBase, players: readonly PistiPlayer[], rng: Rng): PistiState {
  const shuffled = shuffleWith(fullDeck(), rng);
  const pile = shuffled.slice(0, FLOOR_CARDS);
  const { hands, deck } = dealHands(shuffled.slice(FLOOR_CARDS), base.starter, players.length);
  return {
    ...base,
    dealNo: 1,
    deck,
    pile,
    hidden: pile.slice(0, FLOOR_HIDDEN).map((card) => card.id),
    players: players.map((player, seat) => ({
      ...player,
      hand: hands[seat],
      taken: [],
      pistiCount: 0,
      pistiPoints: 0,
    })),
  };
}

/** Deals a hand to each seat, the starter first. */
export function dealHands(deck: readonly PistiCard[], starter: number, seatCount: number) {
  const hands: PistiCard[][] = [];
  for (let i = 0; i < seatCount; i++) {
    hands[(starter + i) % seatCount] = deck.slice(i * HAND_SIZE, (i + 1) * HAND_SIZE);
  }
  return { hands, deck: deck.slice(seatCount * HAND_SIZE) };
}
