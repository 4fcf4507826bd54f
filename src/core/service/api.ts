import type { GameKey, TableOptions } from '../catalog';
import type { UncheckedRecord } from '../lookup';
import type { EarnedProgress, MatchResult } from '../progression';
import type { NotifyPref, PrivacyPref } from '../store/prefsRecord';
import type { MessageType, TableMode } from '../store/records';
import {
  apiRequest,
  CLIENT_GAMES,
  type RequestOptions,
  type SignInTokens,
  sendChatImage,
  uploadAvatar,
  uploadGallery,
} from './http';

// Types for requests to the service and for its responses. In responses, players, tables, threads and notices are
// unchecked records, which `mapUser`, `mapTable` and similar functions convert. Any field of a response can be missing,
// because something between the phone and the service may have responded instead.

export interface SignInResponse {
  tokens: SignInTokens;
  user: UncheckedRecord;
  guestKey?: string;
  /** The Google or Facebook account is now linked to the player's account that was already signed in. */
  linked?: boolean;
  created?: boolean;
}

export interface UserResponse {
  user?: UncheckedRecord;
}

export interface FollowResponse {
  /** Number of players that the signed-in player follows. */
  following?: number;
  /** Number of players that follow the other player. */
  followers?: number;
  followed?: boolean;
}

export interface ChipsResponse {
  /** The player's new balance, not the difference. */
  chips?: number;
}

export interface TableResponse {
  table?: UncheckedRecord;
}

export interface ProfileChanges extends Partial<Record<PrivacyPref, boolean>> {
  name?: string;
  city?: string;
  bio?: string;
  avatarUrl?: string;
  age?: number;
  gender?: 'M' | 'F';
}

export type NotifyPrefs = Partial<Record<NotifyPref, boolean>>;

export interface TableSettings {
  stake: number;
  mode: TableMode;
  rounds: number;
  name: string;
  isPrivate: boolean;
  /** Only for private tables. */
  password?: string;
  /** Absent when a 101 Okey table is opened. */
  gameType?: GameKey;
  options?: TableOptions;
}

export interface TableChatMessage {
  id: string;
  userId: string;
  name: string;
  text: string;
  mine?: boolean;
  avatarUrl?: string;
  /** Sent before the table's latest match began. */
  beforeMatch?: boolean;
}

export interface PhoneMatchResult {
  tableName: string;
  stake: number;
  result: MatchResult;
  durationSec: number;
  rounds: number;
  /** Missing if the table exists only on this phone. */
  tableId?: string;
  /** Stays the same if the result is sent again, so that the service counts the match only once. */
  matchId: string;
  /** The service's id for the match. */
  playId?: number;
}

/** The `playId` of a player who leaves from the lobby, not from a match. */
export const PLAY_ID_WITHOUT_MATCH = 0;

/** Options for leaving a table. */
export interface LeaveOptions {
  /** The player has agreed to leave the match and to pay the penalty for that. */
  abandon?: boolean;
  /**
   * Id of the match that the player leaves, even if it has ended and they are looking at its results. If they leave no
   * match, this is `PLAY_ID_WITHOUT_MATCH`. Without an id, the player leaves whatever is going on at the table when the
   * request arrives.
   */
  playId?: number;
  /**
   * Time when the player left, by this phone's clock. If they have continued at the table on another phone since, they
   * keep the seat.
   */
  leftAt?: number;
}

export interface ServedMessage {
  id: string;
  senderId: string;
  text: string;
  createdAt: string;
  type: MessageType;
  read?: boolean;
  is_read?: boolean | number;
  /** The id that the player's phone gave their own message before sending it. */
  clientId?: string;
}

export interface SupportTicket {
  title: string;
  category: string;
  urgency: string;
  body: string;
}

export interface LastClickGameStatus {
  secsLeft?: number;
  roundSecs?: number;
  prizeChips?: number;
  holder?: UncheckedRecord | null;
  lastWinner?: UncheckedRecord | null;
  cooldownLeft?: number;
  endsAt?: string | number | null;
  cooldownSecs?: number;
}

export interface StorePurchase {
  /** The product's id in the catalog, as long as it is listed there. */
  packageId?: string;
  productId: string;
  purchaseToken: string;
}

export interface ServerConfigResponse {
  content?: UncheckedRecord;
  calls?: UncheckedRecord;
  features?: UncheckedRecord[];
  ranks?: UncheckedRecord[];
  settings?: Record<string, string | number>;
  games?: string[];
  gameStates?: Record<string, string>;
}

type Nothing = UncheckedRecord;

const encode = encodeURIComponent;
const get = <Answer>(path: string) => apiRequest<Answer>(path);
const getWithoutToken = <Answer>(path: string) => apiRequest<Answer>(path, { auth: false });
const post = <Answer>(path: string, body?: object, options?: RequestOptions) =>
  apiRequest<Answer>(path, { method: 'POST', ...(body && { body: JSON.stringify(body) }), ...options });
/**
 * For requests whose responses always have fields. Rejects if there are none, because something else has responded
 * instead of the service.
 */
const postForContent = <Answer>(path: string, body?: object, options?: RequestOptions) =>
  post<Answer>(path, body, { needs: 'content', ...options });
/**
 * Sends a request that must not get lost. Accepts 204 or an empty record as a response, but not a 200 without a body,
 * which a captive portal may have sent.
 */
const postForReply = <Answer>(path: string, body: object, options?: RequestOptions) =>
  post<Answer>(path, body, { needs: 'reply', ...options });
const postWithoutToken = <Answer>(path: string, body: object) =>
  apiRequest<Answer>(path, { method: 'POST', auth: false, body: JSON.stringify(body) });

const userPath = (userId: string) => `/v1/users/${encode(userId)}`;
const tablePath = (tableId: string) => `/v1/tables/${encode(tableId)}`;
const chatPath = (threadId: string) => `/v1/chats/${encode(threadId)}`;

/**
 * Most of the service's operations. Others are in `socialApi`, in `callsApi` and next to the features that use them. If
 * the service refuses a request, the promise rejects with an `ApiFailure`.
 */
export const api = {
  refresh: (refresh_token: string) =>
    postWithoutToken<{ tokens?: SignInTokens }>('/v1/auth/refresh', { refresh_token }),
  /**
   * `phone` is this phone's id. It lets a player who was signed out return to a match that they began on this phone.
   */
  guestLogin: (phone?: string, guestKey?: string) =>
    postWithoutToken<SignInResponse>('/v1/auth/guest', { phone, guestKey }),
  googleLogin: (phone: string, idToken: string) => post<SignInResponse>('/v1/auth/google', { phone, idToken }),
  facebookLogin: (phone: string, accessToken: string) =>
    post<SignInResponse>('/v1/auth/facebook', { phone, accessToken }),
  me: (token?: string) => apiRequest<UserResponse>('/v1/me', { token }),
  updateMe: (fields: ProfileChanges) => postForContent<UserResponse>('/v1/me', fields, { method: 'PATCH' }),
  uploadAvatar,
  uploadGallery,
  deleteGalleryPhoto: (url: string) =>
    postForContent<UserResponse & { photos?: string[] }>('/v1/me/gallery/remove', { url }),
  resetAvatar: () => postForContent<UserResponse>('/v1/me/avatar/reset', {}),
  notifyPrefs: () => get<NotifyPrefs>('/v1/me/notify-prefs'),
  saveNotifyPrefs: (prefs: NotifyPrefs) => post<Nothing>('/v1/me/notify-prefs', prefs),
  savePushToken: (token: string) => post<Nothing>('/v1/me/push-token', { token }),

  discover: () => get<{ users?: UncheckedRecord[] }>('/v1/discover'),
  user: (userId: string) => get<UserResponse>(userPath(userId)),
  follow: (userId: string) => postForContent<FollowResponse>(`${userPath(userId)}/follow`),
  unfollow: (userId: string) => postForContent<FollowResponse>(`${userPath(userId)}/unfollow`),
  followStatus: (userId: string) => get<{ followed?: boolean }>(`${userPath(userId)}/follow`),
  follows: (kind: 'followers' | 'following') => get<{ users?: UncheckedRecord[] }>(`/v1/me/follows?kind=${kind}`),
  profileView: (userId: string) => post<Nothing>(`${userPath(userId)}/view`),
  block: (userId: string) => post<Nothing>(`${userPath(userId)}/block`),
  unblock: (userId: string) => post<Nothing>(`${userPath(userId)}/unblock`),
  blocks: () => get<{ ids?: string[] }>('/v1/me/blocks'),

  tables: () => get<{ tables?: UncheckedRecord[] }>(`/v1/tables?games=${CLIENT_GAMES.join(',')}`),
  table: (tableId: string, timeoutMs?: number) => apiRequest<TableResponse>(tablePath(tableId), { timeoutMs }),
  createTable: (settings: TableSettings) => postForContent<TableResponse>('/v1/tables', settings),
  joinTable: (tableId: string, password?: string) =>
    post<Nothing>(`${tablePath(tableId)}/join`, { ...(password && { password }), games: CLIENT_GAMES }),
  /**
   * `stake` is the one that the player has seen. If the table's stake has changed since, the service doesn't accept
   * that they are ready.
   */
  readyTable: (tableId: string, ready = true, stake?: number) =>
    post<Nothing>(`${tablePath(tableId)}/ready`, { ready, stake }),
  changeSeat: (tableId: string, seat: number) => post<Nothing>(`${tablePath(tableId)}/seat`, { seat }),
  fillTableBots: (tableId: string) => postForContent<TableResponse>(`${tablePath(tableId)}/bots`),
  updateTable: (tableId: string, settings: Partial<TableSettings>) =>
    postForContent<TableResponse & { changed?: boolean }>(`${tablePath(tableId)}/settings`, settings),
  startTable: (tableId: string) => post<ChipsResponse>(`${tablePath(tableId)}/start`),
  leaveTable: (tableId: string, { token, abandon = false, playId, leftAt }: LeaveOptions & { token?: string } = {}) =>
    post<ChipsResponse>(
      `${tablePath(tableId)}/leave`,
      { abandon, playId, ...(leftAt && { agoMs: Math.max(0, Date.now() - leftAt) }) },
      { token },
    ),
  tableChat: (tableId: string) => get<{ messages?: TableChatMessage[] }>(`${tablePath(tableId)}/chat`),
  sendTableChat: (tableId: string, text: string) => post<Nothing>(`${tablePath(tableId)}/chat`, { text }),
  reportGame: (match: PhoneMatchResult, token?: string) =>
    postForReply<ChipsResponse & { ok?: boolean; progress?: EarnedProgress; table?: UncheckedRecord }>(
      '/v1/games/result',
      match,
      {
        token,
      },
    ),

  chats: () => get<{ threads?: UncheckedRecord[] }>('/v1/chats'),
  ensureChat: (userId: string) => postForContent<{ thread?: UncheckedRecord }>('/v1/chats', { userId }),
  /** If `version` is still the current one, the response contains no messages. */
  chatMessages: (threadId: string, version?: string) =>
    get<{ messages?: ServedMessage[]; version?: string }>(
      `${chatPath(threadId)}/messages${version ? `?version=${encode(version)}` : ''}`,
    ),
  sendChat: (threadId: string, text: string, type: MessageType = 'text', extra?: object) =>
    postForReply<ChipsResponse>(`${chatPath(threadId)}/messages`, { text, type, ...extra }),
  sendChatImage,
  hideChat: (threadId: string) => post<Nothing>(`${chatPath(threadId)}/hide`),
  notifications: () => get<{ notifications?: UncheckedRecord[] }>('/v1/notifications'),
  markNotificationsRead: (ids: string[], all = false) =>
    post<Nothing>('/v1/notifications/read', all ? { all: true } : { ids }),
  clearNotifications: () => post<Nothing>('/v1/notifications/clear', {}),
  supportTickets: () => get<{ tickets?: UncheckedRecord[] }>('/v1/support/tickets'),
  createSupportTicket: (ticket: SupportTicket) =>
    postForReply<{ ticket?: { id?: string } }>('/v1/support/tickets', ticket),

  /** `resetsIn` is the number of seconds until the service's next day. */
  dailyStatus: () => get<{ streak?: number; claimedToday?: boolean; resetsIn?: number }>('/v1/daily/status'),
  dailyClaim: () => postForContent<ChipsResponse & { streak?: number }>('/v1/daily/claim'),
  wheelStatus: () => get<{ spunToday?: boolean; prizeChips?: number; prizeLabel?: string }>('/v1/wheel/status'),
  wheelSpin: () => postForContent<ChipsResponse & { prizeIndex?: number; prizeChips?: number }>('/v1/wheel/spin'),
  lastClickStatus: () => get<LastClickGameStatus>('/v1/last-click/status'),
  lastClickClaim: () => postForContent<LastClickGameStatus>('/v1/last-click/claim'),
  /**
   * The open shop repeats this request until its prices are current. The short timeout keeps a request that was sent in
   * a tunnel from delaying the next one for long.
   */
  shopPackages: () =>
    apiRequest<{ products?: UncheckedRecord[]; packages?: UncheckedRecord[] }>('/v1/shop/packages', {
      auth: false,
      timeoutMs: 10_000,
    }),
  shopOffer: () =>
    apiRequest<{ eligible?: boolean; remainingSec?: number; reason?: string }>('/v1/shop/offer', { needs: 'content' }),
  storePurchase: (purchase: StorePurchase) =>
    postForContent<ChipsResponse & { otherAccount?: boolean; isVip?: boolean }>(
      '/v1/shop/purchase',
      { ...purchase, platform: 'android' },
      // Allow more time than usual, because the service may first have to ask Google Play to verify the purchase.
      { timeoutMs: 30_000 },
    ),

  health: () => getWithoutToken<Nothing>('/v1/health'),
  config: () => getWithoutToken<ServerConfigResponse>('/v1/config'),
  online: () => getWithoutToken<{ online?: number }>('/v1/online'),
  clientLog: (record: object) => post<Nothing>('/v1/client-log', record),
};
