import { useRef, useState } from 'react';

/**
 * Runs an action that must not run twice at once. A second tap may arrive before the button is rendered as disabled.
 */
export function usePending<Args extends unknown[]>(
  action: (...args: Args) => Promise<unknown>,
): [pending: boolean, run: (...args: Args) => Promise<void>] {
  const [pending, setPending] = useState(false);
  const isRunning = useRef(false);
  const run = async (...args: Args) => {
    if (isRunning.current) return;
    isRunning.current = true;
    setPending(true);
    try {
      await action(...args);
    } finally {
      isRunning.current = false;
      setPending(false);
    }
  };
  return [pending, run];
}
