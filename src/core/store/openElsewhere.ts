import { isAppActive } from '../../platform/appState';
import { askWindows, onWindowWord, tellWindows } from '../../platform/playerWindow';
import type { ObservedStore } from './storeTypes';

type Kind = 'is' | 'looks' | 'plays';
const question = (kind: Kind, tableId: string) => `who ${kind} at ${tableId}?`;
const answer = (kind: Kind, tableId: string) => `${kind} at ${tableId}`;
const ask = (kind: Kind, tableId: string) => askWindows(question(kind, tableId), answer(kind, tableId));

/** Another window of the browser has this table open: its lobby, its match or the results. */
export const isOpenElsewhere = (tableId: string): Promise<boolean> => ask('is', tableId);

/** The same, and the player looks at that window. */
export const isSeenElsewhere = (tableId: string): Promise<boolean> => ask('looks', tableId);

/** The same, and the match has begun there. */
export const isPlayedElsewhere = (tableId: string): Promise<boolean> => ask('plays', tableId);

/** Set up once, with the store. */
export function tellOpenTable({ getState }: ObservedStore): void {
  onWindowWord((word) => {
    const { lobbyTable, game } = getState();
    const tableId = lobbyTable?.id ?? game?.tableId;
    if (!tableId) return;
    if (word === question('is', tableId)) tellWindows(answer('is', tableId));
    if (word === question('looks', tableId) && isAppActive()) tellWindows(answer('looks', tableId));
    if (word === question('plays', tableId) && !lobbyTable && !game?.matchOver) tellWindows(answer('plays', tableId));
  });
}
