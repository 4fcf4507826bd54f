import { seededRng } from '../../random';
import { OKEY, text, tiles } from '../../tilekit/rules/testTiles';
import { BUILD_COLORS, isWild, type Tile } from '../../tilekit/rules/tiles';
import { bestCover, searchCovers } from './cover';
import { cellOf, countFaces, crowdedHand, plainCover } from './plainCover';

const covered = (hand: string) => bestCover(tiles(hand), OKEY).groups.map(text);

test.each([
  ['the 1 opens a run', 'r1 r2 r3', ['r1 r2 r3']],
  ['the 1 closes a run', 'r1 r12 r13', ['r12 r13 r1']],
  ['no run goes on after the 1', 'r1 r2 r13', []],
  ['short runs come first', 'r4 r5 r6 r7 r8 r9', ['r4 r5 r6', 'r7 r8 r9']],
  [
    'thirteen tiles are the longest run',
    'k2 k3 k4 k5 k6 k7 k8 k9 k10 k11 k12 k13 k1',
    ['k1 k2 k3', 'k4 k5 k6', 'k7 k8 k9', 'k10 k11 k12 k13'],
  ],
  ['one number in all colours', 'r8 k8 b8 y8', ['r8 y8 k8 b8']],
  ['a colour counts once in a set', 'r8 r8 k8', []],
  ['an okey fills a gap', 'y4 * y6', ['y4 * y6']],
  ['an okey that fills no gap goes on top', 'y4 y5 *', ['y4 y5 *']],
  ['or below a run that ends with the 13', 'y12 y13 *', ['* y12 y13']],
  ['two okeys and any tile', '* y5 *', ['y5 * *']],
  ['okeys alone are no group', '* *', []],
  ['a false okey plays as the tile of the okey', 'b6 f b8', ['b6 f b8']],
])('%s', (_rule, hand, groups) => {
  expect(covered(hand)).toEqual(groups);
});

test('the quick search finds the very cover that the plain one finds first, also without any one tile', () => {
  for (let seed = 0; seed < 300; seed++) {
    const hand = crowdedHand(seededRng(seed), seed);
    const search = searchCovers(hand, OKEY);
    for (const out of [undefined, hand[seed % hand.length]]) {
      const held = hand.filter((tile) => tile !== out);
      const counts = countFaces(held);
      const wilds = held.filter((tile) => isWild(tile, OKEY)).length;
      const plain = plainCover(counts, wilds);
      for (const cell of plain.groups.flatMap((group) => group.cells)) counts[cell]--;

      const values = BUILD_COLORS.map((_, color) =>
        counts.slice(color * 13, color * 13 + 13).reduce((bits, count, i) => bits | (count > 0 ? 1 << i : 0), 0),
      );
      expect({ seed, ...search.leftover(out) }).toEqual({
        seed,
        covered: plain.size,
        values,
        twins: counts.filter((count) => count === 2).length,
        wilds: wilds - plain.groups.reduce((sum, group) => sum + group.wilds, 0),
      });
      const { groups, rest } = bestCover(held, OKEY);
      const shape = (group: Tile[]) =>
        group
          .filter((tile) => !isWild(tile, OKEY))
          .map(cellOf)
          .sort((a, b) => a - b);
      expect(groups.map(shape)).toEqual(plain.groups.map(({ cells }) => [...cells].sort((a, b) => a - b)));
      expect(rest).toHaveLength(held.length - plain.size);
    }
  }
});
