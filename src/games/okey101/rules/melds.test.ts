/*
 * Checks the rules for sets, pairs and openings on short strings of tiles, which `parseTiles`
 * turns into tiles and `formatTiles` turns back for comparison. The cases go from single sets to
 * whole openings and then to sets found on a rack. All of them share `TEST_OKEY`, so `*` and a
 * real blue 7 are wild, while `f` is played as a plain blue 7. No state passes between tests.
 */
import { extractIdenticalPairs } from '../../tilekit/rules/pairs';
import { formatTiles, parseTiles, TEST_OKEY } from '../../tilekit/rules/testTiles';
import {
  attachTilesToSet,
  evaluateOpening,
  laidOpenPoints,
  laidValidGroups,
  normalizeSetTilesOrder,
  setPoints,
  validatePairs,
  validateSet,
} from './melds';
import { emptyRack, putTile, toRackSlots } from './tiles';

// Columns: the tiles, their order on the table, and the points. An okey counts as the tile it
// replaces, so `r13 r12 *` is 11 + 12 + 13 = 36. It goes above the run unless 13 is already there.
test.each([
  ['r1 r2 r3', 'r1 r2 r3', 6],
  ['r13 r12 *', '* r12 r13', 36],
  ['r2 * r1', 'r1 r2 *', 6],
  ['r5 * r6', 'r5 r6 *', 18],
  ['r6 r3 * *', 'r3 * * r6', 18],
  ['r1 r2 r3 r4 r5 r6 r7 r8 r9 r10 r11 r12 r13', 'r1 r2 r3 r4 r5 r6 r7 r8 r9 r10 r11 r12 r13', 91],
  ['b8 f b6', 'b6 f b8', 21],
  ['b9 k9 *', 'k9 b9 *', 27],
  ['b5 k5 r5 y5', 'r5 y5 k5 b5', 20],
  ['r5 * k5 *', 'r5 k5 * *', 20],
  // One tile with two okeys scores as a group, but it is laid as a run.
  ['r13 * *', '* * r13', 39],
  ['r4 * *', 'r4 * *', 12],
])('accepts %s as a set', (input, laid, points) => {
  const set = parseTiles(input);
  expect(validateSet(set, TEST_OKEY)).toBe(true);
  expect(formatTiles(normalizeSetTilesOrder(set, TEST_OKEY))).toBe(laid);
  expect(setPoints(set, TEST_OKEY)).toBe(points);
});

// A run can't wrap from 13 to 1, and okeys must fill the whole gap: `r2 r6` needs three, for 3, 4
// and 5.
test.each([
  'r12 r13 r1',
  'r13 r1 r2',
  'r5 r5 k5',
  'r5 k5 b5 y5 *',
  'r5 r6',
  'r5 r6 k7',
  'r5 r5 r6 r7',
  'r2 r6 * *',
  'r1 r2 r3 r4 r5 r6 r7 r8 r9 r10 r11 r12 r13 *',
])('rejects %s as a set', (input) => {
  expect(validateSet(parseTiles(input), TEST_OKEY)).toBe(false);
  expect(setPoints(parseTiles(input), TEST_OKEY)).toBe(0);
});

// A natural tile can take over the value of an okey, which then moves to an end: above 7 in the
// first case, but below 11 in the second, where 13 blocks the top. The result is null if nothing
// is added, or if the laid tiles weren't a set before.
test.each([
  ['r5 * r7', 'r6', 'r5 r6 r7 *'],
  ['r11 * r13', 'r12', '* r11 r12 r13'],
  ['r5 r6 r7', 'r4', 'r4 r5 r6 r7'],
  ['r5 k5 b5', 'y5', 'r5 y5 k5 b5'],
  ['r5 k5 b5 y5', '*', null],
  ['r5 r6 r7', 'r9', null],
  ['r5 r6', 'r7', null],
  ['r5 r6 r7', '', null],
])('for the set %s and the added tiles "%s", returns %s', (laid, added, joined) => {
  const found = attachTilesToSet(parseTiles(laid), parseTiles(added), TEST_OKEY);
  expect(found && formatTiles(found)).toBe(joined);
});

test.each([
  ['r5 r5', true],
  ['r5 *', true],
  ['* *', true],
  ['b7 f', true],
  ['r5 k5', false],
  ['r5 r5 r5', false],
  ['r5 r5 r6 r7 * *', true],
  ['r5 r6 r7 r8 * *', false],
])('%s splits into pairs: %s', (input, valid) => {
  // A blue 7 is an okey here, so it pairs with anything.
  expect(validatePairs(parseTiles(input), TEST_OKEY, 1)).toBe(valid);
});

// The okey goes to y3 because it is the last of the singles k9, b2 and y3.
test('pairs okeys with the last singles and returns the tiles without a partner', () => {
  const { pairs, leftover } = extractIdenticalPairs(parseTiles('r5 k9 r5 b2 y3 *'), TEST_OKEY);
  expect(pairs.map(formatTiles)).toEqual(['r5 r5', 'y3 *']);
  expect(formatTiles(leftover)).toBe('k9 b2');
});

const closed = [false, false] as const;
const bySeries = [true, false] as const;
const byPairs = [true, true] as const;
const PAIR = 'r1 r1';

// The last column holds the points if the melds are accepted, otherwise the reason for refusal.
// The first opening is worth 36 + 39 + 18 + 8 = 101.
test.each([
  ['no melds', closed, [], 'Açılacak per yok'],
  ['exactly 101 points', closed, ['r11 r12 r13', 'k13 r13 b13', 'r5 r6 r7', 'k2 r2 y2 b2'], 101],
  ['100 points', closed, ['r11 r12 r13', 'k13 r13 b13', 'r3 r4 r5 r6 r7'], 'Açılış için en az 101 puan gerekir (100)'],
  ['only four pairs', closed, [PAIR, PAIR, PAIR, PAIR], 'Çift açılış: en az 5 çift gerekir'],
  ['five pairs', closed, [PAIR, PAIR, PAIR, PAIR, PAIR], 0],
  ['five pairs, two of them in one meld', closed, ['r1 r1 k2 k2', PAIR, PAIR, PAIR], 0],
  ['a pair together with a run', closed, [PAIR, 'r5 r6 r7'], 'Çift ve seri aynı anda açılamaz'],
  ["two tiles that don't match", closed, ['r5 k5'], 'Çift açılış: en az 5 çift gerekir'],
  ['a single tile', closed, ['r5'], 'Geçersiz seri/per'],
  ['a small set after opening with series', bySeries, ['r1 r2 r3'], 6],
  ['a pair after opening with series', bySeries, [PAIR], 'Seriden açtın; çift indiremezsin'],
  ['a pair after opening with pairs', byPairs, [PAIR], 0],
  ["two tiles that don't match after opening with pairs", byPairs, ['r5 k5'], 'Geçersiz çift'],
])('checks whether a player may lay %s', (_what, [opened, openedWithPairs], melds, answer) => {
  const check = evaluateOpening(
    melds.map((meld) => parseTiles(meld)),
    TEST_OKEY,
    opened,
    openedWithPairs,
  );
  expect(check.ok ? check.points : check.reason).toBe(answer);
});

test('separates sets that touch on the rack', () => {
  const rack = toRackSlots(parseTiles('r3 r4 r5 b9 k9 y9'));
  expect(laidValidGroups(rack, TEST_OKEY).map(formatTiles)).toEqual(['r3 r4 r5', 'b9 k9 y9']);
  expect(laidOpenPoints(rack, TEST_OKEY)).toBe(39);
});

// The group `k4 b4 r4` starts further left, but the run of four wins and uses up r4.
test('cuts out the longest set first and never spans a gap', () => {
  const touching = toRackSlots(parseTiles('k4 b4 r4 r5 r6 r7'));
  expect(laidValidGroups(touching, TEST_OKEY).map(formatTiles)).toEqual(['r4 r5 r6 r7']);
  let separated = emptyRack();
  parseTiles('r4 r5 r6').forEach((tile, i) => {
    // Fills slots 0, 2 and 4, so an empty slot splits an otherwise valid run.
    separated = putTile(separated, tile, i * 2);
  });
  expect(laidValidGroups(separated, TEST_OKEY)).toEqual([]);
});
