import { listOf } from '../lookup';
import { api } from '../service/api';
import { mayPassLater } from '../service/refusal';
import { KeptList } from './keptList';
import { stillPlaying } from './lateAnswers';
import { PendingChanges } from './pendingChanges';
import { isBot } from './records';
import { sameData } from './sameData';
import { storeGuards } from './storeGuards';
import type { Store } from './storeTypes';

const RETRY_MS = 5000;

const pending = new PendingChanges<string>(storeGuards.blocks);
/** The blocks that the service is being told of, and how each is to be. */
const wanted = new Map<string, boolean>();
/** Two players of this phone may block the same person. */
const keyOf = (userId: string) => `${storeGuards.signIns}|${userId}`;

interface Untold {
  userId: string;
  peerId: string;
  isBlocked: boolean;
}

/** Whoever has been told that somebody is blocked counts on it, also when the app is closed before the service hears. */
const untold = new KeptList<Untold>('@pavra/blocks_v1');
const untoldBut = (playerId: string, peer: string) => (all: Untold[]) =>
  all.filter(({ userId, peerId }) => userId !== playerId || peerId !== peer);

/** Goes on telling the service what an earlier run of the app could not. Call it once the blocked players are known. */
export async function resumeBlocking({ getState }: Store): Promise<void> {
  const isHere = stillPlaying();
  const left = await untold.of(getState().user.id);
  if (!isHere()) return;
  const { blockUser, unblockUser } = getState();
  for (const { peerId, isBlocked } of left)
    if (!wanted.has(keyOf(peerId))) (isBlocked ? blockUser : unblockUser)(peerId);
}

const withBlock = (ids: string[], userId: string, isBlocked: boolean) => {
  if (ids.includes(userId) === isBlocked) return ids;
  return isBlocked ? [...ids, userId] : ids.filter((id) => id !== userId);
};

/** Call it as the blocked players are asked for; the result takes the answer over. */
export function expectBlocks({ getState, setState }: Store): (ids?: string[]) => void {
  const isHere = stillPlaying();
  const isNewest = storeGuards.blocks.ask();
  return (answer) => {
    const ids = listOf(answer);
    if (!ids || !isHere() || !isNewest()) return;
    const blockedUserIds = pending.over(ids.map(String));
    if (!sameData(blockedUserIds, getState().blockedUserIds)) setState({ blockedUserIds });
  };
}

/**
 * Blocks a player or lets them in again: here at once, and at the service as soon as it can be reached. `onTold` is called
 * each time that it has heard.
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

/** One request after the other, so that the last word is the player's last. */
async function tell(me: string, userId: string, onTold: () => void): Promise<void> {
  const isHere = stillPlaying();
  const key = keyOf(userId);
  for (let told: boolean | undefined; isHere() && told !== wanted.get(key); ) {
    const now = wanted.get(key)!;
    try {
      await (now ? api.block(userId) : api.unblock(userId));
      told = now;
      if (isHere()) onTold();
    } catch (error) {
      if (!mayPassLater(error)) break;
      await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
    }
  }
  if (isHere()) void untold.change(untoldBut(me, userId));
}
