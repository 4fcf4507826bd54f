/** Prefix for the ids that this phone gives to messages. The service's copies usually have other ids. */
const OWN_PREFIX = 'msg-';

/** Ids of messages from the service that have the same prefix. */
const servedIds = new Set<unknown>();

export const isLocalMessage = ({ id }: { id: string }): boolean => id.startsWith(OWN_PREFIX) && !servedIds.has(id);

/** Returns the id of the newest message that has come from the service. */
export const newestServedId = (messages: readonly { id: string }[]): string | undefined =>
  messages.findLast((message) => !isLocalMessage(message))?.id;

let lastNumber = 0;

/** Returns a unique id. It ends with the time in milliseconds, increased if that one is already taken. */
export function localMessageId(kind = ''): string {
  lastNumber = Math.max(Date.now(), lastNumber + 1);
  return `${OWN_PREFIX}${kind}${lastNumber}`;
}

/** Returns the messages of a response without duplicates. Remembers ids that begin like those of local messages. */
export function uniqueMessages<Message extends { id: unknown }>(messages: readonly Message[]): Message[] {
  const byId = new Map(messages.map((message) => [message.id, message]));
  for (const id of byId.keys()) if (String(id).startsWith(OWN_PREFIX)) servedIds.add(id);
  return [...byId.values()];
}

interface TextMessage {
  id: string;
  text: string;
}

/**
 * Finds the shown messages that the service has received by now. Returns a map from their local ids to the ids of the
 * service's copies. `freshCopies` are the copies that weren't in an earlier response. Each of them matches only one
 * message, so a text that was sent twice is still shown twice.
 */
export function serviceIdsOfLocalMessages(
  shown: readonly TextMessage[],
  freshCopies: readonly TextMessage[],
): Map<string, string> {
  const localMessages = shown.filter(isLocalMessage);
  const copyIds = new Map<string, string>();
  for (const copy of freshCopies) {
    const message = localMessages.find(({ id, text }) => text === copy.text && !copyIds.has(id));
    if (message) copyIds.set(message.id, copy.id);
  }
  return copyIds;
}
