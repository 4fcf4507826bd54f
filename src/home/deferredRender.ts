import { startTransition, useEffect, useState } from 'react';

/** Returns false for the first render, which has to be quick, and true soon after. */
export function useAfterFirstFrame(): boolean {
  const [isAfterFirstFrame, setAfterFirstFrame] = useState(false);
  useEffect(() => {
    const frame = requestAnimationFrame(() => startTransition(() => setAfterFirstFrame(true)));
    return () => cancelAnimationFrame(frame);
  }, []);
  return isAfterFirstFrame;
}

/** Returns the value with a delay of one frame, since two small renders are less noticeable than a large one. */
export function usePreviousFrameValue<Value>(value: Value): Value {
  const [shown, show] = useState(value);
  useEffect(() => {
    const frame = requestAnimationFrame(() => startTransition(() => show(value)));
    return () => cancelAnimationFrame(frame);
  }, [value]);
  return shown;
}
