/*
 * Bundles the rules of this game into one object through which an engine can create, advance,
 * check, show and settle a match. The payout is worked out here; the other operations are passed
 * on to imported functions.
 */
import { type MatchOutcome, type PhaseEngine, winnersPayout } from '../../engine';
import { checkCasusState } from './check';
import { type CasusMatch, newCasusMatch } from './match';
import {
  applyCasusAction,
  type CasusAction,
  type CasusEvent,
  casusLeave,
  casusTick,
  hasWon,
  isCasusAction,
} from './steps';
import { type CasusView, casusViewFor } from './view';

/** Divides the prize among the winning side, including caught spies. Players who left get nothing. */
export function casusMatchOutcome({ matchOver, phase, winner, players }: CasusMatch): MatchOutcome | null {
  if (!matchOver || phase !== 'over' || !winner) return null;
  const winners = players.flatMap((player, seat) => (hasWon(player, winner) ? [seat] : []));
  // The payout list is indexed by seat. Replacing the entry of a player who left happens after the
  // shares are worked out, so nobody else's share changes.
  return winnersPayout(players.length, winners).map((outcome, seat) =>
    players[seat].left ? { outcome: 'lose', share: 0, extra: 0 } : outcome,
  );
}

export const ENGINE: PhaseEngine<CasusMatch, CasusAction, CasusView, CasusEvent> = {
  kind: 'phase',
  gameType: 'casus',
  newMatch: newCasusMatch,
  applyAction: applyCasusAction,
  tick: casusTick,
  leave: casusLeave,
  checkState: checkCasusState,
  viewFor: casusViewFor,
  matchOutcome: casusMatchOutcome,
  isAction: isCasusAction,
};
