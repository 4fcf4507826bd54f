import { isAppAway, onAppActive } from '../../platform/appState';

export interface Polling {
  /** Polls at once. Results of an earlier poll that is still in flight are no longer wanted. */
  now(): Promise<void>;
  stop(): void;
}

/** Polls once. `isWanted` returns false once a newer poll has begun or the polling has stopped. */
type SinglePoll = (isWanted: () => boolean) => Promise<unknown>;

/**
 * Polls at once, at regular intervals, and when the player returns to the app. An interval is skipped if the app is in
 * the background or the previous poll is still in flight. Continues after a failed poll.
 */
export const poll = (pollOnce: SinglePoll, everyMs: number): Polling => repeat(pollOnce, everyMs, isAppAway);

/** Like `poll`, but continues in a hidden browser window, for things that go on without the player, such as a match. */
export const pollAlways = (pollOnce: SinglePoll, everyMs: number): Polling => repeat(pollOnce, everyMs, () => false);

function repeat(pollOnce: SinglePoll, everyMs: number, isPaused: () => boolean): Polling {
  let currentPoll: object | null = null;
  let isStopped = false;

  const now = async () => {
    if (isStopped) return;
    const thisPoll = {};
    currentPoll = thisPoll;
    try {
      await pollOnce(() => currentPoll === thisPoll);
    } catch {
      // The next poll tries again.
    }
    if (currentPoll === thisPoll) currentPoll = null;
  };

  void now();
  const timer = setInterval(() => {
    if (!currentPoll && !isPaused()) void now();
  }, everyMs);
  // A request that was in flight while the phone slept may hang for long. Don't make the player wait for it.
  const unsubscribe = onAppActive(() => void now());
  return {
    now,
    stop() {
      isStopped = true;
      currentPoll = null;
      clearInterval(timer);
      unsubscribe();
    },
  };
}
