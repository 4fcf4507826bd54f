import { isLocalMessage, newestServedId } from '../../localMessages';
import { isRecord, isTrueOrOne, parseRecords, toStringOrDefault, type UncheckedRecord } from '../../lookup';
import { api } from '../../service/api';
import { internalStoreState } from '../internalStoreState';
import { PendingChanges } from '../pendingChanges';
import { type ChatThread, mapUser } from '../records';
import { reuseUnchanged } from '../sameData';
import { stillSignedInGuard } from '../staleResponses';
import type { Store } from '../storeTypes';
import { dropUnsentTo } from './unsent';

// Several places request the list of chats while the player writes, reads and deletes. All of them apply the response
// with `chatsResponseReceiver`.

const pendingDeletions = new PendingChanges<UncheckedRecord>(internalStoreState.threads);

/**
 * Call this when requesting the list of chats. The returned function merges the response into the chats on this phone
 * and returns the new list. It returns null if the response has no list or is outdated, or if the player has signed
 * out.
 */
export function chatsResponseReceiver({
  getState,
  setState,
}: Store): (threads?: UncheckedRecord[]) => ChatThread[] | null {
  const isStillSignedIn = stillSignedInGuard();
  const isNewest = internalStoreState.threads.ask();
  const threadsAtRequest = getState().threads;
  return (answer) => {
    const listed = parseRecords(answer);
    if (!listed || !isStillSignedIn() || !isNewest()) return null;
    const { threads, hasChats, blockedUserIds } = getState();
    const merged = reuseUnchanged(
      mergeThreads(pendingDeletions.applyTo(listed), threads, new Set(blockedUserIds), threadsAtRequest),
      threads,
    );
    if (!hasChats || merged !== threads) setState({ threads: merged, hasChats: true });
    return merged;
  };
}

/** Reloads the list of chats and returns it. If that fails, nothing changes, and the function returns null. */
export async function refreshChats(store: Store): Promise<ChatThread[] | null> {
  const receiveChats = chatsResponseReceiver(store);
  const answer = await api.chats().catch(() => null);
  return receiveChats(answer?.threads);
}

const deletions = new Map<string, Promise<void>>();

/**
 * Removes a chat from the player's list. The chat comes back with the next message, or if the service didn't delete it.
 */
export function deleteChat({ getState, setState }: Store, { id: threadId, user: peer }: ChatThread): Promise<void> {
  setState(({ threads }) => ({ threads: threads.filter(({ id }) => id !== threadId) }));
  // Also delete the chat's unsent messages from the phone's storage, or the next start of the app would send them.
  void dropUnsentTo(peer.id, getState().user.id);
  const deletion = pendingDeletions.add(
    (listed) => listed.filter(({ id }) => toStringOrDefault(id) !== threadId),
    api.hideChat(threadId),
  );
  deletions.set(peer.id, deletion);
  return deletion;
}

/**
 * Resolves once the last call of `deleteChat` for this peer has succeeded or failed. Wait for this before creating a
 * new chat with them, or the old deletion could remove it.
 */
export const waitForChatDeletion = async (peerId: string): Promise<void> => deletions.get(peerId);

/** Returns a function that checks whether the player has deleted their chat with this peer since this call. */
export function chatDeletedSinceGuard(peerId: string): () => boolean {
  const lastDeletion = deletions.get(peerId);
  return () => deletions.get(peerId) !== lastDeletion;
}

/**
 * Merges the service's list of chats with the phone's list, `current`. A chat with `keepLocal` stays on top until the
 * service lists one with the same peer. A chat with unsent messages stays until the player knows what became of them.
 * Chats with blocked players are left out. `threadsAtRequest` is the phone's list when the request was sent.
 */
export function mergeThreads(
  listed: readonly unknown[],
  current: readonly ChatThread[],
  blocked: ReadonlySet<string> = new Set(),
  threadsAtRequest: readonly ChatThread[] = current,
): ChatThread[] {
  const currentById = new Map(current.map((thread) => [thread.id, thread]));
  const atRequestByPeer = new Map(threadsAtRequest.map((thread) => [thread.user.id, thread]));
  const stayingThreads = current.filter(({ keepLocal, messages }) => keepLocal || messages.some(({ waits }) => waits));
  // Messages from these chats move to the service's chat with the same peer.
  const stayingByPeer = new Map(stayingThreads.map((thread) => [thread.user.id, thread]));
  const served = listed
    .filter(isRecord)
    .map(toThread)
    .map((thread) => {
      const phoneThread = currentById.get(thread.id) ?? stayingByPeer.get(thread.user.id);
      return phoneThread ? mergeThread(thread, phoneThread, atRequestByPeer.get(thread.user.id)) : thread;
    })
    .filter((thread) => !blocked.has(thread.user.id));
  const ids = new Set(served.map((thread) => thread.id));
  const peers = new Set(served.map((thread) => thread.user.id));
  const local = stayingThreads
    .filter(({ id, user }) => !ids.has(id) && !peers.has(user.id) && !blocked.has(user.id))
    // A chat that the service doesn't list counts as read, because unread messages can hold up unsent ones.
    .map((thread) => ({ ...thread, unread: 0 }));
  return [...local, ...served];
}

const toThread = (from: UncheckedRecord): ChatThread => ({
  id: toStringOrDefault(from.id),
  user: mapUser(from.user),
  lastMessage: toStringOrDefault(from.lastMessage),
  unread: Number(from.unread) || 0,
  updatedAt: toStringOrDefault(from.updatedAt) || new Date().toISOString(),
  messages: [],
  // Set this field even though it has no value yet. `mergeThread` always sets it, and `sameData` would take a missing
  // field for a change.
  version: undefined,
  lastMine: isTrueOrOne(from.mine),
  lastSeen: isTrueOrOne(from.seen),
});

/**
 * Merges a chat of the service with the one on this phone. Loaded messages stay. If the phone's chat is newer than the
 * response, its last message stays too.
 */
function mergeThread(served: ChatThread, phoneThread: ChatThread, threadAtRequest?: ChatThread): ChatThread {
  const { messages, version, lastMessage, lastMine, lastSeen, updatedAt } = phoneThread;
  const unread = Math.min(served.unread, phoneThread.unread);
  const last = messages.at(-1);
  const hasArrived = served.lastMine && served.lastMessage === last?.text;
  const isNewerHere = last !== undefined && isLocalMessage(last) && served.unread === 0 && !hasArrived;
  // Loading new messages marks the chat as read. Writing one doesn't.
  const hasLoadedSince =
    threadAtRequest !== undefined && newestServedId(threadAtRequest.messages) !== newestServedId(messages);
  return isNewerHere || hasLoadedSince
    ? { ...served, messages, version, unread, lastMessage, lastMine, lastSeen, updatedAt }
    : { ...served, messages, version };
}
