import { useEffect, useState } from 'react';
import { onAppActive } from '../platform/appState';
import { useLatest } from './useLatest';

const LOOK_MS = 15_000;

/** A text, number or yes that changes with the time, such as "5 dk". It goes on while the player looks at it. */
export function useAsTimePasses<Value extends string | number | boolean>(read: () => Value): Value {
  const latest = useLatest(read);
  const [, setShown] = useState(read);
  useEffect(() => {
    const look = () => setShown(latest.current());
    const timer = setInterval(look, LOOK_MS);
    // No timer runs while the phone sleeps.
    const stop = onAppActive(look);
    return () => {
      clearInterval(timer);
      stop();
    };
  }, [latest]);
  return read();
}
