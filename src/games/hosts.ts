import type { GameKey } from '../core/catalog';
import { ENGINE as BATAK } from './batak/rules/engine';
import { ENGINE as CASUS } from './casus/rules/engine';
import { type CasusMatch, isActive } from './casus/rules/match';
import { ENGINE as CIZ } from './ciz/rules/engine';
import type { CizMatch } from './ciz/rules/match';
import type { GameEngine, GameEvent, MatchOutcome, MatchState, SeatView, TurnEngine, TurnState } from './engine';
import { ENGINE as GECE } from './gece/rules/engine';
import { type GeceState, geceLiving } from './gece/rules/match';
import { LOCAL_OKEY_TIMING, ENGINE as OKEY } from './okey/rules/engine';
import { botStep, timeoutStep } from './okey101/rules/autoplay';
import { checkState, hasDrawn, matchOutcome, newMatch, nextRound, type Okey101Match } from './okey101/rules/match';
import { applyAction, isOkey101Action, type Okey101Action, type Okey101Event } from './okey101/rules/steps';
import { type Okey101View, viewFor } from './okey101/rules/view';
import { HAND_SIZE } from './pisti/rules/cards';
import { ENGINE as PISTI } from './pisti/rules/engine';
import type { PistiState } from './pisti/rules/match';
import type { Rng } from './random';
import { ENGINE as RENK } from './renk/rules/engine';
import { ENGINE as TAVLA } from './tavla/rules/engine';
import { soleWinnerPayout } from './tilekit/rules/payout';
import { TURN_SECONDS } from './tilekit/rules/turn';

/** What a table says about the match that is played at it. */
export interface HostedTable {
  options: Record<string, number>;
  rounds: number;
  mode: 'TEK' | 'ESLI';
}

/** A game as the host of its matches needs it: the rules, and the pace that the table's screen counts on. */
export interface HostedGame {
  engine: GameEngine;
  /** The options of a match at this table, for `newMatch` and `turnMs`. */
  matchOptions(table: HostedTable): Record<string, number>;
  /** After a round the next one is dealt when all people have asked for it, and at the latest after this time. */
  nextRoundMs: number;
  /** In a game of phases: a player whose connection is gone stays in the match, since nobody has to wait for them. */
  keepsAbsent?: true;
  /** Whether the seat may speak and write to the table while the match runs. Without it, everybody may. */
  isHeard?(state: MatchState, seat: number): boolean;
  /** What the seat has said, where the match itself keeps the talk. */
  saidBy?(state: MatchState, seat: number): { id: unknown; text: string }[];
  /** What the seat has drawn, where that is the game. */
  drawnBy?(state: MatchState, seat: number): unknown;
  /** Whether everybody has had a turn. Who is left alone before that has beaten nobody, and moves up no league. */
  hasGoneRound?(state: MatchState): boolean;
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
  matchOutcome: (match) => soleWinnerPayout(matchOutcome(match)),
  isAction: isOkey101Action,
  turnMs: () => TURN_SECONDS * 1000,
  // Time to see who is on turn, and then what was drawn and laid.
  botDelayMs: (match, seat) => (hasDrawn(match, seat) ? 1600 : 1800),
};

/** How the matches of each game are hosted. */
export const HOSTED_GAMES: Record<GameKey, HostedGame> = {
  okey101: {
    engine: OKEY101,
    matchOptions: ({ rounds, mode }) => ({ rounds, pairs: mode === 'ESLI' ? 1 : 0 }),
    // The hand's card and its scores are looked at without a countdown.
    nextRoundMs: 20_000,
    // The table shows the end of the last hand by itself, and the result after it.
    endPauseMs: 0,
  },
  okey: {
    engine: OKEY,
    matchOptions: ({ rounds }) => ({ rounds }),
    nextRoundMs: LOCAL_OKEY_TIMING.nextRoundMs,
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
  renk: {
    engine: RENK,
    matchOptions: ({ options }) => options,
    // A match is one hand.
    nextRoundMs: 0,
    // The last card flies to the pile before the end card covers the table.
    endPauseMs: 1500,
  },
  batak: {
    engine: BATAK,
    matchOptions: ({ options }) => options,
    // The last trick takes two seconds of it, and four lines are read.
    nextRoundMs: 20_000,
    // The last trick is swept up, and the deal's result is read.
    endPauseMs: 6000,
  },
  tavla: {
    engine: TAVLA,
    matchOptions: ({ options }) => options,
    nextRoundMs: 15_000,
    // The last checker is borne off, and the round's result is read.
    endPauseMs: 4000,
  },
  gece: {
    engine: GECE,
    matchOptions: ({ options }) => options,
    // A match has no rounds that anybody deals.
    nextRoundMs: 0,
    keepsAbsent: true,
    // The dead know too much.
    isHeard: (state, seat) => state.matchOver || geceLiving((state as GeceState).players[seat]),
    // Who has won, and what everybody was.
    endPauseMs: 5000,
  },
  ciz: {
    engine: {
      ...CIZ,
      tick: (state, now, rng) => CIZ.tick(reseeded(state as CizMatch, rng), now, rng),
      leave: (state, seat, now, rng) => CIZ.leave(reseeded(state as CizMatch, rng), seat, now, rng),
    },
    matchOptions: ({ options }) => options,
    // Its drawings follow each other by themselves.
    nextRoundMs: 0,
    saidBy: (state, from) => (state as CizMatch).chat.filter(({ seat, text }) => seat === from && text !== ''),
    drawnBy: (state, from) => ((state as CizMatch).drawer === from ? (state as CizMatch).strokes : undefined),
    hasGoneRound: (state) => (state as CizMatch).round > 1,
    // The last word has been shown by then.
    endPauseMs: 0,
  },
  casus: {
    engine: CASUS,
    matchOptions: ({ options }) => options,
    // A match has no rounds that anybody deals.
    nextRoundMs: 0,
    // A caught spy knows who was caught, and listens.
    isHeard: (state, seat) => state.matchOver || isActive((state as CasusMatch).players[seat]),
    // The turned card, the place and the winner are seen before the end card covers them.
    endPauseMs: 4000,
  },
};

/** All words of a match follow from one number, which a clever phone could find out from the first ones. */
const reseeded = (match: CizMatch, rng: Rng): CizMatch => ({ ...match, seed: Math.floor(rng() * 2 ** 32) });

function pistiFirstDeal({ dealNo, deck }: PistiState): GameEvent[] {
  const deal = { kind: 'deal', dealNo, handCount: HAND_SIZE, deckCount: deck.length };
  return [deal];
}

/** Dealing is no step of an engine, so the host announces the round: the table sounds and flies the tiles on it. */
export function roundStartEvents(engine: GameEngine, state: TurnState): GameEvent[] {
  const dealt = { kind: 'round_start', round: state.round, starter: state.starter };
  return engine.kind === 'turn' ? [dealt, ...(engine.roundStartEvents?.(state) ?? [])] : [dealt];
}

/**
 * The chips that each seat gets out of the pot. Those who won, or who tie for the first place, share the whole pot; what
 * can't be shared evenly goes to the first of them. A seat that draws without a share gets its stake back, and one that
 * lost gets nothing, also when nobody won. `extra` is settled between the seats apart from it.
 */
export function potShares(outcome: MatchOutcome, stake: number, pot = stake * outcome.length): number[] {
  const winner = outcome.findIndex((seat) => seat.share > 0);
  if (winner < 0) return outcome.map((seat) => (seat.outcome === 'draw' ? stake : 0));
  // A third of the pot may come out a hair below the whole number.
  const chips = outcome.map((seat) => Math.floor(pot * seat.share + 1e-6));
  const odd = pot - chips.reduce((sum, part) => sum + part, 0);
  chips[winner] += odd;
  return chips;
}
