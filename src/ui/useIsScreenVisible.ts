import { useEffect, useState } from 'react';
import { isAppAway, onAppState } from '../platform/appState';
import { useIsOverlayOpen } from './overlays';
import { useIsScreenFocused } from './screenFocus';

/**
 * Whether the player can see this screen: it is focused, no window or sheet covers it, and the app is in the
 * foreground.
 */
export function useIsScreenVisible(): boolean {
  const inFront = useIsScreenFocused(true);
  const isBusy = useIsOverlayOpen();
  const [isInForeground, setInForeground] = useState(() => !isAppAway());
  useEffect(() => onAppState(setInForeground), []);
  return inFront && isInForeground && !isBusy;
}
