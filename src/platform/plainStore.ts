import AsyncStorage from '@react-native-async-storage/async-storage';
import { storedKey } from './playerWindow';

/** Texts that survive a restart, unencrypted. */
export const plainStore = {
  get: async (key: string): Promise<string | null> => AsyncStorage.getItem(storedKey(key)),
  set: async (key: string, text: string): Promise<void> => AsyncStorage.setItem(storedKey(key), text),
  remove: async (key: string): Promise<void> => AsyncStorage.removeItem(storedKey(key)),
};
