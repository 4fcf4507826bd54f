import { pathToFileURL } from 'node:url';
import type { Page } from 'playwright-core';
import { PHONE_BROWSER_SETTINGS, Player, prepareBrowserContext } from '../../e2e/player';
import { signIn } from '../../e2e/signIn';
import { startService } from '../../service/app';
import type { Service } from '../../service/service';
import { launchBrowser } from '../browser';
import { exportApp } from '../exportApp';
import { benchmarkSwipes } from './swipes';

const CPU_SLOWDOWN = 4;
const MESSAGE_COUNT = 1000;
const OPENING_COUNT = 5;
const OLDEST_TEXT = 'Bu en başta yazıldı';
const NEWEST_TEXT = 'Bu da sonuncusu';

/**
 * Opens a chat with a thousand messages and scrolls up through it. Prints how long it took to open, how many frames
 * were late and how large the blank area became.
 */
export async function benchmarkLongChat() {
  const webFolder = await exportApp('web');
  const { app, address } = await startService({ webFolder, port: 0, seed: 1 });
  const browser = await launchBrowser();
  try {
    const players = [];
    for (const account of ['Mert Kaya', 'Elif Yıldız']) {
      const context = await browser.newContext({ ...PHONE_BROWSER_SETTINGS, deviceScaleFactor: 2 });
      await prepareBrowserContext(context);
      const player = new Player(await context.newPage());
      await player.page.goto(address);
      await signIn(player, account);
      players.push(player);
    }
    const [other, player] = players;
    await other.page.close();
    fillChat(app.service);
    const { page } = player;
    await player.tap('Mesajlar');
    await player.see('Mert Kaya');
    // Wait until the app has loaded its other screens in the background.
    await page.waitForTimeout(8000);
    const session = await page.context().newCDPSession(page);
    await session.send('Emulation.setCPUThrottlingRate', { rate: CPU_SLOWDOWN });

    const times: number[] = [];
    for (let opening = 0; opening < OPENING_COUNT; opening += 1) {
      times.push(await openingTime(player));
      if (opening < OPENING_COUNT - 1) await player.tap('Geri');
      await page.waitForTimeout(1500);
    }
    const [first, ...later] = times.map(Math.round);
    console.log(`${'1,000 messages: time to open'.padEnd(34)} ${first} ms, then ${later.join(', ')} ms`);

    const blank = await largestBlank(page, () => benchmarkSwipes('1,000 messages', page, 'up'));
    console.log(`${'1,000 messages: largest blank area'.padEnd(34)} ${Math.round(blank)} points`);
  } finally {
    await browser.close();
    await app.close();
  }
}

const TEXTS = [
  'Selam, nasılsın?',
  'İyiyim, sen?',
  'Akşam masaya gelir misin? 101 kuralım, Zeynep de gelecek galiba.',
  'Tamam',
  'Geçen elde ıstakan çok iyiydi, çifte gidebilirdin bence. Ben olsam okeyi beklemezdim.',
];

function fillChat({ state }: Service) {
  const [mert, elif] = ['Mert Kaya', 'Elif Yıldız'].map(
    (name) => [...state.accounts.values()].find((account) => account.name === name)!.id,
  );
  const start = Date.now() - MESSAGE_COUNT * 60_000;
  const messages = Array.from({ length: MESSAGE_COUNT }, (_, i) => ({
    id: `m${i}`,
    from: i % 3 === 0 ? mert : elif,
    text: i === 0 ? OLDEST_TEXT : i === MESSAGE_COUNT - 1 ? NEWEST_TEXT : TEXTS[i % TEXTS.length],
    type: 'text' as const,
    at: start + i * 60_000,
  }));
  const updatedAt = Date.now();
  state.threads.set('c:long', { id: 'c:long', members: [elif, mert], messages, updatedAt, readAt: {}, hiddenAt: {} });
}

/** Returns the milliseconds from lifting the finger to the first frame with the newest message in the chat. */
async function openingTime(player: Player): Promise<number> {
  const { page } = player;
  const box = (await player.find('Mert Kaya').boundingBox())!;
  await page.evaluate((newest) => {
    let liftedAt = 0;
    addEventListener('pointerup', () => (liftedAt = performance.now()), { once: true, capture: true });
    const isInChat = (element: Element) =>
      element.childElementCount === 0 && element.textContent === newest && element.closest('[aria-label=Sohbet]');
    (window as unknown as Watched).shownAfter = new Promise((resolve) => {
      const checkFrame = () => {
        const isShown = liftedAt > 0 && [...document.querySelectorAll('#root [dir=auto]')].some(isInChat);
        // A change in the DOM is on the display one frame later.
        if (isShown) requestAnimationFrame(() => resolve(performance.now() - liftedAt));
        else requestAnimationFrame(checkFrame);
      };
      checkFrame();
    });
  }, NEWEST_TEXT);
  await page.mouse.click(box.x + box.width / 2, box.y + box.height / 2);
  return page.evaluate(() => (window as unknown as Watched).shownAfter);
}

interface Watched {
  shownAfter: Promise<number>;
  blank: number;
}

/** Returns the height, in points, of the largest blank area at the top of the chat where messages were missing. */
async function largestBlank(page: Page, work: () => Promise<unknown>): Promise<number> {
  await page.evaluate((oldest) => {
    const list = document.querySelector('[aria-label=Sohbet]')!;
    const watched = window as unknown as Watched;
    watched.blank = 0;
    const checkFrame = () => {
      const rows = list.querySelectorAll('[dir=auto]');
      const isAtStart = rows[0].textContent === oldest;
      // Up to 30 points above the first text are the padding of its message and of the list. They don't count as blank.
      const blankHeight = rows[0].getBoundingClientRect().top - list.getBoundingClientRect().top - 30;
      if (!isAtStart) watched.blank = Math.max(watched.blank, blankHeight);
      requestAnimationFrame(checkFrame);
    };
    checkFrame();
  }, OLDEST_TEXT);
  await work();
  const { scrolled, blank } = await page.evaluate(() => ({
    scrolled: Math.abs(document.querySelector('[aria-label=Sohbet]')!.scrollTop),
    blank: (window as unknown as Watched).blank,
  }));
  // A busy machine may drop some swipes. If it has dropped most of them, the figures mean nothing.
  if (scrolled < 3000) throw new Error(`The chat scrolled by only ${Math.round(scrolled)} points`);
  return blank;
}

if (import.meta.url === pathToFileURL(process.argv[1]).href) void benchmarkLongChat();
