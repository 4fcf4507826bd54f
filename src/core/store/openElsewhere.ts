import { askWindows, onWindowWord, tellWindows } from '../../platform/playerWindow';
import type { ObservedStore } from './storeTypes';

const question = (tableId: string) => `who is at ${tableId}?`;
const answer = (tableId: string) => `at ${tableId}`;

/** Another window of the browser has this table open: its lobby, its match or the results. */
export const isOpenElsewhere = (tableId: string): Promise<boolean> => askWindows(question(tableId), answer(tableId));

/** Set up once, with the store. */
export function tellOpenTable({ getState }: ObservedStore): void {
  onWindowWord((word) => {
    const { lobbyTable, game } = getState();
    const tableId = lobbyTable?.id ?? game?.tableId;
    if (tableId && word === question(tableId)) tellWindows(answer(tableId));
  });
}
