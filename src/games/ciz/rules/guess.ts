/**
 * Compares guesses with the word. Players type them in a hurry on a phone, so letter case, extra spaces and common
 * punctuation around words don't matter, and a guess that is right except for its Turkish letters is near. Lengths are
 * counted in code points, so a simple emoji counts as one.
 */

/** Control characters and invisible marks, as ranges of code points */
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

const collapseSpaces = (text: string) => text.replace(/\s+/g, ' ').trim();

export const cleanText = (value: unknown): string =>
  collapseSpaces([...String(value)].map((char) => (isInvisible(char) ? ' ' : char)).join(''));

const SEPARATORS = /[!-/:-@[-`{-~«´·»‘’“”…]/g;

/** Returns the form in which a guess and a word are compared. It may be empty. */
export const normalizeGuess = (value: unknown): string =>
  collapseSpaces(
    cleanText(value)
      // Has to come before `toLowerCase`, which turns I into i. The Turkish lower-case letter is ı.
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

/** Replaces each lower-case Turkish letter with the one that people type on a keyboard without Turkish letters. */
export const foldAscii = (text: string): string => text.replace(/[çğıöşü]/g, (letter) => ASCII_TWINS.get(letter)!);

/** Returns how many characters must be added, removed or changed to turn one text into the other. */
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

/** Whether the guess is one character off, or right except for its Turkish letters. */
export function isNearGuess(guess: string, word: string): boolean {
  const typed = normalizeGuess(guess);
  const wanted = normalizeGuess(word);
  if (typed === '' || typed === wanted) return false;
  return levenshtein(typed, wanted) === 1 || foldAscii(typed) === foldAscii(wanted);
}

/** Whether the text contains the word on its own, not as part of a longer one. */
export function containsWord(text: string, word: string): boolean {
  const wanted = normalizeGuess(word);
  return wanted !== '' && ` ${normalizeGuess(text)} `.includes(` ${wanted} `);
}

/** Returns the positions of the word's letters. Spaces have a position but aren't letters. */
export const letterIndexes = (word: string): number[] => [...word].flatMap((char, i) => (char === ' ' ? [] : [i]));

export const letterCount = (word: string): number => letterIndexes(word).length;

/** Returns the word with `_` for each letter whose position isn't in `open`, one character per position. */
export const maskWord = (word: string, open: readonly number[]): string[] =>
  [...word].map((char, i) => (char === ' ' || open.includes(i) ? char : '_'));
