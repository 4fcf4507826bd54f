/**
 * The entry that `map` itself holds under `key`. Keys such as user ids and feature codes come from outside, and a plain
 * `map[key]` would find something under "constructor".
 */
export function own<Value>(map: Readonly<Record<string, Value>> | null | undefined, key: string): Value | undefined {
  return map && Object.hasOwn(map, key) ? map[key] : undefined;
}

/** A record of outside data, whose fields still have to be checked one by one. */
export type Loose = Record<string, unknown>;

export const isRecord = (value: unknown): value is Loose =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
