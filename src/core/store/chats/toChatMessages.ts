import { isLocalMessage, serviceIdsOfLocalMessages, uniqueMessages } from '../../localMessages';
import { isTrueOrOne, parseRecords } from '../../lookup';
import type { ServedMessage } from '../../service/api';
import type { ChatMessage } from '../records';

const toMessage = ({ id, senderId, text, createdAt, type, read, is_read, clientId }: ServedMessage): ChatMessage => ({
  id: String(id),
  senderId: String(senderId),
  text: String(text ?? ''),
  createdAt,
  type: type || 'text',
  read: isTrueOrOne(read) || isTrueOrOne(is_read),
  ...(clientId && { clientId }),
});

/**
 * Returns a message's id and the text by which the service's copy of the message is recognized. Photos have different
 * addresses on the phone and at the service, so all photos get the same text here.
 */
const toComparable = ({ id, type, text }: ChatMessage) => ({
  id,
  text: type === 'image' ? type : `${type || 'text'}|${text}`,
});

export const toChatMessages = (answer: { messages?: ServedMessage[] } | null): ChatMessage[] =>
  uniqueMessages(parseRecords(answer?.messages) ?? []).map(toMessage);

/**
 * Assumed maximum difference between the clocks of the phone and the service. To find out whether a new message has
 * reached the service, the phone looks there for a message with the same text. It skips those that are too old to be
 * the new one, even with this difference: yesterday's "selam" doesn't mean that today's has arrived.
 */
const MAX_CLOCK_DIFFERENCE_MS = 5 * 60_000;

/** A timestamp without a time zone may be off by this much. */
const MAX_ZONE_DIFFERENCE_MS = 14 * 3_600_000;
const latestTimeOf = (time: string): number =>
  Date.parse(time) + (/(z|[+-]\d\d:?\d\d)$/i.test(time) ? 0 : MAX_ZONE_DIFFERENCE_MS);

const FIELDS = ['text', 'read', 'type', 'senderId', 'createdAt'] as const;
const sameMessage = (a: ChatMessage, b: ChatMessage) => FIELDS.every((field) => a[field] === b[field]);

/**
 * Returns the service's messages, followed by the player's own messages that aren't among them yet. If the service's
 * copy replaces a message that this phone has shown, the copy's `shownAs` is the id that the phone gave the message.
 * Unchanged messages stay the same objects.
 */
export function reconcileMessages(served: readonly ChatMessage[], shown: ChatMessage[]): ChatMessage[] {
  const shownById = new Map(shown.map((message) => [message.id, message]));
  const localById = new Map(shown.filter((line) => line.waits || isLocalMessage(line)).map((line) => [line.id, line]));
  const own = served.filter(({ senderId }) => senderId === 'me');
  /** The phone's own messages, by the id of the service's copy that replaces them. */
  const origins = new Map<string, ChatMessage>();
  const replaceLocal = (copyId: string, localId: string) => {
    const localMessage = localById.get(localId);
    if (localMessage && localById.delete(localId)) origins.set(copyId, localMessage);
  };
  // First, look for copies that still have the id from this phone. Some services send it as `clientId`, others as `id`.
  for (const { id, clientId } of own) replaceLocal(id, clientId ?? id);
  const waiting = [...localById.values()];
  const earliestCopyAt = Date.parse(waiting[0]?.createdAt) - MAX_CLOCK_DIFFERENCE_MS;
  const withoutClientId = own.filter(
    ({ clientId, createdAt }) => !clientId && !(latestTimeOf(createdAt) < earliestCopyAt),
  );
  const newMessages = withoutClientId.filter(({ id }) => !shownById.has(id));
  for (const [localId, copyId] of serviceIdsOfLocalMessages(waiting.map(toComparable), newMessages.map(toComparable)))
    replaceLocal(copyId, localId);

  // A service may mask phone numbers, so the copy of an accepted message can have another text. Such a copy is
  // recognized by its type and its position in the chat.
  for (const { id: localId, type, waits, writtenAfter } of waiting) {
    if (waits || !localById.has(localId)) continue;
    const index = served.findIndex(({ id }) => id === writtenAfter);
    const copy = withoutClientId.find(
      (one) =>
        one.type === type && served.indexOf(one) > index && !origins.has(one.id) && !shownById.get(one.id)?.shownAs,
    );
    if (copy) replaceLocal(copy.id, localId);
  }

  const copies = served.map((message) => {
    const shownMessage = shownById.get(message.id);
    const origin = origins.get(message.id);
    if (shownMessage && !origin && sameMessage(shownMessage, message)) return shownMessage;
    const { shownAs = origin?.id, localUri = origin?.localUri } = shownMessage ?? {};
    return { ...message, ...(shownAs && { shownAs }), ...(localUri && { localUri }) };
  });
  const merged = [...copies, ...localById.values()];
  const isSame = merged.length === shown.length && merged.every((message, index) => message === shown[index]);
  return isSame ? shown : merged;
}
