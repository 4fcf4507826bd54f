import type { Browser, Page } from 'playwright-core';
import { PHONE, Player, preparePages } from '../../e2e/player';
import { signIn } from '../../e2e/signIn';
import { startService } from '../../service/app';
import { launchBrowser } from '../browser';

const RUNS = 7;
const SLOWER = 4;

interface Subject {
  name: string;
  webFolder: string;
  /** Brings a fresh browser to where a player who comes back begins. */
  prepare?: (player: Player) => Promise<void>;
  /** What to tap as soon as it shows. */
  tap: string;
  /** Runs in the page at each frame: whether the tap has changed the picture. */
  answered: () => boolean;
  /** Opens a screen with a tile and answers what to drag. */
  tile?: (player: Player) => Promise<string>;
}

const APP: Omit<Subject, 'webFolder'> = {
  name: 'App',
  prepare: signIn,
  tap: 'Masalar',
  // The red label lights up at once; the screen behind the tab follows on purpose when the movement has ended.
  answered: () => {
    const label = document.querySelector('[aria-label=Masalar] [aria-hidden]');
    if (!label || Number(getComputedStyle(label).opacity) === 0) return false;
    // The tabs take taps while the opening screen still covers them, and that shows nobody an answer.
    const logo = document.querySelector('[aria-label="Pavra Okey"]');
    let cover = Number(logo !== null);
    for (let part = logo; part; part = part.parentElement) cover *= Number(getComputedStyle(part).opacity);
    return cover < 0.5;
  },
};
const EMPTY: Omit<Subject, 'webFolder'> = {
  name: 'Empty app',
  tap: 'Taps: 0',
  answered: () => /Taps: [1-9]/.test(document.body.textContent ?? ''),
  tile: async () => 'Tile',
};

/** Times both apps in turn, so that whatever else the machine does touches both. */
export async function benchPages(app: string, empty: string) {
  const browser = await launchBrowser();
  const subjects = [
    await open(browser, { ...APP, webFolder: app }),
    await open(browser, { ...EMPTY, webFolder: empty }),
  ];
  const times = subjects.map((): number[] => []);
  for (let run = 0; run < RUNS; run += 1) {
    for (const [index, subject] of subjects.entries()) times[index].push(await subject.firstAnswer());
  }
  const [appTime, emptyTime] = times.map(median);
  console.log(
    `${'First answered tap'.padEnd(34)} ${Math.round(appTime)} ms, empty ${Math.round(emptyTime)} ms: ${(appTime / emptyTime).toFixed(2)} times`,
  );
  for (const subject of subjects) await subject.reportDrag();
  for (const subject of subjects) await subject.close();
  await browser.close();
}

const median = (values: number[]) => [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)];

async function open(browser: Browser, subject: Subject) {
  const service = await startService({ webFolder: subject.webFolder, port: 0, seed: 1 });
  const context = await browser.newContext(PHONE);
  await preparePages(context);
  const first = new Player(await context.newPage());
  await first.page.goto(service.address);
  await subject.prepare?.(first);
  await first.page.close();

  const slowPage = async () => {
    const page = await context.newPage();
    const session = await context.newCDPSession(page);
    await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWER });
    return page;
  };

  return {
    /** Milliseconds from opening the page until its first tap has changed the picture. */
    async firstAnswer() {
      const page = await slowPage();
      await page.addInitScript(`(${noteAnswer})(${subject.answered})`);
      await page.goto(service.address, { waitUntil: 'commit' });
      const { x, y } = await firstSight(page, subject.tap);
      // An impatient finger: what lies over the button or is not ready yet swallows the first taps.
      let answer: number | undefined;
      while (answer === undefined) {
        await page.mouse.click(x, y);
        answer = await page.evaluate(() => (window as unknown as Timed).answeredAt);
      }
      await page.close();
      return answer;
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

/** The middle of a button, from the first frame that shows it: a locator looks again only every half a second. */
async function firstSight(page: Page, name: string) {
  const seen = await page.waitForFunction(
    (wanted) => {
      const buttons = [...document.querySelectorAll('[role=button], [role=tab]')];
      const button = buttons.find((one) => (one.getAttribute('aria-label') ?? one.textContent) === wanted);
      const box = button?.getBoundingClientRect();
      return box && box.width > 0 ? { x: box.x + box.width / 2, y: box.y + box.height / 2 } : null;
    },
    name,
    { polling: 'raf' },
  );
  return (await seen.jsonValue())!;
}

interface Timed {
  answeredAt?: number;
}

/** Runs in the page: looks at each frame, since an answer counts when it can be seen. */
function noteAnswer(answered: () => boolean) {
  const look = () => {
    if (document.body && answered()) (window as unknown as Timed).answeredAt = performance.now();
    else requestAnimationFrame(look);
  };
  look();
}

/** Counts the 60ths of a second that passed without a new picture while `work` went on. */
async function framesLost(page: Page, work: () => Promise<unknown>) {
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
  const frames = Math.round((times[times.length - 1] - times[0]) / (1000 / 60));
  return { frames, lost: Math.max(0, frames - (times.length - 1)) };
}
