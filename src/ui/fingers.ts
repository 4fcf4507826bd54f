import { Dimensions, type GestureResponderEvent, type PointerEvent, StyleSheet } from 'react-native';
import { makeMutable } from 'react-native-reanimated';
import { onBackButton } from '../platform/backButton';

// A phone tells a button only of the finger that comes down first. All others it reports where that one is, and none any more
// once a gesture has taken the touch. A browser is hardly better. So whoever hears of the others has to know of the first.

/** A finger carries a card, a tile or a pen: what another one touches meanwhile was not meant. */
export const isCarrying = makeMutable(false);

let isAlone = true;
/** Counts how often a first finger has come down. */
let touch = 0;
/** When the last finger came down. */
let cameAt = 0;
let isMouse = false;
/** How far from the screen's left the first one did. */
let firstX = 0;

/** When a touch or a click happened, which may be told much later. A phone and a browser name it differently. */
export const timeOf = (event: object): number => {
  const { timestamp, timeStamp } = event as { timestamp?: number; timeStamp?: number };
  return timestamp ?? timeStamp ?? performance.now();
};

/** The same for what a gesture tells by the date, since the UI thread has a clock of its own. */
export const timeAt = (date: number): number => performance.now() - (Date.now() - date);

/** Turns a tap that a gesture recognised into the event a button would receive. */
export const pressAt = (pageX: number, pageY: number, date: number) =>
  ({ nativeEvent: { pageX, pageY, timestamp: timeAt(date) } }) as GestureResponderEvent;

/** Two taps never begin so soon after each other, but on a busy phone one finger may be told of twice in this time. */
const ONE_FINGER_MS = 100;

/**
 * For whoever hears of a finger of which the touch itself tells nobody, or only later. If it has told already, its own time
 * is the truer one.
 */
export const noteFinger = (at: number) => {
  if (Math.abs(at - cameAt) > ONE_FINGER_MS) cameAt = at;
};

/** A swipe may take so long from where the phone knows it to its end. */
const SWIPE_MS = 3000;
/** So near to a side it can begin, where the phone is set to notice it early. */
const SWIPE_SIDE = 48;
let hearBack = () => {};

/**
 * The phone has taken a finger away from what it held. A swipe from the screen's side means "back" there, which the phone says
 * only when the finger leaves: whoever draws a tile or a line at the side means to stay.
 */
export function noteLostFinger(): void {
  hearBack();
  // Cards that are pushed along take the finger away too.
  if (Math.min(firstX, Dimensions.get('window').width - firstX) > SWIPE_SIDE) return;
  const stop = onBackButton(() => stop());
  setTimeout(stop, SWIPE_MS);
  hearBack = stop;
}

/** For the view around the whole app. */
export const fingerWatch = {
  onTouchStart({ nativeEvent }: GestureResponderEvent) {
    hearBack();
    cameAt = timeOf(nativeEvent);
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
    cameAt = timeOf(nativeEvent);
    isMouse = true;
    isAlone = true;
    touch += 1;
  },
};

/** Keeps every finger from what lies below. A phone's gestures reach through a view that draws nothing. */
export const FINGER_PROOF = { ...StyleSheet.absoluteFill, backgroundColor: '#00000001' };

/** What goes on from the first finger's coming to the last one's leaving, whether there was only that one, and when the last one came. */
export const currentTouch = () => ({ touch, isAlone, cameAt, isMouse });
