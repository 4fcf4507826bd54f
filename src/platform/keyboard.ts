import { Dimensions, Keyboard, type KeyboardEvent, TextInput, type View } from 'react-native';

/** Some phones tell only how high their keyboard is. */
function topOf({ endCoordinates }: KeyboardEvent): number {
  const { screenY, height = 0 } = endCoordinates ?? {};
  return screenY > 0 ? screenY : Dimensions.get('window').height - height;
}

/** Tells where the keyboard begins, from the window's top, and nothing once it is gone. Returns what ends that. */
export function onKeyboard(listener: (top: number | undefined) => void): () => void {
  const shown = Keyboard.addListener('keyboardDidShow', (event) => listener(topOf(event)));
  const hidden = Keyboard.addListener('keyboardDidHide', () => listener(undefined));
  return () => {
    shown?.remove();
    hidden?.remove();
  };
}

/** The field that is being typed into. */
export const focusedField = (): Pick<View, 'measureInWindow'> | null => TextInput.State.currentlyFocusedInput();
