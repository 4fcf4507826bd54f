import { isRecord, parseNumber } from '../lookup';
import { api } from '../service/api';
import { getAccessToken, markBalanceStale } from '../service/http';
import { saveOwnUser } from '../service/session';
import { internalStoreState, sameSignInGuard } from './internalStoreState';
import { mapUser } from './records';
import type { Store } from './storeTypes';

const ignore = () => undefined;

/**
 * Returns a function that checks whether the current player is still signed in. Call it after each `await`: a response
 * for a player who has signed out must not sign them in again.
 */
export function stillSignedInGuard(): () => boolean {
  const isSameSignIn = sameSignInGuard();
  return () => isSameSignIn() && getAccessToken() !== null;
}

/**
 * Call this when sending a request whose response contains the player's own record. The returned function applies the
 * record and returns true. It returns false if there is no record, if the player has signed out, or if the phone has
 * newer data. A balance that has changed since the request is kept.
 */
export function ownUserResponseReceiver({ getState }: Store): (record: unknown) => boolean {
  const isStillSignedIn = stillSignedInGuard();
  const isNewest = internalStoreState.me.ask();
  const { chips } = getState().user;
  return (record) => {
    if (!isRecord(record) || !isStillSignedIn() || !isNewest()) return false;
    const currentChips = getState().user.chips;
    const hasChanged = currentChips !== chips;
    getState().applyRemoteUser({ ...mapUser(record), ...(hasChanged && { chips: currentChips }) });
    if (!hasChanged) internalStoreState.balanceVersion += 1;
    // The app shows this record when it starts offline.
    saveOwnUser(record).catch(ignore);
    return true;
  };
}

/**
 * Reloads the player's own record. Resolves to false if no record arrived; the app then tries again once the service
 * responds to a later poll.
 */
export async function refreshOwnUser(store: Store): Promise<boolean> {
  const receiveRecord = ownUserResponseReceiver(store);
  const { chips } = store.getState().user;
  const answer = await api.me().catch(() => null);
  const hasChanged = store.getState().user.chips !== chips;
  const isApplied = receiveRecord(answer?.user);
  // The balance has changed during the request. Only the service knows which of the two is newer, so ask again.
  if (isApplied && hasChanged) return refreshOwnUser(store);
  const isAnswered = isRecord(answer?.user);
  if (!isAnswered) markBalanceStale();
  return isAnswered;
}

/**
 * Call this when sending a request whose response contains the new balance. The returned function applies it if the
 * same player is still signed in. If the response lacks the balance, or if that may be outdated, the function reloads
 * the player's record instead and returns a promise for that.
 */
export function balanceResponseReceiver(store: Store): (chips: unknown) => Promise<unknown> | undefined {
  const isStillSignedIn = stillSignedInGuard();
  const { balanceVersion } = internalStoreState;
  return (answer) => {
    if (!isStillSignedIn()) return;
    const chips = parseNumber(answer);
    const isNew = chips !== store.getState().user.chips;
    if (Number.isNaN(chips) || (isNew && internalStoreState.balanceVersion !== balanceVersion))
      return refreshOwnUser(store);
    internalStoreState.balanceVersion += 1;
    if (isNew) store.setState(({ user }) => ({ user: { ...user, chips } }));
  };
}
