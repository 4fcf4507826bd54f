import { useState } from 'react';
import { create } from 'zustand';
import { getContent } from '../core/content';
import { isRecord } from '../core/lookup';
import { api } from '../core/service/api';
import { useAppStore } from '../core/store';
import { onAppActive } from '../platform/appState';
import { unencryptedStore } from '../platform/unencryptedStore';
import { useWhileFocused } from '../ui/screenFocus';

const HOUR_MS = 3_600_000;
const storageKey = (playerId: string) => `shop:first-offer:v1:${playerId}`;

/** The offer as stored on the phone, for when the service can't be reached. */
interface FirstOfferRecord {
  expiresAt: number;
  /** Whether the player has bought anything. */
  purchased: boolean;
}

type Status = 'unknown' | 'active' | 'none';

interface FirstOfferState {
  userId: string | null;
  /** Whether the player has a full account. Guests get no offer, but the same player may get one after signing up. */
  asMember: boolean;
  status: Status;
  endsAt: number | null;
}

export const useFirstOfferStore = create<FirstOfferState>()(() => ({
  userId: null,
  asMember: false,
  status: 'unknown',
  endsAt: null,
}));

/** Returns the current player's id, and whether they are signed in with a full account. */
function signedInPlayer(): Pick<FirstOfferState, 'userId' | 'asMember'> {
  const { isAuthenticated, user } = useAppStore.getState();
  return { userId: user.id || null, asMember: isAuthenticated && user.id !== '' && !user.isGuest };
}

/**
 * Two end times count as the same if they differ by less than this many milliseconds. The app calculates the end from
 * the remaining time in a response. That time is in whole seconds, and some responses take longer to arrive than
 * others.
 */
const SAME_END_MS = 2000;

function setOffer(newEnd: number | null): void {
  const { endsAt: currentEnd } = useFirstOfferStore.getState();
  const endsAt =
    newEnd !== null && currentEnd !== null && Math.abs(newEnd - currentEnd) < SAME_END_MS ? currentEnd : newEnd;
  useFirstOfferStore.setState({
    ...signedInPlayer(),
    ...(endsAt !== null && endsAt > Date.now() ? { status: 'active', endsAt } : { status: 'none', endsAt: null }),
  });
}

const saveRecord = (playerId: string, record: FirstOfferRecord) =>
  unencryptedStore.set(storageKey(playerId), JSON.stringify(record));

let runningRequest: { playerId: string; load: Promise<void> } | null = null;

/**
 * Loads whether the player is still offered a first purchase. Screens that call this at the same time share one
 * request.
 */
export function refreshFirstOffer(): Promise<void> {
  const { userId, asMember } = signedInPlayer();
  if (!userId || !asMember) {
    setOffer(null);
    return Promise.resolve();
  }
  if (runningRequest?.playerId === userId) return runningRequest.load;
  // The response is outdated if the player has bought something or signed out by now.
  const isWanted = () => runningRequest === mine && signedInPlayer().userId === userId;
  const mine = { playerId: userId, load: Promise.resolve() };
  runningRequest = mine;
  mine.load = loadOffer(userId, isWanted).finally(() => {
    if (runningRequest === mine) runningRequest = null;
  });
  return mine.load;
}

async function loadOffer(playerId: string, isWanted: () => boolean): Promise<void> {
  const answer = await api.shopOffer().catch(() => null);
  if (!isWanted()) return;
  if (answer) {
    const endsAt = answer.eligible === true ? Date.now() + Math.max(0, Number(answer.remainingSec) || 0) * 1000 : null;
    setOffer(endsAt);
    await saveRecord(playerId, { expiresAt: endsAt ?? Date.now(), purchased: answer.reason === 'purchased' });
  } else if (useAppStore.getState().user.isVip) {
    await markFirstOfferUsed();
  } else {
    const { expiresAt, purchased } = await readRecord(playerId);
    if (isWanted()) setOffer(purchased ? null : expiresAt);
  }
}

/** Returns the record stored on this phone. If there is none, starts a new offer and stores it. */
async function readRecord(playerId: string): Promise<FirstOfferRecord> {
  const stored: unknown = await unencryptedStore
    .get(storageKey(playerId))
    .then((text) => JSON.parse(text ?? 'null'))
    .catch(() => null);
  if (isRecord(stored) && Number.isFinite(stored.expiresAt) && typeof stored.purchased === 'boolean') {
    return stored as unknown as FirstOfferRecord;
  }
  const newRecord = { expiresAt: Date.now() + getContent().marketing.offer.hours * HOUR_MS, purchased: false };
  await saveRecord(playerId, newRecord);
  return newRecord;
}

/** Ends the player's offer. Any purchase uses it up, even that of a regular package. */
export async function markFirstOfferUsed(): Promise<void> {
  const { userId } = signedInPlayer();
  if (!userId) return;
  runningRequest = null;
  setOffer(null);
  await saveRecord(userId, { expiresAt: Date.now(), purchased: true });
}

export interface FirstOfferStatus {
  status: Status;
  active: boolean;
  endsAt: number | null;
  /** Milliseconds left; 0 unless the offer is active. */
  remaining: number;
}

const SECOND_MS = 1000;
const SLOW_TICK_MS = 15 * SECOND_MS;

/**
 * Returns the player's first-purchase offer. With `tick`, the component re-renders each second to update the remaining
 * time.
 */
export function useFirstOffer({ tick = false } = {}): FirstOfferStatus {
  const userId = useAppStore((state) => state.user.id);
  const asMember = useAppStore(({ isAuthenticated, user }) => isAuthenticated && user.id !== '' && !user.isGuest);
  const isOwn = (offer: FirstOfferState) => offer.userId === userId && offer.asMember === asMember;
  // Selecting single values avoids a render when a response changes none of them.
  const status = useFirstOfferStore((offer): Status => {
    if (!asMember) return 'none';
    return isOwn(offer) ? offer.status : 'unknown';
  });
  const endsAt = useFirstOfferStore((offer) => (isOwn(offer) ? offer.endsAt : null));

  // Reload the offer when the player returns to the screen or to the app. They may have bought something on another
  // phone, or changed this phone's clock, on which the offer's end depends.
  // biome-ignore lint/correctness/useExhaustiveDependencies: reload for another player
  useWhileFocused(() => {
    void refreshFirstOffer();
    return onAppActive(() => void refreshFirstOffer());
  }, [userId, asMember]);

  const [now, setNow] = useState(Date.now);
  useWhileFocused(() => {
    if (endsAt === null) return;
    const checkTime = () => {
      if (Date.now() >= endsAt) setOffer(null);
      if (tick) setNow(Date.now());
    };
    checkTime();
    const timer = setInterval(checkTime, tick ? SECOND_MS : SLOW_TICK_MS);
    return () => clearInterval(timer);
  }, [endsAt, tick]);

  const remaining = endsAt === null ? 0 : Math.max(0, endsAt - (tick ? now : Date.now()));
  return { status, active: status === 'active', endsAt, remaining };
}
