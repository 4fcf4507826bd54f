interface TextStore {
  get(key: string): Promise<string | null>;
  set(key: string, text: string): Promise<void>;
  remove(key: string): Promise<void>;
}

/**
 * Wraps a store that can fail because the phone is full or can't access its encryption keys. Values that the store
 * refuses stay in memory, and are retried after each successful write. Writing never rejects; `set` resolves to whether
 * the next start will find the key's latest value.
 */
export function withMemoryFallback(store: TextStore) {
  /** Changes that the store doesn't contain yet, by key: the new text, or null if the key has to be removed. */
  const pendingTexts = new Map<string, string | null>();
  const refusedKeys = new Set<string>();
  let lastWrite = Promise.resolve();

  async function writePending(key: string) {
    const text = pendingTexts.get(key);
    if (text === undefined) return;
    try {
      await (text === null ? store.remove(key) : store.set(key, text));
    } catch {
      refusedKeys.add(key);
      return;
    }
    // The value may have changed again during the write.
    if (pendingTexts.get(key) === text) pendingTexts.delete(key);
    // Retry the writes that were refused before. They go to the end of the queue. Callers that are already waiting for
    // a write of their own then don't have to wait for these retries.
    refusedKeys.forEach(write);
    refusedKeys.clear();
  }

  /** Writes run one after the other, so a slow write can't bring back a value that has been removed since. */
  function write(key: string): Promise<void> {
    lastWrite = lastWrite.then(() => writePending(key));
    return lastWrite;
  }

  return {
    get(key: string): Promise<string | null> {
      const text = pendingTexts.get(key);
      return text === undefined ? store.get(key) : Promise.resolve(text);
    },
    async set(key: string, text: string): Promise<boolean> {
      pendingTexts.set(key, text);
      await write(key);
      return !pendingTexts.has(key);
    },
    remove(key: string): Promise<void> {
      pendingTexts.set(key, null);
      return write(key);
    },
    /** Whether the next start will find every value as it is now. */
    isUpToDate: (): boolean => pendingTexts.size === 0,
  };
}
