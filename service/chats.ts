import type { FastifyInstance } from 'fastify';
import { CONTENT_DEFAULTS } from '../src/core/contentDefaults';
import { parseGiftLabel } from '../src/core/messageText';
import { requireSignIn } from './accounts';
import { charge } from './chips';
import { requireCompliance } from './compliance';
import { CHAT_AND_LEAVE_FEES } from './config';
import { bodyFields, isOneOf, limitedText } from './input';
import type { MediaStore } from './media';
import { markChatNoticesRead, notifyOfMessage, notifyPlayer } from './notices';
import { findPlayerOrRefuse, hasBlockBetween, nameOnlyRecord, userRecord } from './players';
import { refuse } from './refusal';
import { newId } from './secrets';
import type { Service } from './service';
import type { Account, Message, ServiceState, Thread } from './state';
import type { TableChats } from './tableChat';
import type { Tables } from './tables';

export const SUPPORT_ID = 'staff:support';
const SUPPORT_THREAD = 'a:staff';
const SUPPORT = {
  id: SUPPORT_ID,
  name: 'Pavra Destek',
  age: 25,
  city: 'İstanbul',
  gender: 'F',
  rank: 'ELMAS',
  online: true,
};
const SUPPORT_ANSWER = 'Merhaba! Mesajın bize ulaştı, en kısa sürede buradan yanıtlayacağız.';

const MAX_MESSAGES = 1000;
/**
 * Maximum number of tickets, and of messages with the support desk, to keep per player. These texts are long, and with
 * each new one the service writes the whole list to disk again.
 */
export const SUPPORT_HISTORY_LIMIT = 50;
const MAX_TEXT_LENGTH = 1200;
const MAX_CLIENT_ID_LENGTH = 60;

type NewMessage = Pick<Message, 'text' | 'type' | 'clientId'>;

export const threadBetween = ({ threads }: ServiceState, one: string, other: string): Thread | undefined =>
  [...threads.values()].find(({ members }) => members.includes(one) && members.includes(other));

/** Manages players' private chats with each other, with bots and with the support desk. */
export class PrivateChats {
  /** Called by `send` for every new message. Residents use it to respond. */
  onMessage: (thread: Thread, from: Account, message: Message) => void = () => undefined;
  /** By player: time of the newest message that was sent to one of their phones, with the chat or in a list. */
  private readonly deliveredAt = new WeakMap<Thread, Map<string, number>>();

  constructor(
    private readonly service: Service,
    private readonly tables: Tables,
    private readonly tableChat: TableChats,
  ) {}

  /**
   * Returns the id under which the thread is stored. Each player has their own thread with the support desk, but all
   * phones use the same id for it.
   */
  private keyOf = (player: Account, id: string) => (id === SUPPORT_THREAD ? `${SUPPORT_THREAD}:${player.id}` : id);

  find(player: Account, id: string): Thread {
    const thread = this.service.state.threads.get(this.keyOf(player, id));
    return thread?.members.includes(player.id) ? thread : refuse(404, 'not_found');
  }

  open(player: Account, peerId: string): Thread {
    const { threads } = this.service.state;
    if (peerId !== SUPPORT_ID && !this.tables.findBot(peerId)) {
      const peer = findPlayerOrRefuse(this.service, peerId);
      if (peer.id === player.id) refuse(422, 'self');
      if (hasBlockBetween(player, peer)) refuse(403, 'blocked');
    }
    const existingThread = threadBetween(this.service.state, player.id, peerId);
    if (existingThread) return existingThread;
    const id = peerId === SUPPORT_ID ? this.keyOf(player, SUPPORT_THREAD) : newId('c:');
    const thread: Thread = {
      id,
      members: [player.id, peerId],
      messages: [],
      updatedAt: Date.now(),
      readAt: {},
      hiddenAt: {},
    };
    threads.set(id, thread);
    this.service.changed();
    return thread;
  }

  listFor(player: Account) {
    return [...this.service.state.threads.values()]
      .filter((thread) => thread.members.includes(player.id) && visibleTo(player, thread).length > 0)
      .filter(
        (thread) => !player.blocked.includes(peerIdOf(thread, player)) && this.userOf(peerIdOf(thread, player), player),
      )
      .sort((a, b) => b.updatedAt - a.updatedAt)
      .map((thread) => this.record(thread, player));
  }

  record(thread: Thread, player: Account) {
    this.noteTold(thread, player);
    const messages = visibleTo(player, thread);
    const last = messages.at(-1);
    const peerId = peerIdOf(thread, player);
    const readAt = thread.readAt[player.id] ?? 0;
    return {
      id: publicIdOf(thread, player),
      user: this.userOf(peerId, player),
      lastMessage: last?.text ?? '',
      unread: messages.filter((message) => message.from !== player.id && message.at > readAt).length,
      updatedAt: new Date(thread.updatedAt).toISOString(),
      mine: last?.from === player.id,
      seen: last?.from === player.id && last.at <= (thread.readAt[peerId] ?? 0),
    };
  }

  /**
   * Returns the messages and marks them as read. If the phone already has this version of the chat, returns only the
   * version, because an open chat polls every few seconds.
   */
  read(player: Account, thread: Thread, heldVersion?: unknown) {
    this.noteTold(thread, player);
    const seenByPeer = thread.readAt[peerIdOf(thread, player)] ?? 0;
    if (thread.messages.some(({ from, at }) => from !== player.id && at > (thread.readAt[player.id] ?? 0))) {
      this.markRead(thread, player.id);
      markChatNoticesRead(this.service, player, publicIdOf(thread, player));
    }
    const messages = visibleTo(player, thread);
    const version = `${messages.at(-1)?.id ?? ''}-${seenByPeer}`;
    if (version === heldVersion) return { version };
    return { version, messages: messages.map((message) => messageRecord(message, player, seenByPeer)) };
  }

  private noteTold(thread: Thread, { id }: Account) {
    const timesById = this.deliveredAt.get(thread) ?? new Map<string, number>();
    this.deliveredAt.set(thread, timesById.set(id, lastMessageAt(thread)));
  }

  /**
   * Deletes the chat for this player, up to the first message from the peer that is newer than `deliveredAt`. The
   * player's phones may not show that message yet.
   */
  hide(player: Account, thread: Thread) {
    const toldAt = this.deliveredAt.get(thread)?.get(player.id) ?? lastMessageAt(thread);
    const firstNew = thread.messages.find(({ from, at }) => from !== player.id && at > toldAt);
    thread.hiddenAt[player.id] = firstNew ? firstNew.at - 1 : lastMessageAt(thread);
    this.service.changed();
  }

  markRead(thread: Thread, readerId: string) {
    thread.readAt[readerId] = lastMessageAt(thread);
    this.service.changed();
  }

  /** Refuses if the player can't write in this chat. The app recognizes each of these errors. */
  mustReach(player: Account, thread: Thread) {
    const peerId = peerIdOf(thread, player);
    if (peerId === SUPPORT_ID) return;
    if (player.provider === 'guest') refuse(403, 'guest_forbidden');
    requireCompliance(player);
    const peer = this.service.state.accounts.get(peerId);
    if (peer ? peer.deleted || hasBlockBetween(player, peer) : !this.tables.findBot(peerId)) refuse(403, 'blocked');
  }

  /**
   * Returns the message if it has already arrived. A phone that gets no response may send its message again, but the
   * message is stored and paid for only once.
   */
  taken(player: Account, thread: Thread, clientId: string | undefined): Message | undefined {
    return clientId
      ? thread.messages.findLast((one) => one.from === player.id && one.clientId === clientId)
      : undefined;
  }

  send(player: Account, thread: Thread, message: NewMessage, giftId?: unknown): Message {
    const knownMessage = this.taken(player, thread, message.clientId);
    if (knownMessage) return knownMessage;
    this.mustReach(player, thread);
    const isSupport = peerIdOf(thread, player) === SUPPORT_ID;
    if (message.type === 'gift') {
      const gift = CONTENT_DEFAULTS.gifts.items.find((one) => one.id === giftId && one.active);
      // The text must name the gift that is paid for, because the other phone shows the gift named there.
      if (!gift || isSupport || parseGiftLabel(message.text) !== gift.label) return refuse(422, 'gift_unknown');
      charge(this.service, player, gift.cost, 422);
      this.tableChat.giftPaid(player, gift.label);
    } else if (!isSupport) {
      charge(
        this.service,
        player,
        message.type === 'image' ? CHAT_AND_LEAVE_FEES.image : CHAT_AND_LEAVE_FEES.message,
        422,
      );
    }
    const sent = this.add(thread, player.id, message);
    if (isSupport && thread.messages.length === 1) this.add(thread, SUPPORT_ID, { text: SUPPORT_ANSWER, type: 'text' });
    this.onMessage(thread, player, sent);
    return sent;
  }

  add(thread: Thread, from: string, message: NewMessage): Message {
    // Each message needs its own time, because that decides which ones have been read.
    const at = Math.max(Date.now(), lastMessageAt(thread) + 1);
    const sent = { id: newId('m'), from, at, ...message };
    const max = thread.members.includes(SUPPORT_ID) ? SUPPORT_HISTORY_LIMIT : MAX_MESSAGES;
    thread.messages = [...thread.messages, sent].slice(-max);
    thread.updatedAt = at;
    if (from === SUPPORT_ID) this.notifyOfAnswer(thread, sent.text);
    else notifyOfMessage(this.service, thread, sent);
    this.service.changed();
    return sent;
  }

  /** Notifies the player of a message from the support desk, because the app's list of chats leaves out that chat. */
  private notifyOfAnswer(thread: Thread, body: string) {
    const asker = this.service.state.accounts.get(peerIdOf(thread, { id: SUPPORT_ID }));
    if (asker) notifyPlayer(this.service, asker, { kind: 'message', title: SUPPORT.name, body, refId: SUPPORT_THREAD });
  }

  private userOf(id: string, reader: Account) {
    if (id === SUPPORT_ID) return SUPPORT;
    const peer = this.service.state.accounts.get(id);
    if (peer?.deleted) return null;
    if (!peer) return this.tables.findBot(id);
    // After a block, an old chat shows little more of the other player than their name.
    return hasBlockBetween(peer, reader) ? nameOnlyRecord(peer) : userRecord(this.service, peer);
  }
}

export const peerIdOf = (thread: Thread, player: Pick<Account, 'id'>) =>
  thread.members[0] === player.id ? thread.members[1] : thread.members[0];

/**
 * Returns the time of the last message. It's stored to mark how far somebody has read or deleted the chat. The current
 * time won't do, because the next message may arrive within the same millisecond.
 */
const lastMessageAt = ({ messages }: Thread) => messages.at(-1)?.at ?? 0;

/** Returns the messages that this player hasn't deleted. Deleting them doesn't affect the other player. */
const visibleTo = ({ id }: Account, { messages, hiddenAt }: Thread) =>
  messages.filter(({ at }) => at > (hiddenAt[id] ?? 0));

/** Returns the id by which this player knows the chat. */
const publicIdOf = (thread: Thread, player: Account) =>
  peerIdOf(thread, player) === SUPPORT_ID ? SUPPORT_THREAD : thread.id;

const messageRecord = (message: Message, reader: Account, seenByPeer: number) => ({
  id: message.id,
  senderId: message.from === reader.id ? 'me' : message.from,
  text: message.text,
  createdAt: new Date(message.at).toISOString(),
  type: message.type,
  read: message.from !== reader.id || message.at <= seenByPeer,
  // Lets the sender's phone recognize its own message.
  ...(message.from === reader.id && message.clientId && { clientId: message.clientId }),
});

const clientIdOf = (value: unknown) => limitedText(value, MAX_CLIENT_ID_LENGTH) || undefined;

export function chatRoutes(app: FastifyInstance, service: Service, chats: PrivateChats, media: MediaStore) {
  const threadOf = (player: Account, request: { params: unknown }) =>
    chats.find(player, (request.params as { id: string }).id);

  app.get(
    '/v1/chats',
    requireSignIn(service, (player) => ({ threads: chats.listFor(player) })),
  );
  app.post(
    '/v1/chats',
    requireSignIn(service, (player, request) => {
      const thread = chats.open(player, limitedText(bodyFields(request.body).userId));
      return { thread: chats.record(thread, player) };
    }),
  );
  app.get(
    '/v1/chats/:id/messages',
    requireSignIn(service, (player, request) => {
      const { version } = request.query as { version?: unknown };
      return chats.read(player, threadOf(player, request), version);
    }),
  );
  app.post(
    '/v1/chats/:id/messages',
    requireSignIn(service, (player, request) => {
      const thread = threadOf(player, request);
      const { text, type, giftId, clientId } = bodyFields(request.body);
      if (!isOneOf(type, ['text', 'gift'])) return refuse(422, 'type_invalid');
      const messageText = limitedText(text, MAX_TEXT_LENGTH) || refuse(422, 'text_required');
      const message = chats.send(player, thread, { text: messageText, type, clientId: clientIdOf(clientId) }, giftId);
      return { chips: player.chips, message: messageRecord(message, player, 0) };
    }),
  );
  app.post(
    '/v1/chats/:id/image',
    requireSignIn(service, async (player, request) => {
      const thread = threadOf(player, request);
      chats.mustReach(player, thread);
      const { clientId } = request.query as { clientId?: unknown };
      return media.take(player, request, 'photo', (picture) => {
        const message = chats.send(player, thread, { text: picture, type: 'image', clientId: clientIdOf(clientId) });
        return { chips: player.chips, message: messageRecord(message, player, 0) };
      });
    }),
  );
  app.post(
    '/v1/chats/:id/hide',
    requireSignIn(service, (player, request) => {
      chats.hide(player, threadOf(player, request));
      return {};
    }),
  );
}
