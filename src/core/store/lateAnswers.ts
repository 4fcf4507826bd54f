import { isRecord, numberOf } from '../lookup';
import { api } from '../service/api';
import { doubtBalance, getAccessToken } from '../service/http';
import { keepUser } from '../service/session';
import { mapUser } from './records';
import { sameSignIn, storeGuards } from './storeGuards';
import type { Store } from './storeTypes';

const ignore = () => undefined;

/**
 * Remembers who plays now. Asked after a wait, the answer tells whether that player is still signed in: an answer for
 * someone who has left must not bring them back.
 */
export function stillPlaying(): () => boolean {
  const isSameSignIn = sameSignIn();
  return () => isSameSignIn() && getAccessToken() !== null;
}

/**
 * Call it as a request goes out that is answered with the player's own record. The result takes the record over and gives
 * true, unless the player has left or the phone knows more by now. A balance that has moved meanwhile stays.
 */
export function expectOwnRecord({ getState }: Store): (record: unknown) => boolean {
  const isHere = stillPlaying();
  const isNewest = storeGuards.me.ask();
  const { chips } = getState().user;
  return (record) => {
    if (!isRecord(record) || !isHere() || !isNewest()) return false;
    const held = getState().user.chips;
    const hasMoved = held !== chips;
    getState().applyRemoteUser({ ...mapUser(record), ...(hasMoved && { chips: held }) });
    if (!hasMoved) storeGuards.balance += 1;
    // A start without a network opens with it.
    keepUser(record).catch(ignore);
    return true;
  };
}

/**
 * Asks for the player's own record, when something has changed it that the phone can't work out. False when no answer
 * came: then it is asked for again as soon as the service answers anything.
 */
export async function refreshOwnRecord(store: Store): Promise<boolean> {
  const takeRecord = expectOwnRecord(store);
  const { chips } = store.getState().user;
  const answer = await api.me().catch(() => null);
  const hasMoved = store.getState().user.chips !== chips;
  const isTaken = takeRecord(answer?.user);
  // Of two balances only the service knows which is the newer one.
  if (isTaken && hasMoved) return refreshOwnRecord(store);
  const isAnswered = isRecord(answer?.user);
  if (!isAnswered) doubtBalance();
  return isAnswered;
}

/**
 * Call it as a request goes out that is answered with the new balance. The result takes that over for the player who
 * asked. When the answer lacks it, or another balance has come in between, only the service knows which one holds; who needs
 * to know it too waits for what the result gives.
 */
export function expectBalance(store: Store): (chips: unknown) => Promise<unknown> | undefined {
  const isHere = stillPlaying();
  const { balance } = storeGuards;
  return (answer) => {
    if (!isHere()) return;
    const chips = numberOf(answer);
    const isNews = chips !== store.getState().user.chips;
    if (Number.isNaN(chips) || (isNews && storeGuards.balance !== balance)) return refreshOwnRecord(store);
    storeGuards.balance += 1;
    if (isNews) store.setState(({ user }) => ({ user: { ...user, chips } }));
  };
}
