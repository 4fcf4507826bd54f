/*
 * Applies actions of seat 0 to prepared matches and compares the resulting state or refusal.
 * `createMatchWithHand` supplies a position, `play` turns a place in the hand into a tile id and
 * applies the action, and later steps build on the state that it returns. Besides single turns,
 * the tests follow points from a show or a finish into the result of the match and the next deal.
 */
import { seededRng } from '../../random';
import { formatTiles, parseTiles, TEST_OKEY } from '../../tilekit/rules/testTiles';
import { checkFinish } from './finish';
import { nextOkeyRound, type OkeyMatch, okeyMatchOutcome, okeyRanks } from './match';
import { applyOkeyAction, isOkeyAction, type OkeyAction } from './steps';
import { createMatchWithHand } from './testTable';

/**
 * Both hands are complete with 14 tiles: groups of 4, 3, 4 and 3, and seven pairs. A 15th tile
 * appended to either one sits at place 14 and can finish the hand.
 */
const GROUPS = 'r1 r2 r3 r4 k5 k6 k7 y9 k9 b9 r9 y11 y12 y13';
const PAIRS = 'r1 r1 r4 r4 k5 k5 k8 k8 y9 y9 b2 b2 f f';

/** Plays an action of seat 0. `place` is the tile's index in the hand. */
function play(match: OkeyMatch, action: OkeyAction | { type: 'discard' | 'finish'; place: number }): OkeyMatch {
  // A refusal becomes an exception, so a test that expects a legal move fails with the rule's own
  // text.
  const step = applyOkeyAction(match, 0, toAction(match, action));
  if (!step.ok) throw new Error(step.reason);
  return step.state;
}

/**
 * Actions that already carry a `tileId` pass through unchanged. The refusal table uses this to
 * send an id that no held tile has: "b9" is the notation of a tile in that hand, not its id.
 */
const toAction = (match: OkeyMatch, action: OkeyAction | { type: 'discard' | 'finish'; place: number }): OkeyAction =>
  'place' in action ? { type: action.type, tileId: match.players[0].hand[action.place].id } : action;

// The length of the hand decides which check answers. With 14 tiles, `okeyHasDrawn` is false and a
// discard or finish stops there. With 15 it is true, so the later checks are reached. The hands
// for `show` can be tiny, because `tileToShow` doesn't look at their length.
test.each<[string, OkeyMatch, Parameters<typeof toAction>[1], string]>([
  ['the hand is over', createMatchWithHand(GROUPS, { phase: 'finished' }), { type: 'show' }, 'El bitti'],
  [
    "it is another seat's turn",
    createMatchWithHand(GROUPS, { turn: 1 }),
    { type: 'draw', from: 'stock' },
    'Sıra sende değil',
  ],
  [
    'the starter draws despite having 15 tiles',
    createMatchWithHand(`${GROUPS} r8`),
    { type: 'draw', from: 'stock' },
    'Bu tur zaten çektin.',
  ],
  ['the stock is empty', createMatchWithHand(GROUPS, { stock: [] }), { type: 'draw', from: 'stock' }, 'İstif boş'],
  [
    'the neighbour has no discard to take',
    createMatchWithHand(GROUPS),
    { type: 'draw', from: 'discard' },
    'Solundaki oyuncunun attığı taş yok.',
  ],
  [
    'the player discards before drawing',
    createMatchWithHand(GROUPS),
    { type: 'discard', place: 0 },
    'Önce istiften ya da solundaki oyuncunun attığından çek.',
  ],
  [
    'the player finishes before drawing',
    createMatchWithHand(GROUPS),
    { type: 'finish', place: 0 },
    'Önce taş çekmelisin.',
  ],
  [
    "the tile isn't in the hand",
    createMatchWithHand(`${GROUPS} r8`),
    { type: 'discard', tileId: 'b9' },
    'Taş bulunamadı',
  ],
  [
    'a tile fits into no group',
    createMatchWithHand(`${GROUPS} r8`),
    { type: 'finish', place: 0 },
    'Elin bitmedi: 1 taş hiçbir seri ya da pere girmiyor.',
  ],
  [
    'the hand is two pairs short',
    createMatchWithHand('r1 r1 r4 r4 k5 k5 k8 k8 y10 y10 b2 b5 b9 y13 r8'),
    { type: 'finish', place: 14 },
    'Elin bitmedi: 5 çiftin var, çifte bitmek için 7 çift gerekir. Grup olarak da 14 taş açıkta.',
  ],
  [
    'the indicator is shown at a single-hand table',
    createMatchWithHand('b6', { format: 'tek' }),
    { type: 'show' },
    'Tek el masasında gösterge puanı yok.',
  ],
  [
    'the indicator is shown after the first turn',
    createMatchWithHand('b6', { firstTurnDone: [true] }),
    { type: 'show' },
    'Gösterge yalnız ilk sıranda gösterilir.',
  ],
  [
    'the indicator was already shown',
    createMatchWithHand('b6', { shownBy: 2 }),
    { type: 'show' },
    'Gösterge bu elde zaten gösterildi.',
  ],
  [
    "the indicator's twin isn't in the hand",
    createMatchWithHand('b5 f'),
    { type: 'show' },
    'Elinde göstergenin aynısı yok.',
  ],
])('refuses a move when %s', (_situation, match, action, reason) => {
  // The reasons are compared word for word, so rewording a text in steps.ts or finish.ts means
  // changing it in this table too.
  expect(applyOkeyAction(match, 0, toAction(match, action))).toEqual({ ok: false, reason });
});

test('a turn draws one tile from the stock or the left neighbour and discards one', () => {
  const match = createMatchWithHand(GROUPS, {}, 'r5 k2');
  const afterTake = play(match, { type: 'draw', from: 'discard' });
  // A drawn tile is appended to the hand, and the neighbour's pile loses its last tile, k2.
  expect([formatTiles(afterTake.players[0].hand.slice(-1)), formatTiles(afterTake.players[3].discards)]).toEqual([
    'k2',
    'r5',
  ]);
  const afterDraw = play(match, { type: 'draw', from: 'stock' });
  expect(afterDraw.players[0].hand.at(-1)).toBe(match.stock.at(-1));
  // Place 14 holds the k2 just taken, so this also shows that a tile from the neighbour may be
  // discarded again at once.
  const afterDiscard = play(afterTake, { type: 'discard', place: 14 });
  expect(afterDiscard).toMatchObject({ turn: 1, turnSeq: 1, drawn: false, firstTurnDone: [true, false, false, false] });
  expect(formatTiles(afterDiscard.players[0].discards)).toBe('k2');
});

// The kind depends on the tile that finishes, not on okeys within the hand: two okeys that form a
// pair still give `pairs` when r8 is the last tile.
test.each([
  ['with groups', `${GROUPS} r8`, 'normal', 2],
  ['with groups and the okey as the last tile', `${GROUPS} *`, 'okey', 4],
  ['with pairs', `${PAIRS} r8`, 'pairs', 4],
  ['with pairs and the okey as the last tile', `${PAIRS} *`, 'pairsOkey', 8],
  ['with two okeys as a pair', 'r1 r1 r4 r4 k5 k5 k8 k8 y9 y9 b2 b2 * * r8', 'pairs', 4],
  ['with pairs that also form groups', 'r1 r1 r2 r2 r3 r3 k5 k5 k6 k6 k7 k7 f f r8', 'pairs', 4],
])('a finish %s takes points from all other players', (_how, hand, finishKind, points) => {
  // These deltas are what remains after seat 1 has shown the indicator. The scores are still 20,
  // since only `handDeltas` is set here.
  const match = createMatchWithHand(hand, { handDeltas: [-1, 0, -1, -1] });
  const end = play(match, { type: 'finish', place: 14 });
  // The finish is added to the earlier deltas. With 2 points this gives -1, -2, -3, -3.
  const roundDeltas = [-1, -points, -1 - points, -1 - points];
  expect(end).toMatchObject({ phase: 'finished', winnerSeat: 0, finishKind, roundDeltas, matchOver: false });
  // Only the finish is subtracted now. `endHand` reports the deltas but doesn't apply them to the
  // scores a second time.
  expect(end.players.map((player) => player.score)).toEqual([20, 20 - points, 20 - points, 20 - points]);
  expect(end.winningGroups!.flat()).toHaveLength(14);
  expect(end.finishTile).toBe(match.players[0].hand[14]);
});

test('a failed finish reports the tiles that fit into no group', () => {
  const hand = parseTiles('r1 r2 r3 k5 k6 k7 y9 k9 b9 b11 b12 b13 y1 y3 k13');
  // k13 is set aside as the finishing tile. Twelve of the other 14 form groups, and y1 and y3 lack
  // the y2 between them.
  const check = checkFinish(hand, hand[14].id, TEST_OKEY);
  expect(!check.ok && formatTiles(check.rest)).toBe('y1 y3');
});

test('showing the indicator costs the others a point each, but never ends the match on its own', () => {
  const match = createMatchWithHand(`b6 ${GROUPS}`);
  match.players[2].score = 1;
  const afterShow = play(match, { type: 'show' });
  expect(afterShow).toMatchObject({
    phase: 'playing',
    shownBy: 0,
    shownTileId: match.players[0].hand[0].id,
    drawn: true,
  });
  expect(afterShow.players.map((player) => player.score)).toEqual([20, 19, 0, 19]);
  // Seat 2 has no points left, but that ends the match only once the hand is over. Here the empty stock ends the hand.
  const end = play({ ...afterShow, stock: [] }, { type: 'discard', place: 0 });
  // The turn stays at 0, because a discard that ends the hand doesn't pass it on.
  expect(end).toMatchObject({ winnerSeat: null, roundDeltas: [0, -1, -1, -1], matchOver: true, turn: 0 });
  expect(okeyMatchOutcome(end)).toEqual(['win', 'lose', 'lose', 'lose']);
});

// In the tie, the scores -1, 6, 6, 3 rank as 4, 1, 1, 3. Two seats share rank 1, so both draw and
// the others lose.
test.each([
  ['the points decide, not the last finish', 'puan' as const, 2, [-1, 7, 6, 3], ['lose', 'win', 'lose', 'lose']],
  ['a tie has no winner', 'puan' as const, 2, [-1, 6, 6, 3], ['lose', 'draw', 'draw', 'lose']],
  ['the finisher wins a single hand', 'tek' as const, 2, [20, 20, 20, 20], ['lose', 'lose', 'win', 'lose']],
  [
    'a single hand that nobody finished is a draw',
    'tek' as const,
    null,
    [20, 20, 20, 20],
    ['draw', 'draw', 'draw', 'draw'],
  ],
])('at the end of a match, %s', (_rule, format, winnerSeat, scores, outcome) => {
  const match = createMatchWithHand(GROUPS, { format, winnerSeat, phase: 'finished', matchOver: true });
  const players = match.players.map((player, seat) => ({ ...player, score: scores[seat] }));
  expect(okeyMatchOutcome({ ...match, players })).toEqual(outcome);
  // Between two hands the phase is `finished` as well, so `matchOver` has to be checked too.
  expect(okeyMatchOutcome({ ...match, players, matchOver: false })).toBeNull();
  expect(okeyRanks([9, 12, 12, 3])).toEqual([3, 1, 1, 4]);
});

test('the next hand starts with the next seat and keeps the points', () => {
  const match = createMatchWithHand(`${GROUPS} r8`);
  // While the hand is being played, the very same object comes back, not a copy.
  expect(nextOkeyRound(match, seededRng(2))).toBe(match);
  const next = nextOkeyRound(play(match, { type: 'finish', place: 14 }), seededRng(2));
  expect(next).toMatchObject({
    round: 2,
    starter: 1,
    turn: 1,
    drawn: true,
    finishTile: null,
    handDeltas: [0, 0, 0, 0],
  });
  // Seat 1 starts this hand and so holds 15 tiles. The normal finish cost seats 1 to 3 two points
  // each.
  expect(next.players.map(({ hand, score }) => [hand.length, score])).toEqual([
    [14, 20],
    [15, 18],
    [14, 18],
    [14, 18],
  ]);
  // 106 tiles less the indicator, three hands of 14 and one of 15 leave 48.
  expect(next.stock).toHaveLength(48);
});

test('accepts only well-formed actions', () => {
  const valid = [{ type: 'draw', from: 'discard' }, { type: 'finish', tileId: 'k1' }, { type: 'show' }];
  const invalid = [
    null,
    'show',
    {},
    { type: 'draw', from: 'hand' },
    { type: 'discard' },
    { type: 'discard', tileId: 'k'.repeat(99) },
  ];
  expect(valid.map(isOkeyAction)).toEqual([true, true, true]);
  // Filtering, unlike mapping, shows in a failure which malformed value got through. The last one
  // has 99 characters, above the limit of 64.
  expect(invalid.filter(isOkeyAction)).toEqual([]);
});
