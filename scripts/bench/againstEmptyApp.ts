import type { Browser, Page } from 'playwright-core';
import { PHONE_BROWSER_SETTINGS, Player, prepareBrowserContext } from '../../e2e/player';
import { signIn } from '../../e2e/signIn';
import { startService } from '../../service/app';
import { launchBrowser } from '../browser';

const RUN_COUNT = 7;
const CPU_SLOWDOWN = 4;

interface Subject {
  name: string;
  webFolder: string;
  /** Brings a new browser to the point where a returning player starts. */
  prepare?: (player: Player) => Promise<void>;
  /** Label of the button to tap as soon as it appears. */
  tap: string;
  /** Runs in the page on each frame. Returns whether the tap has had a visible effect. */
  hasAnswered: () => boolean;
  /** Returns the label of a tile to drag. If omitted, no drag is measured. */
  tile?: (player: Player) => Promise<string>;
}

const APP: Omit<Subject, 'webFolder'> = {
  name: 'App',
  prepare: signIn,
  tap: 'Masalar',
  // The tab's label turns red before its screen appears.
  hasAnswered: () => {
    const label = document.querySelector('[aria-label=Masalar] [aria-hidden]');
    if (!label || Number(getComputedStyle(label).opacity) === 0) return false;
    // The tabs accept taps as soon as the opening screen begins to fade, but at first it still hides the effect.
    const logo = document.querySelector('[aria-label="Pavra Okey"]');
    let cover = Number(logo !== null);
    for (let element = logo; element; element = element.parentElement)
      cover *= Number(getComputedStyle(element).opacity);
    return cover < 0.5;
  },
};
const EMPTY: Omit<Subject, 'webFolder'> = {
  name: 'Empty app',
  tap: 'Taps: 0',
  hasAnswered: () => /Taps: [1-9]/.test(document.body.textContent ?? ''),
  tile: async () => 'Tile',
};

/**
 * Prints how soon the app responds after it is opened, compared with the empty app. Measures the two alternately, so
 * that other load on the machine affects both. Also prints how many frames the empty app loses in a drag.
 */
export async function benchmarkAgainstEmptyApp(app: string, empty: string) {
  const browser = await launchBrowser();
  const subjects = [
    await open(browser, { ...APP, webFolder: app }),
    await open(browser, { ...EMPTY, webFolder: empty }),
  ];
  const times = subjects.map((): number[] => []);
  for (let run = 0; run < RUN_COUNT; run += 1) {
    for (const [index, subject] of subjects.entries()) times[index].push(await subject.firstAnswer());
  }
  const [appTime, emptyTime] = times.map(median);
  console.log(
    `${'First tap with a visible effect'.padEnd(34)} ${Math.round(appTime)} ms, empty ${Math.round(emptyTime)} ms: ${(appTime / emptyTime).toFixed(2)} times`,
  );
  for (const subject of subjects) await subject.reportDrag();
  for (const subject of subjects) await subject.close();
  await browser.close();
}

const median = (values: number[]) => [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)];

async function open(browser: Browser, subject: Subject) {
  const service = await startService({ webFolder: subject.webFolder, port: 0, seed: 1 });
  const context = await browser.newContext(PHONE_BROWSER_SETTINGS);
  await prepareBrowserContext(context);
  const first = new Player(await context.newPage());
  await first.page.goto(service.address);
  await subject.prepare?.(first);
  await first.page.close();

  const slowPage = async () => {
    const page = await context.newPage();
    const session = await context.newCDPSession(page);
    await session.send('Emulation.setCPUThrottlingRate', { rate: CPU_SLOWDOWN });
    return page;
  };

  return {
    /** Returns the milliseconds from opening the page until a tap has a visible effect. */
    async firstAnswer() {
      const page = await slowPage();
      await page.addInitScript(`(${recordAnswerTime})(${subject.hasAnswered})`);
      await page.goto(service.address, { waitUntil: 'commit' });
      const { x, y } = await waitForButton(page, subject.tap);
      // Tap like an impatient player: the first taps are lost if something covers the button or it isn't ready.
      let answeredAt: number | undefined;
      while (answeredAt === undefined) {
        await page.mouse.click(x, y);
        answeredAt = await page.evaluate(() => (window as unknown as Timed).answeredAt);
      }
      await page.close();
      return answeredAt;
    },
    async reportDrag() {
      if (!subject.tile) return;
      const player = new Player(await slowPage());
      await player.page.goto(service.address);
      const tile = await subject.tile(player);
      await player.see(tile);
      const { lost, frames } = await framesLost(player.page, () =>
        player.drag(tile, { x: 300, y: 500 }, { steps: 120 }),
      );
      console.log(`${`${subject.name}: frames lost in a drag`.padEnd(34)} ${lost} of ${frames}`);
      await player.page.close();
    },
    async close() {
      await context.close();
      await service.app.close();
    },
  };
}

/**
 * Waits for the first frame with the button, and returns the button's centre. Playwright's locators may notice the
 * button later, because after a few checks they check only every half second.
 */
async function waitForButton(page: Page, name: string) {
  const centre = await page.waitForFunction(
    (label) => {
      const buttons = [...document.querySelectorAll('[role=button], [role=tab]')];
      const button = buttons.find((one) => (one.getAttribute('aria-label') ?? one.textContent) === label);
      const box = button?.getBoundingClientRect();
      return box && box.width > 0 ? { x: box.x + box.width / 2, y: box.y + box.height / 2 } : null;
    },
    name,
    { polling: 'raf' },
  );
  return (await centre.jsonValue())!;
}

interface Timed {
  answeredAt?: number;
}

/** Runs in the page. Records the time of the first frame that shows a tap's effect. */
function recordAnswerTime(hasAnswered: () => boolean) {
  const checkFrame = () => {
    if (document.body && hasAnswered()) (window as unknown as Timed).answeredAt = performance.now();
    else requestAnimationFrame(checkFrame);
  };
  checkFrame();
}

/** Counts the 60ths of a second without a new frame during `work`. */
async function framesLost(page: Page, work: () => Promise<unknown>) {
  await page.evaluate(() => {
    const times: number[] = [];
    const recordFrame = (time: number) => {
      times.push(time);
      requestAnimationFrame(recordFrame);
    };
    requestAnimationFrame(recordFrame);
    (window as unknown as { frameTimes: number[] }).frameTimes = times;
  });
  await work();
  const times = await page.evaluate(() => (window as unknown as { frameTimes: number[] }).frameTimes);
  const frames = Math.round((times[times.length - 1] - times[0]) / (1000 / 60));
  return { frames, lost: Math.max(0, frames - (times.length - 1)) };
}
