/*
 * Checks how served ranks are ordered and completed, and what empty or unknown input gives.
 */
import { ranksFromLeagues } from './rankList';
import { rankTones } from './rankTones';

test("uses the service's order, and the app's own values for what the service omits", () => {
  // GUMUS has no `sort`, so it counts as 0 and comes before BRONZ with 1.
  const ranks = ranksFromLeagues([
    { code: 'ALTIN', sort: 3, label: 'Gold' },
    { code: 'BRONZ', sort: 1 },
    { code: 'GUMUS' },
    { code: 'YENI', sort: 4, label: '' },
  ]);
  expect(ranks.map(({ code, label, index }) => [code, label, index])).toEqual([
    ['GUMUS', 'Gümüş', 0],
    ['BRONZ', 'Bronz', 1],
    ['ALTIN', 'Gold', 2],
    ['YENI', 'YENI', 3],
  ]);
  expect(ranks[3].color).toBe('#64748B');
  expect(ranksFromLeagues([]).map(({ code }) => code)).toEqual(['BRONZ', 'GUMUS', 'ALTIN', 'ELMAS', 'EFSANE']);
  // Plain objects inherit `constructor`, so a simple lookup would miss the fallback.
  expect(rankTones('constructor')).toEqual(rankTones('BRONZ'));
});
