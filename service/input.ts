import { isRecord, type Loose } from '../src/core/lookup';

/** The fields of a request's body, whatever came in. */
export const fields = (body: unknown): Loose => (isRecord(body) ? body : {});

/** Marks over and under one letter, more than any language has: they would cover the lines around it. */
const PILE = /(\p{M}{4})\p{M}+/gu;

/** A trimmed text of bounded length; anything else counts as empty. */
export function textOf(value: unknown, longest = 200): string {
  return typeof value === 'string' ? [...value.trim().replace(PILE, '$1')].slice(0, longest).join('') : '';
}

/** Breaks, halves of characters, and marks that turn the letters around them. */
const UNFIT_FOR_A_LINE = /[\p{Cc}\p{Cs}\p{Zl}\p{Zp}\p{Bidi_Control}]+/gu;
const SEEN = /[^\s\u2800\p{Default_Ignorable_Code_Point}]/u;

/** A name or a place, which other phones write into lines of their own. What nobody would see counts as empty. */
export function lineOf(value: unknown, longest: number): string {
  const line = typeof value === 'string' ? textOf(value.replace(UNFIT_FOR_A_LINE, ' '), longest) : '';
  return SEEN.test(line) ? line : '';
}

export function wholeOf(value: unknown, least: number, most: number): number | null {
  const number = typeof value === 'string' && value.trim() !== '' ? Number(value) : value;
  return Number.isInteger(number) && (number as number) >= least && (number as number) <= most
    ? (number as number)
    : null;
}

export const isOneOf = <Value extends string>(value: unknown, choices: readonly Value[]): value is Value =>
  choices.includes(value as Value);
