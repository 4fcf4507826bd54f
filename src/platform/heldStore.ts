interface TextStore {
  get(key: string): Promise<string | null>;
  set(key: string, text: string): Promise<void>;
  remove(key: string): Promise<void>;
}

/**
 * A phone can be full, or out of reach of its keys: what the store doesn't take then holds as long as the app runs, and is tried
 * again as soon as the store takes something. Writing never fails; `set` tells whether the next start will find the text.
 */
export function heldStore(store: TextStore) {
  /** What the store has still to take, and null for what it has still to forget. */
  const held = new Map<string, string | null>();
  const refused = new Set<string>();
  let lastWrite = Promise.resolve();

  async function writeHeld(key: string) {
    const text = held.get(key);
    if (text === undefined) return;
    try {
      await (text === null ? store.remove(key) : store.set(key, text));
    } catch {
      refused.add(key);
      return;
    }
    // It may have changed again meanwhile.
    if (held.get(key) === text) held.delete(key);
    // Behind those who wait for a write of their own.
    refused.forEach(write);
    refused.clear();
  }

  /** One after the other: a slow write must not bring back what has been removed since. */
  function write(key: string): Promise<void> {
    lastWrite = lastWrite.then(() => writeHeld(key));
    return lastWrite;
  }

  return {
    get(key: string): Promise<string | null> {
      const text = held.get(key);
      return text === undefined ? store.get(key) : Promise.resolve(text);
    },
    async set(key: string, text: string): Promise<boolean> {
      held.set(key, text);
      await write(key);
      return !held.has(key);
    },
    remove(key: string): Promise<void> {
      held.set(key, null);
      return write(key);
    },
  };
}
