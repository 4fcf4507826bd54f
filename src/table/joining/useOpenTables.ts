import { startTransition, useDeferredValue, useState } from 'react';
import { useAppStore } from '../../core/store';
import type { Table } from '../../core/store/records';
import { useWhileUncovered } from '../../ui/screenFocus';

const openTables = () => useAppStore.getState().tables;

/**
 * Returns the open tables. When they change, the screen re-renders in a transition, so that no swipe has to wait. A
 * screen below another one doesn't re-render.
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
export const useHasLoadedTables = (): boolean => useDeferredValue(useAppStore((state) => state.hasTables));
