import { Dimensions, type GestureResponderEvent, type PointerEvent, StyleSheet } from 'react-native';
import { makeMutable } from 'react-native-reanimated';
import { onBackButton } from '../platform/backButton';

// Gestures receive every finger, but buttons don't. Android reports a finger to the button under it only if it is the
// first finger on the screen. It reports all other fingers to the view under the first one, and only until a gesture
// takes the touch. A browser doesn't turn the taps of other fingers into clicks. So code that handles other fingers has
// to know about the first one.

/**
 * Whether a finger is drawing, or dragging something with `useOneFingerDrag`. Other fingers that come down meanwhile
 * count as unintentional.
 */
export const isFingerCarrying = makeMutable(false);

let isAlone = true;
/** The number of the current touch. A new touch begins when a finger comes down while no other is on the screen. */
let touch = 0;
/** When the last finger came down. */
let cameAt = 0;
let isMouse = false;
/** How far the first finger was from the left edge of the screen when it came down. */
let firstX = 0;

/**
 * Returns when a touch or a click happened, which may be long before it is reported. Android and browsers name the
 * field differently.
 */
export const eventTimeOf = (event: object): number => {
  const { timestamp, timeStamp } = event as { timestamp?: number; timeStamp?: number };
  return timestamp ?? timeStamp ?? performance.now();
};

/** Converts a moment that a gesture has recorded with `Date.now()` to the time scale of `eventTimeOf`. */
export const dateToTouchEventTime = (date: number): number => performance.now() - (Date.now() - date);

/** Turns a tap that a gesture recognised into the event a button would receive. */
export const createPressEvent = (pageX: number, pageY: number, date: number) =>
  ({ nativeEvent: { pageX, pageY, timestamp: dateToTouchEventTime(date) } }) as GestureResponderEvent;

/**
 * A gesture and a touch event may both report the same finger. They count as one report if their times differ by at
 * most this many milliseconds. Two taps by the same finger are further apart.
 */
const ONE_FINGER_MS = 100;

/**
 * Records when a finger came down. Gestures call this, because touch events may report the finger late or not at all.
 * If a touch event has already reported the finger, the time of that event is kept, since it is more accurate.
 */
export const noteTouch = (at: number) => {
  if (Math.abs(at - cameAt) > ONE_FINGER_MS) cameAt = at;
};

/** Milliseconds for which to wait for the end of a back swipe after Android has recognised it. */
const SWIPE_MS = 3000;
/**
 * A cancelled touch counts as a back swipe if it began at most this many points from the left or right edge. Android's
 * own limit depends on the phone's settings.
 */
const MAX_SWIPE_START = 48;
let stopIgnoringBack = () => {};

/**
 * Called when Android cancels a touch with which the player may have been drawing or dragging something. A swipe from
 * the side of the screen means "back" to Android, which reports the back button only when the finger lifts. This
 * function ignores that report: a player who drags a tile or draws a line there means to stay.
 */
export function ignoreBackAfterCancelledTouch(): void {
  stopIgnoringBack();
  // A touch that began further from the edges wasn't a back swipe. Android cancelled it for another reason, for example
  // because a row of cards scrolls.
  if (Math.min(firstX, Dimensions.get('window').width - firstX) > MAX_SWIPE_START) return;
  const stop = onBackButton(() => stop());
  setTimeout(stop, SWIPE_MS);
  stopIgnoringBack = stop;
}

/** The touch handlers of the view around the whole app. */
export const appTouchHandlers = {
  onTouchStart({ nativeEvent }: GestureResponderEvent) {
    stopIgnoringBack();
    cameAt = eventTimeOf(nativeEvent);
    isMouse = false;
    isAlone = nativeEvent.touches.length === 1;
    if (!isAlone) return;
    touch += 1;
    firstX = nativeEvent.pageX;
  },
  onTouchCancel() {
    isAlone = false;
  },
  onPointerDown({ nativeEvent }: PointerEvent) {
    if (nativeEvent.pointerType !== 'mouse') return;
    cameAt = eventTimeOf(nativeEvent);
    isMouse = true;
    isAlone = true;
    touch += 1;
  },
};

/**
 * Blocks all touches for the views below. Gestures on Android pass through a view that draws nothing, so this one has
 * an almost invisible colour.
 */
export const TOUCH_BLOCKING_STYLE = { ...StyleSheet.absoluteFill, backgroundColor: '#00000001' };

/**
 * Returns the state of the current or last touch. A touch lasts until no finger is on the screen. `touch` is its
 * number, and `cameAt` is the time when the last finger came down. `isAlone` tells whether the touch has had only one
 * finger so far. On Android, it is also false once a gesture has taken the touch, because only gestures learn of other
 * fingers then.
 */
export const getLatestTouch = () => ({ touch, isAlone, cameAt, isMouse });
