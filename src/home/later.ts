import { startTransition, useEffect, useState } from 'react';

/** False in the first picture, which has to come soon. */
export function useLater(): boolean {
  const [later, setLater] = useState(false);
  useEffect(() => {
    const frame = requestAnimationFrame(() => startTransition(() => setLater(true)));
    return () => cancelAnimationFrame(frame);
  }, []);
  return later;
}

/** The value of a frame ago: two small drawings are felt less than a large one. */
export function useFollowing<Value>(value: Value): Value {
  const [shown, show] = useState(value);
  useEffect(() => {
    const frame = requestAnimationFrame(() => startTransition(() => show(value)));
    return () => cancelAnimationFrame(frame);
  }, [value]);
  return shown;
}
