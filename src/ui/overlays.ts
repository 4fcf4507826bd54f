import { useEffect, useLayoutEffect, useState } from 'react';
import { create } from 'zustand';

/** The number of windows and sheets that `useCountAsOverlay` currently counts as open. */
const useOpenOverlays = create<{ count: number }>()(() => ({ count: 0 }));
const changeCount = (change: 1 | -1) => useOpenOverlays.setState((state) => ({ count: state.count + change }));

/** Counts a window or sheet as open while `isOpen` is true. The player then counts as busy. */
export function useCountAsOverlay(isOpen: boolean): void {
  useLayoutEffect(() => {
    if (!isOpen) return;
    changeCount(1);
    return () => changeCount(-1);
  }, [isOpen]);
}

/**
 * Milliseconds for which the player still counts as busy after a window or sheet closes. It may lead to another one,
 * which opens only once the first is gone.
 */
const BUSY_AFTER_CLOSE_MS = 400;

/**
 * Whether the player counts as busy, because a window or a sheet is open. Stays true for a moment after the last one
 * closes.
 */
export function useIsOverlayOpenOrJustClosed(): boolean {
  const isOpen = useOpenOverlays((state) => state.count > 0);
  const [isBusy, setBusy] = useState(isOpen);
  if (isOpen && !isBusy) setBusy(true);
  const hasJustClosed = isBusy && !isOpen;
  useEffect(() => {
    if (!hasJustClosed) return;
    const timer = setTimeout(setBusy, BUSY_AFTER_CLOSE_MS, false);
    return () => clearTimeout(timer);
  }, [hasJustClosed]);
  return isBusy;
}

/**
 * Whether to show content that covers the whole screen. `isDue` is true while there is a reason to show it. The content
 * appears only when no window or sheet is open, and then stays until `isDue` is false.
 */
export function useCanCoverScreen(isDue: boolean): boolean {
  const isBusy = useIsOverlayOpenOrJustClosed();
  const [hasAppeared, setAppeared] = useState(false);
  const isShown = isDue && (hasAppeared || !isBusy);
  if (isShown !== hasAppeared) setAppeared(isShown);
  return isShown;
}
