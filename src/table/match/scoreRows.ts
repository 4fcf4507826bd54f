import type { GameSessionState } from '../../core/service/gameSession';
import type { MatchEndRowData } from './MatchEndCard';
import { type MatchWithPlayers, type NamesAndAvatarsById, seatName } from './seatNames';

/** Returns how the match ended for a seat, or undefined if the service hasn't reported it. */
export function outcomeForSeat(end: GameSessionState['end'], seat: number): string | undefined {
  const reported = end?.summary?.players;
  const outcomes = Array.isArray(reported) ? (reported as { seat?: number; outcome?: string }[]) : [];
  return outcomes.find((entry) => entry?.seat === seat)?.outcome;
}

/** Returns the rank of a score. Equal scores share a rank. */
export const rankAmongScores = (score: number, scores: readonly number[]) =>
  1 + scores.filter((other) => other > score).length;

/**
 * Returns the end card's rows for a match that is played for points, the highest score first. The service decides who
 * has won. If it doesn't say, `hasWon` decides; by default, the highest score wins.
 */
export function scoreRows(
  view: MatchWithPlayers<{ score: number }>,
  roster: NamesAndAvatarsById,
  end: GameSessionState['end'],
  hasWon = (score: number, best: number) => score === best,
): (MatchEndRowData & { score: number })[] {
  const scores = view.players.map((player) => player.score);
  const best = Math.max(...scores);
  return view.players
    .map(({ score }, seat) => {
      const outcome = outcomeForSeat(end, seat);
      return {
        rank: rankAmongScores(score, scores),
        name: seatName(view, roster, seat),
        value: `${score} puan`,
        score,
        me: seat === view.mySeat,
        seats: [seat],
        win: outcome ? outcome === 'win' : hasWon(score, best),
      };
    })
    .sort((a, b) => b.score - a.score);
}
