import { own } from '../../core/lookup';
import { leagueFloors } from '../../core/progression';
import type { LeagueEntry, LeagueView } from '../../core/service/socialApi';
import { isBot, type User } from '../../core/store/records';

/** How many places the longest board has. */
export const LEAGUE_MAX = 20;

/** A player's league points; nobody stands below the floor of their league. */
export const pointsOf = ({ leaguePoints = 0, rank }: Pick<User, 'leaguePoints' | 'rank'>): number =>
  Math.max(leaguePoints, own<number>(leagueFloors(), rank) ?? 0);

/**
 * For a service without a league: the best of those whom the phone knows. Only who has played has a place. `me` is absent
 * while nobody is signed in.
 */
export function phoneBoard(users: readonly User[], me?: User): LeagueView {
  const others = users.filter((user) => user.id !== me?.id && !isBot(user));
  const items = [...others, ...(me ? [me] : [])]
    .filter(({ gamesPlayed = 0 }) => gamesPlayed > 0)
    .map((user) => ({ user, points: pointsOf(user), wins: user.wins ?? 0, games: user.gamesPlayed ?? 0 }))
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
