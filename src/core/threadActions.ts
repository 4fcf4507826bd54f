/*
 * Keeps the player's chats in the store and in step with the service. A chat opens under a local
 * id and a message shows under a local one; the service's answers later replace both. Because a
 * chat can be renamed while requests are running, it is looked up by its player as well as by its
 * id. Refused messages are taken back, and gifts are also refunded. Answers that come after the
 * player has gone are dropped.
 */
import { GUEST_GATE_TITLE, GUEST_GIFT_TEXT, GUEST_MESSAGE_TEXT, isSupportPeer } from '../account/guestTexts';
import { AppAlert } from '../ui/alert';
import { api, type ServiceMessage } from './api';
import { SUPPORT_THREAD_ID, SUPPORT_USER, SUPPORT_USER_ID } from './builtIns';
import { stillPlaying } from './generalActions';
import { isRecord } from './lookup';
import type { ChatMessage, ChatThread, User } from './records';
import type { AppGet, AppSet, SentGift, ThreadActions } from './storeTypes';

/** Only messages that this phone shows ahead of the service have such an id. */
const LOCAL_MESSAGE = 'msg-';
/**
 * Ids without one of these prefixes, such as `th-u2`, are local, and the service has to name the
 * chat before anything is sent to it.
 */
const isServerThread = (threadId: string) => threadId.startsWith('a:') || threadId.startsWith('c:');

const NOT_SENT = 'Mesaj gönderilemedi';
const OUT_OF_REACH = 'Bu kullanıcıya şu an ulaşılamıyor.';

/**
 * `failed` stands for whatever is not a clear refusal. It alone leaves a text message in the chat.
 */
type Refusal = 'chips' | 'guest' | 'consent' | 'blocked' | 'failed';

function refusalOf(error: unknown): Refusal {
  const { message, code, status } = isRecord(error) ? error : {};
  const text = String(message || code || '');
  if (status === 422 && text.includes('chips')) return 'chips';
  if (status === 403 && text.includes('guest')) return 'guest';
  // A 403 is a refusal whatever its text says, and other statuses are one if they mention
  // `blocked`. So a 400 `blocked` gives `blocked`, a 500 `oops` gives `failed`, and a 403 with an
  // unknown text gives `blocked`.
  if (status !== 403 && !text.includes('blocked')) return 'failed';
  return text.includes('consent_required') ? 'consent' : 'blocked';
}

/**
 * Unlike text messages, gifts need a sentence for each refusal, because the player has paid and
 * gets the chips back.
 */
const GIFT_TEXTS: Record<Refusal, string> = {
  chips: 'Bakiyen bu hediye için yetmiyor.',
  guest: 'Hediye göndermek için Google ya da Facebook ile giriş yap.',
  consent: OUT_OF_REACH,
  blocked: OUT_OF_REACH,
  failed: 'Bağlantı sorunu oldu, çipin iade edildi. Tekrar dene.',
};

/**
 * `chips` and `failed` pass without a notice.
 */
function explainMessage(refusal: Refusal): void {
  if (refusal === 'guest') AppAlert.alert(GUEST_GATE_TITLE, GUEST_MESSAGE_TEXT);
  if (refusal === 'blocked') AppAlert.alert(NOT_SENT, OUT_OF_REACH);
  if (refusal === 'consent') {
    AppAlert.alert(NOT_SENT, 'Mesaj göndermek için önce yaşını doğrulayıp sözleşmeleri onaylamalısın.');
  }
}

/**
 * Ids become strings, since messages are compared with `===`. The read mark is accepted under
 * either name, as true or, for `is_read`, as 1.
 */
const toMessage = ({ id, senderId, text, createdAt, type, read, is_read }: ServiceMessage): ChatMessage => ({
  id: String(id),
  senderId: String(senderId),
  text: String(text ?? ''),
  createdAt,
  type: type || 'text',
  read: read === true || is_read === true || is_read === 1,
});

/**
 * The type is part of the key, so that a gift called `Kahve` doesn't stand for a text message of
 * the same words.
 */
const contentOf = (message: ChatMessage) => `${message.type || 'text'}|${message.text}`;

/**
 * The service's messages, then those that it doesn't have yet. Each message of the player's that is new in its list stands
 * for one shown here; an older one of the same text must not take a new one away.
 */
export function mergeMessages(served: ChatMessage[], shown: ChatMessage[]): ChatMessage[] {
  const arrived = new Map<string, number>();
  // Ids already shown were matched with their local copies on an earlier read and must not count
  // again.
  const known = new Set(shown.map(({ id }) => id));
  for (const message of served) {
    if (message.senderId !== 'me' || known.has(message.id)) continue;
    const content = contentOf(message);
    arrived.set(content, (arrived.get(content) ?? 0) + 1);
  }
  // Example: `msg-1` and `msg-2` both say `hey`, and the service newly lists one `hey`. The count
  // of 1 drops `msg-1` and falls to 0, so `msg-2` stays. Shown messages with service ids are
  // dropped here, as `served` replaces them.
  const waiting = shown.filter((message) => {
    if (!message.id.startsWith(LOCAL_MESSAGE)) return false;
    const count = arrived.get(contentOf(message)) ?? 0;
    arrived.set(contentOf(message), count - 1);
    return count <= 0;
  });
  return [...served, ...waiting];
}

/**
 * The equal length, tested first, guarantees that `b[place]` exists.
 */
const sameMessages = (a: ChatMessage[], b: ChatMessage[]) =>
  a.length === b.length &&
  a.every((message, place) => {
    const other = b[place];
    return (
      message.id === other.id &&
      message.text === other.text &&
      message.read === other.read &&
      message.type === other.type &&
      message.senderId === other.senderId &&
      message.createdAt === other.createdAt
    );
  });

let lastMessage = 0;

/** The time in milliseconds, moved on when two messages fall into the same one: a refusal takes back only its own. */
function messageId(): string {
  // Two messages in millisecond 5000 get 5000 and 5001. The number grows even if the clock is set
  // back.
  lastMessage = Math.max(Date.now(), lastMessage + 1);
  return `${LOCAL_MESSAGE}${lastMessage}`;
}

export function createThreadActions(set: AppSet, get: AppGet): ThreadActions {
  // Chats that are not meant keep their object, so comparisons by identity still hold for them.
  const changeThreads = (isMeant: (thread: ChatThread) => boolean, change: (thread: ChatThread) => ChatThread) =>
    set(({ threads }) => ({ threads: threads.map((thread) => (isMeant(thread) ? change(thread) : thread)) }));

  /** A chat is found by its player too: the service may rename it while a message is on its way. */
  const chatWith = (peerId: string, threadId: string) => (thread: ChatThread) =>
    thread.id === threadId || thread.user.id === peerId;

  /** Has the service name the chat. */
  const nameThread = async (peerId: string, threadId: string): Promise<string | null> => {
    // Returns null if the service names no chat or the player has gone meanwhile; `sendMessage`
    // tells the two apart by asking its own guard first.
    const here = stillPlaying(get);
    const { thread } = await api.ensureChat(peerId);
    if (!thread?.id || !here()) return null;
    const id = String(thread.id);
    // Null fields are left out, as they would overwrite what the store knows about the player when
    // the two records are joined.
    const sent = isRecord(thread.user) ? Object.entries(thread.user).filter(([, value]) => value !== null) : [];
    const peer: Partial<User> = Object.fromEntries(sent);
    changeThreads(chatWith(peerId, threadId), (held) => ({
      ...held,
      id,
      user: { ...held.user, ...peer, id: peer.id ? String(peer.id) : held.user.id },
    }));
    return id;
  };

  return {
    // Reads a chat and merges the answer into what is shown. A failed read changes nothing and
    // raises no error.
    async loadThreadMessages(threadId) {
      const here = stillPlaying(get);
      const answer = await api.chatMessages(threadId).catch(() => null);
      if (!Array.isArray(answer?.messages) || !here()) return;
      const served = answer.messages.filter(isRecord).map((message) => toMessage(message as unknown as ServiceMessage));
      // Looked up after the wait, so that messages written in the meantime are part of the merge.
      const thread = get().threads.find(({ id }) => id === threadId);
      if (!thread) return;

      const merged = mergeMessages(served, thread.messages);
      // An open chat is read every few seconds; the same messages keep their list, and nothing is drawn.
      const messages = sameMessages(merged, thread.messages) ? thread.messages : merged;
      const last = messages.at(-1);
      const isMine = last?.senderId === 'me';
      // Reading a chat clears its unread count. An empty last text, or an empty list, keeps the
      // preview line as it was.
      const changes = {
        messages,
        unread: 0,
        lastMessage: last?.text || thread.lastMessage,
        lastMine: isMine,
        lastSeen: isMine && last.read,
      };
      // Compares by identity, which works for `messages` because an unchanged list was kept above.
      const isNew = (Object.keys(changes) as (keyof typeof changes)[]).some((key) => thread[key] !== changes[key]);
      if (isNew) {
        changeThreads(
          ({ id }) => id === threadId,
          (held) => ({ ...held, ...changes }),
        );
      }
    },

    // Returns the id of the chat with a player and opens one if needed. An empty string means that
    // no chat can be had, and callers must check for it.
    ensureThread(userId, known) {
      const { user, users, threads } = get();
      if (!userId || userId === user.id || userId === 'me' || userId === 'guest') return '';
      const isSupport = isSupportPeer(userId);
      const held = threads.find(
        (thread) => thread.user.id === userId || (isSupport && thread.id === SUPPORT_THREAD_ID),
      );
      if (held) return held.id;

      // `known` helps with players outside the store's list, but counts only if its id is the one
      // asked for.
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
      // The chat has to be in the store before `nameThread` runs, which renames the entry it finds
      // there. The caller receives the local id, and the messages are loaded under the new one.
      set({ threads: [thread, ...threads] });
      nameThread(peer.id, thread.id)
        .then((id) => (id ? get().loadThreadMessages(id) : undefined))
        .catch(() => undefined);
      return thread.id;
    },

    // Shows the message first and delivers it in the background. A gift's price must already be
    // paid, so each early return refunds it.
    sendMessage(userId, text, type = 'text', gift) {
      // Whoever offers the gift has already taken its price.
      const refund = (paid?: SentGift) => paid && get().addChips(paid.cost);
      if (get().user.isGuest && !isSupportPeer(userId)) {
        refund(gift);
        AppAlert.alert(GUEST_GATE_TITLE, gift ? GUEST_GIFT_TEXT : GUEST_MESSAGE_TEXT);
        return;
      }
      const threadId = get().ensureThread(userId);
      if (!threadId) {
        refund(gift);
        return;
      }

      // The support chat may be addressed by more than one id, but the service is asked for it by
      // this one.
      const peerId = isSupportPeer(userId) ? SUPPORT_USER_ID : userId;
      const isChat = chatWith(peerId, threadId);
      const message: ChatMessage = {
        id: messageId(),
        senderId: 'me',
        text,
        createdAt: new Date().toISOString(),
        type,
        read: false,
      };
      // This uses `isChat` rather than the id alone, as do the later changes, because the chat may
      // have a new name by then.
      changeThreads(isChat, (thread) => ({
        ...thread,
        messages: [...thread.messages, message],
        lastMessage: text,
        lastMine: true,
        lastSeen: false,
        updatedAt: message.createdAt,
      }));
      const takeBack = () =>
        changeThreads(isChat, (thread) => ({
          ...thread,
          messages: thread.messages.filter(({ id }) => id !== message.id),
        }));

      const here = stillPlaying(get);
      const deliver = async () => {
        // The id is read at sending time. If the chat has been renamed since, the message goes
        // straight to the service's id; otherwise it is named first.
        const held = get().threads.find(isChat)?.id ?? threadId;
        const served = isServerThread(held) ? held : await nameThread(peerId, threadId);
        // Comes before the next check, so that a player who has gone isn't treated as a failed
        // delivery.
        if (!here()) return;
        if (!served) throw new Error('no_thread');
        const sentAs = type === 'system' ? 'text' : type;
        const { chips } = await api.sendChat(served, text, sentAs, gift && { giftId: gift.id });
        // The service's balance replaces the local one, but not if the answer holds no finite
        // number.
        if (Number.isFinite(chips) && here()) set(({ user }) => ({ user: { ...user, chips: Number(chips) } }));
      };
      deliver().catch((error) => {
        // Notices, refunds and changes to chats belong to the player who sent the message, so
        // nothing happens once they have gone.
        if (!here()) return;
        const refusal = refusalOf(error);
        // A gift is refunded and removed on any error, a lost connection included. A text message
        // stays after `failed` and is removed after a clear refusal.
        if (gift) {
          refund(gift);
          AppAlert.alert('Hediye gönderilemedi', GIFT_TEXTS[refusal]);
          takeBack();
        } else if (refusal !== 'failed') {
          explainMessage(refusal);
          takeBack();
        }
      });
    },
  };
}
