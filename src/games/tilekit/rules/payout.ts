import { type MatchOutcome, type SeatOutcome, winnersPayout } from '../../engine';

/** The winner takes the prize. A tie for the first place has no winner: every seat gets its stake back. */
export function soleWinnerPayout(outcomes: readonly SeatOutcome['outcome'][] | null): MatchOutcome | null {
  return outcomes && winnersPayout(outcomes.length, outcomes.includes('win') ? [outcomes.indexOf('win')] : []);
}
