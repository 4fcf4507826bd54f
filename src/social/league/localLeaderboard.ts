import { ownPropertyOf } from '../../core/lookup';
import { leagueFloors } from '../../core/progression';
import type { LeagueEntry, LeagueView } from '../../core/service/socialApi';
import { isBot, type User } from '../../core/store/records';

/** Maximum number of places on a board. */
export const LEAGUE_MAX = 20;

/** Returns a player's league points, which are at least the minimum of their league. */
export const leaguePointsOf = ({ leaguePoints = 0, rank }: Pick<User, 'leaguePoints' | 'rank'>): number =>
  Math.max(leaguePoints, ownPropertyOf<number>(leagueFloors(), rank) ?? 0);

/**
 * Ranks the players that this phone knows, for a service without a league. Only those who have played get a place. `me`
 * is undefined while nobody is signed in.
 */
export function localLeaderboard(users: readonly User[], me?: User): LeagueView {
  const others = users.filter((user) => user.id !== me?.id && !isBot(user));
  const items = [...others, ...(me ? [me] : [])]
    .filter(({ gamesPlayed = 0 }) => gamesPlayed > 0)
    .map((user) => ({ user, points: leaguePointsOf(user), wins: user.wins ?? 0, games: user.gamesPlayed ?? 0 }))
    .sort((a, b) => b.points - a.points || b.wins - a.wins || a.games - b.games)
    .slice(0, LEAGUE_MAX)
    .map(
      ({ user, points, wins, games }, index): LeagueEntry => ({
        pos: index + 1,
        id: user.id,
        name: user.name,
        avatarUrl: user.avatarUrl,
        rank: user.rank,
        isVip: user.isVip === true,
        points,
        lp: points,
        wins,
        games,
        isMe: user.id === me?.id,
      }),
    );
  return { items, me: items.find(({ isMe }) => isMe) ?? null, resetsIn: null };
}
