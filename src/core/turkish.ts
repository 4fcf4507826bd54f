// Functions for Turkish text. They don't use the locale data of the JavaScript engine, because it may be incomplete.

/** Converts to upper case by Turkish rules: "i" becomes "İ", "ı" becomes "I". */
export const upperTr = (text: string): string => text.replace(/i/g, 'İ').toUpperCase();

/** Converts to lower case by Turkish rules: "I" becomes "ı", "İ" becomes "i". */
export const lowerTr = (text: string): string => text.replace(/İ/g, 'i').replace(/I/g, 'ı').toLowerCase();

/** Converts the digits that Arabic and Persian keyboards write: "١٤" and "۱۴" become "14". */
export const toLatinDigits = (text: string): string =>
  text.replace(/[\u0660-\u0669\u06f0-\u06f9]/g, (digit) => String(digit.charCodeAt(0) % 16));

/**
 * Folds text for searching. Apply it to both the query and the searched text. People typing in a hurry leave out
 * capitals, dots and tails: "İSTANBUL", "ıstanbul" and "istanbul" match, and so do "Kâzım" and "kazim".
 */
export const foldSearch = (text: string): string =>
  lowerTr(toLatinDigits(text))
    // Separates letters from their marks.
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/ı/g, 'i')
    .trim();

/** Formats an amount, rounded and without its sign, with a dot between groups of three digits: 1.500.000 */
export const groupDigits = (amount: number): string =>
  String(Math.round(Math.abs(amount))).replace(/\B(?=(\d{3})+$)/g, '.');

/**
 * Adds the Turkish locative ending to a name or a time: "Umut'ta", "Sevgi'de", "Cihan Ş.'de", "Misafir 4823'te", "bugün
 * 21:30'da".
 */
export function withLocative(name: string): string {
  const trimmed = name.trim();
  if (!trimmed) return '';
  const lower = lowerTr(trimmed)
    // A full hour is read like a plain number: 09:00 like 9, 00:00 like 0.
    .replace(/0?(\d+):00$/, '$1')
    // Accents make no difference: "Leylâ" gets the ending of "Leyla".
    .normalize('NFD')
    .replace(/[\u0300-\u0302]/g, '')
    .normalize('NFC');
  // In these province names, "eli" is a word of its own: "land of".
  if (/(kırklar|koca|tunc)eli$/.test(lower)) return `${trimmed}'nde`;
  // An initial is read as the name of its letter: "be", "ke", "şe".
  if (/(^|[ ._-])[b-df-hj-np-tv-zçğş]\.?$/.test(lower)) return `${trimmed}'de`;
  // The digits are for üç, dört, beş, kırk, altmış and yetmiş, which end in a hard consonant.
  const isHard = /[fstkçşhp345]$|[467]0$/.test(lower);
  return `${trimmed}'${isHard ? 't' : 'd'}${'eiöü'.includes(lastVowel(lower)) ? 'e' : 'a'}`;
}

/**
 * Returns a vowel that decides between "a" and "e" in the name's ending. Except in the cases below, this is the last
 * vowel of the name.
 */
function lastVowel(lower: string): string {
  // Altı, dokuz, on, otuz, kırk, altmış, doksan and a lone sıfır take "a"; most other numbers take "e".
  if (/\d$/.test(lower)) return /[69]$|(^|[^02578])0$/.test(lower) ? 'a' : 'e';
  // A light "l" calls for "e": Kemal, Celal, Nihal, Meral, Resul. Vural and Ünal end in a dark one.
  if (/(([hlm]|mer|şevv|ikb)a|resu)l[^a-zçğıöşü]*$/.test(lower)) return 'e';
  return [...lower].reverse().find((letter) => 'aeıioöuü'.includes(letter)) ?? 'e';
}
