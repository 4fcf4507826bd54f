import { isRecord, isYes, type Loose, recordsOf, textOf } from '../../lookup';
import { isOwnLine } from '../../ownLines';
import { api } from '../../service/api';
import { stillPlaying } from '../lateAnswers';
import { PendingChanges } from '../pendingChanges';
import { type ChatThread, mapUser } from '../records';
import { keepEqual } from '../sameData';
import { storeGuards } from '../storeGuards';
import type { Store } from '../storeTypes';
import { dropUnsentTo } from './unsent';

// The chats are read from several places, while the player writes, reads and deletes. Every answer comes in through here.

const deleted = new PendingChanges<Loose>(storeGuards.threads);

/**
 * Call it as the list of chats is asked for. The result lays the answer over the chats on this phone and gives the list;
 * null when a newer answer is here already or the player has left.
 */
export function expectChats({ getState, setState }: Store): (threads?: Loose[]) => ChatThread[] | null {
  const isHere = stillPlaying();
  const isNewest = storeGuards.threads.ask();
  const asked = getState().threads;
  return (answer) => {
    const listed = recordsOf(answer);
    if (!listed || !isHere() || !isNewest()) return null;
    const { threads, hasChats, blockedUserIds } = getState();
    const merged = keepEqual(mergeThreads(deleted.over(listed), threads, new Set(blockedUserIds), asked), threads);
    if (!hasChats || merged !== threads) setState({ threads: merged, hasChats: true });
    return merged;
  };
}

/** Asks for the chats. What fails changes nothing. */
export async function readChats(store: Store): Promise<void> {
  const takeChats = expectChats(store);
  const answer = await api.chats().catch(() => null);
  takeChats(answer?.threads);
}

const deletions = new Map<string, Promise<void>>();

/** Takes a chat off the player's list. It comes back with the next message, or when the service didn't take it. */
export function deleteChat({ getState, setState }: Store, { id: threadId, user: peer }: ChatThread): Promise<void> {
  setState(({ threads }) => ({ threads: threads.filter(({ id }) => id !== threadId) }));
  // What was still to go out there goes with it, also when the app is closed now.
  void dropUnsentTo(peer.id, getState().user.id);
  const telling = deleted.add((listed) => listed.filter(({ id }) => textOf(id) !== threadId), api.hideChat(threadId));
  deletions.set(peer.id, telling);
  return telling;
}

/** A chat that begins anew must not be deleted by what was asked before. */
export const whenDeleted = async (peerId: string): Promise<void> => deletions.get(peerId);

/**
 * The service's thread list laid over the one that the phone holds. Chats opened here stay in front until the service
 * lists one with the same player, and a chat in which something waits stays until its player knows what became of that;
 * blocked players disappear. `asked` is the phone's list as the question went out.
 */
export function mergeThreads(
  listed: readonly unknown[],
  current: readonly ChatThread[],
  blocked: ReadonlySet<string> = new Set(),
  asked: readonly ChatThread[] = current,
): ChatThread[] {
  const held = new Map(current.map((thread) => [thread.id, thread]));
  const before = new Map(asked.map((thread) => [thread.user.id, thread]));
  const staying = current.filter(({ keepLocal, messages }) => keepLocal || messages.some(({ waits }) => waits));
  // What was written there goes on in the service's chat with the same player.
  const writtenHere = new Map(staying.map((thread) => [thread.user.id, thread]));
  const served = listed
    .filter(isRecord)
    .map(toThread)
    .map((thread) => {
      const here = held.get(thread.id) ?? writtenHere.get(thread.user.id);
      return here ? layOver(thread, here, before.get(thread.user.id)) : thread;
    })
    .filter((thread) => !blocked.has(thread.user.id));
  const ids = new Set(served.map((thread) => thread.id));
  const peers = new Set(served.map((thread) => thread.user.id));
  const local = staying
    .filter(({ id, user }) => !ids.has(id) && !peers.has(user.id) && !blocked.has(user.id))
    // What was new there went with the chat, and what waits must not wait for its player to read it.
    .map((thread) => ({ ...thread, unread: 0 }));
  return [...local, ...served];
}

const toThread = (from: Loose): ChatThread => ({
  id: textOf(from.id),
  user: mapUser(from.user),
  lastMessage: textOf(from.lastMessage),
  unread: Number(from.unread) || 0,
  updatedAt: textOf(from.updatedAt) || new Date().toISOString(),
  messages: [],
  // Of messages that the phone has not loaded. Named all the same, so that two lists of the same chats are equal.
  version: undefined,
  lastMine: isYes(from.mine),
  lastSeen: isYes(from.seen),
});

/** The messages that the phone has loaded stay, and so does what it knows better than an answer that was under way. */
function layOver(served: ChatThread, here: ChatThread, before?: ChatThread): ChatThread {
  const { messages, version, lastMessage, lastMine, lastSeen, updatedAt } = here;
  const unread = Math.min(served.unread, here.unread);
  const last = messages.at(-1);
  const isHeard = served.lastMine && served.lastMessage === last?.text;
  const waitsHere = last !== undefined && isOwnLine(last) && served.unread === 0 && !isHeard;
  const isReadSince = before !== undefined && before.messages !== messages;
  return waitsHere || isReadSince
    ? { ...served, messages, version, unread, lastMessage, lastMine, lastSeen, updatedAt }
    : { ...served, messages, version };
}
