import { useMemo } from 'react';
import { cancelAnimation, ReduceMotion, useSharedValue, withDelay, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { EARLY_TAP_MS } from '../../ui/doubleTap';
import { type FingerCallbacks, type FingerPressDetails, useOneFingerDrag } from '../../ui/movingFinger';
import { type DraggedTileState, isStillDragged } from './RackGhost';
import type { RackSharedValues } from './RackTile';
import { DRAG_SLOP, hitOccupiedIndex, positionToIndex } from './rackGeometry';

/** Functions that the gesture calls on the JS thread. */
export interface RackCallbacks {
  begin(tileId: string): void;
  drop(tileId: string, to: number, x: number, y: number): void;
  cancel(tileId: string): void;
  tap(tileId: string): void;
  doubleTap(tileId: string): void;
}

/** Longest press that can be part of a double tap. */
const MAX_QUICK_TAP_MS = 280;
/** How long a quick tap waits for a second one. With a longer wait, single taps would feel slow. */
const SECOND_TAP_TIMEOUT_MS = 220;

const TOUCH = { duration: 60 };
const RELEASE = { duration: 120 };
// Serves as a timer, not as an animation, so it also runs with reduced motion.
const WAIT = { duration: 1, reduceMotion: ReduceMotion.Never };

/**
 * Distinguishes drags, double taps and taps on the tiles of a rack, all on the UI thread. Quick taps on two different
 * tiles are two single taps. A general double tap gesture would take them for a double tap, which can discard a tile.
 */
export function useRackGesture(values: RackSharedValues, callbacks: RackCallbacks) {
  const tapTimer = useSharedValue(0);
  /**
   * Id of the tile that was tapped last, and when the finger left it. Ignored taps and the second tap of a double tap
   * don't count.
   */
  const lastTap = useSharedValue({ on: '', leftAt: 0 });

  const finger = useMemo<FingerCallbacks>(() => {
    const { x, y, held, grid, slots, occupied, touched, touch, tapped } = values;
    const { begin, drop, cancel, tap, doubleTap } = callbacks;

    const clearTap = () => {
      'worklet';
      cancelAnimation(tapTimer);
      tapped.value = '';
      touch.value = withTiming(0, RELEASE);
    };
    /** Whether a finger has moved the tile to another slot. Over its own slot, the finger may only be trembling. */
    const isMoved = (tileId: string) => {
      'worklet';
      return held.value?.id === tileId && held.value.slot !== slots.value[tileId];
    };
    const select = (tileId: string) => {
      'worklet';
      clearTap();
      // If the player is moving the tile by now, the tap was only a first try to pick it up.
      if (!isMoved(tileId)) scheduleOnRN(tap, tileId);
    };
    /** Selects a tapped tile after `ms` milliseconds, unless a second tap comes first. */
    const waitForSecondTap = (tileId: string, ms: number) => {
      'worklet';
      tapped.value = tileId;
      tapTimer.value = 0;
      tapTimer.value = withDelay(
        ms,
        withTiming(1, WAIT, (finished) => {
          if (finished) select(tileId);
        }),
        ReduceMotion.Never,
      );
    };
    /** Selects the tile that waits for a second tap, if the player has touched another one instead. */
    const selectTapped = (touchedId: string) => {
      'worklet';
      if (tapped.value !== '' && tapped.value !== touchedId) select(tapped.value);
    };
    const moveTile = ({ id, slot: before }: DraggedTileState, to: { x: number; y: number }) => {
      'worklet';
      x.value = to.x;
      y.value = to.y;
      const { slotW, slotH, originX, cols, rows } = grid.value;
      const slot = positionToIndex(to.x, to.y, slotW, slotH, originX, cols, rows);
      if (slot >= 0 && slot !== before) held.value = { id, slot };
    };

    const handleTap = ({ on, at }: FingerPressDetails) => {
      'worklet';
      if (on === undefined) return;
      const isQuick = Date.now() - at <= MAX_QUICK_TAP_MS;
      // Two fingers that are on the tile at the same time make one tap.
      if (isQuick && tapped.value === on && at >= lastTap.value.leftAt) {
        clearTap();
        scheduleOnRN(doubleTap, on);
        return;
      }
      // Ignores another tap on the same tile so soon after the last. The player can't have seen yet whether the tile is
      // selected now.
      if (on === lastTap.value.on && at - lastTap.value.leftAt < EARLY_TAP_MS) return;
      lastTap.value = { on, leftAt: Date.now() };
      selectTapped(on);
      if (isQuick) waitForSecondTap(on, SECOND_TAP_TIMEOUT_MS);
      else select(on);
    };

    return {
      press(at) {
        'worklet';
        const { slotW, slotH, originX, cols, rows } = grid.value;
        const slot = hitOccupiedIndex(at.x, at.y, slotW, slotH, occupied.value, originX, cols, rows);
        const tileId = Object.keys(slots.value).find((id) => slots.value[id] === slot);
        if (tileId === undefined) return undefined;
        selectTapped(tileId);
        // The second tap has to be quick too. Otherwise, the first one selects the tile.
        if (tapped.value === tileId) waitForSecondTap(tileId, MAX_QUICK_TAP_MS);
        touched.value = slot;
        touch.value = withTiming(1, TOUCH);
        return tileId;
      },
      take({ on = '' }, to) {
        'worklet';
        const slot: number | undefined = slots.value[on];
        // There is no tile to take if the finger came down on none, or if the tile has left the rack since. While the
        // rack is still handling the last drop, the tile has to wait.
        if (slot === undefined || isStillDragged(held.value)) return false;
        touched.value = -1;
        touch.value = 0;
        held.value = { id: on, slot };
        moveTile(held.value, to);
        scheduleOnRN(begin, on);
        return true;
      },
      move(to) {
        'worklet';
        if (held.value) moveTile(held.value, to);
      },
      release(at, press) {
        'worklet';
        if (held.value && at) moveTile(held.value, at);
        const tile = held.value;
        // `press` is set if the finger lifted soon and hardly moved. If the tile is also still over its own slot, the
        // finger has only trembled. The tile returns, and the touch is a tap. If the tile is over another slot, the
        // player has moved it there.
        if (tile && press && !isMoved(tile.id)) {
          scheduleOnRN(cancel, tile.id);
          return handleTap(press);
        }
        if (!tile) return;
        if (tapped.value === tile.id) clearTap();
        if (at) scheduleOnRN(drop, tile.id, tile.slot, at.absoluteX, at.absoluteY);
        else scheduleOnRN(cancel, tile.id);
      },
      tap: handleTap,
      rest() {
        'worklet';
        // A tapped tile stays raised until it is clear whether a second tap follows.
        if (tapped.value === '') touch.value = withTiming(0, RELEASE);
      },
    };
  }, [values, callbacks, tapTimer, lastTap]);
  return useOneFingerDrag('rack', DRAG_SLOP, finger);
}
