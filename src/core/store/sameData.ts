/** Whether two pieces of plain data are equal. Mostly used to skip a re-render if nothing has changed. */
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
 * Returns the received list, but keeps the current object for each record that hasn't changed. Only the rows of changed
 * records then re-render. If nothing has changed, returns the current list itself.
 */
export function reuseUnchanged<Item extends { id: string }>(received: Item[], current: Item[]): Item[] {
  const currentById = new Map(current.map((item) => [item.id, item]));
  const merged = received.map((item) => {
    const currentItem = currentById.get(item.id);
    return currentItem && sameData(item, currentItem) ? currentItem : item;
  });
  return merged.length === current.length && merged.every((item, index) => item === current[index]) ? current : merged;
}
