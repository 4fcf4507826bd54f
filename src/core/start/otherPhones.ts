import { api } from '../service/api';
import { changeGuard } from '../service/http';
import { lowPriority } from '../service/lowPriority';
import { blocksReceiver } from '../store/blocking';
import { hasTable } from '../store/currentGame';
import { ownUserReceiver, sessionGuard } from '../store/staleResponses';
import type { Store } from '../store/storeTypes';
import { applyServedPrefs } from './bootstrap';

/**
 * Fetches changes that weren't made on this phone. On another phone, the player may have bought something, spent chips,
 * blocked somebody, or changed their name or a setting. Their membership may also have expired. Data that can't be
 * fetched now is fetched next time.
 */
export async function syncFromOtherPhones(store: Store): Promise<void> {
  // Fetch nothing at a table. The result of a match must not show in the player's record before they have seen the end.
  if (hasTable(store.getState().game)) return;
  const isStillSignedIn = sessionGuard();
  const applyBlocks = blocksReceiver(store);
  const receiveRecord = ownUserReceiver(store);
  const isUntouched = changeGuard();
  const noAnswer = () => null;
  const [blocks, me] = await Promise.all([
    lowPriority(api.blocks).catch(noAnswer),
    lowPriority(api.me).catch(noAnswer),
  ]);
  applyBlocks(blocks?.ids);
  // If the player has changed something on this phone since, leave the record to the response to that change. The app
  // may have to show a prize before it updates the balance.
  if (isUntouched() && receiveRecord(me?.user)) await applyServedPrefs(store, isStillSignedIn, me!.user!);
}
