import { useCallback, useState } from 'react';
import { showTable } from '../../core/navigation';
import { useAppStore } from '../../core/store';
import type { Table } from '../../core/store/records';
import { tellRefused } from '../../core/store/tables/tooFewChips';
import { explainTableFail, takeSeat } from './guards';

/** Sits the player down at a table of a list, or says what stands in the way. `entering` is the table being asked. */
export function useEnterTable() {
  const [entering, setEntering] = useState<string | null>(null);
  const enter = useCallback((table: Table, password?: string) => {
    void takeSeat(async () => {
      setEntering(table.id);
      const joined = await useAppStore.getState().joinTable(table.id, password);
      if (joined.ok) showTable('Lobby');
      else if (!explainTableFail(joined)) await tellRefused(useAppStore, 'Katılamadın', joined.reason, table.stake);
      setEntering(null);
    });
  }, []);
  return { enter, entering };
}
