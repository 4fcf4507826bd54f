import { type MatchOutcome, type SeatMatchOutcome, winnersPayout } from '../../engine';

/** Gives the whole prize to a single winner. Without one, as in a tie, the match is a draw for every seat. */
export function soleWinnerPayout(outcomes: readonly SeatMatchOutcome['outcome'][] | null): MatchOutcome | null {
  return outcomes && winnersPayout(outcomes.length, outcomes.includes('win') ? [outcomes.indexOf('win')] : []);
}
