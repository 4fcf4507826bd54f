import { NavigationContext } from '@react-navigation/native';
import { useCallback, useContext, useRef, useSyncExternalStore } from 'react';
import { isScreenFocused } from '../core/navigation';
import { useAppStore } from '../core/store';
import type { User } from '../core/store/records';
import { sameData } from '../core/store/sameData';
import { onScreenSwitch } from './screenFocus';

let lastShown = useAppStore.getState().user;

function shownUser(): User {
  const { user } = useAppStore.getState();
  if (user !== lastShown && !isScreenFocused('Game')) lastShown = user;
  return lastShown;
}

/**
 * Returns part of the player's record. The result stays the same while the match's screen is in front. Otherwise each
 * payout would re-render the tabs below it. When another screen comes to the front, its first frame has the new values.
 * If the data is equal, the result also stays the same object.
 */
export function useOwnUser<Part>(select: (user: User) => Part): Part {
  const currentPart = useRef<Part>(undefined);
  const screen = useContext(NavigationContext);
  const follow = useCallback(
    (listener: () => void) => {
      const stops = [useAppStore.subscribe(listener), onScreenSwitch(listener, screen)];
      return () => {
        for (const stop of stops) stop();
      };
    },
    [screen],
  );
  const read = () => {
    const newPart = select(shownUser());
    if (!sameData(newPart, currentPart.current)) currentPart.current = newPart;
    return currentPart.current as Part;
  };
  return useSyncExternalStore(follow, read, read);
}
