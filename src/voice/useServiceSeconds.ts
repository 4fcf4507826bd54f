import { useEffect, useState } from 'react';
import { useCallStore } from './callStore';

const read = () => Date.now() / 1000 + useCallStore.getState().clockOffset;

/** Seconds on the service's clock; they run only while something shows them. */
export function useServiceSeconds(running: boolean): number {
  const clockOffset = useCallStore((state) => state.clockOffset);
  const [seconds, setSeconds] = useState(read);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a corrected clock is read again at once
  useEffect(() => {
    setSeconds(read());
    if (!running) return;
    const timer = setInterval(() => setSeconds(read()), 1000);
    return () => clearInterval(timer);
  }, [running, clockOffset]);
  return seconds;
}
