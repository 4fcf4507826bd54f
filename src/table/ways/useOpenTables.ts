import { startTransition, useDeferredValue, useEffect, useState } from 'react';
import { useAppStore } from '../../core/store';
import type { Table } from '../../core/store/records';
import { useInSight } from '../../ui/inSight';

const openTables = () => useAppStore.getState().tables;

/**
 * The open tables. News about them is drawn between other work, so that no swipe has to wait for it, and not at all while
 * something lies over the screen.
 */
export function useOpenTables(): Table[] {
  const inSight = useInSight();
  const [tables, setTables] = useState(openTables);
  const [wasInSight, setWasInSight] = useState(inSight);
  if (wasInSight !== inSight) {
    setWasInSight(inSight);
    // Whoever comes back finds the list as it is now.
    if (inSight) setTables(openTables());
  }
  useEffect(() => {
    if (!inSight) return;
    const take = () => startTransition(() => setTables(openTables()));
    take();
    return useAppStore.subscribe((state, former) => {
      if (state.tables !== former.tables) take();
    });
  }, [inSight]);
  return tables;
}

/** Whether the tables have come. Drawn between other work, as they are: it must not come before them. */
export const useHasTables = (): boolean => useDeferredValue(useAppStore((state) => state.hasTables));
