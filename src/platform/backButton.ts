import { BackHandler } from 'react-native';

/** Takes each press of the back button, unless somebody listens who came later. Returns what ends the listening. */
export function onBackButton(handler: () => void): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
    handler();
    return true;
  });
  return () => subscription.remove();
}

/** A phone keeps no way back beside the navigator's own. */
export function forgetScreens(): void {}
