import type { GestureStateManager, GestureTouchEvent } from 'react-native-gesture-handler';
import type { SharedValue } from 'react-native-reanimated';

/** In points of the screen. */
const SLIP = 8;
const SIDEWAYS = 1.2;

/**
 * Lets a gesture with manual activation begin when the finger goes more to the side than up or down. Measure its way
 * from `start`, where the finger came down: on a busy phone the first move brings most of it, and the gesture's own
 * translation counts only from there.
 */
export const sidewaysTouch = (start: SharedValue<{ x: number; y: number }>) => ({
  down: ({ numberOfTouches, allTouches: [{ absoluteX, absoluteY }] }: GestureTouchEvent) => {
    'worklet';
    if (numberOfTouches === 1) start.value = { x: absoluteX, y: absoluteY };
  },
  move: ({ allTouches: [{ absoluteX, absoluteY }] }: GestureTouchEvent, gesture: GestureStateManager) => {
    'worklet';
    const x = Math.abs(absoluteX - start.value.x);
    const y = Math.abs(absoluteY - start.value.y);
    if (x > SLIP && x > SIDEWAYS * y) gesture.activate();
  },
});
