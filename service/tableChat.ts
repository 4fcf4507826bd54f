import type { FastifyInstance } from 'fastify';
import { HOSTED_GAME_DEFINITIONS } from '../src/games/hosts';
import { requireSignIn } from './accounts';
import { bodyFields } from './input';
import { refuse } from './refusal';
import { newId } from './secrets';
import type { Service } from './service';
import type { Account, Table } from './state';
import { mayTalkInMatch, seatOf, type Tables } from './tables';

const MAX_KEPT_MESSAGES = 100;
const MAX_MESSAGE_LENGTH = 300;
const GIFT_MARK = '🎁';
/**
 * Whether this message could make other phones show a gift flying across the table. Spaces at its start don't prevent
 * that.
 */
export const tellsOfGift = (text: string) => text.trimStart().startsWith(GIFT_MARK) && text.includes('→');
/**
 * How long a gift and the message about it wait for each other. They're sent separately, and either can arrive first.
 */
const GIFT_WAIT_MS = 20_000;

/** Returns the messages after the one with this id, or all of them without an id. */
export function linesSince({ chat }: Table, id?: string) {
  const last = chat.findIndex((line) => line.id === id);
  // The message may be gone, for example because its author has deleted their account. Return nothing then, because the
  // other messages may not be new.
  return id && last < 0 ? [] : chat.slice(last + 1);
}

/** Returns what a player has said at a table, including messages that the game stores in its match. */
export function messagesBy({ chat, gameType, match }: Table, id: string): { id: unknown; text: string }[] {
  const matchMessages = match && HOSTED_GAME_DEFINITIONS[gameType].saidBy?.(match.state, match.playerIds.indexOf(id));
  return [...chat.filter(({ userId }) => userId === id), ...(matchMessages || [])];
}

export const strokesBy = ({ gameType, match }: Table, id: string): unknown =>
  match && HOSTED_GAME_DEFINITIONS[gameType].drawnBy?.(match.state, match.playerIds.indexOf(id));

/** Adds messages to the tables' chats. A message about a gift appears only after the gift has been paid for. */
export class TableChats {
  /** Paid gifts that wait for their messages. `waitingMessages` has the messages that wait for the payment. */
  private paid: { from: string; label: string; at: number }[] = [];
  private waitingMessages: { table: Table; from: Account; text: string; at: number }[] = [];

  constructor(private readonly service: Service) {}

  say(table: Table, from: Account, text: string) {
    if (!tellsOfGift(text)) return this.write(table, from, text);
    // Show such a message only if its gift was paid for.
    this.waitingMessages.push({ table, from, text, at: Date.now() });
    this.matchGifts();
  }

  giftPaid(from: Account, label: string) {
    this.paid.push({ from: from.id, label, at: Date.now() });
    this.matchGifts();
  }

  write(table: Table, from: Pick<Account, 'id' | 'name' | 'avatarUrl'>, text: string) {
    const line = { id: newId('m'), userId: from.id, name: from.name, avatarUrl: from.avatarUrl, text };
    table.chat = [...table.chat, line].slice(-MAX_KEPT_MESSAGES);
    this.service.changed();
  }

  private matchGifts() {
    const isRecent = (one: { at: number }) => Date.now() - one.at < GIFT_WAIT_MS;
    this.paid = this.paid.filter(isRecent);
    this.waitingMessages = this.waitingMessages.filter(isRecent).filter(({ table, from, text }) => {
      const giftIndex = this.paid.findIndex(
        (one) => one.from === from.id && text.startsWith(`${GIFT_MARK} ${one.label} → `),
      );
      if (giftIndex < 0) return true;
      this.paid.splice(giftIndex, 1);
      this.write(table, from, text);
      return false;
    });
  }
}

export function tableChatRoutes(app: FastifyInstance, service: Service, tables: Tables, chat: TableChats) {
  const myTable = (player: Account, request: { params: unknown }) => {
    const table = tables.get((request.params as { id: string }).id);
    return seatOf(table, player.id) ? table : refuse(403, 'not_seated');
  };

  app.get(
    '/v1/tables/:id/chat',
    requireSignIn(service, (player, request) => ({
      messages: myTable(player, request)
        .chat.filter(({ userId }) => !player.blocked.includes(userId))
        .map((line) => ({ ...line, mine: line.userId === player.id })),
    })),
  );
  app.post(
    '/v1/tables/:id/chat',
    requireSignIn(service, (player, request) => {
      const table = myTable(player, request);
      const { text } = bodyFields(request.body);
      // The sender's phone recognizes its own message by the text, so store it unchanged.
      if (typeof text !== 'string' || text.trim() === '') return refuse(422, 'text_required');
      if (text.length > MAX_MESSAGE_LENGTH) return refuse(422, 'text_too_long');
      if (!mayTalkInMatch(table, player.id)) return refuse(403, 'not_in_play');
      chat.say(table, player, text);
      return {};
    }),
  );
}
