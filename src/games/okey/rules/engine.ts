import { okeyFormatOf, okeyStartOf } from '../../../core/catalog';
import type { TurnEngine } from '../../engine';
import { soleWinnerPayout } from '../../tilekit/rules/payout';
import { TURN_SECONDS } from '../../tilekit/rules/turn';
import { okeyBotStep, okeyTimeoutStep } from './bots';
import { checkOkeyState, newOkeyMatch, nextOkeyRound, type OkeyMatch, okeyMatchOutcome } from './match';
import { applyOkeyAction, isOkeyAction, type OkeyAction, type OkeyEvent, okeyHasDrawn } from './steps';
import { type OkeySeatView, okeyViewFor } from './view';

/** Pace of a match in milliseconds, on the service and on a phone that hosts the match itself. */
export const LOCAL_OKEY_TIMING = {
  /** A person's whole turn, including the draw. */
  turnMs: TURN_SECONDS * 1000,
  /** A bot's delay before drawing, and before discarding. */
  botDrawMs: 1600,
  botActMs: 2200,
  /** Pause between two hands. */
  nextRoundMs: 12_000,
};

/** The only option is the table's `rounds`, which encodes both the format and the start score. */
export const ENGINE: TurnEngine<OkeyMatch, OkeyAction, OkeySeatView, OkeyEvent> = {
  kind: 'turn',
  gameType: 'okey',
  newMatch: ({ options: { rounds }, ...setup }, rng) =>
    newOkeyMatch({ ...setup, format: okeyFormatOf(rounds), startScore: okeyStartOf(rounds) }, rng),
  nextRound: nextOkeyRound,
  applyAction: applyOkeyAction,
  botStep: (match, seat) => okeyBotStep(match, seat),
  timeoutStep: okeyTimeoutStep,
  checkState: checkOkeyState,
  viewFor: okeyViewFor,
  matchOutcome: (match) => soleWinnerPayout(okeyMatchOutcome(match)),
  isAction: isOkeyAction,
  turnMs: () => LOCAL_OKEY_TIMING.turnMs,
  botDelayMs: (match, seat) => LOCAL_OKEY_TIMING[okeyHasDrawn(match, seat) ? 'botActMs' : 'botDrawMs'],
};
