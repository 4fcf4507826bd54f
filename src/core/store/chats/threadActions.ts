import { AppAlert } from '../../alert';
import { restoreDraft } from '../../drafts';
import { GUEST_GATE_TITLE, GUEST_GIFT_TEXT, GUEST_MESSAGE_TEXT, isSupportPeer } from '../../guestTexts';
import { isLocalMessage, localMessageId } from '../../localMessages';
import { isRecord, listOf } from '../../lookup';
import { ResponseGuard } from '../../responseGuard';
import { api } from '../../service/api';
import { isRetryable } from '../../service/refusal';
import { serviceTime } from '../../service/serviceTime';
import { SUPPORT_THREAD_ID, SUPPORT_USER } from '../builtIns';
import { type ChatMessage, type ChatThread, mapUser } from '../records';
import { balanceReceiver, refreshOwnUser, sessionGuard } from '../staleResponses';
import { storeGuards } from '../storeGuards';
import type { Store, ThreadActions } from '../storeTypes';
import { whenDeleted } from './chatList';
import { mayWriteAgain, NO_THREAD, photoSender, textSender } from './messageSender';
import { Outbox, type QueuedMessage } from './outbox';
import { mergeMessages, servedMessages } from './servedMessages';
import { dropUnsent, dropUnsentTo, type Unsent, unsentMessages } from './unsent';

const isServerThread = (threadId: string) => threadId.startsWith('a:') || threadId.startsWith('c:');

/** Unsent messages that are older than this are dropped: the player would hardly say the same now. */
const OUTDATED_MS = 3 * 86_400_000;

/**
 * Whether a chat has unread messages. Loading them tells the peer that they were seen, so only the player may open such
 * a chat.
 */
const hasNews = ({ unread }: ChatThread) => unread > 0;

/** Returns the fields that the list of chats shows, based on the chat's messages. */
function lastOf(messages: readonly ChatMessage[]): Pick<ChatThread, 'lastMessage' | 'lastMine' | 'lastSeen'> {
  const last = messages.at(-1);
  const isMine = last?.senderId === 'me';
  return { lastMessage: last?.text ?? '', lastMine: isMine, lastSeen: isMine && last.read };
}

export function createThreadActions(store: Store): ThreadActions {
  const { getState: get, setState: set } = store;
  const changeThreads = (isMeant: (thread: ChatThread) => boolean, change: (thread: ChatThread) => ChatThread) =>
    set(({ threads }) => ({ threads: threads.map((thread) => (isMeant(thread) ? change(thread) : thread)) }));

  /** Finds a chat by its peer too, as the service may change its id while a message is in flight. */
  const chatWith = (peerId: string, threadId: string) => (thread: ChatThread) =>
    thread.id === threadId || thread.user.id === peerId;

  /** Gets the chat's id from the service, which creates the chat if needed. */
  const askForName = async (peerId: string, threadId: string): Promise<string | null> => {
    const isStillSignedIn = sessionGuard();
    await whenDeleted(peerId);
    const { thread } = await api.ensureChat(peerId);
    if (!thread?.id || !isStillSignedIn()) return null;
    const id = String(thread.id);
    const sent = isRecord(thread.user) ? Object.entries(thread.user).filter(([, value]) => value !== null) : [];
    // The service sends null if the peer has no photo, which must not remove the portrait that the app shows instead.
    changeThreads(chatWith(peerId, threadId), (held) => ({
      ...held,
      id,
      user: mapUser({ ...held.user, ...Object.fromEntries(sent) }),
    }));
    return id;
  };

  /** Requests for chat ids in flight. The screen, a message and the chat itself may all need the id at once. */
  const naming = new Map<string, Promise<string | null>>();
  const nameThread = (peerId: string, threadId: string): Promise<string | null> => {
    const key = `${get().user.id}|${peerId}`;
    const asked = naming.get(key) ?? askForName(peerId, threadId).finally(() => naming.delete(key));
    naming.set(key, asked);
    return asked;
  };

  /**
   * Returns the service's id for a chat. If the chat was created on this phone, the service may have to create it
   * first.
   */
  const servedName = async (peerId: string, threadId: string): Promise<string | null> => {
    const held = get().threads.find(chatWith(peerId, threadId));
    const id = held?.id ?? threadId;
    const isKnown = isServerThread(id) && !(id === SUPPORT_THREAD_ID && held?.keepLocal);
    return isKnown ? id : nameThread(peerId, id);
  };

  const outboxes = new Map<string, Outbox>();
  const outboxOf = (peerId: string, threadId: string): Outbox => {
    const held = outboxes.get(peerId);
    if (held?.isStillSignedIn()) return held;
    const findThread = async () => {
      const id = await servedName(peerId, threadId);
      if (!id) throw new Error(NO_THREAD);
      return id;
    };
    const readChat = async () => {
      const thread = get().threads.find(chatWith(peerId, threadId));
      if (thread && !hasNews(thread)) await get().loadThreadMessages(thread.id);
    };
    const fresh = new Outbox(sessionGuard(), findThread, readChat);
    outboxes.set(peerId, fresh);
    return fresh;
  };
  /**
   * Returns the cost of the gifts that still wait in any chat. This phone has deducted it from the balance, but the
   * service hasn't.
   */
  const unsentCost = () =>
    [...outboxes.values()].reduce((sum, box) => sum + (box.isStillSignedIn() ? box.unsentCost : 0), 0);

  const refund = async (cost: number, isUnclear: boolean) => {
    if (cost <= 0) return;
    if (!isUnclear) get().addChips(cost);
    // A balance that arrived while the gift was waiting didn't have its price deducted, and would now be too high.
    const isKnown = await refreshOwnUser(store);
    if (isUnclear && !isKnown) get().addChips(cost);
  };

  /** Both the chat's screen and the poll of all chats load the same messages. */
  const readings = new Map<string, ResponseGuard>();
  const reading = (threadId: string) => {
    const held = readings.get(threadId) ?? new ResponseGuard();
    readings.set(threadId, held);
    return held.ask();
  };

  /** `paid` is the number of chips that this phone has already deducted for the message. */
  const toQueuedMessage = (
    { userId, peer, message, isTakenOnce, failures: earlierFailures = 0, gift, photo }: Unsent,
    threadId: string,
    paid: number,
  ): QueuedMessage => {
    const { id, type } = message;
    let failures = earlierFailures;
    const how = photo ? photoSender(photo) : textSender(message, gift);
    const isChat = chatWith(peer.id, threadId);
    const changeMessage = (change: (shown: ChatMessage) => ChatMessage[]) =>
      changeThreads(isChat, (thread) => {
        const messages = thread.messages.flatMap((shown) => (shown.id === id ? change(shown) : [shown]));
        // A reply that only the list of chats has brought so far stays the last message.
        const isLast = thread.lastMine && thread.lastMessage === message.text;
        return { ...thread, messages, ...(isLast && lastOf(messages)) };
      });
    const isShown = () =>
      get().threads.some((thread) => isChat(thread) && thread.messages.some((shown) => shown.id === id));
    return {
      id,
      isText: type !== 'gift' && type !== 'image',
      mayRepeat: isTakenOnce === true && !photo,
      paid,
      countFailure() {
        failures += 1;
        void unsentMessages.change((all) => all.map((one) => (one.message.id === id ? { ...one, failures } : one)));
        return failures;
      },
      isShown,
      async send(servedId) {
        const isStillSignedIn = sessionGuard();
        const takeBalance = balanceReceiver(store);
        const { chips, text } = await how.send(servedId, id);
        if (chips !== undefined) takeBalance(Number(chips) - unsentCost());
        // If the chat was deleted while this message was in flight, the message would bring it back.
        if (isStillSignedIn() && !get().threads.some(isChat)) await api.hideChat(servedId).catch(() => undefined);
        changeMessage(({ waits: _, ...shown }) => [{ ...shown, ...(text && { text }) }]);
      },
      giveUp(error, isUnclear) {
        void refund(paid, isUnclear);
        // The player has deleted the chat and doesn't expect to hear about it.
        if (!isShown()) return;
        changeMessage(() => []);
        how.refused(error);
        // A chat with a peer who accepts no messages stays only if the service lists it.
        if (!mayWriteAgain(error)) changeThreads(isChat, (thread) => ({ ...thread, keepLocal: false }));
        else if (!gift && !photo) void restoreDraft(userId, peer.id, message.text);
      },
      onGone: () => void dropUnsent(({ message }) => message.id === id),
    };
  };

  /**
   * Shows a message at once and sends it after the ones before it. Returns false if the player can't send it at all.
   */
  const post = (
    userId: string,
    content: Pick<ChatMessage, 'text' | 'type' | 'localUri'>,
    extras: Pick<Unsent, 'gift' | 'photo'> = {},
  ) => {
    if (get().user.isGuest && !isSupportPeer(userId)) {
      AppAlert.alert(GUEST_GATE_TITLE, content.type === 'gift' ? GUEST_GIFT_TEXT : GUEST_MESSAGE_TEXT);
      return false;
    }
    const threadId = get().ensureThread(userId);
    const held = get().threads.find(({ id }) => id === threadId);
    if (!held) return false;

    const message: ChatMessage = {
      ...content,
      id: localMessageId(content.type === 'image' ? 'img-' : ''),
      senderId: 'me',
      createdAt: new Date(serviceTime()).toISOString(),
      read: false,
      waits: true,
      writtenAfter: held.messages.findLast((shown) => !isLocalMessage(shown))?.id,
    };
    changeThreads(chatWith(held.user.id, threadId), (thread) => {
      const messages = [...thread.messages, message];
      return { ...thread, messages, ...lastOf(messages), updatedAt: message.createdAt };
    });
    const isTakenOnce = get().threads.some(({ messages }) => messages.some(({ clientId }) => clientId !== undefined));
    const unsent: Unsent = { userId: get().user.id, peer: held.user, message, isTakenOnce, ...extras };
    void unsentMessages.change((all) => [...all, unsent]);
    outboxOf(held.user.id, threadId).add(toQueuedMessage(unsent, threadId, extras.gift?.cost ?? 0));
    return true;
  };

  /** Restores the messages that an earlier run of the app left unsent to their chats, and goes on sending them. */
  const takeUpUnsent = async () => {
    const isStillSignedIn = sessionGuard();
    // Messages that were written before the service first responded have the phone's own date.
    const now = Math.min(serviceTime(), Date.now());
    void dropUnsent(({ message }) => now - Date.parse(message.createdAt) > OUTDATED_MS);
    const left = await unsentMessages.of(get().user.id);
    if (!isStillSignedIn()) return;
    for (const peerId of new Set(left.map(({ peer }) => peer.id))) {
      if (get().blockedUserIds.includes(peerId)) {
        void dropUnsentTo(peerId, get().user.id);
        continue;
      }
      const threadId = get().ensureThread(peerId, left.find(({ peer }) => peer.id === peerId)?.peer);
      const shown = get().threads.find(({ id }) => id === threadId)?.messages ?? [];
      const isShown = (lineId: string) => shown.some(({ id, shownAs }) => id === lineId || shownAs === lineId);
      const unsent = left.filter(({ peer, message }) => peer.id === peerId && !isShown(message.id));
      if (!threadId || unsent.length === 0) continue;
      changeThreads(chatWith(peerId, threadId), (thread) => {
        const messages = [...thread.messages, ...unsent.map(({ message }) => message)];
        // Without a version, the service sends the whole chat, which may already contain one of these messages.
        return { ...thread, messages, version: undefined, ...(thread.unread === 0 && lastOf(messages)) };
      });
      outboxOf(peerId, threadId).takeUp(unsent.map((one) => toQueuedMessage(one, threadId, 0)));
    }
  };
  let takenUpIn: number | null = null;

  return {
    async loadThreadMessages(threadId) {
      const isStillSignedIn = sessionGuard();
      const peerId = get().threads.find(({ id }) => id === threadId)?.user.id;
      const outbox = peerId === undefined ? undefined : outboxes.get(peerId);
      const waitsFor = outbox?.waitsFor;
      const noAnswer = (error: unknown) => {
        // The chat is closed to the player for good. Waiting messages are refused as well, and the player is told.
        if (waitsFor && isStillSignedIn() && !isRetryable(error)) outbox?.resume(waitsFor, new Set());
        return null;
      };
      // If the chat was created on this phone, the service may have given it an id since, and its first id no longer
      // works.
      const servedId = isServerThread(threadId)
        ? threadId
        : peerId && (await servedName(peerId, threadId).catch(noAnswer));
      if (!servedId || !isStillSignedIn()) return false;
      const isNewest = reading(servedId);
      const find = () => get().threads.find(({ id }) => id === servedId);
      const held = find()?.version;
      const answer = await api.chatMessages(servedId, held).catch(noAnswer);
      const thread = find();
      // Some services put the same version into every response, so any messages next to it count.
      const isUnchanged = held !== undefined && answer?.version === held && !answer.messages?.length;
      if (!isStillSignedIn() || !thread) return false;
      // "Unchanged" refers to the version sent with the request, which the chat may no longer have.
      if (isUnchanged ? thread.version !== held : !listOf(answer?.messages)) return false;
      // A newer response has already been applied.
      if (!isNewest()) return true;

      // Unchanged messages stay in the same array, which avoids a re-render.
      const messages = isUnchanged ? thread.messages : mergeMessages(servedMessages(answer), thread.messages);
      const last = lastOf(messages);
      const changes = {
        messages,
        version: answer?.version,
        unread: 0,
        ...last,
        lastMessage: last.lastMessage || thread.lastMessage,
      };
      const isNew = (Object.keys(changes) as (keyof typeof changes)[]).some((key) => thread[key] !== changes[key]);
      if (isNew) {
        changeThreads(
          ({ id }) => id === servedId,
          (before) => ({ ...before, ...changes }),
        );
      }
      if (waitsFor) outbox?.resume(waitsFor, new Set(messages.flatMap(({ shownAs }) => shownAs ?? [])));
      return true;
    },

    ensureThread(userId, known) {
      const { user, users, threads } = get();
      if (!userId || userId === user.id || userId === 'me' || userId === 'guest') return '';
      const isSupport = isSupportPeer(userId);
      const held = threads.find(
        (thread) => thread.user.id === userId || (isSupport && thread.id === SUPPORT_THREAD_ID),
      );
      if (held) return held.id;

      const peer = isSupport
        ? SUPPORT_USER
        : (users.find(({ id }) => id === userId) ?? (known?.id === userId ? known : undefined));
      if (!peer) return '';
      const thread: ChatThread = {
        id: isSupport ? SUPPORT_THREAD_ID : `th-${userId}`,
        user: peer,
        lastMessage: '',
        unread: 0,
        updatedAt: new Date().toISOString(),
        messages: [],
        lastMine: false,
        lastSeen: false,
        keepLocal: true,
      };
      set({ threads: [thread, ...threads] });
      nameThread(peer.id, thread.id)
        .then((id) => (id ? get().loadThreadMessages(id) : undefined))
        .catch(() => undefined);
      return thread.id;
    },

    sendMessage(userId, text, type = 'text', gift) {
      // The gift sheet has already deducted the price.
      if (!post(userId, { text, type }, { gift })) void refund(gift?.cost ?? 0, false);
    },

    sendPhoto(userId, photo) {
      post(userId, { text: photo.uri, type: 'image', localUri: photo.uri }, { photo });
    },

    async sendWaiting() {
      if (takenUpIn !== storeGuards.signIns) {
        takenUpIn = storeGuards.signIns;
        await takeUpUnsent();
      }
      for (const [peerId, outbox] of outboxes) {
        if (!outbox.waitsFor) continue;
        const thread = get().threads.find(({ user }) => user.id === peerId);
        if (!thread) continue;
        if (hasNews(thread)) outbox.repeat();
        else void get().loadThreadMessages(thread.id);
      }
    },
  };
}
