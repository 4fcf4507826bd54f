import { isRecord, listOf, type UncheckedRecord } from '../lookup';
import { api } from '../service/api';
import { refusalOf } from '../service/refusal';
import { useAppStore } from '../store';
import { mapUser, type User } from './records';
import { ownUserReceiver, refreshOwnUser, sessionGuard } from './staleResponses';

interface ProfileAnswer {
  user?: UncheckedRecord;
  /** Sent instead of `user` by services that return only the gallery. */
  photos?: string[];
}

/**
 * Call this when sending a request that changes the player's own profile. `take` applies the response; `isStillSignedIn` checks
 * whether the player is still signed in, since a photo can take two minutes to upload.
 */
export function profileReceiver() {
  const isStillSignedIn = sessionGuard();
  const receiveRecord = ownUserReceiver(useAppStore);
  return {
    isStillSignedIn,
    take({ user, photos }: ProfileAnswer): boolean {
      if (!isStillSignedIn()) return false;
      if (user) {
        // A poll that was sent later may have returned earlier, without the change.
        if (!receiveRecord(user)) void refreshOwnUser(useAppStore);
      } else if (listOf(photos)) {
        const { user: currentUser, applyRemoteUser } = useAppStore.getState();
        applyRemoteUser({ ...currentUser, photos });
      }
      return true;
    },
  };
}

/**
 * Checks whether a failed profile change was made after all and only its response was lost. Returns the player's record
 * if `hasChange` finds the change in it, or else throws `error`.
 */
export async function findChange(error: unknown, hasChange: (user: User) => boolean): Promise<ProfileAnswer> {
  const loadRecord = () => api.me().catch(() => null);
  // The connection that dropped one response may drop the next one too.
  const answer = refusalOf(error) ? null : ((await loadRecord()) ?? (await loadRecord()));
  if (!isRecord(answer?.user) || !hasChange(mapUser(answer.user))) throw error;
  return answer;
}
