import type { GameKey } from '../core/catalog';
import { ENGINE as BATAK } from './batak/rules/engine';
import { ENGINE as CASUS } from './casus/rules/engine';
import { type CasusMatch, isActive } from './casus/rules/match';
import { ENGINE as CIZ } from './ciz/rules/engine';
import type { CizMatch } from './ciz/rules/match';
import type {
  GameEngine,
  GameEvent,
  MatchOutcome,
  MatchState,
  SeatView,
  TurnBasedMatchState,
  TurnEngine,
} from './engine';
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

/** The settings of a table that the options of its match depend on. */
export interface HostedTableSettings {
  options: Record<string, number>;
  rounds: number;
  mode: 'TEK' | 'ESLI';
}

/** What the service needs to know about a game to run its matches, such as the rules and the length of pauses. */
export interface HostedGameDefinition {
  engine: GameEngine;
  /** Returns the options of a match at this table, for `newMatch` and `turnMs`. */
  matchOptions(table: HostedTableSettings): Record<string, number>;
  /**
   * Milliseconds between the end of a round and the next deal. If all connected people ask for the next round, it is
   * dealt earlier.
   */
  nextRoundMs: number;
  /** Disconnected players aren't removed from a running match. */
  keepsAbsent?: true;
  /**
   * Whether the game lets the seat speak and write to the table during the match. Games that mute nobody don't need
   * this function.
   */
  mayTalkInMatch?(state: MatchState, seat: number): boolean;
  /** Returns what the seat has said, for games that store the chat in the match record. */
  saidBy?(state: MatchState, seat: number): { id: unknown; text: string }[];
  /** Returns the current drawing if it is by this seat, for games about drawing. */
  drawnBy?(state: MatchState, seat: number): unknown;
  /**
   * Whether the first round, in which everyone has a turn, is over. If all opponents leave before that, the last player
   * has beaten nobody, so the win earns no league points.
   */
  hasGoneRound?(state: MatchState): boolean;
  /** Milliseconds between the end of the match and its announcement, for example for the table's last animation. */
  endPauseMs: number;
}

/** Adapts the 101 Okey rules to the common engine interface. */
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
  // Before the draw, the player needs time to see whose turn it is. After it, they need time to follow each of the
  // bot's moves.
  botDelayMs: (match, seat) => (hasDrawn(match, seat) ? 1600 : 1800),
};

/** The rules and hosting settings of each game. */
export const HOSTED_GAME_DEFINITIONS: Record<GameKey, HostedGameDefinition> = {
  okey101: {
    engine: OKEY101,
    matchOptions: ({ rounds, mode }) => ({ rounds, pairs: mode === 'ESLI' ? 1 : 0 }),
    // Leaves time to look at the results page, which shows no countdown to the next hand.
    nextRoundMs: 20_000,
    // No pause is needed, because the table's screen itself decides how long it shows the last hand before the result.
    endPauseMs: 0,
  },
  okey: {
    engine: OKEY,
    matchOptions: ({ rounds }) => ({ rounds }),
    nextRoundMs: LOCAL_OKEY_TIMING.nextRoundMs,
    // No pause is needed, because the table's screen itself decides how long it shows the last hand before the result.
    endPauseMs: 0,
  },
  pisti: {
    // Later deals of a round happen in an engine step, which announces them. The first deal doesn't, so it is announced
    // here.
    engine: { ...PISTI, roundStartEvents: pistiFirstDeal },
    matchOptions: ({ options }) => options,
    nextRoundMs: 15_000,
    // Leaves time to sweep up the last pile and count the round before the end card covers the table.
    endPauseMs: 6000,
  },
  renk: {
    engine: RENK,
    matchOptions: ({ options }) => options,
    // A match is a single hand.
    nextRoundMs: 0,
    // Leaves time for the last card to fly to the pile before the end card covers the table.
    endPauseMs: 1500,
  },
  batak: {
    engine: BATAK,
    matchOptions: ({ options }) => options,
    // The animation of the last trick takes about two of these seconds. The others are for reading the deal's result.
    nextRoundMs: 20_000,
    // Leaves time to sweep up the last trick and read the deal's result.
    endPauseMs: 6000,
  },
  tavla: {
    engine: TAVLA,
    matchOptions: ({ options }) => options,
    nextRoundMs: 15_000,
    // Leaves time to bear off the last checker and read the round's result.
    endPauseMs: 4000,
  },
  gece: {
    engine: GECE,
    matchOptions: ({ options }) => options,
    // This game has no rounds to deal.
    nextRoundMs: 0,
    keepsAbsent: true,
    // Dead players can listen but not speak.
    mayTalkInMatch: (state, seat) => state.matchOver || geceLiving((state as GeceState).players[seat]),
    // Leaves time to see who won, and the players' roles.
    endPauseMs: 5000,
  },
  ciz: {
    engine: {
      ...CIZ,
      tick: (state, now, rng) => CIZ.tick(reseeded(state as CizMatch, rng), now, rng),
      leave: (state, seat, now, rng) => CIZ.leave(reseeded(state as CizMatch, rng), seat, now, rng),
    },
    matchOptions: ({ options }) => options,
    // The engine starts each new drawing itself.
    nextRoundMs: 0,
    saidBy: (state, from) => (state as CizMatch).chat.filter(({ seat, text }) => seat === from && text !== ''),
    drawnBy: (state, from) => ((state as CizMatch).drawer === from ? (state as CizMatch).strokes : undefined),
    hasGoneRound: (state) => (state as CizMatch).round > 1,
    // No pause is needed, because a match that is played to its end has already shown the last word.
    endPauseMs: 0,
  },
  casus: {
    engine: CASUS,
    matchOptions: ({ options }) => options,
    // This game has no rounds to deal.
    nextRoundMs: 0,
    // Players who are out can listen but not speak.
    mayTalkInMatch: (state, seat) => state.matchOver || isActive((state as CasusMatch).players[seat]),
    // Leaves time to see the winner and the place before the end card covers them.
    endPauseMs: 4000,
  },
};

/**
 * Returns the match with a new random seed. Otherwise, a manipulated phone could calculate the first seed from the
 * first words, and then all later words from that seed.
 */
const reseeded = (match: CizMatch, rng: Rng): CizMatch => ({ ...match, seed: Math.floor(rng() * 2 ** 32) });

function pistiFirstDeal({ dealNo, deck }: PistiState): GameEvent[] {
  const deal = { kind: 'deal', dealNo, handCount: HAND_SIZE, deckCount: deck.length };
  return [deal];
}

/**
 * Returns the events that announce a new round. The host sends them, because dealing isn't an engine step. The table
 * can use them to play sounds and to animate the deal.
 */
export function roundStartEvents(engine: GameEngine, state: TurnBasedMatchState): GameEvent[] {
  const roundStart = { kind: 'round_start', round: state.round, starter: state.starter };
  return engine.kind === 'turn' ? [roundStart, ...(engine.roundStartEvents?.(state) ?? [])] : [roundStart];
}

/**
 * Returns each seat's chips from the pot. The seats that have a share split the whole pot, and any remainder goes to
 * the first of them. If no seat has a share, a draw returns the stake and a loss returns nothing. `extra` is settled
 * separately.
 */
export function splitPot(outcome: MatchOutcome, stake: number, pot = stake * outcome.length): number[] {
  const winner = outcome.findIndex((seat) => seat.share > 0);
  if (winner < 0) return outcome.map((seat) => (seat.outcome === 'draw' ? stake : 0));
  // Shares such as 1/3 aren't exact. As a precaution, add a little, so that a rounding error can't cost a chip.
  const chips = outcome.map((seat) => Math.floor(pot * seat.share + 1e-6));
  const remainder = pot - chips.reduce((sum, part) => sum + part, 0);
  chips[winner] += remainder;
  return chips;
}
