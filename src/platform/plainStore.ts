/*
 * Keeps texts in AsyncStorage; reading, writing and removing all pass the key through `storedKey`,
 * so they meet at the same entry.
 */
import AsyncStorage from '@react-native-async-storage/async-storage';
import { storedKey } from './browserWindows';
import { withMemoryFallback } from './withMemoryFallback';

/** Texts that survive a restart, unencrypted. */
export const plainStore = withMemoryFallback({
  get: async (key) => AsyncStorage.getItem(storedKey(key)),
  set: async (key, text) => AsyncStorage.setItem(storedKey(key), text),
  remove: async (key) => AsyncStorage.removeItem(storedKey(key)),
});
