import type { PickedPhoto } from '../../service/http';
import { PersistedList } from '../persistedList';
import type { ChatMessage, User } from '../records';
import type { SentGift } from '../storeTypes';

/** A message that the player sees in a chat and the service hasn't confirmed yet. */
export interface UnsentMessage {
  userId: string;
  peer: User;
  message: ChatMessage;
  /** Whether the service is known to recognize messages by their ids, and so to accept each one only once. */
  isTakenOnce?: boolean;
  /** Number of failed attempts to send a text, as counted by the outbox. */
  failures?: number;
  gift?: SentGift;
  photo?: PickedPhoto;
}

export const unsentMessages = new PersistedList<UnsentMessage>('@pavra/unsent_v1');

/** Removes messages that have arrived or must not be sent any more. */
export const dropUnsent = (matches: (unsent: UnsentMessage) => boolean): Promise<unknown> =>
  unsentMessages.change((all) => all.filter((one) => !matches(one)));

/** Removes this player's unsent messages to a peer, but not those of other players of this phone. */
export const dropUnsentTo = (peerId: string, playerId: string): Promise<unknown> =>
  dropUnsent(({ userId, peer }) => userId === playerId && peer.id === peerId);
