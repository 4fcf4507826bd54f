interface TextStore {
  get(key: string): Promise<string | null>;
  set(key: string, text: string): Promise<void>;
  remove(key: string): Promise<void>;
}

/**
 * A phone can be full, or out of reach of its keys: what the store doesn't take then holds as long as the app runs, and is tried
 * again with the next write. Writing never fails; `set` tells whether the next start will find the text.
 */
export function heldStore(store: TextStore) {
  /** What the store has still to take, and null for what it has still to forget. */
  const held = new Map<string, string | null>();
  let lastWrite = Promise.resolve();

  async function writeHeld() {
    for (const [key, text] of held) {
      try {
        await (text === null ? store.remove(key) : store.set(key, text));
        // It may have changed again meanwhile.
        if (held.get(key) === text) held.delete(key);
      } catch {
        // The next write tries again.
      }
    }
  }

  /** One after the other: a slow write must not bring back what has been removed since. */
  function change(key: string, text: string | null): Promise<void> {
    held.set(key, text);
    lastWrite = lastWrite.then(writeHeld);
    return lastWrite;
  }

  return {
    get(key: string): Promise<string | null> {
      const text = held.get(key);
      return text === undefined ? store.get(key) : Promise.resolve(text);
    },
    set: async (key: string, text: string): Promise<boolean> => {
      await change(key, text);
      return !held.has(key);
    },
    remove: (key: string): Promise<void> => change(key, null),
  };
}
