/*
 * Checks against the default stakes how the first stake of a new table is chosen and capped by the
 * balance, how the prize is worded and how the selectable games are ordered.
 */
import type { GameKey, TableOptions } from '../../core/catalog';
import { CONTENT_DEFAULTS } from '../../core/contentDefaults';
import { initialStake, nearestStakeIndex, pickableGames, prizeLine, topPayableStakeIndex } from './newTable';

const { stakes } = CONTENT_DEFAULTS;

test.each<[GameKey, number, number]>([
  ['okey101', 0, 1000],
  ['okey101', 30_000, 25_000],
  ['okey101', 60_000, 50_000],
  ['okey101', 2_000_000, 50_000],
  ['pisti', 3000, 3000],
  ['pisti', 900_000, 5000],
])('for a new table of %s and a balance of %d, first offers a stake of %d', (game, chips, stake) => {
  expect(initialStake(game, chips, stakes)).toBe(stake);
});

test('the stake can be raised up to the balance and no further', () => {
  const steps = stakes.okey101.stakes;
  expect(steps[topPayableStakeIndex(steps, 2_000_000)]).toBe(1_000_000);
  // 500 is below the lowest step, so the index falls back to 0 instead of the -1 of a failed
  // search.
  expect(topPayableStakeIndex(steps, 500)).toBe(0);
  expect(steps[nearestStakeIndex(26_000, steps, 2_000_000)]).toBe(25_000);
  // The nearest step is 1_000_000 itself, but a balance of 60_000 caps the index at that of
  // 50_000.
  expect(steps[nearestStakeIndex(1_000_000, steps, 60_000)]).toBe(50_000);
});

// The pot is stake times seats, so ten players at 5000 give 50.000.
test.each<[GameKey, number, TableOptions, string]>([
  ['renk', 10_000, { players: 4, canak: 1 }, 'Kazanan 40.000 alır + çanaktaki çipler'],
  ['batak', 10_000, { pairs: 1 }, 'Kazanan takım ödülü paylaşır: 40.000'],
  ['gece', 5000, { players: 10 }, 'Kazanan taraf havuzu paylaşır: en çok 50.000'],
  ['tavla', 5000, {}, 'Kazanan masanın ödülünü alır: 10.000'],
])('describes what the winners get in %s at a stake of %d with the options %j', (game, stake, options, line) => {
  expect(prizeLine(game, stake, options)).toBe(line);
});

test('games that are not open yet come last and are locked', () => {
  const games = pickableGames({ game_types: 'okey101', game_state_pisti: 'on' });
  const locked = games.map((game) => game.locked);
  // Without a locked game `indexOf` would return -1 and fail this, so at least one must be locked.
  expect(locked.lastIndexOf(false)).toBeLessThan(locked.indexOf(true));
  expect(games.slice(0, 2).map(({ key }) => key)).toEqual(['okey101', 'pisti']);
});
