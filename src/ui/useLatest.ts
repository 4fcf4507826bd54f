import { useEffect, useRef } from 'react';

/** What was drawn last, for callbacks and animations that outlive the drawing that made them. */
export function useLatest<T>(value: T) {
  const latest = useRef(value);
  useEffect(() => {
    latest.current = value;
  });
  return latest;
}
