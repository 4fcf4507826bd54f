/** Whether two pieces of plain data are equal. Used to skip the re-render after a poll that brought nothing new. */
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
 * Returns the fresh list, but with the held object for each record that hasn't changed, so only the other rows
 * re-render. Returns the held list itself if nothing has changed.
 */
export function reuseUnchanged<Item extends { id: string }>(fresh: Item[], held: Item[]): Item[] {
  const before = new Map(held.map((item) => [item.id, item]));
  const kept = fresh.map((item) => {
    const known = before.get(item.id);
    return known && sameData(item, known) ? known : item;
  });
  return kept.length === held.length && kept.every((item, index) => item === held[index]) ? held : kept;
}
