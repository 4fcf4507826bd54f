// The phone's script engine carries little locale data, so Turkish letter case and digit groups are spelled out here.

/** Capitals as Turkish writes them: "i" becomes "İ", "ı" becomes "I". */
export const upperTr = (text: string): string => text.replace(/i/g, 'İ').toUpperCase();

/** Small letters as Turkish writes them: "I" becomes "ı", "İ" becomes "i". */
export const lowerTr = (text: string): string => text.replace(/İ/g, 'i').replace(/I/g, 'ı').toLowerCase();

/** Arabic and Persian keyboards write digits of their own: "١٤" and "۱۴" are 14. */
export const plainDigits = (text: string): string =>
  text.replace(/[\u0660-\u0669\u06f0-\u06f9]/g, (digit) => String(digit.charCodeAt(0) % 16));

/**
 * For every search: fold both what is typed and what is looked through. Whoever types in a hurry leaves out capitals, dots
 * and tails: "İSTANBUL", "ıstanbul" and "istanbul" are one word, and so are "Kâzım" and "kazim".
 */
export const foldSearch = (text: string): string =>
  lowerTr(plainDigits(text))
    // Takes letters and their marks apart.
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/ı/g, 'i')
    .trim();

/** The rounded amount without its sign, a dot between groups of three digits: 1.500.000 */
export const groupDigits = (amount: number): string =>
  String(Math.round(Math.abs(amount))).replace(/\B(?=(\d{3})+$)/g, '.');

/** "Umut'ta", "Sevgi'de", "Cihan Ş.'de", "Misafir 4823'te": where the turn is. */
export function withLocative(name: string): string {
  const trimmed = name.trim();
  if (!trimmed) return '';
  const small = lowerTr(trimmed);
  // In these the "eli" is a word of its own: the land of somebody.
  if (/(kırklar|koca|tunc)eli$/.test(small)) return `${trimmed}'nde`;
  // Also üç, dört, beş, kırk, altmış and yetmiş.
  const hard = /[fstkçşhp345]$|[467]0$/.test(small);
  return `${trimmed}'${hard ? 't' : 'd'}${'eiöü'.includes(lastVowel(small)) ? 'e' : 'a'}`;
}

/** The one that is heard last when somebody reads the name aloud. */
function lastVowel(small: string): string {
  // Altı, dokuz, on, otuz, kırk, altmış, doksan and a lone sıfır; all other numbers end like "bir" and "yedi".
  if (/\d$/.test(small)) return /[69]$|[^02578]0$/.test(small) ? 'a' : 'e';
  // An initial is read by its name: "be", "ke", "şe".
  if (/(^|[ .])[b-df-hj-np-tv-zçğş]\.?$/.test(small)) return 'e';
  // A light l calls for "e": Kemal, Celal, Nihal, Meral, Resul. Vural and Ünal end in a dark one.
  if (/(([hlm]|mer|şevv|ikb)a|resu)l[^a-zçğıöşü]*$/.test(small)) return 'e';
  return [...small].reverse().find((letter) => 'aeıioöuü'.includes(letter)) ?? 'e';
}
