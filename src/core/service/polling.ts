import { isAppAway, onAppActive } from '../../platform/appState';

export interface Polling {
  /** Polls at once. Results of an earlier poll that is still in flight are no longer wanted. */
  now(): Promise<void>;
  stop(): void;
}

/** A single poll. After waiting, it checks with `isWanted` whether its result is still wanted. */
type Look = (isWanted: () => boolean) => Promise<unknown>;

/**
 * Polls repeatedly, one request at a time, and pauses while the app is in the background. A poll that fails doesn't
 * stop the next one.
 */
export const poll = (look: Look, everyMs: number): Polling => repeat(look, everyMs, isAppAway);

/** Like `poll`, but also continues in the background, for things that go on without the player, such as a match. */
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
      // The next poll tries again.
    }
    if (current === mine) current = null;
  };

  void now();
  const timer = setInterval(() => {
    if (!current && !pauses()) void now();
  }, everyMs);
  // A request that was in flight while the phone slept may hang for long. Don't make the player wait for it.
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
