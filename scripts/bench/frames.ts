import type { CDPSession, Page } from 'playwright-core';

const FRAME_MS = 1000 / 60;
/** A frame is late if the previous one was displayed for more than one refresh. */
const LATE_MS = 1.5 * FRAME_MS;
/** If the gap between two frames is longer than this, players see that the animation stops. */
const STOP_MS = 50;

/** Prints how regular the frames were. `gaps` are the milliseconds between them. */
export function printFrameGaps(name: string, gaps: number[]) {
  const late = gaps.filter((gap) => gap > LATE_MS).length;
  const stops = gaps.filter((gap) => Math.round(gap) > STOP_MS).length;
  console.log(
    `${name.padEnd(34)} ${late} of ${gaps.length} (${((100 * late) / gaps.length).toFixed(1)} %), ` +
      `longest ${Math.round(Math.max(...gaps))} ms, ${stops} above ${STOP_MS} ms`,
  );
}

/** Returns the milliseconds between the frames that the page rendered during `work`. */
export async function measureFrameGaps(page: Page, work: () => Promise<unknown>): Promise<number[]> {
  const recording = await page.evaluateHandle(() => {
    const recorded = { times: [] as number[], request: 0 };
    const recordFrame = (time: number) => {
      recorded.times.push(time);
      recorded.request = requestAnimationFrame(recordFrame);
    };
    recorded.request = requestAnimationFrame(recordFrame);
    return recorded;
  });
  await work();
  const times = await recording.evaluate((recorded) => {
    cancelAnimationFrame(recorded.request);
    return recorded.times;
  });
  return times.slice(1).map((time, i) => time - times[i]);
}

/** Returns how many milliseconds the page's JS thread was busy during `wait`. */
export async function measureBusyMs(session: CDPSession, wait: () => Promise<unknown>): Promise<number> {
  // Counts the CPU time of the thread itself, so other programs on the machine don't affect the result.
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  const totalBusyMs = async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return 1000 * (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? 0);
  };
  const before = await totalBusyMs();
  await wait();
  return (await totalBusyMs()) - before;
}
