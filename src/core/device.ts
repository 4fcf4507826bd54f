import { DeviceProfile } from '../platform/deviceProfile';

export type PerfMode = 'auto' | 'lite' | 'full';

type Constants = Record<string, unknown>;

interface DeviceModule extends Constants {
  getConstants?(): Constants | null;
  setMode?(mode: PerfMode): void;
  markSlow?(): void;
}

/** With this type, the compiler checks that the code below copes with a missing or incomplete module. */
const device = DeviceProfile as unknown as DeviceModule | null | undefined;

function readConstants(): Constants {
  try {
    return (device?.getConstants ? device.getConstants() : device) ?? {};
  } catch {
    return {};
  }
}

const constants = readConstants();
const positiveOr = (value: unknown, standard: number) => (typeof value === 'number' && value > 0 ? value : standard);
const autoLowEnd = Boolean(constants.autoLowEnd ?? constants.lowEnd);

/** Details of the phone. `autoSlow` and `autoLowEnd` are updated in place. */
export const deviceProfile = {
  autoLowEnd,
  ramLowEnd: Boolean(constants.ramLowEnd ?? autoLowEnd),
  autoSlow: Boolean(constants.autoSlow),
  isLowRamDevice: Boolean(constants.isLowRamDevice),
  totalRamMb: positiveOr(constants.totalRamMb, 0),
  cpuCores: positiveOr(constants.cpuCores, 0),
  maxRefreshRate: positiveOr(constants.maxRefreshRate, 60),
  model: typeof constants.model === 'string' ? constants.model : '',
};

const asMode = (value: unknown): PerfMode => (value === 'lite' || value === 'full' ? value : 'auto');
const isLowEndIn = (chosen: PerfMode) => (chosen === 'auto' ? deviceProfile.autoLowEnd : chosen === 'lite');

let mode = asMode(constants.mode);
let lowEnd = isLowEndIn(mode);

/** Whether the phone counted as low-end at launch, for anything that is set up only once per run. */
export const LOW_END_AT_BOOT = lowEnd;

const modeListeners = new Set<() => void>();

/** Calls `listener` whenever `isLowEnd` may have changed, until the returned function is called. */
export function subscribeToLowEnd(listener: () => void) {
  modeListeners.add(listener);
  return () => {
    modeListeners.delete(listener);
  };
}

function updateLowEnd() {
  lowEnd = isLowEndIn(mode);
  for (const listener of modeListeners) listener();
}

export const getPerfMode = (): PerfMode => mode;
export const isLowEnd = (): boolean => lowEnd;
export const isFrameWatchOn = (): boolean => mode === 'auto' && !lowEnd;

/** Sets the player's choice. Going back to "auto" also forgets that the phone once seemed slow. */
export function setPerfMode(wanted: PerfMode): void {
  const next = asMode(wanted);
  if (next === mode) return;
  mode = next;
  if (mode === 'auto') {
    deviceProfile.autoSlow = false;
    deviceProfile.autoLowEnd = deviceProfile.ramLowEnd;
  }
  try {
    device?.setMode?.(mode);
  } catch {
    // The choice applies to this run even if the phone can't save it.
  }
  updateLowEnd();
}

/** Marks the phone as low-end after the frame watch has seen slow frames for a while. */
export function noteSlowFrames(): void {
  if (!isFrameWatchOn()) return;
  deviceProfile.autoSlow = true;
  deviceProfile.autoLowEnd = true;
  try {
    device?.markSlow?.();
  } catch {
    // The result applies to this run even if the phone can't save it.
  }
  updateLowEnd();
}
