/*
 * Keeps texts in AsyncStorage. Reading, writing and removing must all pass the key through
 * `storageKeyFor`, or they would miss each other's entries.
 */
import AsyncStorage from '@react-native-async-storage/async-storage';
import { storageKeyFor } from './browserWindows';
import { withMemoryFallback } from './withMemoryFallback';

/** Texts that survive a restart, unencrypted. */
export const unencryptedStore = withMemoryFallback({
  get: async (key) => AsyncStorage.getItem(storageKeyFor(key)),
  set: async (key, text) => AsyncStorage.setItem(storageKeyFor(key), text),
  remove: async (key) => AsyncStorage.removeItem(storageKeyFor(key)),
});
