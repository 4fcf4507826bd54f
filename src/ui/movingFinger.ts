import { useEffect, useMemo } from 'react';
import { Gesture, type GestureStateManager, type TouchData } from 'react-native-gesture-handler';
import { type SharedValue, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { ignoreBackAfterCancelledTouch, isFingerCarrying } from './fingers';

interface Point {
  x: number;
  y: number;
}

/** Where and when a finger came down. */
interface Landing extends Point {
  at: number;
  /** The largest distance, in points, that the finger has had so far from where it came down. */
  strayed: number;
  /** Whether it counts as the first finger of its hand. If a hand comes down flat, the others are unintentional. */
  leads: boolean;
}

export interface FingerPressDetails extends Landing {
  finger: number;
  /**
   * The name that the `press` callback returned for what the finger came down on. By the time the finger moves,
   * something else may be there.
   */
  on?: string;
  /** Where the finger was when `take` last returned false. */
  refusedAt?: Point;
}

/** Callbacks for what the fingers do. They run on the UI thread. Positions are relative to the touched view. */
export interface FingerCallbacks {
  /** A finger has come down while no other is moving anything. Returns a name for what is there, if anything. */
  press?(at: Point): string | undefined;
  /**
   * A finger has moved away from where it came down. Returns whether the finger starts a drag. If it doesn't, another
   * finger can still do so. The same finger gets another chance once it has moved further.
   */
  take(from: FingerPressDetails, to: Point): boolean;
  move(to: Point): void;
  /**
   * The finger that was moving something has let go of it at the point `at`. `at` is null if the thing has to go back
   * to its place: the touch was cancelled or lost, or the view has moved while the finger was still. Otherwise,
   * `tapped` is set if the finger lifted soon and stayed close to where it came down, so that it was probably a tap.
   */
  release(at: TouchData | null, tapped?: FingerPressDetails): void;
  tap?(at: FingerPressDetails): void;
  /** The last finger on the view has lifted, or the touch was cancelled. */
  rest?(): void;
}

/** A finger that moves this many points isn't tapping. One that means to tap may tremble by 10 to 15 points. */
export const TAP_SLOP = 16;
/** Maximum milliseconds for a tap, which may be slow. */
export const MAX_TAP_MS = 1200;
/** If a hand comes down flat, each finger follows the previous one within this many milliseconds. */
const ONE_HAND_MS = 100;

/** Call it when a finger comes down. `cameAt` holds the time when the previous finger came down. */
export const trackPressStart = ({ x, y }: Point, cameAt: SharedValue<number>): Landing => {
  'worklet';
  const at = Date.now();
  const leads = at - cameAt.value >= ONE_HAND_MS;
  cameAt.value = at;
  return { x, y, at, strayed: 0, leads };
};

/**
 * Call it when a finger lifts. If it was the first finger of its hand, the next finger that comes down also counts as a
 * first one, even within `ONE_HAND_MS`.
 */
export const trackPressEnd = ({ leads }: Landing, cameAt: SharedValue<number>) => {
  'worklet';
  if (leads) cameAt.value = 0;
};

export const trackPressDistance = (from: Landing, { x, y }: Point) => {
  'worklet';
  from.strayed = Math.max(from.strayed, Math.hypot(x - from.x, y - from.y));
};

/**
 * Whether a finger that lifts now has made a tap: it came down recently and has stayed close to that point. This can be
 * true even if the finger has already picked something up.
 */
export const isTap = ({ strayed, at }: Landing): boolean => {
  'worklet';
  return strayed < TAP_SLOP && Date.now() - at <= MAX_TAP_MS;
};

/**
 * Follows the one finger that moves something, whatever else is touching the view. So a thumb that holds the phone
 * doesn't keep other fingers from picking something up. A finger can pick something up once it has moved by `moveAfter`
 * points. Pass the same `calls` on every render.
 */
export function useOneFingerDrag(testID: string, moveAfter: number, calls: FingerCallbacks) {
  /** The finger that started the drag. */
  const mover = useSharedValue<FingerPressDetails | null>(null);
  /** Fingers that haven't moved anything yet. Each may still tap or start a drag. */
  const presses = useSharedValue<FingerPressDetails[]>([]);
  const cameAt = useSharedValue(0);
  /** The view's top left corner in the window. */
  const corner = useSharedValue<Point>({ x: 0, y: 0 });
  /**
   * Where the finger in `mover` was in the window when the view last moved under it. Null if the view hasn't moved
   * since the finger picked something up.
   */
  const slippedAt = useSharedValue<Point | null>(null);
  useEffect(
    () => () => {
      isFingerCarrying.value = false;
    },
    [],
  );

  return useMemo(() => {
    const { press: pressOn, take, move, release, tap, rest } = calls;
    const cornerFrom = ({ x, y, absoluteX, absoluteY }: TouchData) => {
      'worklet';
      return { x: absoluteX - x, y: absoluteY - y };
    };
    const updateCorner = (touch: TouchData) => {
      'worklet';
      const newCorner = cornerFrom(touch);
      if (Math.hypot(newCorner.x - corner.value.x, newCorner.y - corner.value.y) < 1) return;
      corner.value = newCorner;
      slippedAt.value = { x: touch.absoluteX, y: touch.absoluteY };
    };
    /**
     * Whether the view has moved under an idle finger, for example because a call ended and the table slid up.
     * Something else is under the finger now, and the player hasn't chosen it. The finger counts as idle while it is
     * less than `moveAfter` points from where it was when the view moved. Such small moves are ignored: no finger is
     * quite still, and Android reports a move even if only the view has moved.
     */
    const hasSlipped = ({ absoluteX, absoluteY }: TouchData) => {
      'worklet';
      const from = slippedAt.value;
      return from !== null && Math.hypot(absoluteX - from.x, absoluteY - from.y) < moveAfter;
    };
    const pressOf = (touch: TouchData) => {
      'worklet';
      const press = [mover.value, ...presses.value].find((known) => known?.finger === touch.id);
      if (press) trackPressDistance(press, touch);
      return press;
    };
    const follow = (touch: TouchData, manager: GestureStateManager) => {
      'worklet';
      const press = pressOf(touch);
      if (!press) return;
      if (press === mover.value) {
        updateCorner(touch);
        return move(touch);
      }
      // If this finger has already tried to pick something up and couldn't, it may be a resting thumb. So let it try
      // again only once it has moved on.
      const { x, y } = press.refusedAt ?? press;
      if (Math.hypot(touch.x - x, touch.y - y) < moveAfter) return;
      if (take(press, touch)) {
        mover.value = press;
        presses.value = [];
        corner.value = cornerFrom(touch);
        slippedAt.value = null;
        isFingerCarrying.value = true;
        // From now on, Android reports the fingers only to gestures, not to ordinary buttons.
        manager.activate();
      } else {
        press.refusedAt = { x: touch.x, y: touch.y };
      }
    };

    return Gesture.Manual()
      .withTestId(testID)
      .onTouchesDown(({ changedTouches, numberOfTouches }) => {
        // This finger is the only one on the view, so forget all others. If the view was replaced under a finger, the
        // end of that touch may not have been reported.
        if (numberOfTouches === 1) {
          if (mover.value) release(null);
          mover.value = null;
          isFingerCarrying.value = false;
          presses.value = [];
        }
        // While a finger is moving something, ignore all others. If nothing is being moved but `mover` is still set,
        // the game has ended the drag, for example because the turn is over. So forget that finger.
        if (isFingerCarrying.value) return;
        mover.value = null;
        const touch = changedTouches[0];
        presses.value = [
          ...presses.value,
          { ...trackPressStart(touch, cameAt), finger: touch.id, on: pressOn?.(touch) },
        ];
      })
      .onTouchesMove(({ changedTouches }, manager) => {
        for (const touch of changedTouches) follow(touch, manager);
      })
      .onTouchesUp(({ changedTouches, numberOfTouches }, manager) => {
        const touch = changedTouches[0];
        // A busy browser may report the whole movement of a quick flick only when the finger lifts.
        if (touch.id !== mover.value?.finger) follow(touch, manager);
        const press = pressOf(touch);
        if (press) trackPressEnd(press, cameAt);
        const tapped = press && isTap(press) ? press : undefined;
        if (press && press === mover.value) {
          mover.value = null;
          isFingerCarrying.value = false;
          updateCorner(touch);
          if (hasSlipped(touch)) release(null);
          else release(touch, tapped);
        } else {
          presses.value = presses.value.filter((other) => other !== press);
          if (tapped) tap?.(tapped);
        }
        if (numberOfTouches === 0) manager.end();
      })
      .onTouchesCancelled(() => {
        if (mover.value || presses.value.some(({ on }) => on !== undefined))
          scheduleOnRN(ignoreBackAfterCancelledTouch);
        if (mover.value) release(null);
        mover.value = null;
        isFingerCarrying.value = false;
        presses.value = [];
      })
      .onFinalize(() => rest?.());
  }, [testID, moveAfter, calls, mover, presses, cameAt, corner, slippedAt]);
}
