import { plainStore } from '../../platform/plainStore';
import { isRecord } from '../lookup';
import type { PickedPhoto } from '../service/http';
import type { ChatMessage, User } from './records';
import type { SentGift } from './storeTypes';

const UNSENT_KEY = '@pavra/unsent_v1';
/** Nobody writes so much without a line; what is older has been given up. */
const MOST_KEPT = 100;

/** A message that its player sees in a chat, and that the service has not confirmed yet. */
export interface Unsent {
  userId: string;
  peer: User;
  message: ChatMessage;
  gift?: SentGift;
  photo?: PickedPhoto;
}

let lastChange: Promise<unknown> = Promise.resolve();

/** Changes wait for each other, so that none takes back what another has written. */
function change(make: (all: Unsent[]) => Unsent[]): Promise<unknown> {
  lastChange = lastChange
    .then(async () => {
      const all = make(await read());
      await (all.length > 0 ? plainStore.set(UNSENT_KEY, JSON.stringify(all)) : plainStore.remove(UNSENT_KEY));
    })
    .catch(() => undefined);
  return lastChange;
}

async function read(): Promise<Unsent[]> {
  try {
    const stored: unknown = JSON.parse((await plainStore.get(UNSENT_KEY)) ?? '[]');
    const isUnsent = (one: unknown) => isRecord(one) && isRecord(one.peer) && isRecord(one.message);
    return Array.isArray(stored) ? stored.filter(isUnsent) : [];
  } catch {
    return [];
  }
}

/** From now on the message outlives the app. */
export const keepUnsent = (unsent: Unsent): void => void change((all) => [...all, unsent].slice(-MOST_KEPT));

/** For what has arrived, or is not to go out any more. */
export const dropUnsent = (isMeant: (unsent: Unsent) => boolean): Promise<unknown> =>
  change((all) => all.filter((one) => !isMeant(one)));

/** In the order in which they were written. */
export async function unsentOf(playerId: string): Promise<Unsent[]> {
  await lastChange;
  return (await read()).filter(({ userId }) => userId === playerId);
}
