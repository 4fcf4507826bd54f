import { useEffect, useMemo } from 'react';
import { Gesture, type GestureStateManager, type TouchData } from 'react-native-gesture-handler';
import { type SharedValue, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { isCarrying, noteLostFinger } from './fingers';

interface Point {
  x: number;
  y: number;
}

/** Where and when a finger came down. */
interface Landing extends Point {
  at: number;
  /** How far it has been away from there. */
  strayed: number;
  /** It is the first one of its hand. When a hand comes down flat, its other fingers mean nothing. */
  leads: boolean;
}

export interface Press extends Landing {
  finger: number;
  /** What it came down on, as `press` names it: something else may lie there when it moves. */
  on?: string;
  /** Where it was when it last had nothing to move. */
  refusedAt?: Point;
}

/** What the finger does, in points of the touched view. All of it is told on the UI thread. */
export interface FingerCalls {
  /** A finger has come down. Names what lies there. */
  press?(at: Point): string | undefined;
  /**
   * A finger moves away from where it came down. False: it has nothing to move now. Another one may try, and so may this
   * one when it moves on.
   */
  take(from: Press, to: Point): boolean;
  move(to: Point): void;
  /**
   * Null: the touch was broken off, or the view has moved under a finger that lay still. With `tapped`, the finger has only
   * trembled, and meant a tap on what it took up.
   */
  letGo(at: TouchData | null, tapped?: Press): void;
  tap?(at: Press): void;
  /** The last finger has left. */
  rest?(): void;
}

/** From here on a finger draws at something. One that trembles strays by 10 to 15 points, and means a tap. */
export const TAP_WAY = 16;
/** A slow press is still a tap. */
export const TAP_MS = 1200;
/** The fingers of one hand come down so soon after each other. */
const ONE_HAND_MS = 100;

/** A finger comes down; `cameAt` holds when the last one of its hand did. */
export const land = ({ x, y }: Point, cameAt: SharedValue<number>): Landing => {
  'worklet';
  const at = Date.now();
  const leads = at - cameAt.value >= ONE_HAND_MS;
  cameAt.value = at;
  return { x, y, at, strayed: 0, leads };
};

/** A finger leaves. When it leads its hand, whatever comes down next is a tap of its own. */
export const leave = ({ leads }: Landing, cameAt: SharedValue<number>) => {
  'worklet';
  if (leads) cameAt.value = 0;
};

export const stray = (from: Landing, { x, y }: Point) => {
  'worklet';
  from.strayed = Math.max(from.strayed, Math.hypot(x - from.x, y - from.y));
};

/** Whether a finger that leaves now has tapped what it came down on, also if it has taken that up meanwhile. */
export const hasTapped = ({ strayed, at }: Landing): boolean => {
  'worklet';
  return strayed < TAP_WAY && Date.now() - at <= TAP_MS;
};

/**
 * Follows the one finger that moves something, whatever else rests on the view: a thumb that holds the phone neither keeps
 * a thing from being taken up nor pulls at it. `calls` stay the same, and from `moveAfter` points on a thing is taken up.
 */
export function useMovingFinger(testID: string, moveAfter: number, calls: FingerCalls) {
  /** Of the finger that moves something. */
  const mover = useSharedValue<Press | null>(null);
  /** Of fingers that have moved nothing yet: with them, a touch is a tap or the beginning of a drag. */
  const presses = useSharedValue<Press[]>([]);
  const cameAt = useSharedValue(0);
  /** Of the view, in the window. */
  const corner = useSharedValue<Point>({ x: 0, y: 0 });
  /** Where in the window the mover was when the view last moved under it. */
  const slippedAt = useSharedValue<Point | null>(null);
  useEffect(
    () => () => {
      isCarrying.value = false;
    },
    [],
  );

  return useMemo(() => {
    const { press: pressOn, take, move, letGo, tap, rest } = calls;
    const cornerFrom = ({ x, y, absoluteX, absoluteY }: TouchData) => {
      'worklet';
      return { x: absoluteX - x, y: absoluteY - y };
    };
    const watchView = (touch: TouchData) => {
      'worklet';
      const now = cornerFrom(touch);
      if (Math.hypot(now.x - corner.value.x, now.y - corner.value.y) < 1) return;
      corner.value = now;
      slippedAt.value = { x: touch.absoluteX, y: touch.absoluteY };
    };
    /**
     * A call has ended, say, and the table has come up: nobody has chosen what lies under the finger now. No finger lies
     * quite still, and a phone also tells of a move when only the view has moved.
     */
    const hasSlipped = ({ absoluteX, absoluteY }: TouchData) => {
      'worklet';
      const from = slippedAt.value;
      return from !== null && Math.hypot(absoluteX - from.x, absoluteY - from.y) < moveAfter;
    };
    const pressOf = (touch: TouchData) => {
      'worklet';
      const press = [mover.value, ...presses.value].find((known) => known?.finger === touch.id);
      if (press) stray(press, touch);
      return press;
    };
    const follow = (touch: TouchData, manager: GestureStateManager) => {
      'worklet';
      const press = pressOf(touch);
      if (!press) return;
      if (press === mover.value) {
        watchView(touch);
        return move(touch);
      }
      // A thumb that strayed while there was nothing to move may rest there: only one that goes on means it.
      const { x, y } = press.refusedAt ?? press;
      if (Math.hypot(touch.x - x, touch.y - y) < moveAfter) return;
      if (take(press, touch)) {
        mover.value = press;
        presses.value = [];
        corner.value = cornerFrom(touch);
        slippedAt.value = null;
        isCarrying.value = true;
        // From now on no button below feels any finger.
        manager.activate();
      } else {
        press.refusedAt = { x: touch.x, y: touch.y };
      }
    };

    return Gesture.Manual()
      .withTestId(testID)
      .onTouchesDown(({ changedTouches, numberOfTouches }) => {
        // Nothing tells of the end of a touch when its view is taken away under it.
        if (numberOfTouches === 1) {
          if (mover.value) letGo(null);
          mover.value = null;
          isCarrying.value = false;
          presses.value = [];
        }
        // Beside a finger that moves something all others only rest. It may have lost what it had.
        if (isCarrying.value) return;
        mover.value = null;
        const touch = changedTouches[0];
        presses.value = [...presses.value, { ...land(touch, cameAt), finger: touch.id, on: pressOn?.(touch) }];
      })
      .onTouchesMove(({ changedTouches }, manager) => {
        for (const touch of changedTouches) follow(touch, manager);
      })
      .onTouchesUp(({ changedTouches, numberOfTouches }, manager) => {
        const touch = changedTouches[0];
        // A busy browser may tell nothing of a quick flick before its end.
        if (touch.id !== mover.value?.finger) follow(touch, manager);
        const press = pressOf(touch);
        if (press) leave(press, cameAt);
        const tapped = press && hasTapped(press) ? press : undefined;
        if (press && press === mover.value) {
          mover.value = null;
          isCarrying.value = false;
          watchView(touch);
          if (hasSlipped(touch)) letGo(null);
          else letGo(touch, tapped);
        } else {
          presses.value = presses.value.filter((other) => other !== press);
          if (tapped) tap?.(tapped);
        }
        if (numberOfTouches === 0) manager.end();
      })
      .onTouchesCancelled(() => {
        if (mover.value || presses.value.some(({ on }) => on !== undefined)) scheduleOnRN(noteLostFinger);
        if (mover.value) letGo(null);
        mover.value = null;
        isCarrying.value = false;
        presses.value = [];
      })
      .onFinalize(() => rest?.());
  }, [testID, moveAfter, calls, mover, presses, cameAt, corner, slippedAt]);
}
