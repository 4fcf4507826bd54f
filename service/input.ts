import { isRecord, type UncheckedRecord } from '../src/core/lookup';

/** Returns the fields of a request's body; none if it isn't an object. */
export const fields = (body: unknown): UncheckedRecord => (isRecord(body) ? body : {});

/** More than four combining marks on one letter. No language needs them, and they would cover the surrounding lines. */
const PILE = /(\p{M}{4})\p{M}+/gu;

/** Returns the trimmed text, cut to a maximum length. Anything but a string counts as empty. */
export function limitedText(value: unknown, longest = 200): string {
  return typeof value === 'string' ? [...value.trim().replace(PILE, '$1')].slice(0, longest).join('') : '';
}

/** Control characters, line breaks, halves of surrogate pairs, and marks that change the text direction. */
const UNFIT_FOR_A_LINE = /[\p{Cc}\p{Cs}\p{Zl}\p{Zp}\p{Bidi_Control}]+/gu;
const SEEN = /[^\s\u2800\p{Default_Ignorable_Code_Point}]/u;

/**
 * Returns a name or place as a single line, because other phones show it inside their own lines. A text without visible
 * characters counts as empty.
 */
export function singleLine(value: unknown, longest: number): string {
  const line = typeof value === 'string' ? limitedText(value.replace(UNFIT_FOR_A_LINE, ' '), longest) : '';
  return SEEN.test(line) ? line : '';
}

export function integerIn(value: unknown, least: number, most: number): number | null {
  const number = typeof value === 'string' && value.trim() !== '' ? Number(value) : value;
  return Number.isInteger(number) && (number as number) >= least && (number as number) <= most
    ? (number as number)
    : null;
}

export const isOneOf = <Value extends string>(value: unknown, choices: readonly Value[]): value is Value =>
  choices.includes(value as Value);
