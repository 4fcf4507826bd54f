import { isAppActive, onAppState } from '../../../platform/appState';
import { isFlagSetElsewhere, setWindowFlag } from '../../../platform/browserWindows';
import type { Store } from '../storeTypes';

type Kind = 'is' | 'looks' | 'plays';
const signOf = (kind: Kind, tableId: string) => `${kind} at ${tableId}`;

/** Whether another window of the browser has this table open: its lobby, its match or the results. */
export const isOpenElsewhere = (tableId: string): Promise<boolean> => isFlagSetElsewhere(signOf('is', tableId));

/** Whether another window has this table open and the player is looking at that window. */
export const isSeenElsewhere = (tableId: string): Promise<boolean> => isFlagSetElsewhere(signOf('looks', tableId));

/** Whether another window has this table open and is in its match. */
export const isPlayedElsewhere = (tableId: string): Promise<boolean> => isFlagSetElsewhere(signOf('plays', tableId));

/** Shows the browser's other windows which table this one has open. Set up once, with the store. */
export function broadcastOpenTable({ getState, subscribe }: Store): void {
  const shown = new Map<string, () => void>();
  let isActive = isAppActive();
  const keepUp = () => {
    const { lobbyTable, game } = getState();
    const tableId = lobbyTable?.id ?? game?.tableId;
    const kinds: Kind[] = tableId ? ['is'] : [];
    if (tableId && isActive) kinds.push('looks');
    if (tableId && !lobbyTable && !game?.matchOver) kinds.push('plays');
    const signs = kinds.map((kind) => signOf(kind, tableId!));
    for (const [sign, takeDown] of shown) {
      if (signs.includes(sign)) continue;
      takeDown();
      shown.delete(sign);
    }
    for (const sign of signs) if (!shown.has(sign)) shown.set(sign, setWindowFlag(sign));
  };
  subscribe(keepUp);
  onAppState((active) => {
    isActive = active;
    keepUp();
  });
}
