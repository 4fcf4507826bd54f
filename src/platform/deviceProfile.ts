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
/** A phone sold with 2 GB reports somewhat less. */
const LOW_RAM_MB = 2200;

const device = () => require('expo-device') as typeof import('expo-device');
const store = () => require('expo-secure-store') as typeof import('expo-secure-store');
const awake = () => require('expo-keep-awake') as typeof import('expo-keep-awake');

function attempt<Value>(work: () => Value, otherwise: Value): Value {
  try {
    return work();
  } catch {
    return otherwise;
  }
}

// Nothing secret, but the only store of the phone that answers before the first screen is drawn.
let verdict = attempt<Verdict>(() => JSON.parse(store().getItem(VERDICT_KEY) ?? '{}') ?? {}, {});

function keep(change: Verdict) {
  verdict = { ...verdict, ...change };
  attempt(() => store().setItem(VERDICT_KEY, JSON.stringify(verdict)), undefined);
}

/** What the phone is and what it was found to be capable of. */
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
      // The phone's libraries tell neither of these.
      cpuCores: 0,
      maxRefreshRate: 0,
      model: attempt(() => device().modelName ?? '', ''),
      mode: verdict.mode ?? 'auto',
    };
  },
  /** Choosing "auto" again forgets that the phone was found slow. */
  setMode: (mode: string) => keep(mode === 'auto' ? { mode, slow: false } : { mode }),
  markSlow: () => keep({ slow: true }),
  /** The screen stays on as long as anything that asked for it still needs it. */
  async setKeepScreenOn(on: boolean, what: 'table' | 'call' = 'table'): Promise<void> {
    await (on ? awake().activateKeepAwakeAsync(what) : awake().deactivateKeepAwake(what));
  },
};

/** Version 33 and later ask the player before an app may show notifications. */
export const androidLevel = (): number => Number(Platform.Version) || 0;
