import { useEffect, useState } from 'react';
import { useCallStore } from './callStore';

const serviceSeconds = () => Date.now() / 1000 + useCallStore.getState().clockOffset;

/** Returns the service's time in seconds, updated every second while `running`. */
export function useServiceSeconds(running: boolean): number {
  const clockOffset = useCallStore((state) => state.clockOffset);
  const [seconds, setSeconds] = useState(serviceSeconds);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a corrected clock offset applies at once
  useEffect(() => {
    setSeconds(serviceSeconds());
    if (!running) return;
    const timer = setInterval(() => setSeconds(serviceSeconds()), 1000);
    return () => clearInterval(timer);
  }, [running, clockOffset]);
  return seconds;
}
