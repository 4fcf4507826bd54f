import { storedKey } from './browserWindows';
import { withMemoryFallback } from './withMemoryFallback';

/**
 * Secrets are stored in IndexedDB, encrypted with a key next to them that scripts can use but not read. Browsers
 * support this only on https and localhost. Elsewhere all traffic is unencrypted anyway, and the secrets are stored as
 * plain text in `localStorage`.
 */
const TABLE = 'secrets';
const KEY_NAME = ':key';

interface Sealed {
  iv: Uint8Array<ArrayBuffer>;
  data: ArrayBuffer;
}

const canEncrypt = Boolean(globalThis.crypto?.subtle && globalThis.indexedDB);

let opened: Promise<IDBDatabase> | undefined;

function answered<Value>(request: IDBRequest<Value>): Promise<Value> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}

function database(): Promise<IDBDatabase> {
  if (!opened) {
    const request = indexedDB.open('pavra-secrets', 1);
    request.onupgradeneeded = () => request.result.createObjectStore(TABLE);
    opened = answered(request);
    // The next attempt may succeed, for example once there is space.
    opened.catch(() => {
      opened = undefined;
    });
  }
  return opened;
}

async function table(mode: IDBTransactionMode): Promise<IDBObjectStore> {
  return (await database()).transaction(TABLE, mode).objectStore(TABLE);
}

async function read<Value>(name: string): Promise<Value | undefined> {
  return answered((await table('readonly')).get(name));
}

/** A browser without free space accepts a value at first, but aborts the transaction at the end. */
async function write(change: (secrets: IDBObjectStore) => void): Promise<void> {
  const secrets = await table('readwrite');
  change(secrets);
  const { transaction } = secrets;
  await new Promise<void>((resolve, reject) => {
    transaction.oncomplete = () => resolve();
    transaction.onabort = () => reject(transaction.error);
  });
}

async function key(): Promise<CryptoKey> {
  const held = await read<CryptoKey>(KEY_NAME);
  if (held) return held;
  const made = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt']);
  // This fails if another window has just stored a key. The next write then uses that one.
  await write((secrets) => secrets.add(made, KEY_NAME));
  return made;
}

const encrypted = {
  async get(name: string): Promise<string | null> {
    // These reads run in parallel because the app's start waits for them.
    const [cipher, sealed] = await Promise.all([read<CryptoKey>(KEY_NAME), read<Sealed>(storedKey(name))]);
    if (!cipher || !sealed) return null;
    const data = await crypto.subtle.decrypt({ name: 'AES-GCM', iv: sealed.iv }, cipher, sealed.data);
    return new TextDecoder().decode(data);
  },
  async set(name: string, text: string): Promise<void> {
    const iv = crypto.getRandomValues(new Uint8Array(12));
    const data = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, await key(), new TextEncoder().encode(text));
    await write((secrets) => secrets.put({ iv, data } satisfies Sealed, storedKey(name)));
  },
  remove: (name: string): Promise<void> => write((secrets) => secrets.delete(storedKey(name))),
};

// The plain store uses `localStorage` too, and may contain entries with the same names.
const openKey = (name: string) => storedKey(`secret:${name}`);
const inTheOpen: typeof encrypted = {
  get: async (name) => localStorage.getItem(openKey(name)),
  set: async (name, text) => localStorage.setItem(openKey(name), text),
  remove: async (name) => localStorage.removeItem(openKey(name)),
};

export const secretStore = withMemoryFallback(canEncrypt ? encrypted : inTheOpen);
