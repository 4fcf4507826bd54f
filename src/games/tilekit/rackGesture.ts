import { useMemo } from 'react';
import { Gesture, type TouchData } from 'react-native-gesture-handler';
import { withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import type { RackDrag } from './RackGhost';
import type { RackValues } from './RackTile';
import { DRAG_SLOP, hitOccupiedIndex, positionToIndex } from './rackGeometry';

/** What the gestures ask of the script thread. */
export interface RackCalls {
  begin(slot: number): void;
  drop(from: number, to: number, x: number, y: number): void;
  clear(): void;
  cancel(): void;
  tap(slot: number): void;
  doubleTap(slot: number): void;
}

const TAP_MS = 280;
/** How long a first tap waits for a second one. Longer, and every single tap feels late. */
const BETWEEN_TAPS_MS = 220;
/** A slow press is still a tap. */
const SLOW_TAP_MS = 1200;
const TOUCH = { duration: 60 };
const RELEASE = { duration: 120 };

const touchOf = (touches: readonly TouchData[], id: number): TouchData | null => {
  'worklet';
  for (const touch of touches) if (touch.id === id) return touch;
  return null;
};

/** Drag, double tap, tap: in this order, each only once the one before is out of the question. All on the UI thread. */
export function useRackGesture(values: RackValues, drag: RackDrag, calls: RackCalls) {
  return useMemo(() => {
    const { grid, occupied, dragging, from, hover, hidden, touched, touch, finger, pressed, downX, downY } = values;
    const { x, y, visible, active } = drag;
    const { begin, drop, clear, cancel, tap, doubleTap } = calls;

    const tileUnder = (px: number, py: number) => {
      'worklet';
      const { slotW, slotH, originX, cols, rows } = grid.value;
      return hitOccupiedIndex(px, py, slotW, slotH, occupied.value, originX, cols, rows);
    };

    // Followed touch by touch, not as a pan: a palm that comes to rest on the rack must neither end a drag nor pull at it.
    const carry = Gesture.Manual()
      .onTouchesDown((event, manager) => {
        if (finger.value >= 0) return;
        if (dragging.value && hidden.value === '') {
          dragging.value = false;
          visible.value = false;
          active.value = -1;
          from.value = -1;
          hover.value = -1;
        }
        const down = event.changedTouches[0];
        const slot = tileUnder(down.x, down.y);
        if (slot < 0) {
          manager.fail();
          return;
        }
        finger.value = down.id;
        pressed.value = slot;
        downX.value = down.x;
        downY.value = down.y;
        touched.value = slot;
        touch.value = withTiming(1, TOUCH);
      })
      .onTouchesMove((event, manager) => {
        const move = touchOf(event.changedTouches, finger.value);
        if (!move) return;
        if (pressed.value >= 0) {
          const dx = move.x - downX.value;
          const dy = move.y - downY.value;
          if (dx * dx + dy * dy < DRAG_SLOP * DRAG_SLOP) return;
          const slot = pressed.value;
          pressed.value = -1;
          touched.value = -1;
          touch.value = 0;
          manager.activate();
          active.value = -1;
          // The table may have taken the tile from under the finger.
          if (occupied.value[slot] !== 1) return;
          from.value = slot;
          hover.value = slot;
          active.value = slot;
          x.value = move.x;
          y.value = move.y;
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
        if (!success && dragging.value) scheduleOnRN(cancel);
      });

    const twice = Gesture.Tap()
      .numberOfTaps(2)
      .maxDuration(TAP_MS)
      .maxDelay(BETWEEN_TAPS_MS)
      .onEnd((event, success) => {
        if (!success || dragging.value || visible.value) return;
        const slot = tileUnder(event.x, event.y);
        if (slot >= 0) scheduleOnRN(doubleTap, slot);
      });

    const once = Gesture.Tap()
      .maxDuration(SLOW_TAP_MS)
      .onEnd((event, success) => {
        if (!success || dragging.value || visible.value) return;
        const slot = tileUnder(event.x, event.y);
        if (slot >= 0) scheduleOnRN(tap, slot);
      })
      .onFinalize(() => {
        touch.value = withTiming(0, RELEASE);
      });

    return Gesture.Exclusive(carry, twice, once);
  }, [values, drag, calls]);
}
