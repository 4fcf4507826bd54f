import { parseList } from '../lookup';
import { api } from '../service/api';
import { isRetryable } from '../service/refusal';
import { internalStoreState } from './internalStoreState';
import { PendingChanges } from './pendingChanges';
import { PersistedList } from './persistedList';
import { isBot } from './records';
import { sameData } from './sameData';
import { stillSignedInGuard } from './staleResponses';
import type { Store } from './storeTypes';

const RETRY_MS = 5000;

const pendingBlocks = new PendingChanges<string>(internalStoreState.blocks);
/** The last choice for each player whose block or unblock is being sent. True means that they should be blocked. */
const choices = new Map<string, boolean>();
/** The key includes the sign-in, because two players of this phone may block the same person. */
const keyOf = (userId: string) => `${internalStoreState.signIns}|${userId}`;

interface UnconfirmedBlock {
  userId: string;
  peerId: string;
  isBlocked: boolean;
}

/**
 * Blocks and unblocks that the service hasn't confirmed yet. They are stored, so that the app can still send them after
 * a restart.
 */
const unconfirmedBlocks = new PersistedList<UnconfirmedBlock>('@pavra/blocks_v1');
const withoutPeer = (playerId: string, peer: string) => (all: UnconfirmedBlock[]) =>
  all.filter(({ userId, peerId }) => userId !== playerId || peerId !== peer);

/**
 * Sends the player's blocks and unblocks that were still unconfirmed when they signed out or the app closed. Call this
 * once the request for the blocked players is over.
 */
export async function sendPendingPlayerBlocks({ getState }: Store): Promise<void> {
  const isStillSignedIn = stillSignedInGuard();
  const left = await unconfirmedBlocks.of(getState().user.id);
  if (!isStillSignedIn()) return;
  const { blockUser, unblockUser } = getState();
  for (const { peerId, isBlocked } of left)
    if (!choices.has(keyOf(peerId))) (isBlocked ? blockUser : unblockUser)(peerId);
}

const withBlock = (ids: string[], userId: string, isBlocked: boolean) => {
  if (ids.includes(userId) === isBlocked) return ids;
  return isBlocked ? [...ids, userId] : ids.filter((id) => id !== userId);
};

/** Call this when requesting the blocked players. The returned function applies the response. */
export function blockedPlayersResponseReceiver({ getState, setState }: Store): (ids?: string[]) => void {
  const isStillSignedIn = stillSignedInGuard();
  const isNewest = internalStoreState.blocks.ask();
  return (answer) => {
    const ids = parseList(answer);
    if (!ids || !isStillSignedIn() || !isNewest()) return;
    const blockedUserIds = pendingBlocks.applyTo(ids.map(String));
    if (!sameData(blockedUserIds, getState().blockedUserIds)) setState({ blockedUserIds });
  };
}

/**
 * Blocks or unblocks a player: on this phone at once, at the service as soon as it can be reached. Bots are blocked
 * only on this phone, until it next loads the blocked players. Calls `onConfirmed` each time the service has confirmed
 * a change, but not after a sign-out. If an earlier change for the same player is still being sent, the `onConfirmed`
 * of that earlier call is called instead.
 */
export function setBlocked(
  { getState, setState }: Store,
  userId: string,
  isBlocked: boolean,
  onConfirmed: () => void,
): void {
  setState(({ blockedUserIds }) => ({ blockedUserIds: withBlock(blockedUserIds, userId, isBlocked) }));
  if (isBot({ id: userId })) return;
  const key = keyOf(userId);
  const isBeingSent = choices.has(key);
  choices.set(key, isBlocked);
  const me = getState().user.id;
  void unconfirmedBlocks.change((all) => [...withoutPeer(me, userId)(all), { userId: me, peerId: userId, isBlocked }]);
  if (isBeingSent) return;
  const change = (ids: string[]) => withBlock(ids, userId, choices.get(key) ?? isBlocked);
  void pendingBlocks.add(change, sendChoice(me, userId, onConfirmed)).finally(() => choices.delete(key));
}

/**
 * Sends the player's choice. If they change it during the request, the new choice waits for the response, so that it
 * arrives last.
 */
async function sendChoice(me: string, userId: string, onConfirmed: () => void): Promise<void> {
  const isStillSignedIn = stillSignedInGuard();
  const key = keyOf(userId);
  for (let confirmed: boolean | undefined; isStillSignedIn() && confirmed !== choices.get(key); ) {
    const choice = choices.get(key)!;
    try {
      await (choice ? api.block(userId) : api.unblock(userId));
      confirmed = choice;
      if (isStillSignedIn()) onConfirmed();
    } catch (error) {
      if (!isRetryable(error)) break;
      await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
    }
  }
  if (isStillSignedIn()) void unconfirmedBlocks.change(withoutPeer(me, userId));
}
