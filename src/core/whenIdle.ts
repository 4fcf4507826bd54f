/** Milliseconds to wait before loading code that isn't needed at first, so it doesn't hold up the first tap. */
export const LAZY_LOAD_DELAY_MS = 1500;

/** A browser may report no idle time while a finger rests on the screen, so don't wait longer than this. */
const IDLE_TIMEOUT_MS = 4000;

/**
 * Runs `work` after `delay` milliseconds. If possible, waits until the JS thread is idle then, but for no more than
 * `IDLE_TIMEOUT_MS`. Returns a function that cancels it.
 */
export function whenIdle(work: () => void, delay = 0): () => void {
  let request: number | undefined;
  const timer = setTimeout(() => {
    if (typeof requestIdleCallback === 'function') request = requestIdleCallback(work, { timeout: IDLE_TIMEOUT_MS });
    else work();
  }, delay);
  return () => {
    clearTimeout(timer);
    if (request !== undefined) cancelIdleCallback(request);
  };
}
