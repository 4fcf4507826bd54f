/*
 * Tests the rules of the game from single functions up to whole random matches. Most tests start
 * from `newMatch` or `drawing`, and the scripted ones pass their steps to `play`, which keeps the
 * clock and checks the state after every accepted step. Later tests call the helpers for points,
 * words, ranking and views directly. At the end, `playThrough` plays seeded random matches and
 * `checkSecrets` compares views to find leaks. All randomness comes from seeds, so a failure can
 * be repeated.
 */
import type { MatchSetup } from '../../engine';
import { type Rng, seededRng } from '../../random';
import { ENGINE } from './engine';
import {
  CIZ_MAX_STROKES,
  type CizMatch,
  drawerPoints,
  guesserSeats,
  guessPoints,
  isStroke,
  maxPublicHints,
  openFor,
  pickChoices,
  roundOrder,
} from './match';
import { rankPlayers, topSeats } from './ranking';
import { RULES } from './rulesText';
import { applyAction, type CizAction, isAction, leave, newMatch, tick } from './steps';
import { applyDrawEvent, type CizView, chatLabel, legalFromView, viewFor } from './view';
import { EASY_WORDS, HARD_WORDS } from './words';

function setup(players: number, options: Record<string, number> = {}, starter = 0): MatchSetup {
  const seats = Array.from({ length: players }, (_, seat) => ({
    id: `p${seat}`,
    name: `Oyuncu ${seat}`,
    avatarUrl: null,
    isBot: false,
    level: 1,
    isVip: false,
  }));
  return { seats, options, starter, tableId: 't', tableName: 'Masa', stake: 100 };
}

/**
 * A valid stroke with two points, (0, 0) and (1000, 1000), which are opposite corners of the
 * coordinate range.
 */
const LINE = { c: 0, w: 1, e: false, p: [0, 0, 1000, 1000] };

/** Returns a match in which seat 0 has been drawing this word since time 0, with 80 seconds to do so. */
function drawing(word: string, players = 4): CizMatch {
  const offer = newMatch(setup(players), seededRng(1), 0);
  // Puts the wanted word in place of the first one on offer. It must be added to `used` as well,
  // because `checkCizState` reports a word that is missing there.
  const withWord = { ...offer, choices: [word, ...offer.choices.slice(1)], used: [word, ...offer.used] };
  const step = applyAction(withWord, 0, { type: 'pick', index: 0 }, 0);
  if (!step.ok) throw new Error(step.reason);
  return step.state;
}

/**
 * Plays steps such as "1 guess elma", "0 stroke", "tick", "leave 2" and "at 5000", which sets the clock. Returns the
 * last state, and all events and refusals.
 */
function play(state: CizMatch, steps: string) {
  // Collects event kinds and the reasons for refusals in the order in which they happen, so one
  // string can show that a step was refused between two others.
  const told: string[] = [];
  let now = 0;
  for (const step of steps.split(', ')) {
    const [who, what, ...rest] = step.split(' ');
    if (who === 'at') {
      now = Number(what);
      continue;
    }
    let result: ReturnType<typeof tick>;
    if (who === 'tick') {
      // Jumps to the deadline, unless "at" has already set the clock past it. A finished match has
      // no deadline, so the clock then stays where it is.
      now = Math.max(now, state.deadline ?? 0);
      result = tick(state, now);
    } else if (who === 'leave') result = leave(state, Number(what), now);
    else {
      // Fills in the fields of all actions at once, so every step can use the same line. Joining
      // the rest with spaces restores double and trailing ones, so "3 guess  elma " sends " elma
      // ". The cast lets unknown types such as "dance" through to `applyAction`.
      const action = { type: what, text: rest.join(' '), index: Number(rest[0]), s: LINE } as unknown as CizAction;
      result = applyAction(state, Number(who), action, now);
    }
    // A refused step leaves the state as it was and skips the checks below. Cases may therefore
    // start from a state that `checkState` would report, as long as their steps are refused.
    if (!result.ok) {
      told.push(result.reason);
      continue;
    }
    // An accepted step raises `seq` by exactly one, even if it causes several events, as a late
    // tick does.
    expect(result.state.seq).toBe(state.seq + 1);
    state = result.state;
    told.push(...result.events.map(({ kind }) => kind));
    expect(ENGINE.checkState(state)).toEqual([]);
  }
  return { state, told: told.join(' ') };
}

// Each row holds a title, the first state, the steps, the expected events and some fields of the
// last state. In the first row, the guessers get 100, 80, 30, 40 and 40 points. The third gets 30
// because of the hint, and the drawer gets 25 for each of the five, so 125. The drawing ends at
// time 0, and the deadline of 5000 is the end of the reveal.
test.each<[string, CizMatch, string, string, Partial<CizMatch>]>([
  [
    'faster guessers earn more, and the last one to find the word ends the drawing',
    drawing('elma', 6),
    '1 guess elma, 2 guess ELMA!, 3 hint, 3 guess  elma , 4 guess elma, 5 guess elma',
    'correct correct self_hint correct correct correct reveal',
    { phase: 'reveal', gains: [125, 100, 80, 30, 40, 40], guessed: [1, 2, 3, 4, 5], deadline: 5000 },
  ],
  [
    'one letter opens after half of the time, and another after three quarters',
    drawing('elma'),
    'tick, tick, tick',
    'hint hint reveal',
    { phase: 'reveal', deadline: 85_000 },
  ],
  ['a late tick opens every letter that is due', drawing('elma'), 'at 90000, tick', 'hint hint reveal', {}],
  ['only one letter of a three-letter word opens', drawing('muz'), 'tick, tick', 'hint reveal', {}],
  ['no letter of a two-letter word opens', drawing('at'), 'tick', 'reveal', { deadline: 85_000 }],
  [
    'the first word is drawn if nobody picks one',
    newMatch(setup(3), seededRng(1), 0),
    'tick, 0 stroke, 0 stroke, 0 undo, 0 clear, 0 stroke',
    'draw stroke stroke undo clear stroke',
    { phase: 'draw', drawStart: 10_000, strokes: [LINE] },
  ],
  [
    'the next drawer starts with an empty canvas',
    drawing('elma', 3),
    '0 stroke, 1 guess elma, 2 guess elma, tick',
    'stroke correct correct reveal choose',
    { drawer: 1, queue: [2], drawNo: 2, word: null, strokes: [], guessed: [], gains: [0, 0, 0] },
  ],
  [
    'the drawing ends when the only player still guessing leaves',
    drawing('elma'),
    '1 guess elma, 2 guess elma, leave 3',
    'correct correct left reveal',
    { phase: 'reveal' },
  ],
  ['the drawing ends when its drawer leaves', drawing('elma'), 'leave 0, tick', 'left reveal choose', { drawer: 1 }],
  [
    'the next player takes over immediately from a drawer who leaves while picking a word',
    newMatch(setup(4, {}, 2), seededRng(1), 0),
    'leave 3, leave 2',
    'left left choose',
    { drawer: 0, queue: [1], round: 1, drawNo: 2 },
  ],
  [
    'the last player at the table wins, whatever the scores',
    drawing('elma', 3),
    '1 guess elma, leave 1, leave 0',
    'correct left left over',
    { phase: 'over', winners: [2], deadline: null },
  ],
])('%s', (_situation, state, steps, expected, changes) => {
  const end = play(state, steps);
  expect(end.told).toBe(expected);
  // Compares only the listed fields, so a row names just what matters for its situation.
  expect(end.state).toMatchObject(changes);
});

// Each row holds the first state, the steps and everything that `play` reports, with accepted
// steps between the refused ones where they matter. In the row with many guesses, seat 1 sends
// nine messages at time 0 and the tenth is refused. Seat 2 can still guess at that moment, and one
// second later seat 1 can too. The row with "at 80000" shows that the last moment of the drawing
// is already too late.
test.each<[CizMatch, string, string]>([
  [newMatch(setup(3), seededRng(1), 0), '1 pick 0', 'Kelimeyi yalnız çizen seçer.'],
  [newMatch(setup(3), seededRng(1), 0), '0 pick 3', 'Bu kelime seçilemez.'],
  [newMatch(setup(3), seededRng(1), 0), '0 stroke', 'Şu an çizim yapılmıyor.'],
  [newMatch(setup(3), seededRng(1), 0), '1 guess elma', 'Şu an tahmin yazılamaz.'],
  [newMatch(setup(3), seededRng(1), 0), '1 hint', 'Şu an ipucu alınamaz.'],
  [newMatch(setup(1), seededRng(1), 0), '0 pick 0', 'Oyun bitti.'],
  [drawing('elma'), '9 undo', 'Bu masada oyuncu değilsin.'],
  [drawing('elma'), 'leave 9', 'Bu masada oyuncu değilsin.'],
  [drawing('elma'), 'leave 1, leave 1, 1 guess elma', 'left Zaten ayrıldın. Masadan ayrıldın.'],
  [drawing('elma'), '0 pick 0', 'Şu an kelime seçilmiyor.'],
  [drawing('elma'), '1 stroke', 'Yalnız çizen çizebilir.'],
  [drawing('elma'), '0 undo, 0 clear', 'Geri alınacak çizgi yok. Tuval zaten boş.'],
  [drawing('elma'), 'at 80000, 0 stroke, 1 guess elma, 1 hint', 'Süre doldu. Süre doldu. Süre doldu.'],
  [drawing('elma'), '0 hint', 'Çizen ipucu alamaz.'],
  [drawing('elma'), '1 hint, 1 hint', 'self_hint Bu çizimde ipucunu kullandın.'],
  [
    drawing('elma'),
    '1 guess elma, 1 hint, 1 guess elma',
    'correct Kelimeyi zaten bildin. Kelimeyi bildin; diğerlerini bekle.',
  ],
  [drawing('muz'), 'tick, 1 hint, 2 hint', 'hint self_hint self_hint'],
  [{ ...drawing('muz'), publicHints: [0, 1] }, '1 hint', 'Açılacak harf kalmadı.'],
  [drawing('elma'), '1 guess ..., 1 guess yeşil elma', 'Boş mesaj gönderilemez. Tahminini yalnız kelime olarak yaz.'],
  [drawing('elma'), `1 guess ${'a'.repeat(40)}, 1 guess ${'a'.repeat(41)}`, 'guess En çok 40 harf yazabilirsin.'],
  [
    drawing('elma'),
    `${'1 guess kedi, '.repeat(8)}1 guess iki kedi, 1 guess elma, 2 guess elma, at 1000, 1 guess elma`,
    `${'guess '.repeat(9)}Çok hızlı yazıyorsun. Biraz bekle. correct correct`,
  ],
  [
    drawing('elma'),
    '0 guess elma, 0 guess bir elma, 0 guess elm, 0 guess meyve',
    `${'Kelimeyi yazamazsın. '.repeat(3)}chat`,
  ],
  [
    { ...drawing('elma'), strokes: new Array(CIZ_MAX_STROKES).fill(LINE) },
    '0 stroke',
    'Bu çizimde daha fazla çizgi çizemezsin.',
  ],
  [drawing('elma'), '0 dance', 'Geçersiz hamle.'],
])('refuses impossible actions: case %#', (state, steps, expected) => {
  expect(play(state, steps).told).toBe(expected);
});

// The first letter of a four-letter word opens after half of the 80 seconds, so the first deadline
// is 40000 and this tick is one millisecond early.
test('a tick before the deadline changes nothing', () => {
  expect(tick(drawing('elma'), 39_999)).toEqual({ ok: false, reason: 'Süre dolmadı.' });
});

// Nobody draws or guesses here, so ticks alone carry the match through two rounds of three
// drawings. All scores stay 0, which makes all three players winners with a third of the prize
// each.
test('every round starts with the same seat, and the best players share the prize', () => {
  let state = newMatch(setup(3, { rounds: 2 }, 1), seededRng(3), 0);
  const drawers: number[] = [];
  // Plays one tick at a time and notes the drawer whenever a choice begins. Each call of `play`
  // starts its clock at 0 again, but its tick jumps to the deadline stored in the state.
  while (!state.matchOver) {
    if (state.phase === 'choose') drawers.push(state.drawer);
    state = play(state, 'tick').state;
  }
  expect(drawers).toEqual([1, 2, 0, 1, 2, 0]);
  expect(state).toMatchObject({ round: 2, drawNo: 6, winners: [0, 1, 2] });
  expect(ENGINE.matchOutcome(state)?.map(({ share }) => share)).toEqual([1 / 3, 1 / 3, 1 / 3]);
  // Without winners everybody loses, so nothing is divided by the number of winners.
  expect(ENGINE.matchOutcome({ ...state, winners: [] })?.map(({ outcome }) => outcome)).toEqual([
    'lose',
    'lose',
    'lose',
  ]);
  // There is no outcome before the match is over.
  expect(ENGINE.matchOutcome(drawing('elma'))).toBeNull();
});

test('ranks players who left last, and gives equal scores the same rank', () => {
  // Seat 0 has the best score but has left, so it ranks last. Seats 1 and 3 share rank 1 with 120
  // points, and seat 2 gets rank 3 because rank 2 is skipped.
  const players = [300, 120, 90, 120].map((score, seat) => ({ score, left: seat === 0 }));
  expect(rankPlayers(players).map(({ seat, rank }) => `${seat}: ${rank}`)).toEqual(['1: 1', '3: 1', '2: 3', '0: 4']);
  expect(topSeats(players)).toEqual([1, 3]);
});

test('validates actions from outside', () => {
  // Changes single fields of a valid stroke, so each case is accepted or refused because of that
  // field alone.
  const stroke = (change: object) => ({ type: 'stroke', s: { ...LINE, ...change } });
  // These values lie on the limits: the last of three words, 200 characters, a single point and
  // 400 points. `isAction` only checks the form, so it lets through a text of 200 characters that
  // `applyAction` refuses for having more than 40.
  const good = [
    { type: 'pick', index: 2 },
    { type: 'guess', text: 'a'.repeat(200) },
    { type: 'hint' },
    stroke({ p: [5, 5] }),
    stroke({ p: new Array(800).fill(0) }),
  ];
  // Most of these lie just past a limit or have the wrong type. "toString" is there because every
  // plain object inherits a member of that name, so a careless lookup by type would find it. Three
  // numbers can't form pairs of x and y.
  const bad = [
    { type: 'pick', index: 3 },
    { type: 'pick', index: 1.5 },
    { type: 'guess', text: '' },
    { type: 'guess', text: 'a'.repeat(201) },
    { type: 'guess', text: ['elma'] },
    { type: 'toString' },
    stroke({ p: [] }),
    stroke({ p: [1, 2, 3] }),
    stroke({ p: new Array(802).fill(0) }),
    stroke({ p: [0, 1001] }),
    stroke({ p: [0, 2.5] }),
    stroke({ c: 8 }),
    stroke({ w: 3 }),
    stroke({ e: undefined }),
    null,
    'undo',
  ];
  // Filters for the values that were judged wrongly, so a failure shows exactly which ones they
  // are.
  expect(good.filter((value) => !isAction(value))).toEqual([]);
  expect(bad.filter(isAction)).toEqual([]);
  expect(isStroke(null)).toBe(false);
});

test('replaces invalid table options with the defaults', () => {
  const settingsOf = (options: Record<string, unknown>) => {
    const { totalRounds, drawMs, wordLevel } = newMatch(setup(3, options as Record<string, number>), seededRng(1), 0);
    return [totalRounds, drawMs, wordLevel];
  };
  // The text "4" is accepted as a number, and the drawing time is given in seconds but stored in
  // milliseconds. The next line gives values that aren't on offer and gets 3 rounds, 80 seconds
  // and word level 1 instead.
  expect(settingsOf({ rounds: '4', draw: 60, words: 0 })).toEqual([4, 60_000, 0]);
  expect(settingsOf({ rounds: 5, draw: 70, words: 2 })).toEqual([3, 80_000, 1]);
});

test('calculates points, open letters and the order of drawing', () => {
  // The fifth guesser gets 40 points. A hint halves the points, so the first guesser gets 50
  // instead of 100. Three correct guesses bring the drawer 3 × 25 = 75.
  expect([guessPoints(5, false), guessPoints(1, true), guessPoints(3, true), drawerPoints(3)]).toEqual([
    40, 50, 30, 75,
  ]);
  expect(['at', 'muz', 'elma', 'ağaç ev'].map(maxPublicHints)).toEqual([0, 1, 2, 2]);
  const { players } = play(drawing('elma'), 'leave 3').state;
  // The order begins with the starter, wraps around after the last seat and skips seat 3, whose
  // player has left.
  expect(roundOrder({ players, starter: 2 })).toEqual([2, 0, 1]);
  // A value of -1 means that the seat has taken no hint. Seat 1's own letter is also open to
  // everyone, so it must not be listed twice. Seat 9 doesn't exist and gets only the public
  // letter.
  const hinted = { ...drawing('elma'), publicHints: [2], selfHints: [-1, 2, 0, -1] };
  expect([0, 1, 2, 9].map((seat) => openFor(hinted, seat))).toEqual([[2], [2], [2, 0], [2]]);
});

test('the word lists contain no duplicates and no malformed words', () => {
  const all = [...EASY_WORDS, ...HARD_WORDS];
  const compounds = (parts: number) => HARD_WORDS.filter((word) => word.split(' ').length === parts).length;
  // Fixes the size of the lists, so these numbers must change whenever words are added or removed.
  // The hard words are counted by their number of parts.
  expect([EASY_WORDS.length, compounds(1), compounds(2), compounds(3)]).toEqual([338, 166, 126, 3]);
  expect(new Set(all).size).toBe(all.length);
  // Allows lowercase letters of the Turkish alphabet, which has no q, w or x. The hard words below
  // may have several parts with one space between them, and their limit of 3 to 20 characters
  // includes the spaces.
  expect(EASY_WORDS.filter((word) => !/^[a-pr-vyzçğıöşü]{2,11}$/.test(word))).toEqual([]);
  expect(HARD_WORDS.filter((word) => !/^(?=.{3,20}$)[a-pr-vyzçğıöşü]+( [a-pr-vyzçğıöşü]+)*$/.test(word))).toEqual([]);
});

test('offers words that were offered before only when no others are left', () => {
  const { words, seed } = pickChoices(1, [], 7);
  // The same level, used words and seed must give the same words and the same next seed.
  expect(pickChoices(1, [], 7)).toEqual({ words, seed });
  expect([EASY_WORDS.includes(words[0]), HARD_WORDS.includes(words[2])]).toEqual([true, true]);
  // All easy words except the first three have been used, so the offer must consist of these
  // three. Both sides are sorted because the order of the offer is random.
  expect(pickChoices(0, EASY_WORDS.slice(3), 7).words.sort()).toEqual(EASY_WORDS.slice(0, 3).sort());
  // Once every word has been used, words may return, but the three on offer must still differ.
  expect(new Set(pickChoices(0, EASY_WORDS, 7).words).size).toBe(3);
});

test('the rules text has all its sections', () => {
  // Counts the entries of each section, so adding or removing a rule means changing the number
  // here as well.
  expect(RULES.map(({ items }) => items.length)).toEqual([3, 3, 5, 2, 2, 5]);
});

test('each seat sees only what it may know', () => {
  // Seat 1 comes near the word, seat 2 guesses wrongly and takes a hint, and seat 3 finds the
  // word. Seat 4 hasn't guessed, which keeps the drawing going. Seat 9 is an onlooker.
  const { state } = play(drawing('ağaç ev', 5), '1 guess agac ev, 2 guess kuş, 3 guess ağaç ev, 2 hint');
  const views = [0, 1, 2, 3, 9].map((seat) => viewFor(state, seat));
  expect(views.map(({ word }) => word)).toEqual(['ağaç ev', null, null, 'ağaç ev', null]);
  // The space in "ağaç ev" is never masked, so it counts as open. Seat 1 therefore has 1 open
  // character and seat 2 has 2 with its hint, while those who know the word see all 7.
  const open = (view: CizView) => view.mask.filter((char) => char !== '_').length;
  expect(views.map(open)).toEqual([7, 1, 2, 7, 1]);
  expect(views.map(({ myFeedback }) => myFeedback?.text ?? '')).toEqual(['', 'agac ev', '', '', '']);
  expect(views.map(({ chat }) => chat.filter(({ near }) => near).length)).toEqual([0, 1, 0, 0, 0]);
  // Lists the names of the permitted actions. The drawer can't undo yet because the canvas is
  // empty, and seat 3 may not write because it knows the word.
  const allowed = (view: CizView) => Object.entries(legalFromView(view)).flatMap(([what, may]) => (may ? [what] : []));
  expect(views.map((view) => allowed(view).join(' '))).toEqual([
    'stroke write',
    'write guess hint',
    'write guess',
    '',
    '',
  ]);
  expect(views[4]).toMatchObject({ me: -1, isDrawer: false, hintUsed: false, choices: null });
  expect(views[0].chat.map((line) => chatLabel(line, false))).toEqual(['agac ev', 'kuş', 'bildi!']);
  expect(views[0].chat.map((line) => chatLabel(line, true))).toEqual(['agac ev', 'kuş', 'bildin!']);
  // The values passed in replace the match's own deadline and clock, but `phaseEnd` still gives
  // the end of the whole drawing, not the time of the next hint.
  expect(viewFor(state, 0, { deadline: 7, serverNow: 5 })).toMatchObject({
    deadline: 7,
    serverNow: 5,
    phaseEnd: 80_000,
  });
});

test('the events of a drawing update a view', () => {
  let view = viewFor(drawing('elma'), 1);
  view = applyDrawEvent(applyDrawEvent(view, { kind: 'stroke', s: LINE }), { kind: 'stroke', s: LINE });
  expect(view.strokes).toEqual([LINE, LINE]);
  view = applyDrawEvent(view, { kind: 'undo' });
  expect(view.strokes).toEqual([LINE]);
  // An event that doesn't concern the canvas must return the same object, not just an equal one.
  expect(applyDrawEvent(view, { kind: 'hint', count: 1 })).toBe(view);
  view = applyDrawEvent(view, { kind: 'clear' });
  expect(applyDrawEvent(view, { kind: 'undo' }).strokes).toEqual([]);
});

// Each change is laid over a valid drawing of "elma", and the messages must come in the order of
// the checkers. In the first row, the offer is empty because a word has already been picked. In
// the second, 50 points contradict both the zero correct guesses and the drawer's score of 0.
test.each<[Partial<CizMatch>, string[]]>([
  [{ strokes: [LINE], phase: 'choose', word: null }, ['3 farklı kelime sunulmadı', 'seçimde tuvalde çizgi var']],
  [{ gains: [50, 0, 0, 0] }, ['çizenin puanı bilen sayısıyla uyuşmuyor', 'koltuk 0 kazancı puanından büyük']],
  [{ phase: 'over' }, ['matchOver evreyle uyuşmuyor', 'deadline evreyle uyuşmuyor']],
  [{ queue: [0, 1, 1] }, ['sıra geçersiz', 'çizen sırada da var']],
  [{ publicHints: [0, 1, 9] }, ['fazla ortak ipucu açıldı', 'ortak ipucu konumu geçersiz']],
  [{ near: [] }, ['near uzunluğu koltuk sayısıyla uyuşmuyor']],
])('reports what is wrong with a broken match: %j', (change, problems) => {
  expect(ENGINE.checkState({ ...drawing('elma'), ...change })).toEqual(problems);
});

test('plays 400 matches of all sizes, some with players who leave, to the end without revealing a secret', () => {
  for (let seed = 0; seed < 400; seed++) playThrough(seed);
});

/**
 * Plays one match with random moves. Its players pick, draw, chat, guess well and badly, use hints and let phases run
 * out. In every third match, they may also leave.
 */
function playThrough(seed: number) {
  // The whole match uses this one generator, including the decision whether to check for secrets.
  // An additional call anywhere changes everything that follows it, though a seed still gives the
  // same match each time.
  const rng = seededRng(seed);
  const oneOf = <T>(list: readonly T[]) => list[Math.floor(rng() * list.length)];
  let now = 0;
  // Seed 7, for example, gives 4 players, 3 rounds and word level 1. The sizes range from 3 to 8
  // players and from 2 to 4 rounds.
  let state = ENGINE.newMatch(setup(3 + (seed % 6), { rounds: 2 + (seed % 3), words: seed % 2 }), rng, now);
  // A refusal counts as an error here, because `playThrough` only tries moves that should be
  // possible. The messages contain the seed, so the match can be played again alone.
  const applyStep = (result: ReturnType<typeof tick>) => {
    if (!result.ok) throw new Error(`match ${seed}: ${result.reason}`);
    state = result.state;
    const problems = ENGINE.checkState(state);
    if (problems.length > 0) throw new Error(`match ${seed}: ${problems.join(', ')}`);
    if (rng() < 0.2) checkSecrets(state, rng);
  };
  for (let steps = 0; !state.matchOver; steps++) {
    // Turns a match that never ends into a failure instead of a test that hangs.
    if (steps > 3000) throw new Error(`match ${seed} does not end`);
    const seat = Math.floor(rng() * state.players.length);
    if (seed % 3 === 0 && !state.players[seat].left && rng() < 0.02) {
      applyStep(ENGINE.leave(state, seat, now, rng));
      continue;
    }
    // Takes the permitted moves from the player's view, not from the state. This also tests that
    // the view never offers a move that the rules refuse.
    const legal = legalFromView(ENGINE.viewFor(state, seat));
    const moves: CizAction[] = [];
    if (legal.pick) moves.push({ type: 'pick', index: Math.floor(rng() * 3) });
    if (legal.stroke) moves.push({ type: 'stroke', s: { ...LINE, c: Math.floor(rng() * 8) } });
    if (legal.undo) moves.push({ type: 'undo' }, { type: 'clear' });
    if (legal.hint) moves.push({ type: 'hint' });
    // The word comes from the state, because a guesser's view hides it. Without its first letter,
    // "elma" becomes "lma", which is a near guess.
    if (legal.guess) moves.push({ type: 'guess', text: state.word! }, { type: 'guess', text: state.word!.slice(1) });
    // The words contain no digits, so this text can't be a guess that gives away or hits the word.
    // The drawer may send it too.
    if (legal.write) moves.push({ type: 'guess', text: '12345' });
    if (moves.length === 0 || rng() < 0.3) {
      // Time only passes here, straight to the next deadline. It can't be null, because
      // `checkState` ties a null deadline to the end of the match.
      now = state.deadline!;
      applyStep(ENGINE.tick(state, now, rng));
    } else applyStep(ENGINE.applyAction(state, seat, oneOf(moves), now));
  }
  if (ENGINE.matchOutcome(state)?.length !== state.players.length) throw new Error(`match ${seed}: no outcome`);
}

/**
 * Checks that a guesser's view contains no secrets. Replaces everything that the guesser may not know: the offered
 * words, the hidden letters, the others' hints and near guesses, and the random seed. The view must stay the same.
 */
function checkSecrets(state: CizMatch, rng: Rng) {
  const viewer = randomGuesser(state, rng);
  // Other phases are skipped, since the word no longer has to be hidden once the drawing is over.
  if (viewer === undefined || (state.phase !== 'choose' && state.phase !== 'draw')) return;
  const open = openFor(state, viewer);
  // Hidden letters become "x", while spaces and open letters stay. If only position 2 of "elma" is
  // open, the word becomes "xxmx". The viewer's own hint and near guesses are kept, because the
  // view may show them.
  const withoutSecrets: CizMatch = {
    ...state,
    word: state.word && [...state.word].map((char, i) => (char === ' ' || open.includes(i) ? char : 'x')).join(''),
    choices: state.choices.map(() => 'x'),
    used: [],
    selfHints: state.selfHints.map((at, seat) => (seat === viewer ? at : -1)),
    near: state.near.map((text, seat) => (seat === viewer ? text : 'x')),
    chat: state.chat.map(({ near, ...line }) => (line.seat === viewer && near ? { ...line, near } : line)),
    seed: 0,
  };
  // If the two views differ, a replaced value has influenced what the guesser receives, even if it
  // isn't shown directly.
  if (JSON.stringify(ENGINE.viewFor(withoutSecrets, viewer)) !== JSON.stringify(ENGINE.viewFor(state, viewer))) {
    throw new Error(`seat ${viewer} can tell something of "${state.word}"`);
  }
}

/**
 * Returns the seat of a random player who doesn't know the word. Can also return a seat number past the last player,
 * which stands for an onlooker.
 */
function randomGuesser(state: CizMatch, rng: Rng): number | undefined {
  // The additional seat is never in `guessed`, so the list always has at least one entry.
  const guessing = [...guesserSeats(state), state.players.length].filter((seat) => !state.guessed.includes(seat));
  return guessing[Math.floor(rng() * guessing.length)];
}
