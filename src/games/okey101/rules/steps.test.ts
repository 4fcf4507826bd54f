/*
 * Treats a match as a state that actions turn into new states. Most cases start from one match
 * dealt with a fixed seed, swap in the hand and the fields that matter, and apply an action either
 * directly, to see a refusal, or through `play`, which demands success. Later cases cover what
 * surrounds the steps: the end of a hand, the next deal, the view of one seat, the consistency
 * check, outcomes and automatic moves. The dealt match is shared between cases, so nothing may
 * change it in place.
 */
import type { SetupSeat } from '../../engine';
import { seededRng } from '../../random';
import { formatTiles, parseTiles, TEST_OKEY } from '../../tilekit/rules/testTiles';
import { botStep, timeoutStep } from './autoplay';
import { checkState, matchOutcome, newMatch, nextRound, type Okey101Match, type Okey101Player } from './match';
import { applyAction, isOkey101Action, type Okey101Action } from './steps';
import { projectView, viewFor } from './view';

const seats = Array.from(
  { length: 4 },
  (_, i): SetupSeat => ({ id: `u${i}`, name: `Oyuncu ${i}`, avatarUrl: null, isBot: i > 0, level: 3, isVip: false }),
);
/**
 * The starter holds 22 tiles instead of 21 and counts as having drawn, so the first turn begins
 * with laying or throwing.
 */
const dealtMatch = newMatch({ seats, starter: 0, tableId: 't1' }, seededRng(1));

/** Returns a match in which seat 0 holds these tiles and has already drawn, unless `change` says otherwise. */
function table(hand: string, change: Partial<Okey101Match> = {}, player: Partial<Okey101Player> = {}): Okey101Match {
  // `change` is spread last so that a case can override any field, even `players`. Only seat 0's
  // hand is replaced, while the stock and the other hands stay as dealt. The tiles therefore no
  // longer add up to one full set, and such a match isn't suitable for `checkState`.
  return {
    ...dealtMatch,
    okey: TEST_OKEY,
    turnSeq: 8,
    players: dealtMatch.players.map((seat, i) => (i === 0 ? { ...seat, hand: parseTiles(hand), ...player } : seat)),
    ...change,
  };
}

/**
 * The meld belongs to seat 2, so seat 0 adds to another player's meld. The fixed id lets an action
 * name it directly.
 */
const laidMeld = (meld: string, kind: 'seri' | 'cift' = 'seri') => ({
  id: 'm1',
  ownerIndex: 2,
  kind,
  tiles: parseTiles(meld),
});

/** Returns the ids of seat 0's tiles at these positions in the hand. */
const pick = (match: Okey101Match, ...indexes: number[]) =>
  indexes.map((at) => match.players[0].hand[at]?.id ?? 'none');

/**
 * Applies an action that must succeed, for the seat whose turn it is. Comparing the serialised
 * match before and after shows that the step left its input alone, and `seq` must grow by exactly
 * one. A refusal is thrown with its reason, so that a failing test shows why.
 */
function play(match: Okey101Match, action: Okey101Action) {
  const before = JSON.stringify(match);
  const step = applyAction(match, match.turn, action);
  expect(JSON.stringify(match)).toBe(before);
  if (!step.ok) throw new Error(step.reason);
  expect(step.state.seq).toBe(match.seq + 1);
  return step;
}

/**
 * The match made by `table` is in turn 8, so an opening in turn 4 lies in an earlier turn.
 */
const OPENED = { opened: true, openedTurn: 4 };
/**
 * Worth 36 + 39 + 33 = 108 points, just over the 101 needed. The tiles take positions 0 to 8,
 * which `opening` relies on, so tiles that a case appends start at position 9.
 */
const OPENING = 'r11 r12 r13 k13 r13 b13 y10 y11 y12';
const opening = (match: Okey101Match) => [
  { kind: 'seri' as const, tileIds: pick(match, 0, 1, 2) },
  { kind: 'seri' as const, tileIds: pick(match, 3, 4, 5) },
  { kind: 'seri' as const, tileIds: pick(match, 6, 7, 8) },
];

// Each action is built by a function because tile ids are known only once the match exists. Its
// result is `unknown` so that malformed actions fit in the table too. A row should break just the
// rule it names: the one with the missing meld, for example, lays a full opening of 108 points, so
// only the meld id can be at fault.
test.each<[string, Okey101Match, (match: Okey101Match) => unknown, string]>([
  ['the hand is over', table('r1', { phase: 'finished' }), () => ({ type: 'return' }), 'El bitti'],
  ['the action is unknown', table('r1'), () => ({ type: 'cheat' }), 'Bilinmeyen hamle'],
  ['the action is null', table('r1'), () => null, 'Bilinmeyen hamle'],
  ['the starter draws in the first turn', dealtMatch, () => ({ type: 'draw', from: 'stock' }), 'Bu tur zaten çektin.'],
  [
    'the stock is empty',
    table('r1', { drawn: false, stock: [] }),
    () => ({ type: 'draw', from: 'stock' }),
    'İstif boş',
  ],
  ['the pile is empty', table('r1', { drawn: false }), () => ({ type: 'draw', from: 'discard' }), 'Yerde taş yok.'],
  ['there is no tile to return', table('r1'), () => ({ type: 'return' }), 'İade edilecek taş yok.'],
  [
    'the seat throws before drawing',
    table('r1', { drawn: false }),
    () => ({ type: 'discard', tileId: '' }),
    'Önce istiften veya atıktan çek.',
  ],
  ["the thrown tile isn't in the hand", table('r1'), () => ({ type: 'discard', tileId: 'none' }), 'Taş bulunamadı'],
  [
    'the seat lays melds before drawing',
    table('r1', { drawn: false }),
    () => ({ type: 'meld' }),
    'Önce taş çekmelisin',
  ],
  ['the action lays no tiles', table('r1'), () => ({ type: 'meld' }), 'İşlenecek taş yok'],
  [
    'a set has only two tiles',
    table('r1 r2 r3', {}, OPENED),
    (match) => ({ type: 'meld', groups: [{ kind: 'seri', tileIds: pick(match, 0, 1) }] }),
    'Geçersiz seri/per',
  ],
  [
    "the tiles of a pair don't match",
    table('r1 k1 r3'),
    (match) => ({ type: 'meld', groups: [{ kind: 'cift', tileIds: pick(match, 0, 1) }] }),
    'Seçilen taşlar çift değil (aynı renk + aynı sayı).',
  ],
  [
    'the opening is worth too little',
    table('r1 r2 r3 k9'),
    (match) => ({ type: 'meld', groups: [{ kind: 'seri', tileIds: pick(match, 0, 1, 2) }] }),
    'Açılış için en az 101 puan gerekir (6)',
  ],
  [
    'the seat adds to a meld before opening',
    table('r1 r9', { melds: [laidMeld('r2 r3 r4')] }),
    (match) => ({ type: 'meld', attach: [{ meldId: 'm1', tileIds: pick(match, 0) }] }),
    'Elini açmadan başkasının perine işleme yapamazsın',
  ],
  [
    "the meld doesn't exist",
    table(`${OPENING} r10 k1`),
    (match) => ({ type: 'meld', groups: opening(match), attach: [{ meldId: 'm1', tileIds: pick(match, 9) }] }),
    'Per bulunamadı',
  ],
  [
    'a tile is added to a pair',
    table('r1 r9', { melds: [laidMeld('r1 r1', 'cift')] }, OPENED),
    (match) => ({ type: 'meld', attach: [{ meldId: 'm1', tileIds: pick(match, 0) }] }),
    'Çift grubuna seri taşı eklenemez',
  ],
  [
    "the tile doesn't fit the meld",
    table('r1 r9', { melds: [laidMeld('r2 r3 r4')] }, OPENED),
    (match) => ({ type: 'meld', attach: [{ meldId: 'm1', tileIds: pick(match, 1) }] }),
    'Bu taş o pere eklenemez (soluna veya sağına uymuyor)',
  ],
  [
    'one tile is used twice',
    table('r5 r6 r7 r9', { melds: [laidMeld('r2 r3 r4')] }, OPENED),
    (match) => ({
      type: 'meld',
      groups: [{ kind: 'seri', tileIds: pick(match, 0, 1, 2) }],
      attach: [{ meldId: 'm1', tileIds: pick(match, 0) }],
    }),
    'Seçilen taş takozda bulunamadı',
  ],
  [
    'no tile would be left to throw',
    table('r5 r6 r7', {}, OPENED),
    (match) => ({ type: 'meld', groups: [{ kind: 'seri', tileIds: pick(match, 0, 1, 2) }] }),
    'Elde atmak için en az bir taş kalmalı',
  ],
])('refuses an action when %s', (_why, match, action, reason) => {
  expect(applyAction(match, match.turn, action(match) as Okey101Action)).toEqual({ ok: false, reason });
});

test('lets a seat act only on its turn', () => {
  const action = { type: 'draw', from: 'stock' } as const;
  // Seat 0 has the turn in the dealt match. Seat 4 gets a different reason, because seats run from
  // 0 to 3.
  expect(applyAction(dealtMatch, 1, action)).toEqual({ ok: false, reason: 'Sıra sende değil' });
  expect(applyAction(dealtMatch, 4, action)).toEqual({ ok: false, reason: 'Geçersiz koltuk' });
});

test('the tile from the pile must be laid or returned before the turn can end', () => {
  const [top] = parseTiles('r4');
  // The top tile is in the pile and is also recorded as the last throw of seat 3. Drawing it has
  // to clear both places.
  const beforeDraw = table(
    'r1 r2 r3 k9 k9',
    { drawn: false, discard: [top], lastDiscardBySeat: [null, null, null, top] },
    OPENED,
  );
  const afterDraw = play(beforeDraw, { type: 'draw', from: 'discard' }).state;
  expect(afterDraw).toMatchObject({ owedTileId: top.id, discard: [], lastDiscardBySeat: [null, null, null, null] });

  // Both throws start from the same state but fail for different reasons: the owed tile itself
  // can't be thrown, and no other tile can be while it is owed.
  const throwTile = (tileId: string) => applyAction(afterDraw, 0, { type: 'discard', tileId });
  expect(throwTile(top.id)).toMatchObject({ ok: false, reason: expect.stringContaining('atamazsın') });
  expect(throwTile(pick(afterDraw, 0)[0])).toMatchObject({ ok: false, reason: expect.stringContaining('zorundasın') });

  const { state: afterReturn } = play(afterDraw, { type: 'return' });
  // Returning the tile undoes the draw completely, so the seat has to draw again. Only `seq` keeps
  // counting, by one for the draw and one for the return.
  expect(afterReturn).toEqual({ ...beforeDraw, seq: beforeDraw.seq + 2 });

  // Starts again from the state after the draw, which the return left unchanged. The drawn r4 was
  // appended to the hand at position 5, so positions 1, 2 and 5 are r2 r3 r4.
  const { state: afterMeld } = play(afterDraw, {
    type: 'meld',
    groups: [{ kind: 'seri', tileIds: pick(afterDraw, 1, 2, 5) }],
  });
  expect(afterMeld.owedTileId).toBeNull();
  expect(play(afterMeld, { type: 'discard', tileId: pick(afterMeld, 0)[0] }).state.turn).toBe(1);
});

test('splits two pairs laid as one group into two melds', () => {
  // The seat must have opened with pairs, or it couldn't lay any now. The y9 stays behind as the
  // tile to throw.
  const match = table('r1 r1 k2 * y9', { meldSeq: 5 }, { ...OPENED, openedWithPairs: true });
  const { state, events } = play(match, { type: 'meld', groups: [{ kind: 'cift', tileIds: pick(match, 0, 1, 2, 3) }] });
  expect(state.melds.map((meld) => [meld.id, meld.kind, formatTiles(meld.tiles)])).toEqual([
    ['m5', 'cift', 'r1 r1'],
    ['m6', 'cift', 'k2 *'],
  ]);
  expect(events).toEqual([
    { kind: 'meld', seat: 0, newMeldIds: ['m5', 'm6'], attached: [], firstOpen: false, points: 0 },
  ]);
  // Two ids were used up, m5 and m6, so the next meld would get number 7.
  expect(state.meldSeq).toBe(7);
});

test('opens and adds to a meld in one step', () => {
  // Seat 0 hasn't opened yet, but it may add r1 because the same action also lays its opening. The
  // k1 is left to throw.
  const match = table(`${OPENING} r1 k1`, { melds: [laidMeld('r2 r3 r4')], meldSeq: 2 });
  const attach = [{ meldId: 'm1', tileIds: pick(match, 9) }];
  const { state, events } = play(match, { type: 'meld', groups: opening(match), attach });
  expect(state.melds.map((meld) => formatTiles(meld.tiles))[0]).toBe('r1 r2 r3 r4');
  // The 108 points come from the three new sets alone; the r1 added to the other meld doesn't
  // count. `openedTurn` takes the current `turnSeq`, which is how a finish in the same turn is
  // recognised later.
  expect(state.players[0]).toMatchObject({ opened: true, openedPoints: 108, openedWithPairs: false, openedTurn: 8 });
  expect(events).toMatchObject([{ attached: attach, firstOpen: true, points: 108 }]);
});

// The kind depends on whether the opening was in the current turn 8, whether the thrown tile is
// the okey, and whether the player opened with pairs. Pairs take precedence: opening and finishing
// in the same turn then gives "pairs", not "kafa".
test.each([
  ['in the turn of the opening', 'r1', { openedTurn: 8 }, 'kafa'],
  ['in the turn of the opening, with the okey', '*', { openedTurn: 8 }, 'okeyKafa'],
  ['in a later turn', 'r1', { openedTurn: 4 }, 'normal'],
  ['in a later turn, with the okey', '*', { openedTurn: 4 }, 'okey'],
  ['after opening with pairs', 'r1', { openedTurn: 8, openedWithPairs: true }, 'pairs'],
  ['after opening with pairs, with the okey', '*', { openedTurn: 8, openedWithPairs: true }, 'pairsOkey'],
])('throwing the last tile ends the hand %s', (_when, last, player, finishKind) => {
  // The finish counts even if the stock has just run out.
  const match = table(last, { stock: [] }, { opened: true, ...player });
  const { state, events } = play(match, { type: 'discard', tileId: pick(match, 0)[0] });
  expect(state).toMatchObject({ phase: 'finished', winnerSeat: 0, finishKind, matchOver: true });
  // This is the first hand, so the totals equal the changes it brought.
  expect(state.players.map((seat) => seat.score)).toEqual(state.roundDeltas);
  expect(events.at(-1)).toMatchObject({ kind: 'hand_end', winnerSeat: 0, finishKind, deltas: state.roundDeltas });
});

test('throwing a tile with an empty stock ends the hand without a winner, and the next seat starts the next hand', () => {
  const match = table('r1 r2', { stock: [], maxRounds: 2 }, OPENED);
  const { state } = play(match, { type: 'discard', tileId: pick(match, 0)[0] });
  expect(state).toMatchObject({ phase: 'finished', winnerSeat: null, finishKind: null, matchOver: false });
  // Seat 0 has opened and pays 2 for the r2 it still holds. The others never opened and pay the
  // fixed 202.
  expect(state.roundDeltas).toEqual([2, 202, 202, 202]);

  const next = nextRound(state, seededRng(3));
  // The start moves from seat 0 to seat 1, which now gets the 22 tiles. `turnSeq` restarts, while
  // `seq` keeps growing across hands.
  expect(next).toMatchObject({ phase: 'playing', round: 2, starter: 1, turn: 1, turnSeq: 0, seq: state.seq + 1 });
  expect(next.players.map((seat) => [seat.hand.length, seat.score, seat.opened])).toEqual([
    [21, 2, false],
    [22, 202, false],
    [21, 202, false],
    [21, 202, false],
  ]);
  // Turn numbers start again at 0, so a turn kept from the last hand would wrongly point to a turn
  // of this one.
  expect(next.players[0]).not.toHaveProperty('openedTurn');
  expect(checkState(next)).toEqual([]);
  // While a hand is still being played, the call returns the very same object and deals nothing.
  expect(nextRound(next, seededRng(3))).toBe(next);
});

test('deals the same match from the same seed, and requires four seats', () => {
  expect(newMatch({ seats, starter: 0, tableId: 't1' }, seededRng(1))).toEqual(dealtMatch);
  // The setup gives no table name, stake, mode or number of rounds, so these are the defaults.
  expect(dealtMatch).toMatchObject({ tableName: 'Masa', stake: 0, mode: 'TEK', maxRounds: 1, drawn: true });
  expect(() => newMatch({ seats: seats.slice(1), tableId: 't1' }, seededRng(1))).toThrow('101 Okey 4 koltukla oynanır');
});

test("a view contains the seat's own hand but only the size of the others, and moves can be tried out on it", () => {
  const [top] = parseTiles('r9');
  const match = { ...dealtMatch, turn: 2, drawn: false, discard: [top] };
  const view = viewFor(match, 2, { deadline: 9000, serverNow: 1000 });
  expect(view).toMatchObject({ mySeat: 2, stockCount: 20, deadline: 9000, serverNow: 1000 });
  expect(view.myHand).toEqual(match.players[2].hand);
  expect(view.players.map((player) => player.handCount)).toEqual([22, 21, 21, 21]);
  // A seat that doesn't exist gets an empty hand, not an error.
  expect(viewFor(match, 7).myHand).toEqual([]);

  const projected = projectView(view);
  // Hidden tiles become placeholders, so that the steps can run on a view. The id holds the seat
  // and the position: seat 3, position 4.
  expect(projected.players[3].hand[4]).toEqual({ id: '?h3-4', color: 'black', value: 0 });
  // The draw is from the pile, whose top tile the view shows, so the trial and the real match give
  // seat 2 the same hand.
  const tried = play(projected, { type: 'draw', from: 'discard' }).state;
  const real = play(match, { type: 'draw', from: 'discard' }).state;
  expect(tried.players[2].hand).toEqual(real.players[2].hand);
});

test('reports missing and duplicate tiles', () => {
  const [duplicate] = dealtMatch.stock;
  const withDuplicate = {
    ...dealtMatch,
    players: dealtMatch.players.map((seat, i) => (i === 1 ? { ...seat, hand: [...seat.hand, duplicate] } : seat)),
  };
  // Copying a stock tile into seat 1's hand breaks two rules at once: the tile is in two places,
  // and a hand of 21 grows to 22.
  expect(checkState(withDuplicate)).toEqual([
    `taş ${duplicate.id} iki yerde: istif ve el1`,
    'el1 22 taş (en fazla 21)',
  ]);
  expect(checkState({ ...dealtMatch, stock: dealtMatch.stock.slice(1) })).toEqual([
    'taş sayısı 105, olması gereken 106',
  ]);
  expect(checkState({ ...dealtMatch, turn: 5, owedTileId: 'x' })).toContain('geçersiz sıra 5');
});

// In the third row all totals are equal, so only the finisher can decide. In the last row nobody
// finished, and the smallest score change, 30, wins.
test.each([
  ['the lowest total wins', { maxRounds: 3 }, [120, 80, 90, 300], 'lose win lose lose'],
  ['a tie for the lowest total is a draw', { maxRounds: 3 }, [120, 80, 80, 300], 'lose draw draw lose'],
  ['the finisher wins a match of one hand', { winnerSeat: 3 }, [0, 0, 0, 0], 'lose lose lose win'],
  [
    'the cheapest hand wins a match of one hand if the stock ran out',
    { roundDeltas: [202, 30, 202, 202] },
    [0, 0, 0, 0],
    'lose win lose lose',
  ],
])('at the end of a match, %s', (_rule, change, scores, outcome) => {
  // Seat 1 has to count as opened, because a hand that nobody opened has no winner when the stock
  // runs out.
  const players = dealtMatch.players.map((seat, i) => ({ ...seat, score: scores[i], opened: i === 1 }));
  const endedMatch = { ...dealtMatch, phase: 'finished' as const, matchOver: true, players, ...change };
  expect(matchOutcome(endedMatch)?.join(' ')).toBe(outcome);
  expect(matchOutcome({ ...endedMatch, matchOver: false })).toBeNull();
});

test('a hand that nobody opened is a draw for everyone', () => {
  const endedMatch = { ...dealtMatch, phase: 'finished' as const, matchOver: true, roundDeltas: [202, 202, 202, 202] };
  expect(matchOutcome(endedMatch)).toEqual(['draw', 'draw', 'draw', 'draw']);
});

test('a seat that may not lay melds returns the tile that it owes, and draws only from the stock', () => {
  const match = table('r1 r2 r3 k9', {}, { ...OPENED, skill: 'hard' });
  // The owed k9 fits no meld with r1 r2 r3, so the bot returns it even when it is allowed to lay
  // melds.
  const owing = { ...match, owedTileId: pick(match, 3)[0] };
  expect(botStep(owing, 0, true)).toEqual({ type: 'return' });
  expect(botStep(owing, 0)).toEqual({ type: 'return' });
  expect(timeoutStep(owing, 0)).toEqual({ type: 'return' });

  // The pile's tile would fit a meld, but a seat that may not lay melds can't use it.
  const drawing = { ...match, drawn: false, discard: parseTiles('r4') };
  // The r4 would extend r1 r2 r3. The bot takes it only if it may lay melds; the step for a
  // timeout leaves it in the pile.
  expect(botStep(drawing, 0)).toEqual({ type: 'draw', from: 'discard' });
  expect(botStep(drawing, 0, true)).toEqual({ type: 'draw', from: 'stock' });
  expect(timeoutStep(drawing, 0)).toEqual({ type: 'draw', from: 'stock' });

  expect(botStep(match, 0)).toMatchObject({ type: 'meld' });
  expect(botStep(match, 0, true)).toMatchObject({ type: 'discard' });
  // It is seat 0's turn, so there is no step for seat 1.
  expect(botStep(match, 1)).toBeNull();
});

// Only the shape is checked, not whether the move is legal. A bare "meld" passes here, although
// `applyAction` refuses it for laying no tiles.
test.each([
  [{ type: 'draw', from: 'stock' }, true],
  [{ type: 'draw', from: 'hand' }, false],
  [{ type: 'return' }, true],
  [{ type: 'meld' }, true],
  [{ type: 'meld', groups: [{ kind: 'seri', tileIds: ['a'] }], attach: [{ meldId: 'm1', tileIds: ['b'] }] }, true],
  [{ type: 'meld', groups: [{ kind: 'seri', tileIds: [{}] }] }, false],
  [{ type: 'meld', groups: {} }, false],
  [{ type: 'meld', groups: Array(23).fill({ kind: 'cift', tileIds: [] }) }, false],
  [{ type: 'meld', attach: [null] }, false],
  [{ type: 'discard' }, false],
  [null, false],
  ['draw', false],
])('whether %j has the shape of an action: %s', (value, isAction) => {
  expect(isOkey101Action(value)).toBe(isAction);
});
