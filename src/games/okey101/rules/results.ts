/** The fields of a game that its results depend on. The local player is seat 0. */
export interface GameStateForResults {
  phase: string;
  players: readonly { user: { id: string }; score: number; opened: boolean }[];
  /** Who finished the hand: "me", the user id of another seat, or null for nobody. */
  winnerId: string | null;
  roundDeltas?: readonly number[];
  matchOver?: boolean;
  round?: number;
  maxRounds?: number;
}

/** Returns the seat that finished the hand, or −1. */
export function finisherSeat({ winnerId, players }: GameStateForResults): number {
  if (!winnerId) return -1;
  return winnerId === 'me' ? 0 : players.findIndex((player) => player.user.id === winnerId);
}

const lowestOf = (points: readonly number[]): number[] =>
  points.flatMap((value, seat) => (value === Math.min(...points) ? [seat] : []));

/**
 * Returns the seat that finished the hand. If the stock ran out, returns the seats with the fewest penalty points, or
 * none if nobody had opened.
 */
function handWinners(game: GameStateForResults): number[] {
  if (game.winnerId) return [finisherSeat(game)].filter((seat) => seat >= 0);
  if (game.phase !== 'finished' || !game.players.some((player) => player.opened)) return [];
  const { players, roundDeltas } = game;
  return lowestOf(roundDeltas?.length === players.length ? roundDeltas : players.map((player) => player.score));
}

/** Returns the seat that won the hand, or −1 if there is no single winner. */
export function handWinnerSeat(game: GameStateForResults): number {
  const winners = handWinners(game);
  return winners.length === 1 ? winners[0] : -1;
}

export function isMatchOver(game: GameStateForResults): boolean {
  if (game.phase !== 'finished') return false;
  return typeof game.matchOver === 'boolean' ? game.matchOver : (game.round || 1) >= (game.maxRounds || 1);
}

const endsByTotal = (game: GameStateForResults) => (game.maxRounds || 1) > 1 && isMatchOver(game);

/**
 * Returns the seats in first place. At the end of a match of several hands the total score decides, otherwise the
 * result of the hand.
 */
const bestSeats = (game: GameStateForResults): number[] =>
  endsByTotal(game) ? lowestOf(game.players.map((player) => player.score)) : handWinners(game);

/** Returns the result for the local player. */
export function resultOutcome(game: GameStateForResults): 'win' | 'lose' | 'draw' {
  const best = bestSeats(game);
  if (best.length === 1) return best[0] === 0 ? 'win' : 'lose';
  // There is no single winner. If only this hand counts, that is a draw for everyone. If the total score of several
  // hands decides, players below the tie for first place lose. `outcomeForPayout` turns this into a draw.
  return endsByTotal(game) && !best.includes(0) ? 'lose' : 'draw';
}

/**
 * Returns the outcome for the local player. Without a single winner, it is a draw. If the phone reports the match to
 * the service, it sends this outcome, and the payout depends on it.
 */
export const outcomeForPayout = (game: GameStateForResults) =>
  bestSeats(game).length === 1 ? resultOutcome(game) : 'draw';
