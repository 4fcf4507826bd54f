/**
 * Guesses are typed on a phone, in a hurry: letter case, stray signs and spaces don't matter, a missing Turkish letter
 * nearly does. Texts are counted in whole characters, so that an emoji is one.
 */

/** Control signs and the marks that show nothing, as ranges of code points. */
const INVISIBLE: readonly [first: number, last: number][] = [
  [0, 0x1f],
  [0x7f, 0x9f],
  [0x200b, 0x200f],
  [0x2028, 0x202e],
  [0x2060, 0x206f],
  [0xfeff, 0xfeff],
];

const isInvisible = (char: string) => {
  const code = char.codePointAt(0)!;
  return INVISIBLE.some(([first, last]) => code >= first && code <= last);
};

const collapse = (text: string) => text.replace(/\s+/g, ' ').trim();

export const cleanText = (value: unknown): string =>
  collapse([...String(value)].map((char) => (isInvisible(char) ? ' ' : char)).join(''));

const SEPARATORS = /[!-/:-@[-`{-~«´·»‘’“”…]/g;

/** The form in which a guess and a word are compared; it may be empty. */
export const normalizeGuess = (value: unknown): string =>
  collapse(
    cleanText(value)
      // Before the letters are made small: a capital I is never an i.
      .replace(/I/g, 'ı')
      .replace(/İ/g, 'i')
      .toLowerCase()
      .replace(/\u0307/g, '')
      .replace(/â/g, 'a')
      .replace(/î/g, 'i')
      .replace(/û/g, 'u')
      .replace(SEPARATORS, ' '),
  );

const ASCII_TWINS = new Map([...'çğıöşü'].map((letter, i) => [letter, 'cgiosu'[i]]));

/** Turkish letters as somebody writes them whose keyboard has none. */
export const foldAscii = (text: string): string => text.replace(/[çğıöşü]/g, (letter) => ASCII_TWINS.get(letter)!);

/** How many letters must be added, dropped or changed to make one text of the other. */
export function levenshtein(a: string, b: string): number {
  const target = [...b];
  let row = [0, ...target.map((_, i) => i + 1)];
  for (const char of a) {
    const next = [row[0] + 1];
    for (const [i, other] of target.entries()) {
      next.push(Math.min(next[i] + 1, row[i + 1] + 1, row[i] + (char === other ? 0 : 1)));
    }
    row = next;
  }
  return row[target.length];
}

export function isCorrectGuess(guess: string, word: string): boolean {
  const typed = normalizeGuess(guess);
  return typed !== '' && typed === normalizeGuess(word);
}

/** One letter off, or right but for the Turkish letters. Both at once is no longer near. */
export function isNearGuess(guess: string, word: string): boolean {
  const typed = normalizeGuess(guess);
  const wanted = normalizeGuess(word);
  if (typed === '' || typed === wanted) return false;
  return levenshtein(typed, wanted) === 1 || foldAscii(typed) === foldAscii(wanted);
}

/** The word stands in the text by itself, not as a part of a longer one. */
export function containsWord(text: string, word: string): boolean {
  const wanted = normalizeGuess(word);
  return wanted !== '' && ` ${normalizeGuess(text)} `.includes(` ${wanted} `);
}

/** Where the word has letters. Spaces count as places, but are none. */
export const letterIndexes = (word: string): number[] => [...word].flatMap((char, i) => (char === ' ' ? [] : [i]));

export const letterCount = (word: string): number => letterIndexes(word).length;

/** What somebody sees who knows only the letters at the open places: one text for each place. */
export const maskWord = (word: string, open: readonly number[]): string[] =>
  [...word].map((char, i) => (char === ' ' || open.includes(i) ? char : '_'));
