import { listOf } from '../lookup';
import { api } from '../service/api';
import { isRetryable } from '../service/refusal';
import { PendingChanges } from './pendingChanges';
import { PersistedList } from './persistedList';
import { isBot } from './records';
import { sameData } from './sameData';
import { sessionGuard } from './staleResponses';
import { storeGuards } from './storeGuards';
import type { Store } from './storeTypes';

const RETRY_MS = 5000;

const pending = new PendingChanges<string>(storeGuards.blocks);
/** Whether a player should end up blocked, for each change that is being sent to the service. */
const wanted = new Map<string, boolean>();
/** Includes the sign-in, as two players of this phone may block the same person. */
const keyOf = (userId: string) => `${storeGuards.signIns}|${userId}`;

interface Untold {
  userId: string;
  peerId: string;
  isBlocked: boolean;
}

/**
 * Stored, because players rely on a block that the app has shown them, even if it closes before the service is
 * notified.
 */
const untold = new PersistedList<Untold>('@pavra/blocks_v1');
const untoldBut = (playerId: string, peer: string) => (all: Untold[]) =>
  all.filter(({ userId, peerId }) => userId !== playerId || peerId !== peer);

/**
 * Sends the blocks and unblocks that an earlier run of the app couldn't. Call it once the blocked players are known.
 */
export async function resumeBlocking({ getState }: Store): Promise<void> {
  const isStillSignedIn = sessionGuard();
  const left = await untold.of(getState().user.id);
  if (!isStillSignedIn()) return;
  const { blockUser, unblockUser } = getState();
  for (const { peerId, isBlocked } of left)
    if (!wanted.has(keyOf(peerId))) (isBlocked ? blockUser : unblockUser)(peerId);
}

const withBlock = (ids: string[], userId: string, isBlocked: boolean) => {
  if (ids.includes(userId) === isBlocked) return ids;
  return isBlocked ? [...ids, userId] : ids.filter((id) => id !== userId);
};

/** Call this when requesting the blocked players. The returned function applies the response. */
export function blocksReceiver({ getState, setState }: Store): (ids?: string[]) => void {
  const isStillSignedIn = sessionGuard();
  const isNewest = storeGuards.blocks.ask();
  return (answer) => {
    const ids = listOf(answer);
    if (!ids || !isStillSignedIn() || !isNewest()) return;
    const blockedUserIds = pending.over(ids.map(String));
    if (!sameData(blockedUserIds, getState().blockedUserIds)) setState({ blockedUserIds });
  };
}

/**
 * Blocks or unblocks a player: on this phone at once, at the service as soon as it can be reached. `onTold` is called
 * each time the service has confirmed a change.
 */
export function setBlocked(
  { getState, setState }: Store,
  userId: string,
  isBlocked: boolean,
  onTold: () => void,
): void {
  setState(({ blockedUserIds }) => ({ blockedUserIds: withBlock(blockedUserIds, userId, isBlocked) }));
  if (isBot({ id: userId })) return;
  const key = keyOf(userId);
  const isTold = wanted.has(key);
  wanted.set(key, isBlocked);
  const me = getState().user.id;
  void untold.change((all) => [...untoldBut(me, userId)(all), { userId: me, peerId: userId, isBlocked }]);
  if (isTold) return;
  const change = (ids: string[]) => withBlock(ids, userId, wanted.get(key) ?? isBlocked);
  void pending.add(change, tell(me, userId, onTold)).finally(() => wanted.delete(key));
}

/** Sends one request at a time, which makes the player's last choice the last one to arrive. */
async function tell(me: string, userId: string, onTold: () => void): Promise<void> {
  const isStillSignedIn = sessionGuard();
  const key = keyOf(userId);
  for (let told: boolean | undefined; isStillSignedIn() && told !== wanted.get(key); ) {
    const now = wanted.get(key)!;
    try {
      await (now ? api.block(userId) : api.unblock(userId));
      told = now;
      if (isStillSignedIn()) onTold();
    } catch (error) {
      if (!isRetryable(error)) break;
      await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
    }
  }
  if (isStillSignedIn()) void untold.change(untoldBut(me, userId));
}
