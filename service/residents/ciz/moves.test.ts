/*
 * Checks how residents behave in the drawing game: when they recognize a drawing, what they guess
 * wrongly, how they answer people, and which words they get to draw. Most tests build a match in
 * the middle of a drawing, let the resident in the second seat look at it once, move the clock on
 * and then collect what is written in many attempts. Since chance decides much of this, they
 * compare counts over repeated samples instead of single moves. A shared seeded random generator
 * is restarted before each test, which makes those counts repeatable. Other tests check the
 * drawings, the lookalikes and the replies directly.
 */
import { isNearGuess } from '../../../src/games/ciz/rules/guess';
import type { CizMatch, CizStroke } from '../../../src/games/ciz/rules/match';
import { newMatch } from '../../../src/games/ciz/rules/steps';
import { viewFor } from '../../../src/games/ciz/rules/view';
import { EASY_WORDS, HARD_WORDS } from '../../../src/games/ciz/rules/words';
import type { SetupSeat } from '../../../src/games/engine';
import { seededRng } from '../../../src/games/random';
import { isKindness } from '../smallTalk';
import { MatchTalk } from '../talk';
import { drawingClarityOf } from './clarity';
import { RESIDENT_DRAWABLE_WORDS, residentStrokes } from './drawings';
import { findGuesserReplies, REPLIES_BY_GUESSERS } from './lines';
import { drawingLookalikesOf, isHalfRightGuess } from './lookalikes';
import { chooseCizMove, ensureDrawableWord } from './moves';

/**
 * The helpers read this variable whenever they run, so assigning a new generator in beforeEach
 * reaches them all, and no test depends on which ones ran before it. Within a test the calls share
 * one sequence: an added call shifts the chances of those after it, which can move a count that
 * lies close to its limit.
 */
let rng = seededRng(3);
beforeEach(() => {
  rng = seededRng(3);
});
/**
 * The position in this list is the seat number used throughout: Elif is 0, Umut 1, Defne 2 and
 * Kaan 3. Umut is the resident whose moves are examined, although isBot is false for everybody;
 * who counts as a person is told to MatchTalk instead.
 */
const seats = ['Elif', 'Umut', 'Defne', 'Kaan'].map(
  (name): SetupSeat => ({ id: name, name, avatarUrl: null, isBot: false, level: 1, isVip: false }),
);

/**
 * Lines of chat from oldest to newest; matchOf numbers them in this order.
 */
type SaidLines = [seat: number, text: string][];

/**
 * Returns a wrong guess by Kaan. The tests need one, because residents avoid writing the right word at the very first
 * try.
 */
const wrongGuess = (word: string): SaidLines =>
  drawingLookalikesOf(word)
    .slice(0, 1)
    .map((other) => [3, other]);

/** Creates a match. Unless `change` says otherwise, Elif is drawing this word and has drawn these strokes so far. */
function matchOf(
  word: string,
  strokes: CizStroke[],
  said = wrongGuess(word),
  change: Partial<CizMatch> = {},
): CizMatch {
  // The real set-up function supplies the fields that a test doesn't care about. Starter 0 gives
  // the drawing to Elif unless a test passes another drawer.
  const match = newMatch({ seats, options: {}, starter: 0, tableId: 't', tableName: '', stake: 0 }, rng, 0);
  // Lines from seat 0 become chat, and those from the other seats become guesses, even when a test
  // lets somebody else draw. The key near is added only for guesses that are nearly right, so elna
  // for elma has it, and other lines lack the key instead of carrying false.
  const chat = said.map(([seat, text], id) => ({
    id,
    seat,
    kind: seat === 0 ? ('chat' as const) : ('guess' as const),
    text,
    ...(isNearGuess(text, word) && { near: true as const }),
  }));
  // The change comes last, so it can replace anything set here, including the chat built from
  // said.
  return { ...match, phase: 'draw', word, used: [word], strokes, chat, ...change };
}

/**
 * Fields of the match, plus three settings that writes takes out before the match is built: how
 * long the drawing has lasted at the attempts, how much of that time has passed since the first
 * look, and how many attempts there are.
 */
type Change = Partial<CizMatch> & { lasted?: number; quiet?: number; chances?: number };

/**
 * Returns what the second player, a resident, writes in as many attempts as `chances`. The first and the third player
 * are people.
 */
function writes(
  word: string,
  strokes: CizStroke[],
  said?: SaidLines,
  { lasted = 15, quiet = 5, chances = 100, ...change }: Change = {},
): string[] {
  // When said is left out, matchOf fills in a wrong guess by Kaan. A test that wants an empty chat
  // has to pass an empty list.
  const match = matchOf(word, strokes, said, change);
  const view = viewFor(match, 1);
  // The clock starts before the pause: with the defaults, the first look happens at 15 - 5 = 10
  // and the attempts at 15. With quiet 0 both happen at the same moment, which is how a test asks
  // for the reaction to something just seen.
  const talk = Object.assign(new MatchTalk([0, 2]), { lasted: lasted - quiet });
  // Shows the resident everything now, so that nothing is new to them after the pause.
  chooseCizMove(view, match, talk, rng);
  talk.lasted += quiet;
  // The moves aren't carried out, so nothing the resident writes gets into the chat, and each
  // attempt faces the same match. The same talk object is used throughout, because it has to
  // remember the first look.
  const moves = Array.from({ length: chances }, () => chooseCizMove(view, match, talk, rng));
  // Attempts without a move drop out and repeated lines stay, so the length tells in how many of
  // the attempts the resident wrote something.
  return moves.flatMap((move) => (move ? [String(move.action?.text)] : []));
}

/**
 * Returns what a resident writes about this drawing in sixty samples of several attempts each. Chance makes them slower
 * in some samples than in others.
 */
const sixtyWrite = (word: string, strokes: CizStroke[], said?: SaidLines, change?: Change) =>
  Array.from({ length: 60 }, (_, drawNo) => writes(word, strokes, said, { chances: 5, ...change, drawNo }));
/**
 * Counts samples, not lines: a resident who writes the word three times in one sample counts once,
 * and the result lies between 0 and 60.
 */
const countFinders = (...[word, ...drawing]: Parameters<typeof sixtyWrite>) =>
  sixtyWrite(word, ...drawing).filter((lines) => lines.includes(word)).length;

test.each(['elma', 'kedi', 'tren', 'nazar boncuğu'])(
  '%s is recognized when the drawing is complete, but not from its first lines',
  (word) => {
    // The second argument is the number of the drawing, which varies how it is drawn; a fixed one
    // keeps the strokes the same on each run.
    const pieces = residentStrokes(word, 3);
    expect(writes(word, [])).toEqual([]);
    expect(writes(word, pieces.slice(0, 3))).not.toContain(word);
    // More than a third of the sixty samples must contain the word. The longer time matters here,
    // since recognition takes time as well as strokes.
    expect(countFinders(word, pieces, wrongGuess(word), { lasted: 30 })).toBeGreaterThan(20);
  },
);

test('a single line is hardly ever taken for a dragon, even with open letters', () => {
  // The points are stored flat as x, y, x, y, so this is one horizontal line from 100 to 900 at
  // height 200.
  const line = { c: 0, w: 1, e: false, p: [100, 200, 900, 200] };
  // The chat is empty and two letters are open, both of them e. Out of a hundred attempts, fewer
  // than ten may name the dragon.
  const found = writes('ejderha', [line], [], { publicHints: [0, 3] }).filter((text) => text === 'ejderha');
  expect(found.length).toBeLessThan(10);
});

const line = (...p: number[]): CizStroke => ({ c: 0, w: 1, e: false, p });
/**
 * Alternates between the left and the right side while moving down by step: zigzag(100, 6, 50)
 * runs from 100, 100 to 900, 150 and ends at 900, 350. With many turns and a small step, as in
 * zigzag(100, 30, 27), the lines lie so close that they cover an area.
 */
const zigzag = (top: number, turns: number, step: number) =>
  line(...Array.from({ length: turns }, (_, i) => [i % 2 ? 900 : 100, top + i * step]).flat());
/**
 * Eighty points around the middle at 500, 500. The radius grows by 4 with each point up to 316,
 * and the angle by a third of a radian, which makes a little over four turns.
 */
const spiral = line(
  ...Array.from({ length: 80 }, (_, i) => [500 + 4 * i * Math.cos(i / 3), 500 + 4 * i * Math.sin(i / 3)]).flat(),
);
/** What a person might draw in half a minute. Residents have no drawing of their own for this word. */
const BRIDGE = [
  line(100, 500, 900, 505),
  line(105, 550, 900, 555),
  line(300, 700, 360, 600, 500, 560, 640, 600, 700, 700),
  line(200, 550, 200, 750),
  line(800, 550, 800, 750),
  line(300, 500, 300, 420),
  line(700, 500, 700, 420),
  line(305, 420, 705, 420),
  line(100, 780, 350, 800, 600, 780, 900, 800),
];

test.each([
  ['many recognize a bridge', BRIDGE, true],
  ['nobody recognizes a bridge in three zigzags', [100, 400, 700].map((top) => zigzag(top, 6, 50)), false],
  [
    'nobody recognizes a bridge in a row of zigzags',
    [50, 200, 350, 500, 650, 800].map((top) => zigzag(top, 5, 30)),
    false,
  ],
  ['nobody recognizes a bridge in a spiral', [spiral], false],
  ['nobody recognizes a bridge in a filled area', [zigzag(100, 30, 27)], false],
])('without open letters, %s', (_what, strokes, isFound) => {
  // All rows get the same time and the same earlier wrong guess, so the first one shows that a
  // real bridge is found under these conditions and that the zeros of the others are due to the
  // strokes. A count from 1 to 20 fails in either case.
  const count = countFinders('köprü', strokes, wrongGuess('köprü'), { lasted: 40 });
  expect(isFound ? count > 20 : count === 0).toBe(true);
});

test('residents who lack the word praise a good drawing and laugh about a scribble', () => {
  // Puts the lines of all sixty samples into one list, since a single sample of five attempts may
  // well lack the remark looked for.
  const said = (strokes: CizStroke[], change: Change) =>
    sixtyWrite('köprü', strokes, wrongGuess('köprü'), change).flat();
  expect(said(BRIDGE, {}).join()).toMatch(/adı gelmiyor|Biliyorum bunu|çok belli bu/);
  // Here quiet equals the default lasted of 15, so the resident first saw the spiral at time 0 and
  // has had it in view ever since.
  expect(said([spiral], { publicHints: [0], quiet: 15 })).toContain('Modern sanat mı bu 😄');
});

test('a resident who has looked at an empty canvas for long asks for a line', () => {
  // Nothing is drawn and nobody has spoken, so the long pause is the only thing left to react to.
  expect(writes('elma', [], [], { quiet: 15 })).toContain('Orada mısın?');
});

// Each row adds a single kind of help to the same unfinished apple. The row with the hint gets 30
// attempts in place of 5, because answers to the hint use up some of them.
test.each<[string, SaidLines, Change]>([
  // Residents usually answer the player who draws before they guess.
  ['a hint from the player who draws', [[0, 'Ağaçta yetişir']], { chances: 30 }],
  ['another player who has found it', [], { guessed: [2] }],
  ['an open letter', [], { publicHints: [1] }],
  ['time', [], { lasted: 55 }],
])('%s helps to find the word', (_what, said, change) => {
  const outline = residentStrokes('elma', 3).slice(0, 35);
  // Both sides contain Kaan's wrong guess, the right one by default, so the help is what sets them
  // apart. The comparison is strict: an equal count fails.
  expect(countFinders('elma', outline, [...wrongGuess('elma'), ...said], change)).toBeGreaterThan(
    countFinders('elma', outline),
  );
});

test('every drawing by residents is clear enough, however shaky the lines are', () => {
  // A word counts as unclear as soon as one of six differently numbered drawings scores below 0.7.
  // Comparing the filtered list with an empty one makes a failure name the words concerned.
  const isUnclear = (word: string) =>
    [1, 2, 3, 4, 5, 6].some((drawNo) => drawingClarityOf(residentStrokes(word, drawNo), word) < 0.7);
  expect(RESIDENT_DRAWABLE_WORDS.filter(isUnclear)).toEqual([]);
});

test("residents don't find a word right after somebody else has", () => {
  // Defne has already found the word, and the drawing has lasted long enough in both cases. Only
  // the time since the resident first saw her success differs; at 0 they must write nothing at
  // all.
  const finds = (quiet: number) => writes('köprü', BRIDGE, wrongGuess('köprü'), { lasted: 60, guessed: [2], quiet });
  expect(finds(0)).toEqual([]);
  expect(finds(5)).toContain('köprü');
});

test('for a two-part word, residents first guess the part that people see first', () => {
  // The stem of kalesi is kale, so that comes first and the full word stays out. Once Kaan has
  // tried kale, the full word may follow, and once somebody has found it, kale is no longer worth
  // trying. The strokes show a bridge, because only the order of the guesses matters here.
  expect(writes('kum kalesi', BRIDGE, [])).toContain('kale');
  expect(writes('kum kalesi', BRIDGE, [])).not.toContain('kum kalesi');
  expect(countFinders('kum kalesi', BRIDGE, [[3, 'kale']])).toBeGreaterThan(0);
  expect(writes('kum kalesi', BRIDGE, [], { guessed: [2] })).not.toContain('kale');
});

// The rows cover an unchanged part, the changed letters in balığı, ağacı and simidi, the exception
// for deniz, a word that is merely similar to a part, and a single word, which has no part to
// guess.
test.each([
  ['fener', 'deniz feneri', true],
  ['balık', 'köpek balığı', true],
  ['ağaç', 'çam ağacı', true],
  ['simit', 'can simidi', true],
  ['deniz', 'deniz kızı', false],
  ['kaz', 'kuş kafesi', false],
  ['kurt', 'kedi', false],
])('whether people first see "%s" in "%s": %s', (part, word, isSeen) => {
  expect(isHalfRightGuess(part, word)).toBe(isSeen);
});

test('understands the examples of what people say during a drawing', () => {
  // Compares by identity, so the search must return the very list that stands beside the example.
  // An earlier entry that also matches the example makes this fail, even if its answers read the
  // same.
  expect(REPLIES_BY_GUESSERS.filter(([, example, answers]) => findGuesserReplies(example) !== answers)).toEqual([]);
});

test.each([
  ['Üstünden geçilir', 'Ha öyle mi, dur bir daha bakayım'],
  ['Bu da mı zor', 'Kolaysa ben niye bulamıyorum 😅'],
  ['Zor bir kelime', 'Zor olduğu belli, terledim 😅'],
  ['Mutfakta kullanılır', 'Karnım acıktı şimdi 😋'],
  ['Hayvan bu', 'Isırır mı bari 😄'],
  ['Olmuyor mu', 'Biraz daha çizsene'],
])('a person who draws and says "%s" gets an answer, even if somebody has found the word since', (text, answer) => {
  const remark = { id: 1, seat: 0, kind: 'chat', text } as const;
  const found = { id: 2, seat: 3, kind: 'correct', text: '' } as const;
  // The chat given here replaces the one that matchOf builds, which allows entries of the kind
  // correct that said can't express.
  const answers = (chat: CizMatch['chat']) => writes('köprü', BRIDGE.slice(0, 1), [], { chat });
  // First the remark alone must get some reply in more than 70 of 100 attempts. Then the expected
  // answer must still turn up after a correct guess by Kaan, but no longer after an ordinary wrong
  // one, which has moved the conversation on.
  expect(answers([remark]).length).toBeGreaterThan(70);
  expect(answers([remark, found])).toContain(answer);
  expect(answers([remark, { ...found, kind: 'guess', text: 'Hmm' }])).not.toContain(answer);
});

test('a person who draws and insults others gets no answer', () => {
  // A wrong guess at the drawing itself is allowed, and with a single stroke that is tünel. Any
  // other line would be a reply to the insult.
  expect(writes('köprü', BRIDGE.slice(0, 1), [[0, 'Aptal mısınız']]).filter((text) => text !== 'tünel')).toEqual([]);
});

test('a person who draws and mourns gets the same answer as everywhere else', () => {
  expect(findGuesserReplies('babam vefat etti')).toContain('Ne desem az, çok üzüldüm');
});

test('residents mistake the first lines of a drawing for one thing, and more of them for another', () => {
  // The empty default for said matters: without it matchOf would add a wrong guess of its own.
  // Only lines that are lookalikes of the bridge are kept, and a set ignores how often each was
  // written.
  const mistakes = (count: number, said: SaidLines = []) => {
    const lines = sixtyWrite('köprü', BRIDGE.slice(0, count), said, { lasted: 10 }).flat();
    return new Set(lines.filter((text) => drawingLookalikesOf('köprü').includes(text)));
  };
  // Equal sets mean that the expected mistake occurs and no other does. Two strokes suggest tünel
  // and five baraj; when Kaan has already said tünel, two strokes lead on to baraj instead of
  // repeating him.
  expect(mistakes(2)).toEqual(new Set(['tünel']));
  expect(mistakes(5)).toEqual(new Set(['baraj']));
  expect(mistakes(2, [[3, 'tünel']])).toEqual(new Set(['baraj']));
});

test("residents never find a person's word at the first try, and don't praise a drawing they haven't recognized", () => {
  // The first two checks differ only in Kaan's wrong guess, so time and drawing can't explain the
  // difference between none and more than 20. The third uses an unfinished bridge, where praise
  // would claim a recognition that hasn't happened.
  expect(countFinders('köprü', BRIDGE, [], { lasted: 60 })).toBe(0);
  expect(countFinders('köprü', BRIDGE, wrongGuess('köprü'), { lasted: 60 })).toBeGreaterThan(20);
  expect(writes('köprü', BRIDGE.slice(0, 5), [], { lasted: 40 }).filter(isKindness)).toEqual([]);
});

test("a drawing that starts late isn't recognized sooner", () => {
  // This test can't use writes, which makes a new talk each time and shows the whole drawing at
  // the first look. Here one talk lives through all three looks, so it can notice that the canvas
  // was empty at 30 and that the strokes came later. Three after that look nothing may be written,
  // although 33 would be plenty for a drawing begun at the start; ten later something must be.
  const talk = Object.assign(new MatchTalk([0]), { lasted: 30 });
  const lookAt = (strokes: CizStroke[]) => {
    const match = matchOf('köprü', strokes);
    return Array.from({ length: 50 }, () => chooseCizMove(viewFor(match, 1), match, talk, rng)).filter((move) => move);
  };
  lookAt([]);
  talk.lasted += 3;
  expect(lookAt(BRIDGE)).toEqual([]);
  talk.lasted += 10;
  expect(lookAt(BRIDGE)).not.toEqual([]);
});

test("every word has a lookalike with the same spaces and length that doesn't count as nearly right", () => {
  // Turns a word into its shape, so can simidi and kek kalıbı both become three and six
  // underscores with a space between. A newly added word needs at least one lookalike of its own
  // shape, and none of those may be so close to it that the game calls it nearly right.
  const maskOf = (word: string) => word.replace(/[^ ]/g, '_');
  const fitting = (word: string) => drawingLookalikesOf(word).filter((other) => maskOf(other) === maskOf(word));
  const words = [...EASY_WORDS, ...HARD_WORDS];
  expect(words.filter((word) => fitting(word).length === 0)).toEqual([]);
  expect(words.filter((word) => fitting(word).some((other) => isNearGuess(other, word)))).toEqual([]);
});

test('a bone is recognized at least half as often as a cake, though it takes only a few lines', () => {
  const finds = (word: string) => countFinders(word, residentStrokes(word, 3), wrongGuess(word), { lasted: 30 });
  expect(finds('kemik')).toBeGreaterThan(finds('pasta') / 2);
});

test('a guessing resident who is called by name answers', () => {
  // The canvas is empty, so the question is what prompts a reply, and it must do so in more than
  // 70 of 100 attempts. When another name is called, the resident stays silent.
  expect(writes('elma', [], [[2, 'Umut sence ne bu?']]).length).toBeGreaterThan(70);
  expect(writes('elma', [], [[2, 'Defne sence ne bu?']])).toEqual([]);
});

test.each([
  ['rejects a wrong guess', 'armut', /^(Değil|Yok yok|O da)/, true],
  ["doesn't reject a guess that is nearly right", 'elna', /^(Değil|Yok yok|O da)/, false],
  ['says that a guess is nearly right', 'elna', /yakın|Az kaldı|yaklaştın|Neredeyse/, true],
  ["doesn't reject small talk", 'Güzel çiz bu sefer Umut', /^(Değil|Yok yok|O da)/, false],
  ['returns thanks for praise', 'Bu çok iyi olmuş, eline sağlık', /^(Sen s|S)ağ ol/, true],
])('a resident who draws %s', (_what, text, answer, isGiven) => {
  // Making seat 1 the drawer turns Defne's line into a guess at the resident's own drawing. The
  // check that there are answers at all keeps the rows with false from passing through mere
  // silence.
  const answers = writes('elma', [], [[2, text]], { drawer: 1 });
  expect(answers.length).toBeGreaterThan(0);
  expect(answers.some((line) => answer.test(line))).toBe(isGiven);
});

test('a bone looks like a bone, whatever its size and position', () => {
  // Shrinks both coordinates to a third and moves them by 500, so a point at 300, 900 lands on
  // 600, 800. Scoring the same strokes as a heart shows that the full score isn't given to any
  // shape.
  const small = residentStrokes('kemik', 3).map((piece) => ({
    ...piece,
    p: piece.p.map((at) => Math.round(at / 3) + 500),
  }));
  expect(drawingClarityOf(small, 'kemik')).toBe(1);
  expect(drawingClarityOf(small, 'kalp')).toBeLessThan(0.5);
});

test('a greeting among the guesses is returned once', () => {
  expect(writes('elma', [], [[2, 'Selam millet']]).join()).toMatch(/selam|merhaba/i);
  const both: SaidLines = [
    [2, 'Selam millet'],
    [3, 'Merhaba, nasılsın?'],
  ];
  // Kaan has already returned Defne's greeting, so the resident leaves it at that.
  expect(writes('elma', [], both)).toEqual([]);
});

test('the words that residents draw in a match have no part in common, and there is always one left', () => {
  const hard = RESIDENT_DRAWABLE_WORDS.filter((word) => HARD_WORDS.includes(word));
  // All three words offered are hard ones, and a copy of the list goes into each match, so no
  // round can alter what the next one starts with.
  const offer = { phase: 'choose', wordLevel: 1, drawNo: 2, choices: ['mimar', 'ney', 'dev'] } as const;
  // Tries each drawable hard word as the starting point of a history. Doubling the list lets the
  // window of forty run past its end and continue at the beginning, so late positions get a full
  // history too.
  for (const [at, word] of hard.entries()) {
    // Forty words are remembered, of which the last eight are from this match.
    const recentWords = [...hard, ...hard].slice(at + 1, at + 41);
    const used = [...recentWords.slice(-8), ...offer.choices];
    const match = matchOf(word, [], [], { ...offer, choices: [...offer.choices], used });
    // Only the first choice is examined: it must be a hard word that residents can draw, and it
    // may share no written part with the eight words of this match. Being among the 32 older words
    // isn't forbidden here.
    const [next] = ensureDrawableWord(match, recentWords, rng).choices;
    expect(hard).toContain(next);
    expect(
      recentWords.slice(-8).filter((other) => other.split(' ').some((part) => next.split(' ').includes(part))),
    ).toEqual([]);
  }
});
