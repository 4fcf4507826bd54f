import { useCallback, useEffect, useMemo, useReducer, useRef } from 'react';
import { Easing, useAnimatedStyle, useDerivedValue, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN, scheduleOnUI } from 'react-native-worklets';
import { isCarrying } from '../../ui/fingers';
import { type FingerCallbacks, TAP_SLOP, useMovingFinger } from '../../ui/movingFinger';
import { withSpring } from '../../ui/spring';
import { useLatest } from '../../ui/useLatest';
import { type BoardGeom, hitCode, liteOf, type Point } from './geometry';
import { codeOf, locOf } from './planning';
import type { Source, Target } from './rules/match';

const LIFT = { damping: 14, stiffness: 260, mass: 0.6 };
// Ends the spring once the remaining distance is invisible, so another checker can be picked up.
const BACK = { damping: 15, stiffness: 190, mass: 0.7, energyThreshold: 1e-5 };
const DOWN = { duration: 90, easing: Easing.out(Easing.quad) };
/** How far a lifted checker floats above the finger, in diameters, and how much it grows. */
const FLOAT = 0.55;
const GROWTH = 0.24;
/** Minimum speed, in points per millisecond, and distance, in points, of an upward flick that throws the dice. */
const FLING_SPEED = 0.45;
const FLING_WAY = 28;
/** Time over which a finger's speed is averaged, and the longest pause before it lifts that still counts as a flick. */
const PACE_MS = 40;
const REST_MS = 150;

const IDLE = 0;
const DRAGGING = 1;
/** Moving to its final place: home, or where it was dropped. */
const SETTLING = 2;

interface DragHandlers {
  /** Returns the targets of a checker, and where it would land on each. */
  plan(from: Source): { to: Target; at: Point }[];
  /** Returns the current position of the checker. */
  home(from: Source): Point | null;
  onDragState(from: Source | null): void;
  onDrop(from: Source, to: Target): void;
  /** The checker was released away from its targets and from its origin. */
  onMiss(): void;
  onFling(): void;
}

interface CheckerDragProps {
  g: BoardGeom;
  me: number;
  sources: readonly Source[];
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
  const under = hitCode(o, ua, ub, me, x, y - FLOAT * d * lift);
  return targets.findIndex(({ c }) => c === under);
};

/** Lets a finger drag a checker to a point, or throw the dice with a flick. Follows it without the JS thread. */
export function useCheckerDrag({ g, me, sources, rollable, handlers }: CheckerDragProps) {
  const latest = useLatest(handlers);
  const geo = useSharedValue(liteOf(g, me));
  const src = useSharedValue(sources.map(codeOf));
  const roll = useSharedValue(rollable);
  const active = useSharedValue(IDLE);
  const from = useSharedValue(-1);
  /** For a finger without a checker: where it came down, and how fast it moves. */
  const pace = useSharedValue({ from: 0, y: 0, at: 0, speed: 0 });
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  const lift = useSharedValue(0);
  const tgt = useSharedValue<{ c: number; x: number; y: number }[]>([]);
  const homeX = useSharedValue(0);
  const homeY = useSharedValue(0);
  const arrived = useSharedValue(0);
  // Derived, since it can change while the finger rests: the checker is still rising, and its targets arrive a moment
  // later.
  const hover = useDerivedValue(() => {
    if (active.value !== DRAGGING) return -1;
    return targetUnder(geo.value, tgt.value, x.value, y.value, lift.value);
  });

  const carried = useRef<Source | null>(null);
  /** Sets the targets and the origin of the checker, for the current board. */
  const aim = useCallback(
    (source: Source) => {
      tgt.value = latest.current.plan(source).map(({ to, at }) => ({ c: codeOf(to), ...at }));
      const home = latest.current.home(source);
      if (home) {
        homeX.value = home.x;
        homeY.value = home.y;
      }
    },
    [latest, tgt, homeX, homeY],
  );
  useEffect(() => {
    geo.value = liteOf(g, me);
    // The phone was rotated during the drag.
    if (carried.current !== null) aim(carried.current);
  }, [g, me, geo, aim]);
  useEffect(() => {
    roll.value = rollable;
  }, [rollable, roll]);

  const jsStart = useCallback(
    (code: number) => {
      const source = locOf(code) as Source;
      carried.current = source;
      aim(source);
      latest.current.onDragState(source);
    },
    [latest, aim],
  );

  // Hide the lifted checker only when the board shows it in its place, so no frame is without it.
  const [settled, settle] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    if (settled > 0) active.value = IDLE;
  }, [settled, active]);
  const jsDrop = useCallback(
    (source: number, target: number) => {
      carried.current = null;
      latest.current.onDragState(null);
      latest.current.onDrop(locOf(source) as Source, locOf(target) as Target);
      settle();
    },
    [latest],
  );
  const jsBack = useCallback(() => {
    carried.current = null;
    latest.current.onDragState(null);
    settle();
  }, [latest]);
  const jsMiss = useCallback(() => latest.current.onMiss(), [latest]);
  const jsFling = useCallback(() => latest.current.onFling(), [latest]);

  const goHome = useCallback(() => {
    'worklet';
    /** One direction can finish long before the other, so wait for both. */
    const onWayEnd = () => {
      'worklet';
      arrived.value += 1;
      if (arrived.value === 2) scheduleOnRN(jsBack);
    };
    active.value = SETTLING;
    arrived.value = 0;
    lift.value = withTiming(0, { duration: 200 });
    x.value = withSpring(homeX.value, BACK, onWayEnd);
    y.value = withSpring(homeY.value, BACK, onWayEnd);
  }, [active, arrived, lift, x, y, homeX, homeY, jsBack]);

  const codes = sources.map(codeOf).join();
  useEffect(() => {
    src.value = codes ? codes.split(',').map(Number) : [];
    if (codes) return;
    scheduleOnUI(() => {
      'worklet';
      // The turn is over, so the checker must not be played in the next one.
      if (active.value !== DRAGGING) return;
      isCarrying.value = false;
      goHome();
    });
  }, [codes, src, active, goHome]);

  const finger = useMemo<FingerCallbacks>(() => {
    return {
      take(start, to) {
        'worklet';
        if (active.value === SETTLING) return false;
        active.value = IDLE;
        const { o, ua, ub, me: seat } = geo.value;
        // The place where the finger came down, even if it has moved on since.
        const code = hitCode(o, ua, ub, seat, start.x, start.y);
        if (code < 1 || !src.value.includes(code)) {
          const now = Date.now();
          pace.value = { from: start.y, y: to.y, at: now, speed: (to.y - start.y) / Math.max(1, now - start.at) };
          // A flick has to start on the player's turn. A thumb that already shifted before it is only holding the
          // phone.
          return roll.value && !start.refusedAt;
        }
        active.value = DRAGGING;
        from.value = code;
        tgt.value = [];
        homeX.value = start.x;
        homeY.value = start.y;
        x.value = to.x;
        y.value = to.y;
        lift.value = withSpring(1, LIFT);
        scheduleOnRN(jsStart, code);
        return true;
      },
      move(to) {
        'worklet';
        if (active.value === DRAGGING) {
          x.value = to.x;
          y.value = to.y;
          return;
        }
        const now = Date.now();
        const { from, y: before, at, speed } = pace.value;
        const time = Math.max(1, now - at);
        const latest = (to.y - before) / time;
        pace.value = { from, y: to.y, at: now, speed: speed + (latest - speed) * Math.min(1, time / PACE_MS) };
      },
      release(at) {
        'worklet';
        if (active.value !== DRAGGING) {
          const { from, at: movedAt, speed } = pace.value;
          const flung = at && at.y - from < -FLING_WAY && speed < -FLING_SPEED && Date.now() - movedAt < REST_MS;
          if (flung && roll.value) scheduleOnRN(jsFling);
          return;
        }
        if (at) {
          // The last move event may be missing, or date from before the phone was rotated.
          x.value = at.x;
          y.value = at.y;
        }
        const target = tgt.value[targetUnder(geo.value, tgt.value, x.value, y.value, lift.value)];
        const source = from.value;
        if (at && target) {
          active.value = SETTLING;
          x.value = withTiming(target.x, DOWN);
          y.value = withTiming(target.y, DOWN);
          lift.value = withTiming(0, DOWN, () => scheduleOnRN(jsDrop, source, target.c));
          return;
        }
        const far = Math.abs(x.value - homeX.value) + Math.abs(y.value - homeY.value) > geo.value.d;
        goHome();
        if (far && at) scheduleOnRN(jsMiss);
      },
    };
  }, [geo, src, roll, active, from, pace, x, y, lift, tgt, homeX, homeY, goHome, jsStart, jsDrop, jsMiss, jsFling]);
  const gesture = useMovingFinger('tavla-drag', TAP_SLOP, finger);

  const ghostStyle = useAnimatedStyle(() => {
    const { d } = geo.value;
    const half = (d + 6) / 2;
    return {
      opacity: active.value === IDLE ? 0 : 1,
      transform: [
        { translateX: x.value - half },
        { translateY: y.value - half - FLOAT * d * lift.value },
        { scale: 1 + GROWTH * lift.value },
      ],
    };
  });
  const hoverStyle = useAnimatedStyle(() => {
    const half = (1.45 * geo.value.d) / 2;
    const target = active.value === DRAGGING ? tgt.value[hover.value] : undefined;
    return {
      opacity: target ? 1 : 0,
      transform: [{ translateX: (target?.x ?? -1000) - half }, { translateY: (target?.y ?? -1000) - half }],
    };
  });
  return { gesture, ghostStyle, hoverStyle };
}
