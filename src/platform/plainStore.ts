import type { AsyncStorageStatic } from '@react-native-async-storage/async-storage';
import { storedKey } from './playerWindow';

let storage: AsyncStorageStatic | undefined;

function library(): AsyncStorageStatic {
  storage ??= require('@react-native-async-storage/async-storage').default as AsyncStorageStatic;
  return storage;
}

/** Texts that survive a restart, unencrypted. */
export const plainStore = {
  get: async (key: string): Promise<string | null> => library().getItem(storedKey(key)),
  set: async (key: string, text: string): Promise<void> => library().setItem(storedKey(key), text),
  remove: async (key: string): Promise<void> => library().removeItem(storedKey(key)),
};
