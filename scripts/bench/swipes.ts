import type { Browser, CDPSession, Page } from 'playwright-core';

/**
 * Draws a finger up or down the middle of a phone. The browser holds back each touch that a script sends until the page
 * has drawn again, which it doesn't do to a real one: the longest gaps in a swipe tell how long the page was too busy to
 * draw, rather than how long a list stood still under a thumb.
 */
export async function swipe(session: CDPSession, from: number, to: number, duration: number) {
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    session
      .send('Input.dispatchTouchEvent', { type, touchPoints: y === undefined ? [] : [{ x: 180, y }] })
      .catch(() => {
        // The page was closed before it had taken the touch in.
      });
  // Nobody waits for the page to take a touch in: a finger moves on.
  void touch('touchStart', from);
  const begun = performance.now();
  for (let way = 0; way < 1; ) {
    way = Math.min(1, (performance.now() - begun) / duration);
    void touch('touchMove', from + (to - from) * way);
    await new Promise((next) => setTimeout(next, 8));
  }
  void touch('touchEnd');
}

/**
 * Milliseconds between the pictures of the list that reached the display while `work` went on. A browser scrolls beside
 * the page's own script, so the page can't tell.
 */
export async function pictureGaps(browser: Browser, page: Page, work: () => Promise<unknown>): Promise<number[]> {
  await browser.startTracing(page, { categories: ['disabled-by-default-devtools.timeline.frame'] });
  await work();
  const { traceEvents } = JSON.parse((await browser.stopTracing()).toString()) as { traceEvents: TraceEvent[] };
  const times = traceEvents
    .filter((event) => event.name === 'DrawFrame')
    .map((event) => event.ts / 1000)
    .sort((a, b) => a - b);
  return times.slice(1).map((time, i) => time - times[i]);
}

interface TraceEvent {
  name: string;
  /** Microseconds. */
  ts: number;
}
