import { type MatchOutcome, winnersPayout } from '../../engine';
import type { CizMatch } from './match';

interface Scored {
  score: number;
  left: boolean;
}

export interface CizRankRow extends Scored {
  seat: number;
  /** Starts at 1. If two players share rank 1, the next one has rank 3. */
  rank: number;
}

/** Ranks players by score, and those who left below all others. */
export function rankPlayers(players: readonly Scored[]): CizRankRow[] {
  const rows = players
    .map(({ score, left }, seat) => ({ seat, score, left }))
    .sort((a, b) => Number(a.left) - Number(b.left) || b.score - a.score || a.seat - b.seat);
  return rows.map((row) => ({
    ...row,
    rank: 1 + rows.findIndex(({ left, score }) => left === row.left && score === row.score),
  }));
}

/** Returns the seats with the highest score among the players who stayed. */
export function topSeats(players: readonly Scored[]): number[] {
  const best = Math.max(...players.map(({ score, left }) => (left ? -1 : score)));
  return players.flatMap(({ score, left }, seat) => (!left && score === best ? [seat] : []));
}

export function matchOutcome({ phase, matchOver, winners, players }: CizMatch): MatchOutcome | null {
  if (phase !== 'over' || !matchOver) return null;
  const stayed = winners.filter((seat) => players[seat] && !players[seat].left);
  if (stayed.length > 0) return winnersPayout(players.length, stayed);
  return players.map(() => ({ outcome: 'lose', share: 0, extra: 0 }));
}
