/** Whether two pieces of plain data hold the same, so that a poll which brought nothing new draws nothing. */
export function sameData(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true;
  if (typeof a !== 'object' || typeof b !== 'object' || a === null || b === null) return false;
  if (Array.isArray(a) !== Array.isArray(b)) return false;
  const keys = Object.keys(a);
  return (
    keys.length === Object.keys(b).length &&
    keys.every((key) => Object.hasOwn(b, key) && sameData(a[key as keyof typeof a], b[key as keyof typeof b]))
  );
}

/**
 * A fresh list in which every record that has not changed is still the one that was held, so that only the rows of the
 * others are drawn again. The held list itself when nothing has changed.
 */
export function keepEqual<Item extends { id: string }>(fresh: Item[], held: Item[]): Item[] {
  const before = new Map(held.map((item) => [item.id, item]));
  const kept = fresh.map((item) => {
    const known = before.get(item.id);
    return known && sameData(item, known) ? known : item;
  });
  return kept.length === held.length && kept.every((item, place) => item === held[place]) ? held : kept;
}
