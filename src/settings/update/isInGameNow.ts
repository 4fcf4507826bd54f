import { navigationRef } from '../../core/navigation';
import { useAppStore } from '../../core/store';
import { isMatchRunning } from '../../core/store/currentGame';
import { useCallStore } from '../../voice/callStore';

/** Whether the player is at a table, in its lobby or in a call. The update must not cover any of these. */
export function isInGameNow(): boolean {
  const { game, lobbyTable } = useAppStore.getState();
  if (isMatchRunning(game) || lobbyTable || useCallStore.getState().phase !== 'idle') return true;
  try {
    const route = navigationRef.isReady() ? navigationRef.getCurrentRoute()?.name : undefined;
    return route === 'Game' || route === 'Lobby';
  } catch {
    return false;
  }
}
