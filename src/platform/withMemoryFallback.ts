interface TextStore {
  get(key: string): Promise<string | null>;
  set(key: string, text: string): Promise<void>;
  remove(key: string): Promise<void>;
}

/**
 * Wraps a store that can fail because the phone is full or can't access its encryption keys. Values that the store
 * refuses stay in memory until the app ends, and are written after the next successful write. Writing never rejects;
 * `set` resolves to whether the value is stored for the next start.
 */
export function withMemoryFallback(store: TextStore) {
  /** Values not yet written to the store; null for keys not yet removed from it. */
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
    // The value may have changed again during the write.
    if (held.get(key) === text) held.delete(key);
    // These go to the end of the queue, behind callers that wait for their own write.
    refused.forEach(write);
    refused.clear();
  }

  /** Writes run one after the other, so a slow write can't bring back a value that has been removed since. */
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
    /** Whether the next start will find every value as it is now. */
    isUpToDate: (): boolean => held.size === 0,
  };
}
