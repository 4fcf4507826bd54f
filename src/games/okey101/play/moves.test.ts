/*
 * Tests the moves of a 101 game that runs on the phone. Each test builds a record in which it is
 * usually seat 0's turn, passes it to one or more moves, and compares the new record or the exact
 * reason for a refusal. Moves are chained by feeding the record from one into the next. Racks are
 * written as tile names in slot order, with "-" for an empty slot, so the tests also check where
 * tiles end up.
 */
import { discardTile, drawFromDiscard, drawFromStock, returnDiscardDraw } from './draws';
import type { MoveResult } from './moves';
import { attachToMeld, openLaidPairs, openLaidSeries, openSelected, processPending } from './opening';
import type { GameRecord } from './record';
import { formatTileIds, newTestMeld, parseNamedTiles, testGameOnMyTurn } from './testTable';

/**
 * Unwraps a move that must succeed. A refusal throws its reason, so a chain of moves fails at the
 * refused step and not at some later expectation.
 */
const done = (move: MoveResult): GameRecord => {
  if (!move.ok) throw new Error(move.reason);
  return move.game;
};
/**
 * A turn before the draw. k9 lies on top of the pile and is also the last discard of seat 3, the
 * seat that plays before the player.
 */
const waiting = {
  drawnThisTurn: false,
  discard: parseNamedTiles('b7 k9'),
  lastDiscardBySeat: [null, null, null, parseNamedTiles('k9')[0]],
};
const [k9] = parseNamedTiles('k9');

describe('a tile from the pile', () => {
  // The tests below share this record, so none of them may mutate it. The drop slot is 4, which
  // leaves slots 2 and 3 empty.
  const taken = done(drawFromDiscard(testGameOnMyTurn('r5 r6', waiting), 4));

  test('goes to the slot where it was dropped and is owed', () => {
    expect(formatTileIds(taken.players[0].rack.slice(0, 5))).toBe('r5 r6 - - k9');
    expect(taken).toMatchObject({
      drawnThisTurn: true,
      discardDrawTileId: 'k9',
      lastDiscardBySeat: [null, null, null, null],
    });
  });

  // While k9 is owed, the turn can't end at all: throwing k9 itself and throwing another tile are
  // both refused, each with its own reason.
  test.each([
    ['thrown', 'k9', 'Yerden aldığın taşı atamazsın. Masaya işle ya da İADE ile yerine koy.'],
    ['kept', 'r5', expect.stringMatching(/^Yerden aldığın taşı bu tur masaya işlemek zorundasın/)],
  ])("can't be %s", (_way, tileId, reason) => {
    expect(discardTile(taken, tileId)).toEqual({ ok: false, reason });
  });

  test('can be returned, which restores the start of the turn', () => {
    const back = done(returnDiscardDraw(taken));
    expect(back).toMatchObject({ drawnThisTurn: false, discardDrawTileId: null, discard: parseNamedTiles('b7 k9') });
    expect(back.lastDiscardBySeat[3]).toEqual(k9);
    // The player can draw again, this time from the stock, because the returned tile no longer
    // counts as this turn's draw.
    expect(drawFromStock(back)?.stockCount).toBe(2);
  });

  test('is still owed while it is in a pending meld', () => {
    // k9 completes k7 k8, but a pending meld can still be taken back, so the debt remains.
    // Attaching r5 to r2 r3 r4 on the table neither settles the debt nor disturbs the pending
    // meld.
    const opened = testGameOnMyTurn('k7 k8 r5 r6', waiting, { opened: true, openedTurn: 2 });
    const laid = done(openSelected(done(drawFromDiscard(opened)), 'seri', ['k7', 'k8', 'k9']));
    const attached = done(attachToMeld({ ...laid, tableMelds: [newTestMeld('m1', 'r2 r3 r4')] }, 'm1', ['r5']));
    expect(attached).toMatchObject({ pendingMelds: laid.pendingMelds, discardDrawTileId: 'k9' });
  });

  test('is no longer owed once it is on the table', () => {
    const laid = {
      ...taken,
      tableMelds: [newTestMeld('m1', 'k6 k7 k8')],
      players: taken.players.map((p) => ({ ...p, opened: true })),
    };
    // k9 extends k6 k7 k8 on the table, which settles the debt. The discard that was refused above
    // is now accepted, and the turn passes to seat 1.
    const attached = done(attachToMeld(laid, 'm1', ['k9']));
    expect(attached.discardDrawTileId).toBeNull();
    expect(done(discardTile(attached, 'r5')).turnIndex).toBe(1);
  });
});

// Each case breaks one condition for throwing r5. In the last one, the pending run b2 b3 b4 is
// worth 2 + 3 + 4 = 9 points, which the reason shows in brackets.
test.each([
  ['there is no game', null, 'Oyun yok'],
  ["it is another seat's turn", testGameOnMyTurn('r5', { turnIndex: 1 }), 'Sıra sende değil'],
  ["the player hasn't drawn", testGameOnMyTurn('r5 r6', { drawnThisTurn: false }), 'Önce istiften veya atıktan çek.'],
  ["the tile isn't on the rack", testGameOnMyTurn('r6 r7'), 'Taş bulunamadı'],
  [
    "the pending melds aren't enough to open",
    testGameOnMyTurn('r5 r6', { pendingMelds: [newTestMeld('p', 'b2 b3 b4')] }),
    'Açılış için en az 101 puan gerekir (9)',
  ],
])('refuses a discard when %s', (_situation, game, reason) => {
  expect(discardTile(game, 'r5')).toEqual({ ok: false, reason });
});

// The winner gets -101 and the others 202. Throwing the okey, here r1, doubles this, and so does
// opening and finishing in the same turn. Both together give -404 and 808. Turn 8 is the current
// turn of the test game, so openedTurn 4 means an earlier opening.
test.each([
  ['normal', 'r5', { opened: true, openedTurn: 4 }, [-101, 202, 202, 202]],
  ['okey', 'r1', { opened: true, openedTurn: 4 }, [-202, 404, 404, 404]],
  ['kafa', 'r5', { opened: true, openedTurn: 8 }, [-202, 404, 404, 404]],
  ['okeyKafa', 'r1', { opened: true, openedTurn: 8 }, [-404, 808, 808, 808]],
  ['pairsOkey', 'r1', { opened: true, openedTurn: 8, openedWithPairs: true }, [-404, 808, 808, 808]],
])('throwing the last tile ends the hand with the finish "%s"', (finishKind, last, me, roundDeltas) => {
  // Starting from a score of 50 shows that the result is added to it: a normal finish leaves 50 -
  // 101 = -51. Round 3 is the last one here, so the match ends too.
  const end = done(discardTile(testGameOnMyTurn(last, { round: 3 }, { ...me, score: 50 }), last));
  expect(end).toMatchObject({ phase: 'finished', winnerId: 'me', finishKind, roundDeltas, matchOver: true });
  expect(end.players[0].score).toBe(50 + roundDeltas[0]);
});

test("in an online game, throwing the last tile doesn't end the hand before the next view", () => {
  const thrown = done(
    discardTile(testGameOnMyTurn('r5', { online: true }, { opened: true, openedTurn: 4, score: 50 }), 'r5'),
  );
  // The score stays at 50 and there is no winner, even though the rack is now empty.
  expect(thrown).toMatchObject({ phase: 'playing', winnerId: null, players: [{ score: 50 }, {}, {}, {}] });
});

// The hand ends with the discard, not with the next draw. The opened player is left with k7 and
// gets 7 points.
test('an empty stock ends the hand without a winner', () => {
  const end = done(discardTile(testGameOnMyTurn('r5 k7', { stock: [], stockCount: 0 }, { opened: true }), 'r5'));
  expect(end).toMatchObject({ phase: 'finished', winnerId: null, roundDeltas: [7, 202, 202, 202], matchOver: false });
});

describe('opening', () => {
  // Two runs from 11 to 13 and three nines are 36 + 36 + 27 = 99 points. With tens instead of nines they are 102.
  const rack = (last: string) => testGameOnMyTurn(`r11 r12 r13 - b11 b12 b13 - r${last} k${last} y${last} - y2`);

  // The gaps in the rack separate the sets, and y2 belongs to none of them, so a tile is left to
  // throw.
  test('needs sets worth 101 points on the rack', () => {
    expect(openLaidSeries(rack('9'))).toEqual({ ok: false, reason: 'Açılış için en az 101 gerekir (dizili 99)' });
    const laid = done(openLaidSeries(rack('10')));
    expect(laid.pendingMelds.map((group) => formatTileIds(group.tiles))).toEqual([
      'r11 r12 r13',
      'b11 b12 b13',
      'r10 y10 k10',
    ]);
    // Opening takes two steps. Laying out only fills pendingMelds; processing them moves them to
    // the table and marks the player as opened, with the points and the turn.
    const opened = done(processPending(laid));
    expect(opened.players[0]).toMatchObject({ opened: true, openedPoints: 102, openedWithPairs: false, openedTurn: 8 });
    expect(opened).toMatchObject({ pendingMelds: [], tableMelds: laid.pendingMelds });
  });

  test('uses no more okeys than needed when opening with pairs', () => {
    const pairs = "r2 r2' b3 b3' k4 k4' y5 y5'";
    // Four pairs are complete and a fifth is needed. One okey joins b9 or b12, and the pattern
    // accepts either tile with either okey.
    const needsOne = done(openLaidPairs(testGameOnMyTurn(`${pairs} r1 b9 b12 r1'`)));
    expect(needsOne.pendingMelds.map((pair) => formatTileIds(pair.tiles)).at(-1)).toMatch(/^b\d+ r1'?$/);
    expect(needsOne.pendingMelds).toHaveLength(5);
    // k6 k6' is the fifth pair, so the okey r1 stays on the rack next to b9.
    const needsNone = done(openLaidPairs(testGameOnMyTurn(`${pairs} k6 k6' r1 b9`)));
    expect(formatTileIds(needsNone.players[0].rack).replace(/[ -]+/g, ' ').trim()).toBe('r1 b9');
    expect(openLaidPairs(testGameOnMyTurn("r2 r2' b3 b3' k4 k4' y5"))).toEqual({
      ok: false,
      reason: 'Takozda 5 çift yok.',
    });
  });

  test('always leaves a tile to throw', () => {
    const reason = 'Açıştan sonra elde atmak için en az bir taş kalmalı';
    expect(openSelected(testGameOnMyTurn('r5 r6 r7'), 'seri', ['r5', 'r6', 'r7'])).toEqual({ ok: false, reason });
  });
});

describe('"İŞLE" after opening', () => {
  // The run has index 1 in tableMelds, after a pair. The player opened in an earlier turn, so
  // there is no minimum of points any more.
  const opened = (rack: string) =>
    testGameOnMyTurn(
      rack,
      { tableMelds: [newTestMeld('p1', "k4 k4'", 'cift'), newTestMeld('m1', 'r5 r6 r7')] },
      { opened: true, openedTurn: 2 },
    );

  test('adds every tile that fits, even next to one that was just added, but keeps one to throw', () => {
    // r9 fits only after r8 has extended the run to r5-r8, so one pass over the rack isn't enough.
    // k2 fits nowhere and stays in its slot as the tile to throw.
    const played = done(processPending(opened('r9 k2 r8 r4')));
    expect(formatTileIds(played.tableMelds[1].tiles)).toBe('r4 r5 r6 r7 r8 r9');
    expect(formatTileIds(played.players[0].rack.slice(0, 4))).toBe('- k2 - -');
    // Both tiles could go to the run, but then nothing would be left to throw. r8 is added and r9
    // stays.
    expect(formatTileIds(done(processPending(opened('r9 r8'))).players[0].rack.slice(0, 2))).toBe('r9 -');
  });

  // A selection is played completely or not at all. In the second case r8 would fit, but k2
  // doesn't, so neither is added. In the last case nothing is selected, and the rack holds neither
  // a set nor a tile that fits.
  test.each([
    ['r8 k2', ['k2'], 'Seçilen taşlar masadaki perlere uymuyor'],
    ['r8 k2 y9', ['r8', 'k2'], 'Seçilen taşların tamamı işlenemiyor; el bitirmek için bir atış taşı kalmalı'],
    ['r8 k2', ['r10'], 'Seçtiğin taşlar artık takozda değil'],
    ['k2 k9', [], 'Takozda yan yana geçerli per/seri yok. Taşları boşlukla ayırarak diz.'],
  ])('refuses the rack %s with %j selected', (rack, selected, reason) => {
    expect(processPending(opened(rack), selected)).toEqual({ ok: false, reason });
  });
});
