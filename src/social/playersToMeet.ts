import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { isListedPlayer } from '../core/guestTexts';
import { parseRecords } from '../core/lookup';
import { api } from '../core/service/api';
import { poll } from '../core/service/polling';
import { startStopwatch } from '../core/stopwatch';
import { useAppStore } from '../core/store';
import { mapUser, type User } from '../core/store/records';
import { reuseUnchanged } from '../core/store/sameData';
import { stillSignedInGuard } from '../core/store/staleResponses';
import { onAppActive } from '../platform/appState';
import { useWhileFocused } from '../ui/screenFocus';

const MIN_BUSY_MS = 650;
const FAILED_TEXT = 'Yenilenemedi. Mevcut profiller gösteriliyor. Tekrar dene.';

/**
 * Converts the service's list to the one that the app stores: each player once, without guests and the player on this
 * phone.
 */
export function parsePlayersToMeet(records: readonly unknown[], me: string): User[] {
  // If an id appears twice, a `Map` keeps the position of the first record.
  const players = new Map(records.map(mapUser).map((user) => [user.id, user]));
  for (const nobody of ['', 'me', 'guest', me]) players.delete(nobody);
  return [...players.values()].filter(isListedPlayer);
}

/** Returns the players to meet: the list without the player, guests and blocked players. */
export function usePlayersToMeet(): User[] {
  const users = useAppStore((state) => state.users);
  const me = useAppStore((state) => state.user.id);
  const blocked = useAppStore((state) => state.blockedUserIds);
  return useMemo(
    () => users.filter((user) => user.id !== me && isListedPlayer(user) && !blocked.includes(user.id)),
    [users, me, blocked],
  );
}

type IsWanted = () => boolean;

/** Loads the current list of players. Rejects if that fails. */
async function refreshPlayers(isWanted: IsWanted): Promise<void> {
  sinceRequest = startStopwatch();
  const isStillSignedIn = stillSignedInGuard();
  const users = parseRecords((await api.discover()).users);
  if (!users) throw new Error('no list in the response');
  if (!isWanted() || !isStillSignedIn()) return;
  const current = useAppStore.getState();
  const players = reuseUnchanged(parsePlayersToMeet(users, current.user.id), current.users);
  if (players !== current.users) useAppStore.setState({ users: players });
}

const POLL_MS = 60_000;
/**
 * Milliseconds for which a list counts as fresh. Must be less than `POLL_MS`, or every second poll would find the last
 * list still fresh.
 */
const FRESH_MS = 45_000;
/**
 * Time since `refreshPlayers` last requested the list. It starts at zero, because the app itself loads the list when it
 * starts.
 */
let sinceRequest = startStopwatch();

const refreshIfStale = async (isWanted: IsWanted) => {
  if (sinceRequest() > FRESH_MS) await refreshPlayers(isWanted);
};

/**
 * Keeps the list of players up to date for screens that show who is online. With `isLongList`, this happens only when
 * the player returns to the app, and not if they touch the list before the response arrives. Otherwise, the cards would
 * move while the player scrolls.
 */
export function useAutoPlayerListRefresh({ isLongList = false } = {}): { onTouchStart: () => void } {
  const isTouched = useRef(false);
  const signedIn = useAppStore((state) => state.isAuthenticated);
  useWhileFocused(() => {
    if (!signedIn) return;
    if (!isLongList) return poll(refreshIfStale, POLL_MS).stop;
    return onAppActive(() => {
      isTouched.current = false;
      void refreshIfStale(() => !isTouched.current).catch(() => undefined);
    });
  }, [signedIn, isLongList]);
  const [touches] = useState(() => ({
    onTouchStart() {
      isTouched.current = true;
    },
  }));
  return touches;
}

/** Returns a function that reloads the list of players, and the state of that request. */
export function useDiscoverRefresh() {
  const [requesting, setRequesting] = useState(false);
  /** Stays true for at least `MIN_BUSY_MS`. A refresh that ends at once would look as if nothing had happened. */
  const [busy, setBusy] = useState(false);
  /** The list at the time when a refresh failed. The error disappears as soon as the list changes. */
  const [listAtFailure, setListAtFailure] = useState<User[] | null>(null);
  const users = useAppStore((state) => state.users);
  const isRunning = useRef(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const mounted = useRef(true);
  useEffect(() => {
    mounted.current = true;
    return () => {
      mounted.current = false;
      clearTimeout(timer.current);
    };
  }, []);

  const refresh = useCallback(async () => {
    if (isRunning.current) return;
    isRunning.current = true;
    clearTimeout(timer.current);
    const startedAt = Date.now();
    setBusy(true);
    setRequesting(true);
    setListAtFailure(null);
    try {
      await refreshPlayers(() => mounted.current);
    } catch {
      if (mounted.current) setListAtFailure(useAppStore.getState().users);
    }
    isRunning.current = false;
    if (!mounted.current) return;
    setRequesting(false);
    timer.current = setTimeout(() => setBusy(false), Math.max(0, MIN_BUSY_MS - (Date.now() - startedAt)));
  }, []);
  return { requesting, busy, error: listAtFailure === users ? FAILED_TEXT : '', refresh };
}
