declare global {
  var putAppAway: (isAway: boolean) => void;
}

/**
 * Makes a page or a test behave like an Android app in the background: timers, frames and responses wait, while sockets
 * keep working. When the app returns to the foreground, everything that has come due runs at once. Playwright passes
 * this function to pages as text, so it can't use anything from outside.
 */
export function pauseInBackground() {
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
    const [begin, end] = [world[start], world[stop]];
    world[start] = (work: (...args: unknown[]) => void, ...terms: unknown[]) => {
      const id = begin(
        (...args: unknown[]) => {
          if (isAway) due.set(`${start} ${id}`, () => work(...args));
          else work(...args);
        },
        ...terms,
      );
      return id;
    };
    world[stop] = (id: unknown) => {
      due.delete(`${start} ${id}`);
      end(id);
    };
  }

  const ask = world.fetch;
  world.fetch = async (...request: unknown[]) => {
    try {
      const answer = await ask(...request);
      if (!isAway || !world.document) return answer;
      // A phone delivers a response as a whole, so a timeout can't interrupt one that has already arrived.
      const body = await answer.blob();
      return new Response(body.size > 0 ? body : null, answer);
    } finally {
      if (isAway) await new Promise<void>((inFront) => due.set(Symbol(), inFront));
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
    for (const [key, work] of due) {
      // One callback may cancel another.
      due.delete(key);
      try {
        work();
      } catch (error) {
        reportError(error);
      }
    }
  };
}
