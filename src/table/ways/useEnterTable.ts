import { useCallback, useState } from 'react';
import { AppAlert } from '../../core/alert';
import { useAppStore } from '../../core/store';
import type { Table } from '../../core/store/records';
import { tableFailText } from '../../core/store/tables/tableFailures';
import { explainTableFail, takeSeat } from './guards';
import type { LobbyNavigation } from './quickPlay';

/** Sits the player down at a table of a list, or says what stands in the way. `entering` is the table being asked. */
export function useEnterTable(navigation: LobbyNavigation) {
  const [entering, setEntering] = useState<string | null>(null);
  const enter = useCallback(
    (table: Table, password?: string) => {
      void takeSeat(async () => {
        setEntering(table.id);
        const joined = await useAppStore.getState().joinTable(table.id, password);
        setEntering(null);
        if (joined.ok) navigation.navigate('Lobby');
        else if (!explainTableFail(joined)) AppAlert.alert('Katılamadın', tableFailText(joined.reason));
      });
    },
    [navigation],
  );
  return { enter, entering };
}
