/*
 * Joins the tavla rules into the one object that the shared turn engine works with, and derives
 * the payout of a match from its final record.
 */
import { type MatchOutcome, type TurnEngine, winnersPayout } from '../../engine';
import { tavlaBotDelayMs, tavlaBotStep, tavlaTimeoutStep } from './bots';
import { checkTavlaState } from './check';
import { newTavlaMatch, nextTavlaRound, type TavlaState, turnSecOf } from './match';
import { applyTavlaAction, isTavlaAction, type TavlaAction, type TavlaEvent, tavlaRoundStartEvents } from './steps';
import { type TavlaView, tavlaViewFor } from './view';

/**
 * Returns null until the whole match is over; a finished round alone isn't enough. Without a
 * result, the first player at the target wins, and if there is none, the payout gets an empty
 * winner list.
 */
export function tavlaMatchOutcome({ phase, matchOver, players, target, result }: TavlaState): MatchOutcome | null {
  if (phase !== 'finished' || !matchOver) return null;
  const winner = result?.winner ?? players.findIndex((player) => player.score >= target);
  return winnersPayout(players.length, winner < 0 ? [] : [winner]);
}

export const ENGINE: TurnEngine<TavlaState, TavlaAction, TavlaView, TavlaEvent> = {
  kind: 'turn',
  gameType: 'tavla',
  newMatch: newTavlaMatch,
  nextRound: nextTavlaRound,
  applyAction: applyTavlaAction,
  botStep: tavlaBotStep,
  timeoutStep: tavlaTimeoutStep,
  checkState: checkTavlaState,
  viewFor: tavlaViewFor,
  matchOutcome: tavlaMatchOutcome,
  isAction: isTavlaAction,
  // Options hold seconds: 30 becomes 30000. Values outside 5 to 300 fall back to the default.
  turnMs: (options) => turnSecOf(options) * 1000,
  botDelayMs: tavlaBotDelayMs,
  roundStartEvents: tavlaRoundStartEvents,
};
