import { startTransition, useEffect, useState } from 'react';

/**
 * Returns false for the first render and true soon after. The first render can leave out whatever would slow it down.
 */
export function useAfterFirstFrame(): boolean {
  const [isAfterFirstFrame, setAfterFirstFrame] = useState(false);
  useEffect(() => {
    const frame = requestAnimationFrame(() => startTransition(() => setAfterFirstFrame(true)));
    return () => cancelAnimationFrame(frame);
  }, []);
  return isAfterFirstFrame;
}

/**
 * Returns a new value at least one frame late. What depends on it then renders in a step of its own, since two small
 * renders are less noticeable than a large one.
 */
export function usePreviousFrameValue<Value>(value: Value): Value {
  const [shown, show] = useState(value);
  useEffect(() => {
    const frame = requestAnimationFrame(() => startTransition(() => show(value)));
    return () => cancelAnimationFrame(frame);
  }, [value]);
  return shown;
}
