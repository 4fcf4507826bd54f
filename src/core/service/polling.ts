import { onAppActive } from '../../platform/appState';

export interface Polling {
  /** Looks at once. What an earlier look still brings is not wanted any more. */
  now(): Promise<void>;
  stop(): void;
}

/**
 * Looks again and again, one look after the other. Each gets a function that tells, after a wait, whether its answer is
 * still wanted. A look that fails costs nothing but itself.
 */
export function poll(look: (isWanted: () => boolean) => Promise<unknown>, everyMs: number): Polling {
  let current: object | null = null;
  let isOver = false;

  const now = async () => {
    if (isOver) return;
    const mine = {};
    current = mine;
    try {
      await look(() => current === mine);
    } catch {
      // The next look tries again.
    }
    if (current === mine) current = null;
  };

  void now();
  const timer = setInterval(() => {
    if (!current) void now();
  }, everyMs);
  // A request that slept with the phone may hang for long, and what the player sees now must not wait for it.
  const forget = onAppActive(() => void now());
  return {
    now,
    stop() {
      isOver = true;
      current = null;
      clearInterval(timer);
      forget();
    },
  };
}
