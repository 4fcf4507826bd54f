import { isOwnLine } from '../../core/ownLines';
import type { ChatMessage } from '../../core/store/records';

/** A whole page that comes at once is history, and history stands still. */
const MOST_ENTERING = 4;

/** One name for a message from the moment it is written, whichever id the service gives it later. */
export const keyOf = ({ id, shownAs }: ChatMessage): string => shownAs ?? id;

export interface ChatNews {
  /** Every message of the list, for the next look. */
  known: ReadonlySet<string>;
  /** Those that slide in, in their order. */
  entering: readonly ChatMessage[];
}

/**
 * What has come to a chat since the list in which `known` stood; null stands for the first list, in which nothing is new.
 * The service's copy of a message that was written here is not new, and neither is an old one that arrives late.
 */
export function newsOf(known: ReadonlySet<string> | null, messages: readonly ChatMessage[]): ChatNews {
  const now = new Set(messages.map(keyOf));
  if (!known) return { known: now, entering: [] };
  const isKnown = (message: ChatMessage) => known.has(keyOf(message));
  const fresh = messages.filter((message) => !isKnown(message));
  if (fresh.length === 0 || fresh.length > MOST_ENTERING) return { known: now, entering: [] };
  const newestKnown = messages.findLastIndex((message) => isKnown(message) && !isOwnLine(message));
  return { known: now, entering: fresh.filter((message) => messages.indexOf(message) > newestKnown) };
}
