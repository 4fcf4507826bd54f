/*
 * Checks which tables the filters let through and how many filters count as active, using one
 * shared list of four fake tables. The quick filters and game chips of `TablesScreen` run on the
 * same list, so a change to a table here alters several expectations at once. The last test is
 * separate: it checks how far rows glide when a list changes.
 */
import { fakeTable } from '../../core/service/fakePlayer';
import { useAppStore } from '../../core/store';
import type { Table } from '../../core/store/records';
import { applyQuickFilter, gameFilterChips } from './TablesScreen';
import {
  activeFilterCount,
  applyTableFilters,
  DEFAULT_TABLE_FILTERS,
  stakeInBand,
  type TableFilters,
} from './tableFilters';
import { rowGlideDistances } from './useAnimatedRows';

// The stakes sit on both sides of each limit, so a gap or an overlap between two bands would fail.
// The text 'çok' is no number and counts as 0, which puts it in LOW.
test.each([
  [10_000, 'LOW'],
  [0, 'LOW'],
  ['çok', 'LOW'],
  [10_001, 'MID'],
  [100_000, 'MID'],
  [100_001, 'HIGH'],
])('a stake of %s is only in the band %s', (stake, band) =>
  expect(['LOW', 'MID', 'HIGH'].filter((id) => stakeInBand(stake, id))).toEqual([band]),
);

const person = (popular = false) => ({ ...useAppStore.getState().user, popular });
/**
 * Rows are told apart by what they fail: `full` has 2 players on 2 seats, `locked` has a password,
 * and `okey` alone has a stake above 10,000, a city and a league.
 */
const tables: Table[] = [
  fakeTable({ id: 'pairs', mode: 'ESLI', players: [person(true)] }),
  fakeTable({ id: 'okey', gameType: 'okey', stake: 50_000, city: 'Ordu', rankTier: 'ALTIN' }),
  fakeTable({ id: 'full', gameType: 'pisti', maxPlayers: 2, players: [person(), person()] }),
  fakeTable({ id: 'locked', hasPassword: true }),
];
const idsOf = (list: Table[]) => list.map(({ id }) => id).join();

// An explicit `undefined` overwrites the default game when the objects are spread, so the first
// row checks that it still means 'ALL' and isn't counted as active.
test.each<[Partial<TableFilters>, string, number]>([
  [{ game: undefined }, 'pairs,okey,full,locked', 0],
  [{ stake: 'MID' }, 'okey', 1],
  [{ mode: 'TEK' }, 'okey,full,locked', 1],
  [{ game: 'okey101' }, 'pairs,locked', 1],
  [{ seatsOnly: true, hideLocked: true }, 'pairs,okey', 2],
  [{ stake: 'HIGH', mode: 'ESLI', game: 'renk', seatsOnly: true, hideLocked: true }, '', 5],
])('the filters %j leave "%s"', (changes, ids, count) => {
  const filters = { ...DEFAULT_TABLE_FILTERS, ...changes };
  expect([idsOf(applyTableFilters(tables, filters)), activeFilterCount(filters)]).toEqual([ids, count]);
});

// OPEN drops only the full table; a password doesn't matter. FRIENDS finds `pairs` through its
// popular player.
test.each([
  ['OPEN', null, 'pairs,okey,locked'],
  ['NEAR', null, 'okey'],
  ['FRIENDS', null, 'pairs'],
  ['ALL', 'ALTIN', 'okey'],
] as const)('the quick filter %s with the league %s leaves "%s"', (quick, tier, ids) =>
  expect(idsOf(applyQuickFilter(tables, quick, tier, 'Ordu'))).toBe(ids),
);

test('counts the tables of each game whichever game is selected, and puts games that are not open yet last', () => {
  const settings = { game_state_renk: 'soon', game_state_pisti: 'on', game_state_okey: 'off' };
  // `hideLocked` removes `locked`, so 'ALL' counts the other three, although only `full` is a
  // pisti table.
  const chips = gameFilterChips(tables, { ...DEFAULT_TABLE_FILTERS, game: 'pisti', hideLocked: true }, settings);
  expect(chips.slice(0, 4)).toEqual([
    { key: 'ALL', count: 3 },
    { key: 'okey101', count: 1, locked: false },
    { key: 'pisti', count: 1, locked: false },
    { key: 'renk', count: 0, locked: true },
  ]);
});

// Letters are rows, and the number is the index of the first visible row, or -1 for the header.
// Distances are counted in rows from that one: without `c`, `d` goes from 2 below `b` to 1 below
// it, which gives 1.
test.each([
  ['a row above appears and another disappears', 'abcde', 'xycde', 2, {}],
  ['a row above disappears', 'abcde', 'bcde', 2, {}],
  ['a new row appears on top while the header is visible', 'abc', 'xabc', -1, { a: -1, b: -1, c: -1 }],
  ['a visible row disappears', 'abcde', 'abde', 1, { d: 1, e: 1 }],
  ['the first visible row disappears', 'abcd', 'acd', 1, { c: 1, d: 1 }],
])('rows move relative to the first visible one if %s', (_name, before, now, first, moves) =>
  expect(Object.fromEntries(rowGlideDistances([...before], [...now], first))).toEqual(moves),
);
