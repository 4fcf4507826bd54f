import { useEffect, useState } from 'react';
import { useCallStore } from './callStore';

const read = () => Date.now() / 1000 + useCallStore.getState().clockOffset;

/** Returns the service's time in seconds. It advances only while `running`. */
export function useServiceSeconds(running: boolean): number {
  const clockOffset = useCallStore((state) => state.clockOffset);
  const [seconds, setSeconds] = useState(read);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a corrected clock offset applies at once
  useEffect(() => {
    setSeconds(read());
    if (!running) return;
    const timer = setInterval(() => setSeconds(read()), 1000);
    return () => clearInterval(timer);
  }, [running, clockOffset]);
  return seconds;
}
