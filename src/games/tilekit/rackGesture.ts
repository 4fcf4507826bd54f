import { useMemo } from 'react';
import { Gesture, type TouchData } from 'react-native-gesture-handler';
import { cancelAnimation, ReduceMotion, useSharedValue, withDelay, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import type { RackDrag } from './RackGhost';
import type { RackValues } from './RackTile';
import { DRAG_SLOP, hitOccupiedIndex, positionToIndex } from './rackGeometry';

/** What the gesture asks of the script thread. */
export interface RackCalls {
  begin(slot: number): void;
  drop(from: number, to: number, x: number, y: number): void;
  clear(): void;
  cancel(): void;
  tap(slot: number): void;
  doubleTap(slot: number): void;
}

/** Each half of a double tap is at most this long. */
const QUICK_TAP_MS = 280;
/** How long a quick tap waits for a second one. Longer, and every single tap feels late. */
const SECOND_TAP_MS = 220;

const TOUCH = { duration: 60 };
const RELEASE = { duration: 120 };
// This one is a clock, not a movement.
const WAIT = { duration: 1, reduceMotion: ReduceMotion.Never };

const touchOf = (touches: readonly TouchData[], id: number): TouchData | null => {
  'worklet';
  for (const touch of touches) if (touch.id === id) return touch;
  return null;
};

/**
 * Drag, double tap and tap on the tiles of a rack, told apart on the UI thread.
 *
 * One gesture that follows one finger by itself: a palm that comes to rest on the rack neither ends a drag nor pulls at
 * it, and quick taps on two tiles select both, where a general double tap would throw the second one away.
 */
export function useRackGesture(values: RackValues, drag: RackDrag, calls: RackCalls) {
  /** -1 while no finger holds a tile. */
  const finger = useSharedValue(-1);
  /** The slot under a finger that has not moved yet. */
  const pressed = useSharedValue(-1);
  const down = useSharedValue({ x: 0, y: 0, at: 0 });
  /** The slot of a quick tap that may become a double one. */
  const tapped = useSharedValue(-1);
  const wait = useSharedValue(0);

  return useMemo(() => {
    const { grid, occupied, dragging, from, hover, hidden, touched, touch } = values;
    const { x, y, visible, active } = drag;
    const { begin, drop, clear, cancel, tap, doubleTap } = calls;

    const settle = () => {
      'worklet';
      tapped.value = -1;
      touch.value = withTiming(0, RELEASE);
    };
    const select = (slot: number) => {
      'worklet';
      settle();
      scheduleOnRN(tap, slot);
    };
    const release = (slot: number, time: number) => {
      'worklet';
      const quick = time <= QUICK_TAP_MS;
      if (quick && tapped.value === slot) {
        settle();
        scheduleOnRN(doubleTap, slot);
      } else if (quick) {
        tapped.value = slot;
        wait.value = 0;
        wait.value = withDelay(
          SECOND_TAP_MS,
          withTiming(1, WAIT, (finished) => {
            if (finished) select(slot);
          }),
          ReduceMotion.Never,
        );
      } else {
        select(slot);
      }
    };

    return Gesture.Manual()
      .withTestId('rack')
      .onTouchesDown((event, manager) => {
        if (finger.value >= 0) return;
        if (dragging.value && hidden.value === '') {
          dragging.value = false;
          visible.value = false;
          active.value = -1;
          from.value = -1;
          hover.value = -1;
        }
        const { slotW, slotH, originX, cols, rows } = grid.value;
        const start = event.changedTouches[0];
        const slot = hitOccupiedIndex(start.x, start.y, slotW, slotH, occupied.value, originX, cols, rows);
        if (slot < 0) {
          manager.fail();
          return;
        }
        if (tapped.value >= 0) {
          cancelAnimation(wait);
          if (tapped.value !== slot) select(tapped.value);
        }
        finger.value = start.id;
        pressed.value = slot;
        down.value = { x: start.x, y: start.y, at: Date.now() };
        touched.value = slot;
        touch.value = withTiming(1, TOUCH);
      })
      .onTouchesMove((event, manager) => {
        const move = touchOf(event.changedTouches, finger.value);
        if (!move) return;
        if (pressed.value >= 0) {
          const dx = move.x - down.value.x;
          const dy = move.y - down.value.y;
          if (dx * dx + dy * dy < DRAG_SLOP * DRAG_SLOP) return;
          const slot = pressed.value;
          pressed.value = -1;
          tapped.value = -1;
          touched.value = -1;
          touch.value = 0;
          active.value = -1;
          manager.activate();
          // The table may have taken the tile from under the finger.
          if (occupied.value[slot] !== 1) return;
          from.value = slot;
          hover.value = slot;
          active.value = slot;
          dragging.value = true;
          visible.value = true;
          scheduleOnRN(begin, slot);
        }
        if (!dragging.value) return;
        x.value = move.x;
        y.value = move.y;
        const { slotW, slotH, originX, cols, rows } = grid.value;
        const slot = positionToIndex(move.x, move.y, slotW, slotH, originX, cols, rows);
        if (slot >= 0 && slot !== hover.value) hover.value = slot;
      })
      .onTouchesUp((event, manager) => {
        const up = touchOf(event.changedTouches, finger.value);
        if (!up) return;
        if (pressed.value >= 0) {
          if (!dragging.value && !visible.value) release(pressed.value, Date.now() - down.value.at);
          manager.fail();
          return;
        }
        if (dragging.value) {
          if (from.value >= 0) scheduleOnRN(drop, from.value, hover.value, up.absoluteX, up.absoluteY);
          else scheduleOnRN(clear);
        }
        manager.end();
      })
      .onTouchesCancelled((_event, manager) => {
        manager.fail();
      })
      .onFinalize((_event, success) => {
        finger.value = -1;
        pressed.value = -1;
        // A tap ends here too, but its tile still waits to learn what was meant.
        if (tapped.value < 0) touch.value = withTiming(0, RELEASE);
        if (!success && dragging.value) scheduleOnRN(cancel);
      });
  }, [values, drag, calls, finger, pressed, down, tapped, wait]);
}
