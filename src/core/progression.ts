import { CONTENT_DEFAULTS, LEAGUES, type League, type LevelAndLeagueRules } from './contentDefaults';
import { ownPropertyOf } from './lookup';
import type { User } from './store/records';

export type MatchResult = 'win' | 'draw' | 'lose';

/**
 * XP and league points from a match, as settled by the service. The bars of the result card run from `before` to
 * `after`.
 */
export interface EarnedProgress {
  xp: {
    before: number;
    after: number;
    gain: number;
    levelBefore: number;
    levelAfter: number;
    floorBefore: number;
    nextBefore: number | null;
    floor: number;
    next: number | null;
  };
  league: {
    before: number;
    after: number;
    gain: number;
    rankBefore: string;
    rankAfter: string;
    floorBefore: number;
    nextBefore: number | null;
    floor: number;
    next: number | null;
  };
}

let numbers: LevelAndLeagueRules = CONTENT_DEFAULTS.progress;

/** Applies the numbers of newly published content. */
export const applyLevelAndLeagueRules = (content: LevelAndLeagueRules): void => {
  numbers = content;
};

/** League points at which each league begins. */
export const leagueFloors = (): Record<League, number> => numbers.leagueFloors;

const floorOf = (rank: string): number => ownPropertyOf<number>(numbers.leagueFloors, rank) ?? 0;

/** The XP at which a level begins. */
export const xpForLevel = (level: number): number => numbers.xpStep * level * (level - 1);

/** Points above the floor of the player's league. */
export const inRankLp = (rank: string, points: number): number => Math.max(0, Math.round(points) - floorOf(rank));

export interface LeagueProgress {
  lp: number;
  floor: number;
  /** Floor of the next league; null in the top league. */
  next: number | null;
  /** Progress towards the next league, from 0 to 1. */
  pct: number;
  left: number;
}

export function leagueProgress(user: Pick<User, 'rank' | 'leaguePoints'>): LeagueProgress {
  const floor = floorOf(user.rank);
  const lp = Math.max(user.leaguePoints ?? 0, floor);
  const nextLeague = LEAGUES[LEAGUES.indexOf(user.rank as League) + 1];
  if (!nextLeague) return { lp, floor, next: null, pct: 1, left: 0 };
  const next = floorOf(nextLeague);
  const pct = next === floor ? 1 : Math.min(1, Math.max(0, (lp - floor) / (next - floor)));
  return { lp, floor, next, pct, left: Math.max(0, next - lp) };
}

export function matchStats(user: Pick<User, 'gamesPlayed' | 'wins'>): { games: number; wins: number; winRate: number } {
  const games = Math.max(0, user.gamesPlayed ?? 0);
  const wins = Math.min(games, Math.max(0, user.wins ?? 0));
  return { games, wins, winRate: games === 0 ? 0 : Math.round((wins / games) * 100) };
}

/**
 * Whether the player's XP shows that their record already includes the match. The result can arrive late, or again
 * after a lost connection.
 */
const isCounted = ({ xp = 0 }: User, { gain, after }: EarnedProgress['xp']) => gain > 0 && xp >= after;

export function userAfterMatch(user: User, progress: EarnedProgress, outcome: MatchResult): User {
  if (isCounted(user, progress.xp)) return user;
  const { rankAfter } = progress.league;
  return {
    ...user,
    level: progress.xp.levelAfter,
    xp: progress.xp.after,
    leaguePoints: progress.league.after,
    rank: Object.hasOwn(numbers.leagueFloors, rankAfter) ? rankAfter : user.rank,
    gamesPlayed: (user.gamesPlayed ?? 0) + 1,
    wins: (user.wins ?? 0) + (outcome === 'win' ? 1 : 0),
  };
}
