import { onAppActive } from '../../platform/appState';
import { DeviceProfile } from '../../platform/deviceProfile';
import { useAppStore } from '../store';
import type { AppState } from '../store/storeTypes';
import { isMatchRunning } from '../store/tableGame';

const AT_TABLE: readonly unknown[] = ['connecting', 'reconnecting', 'waiting', 'live'];

/** The screen stays on while the player sits at a table: turns of others can take longer than its time-out. */
export function wantsKeepAwake({
  lobbyTable,
  game,
  online,
}: Pick<AppState, 'lobbyTable' | 'game' | 'online'>): boolean {
  return Boolean(lobbyTable) || game?.phase === 'lobby' || isMatchRunning(game) || AT_TABLE.includes(online?.status);
}

let installed = false;
let lastSent: boolean | null = null;

export function installKeepAwake(): void {
  if (installed || !DeviceProfile.setKeepScreenOn) return;
  installed = true;

  const apply = () => send(wantsKeepAwake(useAppStore.getState()));
  apply();
  useAppStore.subscribe(apply);
  onAppActive(() => {
    // The phone may have built the app's window anew, and takes no notice of a wish that it believes to be fulfilled.
    send(false);
    apply();
  });
}

function send(on: boolean): void {
  if (on === lastSent) return;
  lastSent = on;
  DeviceProfile.setKeepScreenOn(on).catch(() => {
    // The next change of the store tries again.
    if (lastSent === on) lastSent = null;
  });
}
