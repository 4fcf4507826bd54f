import { pathToFileURL } from 'node:url';
import type { BrowserContext, CDPSession, Page } from 'playwright-core';
import { PHONE_BROWSER_SETTINGS, Player, prepareBrowserContext } from '../../e2e/player';
import { signIn } from '../../e2e/signIn';
import { startService } from '../../service/app';
import { launchBrowser } from '../browser';
import { exportApp } from '../exportApp';
import { measureBusyMs, measureFrameGaps, printFrameGaps } from './frames';

const CPU_SLOWDOWN = 4;
const SWIPE_COUNT = 10;
const SWIPE_MS = 160;
/** Time between two swipes, in which the carousel glides on and the thumb returns to where it started. */
const PAUSE_MS = 700;
const IDLE_MS = 60_000;

/** Swipes through the games on the stage, then leaves it idle, and prints the cost of each. */
export async function benchHomeStage(idleMs = IDLE_MS) {
  const service = await startService({
    webFolder: await exportApp('web'),
    port: 0,
    seed: 1,
    residents: 60,
    pace: 1,
  });
  const browser = await launchBrowser();
  try {
    const context = await browser.newContext({ ...PHONE_BROWSER_SETTINGS, deviceScaleFactor: 2 });
    await prepareBrowserContext(context);
    const player = new Player(await context.newPage());
    const { page } = player;
    await page.goto(service.address);
    await signIn(player);
    await player.see('Hemen Oyna');
    const session = await context.newCDPSession(page);
    await benchEmptyPage(context);
    await page.bringToFront();
    // Wait until the app has built its other tabs. It does that once it is idle.
    await page.waitForTimeout(12_000);

    await session.send('Emulation.setCPUThrottlingRate', { rate: CPU_SLOWDOWN });
    await page.waitForTimeout(1000);
    printFrameGaps('Stage: late frames in ten swipes', await measureFrameGaps(page, () => swipeThrough(page, session)));

    await session.send('Emulation.setCPUThrottlingRate', { rate: 1 });
    await page.waitForTimeout(2000);
    const busyFraction = (await measureBusyMs(session, () => page.waitForTimeout(idleMs))) / idleMs;
    console.log(`${'Idle stage, not slowed down'.padEnd(34)} ${(100 * busyFraction).toFixed(1)} % of the JS thread`);
  } finally {
    await browser.close();
    await service.app.close();
  }
}

/**
 * Makes the same swipes on an empty page with one moving view. Frames that are late there are the fault of the machine,
 * not of the app.
 */
async function benchEmptyPage(context: BrowserContext) {
  const page = await context.newPage();
  await page.setContent(`<style>
    @keyframes sway { to { transform: translateX(200px) } }
    div { width: 100px; height: 100px; background: red; animation: sway 1s infinite alternate }
  </style><div></div>`);
  const session = await context.newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: CPU_SLOWDOWN });
  printFrameGaps('Empty page: late frames', await measureFrameGaps(page, () => swipeThrough(page, session)));
  await page.close();
}

/** Swipes to the left repeatedly. Like a real thumb, it doesn't wait until the page has handled each touch. */
async function swipeThrough(page: Page, session: CDPSession) {
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', x?: number) =>
    void session.send('Input.dispatchTouchEvent', { type, touchPoints: x === undefined ? [] : [{ x, y: 240 }] });
  for (let i = 0; i < SWIPE_COUNT; i += 1) {
    touch('touchStart', 250);
    const startedAt = performance.now();
    for (let fraction = 0; fraction < 1; ) {
      fraction = Math.min(1, (performance.now() - startedAt) / SWIPE_MS);
      touch('touchMove', 250 - 160 * fraction);
      await new Promise((next) => setTimeout(next, 8));
    }
    touch('touchEnd');
    await page.waitForTimeout(PAUSE_MS);
  }
}

if (import.meta.url === pathToFileURL(process.argv[1]).href) void benchHomeStage(Number(process.argv[2]) || undefined);
