/*
 * Compares rack layouts, written as two strings of tiles, with what the placement code returns.
 * The first table gives `placeGroups` ready-made groups, and the second gives `arrangeOkeyRack` a
 * plain hand, so that the choice of groups is tested as well.
 */
import { formatTiles, parseTiles, TEST_OKEY } from '../../tilekit/rules/testTiles';
import { arrangeOkeyRack, placeGroups } from './rack';

/**
 * The pattern drops the empty slots at the end of a row. An empty row keeps one "-", because its
 * first dash has no space before it.
 */
const rows = (rack: Parameters<typeof formatTiles>[0]) =>
  [rack.slice(0, 10), rack.slice(10)].map((row) => formatTiles(row).replace(/( -)+$/, ''));

test.each([
  [
    "a group that doesn't fit into a row goes to the next one",
    ['r1 r2 r3 r4', 'k1 k2 k3', 'y1 y2 y3'],
    'b1 b9',
    ['r1 r2 r3 r4 - k1 k2 k3', 'y1 y2 y3 - b1 b9'],
  ],
  ['an empty hand leaves the rack empty', [], '', ['-', '-']],
  [
    'a group longer than a row continues with the loose tiles',
    ['r1 r2 r3 r4 r5 r6 r8 r9 r10 r11 r12 r13'],
    'k1',
    ['r1 r2 r3 r4 r5 r6 r8 r9 r10 r11', 'r12 r13 k1'],
  ],
  [
    'loose tiles fill the gaps if no row has space for all of them',
    ['r1 r2 r3', 'k1 k2 k3', 'y1 y2 y3 y4'],
    'b1 b2 b3 b4 b5 b6 b8',
    ['r1 r2 r3 b1 k1 k2 k3 b2 b3 b4', 'y1 y2 y3 y4 b5 b6 b8'],
  ],
])('%s', (_rule, groups, loose, expected) => {
  expect(rows(placeGroups(groups.map(parseTiles), parseTiles(loose), 10, 2))).toEqual(expected);
});

// With fifteen tiles, the rack leaves out one that can finish. In the second case that is y12:
// without it the okey extends k9 to k12, and 14 tiles are covered. Leaving out the okey would
// strand y12. Five groups of three stay whole, as removing any tile breaks one.
test.each([
  [
    'runs, sets, couples and singles',
    'series',
    'k9 y4 b2 r9 b12 y3 b9 y5 r13 r2 k3 k4 b2',
    ['y3 y4 y5 - r9 k9 b9 - k3 k4', 'r2 b2 - r13 b2 b12'],
  ],
  [
    'a hand of five groups, with the finishing tile apart',
    'series',
    'r7 r8 r9 k9 k10 k11 y12 k12 * r6 y6 k6 r5 y5 k5',
    ['r7 r8 r9 - k9 k10 k11 k12 *', 'r5 y5 k5 - r6 y6 k6 - y12'],
  ],
  [
    'a hand that an okey can finish, with the okey apart',
    'series',
    'r7 r8 r9 k1 k2 k3 k4 y12 k12 b12 * r6 y6 k6 b6',
    ['r7 r8 r9 - k1 k2 k3 k4 - *', 'r6 y6 k6 b6 - y12 k12 b12'],
  ],
  [
    'a hand of five groups of three, which no tile can finish',
    'series',
    'r7 r8 r9 k1 k2 k3 y12 k12 b12 r4 y4 k4 b9 b10 b11',
    ['r7 r8 r9 - k1 k2 k3 y12 k12 b12', 'b9 b10 b11 - r4 y4 k4'],
  ],
  ['pairs by colour, then the other tiles', 'pairs', 'k9 r4 b2 k9 y3 r4 f b1', ['r4 r4 - k9 k9 - y3 b1 b2 f', '-']],
  ['an okey and a single tile as a pair', 'pairs', 'k9 k9 y3 r4 *', ['r4 * - k9 k9 - y3', '-']],
] as const)('arranges %s', (_what, mode, hand, expected) => {
  expect(rows(arrangeOkeyRack(parseTiles(hand), TEST_OKEY, mode))).toEqual(expected);
});
