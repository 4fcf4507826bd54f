import { create } from 'zustand';
import { OutdatedResponseGuard } from '../core/responseGuard';
import { apiRequest } from '../core/service/http';
import { ApiFailure, refusalOf } from '../core/service/refusal';
import { serviceTime } from '../core/service/serviceTime';
import type { UncheckedUser } from '../core/store/records';
import { unencryptedStore } from '../platform/unencryptedStore';

interface Compliance {
  /** Id of the player whom `ageRequired` and `consentRequired` are about. The gate applies to nobody else. */
  checkedFor: string;
  ageRequired: boolean;
  consentRequired: boolean;
  termsVersion: string;
  /** End of the device's age lock by the service's clock; 0 means no lock. */
  lockedUntil: number;
}

interface ComplianceResponse {
  ageRequired?: boolean;
  consentRequired?: boolean;
  termsVersion?: string | number;
  deviceLockedUntil?: string;
  user?: UncheckedUser;
}

export interface ComplianceData {
  birthDate?: string;
  adult: boolean;
  terms: boolean;
}

export type ComplianceResult =
  | { ok: true; user?: UncheckedUser }
  | { ok: false; underage: true; until: number }
  | { ok: false; underage?: false; error: string };

export const useCompliance = create<Compliance>()(() => ({
  checkedFor: '',
  ageRequired: false,
  consentRequired: false,
  termsVersion: '',
  lockedUntil: 0,
}));

const INSTALL_ID_KEY = '@pavra/install_id_v1';
const AGE_LOCK_KEY = '@pavra/age_lock_until_v1';
const OK_KEY = '@pavra/compliance_ok_v1';
const DAY_MS = 86_400_000;

let installId: Promise<string> | null = null;

/** Returns this installation's id. With it, the service can apply an age lock to the phone, not just to the account. */
export function getInstallId(): Promise<string> {
  installId ??= readInstallId();
  return installId;
}

async function readInstallId(): Promise<string> {
  const stored = await unencryptedStore.get(INSTALL_ID_KEY).catch(() => null);
  if (stored && /^[A-Za-z0-9_-]{16,128}$/.test(stored)) return stored;
  const digits = Array.from({ length: 32 }, () => Math.floor(Math.random() * 16).toString(16)).join('');
  const newId = `inst_${Date.now().toString(36)}${digits}`;
  await unencryptedStore.set(INSTALL_ID_KEY, newId);
  return newId;
}

/** Restores an age lock that was saved before a restart. */
export async function loadAgeLock(): Promise<void> {
  const stored = await unencryptedStore.get(AGE_LOCK_KEY).catch(() => null);
  const now = serviceTime();
  // No lock lasts longer than a day. If this one seems to, the phone's clock is wrong, or it was wrong when the lock
  // was saved.
  const until = Math.min(Number(stored ?? 0), now + DAY_MS);
  if (until > now) return setLock(until);
  useCompliance.setState({ lockedUntil: 0 });
  if (stored) await unencryptedStore.remove(AGE_LOCK_KEY);
}

async function setLock(until: number): Promise<void> {
  useCompliance.setState({ lockedUntil: until });
  await unencryptedStore.set(AGE_LOCK_KEY, String(until));
}

/**
 * Id of the player whom the latest request is about. A late response about anyone else must not open or close the gate.
 */
let latestUserId = '';
const responseGuard = new OutdatedResponseGuard();

/**
 * Checks whether the player still owes a birth date or the consent to the current terms. Resolves to false if the
 * request fails.
 */
export async function refreshCompliance(userId: string): Promise<boolean> {
  if (!userId) return true;
  latestUserId = userId;
  const okRecord = await unencryptedStore.get(OK_KEY).catch(() => null);
  if (latestUserId !== userId) return true;
  if (okRecord?.split('|')[0] === userId && useCompliance.getState().checkedFor !== userId) {
    useCompliance.setState({ checkedFor: userId, ageRequired: false, consentRequired: false });
  }
  const isNewest = responseGuard.ask();
  try {
    const deviceId = encodeURIComponent(await getInstallId());
    const answer = await apiRequest<ComplianceResponse>(`/v1/me/compliance?deviceId=${deviceId}`);
    if (isNewest()) applyAnswer(userId, answer);
    const lockedUntil = Date.parse(answer.deviceLockedUntil ?? '');
    if (answer.ageRequired && lockedUntil > serviceTime()) await setLock(lockedUntil);
    return true;
  } catch {
    // Let in a player whose status is unknown. The service itself refuses calls and private messages to other players
    // by anyone who still owes a birth date or consent.
    if (latestUserId === userId && useCompliance.getState().checkedFor !== userId) {
      useCompliance.setState({ checkedFor: userId, ageRequired: false, consentRequired: false });
    }
    return false;
  }
}

function applyAnswer(userId: string, answer: ComplianceResponse): void {
  if (latestUserId !== userId) return;
  const ageRequired = Boolean(answer.ageRequired);
  const consentRequired = Boolean(answer.consentRequired);
  const termsVersion = String(answer.termsVersion ?? '');
  useCompliance.setState({ checkedFor: userId, ageRequired, consentRequired, termsVersion });
  if (!ageRequired && !consentRequired) void unencryptedStore.set(OK_KEY, `${userId}|${termsVersion}`);
}

/** Sends the player's birth date and consents. Returns failures instead of throwing them. */
export async function submitCompliance(userId: string, fields: ComplianceData): Promise<ComplianceResult> {
  latestUserId = userId;
  try {
    const deviceId = await getInstallId();
    const isNewest = responseGuard.ask();
    const answer = await apiRequest<ComplianceResponse>('/v1/me/compliance', {
      method: 'POST',
      body: JSON.stringify({ ...fields, deviceId }),
    });
    if (isNewest()) applyAnswer(userId, answer);
    return { ok: true, user: answer.user };
  } catch (error) {
    const until = lockFromError(error);
    if (until !== null) {
      await setLock(until);
      return { ok: false, underage: true, until };
    }
    if (mayHaveBirthDate(error) && (await refreshCompliance(userId))) {
      const { checkedFor, ageRequired, consentRequired } = useCompliance.getState();
      if (checkedFor === userId && !ageRequired && !consentRequired) return { ok: true };
    }
    return { ok: false, error: submitErrorText(error) };
  }
}

/**
 * Whether the service may already have the player's birth date. That is possible if it refuses to change the date, or
 * if the request failed without a refusal. The app then asks the service whether the date is still missing.
 */
const mayHaveBirthDate = (error: unknown) => refusalOf(error)?.says('birth_date_locked') ?? true;

function submitErrorText(error: unknown): string {
  switch (refusalOf(error)?.text) {
    case 'birth_date_invalid':
      return 'Doğum tarihini kontrol et.';
    case 'birth_date_locked':
      return 'Doğum tarihi değiştirilemez. Destekle iletişime geç.';
    default:
      return error instanceof ApiFailure ? 'Kaydedilemedi. Tekrar dene.' : 'İnternet bağlantısı yok.';
  }
}

/** Returns the end of this phone's age lock if the service has refused the request as under age, otherwise null. */
export function lockFromError(error: unknown): number | null {
  const refusal = refusalOf(error);
  if (!refusal?.says('underage')) return null;
  const until = Date.parse(refusal.text.split('underage_locked:')[1] ?? '');
  return until > serviceTime() ? until : serviceTime() + DAY_MS;
}

const twoDigits = (value: number) => String(value).padStart(2, '0');
const localDate = (day: Date) => `${day.getFullYear()}-${twoDigits(day.getMonth() + 1)}-${twoDigits(day.getDate())}`;

/** Returns the date typed into three fields as YYYY-MM-DD, or null if it is invalid, before 1900 or in the future. */
export function toIsoDate(day: string, month: string, year: string, today = new Date()): string | null {
  if (![day, month, year].every((text) => /^\d+$/.test(text)) || year.length !== 4) return null;
  const [d, m, y] = [Number(day), Number(month), Number(year)];
  if (y < 1900) return null;
  const date = new Date(Date.UTC(y, m - 1, d));
  if (date.getUTCMonth() !== m - 1 || date.getUTCDate() !== d) return null;
  const iso = `${year}-${twoDigits(m)}-${twoDigits(d)}`;
  return iso > localDate(today) ? null : iso;
}

/** Returns the age in whole years on the given day. */
export function ageOn(birthDate: string, day = new Date()): number {
  const [year, month, date] = birthDate.split('-').map(Number);
  const beforeBirthday = day.getMonth() + 1 < month || (day.getMonth() + 1 === month && day.getDate() < date);
  return Math.max(0, day.getFullYear() - year - (beforeBirthday ? 1 : 0));
}
