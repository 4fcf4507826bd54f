import { startTransition, useDeferredValue, useState } from 'react';
import { useAppStore } from '../../core/store';
import type { Table } from '../../core/store/records';
import { useWhileInSight } from '../../ui/useScreenFocus';

const openTables = () => useAppStore.getState().tables;

/**
 * The open tables. News about them is drawn between other work, so that no swipe has to wait for it, and not at all while
 * something lies over the screen.
 */
export function useOpenTables(): Table[] {
  const [tables, setTables] = useState(openTables);
  useWhileInSight(() => {
    // Whoever comes back finds the list as it is now.
    setTables(openTables());
    return useAppStore.subscribe((state, former) => {
      if (state.tables !== former.tables) startTransition(() => setTables(state.tables));
    });
  }, []);
  return tables;
}

/** Whether the tables have come. Drawn between other work, as they are: it must not come before them. */
export const useHasTables = (): boolean => useDeferredValue(useAppStore((state) => state.hasTables));
