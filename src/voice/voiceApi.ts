import type { CallKind } from '../core/callConfig';
import { apiRequest } from '../core/service/http';
import { refusalOf } from '../core/service/refusal';
import { useAppStore } from '../core/store';
import { balanceResponseReceiver } from '../core/store/staleResponses';

export interface CallRecord {
  id: string;
  role: 'caller' | 'callee';
  status: 'ringing' | 'accepted' | 'declined' | 'missed' | 'ended' | 'failed';
  reason?: string;
  kind: CallKind;
  peer: { id: string; name: string; avatarUrl: string; gender?: string; isVip?: boolean };
  /** The caller's balance. The other player doesn't get it. */
  chips?: number;
  /** All points in time are in seconds on the service's clock. */
  serverTime: number;
  ringLeft: number;
  answeredAt?: number | '';
  pricePerMin?: number;
  minutesLeft?: number;
  paidUntil?: number;
  maxMinutes?: number;
  billedMinutes?: number;
  beatSeconds?: number;
}

export interface VoiceChannelTicket {
  appId: string;
  token: string;
  channel: string;
  uid: number;
  peerUid?: number;
}

export interface TableVoiceSession {
  id: string | number;
  canSpeak?: boolean;
  mayTalk?: boolean;
  listen?: boolean;
  perMin?: number;
  beatSeconds?: number;
  active?: boolean;
  reason?: string;
}

export interface TableVoiceResponse {
  session?: TableVoiceSession;
  agora?: Omit<VoiceChannelTicket, 'peerUid'>;
  peers?: Record<string, number>;
  minutesLeft?: number;
  chips?: number;
}

/** Returns the service's reason for a refusal; empty if it gave none. */
export const refusalCode = (error: unknown): string => refusalOf(error)?.text ?? '';

interface CallResponse {
  call?: CallRecord;
  agora?: VoiceChannelTicket;
}

const get = <Answer>(path: string, timeoutMs = 8000) => withBalance(apiRequest<Answer>(path, { timeoutMs }));
const post = <Answer>(path: string, body: object, token?: string | null, isLatest?: () => boolean) =>
  withBalance(
    apiRequest<Answer>(path, { method: 'POST', body: JSON.stringify(body), timeoutMs: 12_000, token }),
    isLatest,
  );

/**
 * Applies the balance from the response. The player may buy, win or spend chips during a paid call, so a late response
 * must not overwrite a newer balance.
 */
async function withBalance<Answer>(request: Promise<Answer>, isLatest = () => true): Promise<Answer> {
  const applyBalance = balanceResponseReceiver(useAppStore);
  const answer = await request;
  if (!isLatest()) return answer;
  const { call, chips }: { call?: CallRecord; chips?: number } = answer ?? {};
  const balance = call?.role === 'caller' ? call.chips : chips;
  if (balance !== undefined) applyBalance(balance);
  return answer;
}

// Ids also come from push messages, so encode them. Otherwise, an id with a slash could lead to another endpoint.
const callPath = (id: string, step = '') => `/v1/calls/${encodeURIComponent(id)}${step}`;
const voicePath = (tableId: string, step = '') => `/v1/tables/${encodeURIComponent(tableId)}/voice${step}`;

/**
 * The service's endpoints for calls and table voice chat. If the player signs out during a request that starts or joins
 * a call or voice session, that call or session has to be ended with the token of the request.
 */
export const callsApi = {
  start: (userId: string, kind: CallKind) => post<CallResponse>('/v1/calls', { userId, kind }),
  incoming: () => get<CallResponse>('/v1/calls/incoming'),
  status: (id: string) => get<CallResponse>(callPath(id)),
  accept: (id: string) => post<CallResponse>(callPath(id, '/accept'), {}),
  decline: (id: string, token?: string | null) => post(callPath(id, '/decline'), {}, token),
  end: (id: string, connected: boolean, token?: string | null) =>
    post<CallResponse>(callPath(id, '/end'), { connected }, token),
  fail: (id: string) => post(callPath(id, '/fail'), {}),
  /**
   * After minutes in the background, the responses to many heartbeats may arrive at once. Only the one for which
   * `isLatest` returns true updates the balance.
   */
  beat: (id: string, connected: boolean, isLatest: () => boolean) =>
    post<CallResponse>(callPath(id, '/beat'), { connected }, undefined, isLatest),
  prefs: () => get<{ accept?: string }>('/v1/me/call-prefs'),
  savePrefs: (accept: string) => post('/v1/me/call-prefs', { accept }),
  callStatus: (userId: string) =>
    get<{ accepts?: boolean; reason?: string }>(`/v1/users/${encodeURIComponent(userId)}/call-status`, 6000),
  tableJoin: (tableId: string, listen = false) =>
    post<TableVoiceResponse>(voicePath(tableId), listen ? { listen: true } : {}),
  tableBeat: (tableId: string, session: TableVoiceSession['id'], mic?: boolean) =>
    post<TableVoiceResponse>(voicePath(tableId, '/beat'), mic === undefined ? { session } : { session, mic }),
  tableStatus: (tableId: string) =>
    get<{ pollSeconds?: number; autoListen?: boolean; speakers?: number }>(voicePath(tableId, '/status')),
  tableLeave: (tableId: string, session: TableVoiceSession['id'], token?: string | null) =>
    post(voicePath(tableId, '/leave'), { session }, token),
};
