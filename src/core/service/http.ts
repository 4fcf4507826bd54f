import { appendFile } from '../../platform/formFile';
import { API_HOST, WS_HOST } from '../buildConfig';
import { GAME_KEYS } from '../catalog';
import { isRecord, type Loose } from '../lookup';
import { reactions } from '../reactions';
import { longAgo, stopwatch } from '../stopwatch';
import { sameSignIn } from '../store/storeGuards';
import { ApiFailure, refusalOf } from './refusal';
import { noteServiceTime } from './serviceTime';

export const API_BASE = API_HOST;
export const WS_URL = WS_HOST;

/** Tells the service which games this app can play. */
export const CLIENT_GAMES = GAME_KEYS;

const REQUEST_MS = 20_000;
const UPLOAD_MS = 120_000;

export interface Tokens {
  access_token: string;
  refresh_token?: string;
}

let held: Tokens | null = null;

export function setTokens(tokens: Tokens | null): void {
  held = tokens?.access_token ? tokens : null;
}

export const getTokens = (): Tokens | null => held;
export const getAccessToken = (): string | null => held?.access_token ?? null;

let doubts = 0;

/**
 * Grows whenever the balance that the phone shows may be wrong: a request that may have changed something was never
 * answered, or the service counts fewer chips, since another phone of the player's has spent some.
 */
export const balanceDoubts = (): number => doubts;

/** For who knows that something has changed, and could not ask what. */
export const doubtBalance = (): void => {
  doubts += 1;
};

let changesBegun = 0;
let changesUnderWay = 0;

/** Tells after a wait whether this phone has had nothing changed at the service since, nor was just at it. */
export function noChangeSince(): () => boolean {
  const begun = changesBegun;
  const isQuiet = changesUnderWay === 0;
  return () => isQuiet && changesBegun === begun;
}

export interface RequestOptions extends Omit<RequestInit, 'body' | 'headers' | 'signal'> {
  /** JSON that the caller has already written as text, or a form. */
  body?: string | FormData;
  json?: boolean;
  /** False sends the request without the player's token. */
  auth?: boolean;
  /** The token of the player whose request it is, when they may have signed out since. */
  token?: string | null;
  /** False for requests that look whether the token still holds. */
  renews?: boolean;
  /**
   * What a success must contain, since a captive portal answers 200 to everything. "reply" rules out a 200 without a body,
   * "content" any response without fields.
   */
  needs?: 'reply' | 'content';
  headers?: Record<string, string>;
  signal?: AbortSignal;
  timeoutMs?: number;
}

const RENEWAL_PAUSE_MS = 60_000;

/**
 * The last renewed token that was refused as well. Other requests don't renew it again for a minute: either the service refuses
 * a request with any token, or a gateway doesn't know this token yet, and would have to learn of the next one too. After that,
 * the token may have expired.
 */
let refusedRenewal = { token: '', since: longAgo };

/** Tokens that have run out, and those that took their place: whoever has kept one still asks in its player's name. */
const renewals = new Map<string, string>();

function tokenOf({ auth, token }: RequestOptions): string | null {
  if (auth === false) return null;
  if (!token) return getAccessToken();
  let newest = token;
  while (renewals.has(newest)) newest = renewals.get(newest)!;
  return newest;
}

/**
 * Sends one request to the service. An empty answer gives an empty record. A token that has run out overnight is renewed on
 * the way: what the player taps first in the morning must not fail for it.
 */
export async function apiRequest<Answer = Loose>(path: string, options: RequestOptions = {}): Promise<Answer> {
  const token = tokenOf(options);
  const isOwn = token === getAccessToken();
  const isSameSignIn = sameSignIn();
  try {
    return await send(path, options);
  } catch (error) {
    // There, a refusal is about what the player signs in with.
    const isForToken = options.renews !== false && !path.startsWith('/v1/auth/');
    if (refusalOf(error)?.status !== 401 || !isForToken || !token) throw error;
    const isTooSoon = token === refusedRenewal.token && refusedRenewal.since() < RENEWAL_PAUSE_MS;
    if (isOwn && getAccessToken() === token && !isTooSoon) await reactions.tokenRefused();
    const held = getAccessToken();
    if (isOwn && isSameSignIn() && held && held !== token) {
      renewals.set(token, held);
      renewals.delete(held);
    }
    const renewed = options.token || isSameSignIn() ? tokenOf(options) : null;
    if (!renewed || renewed === token) throw error;
    return send<Answer>(path, options).catch((again) => {
      if (refusalOf(again)?.status === 401) refusedRenewal = { token: renewed, since: stopwatch() };
      throw again;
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
    headers: given,
    signal,
    ...request
  } = options;
  const isForm = request.body instanceof FormData;
  const headers: Record<string, string> = { Accept: 'application/json', ...given };
  if (json !== false && !isForm) headers['Content-Type'] = 'application/json';
  const token = tokenOf(options);
  if (token) headers.Authorization = `Bearer ${token}`;

  const controller = new AbortController();
  const abort = () => controller.abort();
  if (signal?.aborted) abort();
  signal?.addEventListener('abort', abort);
  const timer = setTimeout(abort, timeoutMs ?? (isForm ? UPLOAD_MS : REQUEST_MS));
  const isChange = (request.method ?? 'GET') !== 'GET';
  // A phone sends a request again by itself when its connection breaks. By this the service knows it, and answers as before.
  if (isChange) headers['Idempotency-Key'] = `${Date.now()}-${Math.random()}`;
  changesBegun += Number(isChange);
  changesUnderWay += Number(isChange);

  try {
    const response = await fetch(API_BASE + path, { ...request, headers, signal: controller.signal });
    noteServiceTime(response.headers?.get('date'));
    const text = await response.text().catch((error) => {
      // An answer that breaks off in a tunnel is no answer; an empty record would pass for a success.
      throw controller.signal.aborted ? new Error('timeout') : error;
    });
    // Whatever the clock says by now, an answer counts: a phone that comes back to the app fires a due time-out first.
    const body = parseBody(text);
    if (!response.ok) throw new ApiFailure(response.status, isRecord(body) ? body : {}, /^\s*</.test(text));
    // The sign-in page of a hotel's network says "success" to everything, also to a purchase.
    const lacksReply = needs === 'reply' && response.status === 200 && text === '';
    if (!body || lacksReply || (needs === 'content' && Object.keys(body).length === 0)) {
      throw new Error('network error: no whole answer');
    }
    return body as Answer;
  } catch (error) {
    const refusal = refusalOf(error);
    if (refusal ? refusal.says('chips') : isChange) doubts += 1;
    if (refusal?.says('consent_required')) reactions.consentMissing();
    throw error;
  } finally {
    changesUnderWay -= Number(isChange);
    clearTimeout(timer);
    signal?.removeEventListener('abort', abort);
  }
}

/**
 * Ids in a path can come from a push message. Encoding leaves dots alone, and an id of ".." would turn the request, with
 * the player's token, into another operation.
 */
function checkPath(path: string): void {
  const [steps] = path.split('?');
  if (!path.startsWith('/') || steps.split('/').some((step) => step === '.' || step === '..')) {
    throw new Error('invalid_path');
  }
}

/**
 * An id is a text here, also where the service writes a number. Only `playId`, the session of a voice and the question of the
 * day, which the service gets back, stay as they come. Long lists come every few seconds: a search that begins with plain
 * letters costs a phone next to nothing, and any other more than reading the whole answer.
 */
const NUMBER_IDS = /d":\s*(\d+)(?=\s*[,}])(?<=([_"]i|(?<!play)I)d":\s*\d+)(?<!"(session|question)":\s*\{[^{}]*)/g;

/** Matches an empty body and plain text such as "OK", but neither JSON records and lists nor web pages. */
const NO_FIELDS = /^\s*([^\s<{[]|$)/;

/** Undefined for a web page and for a body that was cut off. */
function parseBody(text: string): object | undefined {
  if (NO_FIELDS.test(text)) return {};
  try {
    return JSON.parse(text.replace(NUMBER_IDS, 'd":"$1"'));
  } catch {
    return undefined;
  }
}

/** A picture that the player picked. */
export interface PickedPhoto {
  uri: string;
  type?: string;
  fileName?: string;
}

const PICTURE_NAME = /\.(jpg|jpeg|png|webp|gif)$/i;

async function sendPhoto<Answer>(path: string, field: string, photo: PickedPhoto, name: string): Promise<Answer> {
  const form = new FormData();
  await appendFile(form, field, { uri: fileAddress(photo.uri), type: photo.type || 'image/jpeg', name });
  return apiRequest<Answer>(path, { method: 'POST', body: form, json: false, needs: 'content' });
}

/** Some galleries give a bare path. */
export function fileAddress(uri: string): string {
  return !uri || /^(file:\/\/|content:\/\/|http|blob:|data:)/.test(uri) ? uri : `file://${uri}`;
}

const pictureName = (photo: PickedPhoto, prefix: string) =>
  photo.fileName && PICTURE_NAME.test(photo.fileName) ? photo.fileName : `${prefix}_${Date.now()}.jpg`;

export interface PhotoAnswer {
  user?: Loose;
  photos?: string[];
  avatarUrl?: string;
  pendingAvatar?: string;
}

export const uploadAvatar = (photo: PickedPhoto) =>
  sendPhoto<PhotoAnswer>('/v1/me/avatar', 'avatar', photo, pictureName(photo, 'avatar'));

export const uploadGallery = (photo: PickedPhoto) =>
  sendPhoto<PhotoAnswer>('/v1/me/gallery', 'photo', photo, pictureName(photo, 'photo'));

export const sendChatImage = (threadId: string, photo: PickedPhoto, clientId: string) =>
  sendPhoto<{ chips?: number; message?: { text?: string } }>(
    `/v1/chats/${encodeURIComponent(threadId)}/image?clientId=${encodeURIComponent(clientId)}`,
    'photo',
    photo,
    photo.fileName || `chat_${Date.now()}.jpg`,
  );
