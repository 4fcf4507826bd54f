import { isAppActive, onAppState } from '../../../platform/appState';
import { isFlagSetInOtherWindow, showFlagToOtherWindows } from '../../../platform/browserWindows';
import type { Store } from '../storeTypes';

type Kind = 'is' | 'looks' | 'plays';
const flagOf = (kind: Kind, tableId: string) => `${kind} at ${tableId}`;

/** Whether another window of the browser has this table open: its lobby, its match or the results. */
export const isTableOpenInOtherWindow = (tableId: string): Promise<boolean> =>
  isFlagSetInOtherWindow(flagOf('is', tableId));

/** Whether another window has this table open and isn't hidden. */
export const isTableVisibleInOtherWindow = (tableId: string): Promise<boolean> =>
  isFlagSetInOtherWindow(flagOf('looks', tableId));

/** Whether another window has this table open and is in its match. */
export const isTablePlayedInOtherWindow = (tableId: string): Promise<boolean> =>
  isFlagSetInOtherWindow(flagOf('plays', tableId));

/** Shows the browser's other windows which table this one has open. Set up once, with the store. */
export function shareOpenTableAcrossWindows({ getState, subscribe }: Store): void {
  const clearByFlag = new Map<string, () => void>();
  let isActive = isAppActive();
  const updateFlags = () => {
    const { lobbyTable, game } = getState();
    const tableId = lobbyTable?.id ?? game?.tableId;
    const kinds: Kind[] = tableId ? ['is'] : [];
    if (tableId && isActive) kinds.push('looks');
    if (tableId && !lobbyTable && !game?.matchOver) kinds.push('plays');
    const flags = kinds.map((kind) => flagOf(kind, tableId!));
    for (const [flag, clearFlag] of clearByFlag) {
      if (flags.includes(flag)) continue;
      clearFlag();
      clearByFlag.delete(flag);
    }
    for (const flag of flags) if (!clearByFlag.has(flag)) clearByFlag.set(flag, showFlagToOtherWindows(flag));
  };
  subscribe(updateFlags);
  onAppState((active) => {
    isActive = active;
    updateFlags();
  });
}
