/**
 * Repeats a failing load without limit, pausing for 400, 800, 1600, 3200, 6400 and then 8000 ms
 * each time.
 */
const MAX_PAUSE_MS = 8000;

/** Loads code, retrying until that succeeds. */
export async function loadCodeWithRetry<Result>(load: () => Promise<Result>): Promise<Result> {
  for (let pause = 400; ; pause = Math.min(pause * 2, MAX_PAUSE_MS)) {
    try {
      // Without `await`, a rejection would bypass the `catch`.
      return await load();
    } catch (error) {
      if (__DEV__) console.warn('Code failed to load. Retrying.', error);
      await new Promise((resolve) => setTimeout(resolve, pause));
    }
  }
}
