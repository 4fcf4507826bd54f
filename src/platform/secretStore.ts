import { heldStore } from './heldStore';

// The phone's encrypted store takes only letters, digits and ._- in a key.
const plainKey = (key: string) => key.replace(/[^\w.-]/g, '_');

const library = () => require('expo-secure-store') as typeof import('expo-secure-store');

/** Texts that survive a restart, encrypted with a key that the system keeps: tokens and other secrets. */
export const secretStore = heldStore({
  async get(key) {
    const read = async () => library().getItemAsync(plainKey(key));
    // Some phones can't reach their keys for a moment, and a guest whose key seems to be missing gets a new account.
    return read().catch(read).catch(read);
  },
  set: async (key, text) => library().setItemAsync(plainKey(key), text),
  remove: async (key) => library().deleteItemAsync(plainKey(key)),
});
