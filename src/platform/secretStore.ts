import { withMemoryFallback } from './withMemoryFallback';

// SecureStore accepts only letters, digits and ._- in a key.
const plainKey = (key: string) => key.replace(/[^\w.-]/g, '_');

const library = () => require('expo-secure-store') as typeof import('expo-secure-store');

/** Stores tokens and other secrets across restarts, encrypted with a key that the system protects. */
export const secretStore = withMemoryFallback({
  async get(key) {
    const read = async () => library().getItemAsync(plainKey(key));
    // Try three times, because some phones briefly can't access their encryption keys. A guest whose secret can't be
    // read would get a new account.
    return read().catch(read).catch(read);
  },
  set: async (key, text) => library().setItemAsync(plainKey(key), text),
  remove: async (key) => library().deleteItemAsync(plainKey(key)),
});
