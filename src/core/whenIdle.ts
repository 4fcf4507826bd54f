/** What nobody asks for in the first moments waits this long, so that its code doesn't hold up the first tap. */
export const FIRST_TAP_MS = 1500;

/** A browser finds no quiet moment for as long as a thumb rests on the screen. */
const AT_LAST_MS = 4000;

/** Runs `work` once the script thread has nothing else to do, `delay` from now at the earliest. Returns what cancels it. */
export function whenIdle(work: () => void, delay = 0): () => void {
  let request: number | undefined;
  const timer = setTimeout(() => {
    if (typeof requestIdleCallback === 'function') request = requestIdleCallback(work, { timeout: AT_LAST_MS });
    else work();
  }, delay);
  return () => {
    clearTimeout(timer);
    if (request !== undefined) cancelIdleCallback(request);
  };
}
