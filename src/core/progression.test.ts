/*
 * Checks league progress, match statistics and the record after a match against the default rules,
 * since nothing here calls `applyLevelAndLeagueRules`.
 */
import { type EarnedProgress, inRankLp, leagueProgress, matchStats, userAfterMatch } from './progression';
import { currentUserSeed } from './store/builtIns';

// For `constructor`, `indexOf` gives -1, so the first league counts as the next one. Both floors
// are 0, and `pct` is 1 instead of 0 / 0.
test.each([
  ["points below the league's floor", 'GUMUS', 120, { lp: 300, floor: 300, next: 800, pct: 0, left: 500 }],
  ['the top league', 'EFSANE', 5000, { lp: 5000, floor: 3000, next: null, pct: 1, left: 0 }],
  ['an unknown league', 'constructor', 0, { lp: 0, floor: 0, next: 0, pct: 1, left: 0 }],
])('computes the league progress for %s', (_what, rank, leaguePoints, expected) => {
  expect(leagueProgress({ rank, leaguePoints })).toEqual(expected);
});

test('keeps counts within possible values', () => {
  // 1234.5 rounds to 1235, less the floor of 800; 700 lies below that floor and gives 0.
  expect([inRankLp('ALTIN', 1234.5), inRankLp('ALTIN', 700)]).toEqual([435, 0]);
  expect(matchStats({ gamesPlayed: 10, wins: 12 })).toEqual({ games: 10, wins: 10, winRate: 100 });
  expect(matchStats({ gamesPlayed: 3, wins: 1 }).winRate).toBe(33);
  expect(matchStats({})).toEqual({ games: 0, wins: 0, winRate: 0 });
});

test("a match's result updates the player's record", () => {
  // Without a `gain`, `isCounted` is false whatever XP the seed has, so the match is applied.
  const progress = {
    xp: { after: 340, levelAfter: 3 },
    league: { after: 310, rankAfter: 'GUMUS' },
  } as EarnedProgress;
  const player = { ...currentUserSeed, gamesPlayed: 4, wins: 1 };
  const won = { level: 3, xp: 340, leaguePoints: 310, rank: 'GUMUS', gamesPlayed: 5, wins: 2 };
  expect(userAfterMatch(player, progress, 'win')).toEqual({ ...player, ...won });
  // `leagueFloors` has no such key, so the player keeps the seed's rank.
  const unknown = { ...progress, league: { ...progress.league, rankAfter: 'TUNÇ' } };
  expect(userAfterMatch(player, unknown, 'draw')).toEqual({ ...player, ...won, rank: 'BRONZ', wins: 1 });
});
