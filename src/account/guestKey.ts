import { plainStore } from '../platform/plainStore';
import { secretStore } from '../platform/secretStore';

export const GUEST_KEY_STORAGE = '@pavra/guest_key_v1';
/**
 * Id of the account that the guest key belongs to; missing for a key saved by an older version of the app. It is in the
 * plain store because it must be written exactly when the phone can't reach the encrypted one.
 */
const OWNER_STORAGE = '@pavra/guest_key_owner_v1';
const SOMEBODY_ELSE = 'somebody else';

let lastChange: Promise<unknown> = Promise.resolve();

/**
 * Changes the key and its owner one call at a time: an account may turn out to be deleted while the next guest signs
 * in.
 */
function inTurn(change: () => Promise<unknown>): Promise<unknown> {
  lastChange = lastChange.then(change);
  return lastChange;
}

/** Returns the key to this phone's guest account. Rejects if the phone can't read it right now. */
export async function readGuestKey(): Promise<string | null> {
  const held = await secretStore.get(GUEST_KEY_STORAGE);
  // A key in the plain store was saved by an older version. It moves to the encrypted store when first read.
  const plain = await plainStore.get(GUEST_KEY_STORAGE).catch(() => null);
  if (!plain) return held;
  const key = held ?? plain;
  // The encrypted store may hold the key in memory only. Until it is saved there, the plain copy must stay.
  if (await secretStore.set(GUEST_KEY_STORAGE, key)) await plainStore.remove(GUEST_KEY_STORAGE);
  return key;
}

/** Records the guest who signed in with the stored key, and saves a new key if there is one. */
export const keepGuestKey = (playerId: string, newKey?: string) =>
  inTurn(async () => {
    await plainStore.set(OWNER_STORAGE, playerId);
    if (newKey) await secretStore.set(GUEST_KEY_STORAGE, newKey);
  });

/**
 * Marks the stored key as another account's, after a guest signed in without it because it couldn't be read. It must
 * not be deleted together with the new account.
 */
export const disownGuestKey = () => inTurn(() => plainStore.set(OWNER_STORAGE, SOMEBODY_ELSE));

/** Deletes the key of a guest account that was deleted or linked to Google or Facebook. */
export const forgetGuestKey = (playerId: string) =>
  inTurn(async () => {
    const owner = await plainStore.get(OWNER_STORAGE).catch(() => SOMEBODY_ELSE);
    if (owner !== null && owner !== playerId) return;
    await Promise.all([secretStore, plainStore].map((store) => store.remove(GUEST_KEY_STORAGE)));
    await plainStore.remove(OWNER_STORAGE);
  });
