import { okeyFormatOf, okeyStartOf } from '../../../core/catalog';
import type { TurnEngine } from '../../engine';
import { soleWinnerPayout } from '../../tilekit/rules/payout';
import { TURN_SECONDS } from '../../tilekit/rules/turn';
import { okeyBotStep, okeyTimeoutStep } from './bots';
import { checkOkeyState, newOkeyMatch, nextOkeyRound, type OkeyMatch, okeyMatchOutcome } from './match';
import { applyOkeyAction, isOkeyAction, type OkeyAction, type OkeyEvent, okeyHasDrawn } from './steps';
import { type OkeySeatView, okeyViewFor } from './view';

/** The pace of a match, in milliseconds. The phone's own room keeps it as the service does. */
export const LOCAL_OKEY_TIMING = {
  /** A person's whole turn. */
  turnMs: TURN_SECONDS * 1000,
  /** Before a bot draws, and before it throws. */
  botDrawMs: 1600,
  botActMs: 2200,
  /** Between two hands. */
  nextRoundMs: 12_000,
};

/** The match's only option is `rounds`, as the table holds them. */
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
