import { api } from '../service/api';
import { noOwnChangeSinceGuard } from '../service/http';
import { sendLowPriority } from '../service/sendLowPriority';
import { blockedPlayersResponseReceiver } from '../store/blocking';
import { isMatchOrResultsOpen } from '../store/currentGame';
import { ownUserResponseReceiver, stillSignedInGuard } from '../store/staleResponses';
import type { Store } from '../store/storeTypes';
import { applyServedPrefs } from './bootstrap';

/**
 * Fetches changes that weren't made on this phone. On another phone, the player may have bought something, spent chips,
 * blocked somebody, or changed their name or a setting. Their membership may also have expired. Data that can't be
 * fetched now is fetched next time.
 */
export async function syncFromOtherPhones(store: Store): Promise<void> {
  // Fetch nothing while a match or its results are open. The result must not show in the player's record before they
  // have seen the end.
  if (isMatchOrResultsOpen(store.getState().game)) return;
  const isStillSignedIn = stillSignedInGuard();
  const applyBlocks = blockedPlayersResponseReceiver(store);
  const receiveRecord = ownUserResponseReceiver(store);
  const isUntouched = noOwnChangeSinceGuard();
  const noAnswer = () => null;
  const [blocks, me] = await Promise.all([
    sendLowPriority(api.blocks).catch(noAnswer),
    sendLowPriority(api.me).catch(noAnswer),
  ]);
  applyBlocks(blocks?.ids);
  // Ignore the record if this phone was sending a change at the same time. The record may lack that change, or already
  // include a prize that the app hasn't shown yet.
  if (isUntouched() && receiveRecord(me?.user)) await applyServedPrefs(store, isStillSignedIn, me!.user!);
}
