import { useEffect, useLayoutEffect, useState } from 'react';
import { create } from 'zustand';

/** How many windows and sheets lie over the app's screens. */
const useOpenOnes = create<{ count: number }>()(() => ({ count: 0 }));
const count = (more: 1 | -1) => useOpenOnes.setState((state) => ({ count: state.count + more }));

/** While it is open, the player is in the middle of something. */
export function useKeepsBusy(isOpen: boolean): void {
  useLayoutEffect(() => {
    if (!isOpen) return;
    count(1);
    return () => count(-1);
  }, [isOpen]);
}

/** One sheet may lead to another, which rises only when the first is gone. */
const BETWEEN_MS = 400;

/** Whether the player writes, buys, reads or decides something in a window or a sheet. */
export function useIsBusy(): boolean {
  const isOpen = useOpenOnes((state) => state.count > 0);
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

/** For what covers everything when it comes: it waits for a busy player, and then stays for as long as it is due. */
export function useOnceFree(isDue: boolean): boolean {
  const isBusy = useIsBusy();
  const [hasCome, setCome] = useState(false);
  const comes = isDue && (hasCome || !isBusy);
  if (comes !== hasCome) setCome(comes);
  return comes;
}
