import { isAppAway, onAppActive } from '../../platform/appState';

export interface Polling {
  /** Looks at once. What an earlier look still brings is not wanted any more. */
  now(): Promise<void>;
  stop(): void;
}

/** Gets a function that tells, after a wait, whether its answer is still wanted. */
type Look = (isWanted: () => boolean) => Promise<unknown>;

/**
 * Looks again and again, one look after the other, and pauses while nobody sees the app. A look that fails costs nothing but
 * itself.
 */
export const poll = (look: Look, everyMs: number): Polling => repeat(look, everyMs, isAppAway);

/** The same for what goes on without the player's eyes, as a match does. */
export const pollAlways = (look: Look, everyMs: number): Polling => repeat(look, everyMs, () => false);

function repeat(look: Look, everyMs: number, pauses: () => boolean): Polling {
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
    if (!current && !pauses()) void now();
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
