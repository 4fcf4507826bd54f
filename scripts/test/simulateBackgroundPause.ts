declare global {
  var putAppAway: (isAway: boolean) => void;
}

/**
 * Adds `putAppAway`, which makes a page or a test behave like an Android app in the background: timers, frames and
 * responses wait, while sockets keep working. When the app returns to the foreground, everything that has come due runs
 * at once. Playwright passes this function to pages as text, so it can't use anything from outside.
 */
export function simulateBackgroundPause() {
  const due = new Map<string | symbol, () => void>();
  let isAway = false;

  const pairs = [
    ['setTimeout', 'clearTimeout'],
    ['setInterval', 'clearInterval'],
    ['requestAnimationFrame', 'cancelAnimationFrame'],
  ] as const;
  // biome-ignore lint/suspicious/noExplicitAny: the three have different parameters and results
  const world = globalThis as any;
  for (const [start, stop] of pairs) {
    const [originalStart, originalStop] = [world[start], world[stop]];
    world[start] = (callback: (...args: unknown[]) => void, ...delayAndArgs: unknown[]) => {
      const id = originalStart(
        (...args: unknown[]) => {
          if (isAway) due.set(`${start} ${id}`, () => callback(...args));
          else callback(...args);
        },
        ...delayAndArgs,
      );
      return id;
    };
    world[stop] = (id: unknown) => {
      due.delete(`${start} ${id}`);
      originalStop(id);
    };
  }

  const originalFetch = world.fetch;
  world.fetch = async (...request: unknown[]) => {
    try {
      const response = await originalFetch(...request);
      if (!isAway || !world.document) return response;
      // Read the whole body now, not when the app returns. A phone delivers a response in one piece, so a timeout can't
      // interrupt one that has already arrived.
      const body = await response.blob();
      return new Response(body.size > 0 ? body : null, response);
    } finally {
      if (isAway) await new Promise<void>((resolve) => due.set(Symbol(), resolve));
    }
  };

  world.putAppAway = (away: boolean) => {
    isAway = away;
    if (world.document) {
      const visibilityState = { get: () => (away ? 'hidden' : 'visible'), configurable: true };
      Object.defineProperty(document, 'visibilityState', visibilityState);
      document.dispatchEvent(new Event('visibilitychange'));
    }
    if (away) return;
    for (const [key, callback] of due) {
      // Loop over the map itself, because a callback may cancel others that are still waiting in it.
      due.delete(key);
      try {
        callback();
      } catch (error) {
        reportError(error);
      }
    }
  };
}
