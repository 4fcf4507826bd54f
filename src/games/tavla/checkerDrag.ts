import { useCallback, useEffect, useMemo, useReducer, useRef } from 'react';
import { Easing, useAnimatedStyle, useDerivedValue, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN, scheduleOnUI } from 'react-native-worklets';
import { isFingerCarrying } from '../../ui/fingers';
import { type FingerCallbacks, TAP_SLOP, useOneFingerDrag } from '../../ui/movingFinger';
import { withSpring } from '../../ui/spring';
import { useLatest } from '../../ui/useLatest';
import { type BoardGeom, hitCode, liteOf, type Point } from './geometry';
import { codeOf, locOf } from './planning';
import type { CheckerSource, CheckerTarget } from './rules/match';

const LIFT_SPRING = { damping: 14, stiffness: 260, mass: 0.6 };
// The threshold ends the spring once hardly any distance is left, so that another checker can soon be picked up.
const RETURN_SPRING = { damping: 15, stiffness: 190, mass: 0.7, energyThreshold: 1e-5 };
const DROP_TIMING = { duration: 90, easing: Easing.out(Easing.quad) };
/** How far a lifted checker floats above the finger, in diameters, and how much it grows. */
const FLOAT_HEIGHT = 0.55;
const GROWTH = 0.24;
/** Minimum speed, in points per millisecond, and distance, in points, of an upward flick that throws the dice. */
const MIN_FLING_SPEED = 0.45;
const MIN_FLING_DISTANCE = 28;
/** Milliseconds over which a finger's speed is averaged. */
const SPEED_AVERAGE_MS = 40;
/** A finger that rests for this long before it lifts doesn't throw the dice. */
const MAX_REST_MS = 150;

const IDLE = 0;
const DRAGGING = 1;
/** The checker is moving to its target or back home. */
const SETTLING = 2;

interface DragHandlers {
  /** Returns the targets of a checker, and where it would land on each. */
  plan(from: CheckerSource): { to: CheckerTarget; at: Point }[];
  /** Returns where the player's topmost checker on `from` lies, or null if there is none. */
  home(from: CheckerSource): Point | null;
  onDragState(from: CheckerSource | null): void;
  onDrop(from: CheckerSource, to: CheckerTarget): void;
  /** The checker was released away from its targets and from its origin. */
  onMiss(): void;
  onFling(): void;
}

interface CheckerDragProps {
  g: BoardGeom;
  me: number;
  sources: readonly CheckerSource[];
  /** Whether a flick can throw the dice. */
  rollable: boolean;
  handlers: DragHandlers;
}

/** Returns the index of the target under a checker that floats above the finger, or -1. */
const targetUnder = (
  { o, ua, ub, me, d }: ReturnType<typeof liteOf>,
  targets: readonly { c: number }[],
  x: number,
  y: number,
  lift: number,
) => {
  'worklet';
  const under = hitCode(o, ua, ub, me, x, y - FLOAT_HEIGHT * d * lift);
  return targets.findIndex(({ c }) => c === under);
};

/**
 * Lets a finger drag a checker to one of its targets, or throw the dice with a flick. The checker follows the finger on
 * the UI thread, without waiting for the JS thread.
 */
export function useCheckerDrag({ g, me, sources, rollable, handlers }: CheckerDragProps) {
  const latest = useLatest(handlers);
  const geometry = useSharedValue(liteOf(g, me));
  const sourceCodes = useSharedValue(sources.map(codeOf));
  const canFling = useSharedValue(rollable);
  const phase = useSharedValue(IDLE);
  const from = useSharedValue(-1);
  /** The movement of a finger that isn't dragging a checker. `from` is the y where the finger came down. */
  const flick = useSharedValue({ from: 0, y: 0, at: 0, speed: 0 });
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  const lift = useSharedValue(0);
  const dropTargets = useSharedValue<{ c: number; x: number; y: number }[]>([]);
  const homeX = useSharedValue(0);
  const homeY = useSharedValue(0);
  const arrivedAxes = useSharedValue(0);
  // Index of the target under the lifted checker, or -1. It is a derived value, because it can change even while the
  // finger rests. When a drag starts, the checker is still rising, and its targets aren't known yet.
  const hover = useDerivedValue(() => {
    if (phase.value !== DRAGGING) return -1;
    return targetUnder(geometry.value, dropTargets.value, x.value, y.value, lift.value);
  });

  const draggedSource = useRef<CheckerSource | null>(null);
  /** Updates the dragged checker's targets and origin for the current board. */
  const updateTargets = useCallback(
    (source: CheckerSource) => {
      dropTargets.value = latest.current.plan(source).map(({ to, at }) => ({ c: codeOf(to), ...at }));
      const home = latest.current.home(source);
      if (home) {
        homeX.value = home.x;
        homeY.value = home.y;
      }
    },
    [latest, dropTargets, homeX, homeY],
  );
  useEffect(() => {
    geometry.value = liteOf(g, me);
    // If the phone was rotated during a drag, the targets have moved.
    if (draggedSource.current !== null) updateTargets(draggedSource.current);
  }, [g, me, geometry, updateTargets]);
  useEffect(() => {
    canFling.value = rollable;
  }, [rollable, canFling]);

  const jsStart = useCallback(
    (code: number) => {
      const source = locOf(code) as CheckerSource;
      draggedSource.current = source;
      updateTargets(source);
      latest.current.onDragState(source);
    },
    [latest, updateTargets],
  );

  // After a drag, the board draws the checker itself again. Hide the lifted copy only after that, because the checker
  // would otherwise be missing for a moment.
  const [settled, settle] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    if (settled > 0) phase.value = IDLE;
  }, [settled, phase]);
  const jsDrop = useCallback(
    (source: number, target: number) => {
      draggedSource.current = null;
      latest.current.onDragState(null);
      latest.current.onDrop(locOf(source) as CheckerSource, locOf(target) as CheckerTarget);
      settle();
    },
    [latest],
  );
  const jsBack = useCallback(() => {
    draggedSource.current = null;
    latest.current.onDragState(null);
    settle();
  }, [latest]);
  const jsMiss = useCallback(() => latest.current.onMiss(), [latest]);
  const jsFling = useCallback(() => latest.current.onFling(), [latest]);

  const goHome = useCallback(() => {
    'worklet';
    /** One of the two springs can end long before the other, so wait for both. */
    const onAxisEnd = () => {
      'worklet';
      arrivedAxes.value += 1;
      if (arrivedAxes.value === 2) scheduleOnRN(jsBack);
    };
    phase.value = SETTLING;
    arrivedAxes.value = 0;
    lift.value = withTiming(0, { duration: 200 });
    x.value = withSpring(homeX.value, RETURN_SPRING, onAxisEnd);
    y.value = withSpring(homeY.value, RETURN_SPRING, onAxisEnd);
  }, [phase, arrivedAxes, lift, x, y, homeX, homeY, jsBack]);

  const codes = sources.map(codeOf).join();
  useEffect(() => {
    sourceCodes.value = codes ? codes.split(',').map(Number) : [];
    if (codes) return;
    scheduleOnUI(() => {
      'worklet';
      // No checker can move now, so return the dragged one. Otherwise, the player could still drop it in the next turn.
      if (phase.value !== DRAGGING) return;
      isFingerCarrying.value = false;
      goHome();
    });
  }, [codes, sourceCodes, phase, goHome]);

  const finger = useMemo<FingerCallbacks>(() => {
    return {
      take(start, to) {
        'worklet';
        if (phase.value === SETTLING) return false;
        phase.value = IDLE;
        const { o, ua, ub, me: seat } = geometry.value;
        // Look for a checker where the finger came down, because the finger may have moved on since.
        const code = hitCode(o, ua, ub, seat, start.x, start.y);
        if (code < 1 || !sourceCodes.value.includes(code)) {
          const now = Date.now();
          flick.value = { from: start.y, y: to.y, at: now, speed: (to.y - start.y) / Math.max(1, now - start.at) };
          // Ignore a finger that already moved before the dice could be thrown. It is probably a thumb that only holds
          // the phone.
          return canFling.value && !start.refusedAt;
        }
        phase.value = DRAGGING;
        from.value = code;
        dropTargets.value = [];
        homeX.value = start.x;
        homeY.value = start.y;
        x.value = to.x;
        y.value = to.y;
        lift.value = withSpring(1, LIFT_SPRING);
        scheduleOnRN(jsStart, code);
        return true;
      },
      move(to) {
        'worklet';
        if (phase.value === DRAGGING) {
          x.value = to.x;
          y.value = to.y;
          return;
        }
        const now = Date.now();
        const { from, y: before, at, speed } = flick.value;
        const elapsedMs = Math.max(1, now - at);
        const latestSpeed = (to.y - before) / elapsedMs;
        flick.value = {
          from,
          y: to.y,
          at: now,
          speed: speed + (latestSpeed - speed) * Math.min(1, elapsedMs / SPEED_AVERAGE_MS),
        };
      },
      release(at) {
        'worklet';
        if (phase.value !== DRAGGING) {
          const { from, at: movedAt, speed } = flick.value;
          const isFlick =
            at && at.y - from < -MIN_FLING_DISTANCE && speed < -MIN_FLING_SPEED && Date.now() - movedAt < MAX_REST_MS;
          if (isFlick && canFling.value) scheduleOnRN(jsFling);
          return;
        }
        if (at) {
          // Use the position where the finger lifted. The last move event may be missing, or older than a rotation of
          // the phone.
          x.value = at.x;
          y.value = at.y;
        }
        const target = dropTargets.value[targetUnder(geometry.value, dropTargets.value, x.value, y.value, lift.value)];
        const source = from.value;
        if (at && target) {
          phase.value = SETTLING;
          x.value = withTiming(target.x, DROP_TIMING);
          y.value = withTiming(target.y, DROP_TIMING);
          lift.value = withTiming(0, DROP_TIMING, () => scheduleOnRN(jsDrop, source, target.c));
          return;
        }
        const isAway = Math.abs(x.value - homeX.value) + Math.abs(y.value - homeY.value) > geometry.value.d;
        goHome();
        if (isAway && at) scheduleOnRN(jsMiss);
      },
    };
  }, [
    geometry,
    sourceCodes,
    canFling,
    phase,
    from,
    flick,
    x,
    y,
    lift,
    dropTargets,
    homeX,
    homeY,
    goHome,
    jsStart,
    jsDrop,
    jsMiss,
    jsFling,
  ]);
  const gesture = useOneFingerDrag('tavla-drag', TAP_SLOP, finger);

  const ghostStyle = useAnimatedStyle(() => {
    const { d } = geometry.value;
    const half = (d + 6) / 2;
    return {
      opacity: phase.value === IDLE ? 0 : 1,
      transform: [
        { translateX: x.value - half },
        { translateY: y.value - half - FLOAT_HEIGHT * d * lift.value },
        { scale: 1 + GROWTH * lift.value },
      ],
    };
  });
  const hoverStyle = useAnimatedStyle(() => {
    const half = (1.45 * geometry.value.d) / 2;
    const target = phase.value === DRAGGING ? dropTargets.value[hover.value] : undefined;
    return {
      opacity: target ? 1 : 0,
      transform: [{ translateX: (target?.x ?? -1000) - half }, { translateY: (target?.y ?? -1000) - half }],
    };
  });
  return { gesture, ghostStyle, hoverStyle };
}
