import { useSyncExternalStore } from 'react';
import { onAppActive } from '../platform/appState';

const LOOK_MS = 15_000;

function asTimePasses(look: () => void): () => void {
  const timer = setInterval(look, LOOK_MS);
  // Timers don't run while the phone sleeps.
  const stop = onAppActive(look);
  return () => {
    clearInterval(timer);
    stop();
  };
}

/** Returns a value that depends on the time, such as "5 dk", and keeps it up to date. */
export const useAsTimePasses = <Value extends string | number | boolean>(read: () => Value): Value =>
  useSyncExternalStore(asTimePasses, read, read);
