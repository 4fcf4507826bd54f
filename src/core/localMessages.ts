/** Prefix for the ids of the player's own messages. They show at once, and the service's copies replace them later. */
const OWN_LINE = 'msg-';

/** Ids of messages from the service that have the same prefix. */
const served = new Set<unknown>();

export const isLocalMessage = ({ id }: { id: string }): boolean => id.startsWith(OWN_LINE) && !served.has(id);

let lastLine = 0;

/** Returns a unique id: the time in milliseconds, increased if that one is already taken. */
export function localMessageId(kind = ''): string {
  lastLine = Math.max(Date.now(), lastLine + 1);
  return `${OWN_LINE}${kind}${lastLine}`;
}

/** Returns the messages of a response without duplicates. */
export function uniqueMessages<Message extends { id: unknown }>(messages: readonly Message[]): Message[] {
  const byId = new Map(messages.map((message) => [message.id, message]));
  for (const id of byId.keys()) if (String(id).startsWith(OWN_LINE)) served.add(id);
  return [...byId.values()];
}

interface Line {
  id: string;
  text: string;
}

/**
 * Finds the shown messages that the service has received, and returns the id of its copy for each. `freshCopies` are
 * the copies that weren't there before. Each counts for one message, so a text sent twice is shown twice.
 */
export function serviceCopyIds(shown: readonly Line[], freshCopies: readonly Line[]): Map<string, string> {
  const waiting = shown.filter(isLocalMessage);
  const arrived = new Map<string, string>();
  for (const copy of freshCopies) {
    const line = waiting.find(({ id, text }) => text === copy.text && !arrived.has(id));
    if (line) arrived.set(line.id, copy.id);
  }
  return arrived;
}
