/** Runs `work` once the script thread has nothing else to do, `delay` from now at the earliest. Returns what cancels it. */
export function whenIdle(work: () => void, delay = 0): () => void {
  let request: number | undefined;
  const timer = setTimeout(() => {
    if (typeof requestIdleCallback === 'function') request = requestIdleCallback(work);
    else work();
  }, delay);
  return () => {
    clearTimeout(timer);
    if (request !== undefined) cancelIdleCallback(request);
  };
}
