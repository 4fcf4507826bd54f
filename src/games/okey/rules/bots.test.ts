/*
 * Checks the bot's hand rating, discards, finishes, draws and risk estimate. Random hands are
 * compared with a slow, independent count, while the fixed cases spell out a hand and the move
 * expected from it. Tile strings become matches through `createMatchWithHand`, and planned tile
 * ids are turned back into faces to compare them.
 */
import { seededRng } from '../../random';
import { formatTiles, parseTiles, TEST_OKEY } from '../../tilekit/rules/testTiles';
import { isWild, type Tile } from '../../tilekit/rules/tiles';
import {
  feedRisk,
  OKEY_BOT_TUNING,
  okeyBotStep,
  okeyHandValue,
  okeyPlanDiscard,
  okeyTimeoutStep,
  okeyWantsDiscard,
} from './bots';
import { bruteForceCover, countTilesByFace, createAmbiguousHand } from './bruteForceCover';
import { createMatchWithHand } from './testTable';

/**
 * These 14 tiles split fully into groups, so adding any 15th tile gives a hand that can finish by
 * throwing it.
 */
const GROUPS = 'r1 r2 r3 r4 k5 k6 k7 y9 k9 b9 r9 y11 y12 y13';

/** A slow reference for `okeyHandValue` that counts tile by tile. */
function referenceValue(hand: readonly Tile[]): number {
  const counts = countTilesByFace(hand);
  const okeys = hand.filter((tile) => isWild(tile, TEST_OKEY)).length;
  const { size, groups } = bruteForceCover(counts, okeys);

  const twins = counts.filter((count) => count === 2).length;
  const singles = counts.filter((count) => count === 1).length;
  const completedPairs = Math.min(okeys, singles);
  // Okeys complete single tiles first, and only the okeys left over pair up with each other: 3
  // okeys and 1 single give 1 + 1 pairs.
  const pairs = twins + completedPairs + Math.floor((okeys - completedPairs) / 2);

  // This empties `counts` of grouped tiles, so the pairs must be counted before it. Only leftover
  // tiles earn the bonuses below.
  for (const cell of groups.flatMap((group) => group.cells)) counts[cell]--;
  let value = 10 * size + 6 * (okeys - groups.reduce((sum, group) => sum + group.wilds, 0));
  counts.forEach((count, cell) => {
    if (count === 0) return;
    const number = (cell % 13) + 1;
    // The 1 also follows the 13: a 13 looks for it as its direct neighbour and a 12 as its
    // neighbour two steps up. A 13 has no neighbour two steps up.
    const hasOne = counts[cell - number + 1] > 0;
    if (number === 13 ? hasOne : counts[cell + 1] > 0) value += 4;
    if (number === 12 ? hasOne : number < 12 && counts[cell + 2] > 0) value += 2.5;
    // Looking only at later colours counts each pair of equal numbers once.
    for (let other = cell + 13; other < 52; other += 13) if (counts[other] > 0) value += 3;
    if (count === 2) value += 0.5;
  });
  return Math.max(value, pairs >= 5 ? 20 * pairs - 4 : 9 * pairs);
}

test('rates a hand the same as a tile-by-tile count, and a timeout discards the least useful tile', () => {
  for (let seed = 0; seed < 150; seed++) {
    const hand = createAmbiguousHand(seededRng(seed), seed);
    expect([seed, okeyHandValue(hand, TEST_OKEY)]).toEqual([seed, referenceValue(hand)]);
    const match = createMatchWithHand('r1');
    match.players[0].hand = hand;
    // Without a drawn tile, the timeout step would be a draw instead of a discard.
    match.drawn = true;
    const naturals = hand.filter((tile) => !isWild(tile, TEST_OKEY));
    const left = naturals.map((thrown) => referenceValue(hand.filter((tile) => tile !== thrown)));
    // On a tie, `indexOf` picks the first tile in hand order, so the bot must break ties the same
    // way.
    const thrown = naturals[left.indexOf(Math.max(...left))].id;
    expect([seed, okeyTimeoutStep(match, 0)]).toEqual([seed, { type: 'discard', tileId: thrown }]);
  }
});

const planDiscard = (hand: string, skill: 'easy' | 'medium' | 'hard', changes = {}) => {
  const match = createMatchWithHand(hand, changes);
  const plan = okeyPlanDiscard(match, 0, skill)!;
  return [plan.finish, formatTiles(match.players[0].hand.filter((tile) => tile.id === plan.tileId))];
};

test.each([
  ['finishes when it can', `r8 ${GROUPS}`, 'medium', true, 'r8'],
  ['finishes with the okey if that pays more', 'r1 r2 r3 k5 k6 k7 y9 k9 b9 r9 y11 y12 y13 * r4', 'hard', true, '*'],
  ['discards another tile rather than an okey', '* r1 r2 r3 k5 k6 k7 y9 k9 b9 r12 b12 y1 y3 k11', 'hard', false, 'k11'],
] as const)('a bot %s', (_habit, hand, skill, finish, tile) => {
  expect(planDiscard(hand, skill)).toEqual([finish, tile]);
});

test('an easy bot sometimes misses a finish, but decides the same way throughout a turn', () => {
  const turns = Array.from({ length: 200 }, (_, turnSeq) => planDiscard(`r8 ${GROUPS}`, 'easy', { turnSeq })[0]);
  // With `notice` at 0.85, about 0.15 of the turns should miss. One decimal of precision accepts a
  // difference below 0.05.
  expect(turns.filter((finishes) => !finishes).length / 200).toBeCloseTo(1 - OKEY_BOT_TUNING.easy.notice, 1);
  expect(planDiscard(`r8 ${GROUPS}`, 'easy', { turnSeq: 9 })).toEqual(
    planDiscard(`r8 ${GROUPS}`, 'easy', { turnSeq: 9 }),
  );
});

// A hard bot needs a gain of 8 unless the tile is an okey or finishes the hand. The r8 only
// matches the number of k8, which adds 3, so it is refused.
test.each([
  ['an okey', 'r1 r4 k8 k11 y3 y6 y10 b1 b4 b10 b13 r13 k13 k2', '*', true],
  ['a tile that finishes the hand', 'r1 r2 r3 k5 k6 k7 y9 k9 b9 r9 y11 y12 y13 k1', 'r4', true],
  ['a tile that fills a gap', 'r1 r3 k8 k11 y3 y6 y10 b1 b4 b10 b13 r13 k13 k2', 'r2', true],
  ['no useless tile', 'r1 r2 r3 k8 k11 y3 y6 y10 b1 b4 b10 b13 r13 k13', 'r8', false],
])('a bot takes %s from its neighbour', (_what, hand, offered, takes) => {
  expect(okeyWantsDiscard(createMatchWithHand(hand, {}, offered), 0, 'hard')).toBe(takes);
});

test('a bot shows the indicator before drawing, and rates a tile as safer if the next seat has discarded similar ones', () => {
  const match = createMatchWithHand(`b6 ${GROUPS.slice(3)}`);
  match.players[0].skill = 'hard';
  expect(okeyBotStep(match, 0)).toEqual({ type: 'show' });
  expect(okeyBotStep({ ...match, shownBy: 0 }, 0)).toEqual({ type: 'draw', from: 'stock' });
  expect([okeyBotStep(match, 1), okeyTimeoutStep(match, 1)]).toEqual([null, null]);
  match.players[1].discards = parseTiles('k5 r6 r9');
  // For r5, the k5 takes 1.5 off the starting risk of 3 and the r6 takes off 1, while r9 is too
  // far away, which leaves 0.5.
  expect(parseTiles('r5 * b12').map((tile) => feedRisk(tile, match, 0))).toEqual([0.5, 10, 3]);
});
