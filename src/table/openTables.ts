import { api } from '../core/api';
import { stillPlaying } from '../core/generalActions';
import { getAccessToken } from '../core/http';
import { mapTable, type Table } from '../core/records';
import { keepEqual } from '../core/sameData';
import { useAppStore } from '../core/store';

const isOpen = ({ status, players }: Table) => (status === 'waiting' || status === 'full') && players.length > 0;

/** The tables where one may still sit down, in the service's order. Null when nobody is signed in or nothing came. */
async function askForTables(): Promise<Table[] | null> {
  if (!getAccessToken()) return null;
  const here = stillPlaying(useAppStore.getState);
  const answer = await api.tables().catch(() => null);
  return Array.isArray(answer?.tables) && here() ? answer.tables.map(mapTable).filter(isOpen) : null;
}

/** Puts the open tables of this moment into the store, for a choice among them. */
export async function refreshOpenTables(): Promise<Table[] | null> {
  const open = await askForTables();
  if (!open) return null;
  const tables = keepEqual(open, useAppStore.getState().tables);
  useAppStore.setState({ tables });
  return tables;
}

/** What makes a difference to somebody who looks for a table. */
const signatureOf = (tables: Table[]) =>
  tables
    .map(({ id, status, players, stake, gameType, maxPlayers, options }) =>
      [id, status, players.map((player) => player.id), stake, gameType, maxPlayers, JSON.stringify(options) ?? ''].join(
        ':',
      ),
    )
    .join('|');

/** Keeps the list of tables fresh while the player looks at it. Nothing is drawn unless somebody came, went or began. */
export async function fetchOpenTables(): Promise<void> {
  const open = await askForTables();
  if (!open) return;
  const { lobbyTable, tables } = useAppStore.getState();
  const isMissing = lobbyTable?.status === 'waiting' && !open.some(({ id }) => id === lobbyTable.id);
  const next = isMissing ? [lobbyTable, ...open] : open;
  if (signatureOf(next) !== signatureOf(tables)) useAppStore.setState({ tables: keepEqual(next, tables) });
}
