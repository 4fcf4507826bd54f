import { useSyncExternalStore } from 'react';
import { onAppActive } from '../platform/appState';

const LOOK_MS = 15_000;

function asTimePasses(look: () => void): () => void {
  const timer = setInterval(look, LOOK_MS);
  // No timer runs while the phone sleeps.
  const stop = onAppActive(look);
  return () => {
    clearInterval(timer);
    stop();
  };
}

/** A text, number or yes that changes with the time, such as "5 dk". It goes on while the player looks at it. */
export const useAsTimePasses = <Value extends string | number | boolean>(read: () => Value): Value =>
  useSyncExternalStore(asTimePasses, read, read);
