import { useCallback, useState } from 'react';
import { showTable } from '../../core/navigation';
import { useAppStore } from '../../core/store';
import type { Table } from '../../core/store/records';
import { explainSeatRefusal } from '../../core/store/tables/tooFewChips';
import { explainTableFail, runSeatAttempt } from './seatAttempt';

/** `enter` tries to seat the player at a listed table. `entering` is the id of the table being joined. */
export function useEnterTable() {
  const [entering, setEntering] = useState<string | null>(null);
  const enter = useCallback((table: Table, password?: string) => {
    void runSeatAttempt(async () => {
      setEntering(table.id);
      const joined = await useAppStore.getState().joinTable(table.id, password);
      if (joined.ok) showTable('Lobby');
      else if (!explainTableFail(joined))
        await explainSeatRefusal(useAppStore, 'Katılamadın', joined.reason, table.stake);
      setEntering(null);
    });
  }, []);
  return { enter, entering };
}
