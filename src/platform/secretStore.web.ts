import { storageKeyFor } from './browserWindows';
import { withMemoryFallback } from './withMemoryFallback';

/**
 * Secrets are stored in IndexedDB, encrypted with a key next to them that scripts can use but not read. Browsers
 * support this only on https and localhost. Elsewhere all traffic is unencrypted anyway, and the secrets are stored as
 * plain text in `localStorage`.
 */
const STORE_NAME = 'secrets';
const KEY_NAME = ':key';

interface Sealed {
  iv: Uint8Array<ArrayBuffer>;
  data: ArrayBuffer;
}

const canEncrypt = Boolean(globalThis.crypto?.subtle && globalThis.indexedDB);

let connection: Promise<IDBDatabase> | undefined;

function resultOf<Value>(request: IDBRequest<Value>): Promise<Value> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}

function database(): Promise<IDBDatabase> {
  if (!connection) {
    const request = indexedDB.open('pavra-secrets', 1);
    request.onupgradeneeded = () => request.result.createObjectStore(STORE_NAME);
    connection = resultOf(request);
    // The next attempt may succeed, for example once there is space.
    connection.catch(() => {
      connection = undefined;
    });
  }
  return connection;
}

async function openStore(mode: IDBTransactionMode): Promise<IDBObjectStore> {
  return (await database()).transaction(STORE_NAME, mode).objectStore(STORE_NAME);
}

async function read<Value>(name: string): Promise<Value | undefined> {
  return resultOf((await openStore('readonly')).get(name));
}

/**
 * Changes the stored secrets and waits for the end of the transaction. A browser without free space may accept a value
 * at first, and abort the transaction only at its end.
 */
async function write(change: (secrets: IDBObjectStore) => void): Promise<void> {
  const secrets = await openStore('readwrite');
  change(secrets);
  const { transaction } = secrets;
  await new Promise<void>((resolve, reject) => {
    transaction.oncomplete = () => resolve();
    transaction.onabort = () => reject(transaction.error);
  });
}

async function encryptionKey(): Promise<CryptoKey> {
  const existingKey = await read<CryptoKey>(KEY_NAME);
  if (existingKey) return existingKey;
  const newKey = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt']);
  // If another window has just stored a key, adding this one fails, and the secret isn't written yet. The next write
  // then uses the other window's key.
  await write((secrets) => secrets.add(newKey, KEY_NAME));
  return newKey;
}

const encrypted = {
  async get(name: string): Promise<string | null> {
    // These reads run in parallel because the app's start waits for them.
    const [cryptoKey, sealed] = await Promise.all([read<CryptoKey>(KEY_NAME), read<Sealed>(storageKeyFor(name))]);
    if (!cryptoKey || !sealed) return null;
    const data = await crypto.subtle.decrypt({ name: 'AES-GCM', iv: sealed.iv }, cryptoKey, sealed.data);
    return new TextDecoder().decode(data);
  },
  async set(name: string, text: string): Promise<void> {
    const iv = crypto.getRandomValues(new Uint8Array(12));
    const data = await crypto.subtle.encrypt(
      { name: 'AES-GCM', iv },
      await encryptionKey(),
      new TextEncoder().encode(text),
    );
    await write((secrets) => secrets.put({ iv, data } satisfies Sealed, storageKeyFor(name)));
  },
  remove: (name: string): Promise<void> => write((secrets) => secrets.delete(storageKeyFor(name))),
};

// The prefix is needed because `unencryptedStore` also uses `localStorage`, and may contain entries of the same name.
const plainTextKey = (name: string) => storageKeyFor(`secret:${name}`);
const unencrypted: typeof encrypted = {
  get: async (name) => localStorage.getItem(plainTextKey(name)),
  set: async (name, text) => localStorage.setItem(plainTextKey(name), text),
  remove: async (name) => localStorage.removeItem(plainTextKey(name)),
};

export const secretStore = withMemoryFallback(canEncrypt ? encrypted : unencrypted);
