/**
 * Begins to count; the result tells how many milliseconds have passed. The phone's calendar clock may be set back meanwhile,
 * and the steady one stands still while an Android phone sleeps, so whichever has gone further counts.
 */
export function stopwatch(): () => number {
  const [steady, calendar] = [performance.now(), Date.now()];
  return () => Math.max(performance.now() - steady, Date.now() - calendar);
}

/** For what has not happened yet. */
export const longAgo = (): number => Number.POSITIVE_INFINITY;
