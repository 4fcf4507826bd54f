import type { CDPSession, Page } from 'playwright-core';
import { reportGaps } from './frames';

const FLICKS = 24;
/** How long a finger is on the glass before it lets the list glide. */
const TOUCH_MS = 100;
const GLIDE_MS = 250;
const MOVES = 6;

/**
 * Flicks through a long list as a thumb in a hurry does, three times on and once back, and prints how evenly the list
 * moved. A list that glides or follows a finger doesn't mind a busy page; a finger that comes down has to wait for it, so
 * the longest time for which the page was busy is printed too.
 */
export async function reportSwipes(name: string, page: Page, way: 'up' | 'down') {
  const browser = page.context().browser()!;
  const session = await page.context().newCDPSession(page);
  // A browser scrolls beside the page's own script, so only a trace of the browser can tell.
  await browser.startTracing(page, { categories: ['disabled-by-default-devtools.timeline.frame', 'cc', 'toplevel'] });
  for (let i = 0; i < FLICKS; i += 1) {
    const isDown = (way === 'down') === i % 4 < 3;
    await (isDown ? flick(session, 450, 270) : flick(session, 270, 450));
    await page.waitForTimeout(GLIDE_MS);
  }
  const { traceEvents } = JSON.parse((await browser.stopTracing()).toString()) as { traceEvents: TraceEvent[] };
  reportGaps(`${name}: late frames`, movingGaps(traceEvents));
  console.log(`${`${name}: a new finger waits`.padEnd(34)} ${Math.round(longestTask(traceEvents))} ms at most`);
}

/**
 * The browser holds back each touch that a script sends until the page has drawn again, which it doesn't do to a real
 * one: sent one by one they would show a list that stops under the finger whenever the page is busy. So all touches of a
 * flick leave at once, each with the time at which a finger would have made it.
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
  /** Microseconds, as is `dur`. */
  ts: number;
  dur?: number;
  args: { name?: string; dy?: number };
}

/** Milliseconds between the pictures in which the list had moved: a browser draws for other reasons too. */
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

/** Milliseconds for which the page's own thread did one thing without a pause. */
function longestTask(events: TraceEvent[]): number {
  const page = events.find(({ name }) => name === 'DrawFrame')?.pid;
  const thread = events.find(({ pid, args }) => pid === page && args.name === 'CrRendererMain')?.tid;
  const tasks = events.filter(({ name, tid }) => name === 'ThreadControllerImpl::RunTask' && tid === thread);
  return Math.max(...tasks.map(({ dur = 0 }) => dur / 1000));
}
