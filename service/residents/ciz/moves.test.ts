import { isNearGuess } from '../../../src/games/ciz/rules/guess';
import type { CizMatch, CizStroke } from '../../../src/games/ciz/rules/match';
import { newMatch } from '../../../src/games/ciz/rules/steps';
import { viewFor } from '../../../src/games/ciz/rules/view';
import { EASY_WORDS, HARD_WORDS } from '../../../src/games/ciz/rules/words';
import type { SetupSeat } from '../../../src/games/engine';
import { seededRng } from '../../../src/games/random';
import { isKindness } from '../smallTalk';
import { Talk } from '../talk';
import { clarityOf } from './clarity';
import { DRAWABLE, piecesOf } from './drawings';
import { answersWhileDrawing, WHILE_DRAWING } from './lines';
import { isHalf, lookalikesOf } from './lookalikes';
import { cizMove, withDrawableWord } from './moves';

const rng = seededRng(3);
const seats = ['Elif', 'Umut', 'Defne', 'Kaan'].map(
  (name): SetupSeat => ({ id: name, name, avatarUrl: null, isBot: false, level: 1, isVip: false }),
);

type SaidLines = [seat: number, text: string][];

/** Before anybody finds a person's word, somebody has taken the drawing for something else. */
const tried = (word: string): SaidLines =>
  lookalikesOf(word)
    .slice(0, 1)
    .map((other) => [3, other]);

/** Elif draws this word, and so much of it is there. */
function matchOf(word: string, strokes: CizStroke[], said = tried(word), change: Partial<CizMatch> = {}): CizMatch {
  const fresh = newMatch({ seats, options: {}, starter: 0, tableId: 't', tableName: '', stake: 0 }, rng, 0);
  const chat = said.map(([seat, text], id) => ({
    id,
    seat,
    kind: seat === 0 ? ('chat' as const) : ('guess' as const),
    text,
    ...(isNearGuess(text, word) && { near: true as const }),
  }));
  return { ...fresh, phase: 'draw', word, used: [word], strokes, chat, ...change };
}

type Change = Partial<CizMatch> & { lasted?: number; quiet?: number; chances?: number };

/** What the second seat writes in so many chances. The first and the third are people. */
function writes(
  word: string,
  strokes: CizStroke[],
  said?: SaidLines,
  { lasted = 15, quiet = 5, chances = 100, ...change }: Change = {},
): string[] {
  const match = matchOf(word, strokes, said, change);
  const view = viewFor(match, 1);
  const talk = Object.assign(new Talk([0, 2]), { lasted: lasted - quiet });
  // All this was there a moment ago.
  cizMove(view, match, talk, rng);
  talk.lasted += quiet;
  const moves = Array.from({ length: chances }, () => cizMove(view, match, talk, rng));
  return moves.flatMap((move) => (move ? [String(move.action?.text)] : []));
}

/** What each of sixty writes who look at this drawing. */
const sixtyWrite = (word: string, strokes: CizStroke[], said?: SaidLines, change?: Change) =>
  Array.from({ length: 60 }, (_, drawNo) => writes(word, strokes, said, { chances: 5, ...change, drawNo }));
const findersOf = (...[word, ...drawing]: Parameters<typeof sixtyWrite>) =>
  sixtyWrite(word, ...drawing).filter((lines) => lines.includes(word)).length;

test.each(['elma', 'kedi', 'tren', 'nazar boncuğu'])('%s is found when it is drawn, not at its first line', (word) => {
  const pieces = piecesOf(word, 3);
  expect(writes(word, [])).toEqual([]);
  expect(writes(word, pieces.slice(0, 3))).not.toContain(word);
  expect(findersOf(word, pieces, tried(word), { lasted: 30 })).toBeGreaterThan(20);
});

test('a single line is no dragon, however many letters are open', () => {
  const line = { c: 0, w: 1, e: false, p: [100, 200, 900, 200] };
  const found = writes('ejderha', [line], [], { publicHints: [0, 3] }).filter((text) => text === 'ejderha');
  expect(found.length).toBeLessThan(10);
});

const line = (...p: number[]): CizStroke => ({ c: 0, w: 1, e: false, p });
const zigzag = (top: number, turns: number, step: number) =>
  line(...Array.from({ length: turns }, (_, i) => [i % 2 ? 900 : 100, top + i * step]).flat());
const spiral = line(
  ...Array.from({ length: 80 }, (_, i) => [500 + 4 * i * Math.cos(i / 3), 500 + 4 * i * Math.sin(i / 3)]).flat(),
);
/** As somebody draws it in half a minute. Residents have no drawing of their own for it. */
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
  ['a bridge by many', BRIDGE, true],
  ['three zigzags by nobody', [100, 400, 700].map((top) => zigzag(top, 6, 50)), false],
  ['a row of zigzags by nobody', [50, 200, 350, 500, 650, 800].map((top) => zigzag(top, 5, 30)), false],
  ['a spiral by nobody', [spiral], false],
  ['a field of colour by nobody', [zigzag(100, 30, 27)], false],
])('while no letter is open, a drawing is understood for what it shows: %s', (_what, strokes, isFound) => {
  const count = findersOf('köprü', strokes, tried('köprü'), { lasted: 40 });
  expect(isFound ? count > 20 : count === 0).toBe(true);
});

test('a good drawing is praised by whoever lacks its word, and a scribble is laughed about', () => {
  const said = (strokes: CizStroke[], change: Change) => sixtyWrite('köprü', strokes, tried('köprü'), change).flat();
  expect(said(BRIDGE, {}).join()).toMatch(/adı gelmiyor|Biliyorum bunu|çok belli bu/);
  expect(said([spiral], { publicHints: [0], quiet: 15 })).toContain('Modern sanat mı bu 😄');
});

test('who has looked at an empty canvas for long asks for a line', () => {
  expect(writes('elma', [], [], { quiet: 15 })).toContain('Orada mısın?');
});

test.each<[string, SaidLines, Change]>([
  // Most answer her first.
  ['what Elif says of her drawing', [[0, 'Ağaçta yetişir']], { chances: 30 }],
  ['that Defne has found it', [], { guessed: [2] }],
  ['an open letter', [], { publicHints: [1] }],
  ['time', [], { lasted: 55 }],
])('%s helps to find the word', (_what, said, change) => {
  const outline = piecesOf('elma', 3).slice(0, 35);
  expect(findersOf('elma', outline, [...tried('elma'), ...said], change)).toBeGreaterThan(findersOf('elma', outline));
});

test('what is drawn as well as by a resident is clear, however the hand shook', () => {
  const isUnclear = (word: string) =>
    [1, 2, 3, 4, 5, 6].some((drawNo) => clarityOf(piecesOf(word, drawNo), word) < 0.7);
  expect(DRAWABLE.filter(isUnclear)).toEqual([]);
});

test('nobody finds a word in the same second as somebody else', () => {
  const finds = (quiet: number) => writes('köprü', BRIDGE, tried('köprü'), { lasted: 60, guessed: [2], quiet });
  expect(finds(0)).toEqual([]);
  expect(finds(5)).toContain('köprü');
});

test('of two words, somebody tries the one that is seen first', () => {
  expect(writes('kum kalesi', BRIDGE, [])).toContain('kale');
  expect(writes('kum kalesi', BRIDGE, [])).not.toContain('kum kalesi');
  expect(findersOf('kum kalesi', BRIDGE, [[3, 'kale']])).toBeGreaterThan(0);
  expect(writes('kum kalesi', BRIDGE, [], { guessed: [2] })).not.toContain('kale');
});

test.each([
  ['fener', 'deniz feneri', true],
  ['balık', 'köpek balığı', true],
  ['ağaç', 'çam ağacı', true],
  ['simit', 'can simidi', true],
  ['deniz', 'deniz kızı', false],
  ['kaz', 'kuş kafesi', false],
  ['kurt', 'kedi', false],
])('that people see a %s in a %s is %s', (part, word, isSeen) => {
  expect(isHalf(part, word)).toBe(isSeen);
});

test('what people say while they draw is understood as it is meant', () => {
  expect(WHILE_DRAWING.filter(([, example, answers]) => answersWhileDrawing(example) !== answers)).toEqual([]);
});

test.each([
  ['Üstünden geçilir', 'Ha öyle mi, dur bir daha bakayım'],
  ['Bu da mı zor', 'Kolaysa ben niye bulamıyorum 😅'],
  ['Zor bir kelime', 'Zor olduğu belli, terledim 😅'],
  ['Mutfakta kullanılır', 'Karnım acıktı şimdi 😋'],
  ['Hayvan bu', 'Isırır mı bari 😄'],
  ['Olmuyor mu', 'Biraz daha çizsene'],
])('a person who draws and says "%s" is answered, also when somebody has found the word since', (text, answer) => {
  const told = { id: 1, seat: 0, kind: 'chat', text } as const;
  const found = { id: 2, seat: 3, kind: 'correct', text: '' } as const;
  const answers = (chat: CizMatch['chat']) => writes('köprü', BRIDGE.slice(0, 1), [], { chat });
  expect(answers([told]).length).toBeGreaterThan(70);
  expect(answers([told, found])).toContain(answer);
  expect(answers([told, { ...found, kind: 'guess', text: 'Hmm' }])).not.toContain(answer);
});

test('a person who draws and is rude is left alone', () => {
  expect(writes('köprü', BRIDGE.slice(0, 1), [[0, 'Aptal mısınız']]).filter((text) => text !== 'tünel')).toEqual([]);
});

test('a person who draws and mourns is answered as everywhere', () => {
  expect(answersWhileDrawing('babam vefat etti')).toContain('Ne desem az, çok üzüldüm');
});

test('who has not found the word takes its first lines for one thing, and more of them for another', () => {
  const mistakes = (count: number, said: SaidLines = []) => {
    const lines = sixtyWrite('köprü', BRIDGE.slice(0, count), said, { lasted: 10 }).flat();
    return new Set(lines.filter((text) => lookalikesOf('köprü').includes(text)));
  };
  expect(mistakes(2)).toEqual(new Set(['tünel']));
  expect(mistakes(5)).toEqual(new Set(['baraj']));
  expect(mistakes(2, [[3, 'tünel']])).toEqual(new Set(['baraj']));
});

test('nobody finds the word of a person at the first try, or praises a drawing that they have not understood', () => {
  expect(findersOf('köprü', BRIDGE, [], { lasted: 60 })).toBe(0);
  expect(findersOf('köprü', BRIDGE, tried('köprü'), { lasted: 60 })).toBeGreaterThan(20);
  expect(writes('köprü', BRIDGE.slice(0, 5), [], { lasted: 40 }).filter(isKindness)).toEqual([]);
});

test('who begins to draw late is not understood sooner', () => {
  const talk = Object.assign(new Talk([0]), { lasted: 30 });
  const lookAt = (strokes: CizStroke[]) => {
    const match = matchOf('köprü', strokes);
    return Array.from({ length: 50 }, () => cizMove(viewFor(match, 1), match, talk, rng)).filter((move) => move);
  };
  lookAt([]);
  talk.lasted += 3;
  expect(lookAt(BRIDGE)).toEqual([]);
  talk.lasted += 10;
  expect(lookAt(BRIDGE)).not.toEqual([]);
});

test('every word can be taken for something with its letters and spaces, which is not called near', () => {
  const maskOf = (word: string) => word.replace(/[^ ]/g, '_');
  const fitting = (word: string) => lookalikesOf(word).filter((other) => maskOf(other) === maskOf(word));
  const words = [...EASY_WORDS, ...HARD_WORDS];
  expect(words.filter((word) => fitting(word).length === 0)).toEqual([]);
  expect(words.filter((word) => fitting(word).some((other) => isNearGuess(other, word)))).toEqual([]);
});

test('a bone is found as soon as a cake, though it takes few lines', () => {
  const finds = (word: string) => findersOf(word, piecesOf(word, 3), tried(word), { lasted: 30 });
  expect(finds('kemik')).toBeGreaterThan(finds('pasta') / 2);
});

test('who is called by name among the guesses answers', () => {
  expect(writes('elma', [], [[2, 'Umut sence ne bu?']]).length).toBeGreaterThan(70);
  expect(writes('elma', [], [[2, 'Defne sence ne bu?']])).toEqual([]);
});

test.each([
  ['a wrong guess is told so', 'armut', /^(Değil|Yok yok|O da)/, true],
  ['one that is nearly right is not', 'elna', /^(Değil|Yok yok|O da)/, false],
  ['it is told how near it is', 'elna', /yakın|Az kaldı|yaklaştın|Neredeyse/, true],
  ['talk is not', 'Güzel çiz bu sefer Umut', /^(Değil|Yok yok|O da)/, false],
  ['praise is thanked for', 'Bu çok iyi olmuş, eline sağlık', /^(Sen s|S)ağ ol/, true],
])('who draws answers: %s', (_what, text, answer, isGiven) => {
  const answers = writes('elma', [], [[2, text]], { drawer: 1 });
  expect(answers.length).toBeGreaterThan(0);
  expect(answers.some((line) => answer.test(line))).toBe(isGiven);
});

test('a bone is like a bone, however large and wherever it is drawn', () => {
  const small = piecesOf('kemik', 3).map((piece) => ({ ...piece, p: piece.p.map((at) => Math.round(at / 3) + 500) }));
  expect(clarityOf(small, 'kemik')).toBe(1);
  expect(clarityOf(small, 'kalp')).toBeLessThan(0.5);
});

test('a greeting among the guesses is greeted back once', () => {
  expect(writes('elma', [], [[2, 'Selam millet']]).join()).toMatch(/selam|merhaba/i);
  const both: SaidLines = [
    [2, 'Selam millet'],
    [3, 'Merhaba, nasılsın?'],
  ];
  expect(writes('elma', [], both)).toEqual([]);
});

test('no word that residents draw in a match has a part of another one, and there is always one left', () => {
  const hard = DRAWABLE.filter((word) => HARD_WORDS.includes(word));
  const offer = { phase: 'choose', wordLevel: 1, drawNo: 2, choices: ['mimar', 'ney', 'dev'] } as const;
  for (const [at, word] of hard.entries()) {
    // Forty words are remembered, and the last ones are of this match.
    const lately = [...hard, ...hard].slice(at + 1, at + 41);
    const used = [...lately.slice(-8), ...offer.choices];
    const match = matchOf(word, [], [], { ...offer, choices: [...offer.choices], used });
    const [next] = withDrawableWord(match, lately, rng).choices;
    expect(hard).toContain(next);
    expect(lately.slice(-8).filter((other) => other.split(' ').some((part) => next.split(' ').includes(part)))).toEqual(
      [],
    );
  }
});
