import type { GameKey } from '../core/catalog';
import type { GameEngine, GameEvent, MatchOutcome, SeatView, TurnEngine, TurnState } from './engine';
import { botStep, timeoutStep } from './okey101/rules/autoplay';
import { checkState, hasDrawn, matchOutcome, newMatch, nextRound, type Okey101Match } from './okey101/rules/match';
import { applyAction, isOkey101Action, type Okey101Action, type Okey101Event } from './okey101/rules/steps';
import { type Okey101View, viewFor } from './okey101/rules/view';
import { HAND_SIZE } from './pisti/rules/cards';
import { ENGINE as PISTI } from './pisti/rules/engine';
import type { PistiState } from './pisti/rules/match';

/** What a table says about the match that is played at it. */
export interface HostedTable {
  options: Record<string, number>;
  rounds: number;
  mode: 'TEK' | 'ESLI';
}

/** A game as whoever runs its matches needs it: the rules, and the pace that the table's screen counts on. */
export interface HostedGame {
  engine: GameEngine;
  /** The options of a match at this table, for `newMatch` and `turnMs`. */
  matchOptions(table: HostedTable): Record<string, number>;
  /** After a round the next one is dealt when all people have asked for it, and at the latest after this time. */
  nextRoundMs: number;
  /** The table plays its last scene before the end of the match is announced. */
  endPauseMs: number;
}

/** 101 is older than the common contract: here its engine takes that shape. */
const OKEY101: TurnEngine<Okey101Match, Okey101Action, Okey101View & SeatView, Okey101Event> = {
  kind: 'turn',
  gameType: 'okey101',
  newMatch: ({ options, ...setup }, rng) =>
    newMatch({ ...setup, maxRounds: options.rounds, mode: options.pairs ? 'ESLI' : 'TEK' }, rng),
  nextRound,
  applyAction,
  botStep: (match, seat) => botStep(match, seat),
  timeoutStep,
  checkState,
  viewFor: (match, seat, clock) => viewFor(match, seat, { gameType: 'okey101' as const, ...clock }),
  matchOutcome(match) {
    const outcomes = matchOutcome(match);
    if (!outcomes) return null;
    // Seats that tie for the lowest score share the pot.
    const best = outcomes.filter((outcome) => outcome !== 'lose').length;
    return outcomes.map((outcome) => ({ outcome, share: outcome === 'lose' ? 0 : 1 / best, extra: 0 }));
  },
  isAction: isOkey101Action,
  turnMs: () => 60_000,
  // Time to see who is on turn, and then what was drawn and laid.
  botDelayMs: (match, seat) => (hasDrawn(match, seat) ? 1600 : 1800),
};

/** The games that can be hosted. A game joins with one entry. */
export const HOSTED_GAMES: Partial<Record<GameKey, HostedGame>> = {
  okey101: {
    engine: OKEY101,
    matchOptions: ({ rounds, mode }) => ({ rounds, pairs: mode === 'ESLI' ? 1 : 0 }),
    // The hand's card and its scores are looked at without a countdown.
    nextRoundMs: 20_000,
    // The table shows the end of the last hand by itself, and the result after it.
    endPauseMs: 0,
  },
  pisti: {
    // The later deals of a round are steps of the engine and announce themselves. The first one is no step.
    engine: { ...PISTI, roundStartEvents: pistiFirstDeal },
    matchOptions: ({ options }) => options,
    nextRoundMs: 15_000,
    // The last pile is swept up and the round counted before the end card covers the table.
    endPauseMs: 6000,
  },
};

function pistiFirstDeal({ dealNo, deck }: PistiState): GameEvent[] {
  const deal = { kind: 'deal', dealNo, handCount: HAND_SIZE, deckCount: deck.length };
  return [deal];
}

/** Dealing is no step of an engine, so whoever deals announces the round: the table sounds and flies the tiles on it. */
export function roundStartEvents(engine: GameEngine, state: TurnState): GameEvent[] {
  const dealt = { kind: 'round_start', round: state.round, starter: state.starter };
  return engine.kind === 'turn' ? [dealt, ...(engine.roundStartEvents?.(state) ?? [])] : [dealt];
}

/**
 * The chips that each seat gets out of the pot. Together they are always the whole pot: when nobody won, everyone gets
 * the stake back, and what can't be shared evenly goes to the first winner. `extra` is settled between the seats apart
 * from it.
 */
export function potShares(outcome: MatchOutcome, stake: number): number[] {
  if (outcome.every((seat) => seat.share === 0)) return outcome.map(() => stake);
  const pot = stake * outcome.length;
  // A third of the pot may come out a hair below the whole number.
  const chips = outcome.map((seat) => Math.floor(pot * seat.share + 1e-6));
  const odd = pot - chips.reduce((sum, part) => sum + part, 0);
  chips[outcome.findIndex((seat) => seat.share > 0)] += odd;
  return chips;
}
