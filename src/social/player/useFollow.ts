import { useState } from 'react';
import { create } from 'zustand';
import { useGuestGate } from '../../account/guestGate';
import { AppAlert } from '../../core/alert';
import { GUEST_FOLLOW_TEXT } from '../../core/guestTexts';
import { ownPropertyOf } from '../../core/lookup';
import { OutdatedResponseGuard } from '../../core/responseGuard';
import { api, type FollowResponse } from '../../core/service/api';
import { poll } from '../../core/service/polling';
import { refusalOf } from '../../core/service/refusal';
import { useAppStore } from '../../core/store';
import type { User } from '../../core/store/records';
import { refreshOwnUser, stillSignedInGuard } from '../../core/store/staleResponses';
import { useRequireAuth } from '../../ui/requireAuth';
import { useWhileFocused } from '../../ui/screenFocus';
import type { PlayerNavigation } from './playerNavigation';

/** Which players follow whom, as far as the app has learned since it started. The keys are "follower:followed". */
const useKnownFollows = create<Record<string, boolean>>()(() => ({}));

/** Detects follower counts that were requested before the player's last follow or unfollow was complete. */
export const followCountGuard = new OutdatedResponseGuard();

/** A block also ends the follow, no matter in which part of the app the player was blocked. */
useAppStore.subscribe(({ user, blockedUserIds }, before) => {
  if (blockedUserIds === before.blockedUserIds) return;
  useKnownFollows.setState(Object.fromEntries(blockedUserIds.map((id) => [`${user.id}:${id}`, false])));
});

/**
 * Milliseconds between polls. They find changes made on the player's other phones, and by the player whose profile is
 * open.
 */
export const PROFILE_POLL_MS = 4000;

const countOf = (value: unknown): number | undefined =>
  value === undefined || value === null || !Number.isFinite(Number(value)) ? undefined : Number(value);

/**
 * Returns the text for a follow or unfollow that failed. It suggests another try, unless the other player is gone or
 * one of the two has blocked the other.
 */
function failureText(error: unknown): string {
  const status = refusalOf(error)?.status;
  const isOutOfReach = status === 403 || status === 404;
  return isOutOfReach ? 'Bu kullanıcıya şu an ulaşılamıyor.' : 'Bağlantı kurulamadı. Tekrar dene.';
}

/** Applies the counts from the response. If the number of the other player's followers is missing, it is calculated. */
function applyCounts(userId: string, isFollowing: boolean, { following, followers }: FollowResponse) {
  followCountGuard.changedHere();
  const step = isFollowing ? 1 : -1;
  useAppStore.setState(({ user, users }) => ({
    user: { ...user, following: countOf(following) ?? user.following },
    users: users.map((one) =>
      one.id === userId ? { ...one, followers: countOf(followers) ?? Math.max(0, (one.followers || 0) + step) } : one,
    ),
  }));
}

/**
 * Returns `isFollowing`, whether the player follows the other one, and `toggle`, which starts or ends the follow.
 * `isFollowing` is undefined until the app has found out or failed to.
 */
export function useFollow(player: User | undefined, navigation: PlayerNavigation) {
  const me = useAppStore(({ user }) => user.id);
  const signedIn = useAppStore(({ isAuthenticated }) => isAuthenticated);
  const userId = player?.id ?? '';
  const key = `${me}:${userId}`;
  const knownFollow = useKnownFollows((follows) => ownPropertyOf(follows, key));
  const [failedKey, setFailedKey] = useState('');
  const [changing, setChanging] = useState(false);
  const [statusGuard] = useState(() => new OutdatedResponseGuard());
  const requireAuth = useRequireAuth(navigation);
  const guestGate = useGuestGate(navigation);

  const canFollow = signedIn && userId !== '' && userId !== me;
  useWhileFocused(() => {
    if (!canFollow || changing) return;
    const refreshStatus = async () => {
      const isNewest = statusGuard.ask();
      try {
        const { followed } = await api.followStatus(userId);
        if (isNewest()) useKnownFollows.setState({ [key]: Boolean(followed) });
      } catch {
        setFailedKey(key);
      }
    };
    return poll(refreshStatus, PROFILE_POLL_MS).stop;
  }, [canFollow, changing, userId, key, statusGuard]);

  const isFollowing = canFollow ? (knownFollow ?? (failedKey === key ? false : undefined)) : false;

  const change = async () => {
    const next = !isFollowing;
    const isStillSignedIn = stillSignedInGuard();
    const show = (value: boolean) => {
      statusGuard.changedHere();
      useKnownFollows.setState({ [key]: value });
    };
    setChanging(true);
    show(next);
    try {
      const answer = await (next ? api.follow(userId) : api.unfollow(userId)).catch(async (error) => {
        const mayHaveSucceeded = refusalOf(error) === null && isStillSignedIn();
        const status = mayHaveSucceeded ? await api.followStatus(userId).catch(() => null) : null;
        if (status?.followed !== next) throw error;
        // The number of players that the signed-in player follows has changed too, but the status doesn't contain it.
        // So reload the signed-in player's own record.
        void refreshOwnUser(useAppStore);
        return status as FollowResponse;
      });
      if (isStillSignedIn()) applyCounts(userId, next, answer);
      show(Boolean(answer.followed));
    } catch (error) {
      show(!next);
      if (isStillSignedIn()) AppAlert.alert(next ? 'Takip edilemedi' : 'Takip bırakılamadı', failureText(error));
    }
    setChanging(false);
  };
  const toggle = () => {
    if (userId === me || !userId || changing || (signedIn && isFollowing === undefined)) return;
    requireAuth(() => {
      if (isFollowing || guestGate(undefined, GUEST_FOLLOW_TEXT)) void change();
    });
  };
  return { isFollowing, toggle };
}
