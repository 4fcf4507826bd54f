import { BackHandler } from 'react-native';

/**
 * Handles each press of the back button, unless a handler that was added later does. Returns the unsubscribe function.
 */
export function onBackButton(handler: () => void): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
    handler();
    return true;
  });
  return () => subscription.remove();
}

/** A phone has no history besides the navigator's own. */
export function resetHistory(): void {}
