import { useSyncExternalStore } from 'react';
import { AccessibilityInfo } from 'react-native';
import { useReducedMotion as reducedMotionAtStart } from 'react-native-reanimated';
import { getPerfMode, isFrameWatchOn, isLowEnd, type PerfMode, subscribeToMode } from '../core/device';
import { useScreenFocus } from './useScreenFocus';

export const usePerfMode = (): PerfMode => useSyncExternalStore(subscribeToMode, getPerfMode, getPerfMode);
export const useLowEnd = (): boolean => useSyncExternalStore(subscribeToMode, isLowEnd, isLowEnd);
export const useFrameWatchOn = (): boolean => useSyncExternalStore(subscribeToMode, isFrameWatchOn, isFrameWatchOn);

let systemReduced = readReducedAtStart();
let followsSystem = false;
const reducedListeners = new Set<() => void>();

function readReducedAtStart(): boolean {
  try {
    // Called a hook, but a plain read of what the phone said before the first frame.
    return Boolean(reducedMotionAtStart());
  } catch {
    return false;
  }
}

function takeSystemReduced(value: boolean) {
  if (value === systemReduced) return;
  systemReduced = value;
  for (const changed of reducedListeners) changed();
}

function subscribeToReduced(changed: () => void) {
  if (reducedListeners.size === 0) {
    AccessibilityInfo.isReduceMotionEnabled().then(takeSystemReduced, () => {});
    if (!followsSystem) {
      followsSystem = true;
      AccessibilityInfo.addEventListener('reduceMotionChanged', takeSystemReduced);
    }
  }
  reducedListeners.add(changed);
  return () => {
    reducedListeners.delete(changed);
  };
}

const isSystemReduced = () => systemReduced;

/** The phone's own setting alone. */
export const useSystemReducedMotion = (): boolean =>
  useSyncExternalStore(subscribeToReduced, isSystemReduced, isSystemReduced);

/** True when decoration stands still: confetti, glow, loops and entrances. Game pieces move all the same. */
export function useDecorReduced(): boolean {
  const weak = useLowEnd();
  const reduced = useSystemReducedMotion();
  return weak || reduced;
}

/** Whether loops that only decorate a screen may run now. Who has none at the moment isn't drawn when that changes. */
export function useAmbientMotion(hasSome = true): boolean {
  const reduced = useDecorReduced();
  return useScreenFocus(false, hasSome && !reduced);
}

/** The same for widgets, which also stand outside any screen: in gates, dialogs and sheets. */
export function useScreenActive(hasSome = true): boolean {
  const reduced = useDecorReduced();
  return useScreenFocus(true, hasSome && !reduced);
}
