import { UPDATE_MANIFEST_URL } from '../../core/buildConfig';
import { isRecord } from '../../core/lookup';

/** A build of the app that can be installed. */
export interface Release {
  versionCode: number;
  versionName: string;
  url: string;
  sha256: string;
  size: number;
  notes: string;
  /** Whether the player has to install this release, and can't postpone it. */
  mandatory: boolean;
}

/**
 * Returns the newest release, or null if the server responds with an error or without a usable release. Rejects if no
 * response arrives in time, or if a successful one isn't JSON: it may be cut short or come from a captive portal.
 */
export async function fetchLatestRelease(address = UPDATE_MANIFEST_URL, timeoutMs = 10_000): Promise<Release | null> {
  const abortController = new AbortController();
  const timer = setTimeout(() => abortController.abort(), timeoutMs);
  try {
    // The changing address and the headers keep caches from responding with an old release.
    const answer = await fetch(`${address}?t=${Date.now()}`, {
      headers: { 'Cache-Control': 'no-cache', Pragma: 'no-cache' },
      signal: abortController.signal,
    });
    return answer.ok ? parseLatest(JSON.parse(await answer.text()), address) : null;
  } finally {
    clearTimeout(timer);
  }
}

/** Parses a manifest. Returns null if it lacks anything that a safe installation needs. */
export function parseLatest(manifest: unknown, address = ''): Release | null {
  if (!isRecord(manifest)) return null;
  const versionCode = toVersionCode(manifest.versionCode);
  const size = toVersionCode(manifest.size);
  const url = packageAddress(manifest.url, address);
  const sha256 = typeof manifest.sha256 === 'string' ? manifest.sha256.trim().toLowerCase() : '';
  if (!versionCode || !size || !url || !/^[0-9a-f]{64}$/.test(sha256)) return null;

  const { versionName, notes } = manifest;
  const lines = Array.isArray(notes) ? notes.filter((line) => typeof line === 'string') : [notes];
  return {
    versionCode,
    versionName: (typeof versionName === 'string' && versionName.trim()) || String(versionCode),
    url,
    sha256,
    size,
    notes: typeof lines[0] === 'string' ? lines.join('\n').trim() : '',
    mandatory: manifest.mandatory === true,
  };
}

function packageAddress(value: unknown, manifestAddress: string): string {
  if (typeof value !== 'string') return '';
  const address = value.trim();
  if (/^https?:\/\//i.test(address)) return address;
  if (!manifestAddress || /^[a-z]+:/i.test(address)) return '';
  const base = manifestAddress.replace(/[?#].*$/s, '');
  if (!address.startsWith('/')) return base.replace(/[^/]*$/, '') + address;
  const origin = /^https?:\/\/[^/]+/i.exec(base)?.[0];
  return origin ? origin + address : '';
}

/** Parses a positive integer, given as a number or a text. Returns null if the value isn't one. */
export function toVersionCode(value: unknown): number | null {
  const isText = typeof value === 'string' && /^\s*\d+\s*$/.test(value);
  const code = isText ? Number(value) : value;
  return Number.isSafeInteger(code) && Number(code) > 0 ? Number(code) : null;
}

export function isNewerVersion(candidate: unknown, installed: unknown): boolean {
  const [candidateCode, installedCode] = [toVersionCode(candidate), toVersionCode(installed)];
  return candidateCode !== null && installedCode !== null && candidateCode > installedCode;
}

/** Formats a size, as in "24,5 MB". */
export const formatMegabytes = (bytes: number): string =>
  `${(Math.max(0, bytes) / 1_048_576).toFixed(1).replace('.', ',')} MB`;

export const progressPercent = (received: number, total: number): number =>
  received > 0 && total > 0 ? Math.min(100, Math.floor((received / total) * 100)) : 0;
