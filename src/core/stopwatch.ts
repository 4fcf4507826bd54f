/**
 * Starts a stopwatch. The returned function returns the elapsed milliseconds. `Date.now()` may be set back, and
 * `performance.now()` stops while an Android phone sleeps, so the larger difference counts.
 */
export function startStopwatch(): () => number {
  const [monotonicStart, clockStart] = [performance.now(), Date.now()];
  return () => Math.max(performance.now() - monotonicStart, Date.now() - clockStart);
}

/** A stopwatch for something that hasn't happened yet. */
export const unstartedStopwatch = (): number => Number.POSITIVE_INFINITY;
