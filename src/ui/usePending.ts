import { useRef, useState } from 'react';

/**
 * Runs an action that must not run twice at once. A second tap may arrive before the button is rendered as disabled.
 */
export function usePending<About extends unknown[]>(
  action: (...about: About) => Promise<unknown>,
): [pending: boolean, run: (...about: About) => Promise<void>] {
  const [pending, setPending] = useState(false);
  const running = useRef(false);
  const run = async (...about: About) => {
    if (running.current) return;
    running.current = true;
    setPending(true);
    try {
      await action(...about);
    } finally {
      running.current = false;
      setPending(false);
    }
  };
  return [pending, run];
}
