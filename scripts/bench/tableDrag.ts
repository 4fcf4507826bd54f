import { pathToFileURL } from 'node:url';
import type { CDPSession, Page } from 'playwright-core';
import { PHONE, preparePages } from '../../e2e/player';
import { startService } from '../../service/app';
import { launchBrowser } from '../browser';
import { exportApp } from '../exportApp';

const SLOWER = 4;
const DRAG_MS = 5000;
const FRAME_MS = 1000 / 60;
/** A frame is late when the one before it had to stay for a second one. */
const LATE_MS = 1.5 * FRAME_MS;
/** From here on a player feels the tile stop. */
const STOP_MS = 50;

/** Drags a tile across a full rack for five seconds while gifts fly, and prints how evenly the pictures followed. */
export async function benchTableDrag() {
  const service = await startService({ webFolder: await exportApp('webTable'), port: 0, seed: 1 });
  const browser = await launchBrowser();
  try {
    const context = await browser.newContext(PHONE);
    await preparePages(context);
    const page = await context.newPage();
    const session = await context.newCDPSession(page);
    await page.goto(service.address);
    await page.getByTestId('rack').waitFor();
    await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWER });
    /** Three, one after another, as long as the drag takes. */
    const throwGifts = () => page.getByLabel('Hediyeler').click();
    // The first gifts and the first drag load what they need; at a table in play that is long done.
    await throwGifts();
    await dragAcross(page, session);
    await page.waitForTimeout(4000);

    await throwGifts();
    const gaps = await frameGaps(page, () => dragAcross(page, session));
    const late = gaps.filter((gap) => gap > LATE_MS).length;
    const stops = gaps.filter((gap) => Math.round(gap) > STOP_MS).length;
    console.log(
      `${'Tile table: late frames in a drag'.padEnd(34)} ${late} of ${gaps.length} (${((100 * late) / gaps.length).toFixed(1)} %), ` +
        `longest ${Math.round(Math.max(...gaps))} ms, ${stops} above ${STOP_MS} ms`,
    );
  } finally {
    await browser.close();
    await service.app.close();
  }
}

/** Leads the first tile to and fro over both rows. */
async function dragAcross(page: Page, session: CDPSession) {
  const rack = await page.getByTestId('rack').boundingBox();
  if (!rack) throw new Error('The tile table shows no rack');
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', x = 0, y = 0) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: type === 'touchEnd' ? [] : [{ x, y }] });

  const begun = performance.now();
  const passed = () => (performance.now() - begun) / DRAG_MS;
  await touch('touchStart', rack.x + 20, rack.y + 0.3 * rack.height);
  while (passed() < 1) {
    const sweep = (6 * passed()) % 2;
    const along = sweep < 1 ? sweep : 2 - sweep;
    await touch(
      'touchMove',
      rack.x + (0.04 + 0.92 * along) * rack.width,
      rack.y + (sweep < 1 ? 0.3 : 0.75) * rack.height,
    );
    await new Promise((next) => setTimeout(next, 8));
  }
  await touch('touchEnd');
}

/** Milliseconds between the pictures that the page drew while `work` went on. */
async function frameGaps(page: Page, work: () => Promise<unknown>): Promise<number[]> {
  await page.evaluate(() => {
    const times: number[] = [];
    const note = (time: number) => {
      times.push(time);
      requestAnimationFrame(note);
    };
    requestAnimationFrame(note);
    (window as unknown as { frameTimes: number[] }).frameTimes = times;
  });
  await work();
  const times = await page.evaluate(() => (window as unknown as { frameTimes: number[] }).frameTimes);
  return times.slice(1).map((time, i) => time - times[i]);
}

if (import.meta.url === pathToFileURL(process.argv[1]).href) void benchTableDrag();
