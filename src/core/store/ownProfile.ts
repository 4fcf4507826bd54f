import { isRecord, parseList, type UncheckedRecord } from '../lookup';
import { api } from '../service/api';
import { refusalOf } from '../service/refusal';
import { useAppStore } from '../store';
import { mapUser, type User } from './records';
import { ownUserResponseReceiver, refreshOwnUser, stillSignedInGuard } from './staleResponses';

interface ProfileResponse {
  user?: UncheckedRecord;
  /** Sent instead of `user` by services that return only the gallery. */
  photos?: string[];
}

/**
 * Call this when sending a request that changes the player's own profile. `applyResponse` applies the response. It
 * returns false if the player has signed out since, for example during a photo upload, which can take two minutes. If
 * the request fails, check `isStillSignedIn` before showing an error.
 */
export function profileResponseReceiver() {
  const isStillSignedIn = stillSignedInGuard();
  const receiveRecord = ownUserResponseReceiver(useAppStore);
  return {
    isStillSignedIn,
    applyResponse({ user, photos }: ProfileResponse): boolean {
      if (!isStillSignedIn()) return false;
      if (user) {
        // The record is ignored if the response to a later poll has arrived first. That one may lack the change, so
        // load the record again.
        if (!receiveRecord(user)) void refreshOwnUser(useAppStore);
      } else if (parseList(photos)) {
        const { user: currentUser, applyRemoteUser } = useAppStore.getState();
        applyRemoteUser({ ...currentUser, photos });
      }
      return true;
    },
  };
}

/**
 * Call this when a profile change has failed. The service may have made the change, with only its response lost.
 * Resolves to a response with the player's record if `hasChange` finds the change there. Otherwise throws `error`.
 */
export async function checkFailedChange(error: unknown, hasChange: (user: User) => boolean): Promise<ProfileResponse> {
  const loadRecord = () => api.me().catch(() => null);
  // Try up to twice, because a connection that dropped one response may drop the next one too.
  const answer = refusalOf(error) ? null : ((await loadRecord()) ?? (await loadRecord()));
  if (!isRecord(answer?.user) || !hasChange(mapUser(answer.user))) throw error;
  return answer;
}
