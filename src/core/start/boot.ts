import { SERVER_AVAILABLE } from '../buildConfig';
import { isRecord } from '../lookup';
import { api } from '../service/api';
import { loadSession, markSessionReady } from '../service/session';
import { warmupUiSfx } from '../sounds';
import { useAppStore } from '../store';
import { loadAppPrefs } from '../store/prefs';
import { whenIdle } from '../whenIdle';
import { within } from '../within';
import { bootstrapFromApi, isClosed } from './bootstrap';
import { initFcm } from './push';

/**
 * In a tunnel every request waits for its full time-out. After this long the app opens with what it has, and the answers
 * are taken in as they come.
 */
const PATIENCE_MS = 10_000;

let begun: Promise<boolean> | null = null;

/** Begins before anything is drawn, so that the service answers while the phone is busy drawing. */
export function beginBoot(): void {
  begun = boot();
}

/** Gets the app ready to be shown. True when the service is closed to players. */
export function bootApp(): Promise<boolean> {
  const first = begun;
  begun = null;
  return first ?? boot();
}

async function boot(): Promise<boolean> {
  if (!SERVER_AVAILABLE) return true;
  // Opens the way to the service while the phone reads its stores; what it answers doesn't matter.
  api.health().catch(() => undefined);
  try {
    const [prefs, session] = await Promise.all([loadAppPrefs(), loadSession()]);
    useAppStore.setState({ prefs });
    // A phone makes a player for each sound, one by one: it has time for that while the service answers.
    whenIdle(warmupUiSfx);
    // Nothing is on screen yet: the service's own record, or its refusal, takes the place of this one before the player
    // sees it, and without an answer it is the one to open with. Who starts anew after an error has a newer one.
    const { isAuthenticated, applyRemoteUser } = useAppStore.getState();
    if (isRecord(session?.user) && !isAuthenticated) applyRemoteUser(session.user);
    const state = await within(PATIENCE_MS, bootstrapFromApi(useAppStore));
    void initFcm();
    return state ? state.maintenance : isClosed(useAppStore);
  } catch {
    return false;
  } finally {
    markSessionReady();
  }
}
