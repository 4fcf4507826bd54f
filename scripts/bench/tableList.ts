import { pathToFileURL } from 'node:url';
import type { Page } from 'playwright-core';
import { PHONE_BROWSER_SETTINGS, Player, prepareBrowserContext } from '../../e2e/player';
import { signIn } from '../../e2e/signIn';
import { startService } from '../../service/app';
import { launchBrowser } from '../browser';
import { exportApp } from '../exportApp';
import { benchmarkSwipes } from './swipes';

const CPU_SLOWDOWN = 4;
/** The service starts with one open table for every four residents, so there are 300 at first. */
const RESIDENT_COUNT = 1200;

/** Scrolls through a long list of tables while tables open and close, and prints how regular the frames were. */
export async function benchmarkTableList() {
  const webFolder = await exportApp('web');
  const service = await startService({ webFolder, port: 0, seed: 1, residents: RESIDENT_COUNT, pace: 1 });
  const browser = await launchBrowser();
  try {
    const context = await browser.newContext({ ...PHONE_BROWSER_SETTINGS, deviceScaleFactor: 2 });
    await prepareBrowserContext(context);
    const player = new Player(await context.newPage());
    const { page } = player;
    await page.goto(service.address);
    await signIn(player);
    await player.tap('Masalar');
    await player.see(/ • \d{3} masa/);
    const session = await context.newCDPSession(page);
    await session.send('Emulation.setCPUThrottlingRate', { rate: CPU_SLOWDOWN });
    await page.waitForTimeout(2000);

    const blank = await largestBlank(page, () => benchmarkSwipes('300 tables', page, 'down'));
    console.log(`${'300 tables: largest blank area'.padEnd(34)} ${Math.round(blank)} points`);
  } finally {
    await browser.close();
    await service.app.close();
  }
}

/** Returns the height, in points, of the largest blank area in the list where rows were missing. */
async function largestBlank(page: Page, work: () => Promise<unknown>): Promise<number> {
  await page.evaluate(() => {
    const list = [...document.querySelectorAll('div')].find(
      (box) => box.scrollHeight > 10_000 && getComputedStyle(box).overflowY === 'auto',
    );
    if (!list) throw new Error('The list of tables is missing');
    const watched = window as unknown as { blank: number };
    watched.blank = 0;
    const checkFrame = () => {
      const { top, bottom } = list.getBoundingClientRect();
      const joinButtons = [...list.querySelectorAll('[aria-label*=" masasına katıl"]')];
      // The rest of a row and the gap to the next one take up at most 90 points above the button, and 30 below.
      const blankAbove = list.scrollTop > 600 ? joinButtons[0].getBoundingClientRect().top - 90 - top : 0;
      const blankBelow = bottom - joinButtons[joinButtons.length - 1].getBoundingClientRect().bottom - 30;
      watched.blank = Math.max(watched.blank, blankAbove, blankBelow);
      requestAnimationFrame(checkFrame);
    };
    checkFrame();
  });
  await work();
  return page.evaluate(() => (window as unknown as { blank: number }).blank);
}

if (import.meta.url === pathToFileURL(process.argv[1]).href) void benchmarkTableList();
