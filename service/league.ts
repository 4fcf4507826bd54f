/*
 * Ranks players by this week's results or by their overall points. Each account stores only one
 * week, marked with its start. Nothing resets it at midnight on Monday: `weekResultsOf` treats a
 * week with another start as empty, and `addToWeek` replaces it at the player's next match. The
 * route builds the ranking anew for each request, because who appears in it depends on who asks.
 */
import type { FastifyInstance } from 'fastify';
import { CONTENT_DEFAULTS } from '../src/core/contentDefaults';
import type { MatchResult } from '../src/core/progression';
import { requireSignIn } from './accounts';
import { dateInTurkey, TURKEY_OFFSET_MS } from './calendar';
import { findAllPlayers, hasBlockBetween, isVip, leagueAt } from './players';
import { refuse } from './refusal';
import type { Service } from './service';
import type { Account, WeekResults } from './state';

const DAY = 24 * 3_600_000;
const MAX_SHOWN_PLAYERS = 20;
const { lpGain } = CONTENT_DEFAULTS.progress;

/** Returns the start of the week: midnight in Turkey on Monday. */
function mondayOf(now: number): number {
  // The Turkish date is read as midnight UTC, so `getUTCDay` gives the Turkish weekday. On Sunday
  // 8 March at 20:00 UTC, (0 + 6) % 7 goes back six days to 2 March. Subtracting the offset then
  // gives 1 March, 21:00 UTC.
  const today = Date.parse(dateInTurkey(now));
  return today - ((new Date(today).getUTCDay() + 6) % 7) * DAY - TURKEY_OFFSET_MS;
}

/** Returns the player's results since Monday. */
export function weekResultsOf(player: Account, now = Date.now()): WeekResults {
  const from = mondayOf(now);
  return player.week.from === from ? player.week : { from, points: 0, games: 0, wins: 0 };
}

/**
 * Counts one finished match. An outcome other than a win adds only to the games, along with its
 * points, which may be 0.
 */
export function addToWeek(player: Account, outcome: MatchResult, points: number) {
  const { from, ...week } = weekResultsOf(player);
  const wins = week.wins + Number(outcome === 'win');
  player.week = { from, points: week.points + points, games: week.games + 1, wins };
}

export function leagueRoutes(app: FastifyInstance, service: Service) {
  app.get(
    '/v1/league',
    requireSignIn(service, (player, request) => {
      const { period } = request.query as { period?: string };
      if (period !== 'week' && period !== 'all') return refuse(422, 'period_invalid');
      // Taken once, so that all rows and `resetsIn` refer to the same week even if midnight passes
      // meanwhile.
      const now = Date.now();
      const isWeekly = period === 'week';
      const ranking = findAllPlayers(service)
        // Guests don't appear in other players' lists, but see where they would rank.
        .filter((one) => (one.provider !== 'guest' || one.id === player.id) && !hasBlockBetween(player, one))
        .map((one) => {
          const { points, games, wins } = isWeekly
            ? weekResultsOf(one, now)
            : { points: one.leaguePoints, games: one.gamesPlayed, wins: one.wins };
          return { one, points, games, wins };
        })
        .filter(({ games }) => games > 0)
        .sort((a, b) => b.points - a.points || b.wins - a.wins || a.games - b.games)
        .map(({ one, ...counts }, index) => ({
          pos: index + 1,
          id: one.id,
          name: one.name,
          avatarUrl: one.avatarUrl,
          gender: one.gender || 'M',
          rank: leagueAt(one.leaguePoints),
          isVip: isVip(one),
          lp: one.leaguePoints,
          ...counts,
          isMe: one.id === player.id,
        }));
      // `me` is searched in the whole ranking, so players below the shown places still see their
      // position. It's null if they have no games in the period.
      return {
        items: ranking.slice(0, MAX_SHOWN_PLAYERS),
        me: ranking.find(({ isMe }) => isMe) ?? null,
        points: lpGain,
        resetsIn: isWeekly ? Math.ceil((mondayOf(now) + 7 * DAY - now) / 1000) : null,
      };
    }),
  );
}
