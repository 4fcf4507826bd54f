import { useRef, useState } from 'react';
import { isRecord } from '../../core/lookup';
import { api } from '../../core/service/api';
import { poll } from '../../core/service/polling';
import { isRetryable, refusalOf } from '../../core/service/refusal';
import { useAppStore } from '../../core/store';
import { isBot, mapUser, type User } from '../../core/store/records';
import { sameData } from '../../core/store/sameData';
import { stillSignedInGuard } from '../../core/store/staleResponses';
import { useWhileFocused } from '../../ui/screenFocus';
import { cachedProfilePreview } from '../kit/cachedProfilePreview';
import { followCountGuard, PROFILE_POLL_MS } from './useFollow';

/** Returns what a list, a chat or a table shows of a player, such as the name and photo. */
function findPreview(userId: string): User | undefined {
  const { threads, tables, lobbyTable } = useAppStore.getState();
  const seated = [lobbyTable, ...tables].flatMap((table) => table?.players ?? []);
  return (
    cachedProfilePreview(userId) ?? [...threads.map((thread) => thread.user), ...seated].find(({ id }) => id === userId)
  );
}

export interface PlayerLookupResult {
  player?: User;
  /** Whether the full profile is known, not just a name and a photo. */
  isFullyLoaded: boolean;
  /** Whether the search for the player has failed. */
  isMissing: boolean;
}

/** Returns what this phone knows about a player, and soon after what the service knows. */
export function usePlayer(userId: string): PlayerLookupResult {
  const me = useAppStore(({ user }) => (user.id === userId ? user : undefined));
  const listed = useAppStore(({ users }) => users.find(({ id }) => id === userId));
  const [preview, setPreview] = useState(() => findPreview(userId));
  // Remember the player, because `users` may be replaced by a list without them.
  const lastListed = useRef(listed);
  if (listed) lastListed.current = listed;
  const [isMissing, setMissing] = useState(!userId || isBot({ id: userId }));

  const isPolled = !me && userId !== '' && !isBot({ id: userId });
  useWhileFocused(() => {
    if (!isPolled) return;
    const isStillSignedIn = stillSignedInGuard();
    const applyPlayer = (player: User, isCountNewest: () => boolean) =>
      useAppStore.setState((state) => {
        const { users } = state;
        const current = users.find(({ id }) => id === userId);
        const received = current && !isCountNewest() ? { ...player, followers: current.followers } : player;
        if (current && sameData(received, current)) return state;
        return { users: current ? users.map((one) => (one === current ? received : one)) : [received, ...users] };
      });
    const polling = poll(async (isWanted) => {
      const isCountNewest = followCountGuard.ask();
      try {
        const { user } = await api.user(userId);
        if (!isWanted() || !isStillSignedIn()) return;
        if (isRecord(user)) {
          setMissing(false);
          // If the signed-in player has blocked this one, the service returns hardly more than the name and photo. A
          // full profile also contains the number of followers. The service may omit that number if it is zero, so an
          // age is enough too.
          if ('followers' in user || Number(user.age) > 0) applyPlayer(mapUser(user), isCountNewest);
          else setPreview((known) => known ?? mapUser(user));
        } else setMissing(lastListed.current === undefined);
      } catch (error) {
        if (!isWanted()) return;
        // If this player is gone or has blocked the signed-in one, remove them from the list of players.
        const isGone = refusalOf(error)?.status === 404;
        if (isGone) {
          polling.stop();
          useAppStore.setState(({ users }) => ({ users: users.filter(({ id }) => id !== userId) }));
        }
        // If a list, a chat or a table contains the player, they exist. A failed connection then doesn't mean that they
        // are missing.
        setMissing(isGone || (lastListed.current === undefined && !(isRetryable(error) && preview)));
      }
    }, PROFILE_POLL_MS);
    return polling.stop;
  }, [userId, isPolled, preview]);

  const fullProfile = me ?? lastListed.current;
  return {
    player: isMissing ? undefined : (fullProfile ?? preview),
    isFullyLoaded: fullProfile !== undefined,
    isMissing,
  };
}
