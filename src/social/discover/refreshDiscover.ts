import { useCallback, useEffect, useRef, useState } from 'react';
import { isListedPlayer } from '../../core/guestTexts';
import { api } from '../../core/service/api';
import { useAppStore } from '../../core/store';
import { stillPlaying } from '../../core/store/lateAnswers';
import { mapUser, type User } from '../../core/store/records';

const SHORTEST_MS = 650;
const FAILED = 'Yenilenemedi. Mevcut profiller gösteriliyor. Tekrar dene.';

/** The service's list as the app keeps it: everybody once, and nobody who can't be met. */
export function listedPlayers(records: readonly unknown[], me: string): User[] {
  // A Map keeps the place where an id first came.
  const players = new Map(records.map(mapUser).map((user) => [user.id, user]));
  for (const nobody of ['', 'me', 'guest', me]) players.delete(nobody);
  return [...players.values()].filter(isListedPlayer);
}

/** Brings the list of players up to date when the player asks for it. */
export function useDiscoverRefresh() {
  const [requesting, setRequesting] = useState(false);
  /** A refresh that is over at once looks as if nothing had happened. */
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState('');
  const running = useRef(false);
  const end = useRef<ReturnType<typeof setTimeout>>(undefined);
  const mounted = useRef(true);
  useEffect(() => {
    mounted.current = true;
    return () => {
      mounted.current = false;
      clearTimeout(end.current);
    };
  }, []);

  const refresh = useCallback(async () => {
    if (running.current) return;
    running.current = true;
    clearTimeout(end.current);
    const began = Date.now();
    setBusy(true);
    setRequesting(true);
    setError('');
    const isHere = stillPlaying();
    try {
      const { users } = await api.discover();
      if (!Array.isArray(users)) throw new Error('no list');
      if (mounted.current && isHere()) useAppStore.setState(({ user }) => ({ users: listedPlayers(users, user.id) }));
    } catch {
      if (mounted.current) setError(FAILED);
    }
    running.current = false;
    if (!mounted.current) return;
    setRequesting(false);
    end.current = setTimeout(() => setBusy(false), Math.max(0, SHORTEST_MS - (Date.now() - began)));
  }, []);
  return { requesting, busy, error, refresh };
}
