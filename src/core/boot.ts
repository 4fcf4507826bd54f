import { warmupUiSfx } from '../ui/sounds';
import { api } from './api';
import { bootstrapFromApi } from './bootstrap';
import { SERVER_AVAILABLE } from './buildConfig';
import { getAccessToken } from './http';
import { isRecord } from './lookup';
import { loadAppPrefs } from './prefs';
import { initFcm } from './push';
import { loadSession, markSessionReady, refreshIfNeeded, type Session, saveSession } from './session';
import { useAppStore } from './store';

/**
 * In a tunnel every request waits for its full time-out. After this long the app opens with what it has, and the answers
 * are taken in as they come.
 */
const PATIENCE_MS = 10_000;

const ignore = () => undefined;

/** Gets the app ready to be shown. True when the service is closed to players. */
export async function bootApp(): Promise<boolean> {
  if (!SERVER_AVAILABLE) return true;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const patience = new Promise<null>((resolve) => {
    timer = setTimeout(() => resolve(null), PATIENCE_MS);
  });
  try {
    useAppStore.setState({ prefs: await loadAppPrefs() });
    warmupUiSfx();
    await Promise.race([api.health().catch(ignore), patience]);
    await restorePlayer(patience);
    markSessionReady();
    const state = await Promise.race([bootstrapFromApi(useAppStore), patience]);
    void initFcm();
    return state?.maintenance ?? false;
  } catch {
    return false;
  } finally {
    clearTimeout(timer);
    markSessionReady();
  }
}

/** Signs the stored player in, with the service's newest record when it answers in time. */
async function restorePlayer(patience: Promise<null>): Promise<void> {
  const session = await loadSession();
  if (!session) return;
  const check = refreshIfNeeded(session).then(takeSession);
  const answered = await Promise.race([check.then(() => true), patience]);
  if (!answered && getAccessToken() && isRecord(session.user)) useAppStore.getState().applyRemoteUser(session.user);
}

async function takeSession(session: Session | null): Promise<void> {
  const { isAuthenticated, applyRemoteUser, logout } = useAppStore.getState();
  if (!session) {
    // The service has turned the player down after the app had opened with the stored session.
    if (isAuthenticated && !getAccessToken()) logout();
    return;
  }
  if (!isRecord(session.user) || getAccessToken() !== session.tokens.access_token) return;
  applyRemoteUser(session.user);
  await saveSession(session).catch(ignore);
}
