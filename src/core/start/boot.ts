import { SERVER_AVAILABLE } from '../buildConfig';
import { isRecord } from '../lookup';
import { api } from '../service/api';
import { loadSession, markSessionReady } from '../service/session';
import { warmupUiSfx } from '../sounds';
import { useAppStore } from '../store';
import { loadAppPrefs } from '../store/prefs';
import { waitAtMost } from '../waitAtMost';
import { whenIdle } from '../whenIdle';
import { bootstrapFromApi, isInMaintenance } from './bootstrap';
import { initFcm } from './push';

/**
 * After this long, the app opens with the data that it has. On a dead connection, it would otherwise wait until its
 * requests time out. Responses that arrive later are still applied.
 */
const TIMEOUT_MS = 10_000;

let earlyBoot: Promise<boolean> | null = null;

/** Starts loading before anything is rendered, so the service responds while the phone is busy rendering. */
export function beginBoot(): void {
  earlyBoot = boot();
}

/**
 * Prepares the app for its first screen. Resolves to true if that has to be `ServerUnavailableScreen`, because the
 * service is closed to players or this build has no service.
 */
export function bootApp(): Promise<boolean> {
  const startedBoot = earlyBoot;
  earlyBoot = null;
  return startedBoot ?? boot();
}

async function boot(): Promise<boolean> {
  if (!SERVER_AVAILABLE) return true;
  // Opens the connection to the service while the phone reads its storage. The response doesn't matter.
  api.health().catch(() => undefined);
  try {
    const [prefs, session] = await Promise.all([loadAppPrefs(), loadSession()]);
    useAppStore.setState({ prefs });
    // Load the sounds while the app waits for the service.
    whenIdle(warmupUiSfx);
    // Start with the stored record. It isn't on the screen yet, so the player doesn't notice if the service soon
    // replaces it or signs them out. If this function runs again, for example after an error, the app already has this
    // record or a newer one.
    const { isAuthenticated, applyRemoteUser } = useAppStore.getState();
    if (isRecord(session?.user) && !isAuthenticated) applyRemoteUser(session.user);
    const result = await waitAtMost(TIMEOUT_MS, bootstrapFromApi(useAppStore));
    void initFcm();
    return result ? result.maintenance : isInMaintenance(useAppStore);
  } catch {
    return false;
  } finally {
    markSessionReady();
  }
}
