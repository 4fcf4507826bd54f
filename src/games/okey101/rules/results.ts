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

const lowestOf = (points: readonly number[]): number[] =>
  points.flatMap((value, seat) => (value === Math.min(...points) ? [seat] : []));

/** The finisher, or the cheapest hands when the stock ran out; nobody when nobody had opened. */
function handWinners(game: PlayedGame): number[] {
  if (game.winnerId) return [finisherSeat(game)].filter((seat) => seat >= 0);
  if (game.phase !== 'finished' || !game.players.some((player) => player.opened)) return [];
  const { players, roundDeltas } = game;
  return lowestOf(roundDeltas?.length === players.length ? roundDeltas : players.map((player) => player.score));
}

/** The seat that won the hand, or −1 for nobody. */
export function handWinnerSeat(game: PlayedGame): number {
  const winners = handWinners(game);
  return winners.length === 1 ? winners[0] : -1;
}

export function isMatchOver(game: PlayedGame): boolean {
  if (game.phase !== 'finished') return false;
  return typeof game.matchOver === 'boolean' ? game.matchOver : (game.round || 1) >= (game.maxRounds || 1);
}

const endsByTotal = (game: PlayedGame) => (game.maxRounds || 1) > 1 && isMatchOver(game);

/** Who shares the first place: in a match of several hands by the total, else by the hand. */
const bestSeats = (game: PlayedGame): number[] =>
  endsByTotal(game) ? lowestOf(game.players.map((player) => player.score)) : handWinners(game);

/** How it ended for the local player. */
export function resultOutcome(game: PlayedGame): 'win' | 'lose' | 'draw' {
  const best = bestSeats(game);
  if (best.length === 1) return best[0] === 0 ? 'win' : 'lose';
  // A hand that nobody has won is even for all. In a match there is still a place below those who tie.
  return endsByTotal(game) && !best.includes(0) ? 'lose' : 'draw';
}

/** How the player's chips are settled: of those who tie for the first place nobody wins, and every stake goes back. */
export const settledOutcome = (game: PlayedGame) => (bestSeats(game).length === 1 ? resultOutcome(game) : 'draw');
