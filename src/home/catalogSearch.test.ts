/*
 * Checks that game search ignores case, Turkish letters and outer spaces within a category tab,
 * and that tab counts cover just the games passed in.
 */
import { GAME_KEYS, visibleGames } from '../core/catalog';
import { type CategoryTab, countGamesInCategoryTab, findGames } from './catalogSearch';

test.each<[query: string, tab: CategoryTab, found: string]>([
  ['ÇİZ', 'tum', 'ciz'],
  ['ciz', 'tum', 'ciz'],
  [' pişti ', 'tum', 'pisti'],
  ['IŞ', 'tum', 'pisti'],
  ['okey', 'tum', 'okey101 okey'],
  ['101', 'tum', 'okey101'],
  ['kim?', 'tum', 'casus'],
  ['okey', 'kart', ''],
  ['   ', 'sesli', 'gece ciz casus'],
])('"%s" under %s finds: %s', (query, tab, found) => {
  // Joining the keys pins their order too, and a search without hits gives an empty string.
  expect(findGames(GAME_KEYS, tab, query).join(' ')).toBe(found);
});

test('leaves a disabled game out of the counts', () => {
  const games = visibleGames({ game_state_tavla: 'off' });
  expect([countGamesInCategoryTab(games, 'tum'), countGamesInCategoryTab(games, 'tahta')]).toEqual([
    GAME_KEYS.length - 1,
    0,
  ]);
});
