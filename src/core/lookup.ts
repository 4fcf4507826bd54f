/**
 * The entry that `map` itself holds under `key`. Keys such as user ids and feature codes come from outside, and a plain
 * `map[key]` would find something under "constructor".
 */
export function own<Value>(map: Readonly<Record<string, Value>> | null | undefined, key: string): Value | undefined {
  return map && Object.hasOwn(map, key) ? map[key] : undefined;
}

/** Neither absent nor null; 0, false and an empty text count. */
export const given = (value: unknown): boolean => value !== undefined && value !== null;

/** An outside value as text; `standard` when there is none. */
export const textOf = (value: unknown, standard = ''): string =>
  given(value) && value !== '' ? String(value) : standard;

/** A number of an answer, which may come as a text; NaN when there is none. */
export const numberOf = (value: unknown): number => Number.parseFloat(String(value));

/** A yes of an answer, which may come as 1 and as a text. */
export const isYes = (value: unknown): boolean => value === true || value === 1 || value === '1';

/** A record of outside data, whose fields still have to be checked one by one. */
export type Loose = Record<string, unknown>;

export const isRecord = (value: unknown): value is Loose =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** A list of an answer. Where it holds nothing, a service may write null; an answer without the field has no list. */
export const listOf = <One>(field: One[] | undefined): One[] | undefined =>
  field === undefined || Array.isArray(field) ? field : [];

export const recordsOf = <One extends object = Loose>(field: One[] | undefined): One[] | undefined =>
  listOf(field)?.filter(isRecord);

/** The seats of a table or a match, which the service calls by two names. A free one may be null. */
export const seatsOf = ({ players, seats }: Loose): (Loose | null)[] => [players, seats].find(Array.isArray) ?? [];
