import type { CDPSession, Page } from 'playwright-core';
import { printFrameGaps } from './frames';

const FLICK_COUNT = 24;
/** How long the finger touches the screen before it lets the list glide. */
const TOUCH_MS = 100;
const GLIDE_MS = 250;
const MOVES_PER_FLICK = 6;

/**
 * Flicks through a long list like a thumb in a hurry: three times forward, once back, and so on. Prints how smoothly
 * the list moved, and the longest time for which the page was busy. While the page is busy, the list still glides and
 * follows the finger. Only a new touch has to wait until the page has finished.
 */
export async function benchmarkSwipes(name: string, page: Page, direction: 'up' | 'down') {
  const browser = page.context().browser()!;
  const session = await page.context().newCDPSession(page);
  // The browser scrolls independently of the page's JS thread, so only a trace of the browser shows the frames.
  await browser.startTracing(page, { categories: ['disabled-by-default-devtools.timeline.frame', 'cc', 'toplevel'] });
  for (let i = 0; i < FLICK_COUNT; i += 1) {
    const isDown = (direction === 'down') === i % 4 < 3;
    await (isDown ? flick(session, 450, 270) : flick(session, 270, 450));
    await page.waitForTimeout(GLIDE_MS);
  }
  const { traceEvents } = JSON.parse((await browser.stopTracing()).toString()) as { traceEvents: TraceEvent[] };
  printFrameGaps(`${name}: late frames`, movingGaps(traceEvents));
  console.log(`${`${name}: a new touch waits`.padEnd(34)} ${Math.round(longestTask(traceEvents))} ms at most`);
}

/**
 * Swipes once. Unlike real touches, each simulated one waits in the browser until the page has rendered again. If they
 * were sent one by one, the list would stop under the finger whenever the page is busy. So all touches of a swipe are
 * sent at once, each with the time at which a finger would have made it.
 */
async function flick(session: CDPSession, from: number, to: number) {
  const startedAt = Date.now() - TOUCH_MS;
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', fraction: number) =>
    session.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: type === 'touchEnd' ? [] : [{ x: 180, y: from + (to - from) * fraction }],
      timestamp: (startedAt + fraction * TOUCH_MS) / 1000,
    });
  const touches = [touch('touchStart', 0)];
  for (let move = 1; move <= MOVES_PER_FLICK; move += 1) touches.push(touch('touchMove', move / MOVES_PER_FLICK));
  await Promise.all([...touches, touch('touchEnd', 1)]);
}

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** In microseconds, like `dur`. */
  ts: number;
  dur?: number;
  args: { name?: string; dy?: number };
}

/**
 * Returns the milliseconds between the frames in which the list moved. Leaves out frames that the browser rendered for
 * other reasons.
 */
function movingGaps(events: TraceEvent[]): number[] {
  const times: number[] = [];
  let hasMoved = false;
  for (const { name, ts, args } of events.toSorted((a, b) => a.ts - b.ts)) {
    if (name === 'InputHandler::ScrollUpdate' && args.dy) hasMoved = true;
    if (name !== 'DrawFrame' || !hasMoved) continue;
    times.push(ts / 1000);
    hasMoved = false;
  }
  return times.slice(1).map((time, i) => time - times[i]);
}

/** Returns the longest time, in milliseconds, for which a single task kept the page's main thread busy. */
function longestTask(events: TraceEvent[]): number {
  const pageProcess = events.find(({ name }) => name === 'DrawFrame')?.pid;
  const mainThread = events.find(({ pid, args }) => pid === pageProcess && args.name === 'CrRendererMain')?.tid;
  const tasks = events.filter(({ name, tid }) => name === 'ThreadControllerImpl::RunTask' && tid === mainThread);
  return Math.max(...tasks.map(({ dur = 0 }) => dur / 1000));
}
