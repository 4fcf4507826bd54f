import { unencryptedStore } from '../../platform/unencryptedStore';
import { vibrate } from '../../platform/vibration';
import { isRecord } from '../lookup';
import { useAppStore } from '../store';
import { type AppPrefs, DEFAULT_PREFS } from './prefsRecord';

const PREFS_KEY = 'okey_app_prefs_v1';
/** Many phones ignore shorter pulses. */
const MIN_BUZZ_MS = 35;

/** Never fails: settings that can't be read have their default values. */
export async function loadAppPrefs(): Promise<AppPrefs> {
  try {
    const stored: unknown = JSON.parse((await unencryptedStore.get(PREFS_KEY)) ?? 'null');
    return { ...DEFAULT_PREFS, ...(isRecord(stored) && stored) };
  } catch {
    return { ...DEFAULT_PREFS };
  }
}

let lastSave: Promise<unknown> = Promise.resolve();

/**
 * Stores the changes, then applies them. Waits for the previous call to finish, as two at once could undo each other's
 * changes.
 */
export function saveAppPrefs(changes: Partial<AppPrefs>): Promise<AppPrefs> {
  const save = lastSave.then(async () => {
    const merged = { ...(await loadAppPrefs()), ...changes };
    await unencryptedStore.set(PREFS_KEY, JSON.stringify(merged));
    useAppStore.setState({ prefs: merged });
    return merged;
  });
  lastSave = save.catch(() => undefined);
  return save;
}

/** Vibrates, unless the player has switched that off. The default is a short pulse. */
export function buzz(durationMs = 28): void {
  if (useAppStore.getState().prefs.vibrate === false) return;
  try {
    vibrate([0, Math.max(MIN_BUZZ_MS, durationMs)]);
  } catch {
    // If vibrating fails, go on without it.
  }
}
