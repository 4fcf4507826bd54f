import {
  createContext,
  type DependencyList,
  type EffectCallback,
  type ReactNode,
  useContext,
  useEffect,
  useLayoutEffect,
  useMemo,
} from 'react';
import { type SharedValue, useFrameCallback, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { noteSlowFrames } from '../core/device';
import { useFrameWatchOn, useSystemReducedMotion } from './reducedMotion';
import { runEffectWhile, useWhileFocused } from './screenFocus';

/**
 * A phone is too slow for the stage if `slowWindows` windows of `windowMs` in a row have fewer than `minFps` frames per
 * second. Frames during the first `warmMs` don't count. A frame that takes longer than `gapMs` restarts the count of
 * windows.
 */
export const FRAME_WATCH = { warmMs: 3000, windowMs: 2000, minFps: 40, slowWindows: 2, gapMs: 250 } as const;

export interface FrameWatchState {
  /** Milliseconds of warm-up so far. Frames during the warm-up don't count. */
  warm: number;
  /** Milliseconds in the current window. */
  time: number;
  frames: number;
  /** The number of slow windows in a row. */
  slow: number;
  done: boolean;
}

export function frameWatchInit(): FrameWatchState {
  'worklet';
  return { warm: 0, time: 0, frames: 0, slow: 0, done: false };
}

/** Counts a frame. Returns true once, when enough windows in a row have been slow. */
export function frameWatchStep(watch: FrameWatchState, dt: number): boolean {
  'worklet';
  if (watch.done || !(dt > 0)) return false;
  if (dt > FRAME_WATCH.gapMs) {
    // The app was busy or in the background, which says nothing about its frame rate.
    watch.time = 0;
    watch.frames = 0;
    watch.slow = 0;
    return false;
  }
  if (watch.warm < FRAME_WATCH.warmMs) {
    watch.warm += dt;
    return false;
  }
  watch.time += dt;
  watch.frames += 1;
  if (watch.time < FRAME_WATCH.windowMs) return false;
  watch.slow = (watch.frames * 1000) / watch.time < FRAME_WATCH.minFps ? watch.slow + 1 : 0;
  watch.time = 0;
  watch.frames = 0;
  watch.done = watch.slow >= FRAME_WATCH.slowWindows;
  return watch.done;
}

const FIRST_FRAME_MS = 16;
/** Maximum milliseconds per frame: after a stall, the pieces continue from where they were instead of jumping ahead. */
const MAX_STEP_MS = 64;

interface Clock {
  t: SharedValue<number>;
  /** Pauses the pieces while it is true, because something else needs every frame. */
  held: SharedValue<boolean>;
  /** Registers a piece that the clock moves. Returns a function that removes it. */
  join: () => () => void;
  /**
   * Runs an effect while the clock runs, for animations that the clock doesn't drive itself. Returns a function that
   * ends it.
   */
  whileRunning: (effect: EffectCallback) => () => void;
}

const ClockContext = createContext<Clock | null>(null);

interface StageClockProps {
  /** Whether the pieces are out of sight. The clock then stops even if its screen is focused. */
  hidden?: boolean;
  /** How many times per second the clock should move its pieces. */
  fps?: number;
  children: ReactNode;
}

/**
 * A shared clock for all moving pieces inside. It runs while its screen is focused, unless it is hidden or the phone is
 * set to reduced motion. While it is stopped, the pieces pause where they are.
 */
export function StageClock({ hidden = false, fps = 60, children }: StageClockProps) {
  const reduced = useSystemReducedMotion();
  const t = useSharedValue(0);
  const pending = useSharedValue(0);
  const held = useSharedValue(false);
  const watchOn = useFrameWatchOn();
  const watching = useSharedValue(watchOn);
  const watch = useSharedValue<FrameWatchState | null>(null);

  const frames = useFrameCallback(({ timeSincePreviousFrame }) => {
    const dt = timeSincePreviousFrame ?? FIRST_FRAME_MS;
    if (watching.value) {
      const record = watch.value ?? frameWatchInit();
      if (frameWatchStep(record, dt)) {
        watching.value = false;
        scheduleOnRN(noteSlowFrames);
      }
      watch.value = record;
    }
    if (held.value) return;
    pending.value += Math.min(dt, MAX_STEP_MS);
    if (pending.value < 1000 / Math.max(1, fps) - 2) return;
    t.value += pending.value;
    pending.value = 0;
  }, false);

  const { clock, run } = useMemo(() => {
    let isRunning = false;
    let pieces = 0;
    const listeners = new Set<() => void>();
    const updateFrames = () => frames.setActive(isRunning && pieces > 0);
    const join = () => {
      pieces += 1;
      updateFrames();
      return () => {
        pieces -= 1;
        updateFrames();
      };
    };
    const subscribe = (listener: () => void) => {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    };
    const whileRunning = (effect: EffectCallback) => runEffectWhile(() => isRunning, subscribe, effect);
    const run = (on: boolean) => {
      isRunning = on;
      updateFrames();
      for (const listener of listeners) listener();
    };
    return { clock: { t, held, join, whileRunning }, run };
  }, [t, held, frames]);

  useWhileFocused(() => {
    if (hidden || reduced) return;
    watch.value = null;
    run(true);
    return () => run(false);
  }, [hidden, reduced, run, watch]);
  useEffect(() => {
    watching.value = watchOn;
  }, [watchOn, watching]);

  return <ClockContext value={clock}>{children}</ClockContext>;
}

/**
 * Returns how many milliseconds the surrounding clock has run. Outside of any clock, the value stays at 0, so the piece
 * doesn't move.
 */
export function useStageClock(): SharedValue<number> {
  const stoppedClock = useSharedValue(0);
  const clock = useContext(ClockContext);
  useEffect(() => clock?.join(), [clock]);
  return clock?.t ?? stoppedClock;
}

/** Returns a shared value. While it is true, all pieces that the enclosing `StageClock` moves stand still. */
export function useStageClockStopFlag(): SharedValue<boolean> {
  const neverHeld = useSharedValue(false);
  return useContext(ClockContext)?.held ?? neverHeld;
}

/** Runs an effect while the surrounding clock runs, for animations that the clock doesn't drive itself. */
export function useWhileStageRuns(effect: EffectCallback, inputs: DependencyList): void {
  const clock = useContext(ClockContext);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the caller names what the effect depends on
  useLayoutEffect(() => clock?.whileRunning(effect), [clock, ...inputs]);
}
