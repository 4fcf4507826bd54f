/*
 * Binds the Batak rules to the shared turn engine interface and works out who wins a finished
 * match. ENGINE only maps the interface's names to functions; the match itself lives in the
 * BatakState they are given.
 */
import { type MatchOutcome, type TurnEngine, winnersPayout } from '../../engine';
import { batakBotDelayMs, batakBotStep, batakTimeoutStep } from './bots';
import { teamOf } from './cards';
import { checkBatakState } from './check';
import { type BatakState, newBatakMatch, nextBatakRound } from './match';
import { applyBatakAction, type BatakAction, type BatakEvent, batakTurnMs, isBatakAction } from './steps';
import { type BatakView, batakViewFor } from './view';

/**
 * Splits the prize equally between the seats with the most points. Partners always have the same score. If all seats
 * are level, nobody wins.
 */
export function batakMatchOutcome({ phase, matchOver, players, pairs }: BatakState): MatchOutcome | null {
  // A finished deal isn't enough: phase is also 'finished' between deals, while matchOver is still
  // false.
  if (phase !== 'finished' || !matchOver) return null;
  const scores = players.map((_, seat) => players[pairs ? teamOf(seat) : seat].score);
  const best = Math.max(...scores);
  // With pairs scoring 30 and 22, the scores are 30, 22, 30, 22 and the winners are seats 0 and 2.
  const winners = scores.flatMap((score, seat) => (score === best ? [seat] : []));
  return winnersPayout(players.length, winners.length === players.length ? [] : winners);
}

export const ENGINE: TurnEngine<BatakState, BatakAction, BatakView, BatakEvent> = {
  kind: 'turn',
  gameType: 'batak',
  newMatch: newBatakMatch,
  nextRound: nextBatakRound,
  applyAction: applyBatakAction,
  botStep: batakBotStep,
  timeoutStep: batakTimeoutStep,
  checkState: checkBatakState,
  viewFor: batakViewFor,
  matchOutcome: batakMatchOutcome,
  isAction: isBatakAction,
  turnMs: batakTurnMs,
  botDelayMs: batakBotDelayMs,
};
