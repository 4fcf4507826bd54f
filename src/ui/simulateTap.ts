import type { GestureResponderEvent } from 'react-native';
import { appTouchHandlers, noteTouch } from './fingers';

/** For tests: puts a finger on a button and lifts it again. */
export function simulateTap(
  press: (event: GestureResponderEvent) => void,
  cameAt = performance.now(),
  leftAt = cameAt,
  pageX = 100,
) {
  const event = (timestamp: number) =>
    ({ nativeEvent: { pageX, pageY: 200, timestamp, touches: [{}] } }) as GestureResponderEvent;
  appTouchHandlers.onTouchStart(event(cameAt));
  // On a busy phone, a gesture reports the same finger slightly later.
  noteTouch(cameAt + 60);
  press(event(leftAt));
}
