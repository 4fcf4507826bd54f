/*
 * Tests how guesses are cleaned up and compared with the word. The tables cover whole guesses and
 * words within a sentence, and the last two tests cover the helpers for text, distance and masks.
 */
import {
  cleanText,
  containsWord,
  isCorrectGuess,
  isNearGuess,
  letterCount,
  letterIndexes,
  levenshtein,
  maskWord,
  normalizeGuess,
} from './guess';

test.each<[string, string, 'correct' | 'near' | 'wrong']>([
  ['  ÇİLEK!  ', 'çilek', 'correct'],
  ['kardan   adam', 'kardan adam', 'correct'],
  ['IŞIK', 'ışık', 'correct'],
  ['İNEK', 'inek', 'correct'],
  ['i\u0307nek', 'inek', 'correct'],
  ['âdâ', 'ada', 'correct'],
  // A keyboard without Turkish letters types I as the capital of i.
  ['INEK', 'inek', 'near'],
  ['cicek', 'çiçek', 'near'],
  ['gunes gozlugu', 'güneş gözlüğü', 'near'],
  ['elm', 'elma', 'near'],
  ['elmas', 'elma', 'near'],
  ['el\u200bma', 'elma', 'near'],
  // One letter is missing, and two others aren't the Turkish ones.
  ['isk', 'ışık', 'wrong'],
  ['elmalar', 'elma', 'wrong'],
  ['ekme', 'elma', 'wrong'],
  ['...', 'elma', 'wrong'],
  ['', 'at', 'wrong'],
])('the guess "%s" for the word "%s" is %s', (guess, word, result) => {
  // Checks both functions together, because a correct guess must not count as near as well.
  expect([isCorrectGuess(guess, word), isNearGuess(guess, word)]).toEqual([result === 'correct', result === 'near']);
});

// Apostrophes, hyphens and full stops separate words, so "elma'nın" contains "elma", but "elmalı"
// is a different word.
test.each([
  ['bu bir elma', 'elma', true],
  ["elma'nın suyu", 'elma', true],
  ['kırmızı-elma.', 'elma', true],
  ['elmalı kek', 'elma', false],
  ['adam kardan', 'kardan adam', false],
  ['bir Kardan Adam yaptım', 'kardan adam', true],
  ['', 'elma', false],
  ['elma', '', false],
])('"%s" contains the word "%s": %s', (text, word, expected) => {
  expect(containsWord(text, word)).toBe(expected);
});

test('replaces invisible characters and runs of spaces with one space', () => {
  expect(cleanText('\u0000 a\u200b\u2066\t b\ufeff')).toBe('a b');
  expect([cleanText(12), normalizeGuess('«A·B»…')]).toEqual(['12', 'a b']);
});

test('counts a simple emoji as one letter and a space as none', () => {
  // The emoji takes two UTF-16 units but must count as one letter. Turning "kedi" into "deki"
  // takes two replacements.
  expect([levenshtein('', 'elma'), levenshtein('👍', ''), levenshtein('kedi', 'deki')]).toEqual([4, 1, 2]);
  expect([letterCount('ağaç ev'), letterIndexes('at ı')]).toEqual([6, [0, 1, 3]]);
  // Positions count the space, so 6 is the "v". The space itself stays visible.
  expect(maskWord('ağaç ev', [0, 6]).join('')).toBe('a___ _v');
});
