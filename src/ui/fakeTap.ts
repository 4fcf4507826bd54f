import type { GestureResponderEvent } from 'react-native';
import { fingerWatch } from './fingers';

/** For tests: a finger comes down on a button and leaves it. */
export function fakeTap(
  press: (event: GestureResponderEvent) => void,
  cameAt = performance.now(),
  leftAt = cameAt,
  pageX = 100,
) {
  const place = { pageX, pageY: 200 };
  const event = (timestamp: number) =>
    ({ nativeEvent: { ...place, timestamp, touches: [place], changedTouches: [place] } }) as GestureResponderEvent;
  fingerWatch.onTouchStart(event(cameAt));
  press(event(leftAt));
  fingerWatch.onTouchEnd(event(leftAt));
}
