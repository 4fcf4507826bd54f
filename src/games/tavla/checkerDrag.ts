import { useCallback, useEffect, useMemo, useReducer, useRef } from 'react';
import { Easing, useAnimatedStyle, useDerivedValue, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN, scheduleOnUI } from 'react-native-worklets';
import { isCarrying } from '../../ui/fingers';
import { type FingerCalls, TAP_WAY, useMovingFinger } from '../../ui/movingFinger';
import { withSpring } from '../../ui/spring';
import { useLatest } from '../../ui/useLatest';
import { type BoardGeom, hitCode, liteOf, type Point } from './geometry';
import { codeOf, locOf } from './planning';
import type { Source, Target } from './rules/match';

const LIFT = { damping: 14, stiffness: 260, mass: 0.6 };
// Home is home once it is too near to see a difference; another checker can be taken up then.
const BACK = { damping: 15, stiffness: 190, mass: 0.7, energyThreshold: 1e-5 };
const DOWN = { duration: 90, easing: Easing.out(Easing.quad) };
/** How far a lifted checker floats above the finger, and how much larger it is. */
const FLOAT = 0.55;
const GROWTH = 0.24;
/** An upward throw of the dice: points a millisecond, and points. */
const FLING_SPEED = 0.45;
const FLING_WAY = 28;
/** How far back a finger's speed is measured, and how soon after its last move it has to leave. */
const PACE_MS = 40;
const REST_MS = 150;

const IDLE = 0;
const DRAGGING = 1;
/** On its way down to a place: home, or where it was dropped. */
const SETTLING = 2;

interface DragHandlers {
  /** Where the checker may go, and where it would lie there. */
  plan(from: Source): { to: Target; at: Point }[];
  /** Where the checker stands now. */
  home(from: Source): Point | null;
  onDragState(from: Source | null): void;
  onDrop(from: Source, to: Target): void;
  /** Let go away from every target, and not where it came from. */
  onMiss(): void;
  onFling(): void;
}

interface CheckerDragProps {
  g: BoardGeom;
  me: number;
  sources: readonly Source[];
  /** The dice may be thrown with a flick. */
  rollable: boolean;
  handlers: DragHandlers;
}

/** Which of the targets lies under a checker that floats above the finger, or -1. */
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

/** A finger lifts a checker and carries it to a point, or flicks the dice. It is followed without the script thread. */
export function useCheckerDrag({ g, me, sources, rollable, handlers }: CheckerDragProps) {
  const latest = useLatest(handlers);
  const geo = useSharedValue(liteOf(g, me));
  const src = useSharedValue(sources.map(codeOf));
  const roll = useSharedValue(rollable);
  const active = useSharedValue(IDLE);
  const from = useSharedValue(-1);
  /** Of a finger that has no checker: where it came down, and how fast it goes. */
  const pace = useSharedValue({ from: 0, y: 0, at: 0, speed: 0 });
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  const lift = useSharedValue(0);
  const tgt = useSharedValue<{ c: number; x: number; y: number }[]>([]);
  const homeX = useSharedValue(0);
  const homeY = useSharedValue(0);
  const arrived = useSharedValue(0);
  // Not only when the finger moves: the checker still rises, and its targets come a moment after it was taken up.
  const hover = useDerivedValue(() => {
    if (active.value !== DRAGGING) return -1;
    return targetUnder(geo.value, tgt.value, x.value, y.value, lift.value);
  });

  const carried = useRef<Source | null>(null);
  /** Where the checker may go, and where it comes from, on the board as it lies now. */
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
    // The phone was turned under the finger.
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

  // The lifted checker goes when the board shows it in its place: not a single frame may be without it.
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
    /** A sideways way home is long over in one direction before it ends in the other. */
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
      // The turn is over: what was taken up in it is not played in the next one.
      if (active.value !== DRAGGING) return;
      isCarrying.value = false;
      goHome();
    });
  }, [codes, src, active, goHome]);

  const finger = useMemo<FingerCalls>(() => {
    return {
      take(start, to) {
        'worklet';
        if (active.value === SETTLING) return false;
        active.value = IDLE;
        const { o, ua, ub, me: seat } = geo.value;
        // What lay under the first touch, wherever the finger has got to since.
        const code = hitCode(o, ua, ub, seat, start.x, start.y);
        if (code < 1 || !src.value.includes(code)) {
          const now = Date.now();
          pace.value = { from: start.y, y: to.y, at: now, speed: (to.y - start.y) / Math.max(1, now - start.at) };
          // A flick begins on the player's turn: a thumb that shifted before it and does so again only holds the phone.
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
      letGo(at) {
        'worklet';
        if (active.value !== DRAGGING) {
          const { from, at: movedAt, speed } = pace.value;
          const flung = at && at.y - from < -FLING_WAY && speed < -FLING_SPEED && Date.now() - movedAt < REST_MS;
          if (flung && roll.value) scheduleOnRN(jsFling);
          return;
        }
        if (at) {
          // Its last move may be missing, or come from before the phone was turned.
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
  const gesture = useMovingFinger('tavla-drag', TAP_WAY, finger);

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
