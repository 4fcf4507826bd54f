import { AppAlert } from '../../alert';
import { addToDraft } from '../../drafts';
import { GUEST_GATE_TITLE, GUEST_GIFT_TEXT, GUEST_MESSAGE_TEXT, isSupportPeer } from '../../guestTexts';
import { localMessageId, newestServedId } from '../../localMessages';
import { isRecord, parseList } from '../../lookup';
import { OutdatedResponseGuard } from '../../responseGuard';
import { api } from '../../service/api';
import { isRetryable } from '../../service/refusal';
import { serviceTime } from '../../service/serviceTime';
import { SUPPORT_THREAD_ID, SUPPORT_USER } from '../builtIns';
import { internalStoreState } from '../internalStoreState';
import { type ChatMessage, type ChatThread, mapUser } from '../records';
import { balanceResponseReceiver, refreshOwnUser, stillSignedInGuard } from '../staleResponses';
import type { Store, ThreadStoreActions } from '../storeTypes';
import { chatDeletedSinceGuard, refreshChats, waitForChatDeletion } from './chatList';
import { canMessagePeerLater, createPhotoSender, createTextOrGiftSender, NO_THREAD_CODE } from './messageSenders';
import { Outbox, type QueuedMessage } from './outbox';
import { reconcileMessages, toChatMessages } from './toChatMessages';
import { dropUnsent, dropUnsentTo, type UnsentMessage, unsentMessages } from './unsent';

const isServerThread = (threadId: string) => threadId.startsWith('a:') || threadId.startsWith('c:');

/** `resumeUnsent` drops messages that are older than this, because the player would hardly say the same now. */
const OUTDATED_MS = 3 * 86_400_000;

/** Returns what the list of chats shows of a chat's last message. */
function previewOf(messages: readonly ChatMessage[]): Pick<ChatThread, 'lastMessage' | 'lastMine' | 'lastSeen'> {
  const last = messages.at(-1);
  const isMine = last?.senderId === 'me';
  return { lastMessage: last?.text ?? '', lastMine: isMine, lastSeen: isMine && last.read };
}

export function createThreadActions(store: Store): ThreadStoreActions {
  const { getState: get, setState: set } = store;
  const changeThreads = (matches: (thread: ChatThread) => boolean, change: (thread: ChatThread) => ChatThread) =>
    set(({ threads }) => ({ threads: threads.map((thread) => (matches(thread) ? change(thread) : thread)) }));

  /**
   * Matches a chat by its id or by its peer. A chat that was created on this phone may get another id from the service
   * while a message is waiting.
   */
  const chatWith = (peerId: string, threadId: string) => (thread: ChatThread) =>
    thread.id === threadId || thread.user.id === peerId;

  /** Gets the chat's id from the service, which creates the chat if needed. */
  const requestThreadId = async (peerId: string, threadId: string): Promise<string | null> => {
    const isStillSignedIn = stillSignedInGuard();
    await waitForChatDeletion(peerId);
    const { thread } = await api.ensureChat(peerId);
    if (!thread?.id || !isStillSignedIn()) return null;
    const id = String(thread.id);
    // Leave out fields with null, so that they don't replace what the phone already knows about the peer.
    const receivedFields = isRecord(thread.user)
      ? Object.entries(thread.user).filter(([, value]) => value !== null)
      : [];
    changeThreads(chatWith(peerId, threadId), (held) => ({
      ...held,
      id,
      user: mapUser({ ...held.user, ...Object.fromEntries(receivedFields) }),
    }));
    return id;
  };

  /**
   * Requests in flight for chat ids. A chat's screen, its first message and `ensureThread` may all need the id at once.
   */
  const idRequests = new Map<string, Promise<string | null>>();
  const loadThreadId = (peerId: string, threadId: string): Promise<string | null> => {
    const key = `${get().user.id}|${peerId}`;
    const request = idRequests.get(key) ?? requestThreadId(peerId, threadId).finally(() => idRequests.delete(key));
    idRequests.set(key, request);
    return request;
  };

  /**
   * Returns the service's id for a chat. If the chat was created on this phone, the service may have to create it
   * first.
   */
  const serviceThreadId = async (peerId: string, threadId: string): Promise<string | null> => {
    const thread = get().threads.find(chatWith(peerId, threadId));
    const id = thread?.id ?? threadId;
    const isKnown = isServerThread(id) && !(id === SUPPORT_THREAD_ID && thread?.keepLocal);
    return isKnown ? id : loadThreadId(peerId, id);
  };

  /**
   * Lets an outbox that has stopped continue. Loading unread messages tells the peer that they were read, so the app
   * doesn't load such a chat just to send waiting messages.
   */
  const continueOutbox = async (outbox: Outbox, { id, unread }: ChatThread) => {
    if (unread > 0) outbox.repeat();
    else await get().loadThreadMessages(id);
  };

  const outboxes = new Map<string, Outbox>();
  const outboxOf = (peerId: string, threadId: string): Outbox => {
    const currentOutbox = outboxes.get(peerId);
    if (currentOutbox?.isStillSignedIn()) return currentOutbox;
    const findThread = async () => {
      const id = await serviceThreadId(peerId, threadId);
      if (!id) throw new Error(NO_THREAD_CODE);
      return id;
    };
    const readChat = async () => {
      // Load the list of chats first, because the peer may have written since the last poll.
      const threads = await refreshChats(store);
      const thread = threads?.find(chatWith(peerId, threadId));
      if (thread) await continueOutbox(newOutbox, thread);
    };
    const newOutbox = new Outbox(stillSignedInGuard(), findThread, readChat);
    outboxes.set(peerId, newOutbox);
    return newOutbox;
  };
  /**
   * Returns the chips that this phone has already deducted for gifts that wait behind other messages, in all chats. The
   * service hasn't received these gifts, so it hasn't deducted their price from the balances that it sends.
   */
  const unsentCost = () =>
    [...outboxes.values()].reduce((sum, box) => sum + (box.isStillSignedIn() ? box.unsentCost : 0), 0);

  const refund = async (cost: number, isUnclear: boolean) => {
    if (cost <= 0) return;
    if (!isUnclear) get().addChips(cost);
    // Load the balance again. If the gift may have arrived, only the service knows whether it has been paid. Otherwise,
    // the refund may have made the balance too high: the service hadn't deducted the price from the balances that it
    // sent while the gift was waiting.
    const isKnown = await refreshOwnUser(store);
    if (isUnclear && !isKnown) get().addChips(cost);
  };

  /**
   * Guards against outdated responses, by chat id. The chat's screen and the poll of all chats may request the same
   * messages at the same time.
   */
  const responseGuards = new Map<string, OutdatedResponseGuard>();
  const guardResponse = (threadId: string) => {
    const guard = responseGuards.get(threadId) ?? new OutdatedResponseGuard();
    responseGuards.set(threadId, guard);
    return guard.ask();
  };

  /** `paid` is the number of chips that this phone has already deducted for the message. */
  const toQueuedMessage = (
    { userId, peer, message, isTakenOnce, failures: earlierFailures = 0, gift, photo }: UnsentMessage,
    threadId: string,
    paid: number,
  ): QueuedMessage => {
    const { id, type } = message;
    let failures = earlierFailures;
    const sender = photo ? createPhotoSender(photo) : createTextOrGiftSender(message, gift);
    const isThisChat = chatWith(peer.id, threadId);
    const changeMessage = (change: (shown: ChatMessage) => ChatMessage[]) =>
      changeThreads(isThisChat, (thread) => {
        const messages = thread.messages.flatMap((shown) => (shown.id === id ? change(shown) : [shown]));
        // The list of chats may already show a reply that hasn't been loaded here. That reply stays the last message.
        const isLast = thread.lastMine && thread.lastMessage === message.text;
        return { ...thread, messages, ...(isLast && previewOf(messages)) };
      });
    const isShown = () =>
      get().threads.some((thread) => isThisChat(thread) && thread.messages.some((shown) => shown.id === id));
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
        const isStillSignedIn = stillSignedInGuard();
        const applyBalance = balanceResponseReceiver(store);
        const isDeletedSince = chatDeletedSinceGuard(peer.id);
        const { chips, text } = await sender.send(servedId, id);
        if (chips !== undefined) applyBalance(Number(chips) - unsentCost());
        // If the player deleted the chat while this message was in flight, the message has brought the chat back.
        // Delete it again, unless it is back in the phone's list by now, perhaps because the peer has written.
        if (isStillSignedIn() && isDeletedSince() && !get().threads.some(isThisChat))
          await api.hideChat(servedId).catch(() => undefined);
        changeMessage(({ waits: _, ...shown }) => [{ ...shown, ...(text && { text }) }]);
      },
      giveUp(error, isUnclear) {
        void refund(paid, isUnclear);
        // Say nothing if the chat no longer shows the message, usually because the player has deleted the chat.
        if (!isShown()) return;
        changeMessage(() => []);
        sender.explainRefusal(error);
        // The player can't write to this peer, so don't keep the chat if the service doesn't list it.
        if (!canMessagePeerLater(error)) changeThreads(isThisChat, (thread) => ({ ...thread, keepLocal: false }));
        else if (!gift && !photo) void addToDraft(userId, peer.id, message.text);
      },
      onGone: () => void dropUnsent(({ message }) => message.id === id),
    };
  };

  /**
   * Shows a message at once and sends it after the ones before it. Returns false if the player can't send it at all.
   */
  const postMessage = (
    userId: string,
    content: Pick<ChatMessage, 'text' | 'type' | 'localUri'>,
    extras: Pick<UnsentMessage, 'gift' | 'photo'> = {},
  ) => {
    if (get().user.isGuest && !isSupportPeer(userId)) {
      AppAlert.alert(GUEST_GATE_TITLE, content.type === 'gift' ? GUEST_GIFT_TEXT : GUEST_MESSAGE_TEXT);
      return false;
    }
    const threadId = get().ensureThread(userId);
    const chat = get().threads.find(({ id }) => id === threadId);
    if (!chat) return false;

    const message: ChatMessage = {
      ...content,
      id: localMessageId(content.type === 'image' ? 'img-' : ''),
      senderId: 'me',
      createdAt: new Date(serviceTime()).toISOString(),
      read: false,
      waits: true,
      writtenAfter: newestServedId(chat.messages),
    };
    changeThreads(chatWith(chat.user.id, threadId), (thread) => {
      const messages = [...thread.messages, message];
      return { ...thread, messages, ...previewOf(messages), updatedAt: message.createdAt };
    });
    const isTakenOnce = get().threads.some(({ messages }) => messages.some(({ clientId }) => clientId !== undefined));
    const unsent: UnsentMessage = { userId: get().user.id, peer: chat.user, message, isTakenOnce, ...extras };
    void unsentMessages.change((all) => [...all, unsent]);
    outboxOf(chat.user.id, threadId).add(toQueuedMessage(unsent, threadId, extras.gift?.cost ?? 0));
    return true;
  };

  /**
   * Restores messages that hadn't been sent when the player signed out or the app closed. They go back into their chats
   * and outboxes.
   */
  const resumeUnsent = async () => {
    const isStillSignedIn = stillSignedInGuard();
    // Use the phone's clock if it is behind the service's. Messages that were written before the service first
    // responded are dated by the phone's clock, and would otherwise seem too old.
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
      const isShown = (messageId: string) => shown.some(({ id, shownAs }) => id === messageId || shownAs === messageId);
      const unsent = left.filter(({ peer, message }) => peer.id === peerId && !isShown(message.id));
      if (!threadId || unsent.length === 0) continue;
      changeThreads(chatWith(peerId, threadId), (thread) => {
        const messages = [...thread.messages, ...unsent.map(({ message }) => message)];
        // Without a version, the service sends the whole chat, which may already contain one of these messages.
        return { ...thread, messages, version: undefined, ...(thread.unread === 0 && previewOf(messages)) };
      });
      outboxOf(peerId, threadId).addEarlier(unsent.map((one) => toQueuedMessage(one, threadId, 0)));
    }
  };
  let resumedSignIn: number | null = null;

  return {
    async loadThreadMessages(threadId) {
      const isStillSignedIn = stillSignedInGuard();
      const peerId = get().threads.find(({ id }) => id === threadId)?.user.id;
      const outbox = peerId === undefined ? undefined : outboxes.get(peerId);
      const waitsFor = outbox?.currentStop;
      const handleFailure = (error: unknown) => {
        // If the service refuses to send this chat, try to send the waiting messages anyway: it will probably refuse
        // them too, and the app then tells the player.
        if (waitsFor && isStillSignedIn() && !isRetryable(error)) outbox?.resume(waitsFor, new Set());
        return null;
      };
      // An id such as "th-u2" exists only on this phone. To load the chat, get the id that the service uses for it.
      const servedId = isServerThread(threadId)
        ? threadId
        : peerId && (await serviceThreadId(peerId, threadId).catch(handleFailure));
      if (!servedId || !isStillSignedIn()) return false;
      const isNewest = guardResponse(servedId);
      const findThread = () => get().threads.find(({ id }) => id === servedId);
      const knownVersion = findThread()?.version;
      const answer = await api.chatMessages(servedId, knownVersion).catch(handleFailure);
      const thread = findThread();
      // Some services send the same version with every response. So only a response without messages means that the
      // chat is unchanged.
      const isUnchanged = knownVersion !== undefined && answer?.version === knownVersion && !answer.messages?.length;
      if (!isStillSignedIn() || !thread) return false;
      // An "unchanged" response has no messages, so it doesn't help if the chat's version has changed since the
      // request.
      if (isUnchanged ? thread.version !== knownVersion : !parseList(answer?.messages)) return false;
      // A newer response has already been applied.
      if (!isNewest()) return true;

      // If no message has changed, the array stays the same, which avoids a re-render.
      const messages = isUnchanged ? thread.messages : reconcileMessages(toChatMessages(answer), thread.messages);
      const last = previewOf(messages);
      const changes = {
        messages,
        version: answer?.version,
        unread: 0,
        ...last,
        lastMessage: last.lastMessage || thread.lastMessage,
      };
      const hasChanged = (Object.keys(changes) as (keyof typeof changes)[]).some((key) => thread[key] !== changes[key]);
      if (hasChanged) {
        changeThreads(
          ({ id }) => id === servedId,
          (before) => ({ ...before, ...changes }),
        );
      }
      if (waitsFor) outbox?.resume(waitsFor, new Set(messages.flatMap(({ shownAs }) => shownAs ?? [])));
      return true;
    },

    ensureThread(userId, knownPeer) {
      const { user, users, threads } = get();
      if (!userId || userId === user.id || userId === 'me' || userId === 'guest') return '';
      const isSupport = isSupportPeer(userId);
      const currentThread = threads.find(
        (thread) => thread.user.id === userId || (isSupport && thread.id === SUPPORT_THREAD_ID),
      );
      if (currentThread) return currentThread.id;

      const peer = isSupport
        ? SUPPORT_USER
        : (users.find(({ id }) => id === userId) ?? (knownPeer?.id === userId ? knownPeer : undefined));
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
      loadThreadId(peer.id, thread.id)
        .then((id) => (id ? get().loadThreadMessages(id) : undefined))
        .catch(() => undefined);
      return thread.id;
    },

    sendMessage(userId, text, type = 'text', gift) {
      // If the gift can't be sent, refund the price, which `giveGift` has already deducted.
      if (!postMessage(userId, { text, type }, { gift })) void refund(gift?.cost ?? 0, false);
    },

    sendPhoto(userId, photo) {
      postMessage(userId, { text: photo.uri, type: 'image', localUri: photo.uri }, { photo });
    },

    async sendWaiting() {
      if (resumedSignIn !== internalStoreState.signIns) {
        resumedSignIn = internalStoreState.signIns;
        await resumeUnsent();
      }
      for (const [peerId, outbox] of outboxes) {
        if (!outbox.currentStop) continue;
        const thread = get().threads.find(({ user }) => user.id === peerId);
        if (thread) void continueOutbox(outbox, thread);
      }
    },
  };
}
