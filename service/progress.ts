import { CONTENT_DEFAULTS, LEAGUES } from '../src/core/contentDefaults';
import { type EarnedProgress, type MatchResult, xpForLevel } from '../src/core/progression';
import { addToWeek } from './league';
import { leagueAt, levelAt } from './players';
import type { Service } from './service';
import type { Account } from './state';

const { leagueFloors, lpGain, xpGain } = CONTENT_DEFAULTS.progress;

function leagueSpan(points: number) {
  const rank = leagueAt(points);
  const above = LEAGUES[LEAGUES.indexOf(rank) + 1];
  return { rank, floor: leagueFloors[rank], next: above ? leagueFloors[above] : null };
}

/**
 * Adds a match to the player's level and, unless it was a walkover, to their league points. A match that the player
 * `left` counts as lost, but earns no experience. Otherwise players could level up by joining matches and leaving them
 * again.
 */
export function addMatchToProgress(
  service: Service,
  player: Account,
  result: MatchResult | 'left',
  isWalkover = false,
): EarnedProgress {
  const before = { xp: player.xp, points: player.leaguePoints };
  const outcome = result === 'left' ? 'lose' : result;
  player.xp += result === 'left' ? 0 : xpGain[result];
  player.leaguePoints = Math.max(0, player.leaguePoints + (isWalkover ? 0 : lpGain[outcome]));
  addToWeek(player, outcome, player.leaguePoints - before.points);
  player.gamesPlayed++;
  if (outcome === 'win') player.wins++;
  service.changed();

  const [levelBefore, levelAfter] = [levelAt(before.xp), levelAt(player.xp)];
  const [leagueBefore, leagueAfter] = [leagueSpan(before.points), leagueSpan(player.leaguePoints)];
  return {
    xp: {
      before: before.xp,
      after: player.xp,
      gain: player.xp - before.xp,
      levelBefore,
      levelAfter,
      floorBefore: xpForLevel(levelBefore),
      nextBefore: xpForLevel(levelBefore + 1),
      floor: xpForLevel(levelAfter),
      next: xpForLevel(levelAfter + 1),
    },
    league: {
      before: before.points,
      after: player.leaguePoints,
      gain: player.leaguePoints - before.points,
      rankBefore: leagueBefore.rank,
      rankAfter: leagueAfter.rank,
      floorBefore: leagueBefore.floor,
      nextBefore: leagueBefore.next,
      floor: leagueAfter.floor,
      next: leagueAfter.next,
    },
  };
}
