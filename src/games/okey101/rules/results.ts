/** What the results read of a game. The local player sits at seat 0. */
export interface PlayedGame {
  phase: string;
  players: readonly { user: { id: string }; score: number; opened: boolean }[];
  /** "me", the user id of another seat, or nobody. */
  winnerId: string | null;
  roundDeltas?: readonly number[];
  matchOver?: boolean;
  round?: number;
  maxRounds?: number;
}

/** The seat that finished the hand, or −1. */
export function finisherSeat({ winnerId, players }: PlayedGame): number {
  if (!winnerId) return -1;
  return winnerId === 'me' ? 0 : players.findIndex((player) => player.user.id === winnerId);
}

/** The seat that won the hand: the finisher, or the cheapest hand when the stock ran out; −1 for nobody. */
export function handWinnerSeat(game: PlayedGame): number {
  if (game.winnerId) return finisherSeat(game);
  if (game.phase !== 'finished' || !game.players.some((player) => player.opened)) return -1;
  const { players, roundDeltas } = game;
  const costs = roundDeltas?.length === players.length ? roundDeltas : players.map((player) => player.score);
  const lowest = Math.min(...costs);
  const seat = costs.indexOf(lowest);
  return costs.lastIndexOf(lowest) === seat ? seat : -1;
}

export function isMatchOver(game: PlayedGame): boolean {
  if (game.phase !== 'finished') return false;
  return typeof game.matchOver === 'boolean' ? game.matchOver : (game.round || 1) >= (game.maxRounds || 1);
}

/** How it ended for the local player: a match of several hands by the total, anything else by the hand. */
export function resultOutcome(game: PlayedGame): 'win' | 'lose' | 'draw' {
  if ((game.maxRounds || 1) > 1 && isMatchOver(game)) {
    const scores = game.players.map((player) => player.score);
    const lowest = Math.min(...scores);
    if (scores[0] > lowest) return 'lose';
    return scores.lastIndexOf(lowest) > 0 ? 'draw' : 'win';
  }
  const winner = handWinnerSeat(game);
  if (winner < 0) return 'draw';
  return winner === 0 ? 'win' : 'lose';
}
