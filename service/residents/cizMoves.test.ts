/*
 * Checks what a resident writes during a drawing. Chance decides each move, so `writes` builds one
 * match in its draw phase, asks `cizMove` a hundred times for the same seat and returns the texts,
 * and the tests look at whether or how often a text occurs. The strokes come from the residents'
 * own drawings or are made by hand.
 */
import type { CizMatch, CizStroke } from '../../src/games/ciz/rules/match';
import { newMatch } from '../../src/games/ciz/rules/steps';
import { viewFor } from '../../src/games/ciz/rules/view';
import type { SetupSeat } from '../../src/games/engine';
import { seededRng } from '../../src/games/random';
import { cizMove, piecesOf } from './cizMoves';
import { linesOf } from './drawings';
import { looksLike } from './likeness';
import { Talk } from './talk';

/**
 * The tests take their numbers from this one sequence in turn, so adding or moving a test changes
 * what later ones get.
 */
const rng = seededRng(3);
const seats = ['Elif', 'Umut', 'Defne', 'Kaan'].map(
  (name): SetupSeat => ({ id: name, name, avatarUrl: null, isBot: false, level: 1, isVip: false }),
);

/** What the second seat writes in a hundred chances while Elif draws this word, and so much of it is there. */
function writes(
  word: string,
  strokes: CizStroke[],
  said: [seat: number, text: string][] = [],
  { lasted = 15, ...change }: Partial<CizMatch> & { lasted?: number } = {},
): string[] {
  const fresh = newMatch({ seats, options: {}, starter: 0, tableId: 't', tableName: '', stake: 0 }, rng, 0);
  const chat = said.map(([seat, text], id) => ({
    id,
    seat,
    kind: seat === 0 ? ('chat' as const) : ('guess' as const),
    text,
  }));
  const match: CizMatch = { ...fresh, phase: 'draw', word, used: [word], strokes, chat, ...change };
  const view = viewFor(match, 1);
  const talk = Object.assign(new Talk(), { lasted });
  // The match stays as it is between calls, so these are a hundred separate chances, not a
  // conversation.
  const moves = Array.from({ length: 100 }, () => cizMove(view, match, talk, rng));
  return moves.flatMap((move) => (move ? [String(move.action?.text)] : []));
}

test.each(['elma', 'kedi', 'tren', 'nazar boncuğu'])('%s is found when it is drawn, not at its first line', (word) => {
  const pieces = piecesOf(word, 3);
  // The default of 15 seconds isn't more than `LONG_LOOK`, so nobody asks for a line yet.
  expect(writes(word, [])).toEqual([]);
  expect(writes(word, pieces.slice(0, 3))).not.toContain(word);
  expect(writes(word, pieces)).toContain(word);
});

test('a single line is no dragon, however many letters are open', () => {
  const line = { c: 0, w: 1, e: false, p: [100, 200, 900, 200] };
  // The line is 800 long. If 2500 is needed, `seen` is 0.32, and two letters plus 15 seconds make
  // `told` 5: 0.3 * 0.32 ** 5 * 25 is about 0.025, or two or three finds in a hundred.
  const found = writes('ejderha', [line], [], { publicHints: [0, 3] }).filter((text) => text === 'ejderha');
  expect(found.length).toBeLessThan(10);
});

test('a few zigzags are understood by fewer than a drawing', () => {
  const zigzag = (at: number) => ({ c: 0, w: 1, e: false, p: [100, at, 900, at + 100, 100, at + 200, 900, at + 300] });
  // Whether a seat is at a loss depends on `drawNo`, not on `rng`, hence forty drawings. Three
  // zigzags already have ink enough, and after 40 seconds the chance to find the word exceeds 1,
  // so only the number of lines makes the difference.
  const understood = (strokes: CizStroke[]) =>
    Array.from({ length: 40 }, (_, drawNo) => writes('lahana', strokes, [], { drawNo, lasted: 40 })).filter((said) =>
      said.includes('lahana'),
    ).length;
  const rows = (count: number) => Array.from({ length: count }, (_, i) => zigzag(10 + 50 * i));
  expect(understood(rows(3))).toBeLessThan(24);
  expect(understood(rows(12))).toBeGreaterThan(32);
});

test('who has looked at an empty canvas for long asks for a line', () => {
  expect(writes('elma', [], [], { lasted: 20 })).toContain('Hadi çizsene 😄');
});

test('what Elif says of her drawing helps to find its word', () => {
  const finds = (said?: [number, string][]) =>
    writes('elma', piecesOf('elma', 3), said).filter((text) => text === 'elma');
  // The drawer's line raises `told` from 1 to 2, which quadruples the chance, and it also bypasses
  // `isAtLoss`.
  expect(finds([[0, 'Ağaçta yetişir']]).length).toBeGreaterThan(2 * finds().length);
});

test('who has not found the word names others that fit its letters and look like the drawing', () => {
  const ring = linesOf('simit').slice(0, 1);
  const wrong = writes('elma', ring).filter((text) => text !== 'elma');
  // No puzzled remark is four characters long, so one would fail here too.
  expect(wrong.filter((text) => text.length !== 4)).toEqual([]);
  expect(wrong).toContain('saat');
});

test('a bone is found as soon as a cake, though it takes few lines', () => {
  const finds = (word: string) => writes(word, piecesOf(word, 3)).filter((text) => text === word).length;
  // Ink is measured against the word's own drawing if that takes less than `FULL_INK`.
  expect(finds('kemik')).toBeGreaterThan(finds('pasta') / 2);
});

test('who is called by name among the guesses answers', () => {
  expect(writes('elma', [], [[2, 'Umut sence ne bu?']])).toHaveLength(100);
  expect(writes('elma', [], [[2, 'Defne sence ne bu?']])).toEqual([]);
});

test.each([
  ['a wrong guess is told so', 'armut', /^(Değil|Yok yok|O da)/, true],
  ['talk is not', 'Güzel çiz bu sefer Umut', /^(Değil|Yok yok|O da)/, false],
  ['praise is thanked for', 'Bu çok iyi olmuş, eline sağlık', /^Sağ ol/, true],
])('who draws answers: %s', (_what, text, answer, isGiven) => {
  const answers = writes('elma', [], [[2, text]], { drawer: 1 });
  // Without this, silence would pass the row that expects no refusal.
  expect(answers.length).toBeGreaterThan(0);
  expect(answers.some((line) => answer.test(line))).toBe(isGiven);
});

test('a house is like a house, however large and wherever it is drawn', () => {
  const small = piecesOf('ev', 3).map((piece) => ({ ...piece, p: piece.p.map((at) => Math.round(at / 3) + 500) }));
  expect(looksLike(small)[0]).toBe('ev');
});

test('a greeting among the guesses is greeted back once', () => {
  expect(writes('elma', [], [[2, 'Selam millet']]).join()).toMatch(/selam|merhaba/i);
  const both: [number, string][] = [
    [2, 'Selam millet'],
    [3, 'Merhaba, nasılsın?'],
  ];
  // The latest greeting follows another one, so `greetingsBack` returns nothing.
  expect(writes('elma', [], both)).toEqual([]);
});
