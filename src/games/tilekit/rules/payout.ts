import { type MatchOutcome, type SeatMatchOutcome, winnersPayout } from '../../engine';

/** Pays the prize to the winner. A tie for first place has no winner, and every seat gets its stake back. */
export function soleWinnerPayout(outcomes: readonly SeatMatchOutcome['outcome'][] | null): MatchOutcome | null {
  return outcomes && winnersPayout(outcomes.length, outcomes.includes('win') ? [outcomes.indexOf('win')] : []);
}
