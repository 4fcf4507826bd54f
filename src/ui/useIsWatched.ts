import { useEffect, useState } from 'react';
import { isAppAway, onAppState } from '../platform/appState';
import { useIsBusy } from './busy';
import { useScreenFocus } from './useScreenFocus';

/** Whether the player can look at this screen: it is in front, nothing lies open over it, and the app is not away. */
export function useIsWatched(): boolean {
  const inFront = useScreenFocus(true);
  const isBusy = useIsBusy();
  const [isHere, setHere] = useState(() => !isAppAway());
  useEffect(() => onAppState(setHere), []);
  return inFront && isHere && !isBusy;
}
