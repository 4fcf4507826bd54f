import type { Loose } from '../lookup';
import { useAppStore } from '../store';
import { expectOwnRecord, refreshOwnRecord, stillPlaying } from './lateAnswers';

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
      } else if (Array.isArray(photos)) {
        const { user: held, applyRemoteUser } = useAppStore.getState();
        applyRemoteUser({ ...held, photos });
      }
      return true;
    },
  };
}
