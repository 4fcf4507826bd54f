import { useState } from 'react';
import { create } from 'zustand';
import { getContent } from '../core/content';
import { isRecord } from '../core/lookup';
import { api } from '../core/service/api';
import { useAppStore } from '../core/store';
import { onAppActive } from '../platform/appState';
import { plainStore } from '../platform/plainStore';
import { useWhileFocused } from '../ui/useScreenFocus';

const HOUR = 3_600_000;
const storageKey = (playerId: string) => `shop:first-offer:v1:${playerId}`;

/** The copy stored on the phone, for when the service can't be reached. */
interface FirstOfferRecord {
  expiresAt: number;
  /** Whether the player has bought anything. */
  purchased: boolean;
}

type Status = 'unknown' | 'active' | 'none';

interface FirstOfferState {
  userId: string | null;
  /** Guests get no offer, but the same player may get one after signing up. */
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

/** Returns the player who is signed in now. */
function player(): Pick<FirstOfferState, 'userId' | 'asMember'> {
  const { isAuthenticated, user } = useAppStore.getState();
  return { userId: user.id || null, asMember: isAuthenticated && user.id !== '' && !user.isGuest };
}

/** Ends that differ by less are the same: the service counts in whole seconds, and its responses take time. */
const SAME_END_MS = 2000;

function setOffer(end: number | null): void {
  const { endsAt: known } = useFirstOfferStore.getState();
  const endsAt = end !== null && known !== null && Math.abs(end - known) < SAME_END_MS ? known : end;
  useFirstOfferStore.setState({
    ...player(),
    ...(endsAt !== null && endsAt > Date.now() ? { status: 'active', endsAt } : { status: 'none', endsAt: null }),
  });
}

const remember = (playerId: string, record: FirstOfferRecord) =>
  plainStore.set(storageKey(playerId), JSON.stringify(record));

let running: { playerId: string; load: Promise<void> } | null = null;

/**
 * Loads whether the player is still offered a first purchase. Screens that call this at the same time share one
 * request.
 */
export function refreshFirstOffer(): Promise<void> {
  const { userId, asMember } = player();
  if (!userId || !asMember) {
    setOffer(null);
    return Promise.resolve();
  }
  if (running?.playerId === userId) return running.load;
  // The response is outdated if the player has bought something or signed out by now.
  const isWanted = () => running === mine && player().userId === userId;
  const mine = { playerId: userId, load: Promise.resolve() };
  running = mine;
  mine.load = load(userId, isWanted).finally(() => {
    if (running === mine) running = null;
  });
  return mine.load;
}

async function load(playerId: string, isWanted: () => boolean): Promise<void> {
  const answer = await api.shopOffer().catch(() => null);
  if (!isWanted()) return;
  if (answer) {
    const endsAt = answer.eligible === true ? Date.now() + Math.max(0, Number(answer.remainingSec) || 0) * 1000 : null;
    setOffer(endsAt);
    await remember(playerId, { expiresAt: endsAt ?? Date.now(), purchased: answer.reason === 'purchased' });
  } else if (useAppStore.getState().user.isVip) {
    await markFirstOfferUsed();
  } else {
    const { expiresAt, purchased } = await recordOf(playerId);
    if (isWanted()) setOffer(purchased ? null : expiresAt);
  }
}

/** Returns the record stored on this phone. If there is none, a new offer starts. */
async function recordOf(playerId: string): Promise<FirstOfferRecord> {
  const stored: unknown = await plainStore
    .get(storageKey(playerId))
    .then((text) => JSON.parse(text ?? 'null'))
    .catch(() => null);
  if (isRecord(stored) && Number.isFinite(stored.expiresAt) && typeof stored.purchased === 'boolean') {
    return stored as unknown as FirstOfferRecord;
  }
  const fresh = { expiresAt: Date.now() + getContent().marketing.offer.hours * HOUR, purchased: false };
  await remember(playerId, fresh);
  return fresh;
}

/** Ends the offer. Any purchase counts as the first one. */
export async function markFirstOfferUsed(): Promise<void> {
  const { userId } = player();
  if (!userId) return;
  running = null;
  setOffer(null);
  await remember(userId, { expiresAt: Date.now(), purchased: true });
}

export interface FirstOffer {
  status: Status;
  active: boolean;
  endsAt: number | null;
  /** Milliseconds left; 0 unless the offer is active. */
  remaining: number;
}

const SECOND = 1000;
const NOW_AND_THEN = 15 * SECOND;

/** Returns the player's first-purchase offer. With `tick`, it re-renders each second to update the remaining time. */
export function useFirstOffer({ tick = false } = {}): FirstOffer {
  const userId = useAppStore((state) => state.user.id);
  const asMember = useAppStore(({ isAuthenticated, user }) => isAuthenticated && user.id !== '' && !user.isGuest);
  const isOwn = (held: FirstOfferState) => held.userId === userId && held.asMember === asMember;
  // Selecting single values avoids a render when a response changes nothing.
  const status = useFirstOfferStore((held): Status => {
    if (!asMember) return 'none';
    return isOwn(held) ? held.status : 'unknown';
  });
  const endsAt = useFirstOfferStore((held) => (isOwn(held) ? held.endsAt : null));

  // The player may have bought something on another phone. While away, they may also have changed this phone's clock,
  // and with it the offer's end.
  // biome-ignore lint/correctness/useExhaustiveDependencies: reload for another player
  useWhileFocused(() => {
    void refreshFirstOffer();
    return onAppActive(() => void refreshFirstOffer());
  }, [userId, asMember]);

  const [now, setNow] = useState(Date.now);
  useWhileFocused(() => {
    if (endsAt === null) return;
    const look = () => {
      if (Date.now() >= endsAt) setOffer(null);
      if (tick) setNow(Date.now());
    };
    look();
    const timer = setInterval(look, tick ? SECOND : NOW_AND_THEN);
    return () => clearInterval(timer);
  }, [endsAt, tick]);

  const remaining = endsAt === null ? 0 : Math.max(0, endsAt - (tick ? now : Date.now()));
  return { status, active: status === 'active', endsAt, remaining };
}
