import { plainStore } from '../../platform/plainStore';
import { inOneWindow } from '../../platform/playerWindow';
import { secretStore } from '../../platform/secretStore';
import { isRecord, type Loose } from '../lookup';
import { reactions } from '../reactions';
import { sameData } from '../store/sameData';
import { api, type UserAnswer } from './api';
import { apiRequest, getAccessToken, getTokens, setTokens, type Tokens } from './http';
import { mayPassLater, refusalOf } from './refusal';

/** What keeps a player signed in across restarts. */
export interface Session {
  tokens: Tokens;
  /** The player's record as the service last sent it. */
  user: Loose;
}

const SESSION_KEY = '@pavra/session_v1';
/** What this phone is called at the service. It gets that name when somebody signs in. */
export const PHONE_KEY = '@pavra/phone_v1';
const READY_WAIT_MS = 15_000;

/** What is written last is what the next start finds, however long a write takes. */
let lastWrite: Promise<unknown> = Promise.resolve();

/** The access token that this window last read from the store or wrote there. */
let tokenInStore: string | undefined;

function inTurn<Result>(write: () => Promise<Result>): Promise<Result> {
  const written = lastWrite.then(write);
  lastWrite = written.catch(() => undefined);
  return written;
}

/** The stored session, its tokens put in place. Never fails: what can't be read is no session. */
export async function loadSession(): Promise<Session | null> {
  for (;;) {
    const write = lastWrite;
    await write;
    const session = await readSession().catch(() => null);
    // Somebody has signed in or out while the phone read, and the tokens of before must not come back.
    if (lastWrite !== write) continue;
    if (session) {
      setTokens(session.tokens);
      tokenInStore = session.tokens.access_token;
    }
    return session;
  }
}

async function readSession(): Promise<Session | null> {
  // An earlier installation kept the record unencrypted; the next save removes it there.
  const text = (await secretStore.get(SESSION_KEY)) ?? (await plainStore.get(SESSION_KEY));
  const stored: unknown = JSON.parse(text ?? 'null');
  if (!isRecord(stored) || !isRecord(stored.tokens) || !stored.tokens.access_token) return null;
  return stored as unknown as Session;
}

/** Fails for what is no session. False for one that the phone can't write down: it holds as long as the app runs. */
export async function saveSession(session: Session): Promise<boolean> {
  // A hotel's network can answer a sign-in with a page of its own, and nothing can be played with that.
  if (!session.tokens?.access_token) throw new Error('session_incomplete');
  setTokens(session.tokens);
  return inTurn(() => writeSession(session));
}

async function writeSession(session: Session): Promise<boolean> {
  const isWritten = await secretStore.set(SESSION_KEY, JSON.stringify(session));
  if (!isWritten) return false;
  tokenInStore = session.tokens.access_token;
  await plainStore.remove(SESSION_KEY);
  return true;
}

let lastKept: Session | null = null;

/** Stores the service's newest record of the signed-in player for the next start. */
export async function keepUser(user: Loose): Promise<void> {
  const tokens = getTokens();
  if (!tokens || sameData({ tokens, user }, lastKept)) return;
  await inTurn(async () => {
    const stored = await readSession().catch(() => null);
    // Another window has renewed the tokens or signed out. The old tokens here must not undo that.
    if (stored?.tokens.access_token !== tokenInStore) return;
    if (await writeSession({ tokens, user })) lastKept = { tokens, user };
  });
}

export async function clearSession(): Promise<void> {
  lastKept = null;
  setTokens(null);
  await inTurn(async () => {
    await secretStore.remove(SESSION_KEY);
    await plainStore.remove(SESSION_KEY);
    tokenInStore = undefined;
  });
}

const whoAmI = () => apiRequest<UserAnswer>('/v1/me', { renews: false });

let check: { token: string; result: Promise<Session | null> } | null = null;

/** A refresh token may work only once, so two checks of one session must not both spend it. */
function checkOnce(session: Session, work: (session: Session) => Promise<Session | null>): Promise<Session | null> {
  const token = session.tokens.access_token;
  if (check?.token === token) return check.result;
  const result = work(session).finally(() => {
    if (check?.result === result) check = null;
  });
  check = { token, result };
  return result;
}

/**
 * Checks the session with the service and renews its access token once when that has run out. Gives the newest session
 * that the phone has, whatever else goes wrong on the way, and null only when the service refuses the player.
 */
export function refreshIfNeeded(session: Session): Promise<Session | null> {
  return checkOnce(session, async () => {
    try {
      return withUser(session, await whoAmI());
    } catch (error) {
      return refusalOf(error)?.status === 401 ? renew(session) : session;
    }
  });
}

/** For a session whose access token was refused. Windows that are opened together all find it so. */
const renew = (session: Session, isLastWord = true): Promise<Session | null> =>
  inOneWindow(async () => {
    const stored = await loadSession();
    // Another one was quicker. To renew once more would take its token away, and end the session for both.
    if (stored && stored.tokens.access_token !== session.tokens.access_token) return stored;
    return renewHere(session, isLastWord);
  });

async function renewHere(session: Session, isLastWord: boolean): Promise<Session | null> {
  if (!session.tokens.refresh_token) return session;
  let tokenInPlace = session.tokens.access_token;
  let newest = session;
  try {
    const { tokens } = await api.refresh(session.tokens.refresh_token);
    // The player has signed out meanwhile; the new tokens must not bring them back.
    if (getAccessToken() !== tokenInPlace) return null;
    if (!tokens?.access_token) return session;
    newest = { tokens: { ...session.tokens, ...tokens }, user: session.user };
    tokenInPlace = tokens.access_token;
    await saveSession(newest);
    return withUser(newest, await whoAmI());
  } catch (error) {
    const refusal = refusalOf(error);
    const isFinal = refusal?.status === 401 || !mayPassLater(error);
    // Some gateways need a moment to learn of a new token, and refuse it without a reason until then.
    const isTooNew = newest !== session && refusal?.text === '';
    if (!isFinal || isTooNew) return newest;
    if (isLastWord && getAccessToken() === tokenInPlace) await clearSession();
    return null;
  }
}

const withUser = (session: Session, answer: { user?: Loose }): Session =>
  isRecord(answer.user) ? { tokens: session.tokens, user: answer.user } : session;

/**
 * For a request that was refused with 401: true when the player has to sign in again, false when the token has been
 * renewed or can't be checked now.
 */
export async function isSessionOver(): Promise<boolean> {
  const refused = getAccessToken();
  const session = await loadSession();
  if (!session?.tokens.refresh_token) return true;
  // Another window was quicker. To renew once more would take its token away, and so on without end.
  if (session.tokens.access_token !== refused) return false;
  return (await checkOnce(session, () => renew(session))) === null;
}

reactions.tokenRefused = async () => {
  const refused = getAccessToken();
  const session = await loadSession();
  if (!session?.tokens.refresh_token || session.tokens.access_token !== refused) return;
  // A session that is over stays for those who ask about it, and sign its player out.
  await checkOnce(session, () => renew(session, false));
};

let isReady = false;
let settleReady: () => void;
const ready = new Promise<void>((resolve) => {
  settleReady = resolve;
});

/** Lets `whenSessionReady` go on: the stored session has been dealt with. */
export function markSessionReady(): void {
  isReady = true;
  settleReady();
}

/** For work that must not ask the service before the tokens are in place. Never waits longer than `waitMs`. */
export function whenSessionReady(waitMs = READY_WAIT_MS): Promise<void> {
  if (isReady) return Promise.resolve();
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, waitMs);
    void ready.then(() => {
      clearTimeout(timer);
      resolve();
    });
  });
}
