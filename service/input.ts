import { isRecord, type UncheckedRecord } from '../src/core/lookup';

/** Returns the fields of a request's body or of a message; none if it isn't an object. */
export const bodyFields = (body: unknown): UncheckedRecord => (isRecord(body) ? body : {});

/** More than four combining marks on one letter. They would cover the surrounding lines. */
const EXCESS_MARKS = /(\p{M}{4})\p{M}+/gu;

/** Returns the trimmed text, cut to a maximum length. Anything but a string counts as empty. */
export function limitedText(value: unknown, maxLength = 200): string {
  return typeof value === 'string' ? [...value.trim().replace(EXCESS_MARKS, '$1')].slice(0, maxLength).join('') : '';
}

/** Control characters, line breaks, halves of surrogate pairs, and marks that change the text direction. */
const UNFIT_FOR_A_LINE = /[\p{Cc}\p{Cs}\p{Zl}\p{Zp}\p{Bidi_Control}]+/gu;
const VISIBLE_CHARACTER = /[^\s\u2800\p{Default_Ignorable_Code_Point}]/u;

/**
 * Returns a name or place as a single line, because other phones show it within a line of their own text. A text
 * without visible characters counts as empty.
 */
export function singleLine(value: unknown, maxLength: number): string {
  const line = typeof value === 'string' ? limitedText(value.replace(UNFIT_FOR_A_LINE, ' '), maxLength) : '';
  return VISIBLE_CHARACTER.test(line) ? line : '';
}

export function parseIntegerInRange(value: unknown, min: number, max: number): number | null {
  const number = typeof value === 'string' && value.trim() !== '' ? Number(value) : value;
  return Number.isInteger(number) && (number as number) >= min && (number as number) <= max ? (number as number) : null;
}

export const isOneOf = <Value extends string>(value: unknown, choices: readonly Value[]): value is Value =>
  choices.includes(value as Value);
