/*
 * Describes the browser as a device and keeps the screen on while something needs it. The stored
 * verdict is read once at load, then changed in memory and written back whole, so `getConstants`
 * reflects a change at once. Values that aren't determined here are returned as 0 or an empty
 * string.
 */
import { storageKeyFor } from './browserWindows';
import type { DeviceConstants } from './deviceProfile';

export type { DeviceConstants };

const VERDICT_KEY = storageKeyFor('device-verdict');

function readVerdict(): { mode?: string; slow?: boolean } {
  try {
    // The last fallback covers a stored `null`, which parses without an error.
    return JSON.parse(localStorage.getItem(VERDICT_KEY) ?? '{}') ?? {};
  } catch {
    return {};
  }
}

let verdict = readVerdict();

function saveVerdict(change: typeof verdict) {
  verdict = { ...verdict, ...change };
  localStorage.setItem(VERDICT_KEY, JSON.stringify(verdict));
}

/**
 * One lock for each purpose, so the end of a call doesn't release the table's lock.
 */
const locks: Record<string, WakeLockSentinel | undefined> = {};

export const DeviceProfile = {
  getConstants(): DeviceConstants {
    const { deviceMemory = 0 } = navigator as Navigator & { deviceMemory?: number };
    // A missing value becomes 0, which means unknown and not low-end. A value of 2 counts as
    // low-end and is reported as 2048 MB, while 4 doesn't count.
    const ramLowEnd = deviceMemory > 0 && deviceMemory <= 2;
    const autoSlow = verdict.slow === true;
    return {
      packageName: '',
      autoLowEnd: ramLowEnd || autoSlow,
      ramLowEnd,
      autoSlow,
      isLowRamDevice: ramLowEnd,
      totalRamMb: deviceMemory * 1024,
      cpuCores: navigator.hardwareConcurrency ?? 0,
      maxRefreshRate: 0,
      model: '',
      mode: verdict.mode ?? 'auto',
    };
  },
  setMode: (mode: string) => saveVerdict(mode === 'auto' ? { mode, slow: false } : { mode }),
  markSlow: () => saveVerdict({ slow: true }),
  async setKeepScreenOn(on: boolean, what: 'table' | 'call' = 'table'): Promise<void> {
    await locks[what]?.release();
    // Browsers refuse a wake lock while the page is hidden. The app requests one again when the player returns.
    locks[what] = on ? await navigator.wakeLock?.request('screen').catch(() => undefined) : undefined;
  },
};

export const getAndroidApiLevel = (): number => 0;
