import type { GestureResponderEvent } from 'react-native';
import { fingerWatch, noteFinger } from './fingers';

/** For tests: a finger comes down on a button and leaves it. */
export function fakeTap(
  press: (event: GestureResponderEvent) => void,
  cameAt = performance.now(),
  leftAt = cameAt,
  pageX = 100,
) {
  const event = (timestamp: number) =>
    ({ nativeEvent: { pageX, pageY: 200, timestamp, touches: [{}] } }) as GestureResponderEvent;
  fingerWatch.onTouchStart(event(cameAt));
  // A gesture has heard of the same finger, and a busy phone tells so later.
  noteFinger(cameAt + 60);
  press(event(leftAt));
}
