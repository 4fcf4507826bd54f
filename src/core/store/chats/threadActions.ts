import { AppAlert } from '../../alert';
import { giveBack } from '../../drafts';
import { GUEST_GATE_TITLE, GUEST_GIFT_TEXT, GUEST_MESSAGE_TEXT, isSupportPeer } from '../../guestTexts';
import { isRecord, listOf } from '../../lookup';
import { NewestAnswer } from '../../newestAnswer';
import { isOwnLine, ownLineId } from '../../ownLines';
import { api } from '../../service/api';
import { mayPassLater } from '../../service/refusal';
import { serviceTime } from '../../service/serviceTime';
import { SUPPORT_THREAD_ID, SUPPORT_USER } from '../builtIns';
import { expectBalance, refreshOwnRecord, stillPlaying } from '../lateAnswers';
import { type ChatMessage, type ChatThread, mapUser } from '../records';
import { storeGuards } from '../storeGuards';
import type { Store, ThreadActions } from '../storeTypes';
import { whenDeleted } from './chatList';
import { asPhoto, asText, mayWriteAgain, NO_THREAD } from './messagePost';
import { Outbox, type Parcel } from './outbox';
import { mergeMessages, servedMessages } from './servedMessages';
import { dropUnsent, dropUnsentTo, type Unsent, unsentMessages } from './unsent';

const isServerThread = (threadId: string) => threadId.startsWith('a:') || threadId.startsWith('c:');

/** What was written so long ago is not what its player would say now. */
const OUTDATED_MS = 3 * 86_400_000;

/** Reading tells the other side that their messages were seen: a chat with news is left to the player to read. */
const hasNews = ({ unread }: ChatThread) => unread > 0;

/** What the list of chats shows of one, as its messages have it. */
function lastOf(messages: readonly ChatMessage[]): Pick<ChatThread, 'lastMessage' | 'lastMine' | 'lastSeen'> {
  const last = messages.at(-1);
  const isMine = last?.senderId === 'me';
  return { lastMessage: last?.text ?? '', lastMine: isMine, lastSeen: isMine && last.read };
}

export function createThreadActions(store: Store): ThreadActions {
  const { getState: get, setState: set } = store;
  const changeThreads = (isMeant: (thread: ChatThread) => boolean, change: (thread: ChatThread) => ChatThread) =>
    set(({ threads }) => ({ threads: threads.map((thread) => (isMeant(thread) ? change(thread) : thread)) }));

  /** A chat is found by its player too: the service may rename it while a message is on its way. */
  const chatWith = (peerId: string, threadId: string) => (thread: ChatThread) =>
    thread.id === threadId || thread.user.id === peerId;

  /** Has the service name the chat. */
  const askForName = async (peerId: string, threadId: string): Promise<string | null> => {
    const isHere = stillPlaying();
    await whenDeleted(peerId);
    const { thread } = await api.ensureChat(peerId);
    if (!thread?.id || !isHere()) return null;
    const id = String(thread.id);
    const sent = isRecord(thread.user) ? Object.entries(thread.user).filter(([, value]) => value !== null) : [];
    // Whoever has no picture of their own must not lose the one that stands for it.
    changeThreads(chatWith(peerId, threadId), (held) => ({
      ...held,
      id,
      user: mapUser({ ...held.user, ...Object.fromEntries(sent) }),
    }));
    return id;
  };

  /** The screen, a message and the chat itself may all want the name at once. */
  const naming = new Map<string, Promise<string | null>>();
  const nameThread = (peerId: string, threadId: string): Promise<string | null> => {
    const key = `${get().user.id}|${peerId}`;
    const asked = naming.get(key) ?? askForName(peerId, threadId).finally(() => naming.delete(key));
    naming.set(key, asked);
    return asked;
  };

  /** The service's name of a chat, which it may never have heard of when it was opened here. */
  const servedName = async (peerId: string, threadId: string): Promise<string | null> => {
    const held = get().threads.find(chatWith(peerId, threadId));
    const id = held?.id ?? threadId;
    const isKnown = isServerThread(id) && !(id === SUPPORT_THREAD_ID && held?.keepLocal);
    return isKnown ? id : nameThread(peerId, id);
  };

  const outboxes = new Map<string, Outbox>();
  const outboxOf = (peerId: string, threadId: string): Outbox => {
    const held = outboxes.get(peerId);
    if (held?.isHere()) return held;
    const findThread = async () => {
      const id = await servedName(peerId, threadId);
      if (!id) throw new Error(NO_THREAD);
      return id;
    };
    const readChat = async () => {
      const thread = get().threads.find(chatWith(peerId, threadId));
      if (thread && !hasNews(thread)) await get().loadThreadMessages(thread.id);
    };
    const fresh = new Outbox(stillPlaying(), findThread, readChat);
    outboxes.set(peerId, fresh);
    return fresh;
  };
  /** Gifts that still wait in some chat have left the balance here, but not at the service. */
  const unheard = () => [...outboxes.values()].reduce((sum, box) => sum + (box.isHere() ? box.unheard : 0), 0);

  const refund = async (cost: number, isUnclear: boolean) => {
    if (cost <= 0) return;
    if (!isUnclear) get().addChips(cost);
    // A balance that came while the gift waited didn't count it, and would now be too high.
    const isKnown = await refreshOwnRecord(store);
    if (isUnclear && !isKnown) get().addChips(cost);
  };

  /** The screen of a chat and the poll of all chats read the same messages. */
  const readings = new Map<string, NewestAnswer>();
  const reading = (threadId: string) => {
    const held = readings.get(threadId) ?? new NewestAnswer();
    readings.set(threadId, held);
    return held.ask();
  };

  /** `paid` are the chips that this phone has taken for it already. */
  const parcelOf = (
    { userId, peer, message, isTakenOnce, gift, photo }: Unsent,
    threadId: string,
    paid: number,
  ): Parcel => {
    const { id, type } = message;
    const how = photo ? asPhoto(photo) : asText(message, gift);
    const isChat = chatWith(peer.id, threadId);
    const changeMessage = (change: (shown: ChatMessage) => ChatMessage[]) =>
      changeThreads(isChat, (thread) => {
        const messages = thread.messages.flatMap((shown) => (shown.id === id ? change(shown) : [shown]));
        // An answer that only the list of chats has brought so far stays the last word.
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
      isShown,
      async send(servedId) {
        const isHere = stillPlaying();
        const takeBalance = expectBalance(store);
        const { chips, text } = await how.send(servedId, id);
        if (chips !== undefined) takeBalance(Number(chips) - unheard());
        // A chat that was deleted with this message on its way would come back with it.
        if (isHere() && !get().threads.some(isChat)) await api.hideChat(servedId).catch(() => undefined);
        changeMessage(({ waits: _, ...shown }) => [{ ...shown, ...(text && { text }) }]);
      },
      giveUp(error, isUnclear) {
        void refund(paid, isUnclear);
        // Its chat has been deleted, and whoever did that waits for no word of it.
        if (!isShown()) return;
        changeMessage(() => []);
        how.refused(error);
        // Whoever takes nothing has no chat but the one that the service may list.
        if (!mayWriteAgain(error)) changeThreads(isChat, (thread) => ({ ...thread, keepLocal: false }));
        else if (!gift && !photo) void giveBack(userId, peer.id, message.text);
      },
      onGone: () => void dropUnsent(({ message }) => message.id === id),
    };
  };

  /** Shows a message at once and sends it after those before it. False when it can't be written at all. */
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
      id: ownLineId(content.type === 'image' ? 'img-' : ''),
      senderId: 'me',
      createdAt: new Date(serviceTime()).toISOString(),
      read: false,
      waits: true,
      writtenAfter: held.messages.findLast((shown) => !isOwnLine(shown))?.id,
    };
    changeThreads(chatWith(held.user.id, threadId), (thread) => {
      const messages = [...thread.messages, message];
      return { ...thread, messages, ...lastOf(messages), updatedAt: message.createdAt };
    });
    const isTakenOnce = get().threads.some(({ messages }) => messages.some(({ clientId }) => clientId !== undefined));
    const unsent: Unsent = { userId: get().user.id, peer: held.user, message, isTakenOnce, ...extras };
    void unsentMessages.change((all) => [...all, unsent]);
    outboxOf(held.user.id, threadId).add(parcelOf(unsent, threadId, extras.gift?.cost ?? 0));
    return true;
  };

  /** What the app was closed on before it had gone out stands in its chat again, and goes on from there. */
  const takeUpUnsent = async () => {
    const isHere = stillPlaying();
    // What was written before this phone heard from the service bears the phone's own date.
    const now = Math.min(serviceTime(), Date.now());
    void dropUnsent(({ message }) => now - Date.parse(message.createdAt) > OUTDATED_MS);
    const left = await unsentMessages.of(get().user.id);
    if (!isHere()) return;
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
        // Without a version the service sends the whole chat, in which one of them may stand already.
        return { ...thread, messages, version: undefined, ...(thread.unread === 0 && lastOf(messages)) };
      });
      outboxOf(peerId, threadId).takeUp(unsent.map((one) => parcelOf(one, threadId, 0)));
    }
  };
  let takenUpIn: number | null = null;

  return {
    async loadThreadMessages(threadId) {
      const isHere = stillPlaying();
      const peerId = get().threads.find(({ id }) => id === threadId)?.user.id;
      const outbox = peerId === undefined ? undefined : outboxes.get(peerId);
      const waitsFor = outbox?.waitsFor;
      const noAnswer = (error: unknown) => {
        // The chat is closed to the player for good. What waits gets the same answer, and its player a word.
        if (waitsFor && isHere() && !mayPassLater(error)) outbox?.resume(waitsFor, new Set());
        return null;
      };
      // A chat that was opened here may have got the service's name since, and then its first name leads nowhere.
      const servedId = isServerThread(threadId)
        ? threadId
        : peerId && (await servedName(peerId, threadId).catch(noAnswer));
      if (!servedId || !isHere()) return false;
      const isNewest = reading(servedId);
      const find = () => get().threads.find(({ id }) => id === servedId);
      const held = find()?.version;
      const answer = await api.chatMessages(servedId, held).catch(noAnswer);
      const thread = find();
      // Some services put the same version into every response, so any messages next to it count.
      const isUnchanged = held !== undefined && answer?.version === held && !answer.messages?.length;
      if (!isHere() || !thread) return false;
      // "Unchanged" refers to the version sent with the request, which the chat may no longer have.
      if (isUnchanged ? thread.version !== held : !listOf(answer?.messages)) return false;
      // A newer answer is here already.
      if (!isNewest()) return true;

      // The same messages keep their list, and nothing is drawn.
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
      // The gift sheet has already taken its price.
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
