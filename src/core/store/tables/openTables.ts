import type { UncheckedRecord } from '../../lookup';
import { mapTable, type Table } from '../records';
import { reuseUnchanged } from '../sameData';
import type { StoreState } from '../storeTypes';

const isOpen = ({ status, players }: Table) => (status === 'waiting' || status === 'full') && players.length > 0;

/**
 * Returns the open tables of a response, in the service's order. Store this result wherever the app replaces its list
 * of tables: it reuses the records of unchanged tables, which avoids re-renders.
 */
export function openTablesFromResponse(
  listed: readonly UncheckedRecord[],
  { lobbyTable, tables }: StoreState,
): Table[] {
  const open = listed.map(mapTable).filter(isOpen);
  // The table of the player's lobby stays in the list, even if the service leaves it out.
  const isMissing = lobbyTable && lobbyTable.status !== 'playing' && !open.some(({ id }) => id === lobbyTable.id);
  return reuseUnchanged(isMissing ? [lobbyTable, ...open] : open, tables);
}
