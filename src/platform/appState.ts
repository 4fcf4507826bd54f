import { AppState } from 'react-native';

/** Whether the player has the app in front. */
export const isAppActive = (): boolean => AppState.currentState === 'active';

/** Whether the phone has put the app away, or the browser its window. */
export const isAppAway = (): boolean => AppState.currentState === 'background';

/** Tells of every change; returns what ends that. */
export function onAppState(listener: (active: boolean) => void): () => void {
  const subscription = AppState.addEventListener('change', (state) => listener(state === 'active'));
  return () => subscription?.remove();
}

/** Runs each time the player comes back to the app. */
export const onAppActive = (listener: () => void): (() => void) =>
  onAppState((active) => {
    if (active) listener();
  });
