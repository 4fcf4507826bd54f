import { secretStore } from '../platform/secretStore';
import { unencryptedStore } from '../platform/unencryptedStore';

export const GUEST_KEY_STORAGE = '@pavra/guest_key_v1';
/**
 * Storage key for the id of the account that the guest key belongs to. A guest key saved by an older version of the app
 * has no such id. This entry is in the plain store, because `keepOldGuestKey` writes it when the phone can't read the
 * encrypted one.
 */
const OWNER_STORAGE = '@pavra/guest_key_owner_v1';
const OTHER_OWNER = 'somebody else';

let lastChange: Promise<unknown> = Promise.resolve();

/**
 * Runs the changes of the key and its owner one after the other. Otherwise, if the app deleted an old account's key
 * while saving the next guest's key, the new key could be lost.
 */
function inTurn(change: () => Promise<unknown>): Promise<unknown> {
  lastChange = lastChange.then(change);
  return lastChange;
}

/** Returns the key to this phone's guest account. Rejects if the phone can't read its encrypted store right now. */
export async function readGuestKey(): Promise<string | null> {
  const storedKey = await secretStore.get(GUEST_KEY_STORAGE);
  // A key in the plain store was saved by an older version. Move it to the encrypted store.
  const plainKey = await unencryptedStore.get(GUEST_KEY_STORAGE).catch(() => null);
  if (!plainKey) return storedKey;
  const key = storedKey ?? plainKey;
  // Remove the plain copy only if the encrypted store has saved the key. If saving fails, that store keeps the key only
  // in memory.
  if (await secretStore.set(GUEST_KEY_STORAGE, key)) await unencryptedStore.remove(GUEST_KEY_STORAGE);
  return key;
}

/** Records which guest the key belongs to, and saves the key if it is new. */
export const saveGuestKeyOwner = (playerId: string, newKey?: string) =>
  inTurn(async () => {
    await unencryptedStore.set(OWNER_STORAGE, playerId);
    if (newKey) await secretStore.set(GUEST_KEY_STORAGE, newKey);
  });

/**
 * Marks the stored key as another account's, so that it stays even if the current account is deleted. Call this when
 * the key couldn't be read and the guest got a new account instead.
 */
export const keepOldGuestKey = () => inTurn(() => unencryptedStore.set(OWNER_STORAGE, OTHER_OWNER));

/**
 * Deletes the key of a guest account that was deleted or linked to Google or Facebook. Keeps the key if it's known to
 * belong to another account.
 */
export const forgetGuestKey = (playerId: string) =>
  inTurn(async () => {
    const owner = await unencryptedStore.get(OWNER_STORAGE).catch(() => OTHER_OWNER);
    if (owner !== null && owner !== playerId) return;
    await Promise.all([secretStore, unencryptedStore].map((store) => store.remove(GUEST_KEY_STORAGE)));
    await unencryptedStore.remove(OWNER_STORAGE);
  });
