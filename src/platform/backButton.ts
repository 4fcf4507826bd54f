import { BackHandler } from 'react-native';

/**
 * Calls `handler` for each press of the back button, unless a `Modal` is open or a handler that was added later handles
 * the press. Returns the unsubscribe function.
 */
export function onBackButton(handler: () => void): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
    handler();
    return true;
  });
  return () => subscription.remove();
}

/** Does nothing, because a phone has no history besides the navigator's own. */
export function resetBrowserHistory(): void {}
