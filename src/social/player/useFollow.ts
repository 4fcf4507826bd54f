import { useState } from 'react';
import { create } from 'zustand';
import { useGuestGate } from '../../account/guestGate';
import { AppAlert } from '../../core/alert';
import { GUEST_FOLLOW_TEXT } from '../../core/guestTexts';
import { own } from '../../core/lookup';
import { NewestAnswer } from '../../core/newestAnswer';
import { api, type FollowAnswer } from '../../core/service/api';
import { poll } from '../../core/service/polling';
import { refusalOf } from '../../core/service/refusal';
import { useAppStore } from '../../core/store';
import { refreshOwnRecord, stillPlaying } from '../../core/store/lateAnswers';
import type { User } from '../../core/store/records';
import { useRequireAuth } from '../../ui/requireAuth';
import { useWhileInFront } from '../../ui/useScreenFocus';
import type { PlayerNavigation } from './playerNavigation';

/** Who follows whom, as far as this run of the app has learned: "follower:followed". */
const useKnownFollows = create<Record<string, boolean>>()(() => ({}));

/** Tells counts of followers that are older than the player's last change from newer ones. */
export const followCounts = new NewestAnswer();

/** Blocking somebody ends it, wherever that is done. */
useAppStore.subscribe(({ user, blockedUserIds }, before) => {
  if (blockedUserIds === before.blockedUserIds) return;
  useKnownFollows.setState(Object.fromEntries(blockedUserIds.map((id) => [`${user.id}:${id}`, false])));
});

/** Nobody tells this phone what the player does on another one, or what the player on the page does. */
export const PROFILE_POLL_MS = 4000;

const countOf = (value: unknown): number | undefined =>
  value === undefined || value === null || !Number.isFinite(Number(value)) ? undefined : Number(value);

/** Whoever has blocked the player or is gone can't be reached by trying again. */
function whyNot(error: unknown): string {
  const status = refusalOf(error)?.status;
  const isOutOfReach = status === 403 || status === 404;
  return isOutOfReach ? 'Bu kullanıcıya şu an ulaşılamıyor.' : 'Bağlantı kurulamadı. Tekrar dene.';
}

/** Takes over what the service says of both sides, or works out the other one's count. */
function countFollow(userId: string, isFollowing: boolean, { following, followers }: FollowAnswer) {
  followCounts.changedHere();
  const step = isFollowing ? 1 : -1;
  useAppStore.setState(({ user, users }) => ({
    user: { ...user, following: countOf(following) ?? user.following },
    users: users.map((one) =>
      one.id === userId ? { ...one, followers: countOf(followers) ?? Math.max(0, (one.followers || 0) + step) } : one,
    ),
  }));
}

/** Whether the player follows this one, undefined until that is known, and what the button does. */
export function useFollow(player: User | undefined, navigation: PlayerNavigation) {
  const me = useAppStore(({ user }) => user.id);
  const signedIn = useAppStore(({ isAuthenticated }) => isAuthenticated);
  const userId = player?.id ?? '';
  const key = `${me}:${userId}`;
  const known = useKnownFollows((follows) => own(follows, key));
  const [unanswered, setUnanswered] = useState('');
  const [changing, setChanging] = useState(false);
  const [statuses] = useState(() => new NewestAnswer());
  const requireAuth = useRequireAuth(navigation);
  const guestGate = useGuestGate(navigation);

  const canFollow = signedIn && userId !== '' && userId !== me;
  useWhileInFront(() => {
    if (!canFollow || changing) return;
    const ask = async () => {
      const isNewest = statuses.ask();
      try {
        const { followed } = await api.followStatus(userId);
        if (isNewest()) useKnownFollows.setState({ [key]: Boolean(followed) });
      } catch {
        setUnanswered(key);
      }
    };
    return poll(ask, PROFILE_POLL_MS).stop;
  }, [canFollow, changing, userId, key, statuses]);

  const isFollowing = canFollow ? (known ?? (unanswered === key ? false : undefined)) : false;

  const change = async () => {
    const next = !isFollowing;
    const isHere = stillPlaying();
    const show = (value: boolean) => {
      statuses.changedHere();
      useKnownFollows.setState({ [key]: value });
    };
    setChanging(true);
    show(next);
    try {
      const answer = await (next ? api.follow(userId) : api.unfollow(userId)).catch(async (error) => {
        const mayHold = refusalOf(error) === null && isHere();
        const status = mayHold ? await api.followStatus(userId).catch(() => null) : null;
        if (status?.followed !== next) throw error;
        // Only the answer that got lost knew the player's own count.
        void refreshOwnRecord(useAppStore);
        return status as FollowAnswer;
      });
      if (isHere()) countFollow(userId, next, answer);
      show(Boolean(answer.followed));
    } catch (error) {
      show(!next);
      if (isHere()) AppAlert.alert(next ? 'Takip edilemedi' : 'Takip bırakılamadı', whyNot(error));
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
