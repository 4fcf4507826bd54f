import type { Loose } from '../../lookup';
import { mapTable, type Table } from '../records';
import { keepEqual } from '../sameData';
import type { AppState } from '../storeTypes';

const isOpen = ({ status, players }: Table) => (status === 'waiting' || status === 'full') && players.length > 0;

/**
 * Returns the open tables of a response, in the service's order. Several lists poll them at the same time, and all of
 * them must store this result. Otherwise they would overwrite each other's, and every screen would re-render with each
 * poll.
 */
export function openTablesOf(listed: readonly Loose[], { lobbyTable, tables }: AppState): Table[] {
  const open = listed.map(mapTable).filter(isOpen);
  // The player's own table stays in the list, even if the service leaves it out.
  const isMissing = lobbyTable && lobbyTable.status !== 'playing' && !open.some(({ id }) => id === lobbyTable.id);
  return keepEqual(isMissing ? [lobbyTable, ...open] : open, tables);
}
