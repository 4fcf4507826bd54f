import { useEffect, useRef } from 'react';

/** Returns a ref to the last rendered value, for callbacks and animations that outlive the render that created them. */
export function useLatest<T>(value: T) {
  const latest = useRef(value);
  useEffect(() => {
    latest.current = value;
  });
  return latest;
}
