import { api } from '../service/api';
import { changeGuard } from '../service/http';
import { lowPriority } from '../service/lowPriority';
import { blocksReceiver } from '../store/blocking';
import { hasTable } from '../store/currentGame';
import { ownUserReceiver, sessionGuard } from '../store/staleResponses';
import type { Store } from '../store/storeTypes';
import { applyServedPrefs } from './bootstrap';

/**
 * Fetches changes that weren't made on this phone. On another one, the player may have bought, paid, blocked someone,
 * or changed their name or a setting. Memberships also expire. Anything that fails is fetched next time.
 */
export async function syncFromOtherPhones(store: Store): Promise<void> {
  // The result of a match is reported at its table, once the player has seen the end.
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
  // Changes made on this phone since the requests get their own responses, which may come with a prize to show first.
  if (isUntouched() && receiveRecord(me?.user)) await applyServedPrefs(store, isStillSignedIn, me!.user!);
}
