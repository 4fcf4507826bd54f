import type { CDPSession, Page } from 'playwright-core';
import { reportGaps } from './frames';

const FLICKS = 24;
/** How long the finger touches the screen before it lets the list glide. */
const TOUCH_MS = 100;
const GLIDE_MS = 250;
const MOVES = 6;

/**
 * Flicks through a long list like a thumb in a hurry, three times forward and once back, and prints how smoothly the
 * list moved. A busy page doesn't slow a list that glides or follows a finger, but a new touch has to wait for it. So
 * the longest time for which the page was busy is printed too.
 */
export async function reportSwipes(name: string, page: Page, way: 'up' | 'down') {
  const browser = page.context().browser()!;
  const session = await page.context().newCDPSession(page);
  // The browser scrolls independently of the page's JS thread, so only a trace of the browser shows the frames.
  await browser.startTracing(page, { categories: ['disabled-by-default-devtools.timeline.frame', 'cc', 'toplevel'] });
  for (let i = 0; i < FLICKS; i += 1) {
    const isDown = (way === 'down') === i % 4 < 3;
    await (isDown ? flick(session, 450, 270) : flick(session, 270, 450));
    await page.waitForTimeout(GLIDE_MS);
  }
  const { traceEvents } = JSON.parse((await browser.stopTracing()).toString()) as { traceEvents: TraceEvent[] };
  reportGaps(`${name}: late frames`, movingGaps(traceEvents));
  console.log(`${`${name}: a new touch waits`.padEnd(34)} ${Math.round(longestTask(traceEvents))} ms at most`);
}

/**
 * Swipes once. The browser delays each simulated touch until the page has rendered again, but not real ones. Sent one
 * by one, simulated touches would make the list stop under the finger whenever the page is busy. So all touches of a
 * swipe are sent at once, each with the time at which a finger would have made it.
 */
async function flick(session: CDPSession, from: number, to: number) {
  const begun = Date.now() - TOUCH_MS;
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', way: number) =>
    session.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: type === 'touchEnd' ? [] : [{ x: 180, y: from + (to - from) * way }],
      timestamp: (begun + way * TOUCH_MS) / 1000,
    });
  const touches = [touch('touchStart', 0)];
  for (let move = 1; move <= MOVES; move += 1) touches.push(touch('touchMove', move / MOVES));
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

/** Returns the milliseconds between the frames in which the list moved. The browser renders for other reasons too. */
function movingGaps(events: TraceEvent[]): number[] {
  const times: number[] = [];
  let moved = false;
  for (const { name, ts, args } of events.toSorted((a, b) => a.ts - b.ts)) {
    if (name === 'InputHandler::ScrollUpdate' && args.dy) moved = true;
    if (name !== 'DrawFrame' || !moved) continue;
    times.push(ts / 1000);
    moved = false;
  }
  return times.slice(1).map((time, i) => time - times[i]);
}

/** Returns the longest time, in milliseconds, for which a single task kept the page's main thread busy. */
function longestTask(events: TraceEvent[]): number {
  const page = events.find(({ name }) => name === 'DrawFrame')?.pid;
  const thread = events.find(({ pid, args }) => pid === page && args.name === 'CrRendererMain')?.tid;
  const tasks = events.filter(({ name, tid }) => name === 'ThreadControllerImpl::RunTask' && tid === thread);
  return Math.max(...tasks.map(({ dur = 0 }) => dur / 1000));
}
