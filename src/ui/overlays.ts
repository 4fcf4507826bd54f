import { useEffect, useLayoutEffect, useState } from 'react';
import { create } from 'zustand';

/** The number of open windows and sheets above the app's screens. */
const useOpenOverlays = create<{ count: number }>()(() => ({ count: 0 }));
const changeCount = (change: 1 | -1) => useOpenOverlays.setState((state) => ({ count: state.count + change }));

/** Makes the player count as busy while a window or sheet is open. */
export function useCountAsOverlay(isOpen: boolean): void {
  useLayoutEffect(() => {
    if (!isOpen) return;
    changeCount(1);
    return () => changeCount(-1);
  }, [isOpen]);
}

/**
 * Milliseconds for which the player stays busy after a sheet closes. The sheet may lead to another one, which opens
 * only once the first is gone.
 */
const BETWEEN_MS = 400;

/** Whether the player is writing, buying, reading or deciding something in a window or a sheet. */
export function useIsOverlayOpen(): boolean {
  const isOpen = useOpenOverlays((state) => state.count > 0);
  const [isBusy, setBusy] = useState(isOpen);
  if (isOpen && !isBusy) setBusy(true);
  const isLeaving = isBusy && !isOpen;
  useEffect(() => {
    if (!isLeaving) return;
    const timer = setTimeout(setBusy, BETWEEN_MS, false);
    return () => clearTimeout(timer);
  }, [isLeaving]);
  return isBusy;
}

/**
 * Whether to show something that covers the whole screen. Becomes true once that is due and the player isn't busy, and
 * then stays true for as long as it is due.
 */
export function useAfterOverlays(isDue: boolean): boolean {
  const isBusy = useIsOverlayOpen();
  const [hasAppeared, setAppeared] = useState(false);
  const isShown = isDue && (hasAppeared || !isBusy);
  if (isShown !== hasAppeared) setAppeared(isShown);
  return isShown;
}
