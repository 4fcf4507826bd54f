import { isLocalMessage } from '../../core/localMessages';
import type { ChatMessage } from '../../core/store/records';

/** If more messages than this arrive at once, they count as history, which isn't animated. */
const MAX_ENTERING = 4;

/** Returns the key of a message, which stays the same whichever id the service assigns later. */
export const messageKey = ({ id, shownAs }: ChatMessage): string => shownAs ?? id;

export interface FoundNewMessages {
  /** Keys of all messages in the list, for the next call. */
  known: ReadonlySet<string>;
  /** The new messages, in order. */
  entering: readonly ChatMessage[];
}

/**
 * Returns the new messages, which weren't in the previous list. `known` contains the keys of that list. If `known` is
 * null, this is the first list, and no message counts as new. Neither do more than `MAX_ENTERING` messages at once, old
 * messages that arrive late, or the service's copies of messages written on this phone.
 */
export function findNewMessages(known: ReadonlySet<string> | null, messages: readonly ChatMessage[]): FoundNewMessages {
  const keys = new Set(messages.map(messageKey));
  if (!known) return { known: keys, entering: [] };
  const isKnown = (message: ChatMessage) => known.has(messageKey(message));
  const newMessages = messages.filter((message) => !isKnown(message));
  if (newMessages.length === 0 || newMessages.length > MAX_ENTERING) return { known: keys, entering: [] };
  const newestKnown = messages.findLastIndex((message) => isKnown(message) && !isLocalMessage(message));
  return { known: keys, entering: newMessages.filter((message) => messages.indexOf(message) > newestKnown) };
}
