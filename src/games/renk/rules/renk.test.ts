/*
 * Tests the rules of the card game on small hand-built tables first, and then by playing whole
 * matches between bots. A typical case writes cards as strings of ids, applies one action and
 * compares either the events, shortened to one line each, or the new state. Moves that should
 * succeed go through `stepOf`, which also checks that the old state stays untouched; refusals are
 * read straight from `applyRenkAction`. The random sources passed in are seeded or constant, so a
 * failure can be repeated.
 */
import type { BotSkill, MatchSetup } from '../../engine';
import { seededRng } from '../../random';
import { bestColor, renkBotDelayMs, renkBotStep, renkTimeoutStep } from './bots';
import {
  buildDeck,
  canakUnitOf,
  canPlayOn,
  cardLabel,
  deckSize,
  type RenkCardData,
  shuffleSeeded,
  sortHand,
} from './cards';
import { checkRenkState, ENGINE, renkMatchOutcome } from './engine';
import { type RenkState, renkOptions, renkTurnMs } from './match';
import { applyRenkAction, isRenkAction, type RenkAction, type RenkEvent } from './steps';
import { legalFromView, renkViewFor } from './view';

/**
 * Built with pot cards, so that ids such as `C1` can be looked up too. An id that isn't in the
 * deck gives undefined, which the cast in `cards` hides. An empty string gives an empty hand,
 * because the blank part is filtered out.
 */
const byId = new Map(buildDeck(true).map((card) => [card.id, card]));
const cards = (ids: string) =>
  ids
    .split(' ')
    .filter(Boolean)
    .map((id) => byId.get(id) as RenkCardData);
/**
 * The reverse of `cards`, for comparing lists in order.
 */
const ids = (list: readonly RenkCardData[]) => list.map((card) => card.id).join(' ');

/**
 * `skills` repeats around the table: with three skills, seat 3 gets the same one as seat 0.
 * `changes` replaces whole fields, so passing `options` drops none of the defaults that the engine
 * fills in.
 */
function setup(seatCount: number, changes: Partial<MatchSetup> = {}, skills: BotSkill[] = ['medium']): MatchSetup {
  const seats = Array.from({ length: seatCount }, (_, seat) => ({
    id: `p${seat}`,
    name: `Oyuncu ${seat}`,
    avatarUrl: null,
    isBot: true,
    level: 1,
    isVip: false,
    skill: skills[seat % skills.length],
  }));
  return { seats, options: {}, starter: 0, tableId: 't', tableName: 'Masa', stake: 100, ...changes };
}

/** Creates a match with these cards in the pile and in the hands. Seat 0 is on turn unless `changes` says otherwise. */
function table(top: string, hands: string[], changes: Partial<RenkState> = {}): RenkState {
  // Supplies the fields that a case doesn't care about. The stake of 100 makes one pot card cost
  // 10 chips per player, a number that several expected results rest on.
  const newMatch = ENGINE.newMatch(setup(hands.length), seededRng(1));
  const pile = cards(top);
  const card = pile.at(-1) as RenkCardData;
  // The last id in `top` is the card to match. A wild card or pot card on top has no colour of its
  // own, so red stands in unless `changes` sets another.
  const match = { color: card.color ?? 'R', matchKind: card.kind, matchValue: card.value ?? null };
  const players = newMatch.players.map((player, seat) => ({ ...player, hand: cards(hands[seat]) }));
  // The deck is eight yellow cards, and `Y9a` is drawn first because the end of the list is the
  // top. A yellow five is left out, so that no drawn card fits the red five that many cases start
  // from. Since `changes` comes last, it can override anything, including the deck. These tables
  // don't hold a full deck, so the state check would report them.
  return { ...newMatch, pile, deck: cards('Y1a Y2a Y3a Y4a Y6a Y7a Y8a Y9a'), ...match, players, ...changes };
}

/** Formats an event as one line: its kind and its values, with a played card as its id. */
const brief = ({ kind, ...fields }: RenkEvent) =>
  [kind, ...Object.entries(fields).flatMap(([key, value]) => (key === 'card' ? [value.id] : [value]))].join(' ');

function stepOf(state: RenkState, action: RenkAction, seat = state.turn) {
  // The text of the state before and after shows any change made in place, in nested hands and
  // lists too.
  const before = JSON.stringify(state);
  const step = applyRenkAction(state, seat, action);
  expect(JSON.stringify(state)).toBe(before);
  if (!step.ok) throw new Error(step.reason);
  // Each accepted action raises `seq` by exactly one, however many events it causes.
  expect(step.state.seq).toBe(state.seq + 1);
  return { state: step.state, told: step.events.map(brief) };
}

/**
 * Leaving out `sonKart` while two cards are held means a forgotten call, so cases that don't test
 * this give the seat a third card.
 */
const play = (cardId: string, more: Partial<RenkAction> = {}): RenkAction => ({ type: 'play', cardId, ...more });
const DRAW: RenkAction = { type: 'draw' };
const PASS: RenkAction = { type: 'pass' };

// The exact order is tested because a seed deals by position: moving a card in the unshuffled deck
// would change the deal of every seed.
test('the deck has a fixed order and holds each card once', () => {
  expect(ids(buildDeck(false).slice(0, 5))).toBe('R0 R1a R1b R2a R2b');
  expect(ids(buildDeck(true).slice(-5))).toBe('W4d C1 C2 C3 C4');
  for (const canak of [true, false]) {
    expect(new Set(buildDeck(canak).map((card) => card.id)).size).toBe(deckSize(canak));
  }
  expect(['R0', 'BPa', 'W4b', 'C2'].map((id) => cardLabel(byId.get(id)!))).toEqual([
    'Kırmızı 0',
    'Mavi +2',
    '+4 Renk',
    'Çanak',
  ]);
  // The sort keys are 18 for `R9a`, 19 for `R9b`, 300 for `RPa`, 3002 for `B1a`, 4400 for `Wa` and
  // 4600 for `C1`.
  expect(ids(sortHand(cards('B1a Wa R9b R9a RPa C1')))).toBe('R9a R9b RPa B1a Wa C1');
  // The comparison covers the seed for the next shuffle as well as the order.
  expect(shuffleSeeded([1, 2, 3, 4, 5], 9)).toEqual(shuffleSeeded([1, 2, 3, 4, 5], 9));
  // A stake of 11 gives 1.1 and is rounded up to 2. Zero, negative and non-numeric stakes fall
  // back to 1.
  expect([0, 10, 11, 105, 1000, -5, Number.NaN].map(canakUnitOf)).toEqual([1, 1, 2, 11, 100, 1, 1]);
});

// The draw two after a red number 2 is refused because a number and a draw two are different
// kinds, whatever the value. After a wild card, only the chosen colour counts for coloured cards.
test.each([
  ['Y5a', 'R', 'num', 5, true],
  ['Y6a', 'R', 'num', 5, false],
  ['R6a', 'R', 'num', 5, true],
  ['YAa', 'R', 'skip', null, true],
  ['YPa', 'R', 'num', 2, false],
  ['C1', 'R', 'num', 5, true],
  ['B3a', 'B', 'wild', null, true],
  ['R3a', 'B', 'wild', null, false],
] as const)('whether %s can be played on colour %s after %s %s: %s', (id, color, kind, value, fits) => {
  expect(canPlayOn(byId.get(id)!, color, kind, value)).toBe(fits);
});

test('invalid options, starters and stakes are replaced, and invalid player counts are refused', () => {
  // Pot cards and stacking are on unless they are switched off, and both 0 and '0' switch them
  // off. A turn length that isn't positive falls back to the default.
  expect(renkOptions()).toEqual({ canak: true, stack2: true, turn: 15 });
  expect(renkOptions({ canak: 0, stack2: '0', turn: -5 })).toEqual({ canak: false, stack2: false, turn: 15 });
  expect(renkTurnMs({ turn: 20 })).toBe(20_000);
  expect(ENGINE.newMatch(setup(3, { starter: 2 }), seededRng(1)).turn).toBe(2);
  // Seat 3 doesn't exist among three players, so the starter is drawn by chance: 0.5 × 3 rounded
  // down is 1.
  expect(ENGINE.newMatch(setup(3, { starter: 3 }), () => 0.5).turn).toBe(1);
  expect(ENGINE.newMatch(setup(2, { stake: -100 }), seededRng(1))).toMatchObject({ stake: 0, canakUnit: 1 });
  for (const seats of [1, 5]) {
    expect(() => ENGINE.newMatch(setup(seats), seededRng(1))).toThrow('Renk Atak 2–4 kişiyle oynanır');
  }
});

// Each row gives a table, an action and the full list of events. A play shows the seat, the card
// and the colour in force afterwards. The pot amount includes the winner's own share: two pot
// cards among four players give 10 × 2 × 4 = 80, and one between two players gives 20. In the
// reshuffle case the top card stays on the pile and the other four are green numbers from 1 to 4,
// so whichever is drawn can't fit the red five.
test.each<[string, RenkState, RenkAction, string[]]>([
  [
    'a skip between two players brings the turn back',
    table('R5a', ['RAa R1a R2a', 'B1a']),
    play('RAa'),
    ['play 0 RAa R', 'skip 1', 'turn 0 1'],
  ],
  [
    'a reverse between two players acts as a skip',
    table('R5a', ['RTa R1a R2a', 'B1a']),
    play('RTa'),
    ['play 0 RTa R', 'skip 1', 'turn 0 1'],
  ],
  [
    'a reverse among three players changes the direction',
    table('R5a', ['RTa R1a R2a', 'B1a', 'B2a']),
    play('RTa'),
    ['play 0 RTa R', 'reverse -1', 'turn 2 1'],
  ],
  [
    'a draw two waits for a neighbour who can answer it',
    table('R5a', ['RPa R1a R2a', 'BPa B1a', 'B2a']),
    play('RPa'),
    ['play 0 RPa R', 'stack 1 2', 'turn 1 1'],
  ],
  [
    "a seat that can't answer stacked draw twos draws for all of them",
    table('RPa', ['B2a B3a B4a', 'BPa B1a B5a', 'B2b'], { turn: 1, pending: 2 }),
    play('BPa'),
    ['play 1 BPa B', 'draw 2 4 penalty', 'skip 2', 'turn 0 1'],
  ],
  [
    'a seat that takes the penalty draws it and loses the turn',
    table('RPa', ['B2a', 'BPa B1a', 'B2b'], { turn: 1, pending: 4 }),
    DRAW,
    ['draw 1 4 penalty', 'turn 2 1'],
  ],
  [
    'a draw two takes effect at once if stacking is off',
    table('R5a', ['RPa R1a R2a', 'BPa B1a', 'B2a'], { opts: { canak: true, stack2: false, turn: 15 } }),
    play('RPa'),
    ['play 0 RPa R', 'draw 1 2 penalty', 'skip 1', 'turn 2 1'],
  ],
  [
    'a missed call is punished before the wild draw four takes effect',
    table('R5a', ['W4a R1a', 'BPa B1a', 'B2a']),
    play('W4a', { color: 'B' }),
    ['play 0 W4a B', 'draw 0 2 sonKart', 'draw 1 4 penalty', 'skip 1', 'turn 2 1'],
  ],
  [
    'a call is announced with its play',
    table('R5a', ['R1a R2a', 'B1a']),
    play('R1a', { sonKart: true }),
    ['play 0 R1a R', 'sonKart 0', 'turn 1 1'],
  ],
  [
    'a second pot card adds to the pot',
    table('R5a', ['C1 R1a R2a', 'B1a', 'B2a', 'B3a'], { canakCount: 1 }),
    play('C1'),
    ['play 0 C1 R', 'canak 0 2 80', 'turn 1 1'],
  ],
  [
    'a last card wins without taking effect',
    table('R5a', ['RPa', 'B1a'], { canakCount: 1 }),
    play('RPa'),
    ['play 0 RPa R', 'end 0 1 20'],
  ],
  [
    'a drawn card that fits keeps the turn open',
    table('R5a', ['B1a', 'B2a'], { deck: cards('R7a') }),
    DRAW,
    ['draw 0 1 normal'],
  ],
  ["a drawn card that doesn't fit ends the turn", table('R5a', ['B1a', 'B2a']), DRAW, ['draw 0 1 normal', 'turn 1 1']],
  [
    'keeping a drawn card ends the turn',
    table('R5a', ['B1a R7a', 'B2a'], { drawnId: 'R7a' }),
    PASS,
    ['pass 0', 'turn 1 1'],
  ],
  [
    'a draw from an empty deck reshuffles the pile',
    table('G1a G2a G3a G4a R5a', ['B1a', 'B2a'], { deck: [] }),
    DRAW,
    ['reshuffle 4', 'draw 0 1 normal', 'turn 1 1'],
  ],
  [
    'a draw with no cards left ends the turn',
    table('R5a', ['B1a', 'B2a'], { deck: [] }),
    DRAW,
    ['draw 0 0 normal', 'turn 1 1'],
  ],
])('%s', (_situation, state, action, expected) => {
  // The order counts as well as the content: a penalty for a missed call has to come before the
  // effect of the card, and the change of turn last.
  expect(stepOf(state, action).told).toEqual(expected);
});

// Some rows break two rules at once and so fix which refusal comes first. The finished table would
// also refuse a draw because `R1a` fits, and seat 1.5 isn't on turn either. The action type
// `toString` is a name that every plain object inherits, so a careless lookup by type would find
// something.
test.each<[string, RenkState, RenkAction, number]>([
  ['El bitti.', table('R5a', ['R1a', 'B1a'], { phase: 'finished' }), DRAW, 0],
  ['Geçersiz koltuk.', table('R5a', ['R1a', 'B1a']), DRAW, 1.5],
  ['Sıra sende değil.', table('R5a', ['R1a', 'B1a']), DRAW, 1],
  ['Bilinmeyen hamle.', table('R5a', ['R1a', 'B1a']), { type: 'toString' } as never, 0],
  ['Bu kart elinde yok.', table('R5a', ['R1a', 'B1a']), play('B1a'), 0],
  [
    'Üstüne yalnız +2 atabilirsin ya da cezayı çekersin.',
    table('RPa', ['R1a BPa', 'B1a'], { pending: 2 }),
    play('R1a'),
    0,
  ],
  [
    'Yalnız az önce çektiğin kartı atabilirsin ya da geçersin.',
    table('R5a', ['R1a R2a', 'B1a'], { drawnId: 'R2a' }),
    play('R1a'),
    0,
  ],
  ['Bu kartı atamazsın: renge ya da sayıya uymalı.', table('R5a', ['B1a R1a', 'B2a']), play('B1a'), 0],
  ['Bir renk seçmelisin.', table('R5a', ['Wa B1a R1a', 'B2a']), play('Wa'), 0],
  ['Bu sıra zaten çektin: kartı at ya da geç.', table('R5a', ['R1a', 'B1a'], { drawnId: 'R1a' }), DRAW, 0],
  ['Atabileceğin kart varken çekemezsin.', table('R5a', ['R1a', 'B1a']), DRAW, 0],
  ['+2 at ya da cezayı çek.', table('RPa', ['BPa', 'B1a'], { pending: 2 }), PASS, 0],
  ['Geçmek için önce kart çekmelisin.', table('R5a', ['R1a', 'B1a']), PASS, 0],
])('refuses with "%s"', (reason, state, action, seat) => {
  expect(applyRenkAction(state, seat, action)).toEqual({ ok: false, reason });
});

test('a pot card leaves the card to match unchanged, a last wild needs no colour, and a call ends when its seat draws', () => {
  // The red five still has to be matched after the pot card, which is why colour, kind and value
  // are all compared.
  expect(stepOf(table('R5a', ['C1 B1a B2a', 'B3a']), play('C1')).state).toMatchObject({
    color: 'R',
    matchKind: 'num',
    matchValue: 5,
  });
  // The wild card is the whole hand, so the match ends without a chosen colour and the old one
  // stays in force.
  expect(stepOf(table('R5a', ['Wa', 'B1a']), play('Wa')).state).toMatchObject({ winner: 0, color: 'R' });
  const afterCall = stepOf(table('R5a', ['R1a R2a', 'RPa B2a B3a']), play('R1a', { sonKart: true })).state;
  expect(afterCall.sonKart).toEqual([true, false]);
  // Seat 0 holds only `R2a` and can't answer the draw two. It draws at once, has three cards, and
  // its call no longer applies.
  expect(stepOf(afterCall, play('RPa')).state.sonKart).toEqual([false, false]);
});

test('the colour that a seat lacks is remembered until it draws again', () => {
  // Seat 0 had nothing to play on red and drew `Y9a`, which doesn't fit either, so it is known to
  // lack red.
  const afterDraw = stepOf(table('R5a', ['B1a', 'RPa R1a R2a']), DRAW).state;
  expect(afterDraw.voids).toEqual(['R', null]);
  // The draw two makes seat 0 take two unseen cards. Either could be red, so the knowledge is
  // dropped.
  expect(stepOf(afterDraw, play('RPa')).state.voids).toEqual([null, null]);
});

test('a view shows only its own seat the drawn card and the moves it may make', () => {
  const drawn = table('R5a', ['B1a R7a', 'B2a'], { drawnId: 'R7a' });
  // Seat -1 stands for somebody without a seat, who must not learn the drawn card either.
  expect([0, 1, -1].map((seat) => renkViewFor(drawn, seat).drawnId)).toEqual(['R7a', null, null]);
  // The other seat may know that a card was drawn, but not which one.
  expect(renkViewFor(drawn, 1).afterDraw).toBe(true);
  expect(legalFromView(renkViewFor(drawn, 0))).toMatchObject({ playable: ['R7a'], canDraw: false, canPass: true });

  const nothing = { myTurn: false, playable: [], needColor: [], canDraw: false, canPass: false, needSonKart: false };
  expect(legalFromView(renkViewFor(drawn, -1))).toEqual(nothing);
  const two = legalFromView(renkViewFor(table('R5a', ['Wa R1a', 'B1a']), 0));
  // The playable cards come back in sorted order, not in the order of the hand. With two cards
  // left, playing one leaves a single card, so a call is due.
  expect(two).toMatchObject({ playable: ['R1a', 'Wa'], needColor: ['Wa'], needSonKart: true });
  const last = legalFromView(renkViewFor(table('R5a', ['Wa', 'B1a']), 0));
  // The same wild card as the only card ends the match, so neither a colour nor a call is asked
  // for.
  expect(last).toMatchObject({ needColor: [], needSonKart: false });
  const penalty = legalFromView(renkViewFor(table('RPa', ['BPa GPa R1a', 'B1a'], { pending: 4 }), 0));
  // `R1a` has the right colour, but only a draw two may answer a penalty.
  expect(penalty).toMatchObject({ playable: ['GPa', 'BPa'], canDraw: true, canPass: false });
});

test('accepts only well-formed actions', () => {
  // The pass with a numeric `cardId` is accepted, because fields that an action doesn't use are
  // ignored.
  const valid = [play('R5a'), play('Wa', { color: 'B', sonKart: true }), DRAW, { type: 'pass', cardId: 7 }];
  const invalid = [
    null,
    [],
    7,
    { type: 'play' },
    { type: 'play', cardId: '' },
    { type: 'play', cardId: 'R5aaaaa' },
    { type: 'play', cardId: 'Wa', color: null },
    { type: 'play', cardId: 'Wa', color: 'toString' },
    { type: 'play', cardId: 'Wa', sonKart: 'ja' },
  ];
  expect([...valid, ...invalid].map(isRenkAction)).toEqual([...valid.map(() => true), ...invalid.map(() => false)]);
});

// In the first row, `RPa` scores 20 because the next seat has only three cards, against -98 for
// the wild card and -99 for the pot card. A wild draw four gets -97 here and 60 only once the next
// seat is down to two. In the last row, each red card scores 26 and `B5a` scores 14, because
// changing to blue would give up three red cards.
test.each<[string, string, BotSkill, RenkState]>([
  ['RPa', 'a hard bot prefers coloured cards', 'hard', table('R5a', ['Wa RPa C1 B1a', 'B2a B3a B4a'])],
  ['Wa', 'a hard bot keeps the pot card longest', 'hard', table('R5a', ['C1 Wa B1a', 'B2a B3a B4a'])],
  ['W4a', 'a hard bot plays a wild draw four before a wild', 'hard', table('R5a', ['Wa W4a B1a', 'B2a B3a B4a'])],
  [
    'R1a',
    'a hard bot plays the first of two equally good cards',
    'hard',
    table('R5a', ['R1a R2a B1a', 'B2a B3a B4a B6a']),
  ],
  ['R1a', 'a medium bot plays the colour it holds most', 'medium', table('R5a', ['B5a R1a R2a R3a', 'B2a B3a B4a'])],
])('plays %s: %s', (cardId, _habit, skill, state) => {
  state.players[0].skill = skill;
  // With a constant 0.5, the medium bot skips its random choice, which needs a value below 0.2,
  // and adds the same 2 points to every card. Ties therefore go to the first card.
  expect(renkBotStep(state, 0, () => 0.5)).toMatchObject({ type: 'play', cardId });
  expect(renkBotStep(state, 1, () => 0.5)).toBeNull();
});

test('a bot picks the colour it holds most, and in a tie the one that the next seat lacks', () => {
  // Red and blue both have two cards. Red wins because it is counted first and blue doesn't exceed
  // it; naming blue as the lacked colour turns the tie around.
  expect(bestColor(cards('Wa R1a R2a B1a B2a'), 'Wa', 'Y', null)).toBe('R');
  expect(bestColor(cards('Wa R1a R2a B1a B2a'), 'Wa', 'Y', 'B')).toBe('B');
});

test('a seat that times out never adds to a penalty, keeps a drawn card and calls its last card', () => {
  // In the first two cases the seat could have played a card, so the result shows a choice and not
  // a lack of moves.
  expect(renkTimeoutStep(table('RPa', ['BPa', 'B1a'], { pending: 2 }), 0)).toEqual(DRAW);
  expect(renkTimeoutStep(table('R5a', ['R1a B1a', 'B2a'], { drawnId: 'R1a' }), 0)).toEqual(PASS);
  expect(renkTimeoutStep(table('R5a', ['R1a B1a', 'B2a']), 0)).toEqual(play('R1a', { sonKart: true }));
});

test("a bot's delay follows from the match state", () => {
  // The variation is (10 × 7919 + 2 × 104729 + 5 × 31) % 700 = 403. That gives 750 + 403 = 1153,
  // another 400 after a skip, and 500 + 201 = 701 with a drawn card.
  const quiet = table('R5a', ['R1a', 'B1a', 'B2a'], { seq: 10, turnSeq: 5 });
  const skipped = stepOf(table('R5a', ['RAa R1a R2a', 'B1a', 'B2a']), play('RAa')).state;
  expect(renkBotDelayMs(quiet, 2)).toBe(1153);
  expect(renkBotDelayMs({ ...quiet, last: skipped.last }, 2)).toBe(1553);
  expect(renkBotDelayMs({ ...quiet, drawnId: 'R1a' }, 2)).toBe(701);
});

test('the state check reports missing, duplicate and unknown cards and impossible penalties', () => {
  const state = ENGINE.newMatch(setup(3, { options: { canak: 0 } }), seededRng(3));
  // `first` is the bottom card of the deck. Leaving it out makes a card go missing, and adding it
  // to seat 2 while it stays in the deck makes a duplicate.
  const [first, ...deck] = state.deck;
  const players = state.players.map((player, seat) =>
    seat === 2 ? { ...player, hand: [...player.hand, first] } : player,
  );
  expect(checkRenkState(state)).toEqual([]);
  expect(checkRenkState({ ...state, deck })).toEqual(['kart sayısı 107, olması gereken 108']);
  expect(checkRenkState({ ...state, players })).toEqual([`kart ${first.id} iki yerde: deste ve el2`]);
  expect(checkRenkState({ ...state, deck: [...state.deck, ...cards('C3')] })).toEqual([
    'bilinmeyen kart C3 (deste)',
    'kart sayısı 109, olması gereken 108',
  ]);
  // Tests for one message among several, because a penalty with a number card on the pile breaks
  // another rule too.
  expect(checkRenkState({ ...state, pending: 3 })).toContain('geçersiz ceza 3');
});

test('the winner collects the pot from the others', () => {
  const state = table('R5a', ['R1a', 'B1a', 'B2a', 'B3a'], { canakCount: 2 });
  expect(renkMatchOutcome(state)).toBeNull();
  // Two pot cards at 10 chips each cost every loser 20, and the winner collects that from three
  // seats.
  expect(renkMatchOutcome(stepOf(state, play('R1a')).state)?.map((seat) => seat.extra)).toEqual([60, -20, -20, -20]);
});

const MATCHES = 400;

test('matches between bots of all levels, with or without pot cards and stacking, reach their end and lose no card', () => {
  const skills: BotSkill[] = ['easy', 'medium', 'hard'];
  // The seed also selects the setup: bit 0 the pot cards, bit 1 stacking, then the number of
  // players and the skills. All 36 combinations come up once in every 36 seeds. Seed 7, for
  // example, has both options on and three players: easy, medium and hard.
  for (let seed = 0; seed < MATCHES; seed++) {
    // One source deals the cards and drives the bots, so the seed named in an error replays the
    // whole match.
    const rng = seededRng(seed);
    const options = { canak: seed & 1, stack2: (seed >> 1) & 1 };
    const seats = 2 + (Math.floor(seed / 4) % 3);
    const seatSkills = [0, 1, 2].map((shift) => skills[(Math.floor(seed / 12) + shift) % 3]);
    // The undefined starter overrides the 0 from `setup`, so that the starting seat varies too.
    let state = ENGINE.newMatch(setup(seats, { options, starter: undefined }, seatSkills), rng);
    for (let steps = 0; !state.matchOver; steps++) {
      // Turns a match that goes round in circles into a failure that names its seed, instead of a
      // test that hangs.
      if (steps > 5000) throw new Error(`match ${seed} does not end`);
      // In every fifth match, seats time out now and then.
      const timesOut = seed % 5 === 0 && steps % 7 === 0;
      const action = timesOut ? ENGINE.timeoutStep(state, state.turn) : ENGINE.botStep(state, state.turn, rng);
      const step = action && ENGINE.applyAction(state, state.turn, action);
      // Also catches a null action, which would mean that the seat on turn had no move.
      if (!step?.ok) throw new Error(`match ${seed}: a move was refused`);
      const problems = ENGINE.checkState(step.state);
      if (problems.length > 0) throw new Error(`match ${seed}: ${problems.join(', ')}`);
      // The two checks on hidden cards each run in twenty of the matches, after every step.
      if (seed % 20 === 0 && !keepsSecrets(step.state)) throw new Error(`match ${seed}: a secret is in a view`);
      if (seed % 20 === 1 && !isBotFair(step.state)) throw new Error(`match ${seed}: a bot looked into a hand`);
      state = step.state;
    }
    const outcome = ENGINE.matchOutcome(state)!;
    // Whatever the winner gains has to come from the others, so the extras cancel out.
    const pot = outcome.reduce((sum, seat) => sum + seat.extra, 0);
    const winner = outcome[state.winner!];
    if (pot !== 0 || winner.share !== 1 || winner.extra !== state.canakUnit * state.canakCount * (seats - 1)) {
      throw new Error(`match ${seed}: the pot does not add up`);
    }
  }
});

/** Whether no player's view contains another hand, the deck or the colours that seats were seen to lack. */
function keepsSecrets(state: RenkState) {
  return state.players.every((_, seat) => {
    const viewText = JSON.stringify(renkViewFor(state, seat));
    const others = state.players.flatMap((player, other) => (other === seat ? [] : player.hand));
    // The quotes make the search match whole ids only, so that `C1` isn't found inside a longer
    // text.
    return [...others, ...state.deck].every(({ id }) => !viewText.includes(`"${id}"`)) && !viewText.includes('"voids"');
  });
}

/**
 * Whether the bot makes the same move after the cards in the deck and in the other hands have been swapped. If it
 * doesn't, it has looked at them.
 */
function isBotFair(state: RenkState) {
  const { turn, players, deck } = state;
  // Only cards that the seat on turn can't see are collected. Its own hand and the pile stay as
  // they are.
  const hiddenCards = [...deck, ...players.flatMap((player, seat) => (seat === turn ? [] : player.hand))].reverse();
  const swapped = {
    ...state,
    players: players.map((player, seat) =>
      seat === turn ? player : { ...player, hand: hiddenCards.splice(0, player.hand.length) },
    ),
    deck: hiddenCards,
  };
  // Both calls start from the same seed, so a different move can't be due to chance.
  const move = (record: RenkState) => JSON.stringify(renkBotStep(record, turn, seededRng(state.seq)));
  return move(state) === move(swapped);
}
