import { startTransition, useEffect, useState } from 'react';
import { useAppStore } from '../../core/store';
import type { Table } from '../../core/store/records';

/** The open tables. News about them is drawn between other work, so that no swipe has to wait for it. */
export function useOpenTables(): Table[] {
  const [tables, setTables] = useState(() => useAppStore.getState().tables);
  useEffect(() => {
    const take = () => startTransition(() => setTables(useAppStore.getState().tables));
    take();
    return useAppStore.subscribe((state, former) => {
      if (state.tables !== former.tables) take();
    });
  }, []);
  return tables;
}
