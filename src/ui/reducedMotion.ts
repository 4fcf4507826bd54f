import { useSyncExternalStore } from 'react';
import { AccessibilityInfo } from 'react-native';
import { useReducedMotion as reducedMotionAtStart } from 'react-native-reanimated';
import { getPerfMode, isFrameWatchOn, isLowEnd, type PerfMode, subscribeToLowEnd } from '../core/device';
import { useIsScreenFocused } from './screenFocus';

export const usePerfMode = (): PerfMode => useSyncExternalStore(subscribeToLowEnd, getPerfMode, getPerfMode);
export const useLowEnd = (): boolean => useSyncExternalStore(subscribeToLowEnd, isLowEnd, isLowEnd);
export const useFrameWatchOn = (): boolean => useSyncExternalStore(subscribeToLowEnd, isFrameWatchOn, isFrameWatchOn);

let systemReduced = readReducedAtStart();
let followsSystem = false;
const reducedListeners = new Set<() => void>();

function readReducedAtStart(): boolean {
  try {
    // Reanimated names this function like a hook, but it only returns the setting that the phone had before the first
    // frame.
    return Boolean(reducedMotionAtStart());
  } catch {
    return false;
  }
}

function applySystemReduced(value: boolean) {
  if (value === systemReduced) return;
  systemReduced = value;
  for (const listener of reducedListeners) listener();
}

function subscribeToReduced(listener: () => void) {
  if (reducedListeners.size === 0) {
    AccessibilityInfo.isReduceMotionEnabled().then(applySystemReduced, () => {});
    if (!followsSystem) {
      followsSystem = true;
      AccessibilityInfo.addEventListener('reduceMotionChanged', applySystemReduced);
    }
  }
  reducedListeners.add(listener);
  return () => {
    reducedListeners.delete(listener);
  };
}

const isSystemReduced = () => systemReduced;

/** Whether the phone is set to reduced motion, whatever the app's own settings. */
export const useSystemReducedMotion = (): boolean =>
  useSyncExternalStore(subscribeToReduced, isSystemReduced, isSystemReduced);

/**
 * Whether decoration such as confetti, glows and loops is off. That depends on the app's settings, and on whether the
 * phone is slow or set to reduced motion.
 */
export function useDecorReduced(): boolean {
  const lowEnd = useLowEnd();
  const reduced = useSystemReducedMotion();
  return lowEnd || reduced;
}

/**
 * Whether decorative loops of a screen may run now. Pass false for `hasSome` if the caller has no such loops. The
 * caller then doesn't re-render when the screen gains or loses the focus.
 */
export function useAmbientMotion(hasSome = true): boolean {
  const reduced = useDecorReduced();
  return useIsScreenFocused(false, hasSome && !reduced);
}

/** Like `useAmbientMotion`, but a caller that isn't inside any screen counts as focused. */
export function useScreenActive(hasSome = true): boolean {
  const reduced = useDecorReduced();
  return useIsScreenFocused(true, hasSome && !reduced);
}
