import { plainStore } from '../../platform/plainStore';
import { vibrate } from '../../platform/vibration';
import { isRecord } from '../lookup';
import { useAppStore } from '../store';
import { type AppPrefs, DEFAULT_PREFS } from './prefsRecord';

const PREFS_KEY = 'okey_app_prefs_v1';
/** Many phones don't answer to a shorter pulse. */
const SHORTEST_BUZZ_MS = 35;

/** Never fails: what can't be read counts as never chosen. */
export async function loadAppPrefs(): Promise<AppPrefs> {
  try {
    const stored: unknown = JSON.parse((await plainStore.get(PREFS_KEY)) ?? 'null');
    return { ...DEFAULT_PREFS, ...(isRecord(stored) && stored) };
  } catch {
    return { ...DEFAULT_PREFS };
  }
}

let lastSave: Promise<unknown> = Promise.resolve();

/** Stores the changes and then shows them. Saves wait for each other, so that none takes back what another changed. */
export function saveAppPrefs(changes: Partial<AppPrefs>): Promise<AppPrefs> {
  const save = lastSave.then(async () => {
    const merged = { ...(await loadAppPrefs()), ...changes };
    await plainStore.set(PREFS_KEY, JSON.stringify(merged));
    useAppStore.setState({ prefs: merged });
    return merged;
  });
  lastSave = save.catch(() => undefined);
  return save;
}

/** Vibrates, if the player wants that: for a moment, as an answer to a touch, unless told otherwise. */
export function buzz(durationMs = 28): void {
  if (useAppStore.getState().prefs.vibrate === false) return;
  try {
    vibrate([0, Math.max(SHORTEST_BUZZ_MS, durationMs)]);
  } catch {
    // A phone that can't vibrate plays on without it.
  }
}
