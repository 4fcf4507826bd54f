import { onAppActive } from '../../platform/appState';
import { DeviceProfile } from '../../platform/deviceProfile';
import { useAppStore } from '../store';
import { isMatchRunning } from '../store/currentGame';
import type { StoreState } from '../store/storeTypes';

const AT_TABLE_STATUSES: readonly unknown[] = ['connecting', 'reconnecting', 'waiting', 'live'];

/** Whether the player's table needs the screen to stay on: waiting for others can outlast the screen timeout. */
export function wantsKeepAwake({
  lobbyTable,
  game,
  online,
}: Pick<StoreState, 'lobbyTable' | 'game' | 'online'>): boolean {
  return (
    Boolean(lobbyTable) || game?.phase === 'lobby' || isMatchRunning(game) || AT_TABLE_STATUSES.includes(online?.status)
  );
}

let isInstalled = false;
let lastSent: boolean | null = null;

export function installKeepAwake(): void {
  if (isInstalled || !DeviceProfile.setKeepScreenOn) return;
  isInstalled = true;

  const apply = () => setScreenOn(wantsKeepAwake(useAppStore.getState()));
  apply();
  useAppStore.subscribe(apply);
  onAppActive(() => {
    // The request may be gone: Android may have recreated the app's window, and browsers drop it when the page is
    // hidden. Withdraw it first, because repeating it would have no effect.
    setScreenOn(false);
    apply();
  });
}

function setScreenOn(on: boolean): void {
  if (on === lastSent) return;
  lastSent = on;
  DeviceProfile.setKeepScreenOn(on).catch(() => {
    // The next change in the store tries again.
    if (lastSent === on) lastSent = null;
  });
}
