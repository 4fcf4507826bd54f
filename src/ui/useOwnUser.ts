import { NavigationContext } from '@react-navigation/native';
import { useCallback, useContext, useRef, useSyncExternalStore } from 'react';
import { isAt } from '../core/navigation';
import { useAppStore } from '../core/store';
import type { User } from '../core/store/records';
import { sameData } from '../core/store/sameData';
import { onScreenSwitch } from './useScreenFocus';

let shown = useAppStore.getState().user;

function shownUser(): User {
  const { user } = useAppStore.getState();
  if (user !== shown && !isAt('Game')) shown = user;
  return shown;
}

/**
 * Returns part of the player's record. It doesn't change while a match covers the screen, since a payout would
 * re-render the tabs; the first render after the match has the new values. The result stays the same object as long as
 * its data is equal.
 */
export function useOwnUser<Part>(part: (user: User) => Part): Part {
  const held = useRef<Part>(undefined);
  const screen = useContext(NavigationContext);
  const follow = useCallback(
    (changed: () => void) => {
      const stops = [useAppStore.subscribe(changed), onScreenSwitch(changed, screen)];
      return () => {
        for (const stop of stops) stop();
      };
    },
    [screen],
  );
  const read = () => {
    const fresh = part(shownUser());
    if (!sameData(fresh, held.current)) held.current = fresh;
    return held.current as Part;
  };
  return useSyncExternalStore(follow, read, read);
}
