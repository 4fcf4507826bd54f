import { storedKey } from './playerWindow';

/**
 * The values lie in IndexedDB, encrypted with a key beside them that the browser uses but never hands out. The browser
 * offers this on https and on the machine itself only. Elsewhere all that is sent travels in the clear anyway, and the values
 * lie open in the local storage.
 */
const TABLE = 'secrets';
const KEY_NAME = ':key';

interface Sealed {
  iv: Uint8Array<ArrayBuffer>;
  data: ArrayBuffer;
}

const canEncrypt = Boolean(globalThis.crypto?.subtle && globalThis.indexedDB);

let opened: Promise<IDBDatabase> | undefined;
let cipherKey: Promise<CryptoKey> | undefined;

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
  }
  return opened;
}

async function table(mode: IDBTransactionMode): Promise<IDBObjectStore> {
  return (await database()).transaction(TABLE, mode).objectStore(TABLE);
}

function key(): Promise<CryptoKey> {
  cipherKey ??= (async () => {
    const held = await answered<CryptoKey | undefined>((await table('readonly')).get(KEY_NAME));
    if (held) return held;
    const made = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt']);
    // `add` fails when another window was faster, and then that window's key is the one to use.
    const added = await answered((await table('readwrite')).add(made, KEY_NAME)).then(
      () => true,
      () => false,
    );
    return added ? made : answered<CryptoKey>((await table('readonly')).get(KEY_NAME));
  })();
  return cipherKey;
}

const encrypted = {
  async get(name: string): Promise<string | null> {
    // Both at once: the start of the app waits for this.
    const [cipher, sealed] = await Promise.all([
      key(),
      table('readonly').then((secrets) => answered<Sealed | undefined>(secrets.get(storedKey(name)))),
    ]);
    if (!sealed) return null;
    const data = await crypto.subtle.decrypt({ name: 'AES-GCM', iv: sealed.iv }, cipher, sealed.data);
    return new TextDecoder().decode(data);
  },
  async set(name: string, text: string): Promise<void> {
    const iv = crypto.getRandomValues(new Uint8Array(12));
    const data = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, await key(), new TextEncoder().encode(text));
    await answered((await table('readwrite')).put({ iv, data } satisfies Sealed, storedKey(name)));
  },
  async remove(name: string): Promise<void> {
    await answered((await table('readwrite')).delete(storedKey(name)));
  },
};

// The plain store lies there too, and has had some of these names.
const openKey = (name: string) => storedKey(`secret:${name}`);
const inTheOpen: typeof encrypted = {
  get: async (name) => localStorage.getItem(openKey(name)),
  set: async (name, text) => localStorage.setItem(openKey(name), text),
  remove: async (name) => localStorage.removeItem(openKey(name)),
};

export const secretStore = canEncrypt ? encrypted : inTheOpen;
