import { BackHandler } from 'react-native';

/** `handler` gives true when it has dealt with the press. Returns what ends the listening. */
export function onBackButton(handler: () => boolean): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', handler);
  return () => subscription.remove();
}
