import { AppState } from 'react-native';

/** Whether the app is in the foreground. */
export const isAppActive = (): boolean => AppState.currentState === 'active';

/** Whether the app is in the background; in a browser, whether its window is hidden. */
export const isAppAway = (): boolean => AppState.currentState === 'background';

/** Calls `listener` whenever the app's state changes. Returns the unsubscribe function. */
export function onAppState(listener: (active: boolean) => void): () => void {
  const subscription = AppState.addEventListener('change', (state) => listener(state === 'active'));
  return () => subscription?.remove();
}

/** Calls `listener` each time the player returns to the app. Returns the unsubscribe function. */
export const onAppActive = (listener: () => void): (() => void) =>
  onAppState((active) => {
    if (active) listener();
  });
