/**
 * Returns the entry that `map` itself has for `key`. Keys such as user ids and feature codes come from outside, and a
 * plain `map[key]` would return something for "constructor".
 */
export function ownPropertyOf<Value>(
  map: Readonly<Record<string, Value>> | null | undefined,
  key: string,
): Value | undefined {
  return map && Object.hasOwn(map, key) ? map[key] : undefined;
}

/** Whether a value is neither undefined nor null. 0, false and an empty string count as given. */
export const isNonNullish = (value: unknown): boolean => value !== undefined && value !== null;

/** Converts an external value to a string. Returns `standard` if it is missing or empty. */
export const toStringOrDefault = (value: unknown, standard = ''): string =>
  isNonNullish(value) && value !== '' ? String(value) : standard;

/** Reads a number from a response, which may have sent it as text. NaN if there is none. */
export const parseNumber = (value: unknown): number => Number.parseFloat(String(value));

/** Whether a value in a response means yes. It may also be 1 or "1". */
export const isTrueOrOne = (value: unknown): boolean => value === true || value === 1 || value === '1';

/** A record of external data. Each of its fields still has to be checked. */
export type UncheckedRecord = Record<string, unknown>;

export const isRecord = (value: unknown): value is UncheckedRecord =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/**
 * Reads a list from a response. A service may send null for an empty list; undefined means that the field is missing.
 */
export const parseList = <One>(field: One[] | undefined): One[] | undefined =>
  field === undefined || Array.isArray(field) ? field : [];

export const parseRecords = <One extends object = UncheckedRecord>(field: One[] | undefined): One[] | undefined =>
  parseList(field)?.filter(isRecord);

/**
 * Returns the seats of a table or match, which the service sends as `players` or as `seats`. A free seat may be null.
 */
export const seatsOf = ({ players, seats }: UncheckedRecord): (UncheckedRecord | null)[] =>
  [players, seats].find(Array.isArray) ?? [];
