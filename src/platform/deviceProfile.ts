import { Platform } from 'react-native';

export interface DeviceConstants {
  packageName: string;
  autoLowEnd: boolean;
  ramLowEnd: boolean;
  autoSlow: boolean;
  isLowRamDevice: boolean;
  totalRamMb: number;
  cpuCores: number;
  maxRefreshRate: number;
  model: string;
  mode: string;
}

interface Verdict {
  mode?: string;
  slow?: boolean;
}

const VERDICT_KEY = 'device-verdict';
/** Phones with less memory than this count as low-end. A phone sold with 2 GB reports slightly less than that. */
const LOW_RAM_MB = 2200;

const device = () => require('expo-device') as typeof import('expo-device');
const store = () => require('expo-secure-store') as typeof import('expo-secure-store');
const keepAwake = () => require('expo-keep-awake') as typeof import('expo-keep-awake');

function attempt<Value>(work: () => Value, fallback: Value): Value {
  try {
    return work();
  } catch {
    return fallback;
  }
}

// This isn't secret, but SecureStore can be read synchronously, before the first render.
let verdict = attempt<Verdict>(() => JSON.parse(store().getItem(VERDICT_KEY) ?? '{}') ?? {}, {});

function saveVerdict(change: Verdict) {
  verdict = { ...verdict, ...change };
  attempt(() => store().setItem(VERDICT_KEY, JSON.stringify(verdict)), undefined);
}

/** Describes the device, stores its performance mode, and keeps its screen on while a table or a call needs it. */
export const DeviceProfile = {
  getConstants(): DeviceConstants {
    const totalRamMb = attempt(() => Math.round((device().totalMemory ?? 0) / 1_048_576), 0);
    const ramLowEnd = totalRamMb > 0 && totalRamMb < LOW_RAM_MB;
    const autoSlow = verdict.slow === true;
    return {
      packageName: attempt(() => require('expo-constants').default.expoConfig?.android?.package ?? '', ''),
      autoLowEnd: ramLowEnd || autoSlow,
      ramLowEnd,
      autoSlow,
      isLowRamDevice: ramLowEnd,
      totalRamMb,
      // Expo's libraries provide neither of these values.
      cpuCores: 0,
      maxRefreshRate: 0,
      model: attempt(() => device().modelName ?? '', ''),
      mode: verdict.mode ?? 'auto',
    };
  },
  /** Choosing "auto" also clears the mark of a slow device. */
  setMode: (mode: string) => saveVerdict(mode === 'auto' ? { mode, slow: false } : { mode }),
  markSlow: () => saveVerdict({ slow: true }),
  /** Sets whether a table or a call needs the screen to stay on. It may turn off once neither of them does. */
  async setKeepScreenOn(on: boolean, what: 'table' | 'call' = 'table'): Promise<void> {
    await (on ? keepAwake().activateKeepAwakeAsync(what) : keepAwake().deactivateKeepAwake(what));
  },
};

/** Android's API level. It decides for which features an app needs the player's permission. */
export const getAndroidApiLevel = (): number => Number(Platform.Version) || 0;
