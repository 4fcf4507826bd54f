import type { GestureResponderEvent } from 'react-native';
import { makeMutable } from 'react-native-reanimated';

// A phone tells a button only of the finger that comes down first. All others it reports where that one is, and none any more
// once a gesture has taken the touch. A browser is hardly better. So whoever hears of the others has to know of the first.

/** A finger carries a card, a tile or a pen: what another one touches meanwhile was not meant. */
export const isCarrying = makeMutable(false);

let isAlone = true;
/** The button that the first finger is on. */
let pressed: object | null = null;
let touched: object | null = null;

/** For the view around all screens. */
export const fingerWatch = {
  onTouchStart({ nativeEvent }: GestureResponderEvent) {
    isAlone = nativeEvent.touches.length === 1;
    if (isAlone) pressed = touched;
    touched = null;
  },
  onTouchCancel() {
    isAlone = false;
  },
};

/** Tells, before the view around it hears of it, on which button a finger has come down. */
export const noteButton = (button: object): void => {
  touched = button;
};

/** Whether a button is told by itself of the finger that leaves it now: by then everybody has heard of its coming. */
export function isTold(button: object): boolean {
  const isFirst = pressed === button;
  if (isFirst) pressed = null;
  return isAlone || isFirst;
}
