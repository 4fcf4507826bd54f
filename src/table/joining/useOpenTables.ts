import { startTransition, useDeferredValue, useState } from 'react';
import { useAppStore } from '../../core/store';
import type { Table } from '../../core/store/records';
import { useWhileUncovered } from '../../ui/useScreenFocus';

const openTables = () => useAppStore.getState().tables;

/**
 * Returns the open tables. Changes render as a transition, so no swipe has to wait for them, and not at all while
 * something covers the screen.
 */
export function useOpenTables(): Table[] {
  const [tables, setTables] = useState(openTables);
  useWhileUncovered(() => {
    // Show the current list when the screen is visible again.
    setTables(openTables());
    return useAppStore.subscribe((state, previous) => {
      if (state.tables !== previous.tables) startTransition(() => setTables(state.tables));
    });
  }, []);
  return tables;
}

/** Whether the tables have loaded. Deferred like the tables themselves, so it doesn't turn true before they show. */
export const useHasTables = (): boolean => useDeferredValue(useAppStore((state) => state.hasTables));
