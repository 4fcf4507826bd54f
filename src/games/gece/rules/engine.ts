/*
 * Gathers the rules of the game in one object that satisfies the interface for games played in
 * phases, and works out each seat's result once a match is over.
 */
import type { MatchOutcome, PhaseEngine } from '../../engine';
import { checkGeceState } from './check';
import { type GeceState, newGeceMatch } from './match';
import { applyGeceAction, type GeceAction, type GeceEvent, geceLeave, geceTick, hasWon, isGeceAction } from './steps';
import { type GeceView, geceViewFor } from './view';

/** Divides the prize among the winners, dead or alive. In a draw, players who stayed get their stake back. */
export function geceMatchOutcome({ matchOver, winner, players }: GeceState): MatchOutcome | null {
  if (!matchOver || !winner) return null;
  // This is 0 if everybody on the winning team has left, but then no player reaches the division
  // below. With four winners, each gets a share of 1/4.
  const winners = players.filter((player) => hasWon(player, winner)).length;
  return players.map((player) => {
    if (winner === 'draw') return { outcome: player.left ? 'lose' : 'draw', share: 0, extra: 0 };
    if (hasWon(player, winner)) return { outcome: 'win', share: 1 / winners, extra: 0 };
    return { outcome: 'lose', share: 0, extra: 0 };
  });
}

export const ENGINE: PhaseEngine<GeceState, GeceAction, GeceView, GeceEvent> = {
  kind: 'phase',
  gameType: 'gece',
  newMatch: newGeceMatch,
  applyAction: applyGeceAction,
  tick: geceTick,
  leave: geceLeave,
  checkState: checkGeceState,
  viewFor: geceViewFor,
  matchOutcome: geceMatchOutcome,
  isAction: isGeceAction,
};
