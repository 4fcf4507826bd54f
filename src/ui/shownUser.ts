import { useSyncExternalStore } from 'react';
import { isAt } from '../core/navigation';
import { useAppStore } from '../core/store';
import type { User } from '../core/store/records';
import { sameData } from '../core/store/sameData';
import { onNewFront } from './useScreenFocus';

let latest = useAppStore.getState().user;
let shown = latest;

function shownUser(): User {
  const { user } = useAppStore.getState();
  if (user !== latest && !isAt('Game')) {
    latest = user;
    // A match that has changed nothing in the end draws nothing.
    if (!sameData(user, shown)) shown = user;
  }
  return shown;
}

function follow(changed: () => void): () => void {
  const stops = [useAppStore.subscribe(changed), onNewFront(changed)];
  return () => {
    for (const stop of stops) stop();
  };
}

/**
 * What the player's record says. It stays as it was while a match lies over the screen: one that pays out draws no tabs.
 * The first picture after it shows the new one.
 */
export function useShownUser<Part>(part: (user: User) => Part): Part {
  const read = () => part(shownUser());
  return useSyncExternalStore(follow, read, read);
}
