import AsyncStorage from '@react-native-async-storage/async-storage';
import { heldStore } from './heldStore';
import { storedKey } from './playerWindow';

/** Texts that survive a restart, unencrypted. */
export const plainStore = heldStore({
  get: async (key) => AsyncStorage.getItem(storedKey(key)),
  set: async (key, text) => AsyncStorage.setItem(storedKey(key), text),
  remove: async (key) => AsyncStorage.removeItem(storedKey(key)),
});
