import { isLocalMessage, serviceCopyIds, uniqueMessages } from '../../localMessages';
import { isYes, recordsOf } from '../../lookup';
import type { ServiceMessage } from '../../service/api';
import type { ChatMessage } from '../records';

const toMessage = ({ id, senderId, text, createdAt, type, read, is_read, clientId }: ServiceMessage): ChatMessage => ({
  id: String(id),
  senderId: String(senderId),
  text: String(text ?? ''),
  createdAt,
  type: type || 'text',
  read: isYes(read) || isYes(is_read),
  ...(clientId && { clientId }),
});

/**
 * Returns the text by which copies are recognized. Photos have different addresses on the phone and at the service, so
 * any photo matches any other.
 */
const lineOf = ({ id, type, text }: ChatMessage) => ({
  id,
  text: type === 'image' ? type : `${type || 'text'}|${text}`,
});

export const servedMessages = (answer: { messages?: ServiceMessage[] } | null): ChatMessage[] =>
  uniqueMessages(recordsOf(answer?.messages) ?? []).map(toMessage);

/**
 * A message that is older than an unconfirmed one by more than this can't be its copy: yesterday's "selam" doesn't mean
 * that today's has arrived.
 */
const CLOCKS_DIFFER_MS = 5 * 60_000;

/** A timestamp without a time zone may be off by this much. */
const ZONES_DIFFER_MS = 14 * 3_600_000;
const latestOf = (time: string): number => Date.parse(time) + (/(z|[+-]\d\d:?\d\d)$/i.test(time) ? 0 : ZONES_DIFFER_MS);

const FIELDS = ['text', 'read', 'type', 'senderId', 'createdAt'] as const;
const sameMessage = (a: ChatMessage, b: ChatMessage) => FIELDS.every((field) => a[field] === b[field]);

/**
 * Returns the service's messages, followed by the player's that it doesn't have yet. If this phone already shows a
 * message, the service's copy keeps the id under which it was shown. Unchanged messages stay the same objects.
 */
export function mergeMessages(served: readonly ChatMessage[], shown: ChatMessage[]): ChatMessage[] {
  const held = new Map(shown.map((message) => [message.id, message]));
  const lines = new Map(shown.filter((line) => line.waits || isLocalMessage(line)).map((line) => [line.id, line]));
  const own = served.filter(({ senderId }) => senderId === 'me');
  /** The phone's own messages by the ids of the copies that replace them. */
  const origins = new Map<string, ChatMessage>();
  const take = (copyId: string, lineId: string) => {
    const line = lines.get(lineId);
    if (line && lines.delete(lineId)) origins.set(copyId, line);
  };
  // A service may use the phone's ids as its own.
  for (const { id, clientId } of own) take(id, clientId ?? id);
  const waiting = [...lines.values()];
  const since = Date.parse(waiting[0]?.createdAt) - CLOCKS_DIFFER_MS;
  const unnamed = own.filter(({ clientId, createdAt }) => !clientId && !(latestOf(createdAt) < since));
  const fresh = unnamed.filter(({ id }) => !held.has(id));
  for (const [lineId, copyId] of serviceCopyIds(waiting.map(lineOf), fresh.map(lineOf))) take(copyId, lineId);

  // A service may mask phone numbers, so the copy of an accepted message can have another text.
  for (const { id: lineId, type, waits, writtenAfter } of waiting) {
    if (waits || !lines.has(lineId)) continue;
    const index = served.findIndex(({ id }) => id === writtenAfter);
    const copy = unnamed.find(
      (one) => one.type === type && served.indexOf(one) > index && !origins.has(one.id) && !held.get(one.id)?.shownAs,
    );
    if (copy) take(copy.id, lineId);
  }

  const copies = served.map((message) => {
    const before = held.get(message.id);
    const origin = origins.get(message.id);
    if (before && !origin && sameMessage(before, message)) return before;
    const { shownAs = origin?.id, localUri = origin?.localUri } = before ?? {};
    return { ...message, ...(shownAs && { shownAs }), ...(localUri && { localUri }) };
  });
  const merged = [...copies, ...lines.values()];
  const isSame = merged.length === shown.length && merged.every((message, index) => message === shown[index]);
  return isSame ? shown : merged;
}
