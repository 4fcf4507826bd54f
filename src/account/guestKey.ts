import { plainStore } from '../platform/plainStore';
import { secretStore } from '../platform/secretStore';

export const GUEST_KEY_STORAGE = '@pavra/guest_key_v1';
/**
 * The account to which that key leads; nothing for a key that an older app has kept. It lies in the plain store, since it
 * has to be written just when the phone can't reach the encrypted one.
 */
const OWNER_STORAGE = '@pavra/guest_key_owner_v1';
const SOMEBODY_ELSE = 'somebody else';

let lastChange: Promise<unknown> = Promise.resolve();

/** Key and owner change together: the end of an account may be heard of while the next guest signs in. */
function inTurn(change: () => Promise<unknown>): Promise<unknown> {
  lastChange = lastChange.then(change);
  return lastChange;
}

/** What leads this phone back to its guest account. Fails when the phone can't read it now. */
export async function readGuestKey(): Promise<string | null> {
  const held = await secretStore.get(GUEST_KEY_STORAGE);
  // Keys once lay in the plain store; they move to the encrypted one when first read.
  const plain = await plainStore.get(GUEST_KEY_STORAGE).catch(() => null);
  if (!plain) return held;
  const key = held ?? plain;
  // What the encrypted one gives may lie in memory only, and be gone with the app.
  if (await secretStore.set(GUEST_KEY_STORAGE, key)) await plainStore.remove(GUEST_KEY_STORAGE);
  return key;
}

/** This guest has signed in with the stored key, or with a new one that takes its place. */
export const keepGuestKey = (playerId: string, newKey?: string) =>
  inTurn(async () => {
    await plainStore.set(OWNER_STORAGE, playerId);
    if (newKey) await secretStore.set(GUEST_KEY_STORAGE, newKey);
  });

/**
 * A guest has signed in without the stored key, which can't be read now. It still leads to its account, and must not be lost
 * to this one.
 */
export const leaveGuestKey = () => inTurn(() => plainStore.set(OWNER_STORAGE, SOMEBODY_ELSE));

/** For a guest account that the phone no longer leads to: it has a member's sign-in now, or is deleted. */
export const forgetGuestKey = (playerId: string) =>
  inTurn(async () => {
    const owner = await plainStore.get(OWNER_STORAGE).catch(() => SOMEBODY_ELSE);
    if (owner !== null && owner !== playerId) return;
    await Promise.all([secretStore, plainStore].map((store) => store.remove(GUEST_KEY_STORAGE)));
    await plainStore.remove(OWNER_STORAGE);
  });
