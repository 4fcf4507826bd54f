import { appendFileToForm } from '../../platform/formFile';
import { appCallbacks } from '../appCallbacks';
import { API_HOST, WS_HOST } from '../buildConfig';
import { GAME_KEYS } from '../catalog';
import { isRecord, type UncheckedRecord } from '../lookup';
import { startStopwatch, unstartedStopwatch } from '../stopwatch';
import { sameSignInGuard } from '../store/internalStoreState';
import { ApiFailure, refusalOf } from './refusal';
import { noteServiceTime } from './serviceTime';

export const API_BASE = API_HOST;
export const WS_URL = WS_HOST;

/** The games that this app can play. The service gets this list, and then offers only tables for these games. */
export const CLIENT_GAMES = GAME_KEYS;

const REQUEST_TIMEOUT_MS = 20_000;
const UPLOAD_TIMEOUT_MS = 120_000;

export interface SignInTokens {
  access_token: string;
  refresh_token?: string;
}

let currentTokens: SignInTokens | null = null;

export function setTokens(tokens: SignInTokens | null): void {
  currentTokens = tokens?.access_token ? tokens : null;
}

export const getTokens = (): SignInTokens | null => currentTokens;
export const getAccessToken = (): string | null => currentTokens?.access_token ?? null;

let staleCount = 0;

/**
 * Returns a number that increases when the displayed balance may have become wrong. That happens if a request that may
 * have changed something gets no valid response, or if `markBalanceStale` is called. It also happens if the service
 * refuses a request for lack of chips, because the player may have spent some on another phone.
 */
export const getBalanceStaleCount = (): number => staleCount;

/**
 * Marks the displayed balance as doubtful. Call this if the balance may have changed and the phone doesn't have the new
 * one.
 */
export const markBalanceStale = (): void => {
  staleCount += 1;
};

let changesSent = 0;
let changesInFlight = 0;

/**
 * Call this before requesting data that the player's own changes on this phone could outdate. When the response is
 * here, the returned function returns false if a change was in flight when the data was requested, or has been sent
 * since.
 */
export function noOwnChangeSinceGuard(): () => boolean {
  const sentBefore = changesSent;
  const wasIdle = changesInFlight === 0;
  return () => wasIdle && changesSent === sentBefore;
}

export interface RequestOptions extends Omit<RequestInit, 'body' | 'headers' | 'signal'> {
  /** A form, or JSON that the caller has already serialized. */
  body?: string | FormData;
  json?: boolean;
  /** False sends the request without the player's token. */
  auth?: boolean;
  /** The token of the player who makes the request. Needed if they may have signed out by now. */
  token?: string | null;
  /** False keeps the token from being renewed if it is refused, for requests that check whether it is still valid. */
  renews?: boolean;
  /**
   * What a successful response has to contain. If that is missing, the request fails, because a captive portal may have
   * responded instead of the service. With "reply", a 200 must have a body. With "content", every response must have
   * fields.
   */
  needs?: 'reply' | 'content';
  headers?: Record<string, string>;
  signal?: AbortSignal;
  timeoutMs?: number;
}

const RENEWAL_PAUSE_MS = 60_000;

/**
 * The last token that was refused although it had just been renewed. For a minute, `apiRequest` doesn't renew it again,
 * because the next token would be refused too: either the service refuses that request with any token, or a gateway
 * takes a moment to accept new tokens. After that minute, the token may really have expired.
 */
let refusedRenewal = { token: '', since: unstartedStopwatch };

/**
 * The replacement of each access token that `apiRequest` has renewed. With it, a caller that has kept the old token can
 * still send requests for its player.
 */
const replacementTokens = new Map<string, string>();

function tokenOf({ auth, token }: RequestOptions): string | null {
  if (auth === false) return null;
  if (!token) return getAccessToken();
  let newest = token;
  while (replacementTokens.has(newest)) newest = replacementTokens.get(newest)!;
  return newest;
}

/**
 * Sends a request to the service. Unless `needs` rejects it, an empty response becomes an empty record. If the
 * signed-in player's access token has expired, it is renewed and the request sent again: their first tap in the morning
 * must not fail.
 */
export async function apiRequest<Answer = UncheckedRecord>(
  path: string,
  options: RequestOptions = {},
): Promise<Answer> {
  const token = tokenOf(options);
  const isCurrent = token === getAccessToken();
  const isSameSignIn = sameSignInGuard();
  try {
    return await send(path, options);
  } catch (error) {
    // A 401 from `/v1/auth/` refuses a refresh token or the credentials of a sign-in, not the access token.
    const isAboutToken = options.renews !== false && !path.startsWith('/v1/auth/');
    if (refusalOf(error)?.status !== 401 || !isAboutToken || !token) throw error;
    const isTooSoon = token === refusedRenewal.token && refusedRenewal.since() < RENEWAL_PAUSE_MS;
    if (isCurrent && getAccessToken() === token && !isTooSoon) await appCallbacks.tokenRefused();
    const currentToken = getAccessToken();
    if (isCurrent && isSameSignIn() && currentToken && currentToken !== token) {
      replacementTokens.set(token, currentToken);
      replacementTokens.delete(currentToken);
    }
    const renewedToken = options.token || isSameSignIn() ? tokenOf(options) : null;
    if (!renewedToken || renewedToken === token) throw error;
    return send<Answer>(path, options).catch((retryError) => {
      if (refusalOf(retryError)?.status === 401) refusedRenewal = { token: renewedToken, since: startStopwatch() };
      throw retryError;
    });
  }
}

async function send<Answer>(path: string, options: RequestOptions): Promise<Answer> {
  checkPath(path);
  const {
    json,
    auth: _auth,
    token: _token,
    renews: _renews,
    needs,
    timeoutMs,
    headers: ownHeaders,
    signal,
    ...request
  } = options;
  const isForm = request.body instanceof FormData;
  const headers: Record<string, string> = { Accept: 'application/json', ...ownHeaders };
  if (json !== false && !isForm) headers['Content-Type'] = 'application/json';
  const token = tokenOf(options);
  if (token) headers.Authorization = `Bearer ${token}`;

  const controller = new AbortController();
  const abort = () => controller.abort();
  if (signal?.aborted) abort();
  signal?.addEventListener('abort', abort);
  const timer = setTimeout(abort, timeoutMs ?? (isForm ? UPLOAD_TIMEOUT_MS : REQUEST_TIMEOUT_MS));
  const isChange = (request.method ?? 'GET') !== 'GET';
  // A phone may repeat a request automatically if its connection drops. This key lets the service recognize the repeat
  // and respond as before.
  if (isChange) headers['Idempotency-Key'] = `${Date.now()}-${Math.random()}`;
  changesSent += Number(isChange);
  changesInFlight += Number(isChange);

  try {
    const response = await fetch(API_BASE + path, { ...request, headers, signal: controller.signal });
    noteServiceTime(response.headers?.get('date'));
    const text = await response.text().catch((error) => {
      // A response that breaks off must fail here. As an empty record, it would pass for a success.
      throw controller.signal.aborted ? new Error('timeout') : error;
    });
    // Accept a complete response even after the timeout. When the player returns to the app, overdue timers fire before
    // the response is read.
    const body = parseBody(text);
    if (!response.ok) throw new ApiFailure(response.status, isRecord(body) ? body : {}, /^\s*</.test(text));
    // A captive portal may report success for anything, even a purchase.
    const lacksReply = needs === 'reply' && response.status === 200 && text === '';
    if (!body || lacksReply || (needs === 'content' && Object.keys(body).length === 0)) {
      throw new Error('network error: incomplete response');
    }
    return body as Answer;
  } catch (error) {
    const refusal = refusalOf(error);
    if (refusal ? refusal.says('chips') : isChange) staleCount += 1;
    if (refusal?.says('consent_required')) appCallbacks.consentMissing();
    throw error;
  } finally {
    changesInFlight -= Number(isChange);
    clearTimeout(timer);
    signal?.removeEventListener('abort', abort);
  }
}

/**
 * Rejects paths in which a step is "." or "..". Ids in a path can come from a push message, and encoding doesn't change
 * dots. With an id of "..", the request would become another operation, sent with the player's token.
 */
function checkPath(path: string): void {
  const [steps] = path.split('?');
  if (!path.startsWith('/') || steps.split('/').some((step) => step === '.' || step === '..')) {
    throw new Error('invalid_path');
  }
}

/**
 * Matches ids that the service sends as numbers, so that they can be converted to text. Leaves out `playId` and the ids
 * of voice sessions and of the question of the day, because the app sends those back as they came. The pattern has to
 * begin with literal text. Long lists arrive every few seconds, and with another beginning, such as a lookbehind, a
 * phone could need longer to search a response than to parse it.
 */
const NUMERIC_IDS = /d":\s*(\d+)(?=\s*[,}])(?<=([_"]i|(?<!play)I)d":\s*\d+)(?<!"(session|question)":\s*\{[^{}]*)/g;

/** Matches an empty body and plain text such as "OK", but neither JSON records and lists nor web pages. */
const NO_FIELDS = /^\s*([^\s<{[]|$)/;

/** Returns undefined for a web page and for incomplete JSON. */
function parseBody(text: string): object | undefined {
  if (NO_FIELDS.test(text)) return {};
  try {
    return JSON.parse(text.replace(NUMERIC_IDS, 'd":"$1"'));
  } catch {
    return undefined;
  }
}

/** A picture chosen by the player. */
export interface PickedPhoto {
  uri: string;
  type?: string;
  fileName?: string;
}

const PICTURE_NAME = /\.(jpg|jpeg|png|webp|gif)$/i;

async function sendPhoto<Answer>(path: string, field: string, photo: PickedPhoto, name: string): Promise<Answer> {
  const form = new FormData();
  await appendFileToForm(form, field, { uri: addFileScheme(photo.uri), type: photo.type || 'image/jpeg', name });
  return apiRequest<Answer>(path, { method: 'POST', body: form, json: false, needs: 'content' });
}

/** Adds `file://` to a plain file path. */
export function addFileScheme(uri: string): string {
  return !uri || /^(file:\/\/|content:\/\/|http|blob:|data:)/.test(uri) ? uri : `file://${uri}`;
}

const pictureName = (photo: PickedPhoto, prefix: string) =>
  photo.fileName && PICTURE_NAME.test(photo.fileName) ? photo.fileName : `${prefix}_${Date.now()}.jpg`;

export interface PhotoUploadResponse {
  user?: UncheckedRecord;
  photos?: string[];
  avatarUrl?: string;
  pendingAvatar?: string;
}

export const uploadAvatar = (photo: PickedPhoto) =>
  sendPhoto<PhotoUploadResponse>('/v1/me/avatar', 'avatar', photo, pictureName(photo, 'avatar'));

export const uploadGallery = (photo: PickedPhoto) =>
  sendPhoto<PhotoUploadResponse>('/v1/me/gallery', 'photo', photo, pictureName(photo, 'photo'));

export const sendChatImage = (threadId: string, photo: PickedPhoto, clientId: string) =>
  sendPhoto<{ chips?: number; message?: { text?: string } }>(
    `/v1/chats/${encodeURIComponent(threadId)}/image?clientId=${encodeURIComponent(clientId)}`,
    'photo',
    photo,
    photo.fileName || `chat_${Date.now()}.jpg`,
  );
