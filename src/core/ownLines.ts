/** What the player writes shows at once, under an id that begins so. Later the service's copy takes its place. */
const OWN_LINE = 'msg-';

/** Messages of a service whose own ids begin so too. */
const served = new Set<unknown>();

export const isOwnLine = ({ id }: { id: string }): boolean => id.startsWith(OWN_LINE) && !served.has(id);

let lastLine = 0;

/** The time in milliseconds, moved on when two lines fall into the same one. */
export function ownLineId(kind = ''): string {
  lastLine = Math.max(Date.now(), lastLine + 1);
  return `${OWN_LINE}${kind}${lastLine}`;
}

/** The messages of an answer, which may list one twice. */
export function eachOnce<Message extends { id: unknown }>(messages: readonly Message[]): Message[] {
  const byId = new Map(messages.map((message) => [message.id, message]));
  for (const id of byId.keys()) if (String(id).startsWith(OWN_LINE)) served.add(id);
  return [...byId.values()];
}

interface Line {
  id: string;
  text: string;
}

/**
 * The shown lines that the service has by now, each with the id of its copy. Only copies that were not there before count,
 * and each for one line: words that are said twice stay twice.
 */
export function arrivedLines(shown: readonly Line[], freshCopies: readonly Line[]): Map<string, string> {
  const waiting = shown.filter(isOwnLine);
  const arrived = new Map<string, string>();
  for (const copy of freshCopies) {
    const line = waiting.find(({ id, text }) => text === copy.text && !arrived.has(id));
    if (line) arrived.set(line.id, copy.id);
  }
  return arrived;
}
