import { Dimensions, Keyboard, type KeyboardEvent, TextInput, type View } from 'react-native';

/** Returns the keyboard's top edge. If the event doesn't contain it, computes it from the keyboard's height. */
function topOf({ endCoordinates }: KeyboardEvent): number {
  const { screenY, height = 0 } = endCoordinates ?? {};
  return screenY > 0 ? screenY : Dimensions.get('window').height - height;
}

/**
 * Calls `listener` with the distance from the window's top to the keyboard, or with `undefined` once it is hidden.
 * Returns the unsubscribe function.
 */
export function onKeyboardTopChange(listener: (top: number | undefined) => void): () => void {
  const shown = Keyboard.addListener('keyboardDidShow', (event) => listener(topOf(event)));
  const hidden = Keyboard.addListener('keyboardDidHide', () => listener(undefined));
  return () => {
    shown?.remove();
    hidden?.remove();
  };
}

/** Returns the text field that has the focus. */
export const focusedField = (): Pick<View, 'measureInWindow'> | null => TextInput.State.currentlyFocusedInput();
