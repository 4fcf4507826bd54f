import type { GestureStateManager, GestureTouchEvent } from 'react-native-gesture-handler';
import type { SharedValue } from 'react-native-reanimated';

/** Minimum movement, in points, before a direction counts. */
const MIN_DISTANCE = 8;
const MIN_RATIO = 1.2;

/**
 * Returns touch handlers that activate a gesture once the finger has moved clearly more sideways than up or down. The
 * gesture needs manual activation. The handlers set `start` to the point where the finger came down. Measure the
 * finger's distance from `start`, because the gesture's own translation leaves out the movement before the activation.
 */
export const sidewaysTouchHandlers = (start: SharedValue<{ x: number; y: number }>) => ({
  down: ({ numberOfTouches, allTouches: [{ absoluteX, absoluteY }] }: GestureTouchEvent) => {
    'worklet';
    if (numberOfTouches === 1) start.value = { x: absoluteX, y: absoluteY };
  },
  move: ({ allTouches: [{ absoluteX, absoluteY }] }: GestureTouchEvent, gesture: GestureStateManager) => {
    'worklet';
    const x = Math.abs(absoluteX - start.value.x);
    const y = Math.abs(absoluteY - start.value.y);
    if (x > MIN_DISTANCE && x > MIN_RATIO * y) gesture.activate();
  },
});
