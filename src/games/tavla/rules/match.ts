import { normalizeOptions } from '../../../core/catalog';
import type { MatchSetup, SetupSeat, TurnBasedMatchState } from '../../engine';
import type { Rng } from '../../random';
import { diceToPlay, type SeatCheckerCounts, startPos } from './board';
import { type DiceSeed, newSeed, type OpeningDice, rollOpening } from './dice';

const { target: DEFAULT_TARGET, turn: DEFAULT_TURN_SEC } = normalizeOptions('tavla', null);

/** Where a checker moves from or to: a point in seat 0's numbering, the bar, or the tray for borne-off checkers. */
export type CheckerSource = number | 'bar';
export type CheckerTarget = number | 'off';

export interface TavlaMove {
  seat: number;
  from: CheckerSource;
  to: CheckerTarget;
  die: number;
  hit: boolean;
}

export interface TavlaTurn {
  seat: number;
  dice: number[];
  moves: TavlaMove[];
  /** Whether the turn passed with dice that couldn't be played. */
  blocked: boolean;
}

export interface TavlaRoundResult {
  winner: number;
  points: number;
  /** Whether the loser had not borne off a single checker. */
  mars: boolean;
}

interface TavlaPlayer extends SetupSeat {
  score: number;
}

export interface TavlaState extends TurnBasedMatchState {
  gameType: 'tavla';
  phase: 'playing' | 'finished';
  tableId: string;
  tableName: string;
  stake: number;
  target: number;
  turnSec: number;
  players: TavlaPlayer[];
  pos: [SeatCheckerCounts, SeatCheckerCounts];
  /** Whether the dice of this turn have been thrown. */
  rolled: boolean;
  /** The two dice of the current throw, or none before it. In the opening turn, the larger one is first. */
  dice: number[];
  /** The dice still to play: a double counts four times. */
  remaining: number[];
  turnMoves: TavlaMove[];
  lastTurn: TavlaTurn | null;
  opening: OpeningDice;
  openingTurn: boolean;
  result: TavlaRoundResult | null;
  seed: DiceSeed;
}

type Options = Record<string, unknown> | null | undefined;

function integerBetween(value: unknown, min: number, max: number): number | null {
  const number = Number(value);
  return Number.isInteger(number) && number >= min && number <= max ? number : null;
}

export const targetOf = (options: Options) => integerBetween(options?.target, 1, 15) ?? DEFAULT_TARGET;
export const turnSecOf = (options: Options) => integerBetween(options?.turn, 5, 300) ?? DEFAULT_TURN_SEC;

export function newTavlaMatch(setup: MatchSetup, rng: Rng): TavlaState {
  if (setup.seats.length < 2) throw new Error('Tavla iki kişiliktir');
  return {
    gameType: 'tavla',
    seq: 0,
    turnSeq: 1,
    matchOver: false,
    tableId: setup.tableId,
    tableName: setup.tableName,
    stake: setup.stake,
    target: targetOf(setup.options),
    turnSec: turnSecOf(setup.options),
    players: setup.seats.slice(0, 2).map((seat) => ({ ...seat, score: 0 })),
    ...openRound(1, rng, setup.starter),
  };
}

/** Starts the next round. Returns the same record if a round is running or the match is over. */
export function nextTavlaRound(state: TavlaState, rng: Rng): TavlaState {
  if (state.phase !== 'finished' || state.matchOver) return state;
  return { ...state, seq: state.seq + 1, turnSeq: state.turnSeq + 1, ...openRound(state.round + 1, rng) };
}

/** Returns the fields of a new round. The starter plays the two opening dice, without another throw. */
function openRound(round: number, rng: Rng, forcedStarter?: number) {
  const { opening, starter, seed } = rollOpening(newSeed(rng), forcedStarter);
  const remaining = diceToPlay(...opening.dice);
  return {
    phase: 'playing' as const,
    round,
    starter,
    turn: starter,
    pos: [startPos(), startPos()] as [SeatCheckerCounts, SeatCheckerCounts],
    rolled: true,
    dice: [...remaining],
    remaining,
    turnMoves: [],
    lastTurn: null,
    opening,
    openingTurn: true,
    result: null,
    seed,
  };
}

/** Returns the seat's own side as `me` and the opponent's as `op`. */
export const checkersBySide = ({ pos }: TavlaState, seat: number) => ({ me: pos[seat], op: pos[1 - seat] });
