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
import { runOnJS, type SharedValue, useFrameCallback, useSharedValue } from 'react-native-reanimated';
import { noteSlowFrames } from '../core/device';
import { useFrameWatchOn, useSystemReducedMotion } from './reducedMotion';
import { runWhile, useWhileInFront } from './useScreenFocus';

/** When a phone counts as too slow for the stage. */
export const FRAME_WATCH = { warmMs: 3000, windowMs: 2000, minFps: 40, slowWindows: 2, gapMs: 250 } as const;

export interface FrameWatch {
  /** Milliseconds since the start; the first ones say little. */
  warm: number;
  /** The present window. */
  time: number;
  frames: number;
  /** Slow windows in a row. */
  slow: number;
  done: boolean;
}

export function frameWatchInit(): FrameWatch {
  'worklet';
  return { warm: 0, time: 0, frames: 0, slow: 0, done: false };
}

/** Counts one frame in. True once: when the phone has been slow for long enough to say so. */
export function frameWatchStep(watch: FrameWatch, dt: number): boolean {
  'worklet';
  if (watch.done || !(dt > 0)) return false;
  if (dt > FRAME_WATCH.gapMs) {
    // The app was busy or away; that says nothing about how fast it draws.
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
/** After a stall the pieces go on from where they were. */
const LONGEST_STEP_MS = 64;

interface Clock {
  t: SharedValue<number>;
  /** True while something else needs every frame. */
  held: SharedValue<boolean>;
  /** Tells that one more piece moves by it; what it returns ends that. */
  join: () => () => void;
  /** For movements that play beside it: the effect lasts while it runs. */
  whileRunning: (effect: EffectCallback) => () => void;
}

const ClockContext = createContext<Clock | null>(null);

interface StageClockProps {
  /** Nobody sees the pieces, though their screen is in front. */
  hidden?: boolean;
  /** How often a second the pieces move. */
  fps?: number;
  children: ReactNode;
}

/**
 * One time for every moving piece inside it. It runs while its screen is in front, unless the phone asks for less motion;
 * meanwhile the pieces pause where they are. Where nothing moves it costs nothing.
 */
export function StageClock({ hidden = false, fps = 60, children }: StageClockProps) {
  const reduced = useSystemReducedMotion();
  const t = useSharedValue(0);
  const pending = useSharedValue(0);
  const held = useSharedValue(false);
  const watchOn = useFrameWatchOn();
  const watching = useSharedValue(watchOn);
  const watch = useSharedValue<FrameWatch | null>(null);

  const frames = useFrameCallback(({ timeSincePreviousFrame }) => {
    const dt = timeSincePreviousFrame ?? FIRST_FRAME_MS;
    if (watching.value) {
      const record = watch.value ?? frameWatchInit();
      if (frameWatchStep(record, dt)) {
        watching.value = false;
        runOnJS(noteSlowFrames)();
      }
      watch.value = record;
    }
    if (held.value) return;
    pending.value += Math.min(dt, LONGEST_STEP_MS);
    if (pending.value < 1000 / Math.max(1, fps) - 2) return;
    t.value += pending.value;
    pending.value = 0;
  }, false);

  const { clock, run } = useMemo(() => {
    let runs = false;
    let pieces = 0;
    const beside = new Set<() => void>();
    const drive = () => frames.setActive(runs && pieces > 0);
    const join = () => {
      pieces += 1;
      drive();
      return () => {
        pieces -= 1;
        drive();
      };
    };
    const follow = (look: () => void) => {
      beside.add(look);
      return () => void beside.delete(look);
    };
    const whileRunning = (effect: EffectCallback) => runWhile(() => runs, follow, effect);
    const run = (on: boolean) => {
      runs = on;
      drive();
      for (const look of beside) look();
    };
    return { clock: { t, held, join, whileRunning }, run };
  }, [t, held, frames]);

  useWhileInFront(() => {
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

/** The milliseconds of the clock around this piece. Outside any it stays at 0, and the piece stands still. */
export function useStageClock(): SharedValue<number> {
  const still = useSharedValue(0);
  const clock = useContext(ClockContext);
  useEffect(() => clock?.join(), [clock]);
  return clock?.t ?? still;
}

/** Set to true, it stops the clock around the caller. */
export function useClockHeld(): SharedValue<boolean> {
  const nobody = useSharedValue(false);
  return useContext(ClockContext)?.held ?? nobody;
}

/** An effect that lasts while the clock around this piece runs, for a movement that plays beside it. */
export function useWhileStageRuns(effect: EffectCallback, inputs: DependencyList): void {
  const clock = useContext(ClockContext);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the caller names what the effect depends on
  useLayoutEffect(() => clock?.whileRunning(effect), [clock, ...inputs]);
}
