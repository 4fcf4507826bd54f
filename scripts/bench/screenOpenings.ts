import { PHONE_BROWSER_SETTINGS, Player, prepareBrowserContext } from '../../e2e/player';
import { passAgeGate } from '../../e2e/signIn';
import { startService } from '../../service/app';
import { launchBrowser } from '../browser';

/** Prints how long preloaded screens take to open for the first time, with the processor at full speed. */
export async function benchmarkScreenOpenings(webFolder: string) {
  const service = await startService({ webFolder, port: 0, seed: 1 });
  const browser = await launchBrowser();
  const context = await browser.newContext(PHONE_BROWSER_SETTINGS);
  await prepareBrowserContext(context);
  const player = new Player(await context.newPage());
  await player.page.goto(service.address);
  const { page } = player;

  /** Prints the milliseconds from lifting the finger to the first frame with `text`. */
  const measureOpening = async (name: string, button: string, text: string) => {
    const locator = player.find(button);
    await locator.scrollIntoViewIfNeeded();
    const box = (await locator.boundingBox())!;
    await page.evaluate(watchFor, text);
    await player.tap({ x: box.x + box.width / 2, y: box.y + box.height / 2 });
    const shownAfter = await page.evaluate(() => (window as unknown as Watched).shownAfter);
    console.log(`${name.padEnd(34)} ${Math.round(shownAfter)} ms`);
  };

  // Wait until the app has loaded the next screens in the background.
  await player.see('Tanıtımı atla');
  await page.waitForTimeout(4000);
  await measureOpening('From the intro to the sign-in', 'Tanıtımı atla', 'Misafir olarak devam et');
  await page.waitForTimeout(1000);
  await measureOpening('A guest signs in', 'Misafir olarak devam et', 'Doğum tarihi');
  await passAgeGate(player);
  await player.tap('Kız');
  await player.tap('İl seç');
  await player.tap('Ankara');
  await player.tap('Devam');
  await player.see('Masalar');
  await page.waitForTimeout(8000);
  await measureOpening('Tables', 'Masalar', 'Yeni Masa Aç');
  await page.waitForTimeout(1000);
  await measureOpening('A new table', 'Yeni Masa Aç', 'Hangi oyun?');
  await page.waitForTimeout(1000);
  await measureOpening('Its lobby, including the service', 'Masa Aç', 'Hazırım');
  await browser.close();
  await service.app.close();
}

interface Watched {
  shownAfter: Promise<number>;
}

/** Runs in the page. Measures the time from the next lifted finger until `text` is visible. */
function watchFor(text: string) {
  let liftedAt = 0;
  addEventListener('pointerup', () => (liftedAt = performance.now()), { once: true, capture: true });
  const isShown = (element: Element) =>
    element.childElementCount === 0 &&
    element.textContent === text &&
    element.checkVisibility({ opacityProperty: true }) &&
    element.getBoundingClientRect().width > 0;
  (window as unknown as Watched).shownAfter = new Promise((resolve) => {
    const checkFrame = () => {
      if (liftedAt > 0 && [...document.querySelectorAll('#root *')].some(isShown))
        resolve(performance.now() - liftedAt);
      else requestAnimationFrame(checkFrame);
    };
    checkFrame();
  });
}
