import { type GestureResponderEvent, type PointerEvent, StyleSheet } from 'react-native';
import { makeMutable } from 'react-native-reanimated';

// A phone tells a button only of the finger that comes down first. All others it reports where that one is, and none any more
// once a gesture has taken the touch. A browser is hardly better. So whoever hears of the others has to know of the first.

/** A finger carries a card, a tile or a pen: what another one touches meanwhile was not meant. */
export const isCarrying = makeMutable(false);

let isAlone = true;
/** Counts how often a first finger has come down. */
let touch = 0;

/** For the view around the whole app. */
export const fingerWatch = {
  onTouchStart({ nativeEvent }: GestureResponderEvent) {
    isAlone = nativeEvent.touches.length === 1;
    if (isAlone) touch += 1;
  },
  onTouchCancel() {
    isAlone = false;
  },
  onPointerDown({ nativeEvent }: PointerEvent) {
    if (nativeEvent.pointerType !== 'mouse') return;
    isAlone = true;
    touch += 1;
  },
};

/** Keeps every finger from what lies below. A phone's gestures reach through a view that draws nothing. */
export const FINGER_PROOF = { ...StyleSheet.absoluteFill, backgroundColor: '#00000001' };

/** What goes on from the first finger's coming to the last one's leaving, and whether there was only that one. */
export const currentTouch = () => ({ touch, isAlone });
