import { useEffect, useState } from 'react';
import { isAppAway, onAppState } from '../platform/appState';
import { useIsOverlayOpenOrJustClosed } from './overlays';
import { useIsScreenFocused } from './screenFocus';

/**
 * Whether the player is looking at this screen: it is focused, the app is in the foreground, and no window or sheet is
 * open. Stays false for a moment after a window or sheet closes.
 */
export function useIsScreenVisible(): boolean {
  const inFront = useIsScreenFocused(true);
  const isBusy = useIsOverlayOpenOrJustClosed();
  const [isInForeground, setInForeground] = useState(() => !isAppAway());
  useEffect(() => onAppState(setInForeground), []);
  return inFront && isInForeground && !isBusy;
}
