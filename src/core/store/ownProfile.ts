import { isRecord, type Loose, listOf } from '../lookup';
import { api } from '../service/api';
import { refusalOf } from '../service/refusal';
import { useAppStore } from '../store';
import { expectOwnRecord, refreshOwnRecord, stillPlaying } from './lateAnswers';
import { mapUser, type User } from './records';

interface ProfileAnswer {
  user?: Loose;
  /** The gallery alone. */
  photos?: string[];
}

/**
 * Call it as a request goes out that changes the player's own profile. `take` takes over what the answer makes of it;
 * `isHere` tells whether the player who asked still plays. A photo can be on its way for two minutes.
 */
export function expectProfile() {
  const isHere = stillPlaying();
  const takeRecord = expectOwnRecord(useAppStore);
  return {
    isHere,
    take({ user, photos }: ProfileAnswer): boolean {
      if (!isHere()) return false;
      if (user) {
        // A poll that went out later may have come back sooner, without the change.
        if (!takeRecord(user)) void refreshOwnRecord(useAppStore);
      } else if (listOf(photos)) {
        const { user: held, applyRemoteUser } = useAppStore.getState();
        applyRemoteUser({ ...held, photos });
      }
      return true;
    },
  };
}

/**
 * For a change of the profile that failed. When only its answer got lost, the player's record takes that one's place;
 * `isThere` tells whether the change stands in it.
 */
export async function findChange(error: unknown, isThere: (user: User) => boolean): Promise<ProfileAnswer> {
  const ask = () => api.me().catch(() => null);
  // The line that broke off one answer may do the same to the next.
  const answer = refusalOf(error) ? null : ((await ask()) ?? (await ask()));
  if (!isRecord(answer?.user) || !isThere(mapUser(answer.user))) throw error;
  return answer;
}
