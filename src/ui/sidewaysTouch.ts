import type { GestureStateManager, GestureTouchEvent } from 'react-native-gesture-handler';
import type { SharedValue } from 'react-native-reanimated';

/** Minimum movement, in points, before a direction counts. */
const MIN_DISTANCE = 8;
const MIN_RATIO = 1.2;

/**
 * Activates a gesture with manual activation once the finger has moved more sideways than up or down. Measure its
 * distance from `start`, where the finger came down: on a busy phone, the first reported move covers most of the
 * distance, and the gesture's own translation starts only after it.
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
    if (x > MIN_DISTANCE && x > MIN_RATIO * y) gesture.activate();
  },
});
