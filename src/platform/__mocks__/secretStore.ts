/**
 * Imitates the secret storage with a map that Jest creates anew for each test file, not for each
 * test.
 */
const values = new Map<string, string>();

/** Keeps secrets in memory during tests. */
export const secretStore = {
  get: async (key: string): Promise<string | null> => values.get(key) ?? null,
  set: async (key: string, text: string): Promise<boolean> => {
    values.set(key, text);
    return true;
  },
  remove: async (key: string): Promise<void> => {
    values.delete(key);
  },
};
