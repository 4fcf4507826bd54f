import { useEffect, useMemo } from 'react';
import { Gesture, type GestureStateManager, type TouchData } from 'react-native-gesture-handler';
import { useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { isCarrying, noteLostFinger } from './fingers';

interface Point {
  x: number;
  y: number;
}

/** A finger that came down and has moved nothing yet: with it, a touch is a tap or the beginning of a drag. */
interface Press extends Point {
  finger: number;
  at: number;
  /** What it came down on, as `press` names it: something else may lie there when it moves. */
  on?: string;
  /** Where it was when it last had nothing to move. From then on it is no tap. */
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
  /** Null: the touch was broken off, or the view has moved under a finger that lay still. */
  letGo(at: TouchData | null): void;
  tap?(at: Press): void;
  /** The last finger has left. */
  rest?(): void;
}

/** A slow press is still a tap. */
const TAP_MS = 1200;

/**
 * Follows the one finger that moves something, whatever else rests on the view: a thumb that holds the phone neither keeps
 * a thing from being taken up nor pulls at it. `calls` stay the same, and `moveAfter` is how far a tap may stray.
 */
export function useMovingFinger(testID: string, moveAfter: number, calls: FingerCalls) {
  /** The finger that moves something, or -1. */
  const mover = useSharedValue(-1);
  const presses = useSharedValue<Press[]>([]);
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
    const follow = (touch: TouchData, manager: GestureStateManager) => {
      'worklet';
      if (touch.id === mover.value) {
        watchView(touch);
        return move(touch);
      }
      const press = presses.value.find(({ finger }) => finger === touch.id);
      if (!press) return;
      // A thumb that strayed while there was nothing to move may rest there: only one that goes on means it.
      const { x, y } = press.refusedAt ?? press;
      if (Math.hypot(touch.x - x, touch.y - y) < moveAfter) return;
      if (take(press, touch)) {
        mover.value = touch.id;
        presses.value = [];
        corner.value = cornerFrom(touch);
        slippedAt.value = null;
        isCarrying.value = true;
        // From now on no button below feels any finger.
        manager.activate();
      } else {
        const refused = { ...press, refusedAt: { x: touch.x, y: touch.y } };
        presses.value = presses.value.map((other) => (other === press ? refused : other));
      }
    };

    return Gesture.Manual()
      .withTestId(testID)
      .onTouchesDown(({ changedTouches, numberOfTouches }) => {
        // Nothing tells of the end of a touch when its view is taken away under it.
        if (numberOfTouches === 1) {
          if (mover.value >= 0) letGo(null);
          mover.value = -1;
          isCarrying.value = false;
          presses.value = [];
        }
        // Beside a finger that moves something all others only rest. It may have lost what it had.
        if (isCarrying.value) return;
        mover.value = -1;
        const { id, x, y } = changedTouches[0];
        presses.value = [...presses.value, { finger: id, x, y, at: Date.now(), on: pressOn?.({ x, y }) }];
      })
      .onTouchesMove(({ changedTouches }, manager) => {
        for (const touch of changedTouches) follow(touch, manager);
      })
      .onTouchesUp(({ changedTouches, numberOfTouches }, manager) => {
        const touch = changedTouches[0];
        // A busy browser may tell nothing of a quick flick before its end.
        if (touch.id !== mover.value) follow(touch, manager);
        const press = presses.value.find(({ finger }) => finger === touch.id);
        if (press) {
          presses.value = presses.value.filter(({ finger }) => finger !== touch.id);
          if (tap && !press.refusedAt && Date.now() - press.at <= TAP_MS) tap(press);
        } else if (touch.id === mover.value) {
          mover.value = -1;
          isCarrying.value = false;
          watchView(touch);
          letGo(hasSlipped(touch) ? null : touch);
        }
        if (numberOfTouches === 0) manager.end();
      })
      .onTouchesCancelled(() => {
        if (mover.value >= 0 || presses.value.some(({ on }) => on !== undefined)) scheduleOnRN(noteLostFinger);
        if (mover.value >= 0) letGo(null);
        mover.value = -1;
        isCarrying.value = false;
        presses.value = [];
      })
      .onFinalize(() => rest?.());
  }, [testID, moveAfter, calls, mover, presses, corner, slippedAt]);
}
