import type { Loose } from '../../lookup';
import { mapTable, type Table } from '../records';
import { keepEqual } from '../sameData';
import type { AppState } from '../storeTypes';

const isOpen = ({ status, players }: Table) => (status === 'waiting' || status === 'full') && players.length > 0;

/**
 * The open tables of a reply, in the service's order. Several lists ask for them at the same time, and all of them keep
 * what comes from here: otherwise each would undo the other's, and every screen would be drawn anew with each poll.
 */
export function openTablesOf(listed: readonly Loose[], { lobbyTable, tables }: AppState): Table[] {
  const open = listed.map(mapTable).filter(isOpen);
  // The player's own table stays in sight, whatever the service's list leaves out.
  const isMissing = lobbyTable && lobbyTable.status !== 'playing' && !open.some(({ id }) => id === lobbyTable.id);
  return keepEqual(isMissing ? [lobbyTable, ...open] : open, tables);
}
