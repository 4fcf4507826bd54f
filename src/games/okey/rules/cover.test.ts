/*
 * Tests the cover search in two ways. A table of short hands fixes the exact groups and their
 * display order, and random hands are compared with the exhaustive search. The comparison includes
 * which of several equally good covers is chosen, not just its size.
 */
import { seededRng } from '../../random';
import { formatTiles, parseTiles, TEST_OKEY } from '../../tilekit/rules/testTiles';
import { isWild, TILE_DECK_COLOR_ORDER, type Tile } from '../../tilekit/rules/tiles';
import { bruteForceCover, countTilesByFace, createAmbiguousHand, tileFaceIndex } from './bruteForceCover';
import { bestCover, createHandGroupingSearch } from './cover';

const covered = (hand: string) => bestCover(parseTiles(hand), TEST_OKEY).groups.map(formatTiles);

// Group order matters too. For r4 to r9, the run of three is tried first and already leads to six
// covered tiles, so the run of six can't replace it.
test.each([
  ['a run can start with the 1', 'r1 r2 r3', ['r1 r2 r3']],
  ['a run can end with the 1 after the 13', 'r1 r12 r13', ['r12 r13 r1']],
  ["a run can't continue past the 1", 'r1 r2 r13', []],
  ['a long run splits into short ones', 'r4 r5 r6 r7 r8 r9', ['r4 r5 r6', 'r7 r8 r9']],
  [
    'a run of all thirteen numbers splits into short ones',
    'k2 k3 k4 k5 k6 k7 k8 k9 k10 k11 k12 k13 k1',
    ['k1 k2 k3', 'k4 k5 k6', 'k7 k8 k9', 'k10 k11 k12 k13'],
  ],
  ['a set takes one number in all four colours', 'r8 k8 b8 y8', ['r8 y8 k8 b8']],
  ["a set can't hold the same colour twice", 'r8 r8 k8', []],
  ['an okey fills a gap', 'y4 * y6', ['y4 * y6']],
  ['an okey extends a run upwards if there is no gap', 'y4 y5 *', ['y4 y5 *']],
  ['an okey extends a run downwards if it ends with the 13', 'y12 y13 *', ['* y12 y13']],
  ['two okeys form a group with any tile', '* y5 *', ['y5 * *']],
  ["okeys alone don't form a group", '* *', []],
  ['a false okey stands for the face that is printed on the okey', 'b6 f b8', ['b6 f b8']],
])('%s', (_rule, hand, groups) => {
  expect(covered(hand)).toEqual(groups);
});

test('the fast search finds the same cover as the simple one, for a whole hand and with one tile removed', () => {
  // The seed also sets the okey limit (`seed % 3`) and the hand size (`seed % 4`), so 300 seeds go
  // through all 12 combinations 25 times.
  for (let seed = 0; seed < 300; seed++) {
    const hand = createAmbiguousHand(seededRng(seed), seed);
    // One search answers both queries, so the second also tests results stored by the first.
    const search = createHandGroupingSearch(hand, TEST_OKEY);
    for (const removedTile of [undefined, hand[seed % hand.length]]) {
      const remaining = hand.filter((tile) => tile !== removedTile);
      const counts = countTilesByFace(remaining);
      const wilds = remaining.filter((tile) => isWild(tile, TEST_OKEY)).length;
      const reference = bruteForceCover(counts, wilds);
      // Turns `counts` into the leftover tiles, so it must run after the reference search and
      // before the checks below.
      for (const cell of reference.groups.flatMap((group) => group.cells)) counts[cell]--;

      // Leftover 1 and 3 of a colour give bits 0 and 2, so 5.
      const values = TILE_DECK_COLOR_ORDER.map((_, color) =>
        counts.slice(color * 13, color * 13 + 13).reduce((bits, count, i) => bits | (count > 0 ? 1 << i : 0), 0),
      );
      // Including the seed makes a failure show which hand caused it.
      expect({ seed, ...search.leftover(removedTile) }).toEqual({
        seed,
        covered: reference.size,
        values,
        twins: counts.filter((count) => count === 2).length,
        wilds: wilds - reference.groups.reduce((sum, group) => sum + group.wilds, 0),
      });
      const { groups, rest } = bestCover(remaining, TEST_OKEY);
      // Sorting by cell is needed because display order can differ: 12 13 1 has the 1 last, but
      // its cell is the lowest.
      const cellsOf = (group: Tile[]) =>
        group
          .filter((tile) => !isWild(tile, TEST_OKEY))
          .map(tileFaceIndex)
          .sort((a, b) => a - b);
      // The groups themselves aren't sorted, so both searches must also choose them in the same
      // order.
      expect(groups.map(cellsOf)).toEqual(reference.groups.map(({ cells }) => [...cells].sort((a, b) => a - b)));
      expect(rest).toHaveLength(remaining.length - reference.size);
    }
  }
});
