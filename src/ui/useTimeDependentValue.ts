import { useSyncExternalStore } from 'react';
import { onAppActive } from '../platform/appState';

const POLL_MS = 15_000;

function subscribeToTime(listener: () => void): () => void {
  const timer = setInterval(listener, POLL_MS);
  // Timers don't run while the phone sleeps, so check as soon as the player is back.
  const unsubscribe = onAppActive(listener);
  return () => {
    clearInterval(timer);
    unsubscribe();
  };
}

/** Returns a value that depends on the time, such as "5 dk", and keeps it up to date. */
export const useTimeDependentValue = <Value extends string | number | boolean>(read: () => Value): Value =>
  useSyncExternalStore(subscribeToTime, read, read);
