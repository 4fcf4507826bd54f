/*
 * Checks each stage of a bot's turn: finding melds, opening with series or pairs, planning what to
 * lay, and choosing the tile to throw. Hands are written as text and results are mostly turned
 * back into text, so many expectations also fix the order of tiles and melds. The meld search is
 * also compared with a slow search that tries every split of small hands.
 */
import { seededRng, shuffleWith } from '../../random';
import { pickBotSkill } from '../../tilekit/rules/bots';
import { formatTiles, parseTiles, TEST_OKEY } from '../../tilekit/rules/testTiles';
import type { Tile } from '../../tilekit/rules/tiles';
import {
  botChooseDiscard,
  botPlanTurn,
  botTryOpen,
  botTryPairs,
  botWantsDiscardTile,
  rackNoise,
  simpleDiscard,
} from './bots';
import { bestMeldPack, listCandidateMelds } from './meldSearch';
import { setPoints, validateSet } from './melds';

// The number is how many tiles must stay in the hand. With one kept out of r5 r6 r7 *, the okey
// counts as 8, so r6 r7 * gives 21 points against 18 for r5 r6 r7. In the row with three sevens,
// the single r7 can't serve both melds, and 21 beats 18 again.
test.each([
  ['r11 r12 r13', 0, ['r11 r12 r13'], ''],
  ['r11 r12 r13', 1, [], 'r11 r12 r13'],
  ['r9 * k2 *', 0, ['r9 * *'], 'k2'],
  ['r5 r6 r7 *', 1, ['r6 r7 *'], 'r5'],
  // Leaving out the okey would give the same points. The search leaves out the lowest tile, because it tries that
  // first.
  ['r11 r12 r13 *', 1, ['* r12 r13'], 'r11'],
  ['r5 r6 r7 k7 y7', 0, ['r7 y7 k7'], 'r5 r6'],
  ['b5 b6 f b8 b9', 0, ['b5 b6 f b8 b9'], ''],
])('finds the best melds in %s with %i tiles kept out', (hand, keep, melds, remaining) => {
  const pack = bestMeldPack(parseTiles(hand), TEST_OKEY, keep);
  expect(pack.melds.map(formatTiles)).toEqual(melds);
  expect(formatTiles(pack.remaining)).toBe(remaining);
});

/** Returns the highest score of all ways to lay a small hand. */
function bestByTrying(hand: Tile[], keep: number): number {
  const best = new Map<number, number>();
  const worth = (bits: number) =>
    setPoints(
      hand.filter((_, i) => (bits >> i) & 1),
      TEST_OKEY,
    );
  // `rest` has one bit for each undecided tile, and `kept` counts the tiles left out so far. A
  // split that keeps too few scores minus infinity, so it can't win.
  const search = (rest: number, kept: number): number => {
    if (rest === 0) return kept >= keep ? 0 : Number.NEGATIVE_INFINITY;
    // Counts from 3 up share a key, which is fine because `keep` is at most 1 here. For example,
    // `rest` 5 with `kept` 1 gives 21.
    const key = rest * 4 + Math.min(kept, 3);
    const cached = best.get(key);
    if (cached !== undefined) return cached;
    // Takes the lowest set bit, so 6 (binary 110) gives 2. Settling that tile first avoids trying
    // the same split in another order.
    const first = rest & -rest;
    const others = rest ^ first;
    let top = search(others, kept + 1);
    // Steps through every non-empty subset of `others`: 6 (binary 110) gives 6, 4 and 2.
    for (let more = others; more > 0; more = (more - 1) & others) {
      const points = worth(first | more);
      if (points > 0) top = Math.max(top, points + search(others ^ more, kept));
    }
    best.set(key, top);
    return top;
  };
  return search((1 << hand.length) - 1, 0);
}

test('finds melds worth as much as an exhaustive search does', () => {
  const rng = seededRng(101);
  const pool = parseTiles(`${'r8 r9 r10 r11 k8 k9 k10 k11 b9 b10 b11 y8 y9 y10 '.repeat(2)} f f`);
  for (let round = 0; round < 60; round++) {
    // Adds two, one or no okeys in turn to eight tiles from the pool. The fixed seed repeats the
    // same hands on every run.
    const hand = shuffleWith([...parseTiles('* *').slice(round % 3), ...shuffleWith(pool, rng).slice(0, 8)], rng);
    for (const keep of [0, 1]) {
      const pack = bestMeldPack(hand, TEST_OKEY, keep);
      // The hand is on both sides only so that a failure shows it.
      expect([formatTiles(hand), pack.points]).toEqual([formatTiles(hand), Math.max(0, bestByTrying(hand, keep))]);
      expect(pack.melds.every((meld) => validateSet(meld, TEST_OKEY))).toBe(true);
      expect(pack.melds.reduce((sum, meld) => sum + setPoints(meld, TEST_OKEY), 0)).toBe(pack.points);
      // No tile of the hand may get lost between the melds and the rest.
      expect(new Set([...pack.melds.flat(), ...pack.remaining]).size).toBe(hand.length);
      if (pack.melds.length > 0) expect(pack.remaining.length).toBeGreaterThanOrEqual(keep);
    }
  }
});

test('lists every possible meld of a hand once', () => {
  // The second r5 must not produce the same melds again.
  const melds = listCandidateMelds(parseTiles('r3 r4 r5 r5 k5 b5'), TEST_OKEY).map(formatTiles);
  expect(melds).toEqual(['r5 k5 b5', 'r3 r4 r5']);
  expect(listCandidateMelds(parseTiles('r3 r5 *'), TEST_OKEY).map(formatTiles)).toEqual(['r3 r5 *']);
});

test('opens with series only from 101 points', () => {
  // The fixed tiles give 36 + 39 = 75 points. The run from r2 to r6 adds 20, and 95 is enough only
  // once opened. In the other hand, r3 to r6 and the three other threes add 18 + 9, which makes
  // 102.
  const hand = (last: string) => parseTiles(`r11 r12 r13 k13 r13 b13 ${last} k1`);
  expect(botTryOpen(hand('r2 r3 r4 r5 r6'), TEST_OKEY, false)).toBeNull();
  expect(botTryOpen(hand('r3 r4 r5 r6 r8 r8 r8 k3 y3 b3'), TEST_OKEY, false)?.points).toBe(102);
  expect(botTryOpen(hand('r2 r3 r4 r5 r6'), TEST_OKEY, true)?.points).toBe(95);
});

// Opening takes five pairs and must leave a tile to throw. The first hand completes its three
// pairs with two okeys and the highest singles, but the second has only one okey. The third would
// use up all ten tiles, so it drops to four pairs and fails.
test.each([
  ['r1 r1 k2 k2 y3 y3 * * b9 r12 k8', false, ['y3 y3', 'k2 k2', 'r1 r1', 'r12 *', 'b9 *']],
  ['r1 r1 k2 k2 y3 y3 * b9 r12 k8', false, null],
  ['r1 r1 k2 k2 y3 y3 b4 b4 r5 r5', false, null],
  ['r1 r1 k2 *', true, ['r1 r1']],
  ['r1 r1', true, null],
])('finds the pairs to lay in %s (already opened: %j)', (hand, opened, pairs) => {
  expect(botTryPairs(parseTiles(hand), TEST_OKEY, opened)?.map(formatTiles) ?? null).toEqual(pairs);
});

const OPENING = 'r11 r12 r13 k13 r13 b13 y10 y11 y12';

test('a bot plans to use the tile from the pile only if it fits', () => {
  // The last tile of the text plays the part of the tile from the pile.
  const plan = (skill: 'easy' | 'hard', handText: string, opened: boolean) => {
    const hand = parseTiles(handText);
    return botPlanTurn(
      hand,
      TEST_OKEY,
      opened,
      [{ kind: 'seri', tiles: parseTiles('k3 k4 k5') }],
      hand.at(-1)?.id,
      false,
      skill,
    );
  };
  expect(plan('hard', `${OPENING} b1 b1 b2`, false).owedUsed).toBe(false);
  expect(plan('hard', `${OPENING} b1 k6`, false).owedUsed).toBe(true);
  // The melds in `OPENING` are worth 36 + 39 + 33 = 108. An easy bot still opens with them, but
  // its plan never reports the pile's tile as used.
  expect(plan('easy', `${OPENING} b1 k6`, false)).toMatchObject({ owedUsed: false, opens: true, points: 108 });
  expect(plan('hard', 'b1 k6', true)).toMatchObject({ owedUsed: true, opens: false });
  // The k6 would fit the run on the table, but it is the only tile left to throw.
  expect(plan('hard', 'k6', true)).toMatchObject({ owedUsed: false });
});

test('never adds a tile that would lower the opening below 101 points', () => {
  // The okeys stand for the 8 and 9 of the black run. If the bot added the black 4 and 2, the okeys would only stand
  // for the 3 and 5, and all melds together would be worth 99 points.
  const hand = parseTiles('r2 r3 r4 r3 r4 r5 b3 b4 b5 y5 y6 y7 k6 k7 * * r7 y7 k7 k2 k4 k4');
  // The hand can be laid for 9 + 12 + 12 + 18 + 30 + 21 = 102 points, so only one can be lost. The
  // skill defaults to 'hard', which tries to add every loose tile.
  const plan = botPlanTurn(hand, TEST_OKEY, false, [], null);
  expect(plan.opens).toBe(true);
  expect(plan.newMelds.reduce((sum, meld) => sum + setPoints(meld, TEST_OKEY), 0)).toBeGreaterThanOrEqual(101);
});

test('always leaves a tile to throw', () => {
  const run = [{ kind: 'seri' as const, tiles: parseTiles('r3 r4 r5') }];
  // Both tiles fit the run, but r6 is worth more and goes first, so r2 stays.
  expect(formatTiles(botPlanTurn(parseTiles('r6 r2'), TEST_OKEY, true, run, null).remaining)).toBe('r2');
  expect(botPlanTurn(parseTiles('r6'), TEST_OKEY, true, run, null).remaining).toHaveLength(1);
});

// In the third row, k11 has no link and scores 11, while r13 gets 13 - 9 = 4 for its neighbour
// r12.
test.each([
  ['* *', { opened: true }, '*'],
  ['* r3 *', { opened: false }, 'r3'],
  // Once opened, the bot first throws high tiles that are far from a meld.
  ['r12 r13 k11 y2', { opened: true }, 'k11'],
  // Before opening, it throws a tile that fits nothing.
  ['r3 r4 r5 k9 b9 y9 k2 k3 y12', { opened: false }, 'y12'],
  ['r3 r4 r5 k9 b9 y9 k2 k3 y12', { opened: false, skill: 'easy' as const }, 'y12'],
])('from %s with %j, a bot throws %s', (hand, options, thrown) => {
  expect(formatTiles([botChooseDiscard(parseTiles(hand), TEST_OKEY, options)])).toBe(thrown);
});

test('rates a tile by the tiles that it could form a meld with, and a hand regardless of its order', () => {
  expect(formatTiles([simpleDiscard(parseTiles('r3 r4 k9 r5'), TEST_OKEY)])).toBe('k9');
  expect(botWantsDiscardTile(parseTiles('r3'), parseTiles('k3')[0], TEST_OKEY)).toBe(true);
  expect(botWantsDiscardTile(parseTiles('r3'), parseTiles('k9')[0], TEST_OKEY)).toBe(false);
  expect(botWantsDiscardTile(parseTiles('r3'), null, TEST_OKEY)).toBe(false);
  const hand = parseTiles('r3 k9 y1');
  // Reverses a copy, since `reverse` would change `hand` itself and both sides would get the same
  // order.
  expect(rackNoise([...hand].reverse())).toBe(rackNoise(hand));
});

// 'constructor' is a property that plain objects inherit, so it must count as an unknown setting
// and give 'medium'.
test.each([
  [' hard ', 0, 'hard'],
  ['mixed', 0.99, 'hard'],
  ['mixed', 0.5, 'medium'],
  ['constructor', 0, 'medium'],
  [undefined, 0, 'medium'],
])('for the bot setting %j and the random number %d, picks the skill "%s"', (setting, chance, skill) => {
  expect(pickBotSkill(setting, () => chance)).toBe(skill);
});
