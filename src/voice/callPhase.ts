/*
 * Works out which phase a call moves to after an event, and turns records, error codes, balances
 * and durations into texts for the player. Nothing here keeps state: the current phase goes in,
 * the next one comes out, and an event that doesn't fit the phase returns it unchanged. Records
 * from the service take a separate path, where the order of the checks decides which of several
 * matching rules wins. The text functions depend on their arguments alone.
 */
import { groupDigits } from '../core/turkish';
import type { CallRecord } from './voiceApi';

export type CallPhase =
  | 'idle'
  /** The service hasn't responded yet. */
  | 'dialing'
  | 'outgoing'
  | 'incoming'
  /** The player has answered, but permissions or the service's response are pending. */
  | 'accepting'
  /** Answered, but the two players aren't connected yet. */
  | 'connecting'
  | 'active'
  /** The call is over, but its end screen hasn't closed yet. */
  | 'ended';

export type CallEvent =
  { type: 'dial' | 'accept' | 'peer' | 'end' } | ({ type: 'server' } & Pick<CallRecord, 'status' | 'role'>);

const FINAL_STATUSES: readonly CallRecord['status'][] = ['declined', 'missed', 'ended', 'failed'];

export function nextPhase(phase: CallPhase, event: CallEvent): CallPhase {
  switch (event.type) {
    case 'dial':
      // A new call may start while the end screen of the last one is still open, but not during a
      // call.
      return phase === 'idle' || phase === 'ended' ? 'dialing' : phase;
    case 'accept':
      return phase === 'incoming' ? 'accepting' : phase;
    case 'peer':
      // Only a connecting call becomes active. If the peer event comes while the phase is still
      // `accepting`, a later record leads to `connecting`, not to `active`.
      return phase === 'connecting' ? 'active' : phase;
    case 'end':
      // Without a call there is nothing to end, so no end screen appears.
      return phase === 'idle' ? 'idle' : 'ended';
    case 'server':
      return phaseFromService(phase, event);
    default:
      return phase;
  }
}

function phaseFromService(phase: CallPhase, { status, role }: Pick<CallRecord, 'status' | 'role'>): CallPhase {
  // This check has to come first: a late record, such as one that still says `accepted`, would
  // otherwise reopen a call that is over.
  if (phase === 'ended') return 'ended';
  // Only a ringing call to this player starts from idle. Other records are ignored, including
  // those of finished calls, which the next check would turn into an end screen.
  if (phase === 'idle') return status === 'ringing' && role === 'callee' ? 'incoming' : 'idle';
  if (FINAL_STATUSES.includes(status)) return 'ended';
  // Final statuses are gone by now, so anything but `ringing` counts as answered. An active call
  // stays active when another such record arrives; otherwise it would fall back to `connecting`.
  if (status !== 'ringing') return phase === 'active' ? 'active' : 'connecting';
  // The service may still report `ringing` after the player has answered. Without this line the
  // phase would return to `incoming`, and the phone would ring again.
  if (phase === 'accepting') return 'accepting';
  return role === 'caller' ? 'outgoing' : 'incoming';
}

type EndRecord = Pick<CallRecord, 'status' | 'role' | 'reason' | 'maxMinutes'> & { peerName?: string };

/** Returns how a call ended, as a text from the player's point of view. */
export function endMessage({ status, role, reason, maxMinutes, peerName }: EndRecord): string {
  const peer = peerName || 'Oyuncu';
  const caller = role === 'caller';
  if (status === 'declined') return caller ? `${peer} aramayı reddetti` : 'Aramayı reddettin';
  if (status === 'missed') {
    if (reason === 'cancel') return caller ? 'Aramadan vazgeçtin' : `${peer} aramadan vazgeçti`;
    return caller ? `${peer} cevap vermedi` : 'Cevapsız arama';
  }
  if (status === 'failed') {
    if (reason === 'busy') return `${peer} şu an başka bir görüşmede`;
    return reason === 'chips' ? 'Arama bağlanamadı: çip yetmedi' : 'Arama bağlanamadı. Ücret alınmadı.';
  }
  if (status === 'ended') {
    if (reason === 'chips') return caller ? 'Çipin bittiği için arama sona erdi' : 'Karşı tarafın arama süresi doldu';
    if (reason === 'max') return `Arama en uzun süreye (${maxMinutes} dk) ulaştı`;
    if (reason === 'lost') return 'Bağlantı koptu';
  }
  // Also covers an ended call whose reason has no text of its own.
  return 'Arama sona erdi';
}

/** Returns the message for a player whose call couldn't be started. */
export function startErrorMessage(code: string, peer: string): string {
  // Matches part of the code, unlike the switch below, which needs the exact code.
  if (code.includes('vip')) return 'Arama başlatmak için VIP olman gerekir.';
  if (code.includes('consent_required')) {
    return 'Arama için önce yaşını doğrulayıp sözleşmeleri onaylamalısın.';
  }
  switch (code) {
    case 'chips':
      return 'Bu arama için bakiyen yetmiyor (ilk dakikanın ücreti).';
    case 'busy':
      return `${peer} şu an başka bir görüşmede.`;
    case 'in_call':
      return 'Zaten bir görüşmedesin.';
    case 'blocked':
    case 'user_unavailable':
    case 'unavailable':
      return 'Bu kullanıcıya şu an ulaşılamıyor.';
    case 'peer_unavailable':
      return `${peer} şu an aranamıyor.`;
    case 'calls_off':
      return `${peer} arama kabul etmiyor.`;
    case 'calls_following_only':
      return `${peer} yalnız takip ettiği kişilerden arama kabul ediyor.`;
    case 'level_required':
      return 'Bu arama için seviyen henüz yetmiyor.';
    case 'calls_disabled':
      return 'Bu arama türü şu an kapalı.';
    case 'calls_unavailable':
    case 'not_found':
      return 'Arama özelliği yakında.';
    default:
      return 'Arama başlatılamadı. Tekrar dene.';
  }
}

interface Balance {
  pricePerMin?: number;
  minutesLeft?: number;
  secondsToNext?: number;
}

/** Returns a text about how long the caller's chips last; null if the call is free or the minutes aren't known. */
export function chipsHint({
  pricePerMin,
  minutesLeft,
  secondsToNext,
}: Balance): { text: string; warn: boolean } | null {
  // Zero minutes must get past this check, because that is when the warning matters most. Hence
  // the comparison with `undefined`, while a price of 0 means a free call.
  if (!pricePerMin || minutesLeft === undefined) return null;
  const minutes = Math.max(0, minutesLeft);
  if (minutes === 0) {
    // The seconds count only in the last minute: 12.6 gives 13, and a missing or negative value
    // gives 0.
    const seconds = Math.max(0, Math.round(secondsToNext ?? 0));
    return { text: `Çipin bitiyor: arama ${seconds} sn içinde kapanacak`, warn: true };
  }
  if (minutes === 1) return { text: 'Çipin 1 dakikaya daha yetiyor', warn: true };
  return { text: `Çipin yaklaşık ${groupDigits(minutes)} dakikaya daha yetiyor`, warn: false };
}

export const endedForChips = (record?: CallRecord | null): boolean =>
  record?.role === 'caller' && record.reason === 'chips' && (record.status === 'ended' || record.status === 'failed');

/** Whether the caller needs more chips to continue the call or to call again. */
export function shouldOfferChips(record?: CallRecord | null): boolean {
  if (record?.role !== 'caller' || !record.pricePerMin) return false;
  // During a call, only exactly 0 minutes left counts; an unknown number offers nothing. In any
  // other status, the call must have ended or failed for lack of chips.
  return record.status === 'accepted' ? record.minutesLeft === 0 : endedForChips(record);
}

/** Returns a duration such as 0:07, 12:30 or 1:02:05. */
export function formatCallTime(seconds?: number): string {
  const total = Math.max(0, Math.floor(seconds ?? 0));
  const twoDigits = (value: number) => String(value).padStart(2, '0');
  // For 3725 seconds: 1 hour, then 125 left over makes 2 minutes, and 5 seconds remain, shown as
  // 1:02:05.
  const [hours, minutes, rest] = [Math.floor(total / 3600), Math.floor((total % 3600) / 60), total % 60];
  return hours > 0 ? `${hours}:${twoDigits(minutes)}:${twoDigits(rest)}` : `${minutes}:${twoDigits(rest)}`;
}
