import type { PickedPhoto } from '../../service/http';
import { KeptList } from '../keptList';
import type { ChatMessage, User } from '../records';
import type { SentGift } from '../storeTypes';

/** A message that its player sees in a chat, and that the service has not confirmed yet. */
export interface Unsent {
  userId: string;
  peer: User;
  message: ChatMessage;
  /** The service knows it by its id, and takes it once however often it comes. */
  isTakenOnce?: boolean;
  gift?: SentGift;
  photo?: PickedPhoto;
}

export const unsentMessages = new KeptList<Unsent>('@pavra/unsent_v1');

/** For what has arrived, or is not to go out any more. */
export const dropUnsent = (isMeant: (unsent: Unsent) => boolean): Promise<unknown> =>
  unsentMessages.change((all) => all.filter((one) => !isMeant(one)));

/** What one player of this phone gives up, another one may still want to send. */
export const dropUnsentTo = (peerId: string, playerId: string): Promise<unknown> =>
  dropUnsent(({ userId, peer }) => userId === playerId && peer.id === peerId);
