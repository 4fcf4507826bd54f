import { withCrossWindowLock } from '../../platform/browserWindows';
import { secretStore } from '../../platform/secretStore';
import { unencryptedStore } from '../../platform/unencryptedStore';
import { appCallbacks } from '../appCallbacks';
import { isRecord, type UncheckedRecord } from '../lookup';
import { sameData } from '../store/sameData';
import { api, type UserResponse } from './api';
import { apiRequest, getAccessToken, getTokens, type SignInTokens, setTokens } from './http';
import { isRetryable, refusalOf } from './refusal';

/** What the phone stores to keep a player signed in when the app restarts. */
export interface Session {
  tokens: SignInTokens;
  /** The player's record, as sent by the service. */
  user: UncheckedRecord;
}

const SESSION_KEY = '@pavra/session_v1';
/** Storage key of this phone's id at the service. The first attempt to sign in creates the id. */
export const PHONE_ID_KEY = '@pavra/phone_v1';
const READY_TIMEOUT_MS = 15_000;

/**
 * The latest write to the store. The next one waits for it, however long it takes, so that an older session can't
 * overwrite a newer one.
 */
let lastWrite: Promise<unknown> = Promise.resolve();

/** The access token of the session that this window last loaded or saved. */
let tokenInStore: string | undefined;

function enqueueWrite<Result>(write: () => Promise<Result>): Promise<Result> {
  const result = lastWrite.then(write);
  lastWrite = result.catch(() => undefined);
  return result;
}

/** Loads the stored session and sets its tokens. Returns null if there is none or it can't be read; never rejects. */
export async function loadSession(): Promise<Session | null> {
  for (;;) {
    const write = lastWrite;
    await write;
    const session = await readSession().catch(() => null);
    // The stored session may have changed while it was being read, for example because the player signed out. Read it
    // again, or the old tokens could come back.
    if (lastWrite !== write) continue;
    if (session) {
      setTokens(session.tokens);
      tokenInStore = session.tokens.access_token;
    }
    return session;
  }
}

async function readSession(): Promise<Session | null> {
  // Earlier versions of the app stored the record unencrypted, in `unencryptedStore`. The next successful save removes
  // it from there.
  const text = (await secretStore.get(SESSION_KEY)) ?? (await unencryptedStore.get(SESSION_KEY));
  const stored: unknown = JSON.parse(text ?? 'null');
  if (!isRecord(stored) || !isRecord(stored.tokens) || !stored.tokens.access_token) return null;
  return stored as unknown as Session;
}

/**
 * Saves a session and sets its tokens. Resolves to false if the phone can't store the session, which may then last only
 * until the app closes. Rejects if the session has no token.
 */
export async function saveSession(session: Session): Promise<boolean> {
  // Any field of a response can be missing, even the tokens of a sign-in.
  if (!session.tokens?.access_token) throw new Error('session_incomplete');
  setTokens(session.tokens);
  return enqueueWrite(() => writeSession(session));
}

async function writeSession(session: Session): Promise<boolean> {
  const isWritten = await secretStore.set(SESSION_KEY, JSON.stringify(session));
  // Do this even if the phone couldn't store the session, because `secretStore` returns it until the app closes.
  tokenInStore = session.tokens.access_token;
  if (isWritten) await unencryptedStore.remove(SESSION_KEY);
  return isWritten;
}

let lastSaved: Session | null = null;

/** Saves the service's latest record of the signed-in player for the next start. */
export async function saveOwnUser(user: UncheckedRecord): Promise<void> {
  const tokens = getTokens();
  if (!tokens || sameData({ tokens, user }, lastSaved)) return;
  await enqueueWrite(async () => {
    const stored = await readSession().catch(() => null);
    // Another window may have renewed the tokens or signed out. Writing the old tokens would undo that.
    if (stored?.tokens.access_token !== tokenInStore) return;
    if (await writeSession({ tokens, user })) lastSaved = { tokens, user };
  });
}

export async function clearSession(): Promise<void> {
  lastSaved = null;
  setTokens(null);
  await enqueueWrite(async () => {
    await secretStore.remove(SESSION_KEY);
    await unencryptedStore.remove(SESSION_KEY);
    tokenInStore = undefined;
  });
}

const loadOwnUser = () => apiRequest<UserResponse>('/v1/me', { renews: false });

let currentCheck: { token: string; result: Promise<Session | null> } | null = null;

/** Shares one check between simultaneous callers, because a refresh token may work only once. */
function checkOnce(session: Session, runCheck: (session: Session) => Promise<Session | null>): Promise<Session | null> {
  const token = session.tokens.access_token;
  if (currentCheck?.token === token) return currentCheck.result;
  const result = runCheck(session).finally(() => {
    if (currentCheck?.result === result) currentCheck = null;
  });
  currentCheck = { token, result };
  return result;
}

/**
 * Checks the session with the service, and renews its access token once if that has expired. Returns the session with
 * any new data, even after errors. Returns null only if the session is over, or if the player has signed out, or in
 * again, by now.
 */
export function refreshIfNeeded(session: Session): Promise<Session | null> {
  return checkOnce(session, async () => {
    try {
      return withUser(session, await loadOwnUser());
    } catch (error) {
      return refusalOf(error)?.status === 401 ? renew(session) : session;
    }
  });
}

/**
 * Renews a session whose access token was refused. Only one window does so at a time, because windows that were opened
 * together may all find the token expired. If the service refuses to renew the session, `canEndSession` decides whether
 * to clear it.
 */
const renew = (session: Session, canEndSession = true): Promise<Session | null> =>
  withCrossWindowLock(async () => {
    const stored = await loadSession();
    // A newer token is stored by now, usually because another window has renewed this one. The old refresh token may no
    // longer work, and a refusal could end the session for both windows.
    if (stored && stored.tokens.access_token !== session.tokens.access_token) return stored;
    return renewInThisWindow(session, canEndSession);
  });

async function renewInThisWindow(session: Session, canEndSession: boolean): Promise<Session | null> {
  if (!session.tokens.refresh_token) return session;
  let expectedToken = session.tokens.access_token;
  let newest = session;
  try {
    const { tokens } = await api.refresh(session.tokens.refresh_token);
    // The player has signed out, or in again, by now. The new tokens must not undo that.
    if (getAccessToken() !== expectedToken) return null;
    if (!tokens?.access_token) return session;
    newest = { tokens: { ...session.tokens, ...tokens }, user: session.user };
    expectedToken = tokens.access_token;
    await saveSession(newest);
    return withUser(newest, await loadOwnUser());
  } catch (error) {
    const refusal = refusalOf(error);
    const isFinal = refusal?.status === 401 || !isRetryable(error);
    // Some gateways take a moment to accept a new token, and refuse it without a reason until then.
    const isTooNew = newest !== session && refusal?.text === '';
    if (!isFinal || isTooNew) return newest;
    if (canEndSession && getAccessToken() === expectedToken) await clearSession();
    return null;
  }
}

const withUser = (session: Session, answer: { user?: UncheckedRecord }): Session =>
  isRecord(answer.user) ? { tokens: session.tokens, user: answer.user } : session;

/**
 * Checks the session after a request was refused with 401. Returns true if that session is over, or if the phone can't
 * read it. Returns false if its token has been renewed, or if the check fails, for example without a connection.
 */
export async function isSessionOver(): Promise<boolean> {
  const refusedToken = getAccessToken();
  const session = await loadSession();
  if (!session?.tokens.refresh_token) return true;
  // A newer token is stored by now, usually because another window has renewed the refused one. If this window renewed
  // it again, the other window would have to do the same, and so on forever.
  if (session.tokens.access_token !== refusedToken) return false;
  return (await checkOnce(session, () => renew(session))) === null;
}

appCallbacks.tokenRefused = async () => {
  const refusedToken = getAccessToken();
  const session = await loadSession();
  if (!session?.tokens.refresh_token || session.tokens.access_token !== refusedToken) return;
  // Keep the session even if it is over: `isSessionOver` checks it too, and its caller signs the player out.
  await checkOnce(session, () => renew(session, false));
};

let isReady = false;
let resolveReady: () => void;
const ready = new Promise<void>((resolve) => {
  resolveReady = resolve;
});

/** Makes `whenSessionReady` resolve, because the session has been checked or the app no longer waits for that. */
export function markSessionReady(): void {
  isReady = true;
  resolveReady();
}

/** Resolves once the app has checked the session or no longer waits for that, but after `waitMs` at the latest. */
export function whenSessionReady(waitMs = READY_TIMEOUT_MS): Promise<void> {
  if (isReady) return Promise.resolve();
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, waitMs);
    void ready.then(() => {
      clearTimeout(timer);
      resolve();
    });
  });
}
