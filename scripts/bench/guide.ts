/**
 * Measures how smoothly a guide's animations play on a slow phone:
 *
 *   npx tsx scripts/bench/guide.ts "101 Okey" Pişti
 */
import { pathToFileURL } from 'node:url';
import { PHONE_BROWSER_SETTINGS, Player, prepareBrowserContext } from '../../e2e/player';
import { signIn } from '../../e2e/signIn';
import { startService } from '../../service/app';
import { launchBrowser } from '../browser';
import { exportApp } from '../exportApp';
import { measureBusyMs, measureFrameGaps, printFrameGaps } from './frames';

const CPU_SLOWDOWN = 4;
/** How long to wait before each measurement, so that it doesn't include the first frames of an animation. */
const SETTLE_MS = 1500;
const PLAY_MS = 6000;

/** Plays every step of the guides to the given games, and prints how many frames were late. */
export async function benchmarkGuides(names: readonly string[]) {
  const service = await startService({ webFolder: await exportApp('web'), port: 0, seed: 1 });
  const browser = await launchBrowser();
  try {
    const context = await browser.newContext({ ...PHONE_BROWSER_SETTINGS, deviceScaleFactor: 2 });
    await prepareBrowserContext(context);
    const player = new Player(await context.newPage());
    const { page } = player;
    await page.goto(service.address);
    await signIn(player);
    const session = await context.newCDPSession(page);
    const measure = async (title: string) => {
      await session.send('Emulation.setCPUThrottlingRate', { rate: CPU_SLOWDOWN });
      await page.waitForTimeout(SETTLE_MS);
      let busy = 0;
      const gaps = await measureFrameGaps(page, async () => {
        busy = await measureBusyMs(session, () => page.waitForTimeout(PLAY_MS));
      });
      await session.send('Emulation.setCPUThrottlingRate', { rate: 1 });
      printFrameGaps(`${title}: late frames`, gaps);
      console.log(`${''.padEnd(34)} ${((100 * busy) / PLAY_MS).toFixed(1)} % of the JS thread`);
    };
    for (const name of names) {
      await page.getByRole('button', { name, exact: true }).filter({ visible: true }).first().click();
      await player.tap(`${name} nasıl oynanır`);
      const steps = Number((await page.getByText(/^ADIM 1 \/ /).textContent())?.split('/')[1]);
      // Nothing moves on this page, so if frames are late here, the machine is the reason.
      await player.tap('Puanlar');
      await measure(`${name}, points`);
      await player.tap('Adım adım');
      for (let step = 1; step <= steps; step += 1) {
        await measure(`${name}, step ${step}`);
        if (step < steps) await player.tap('Devam, sonraki adım');
      }
      await player.tap('Geri');
    }
  } finally {
    await browser.close();
    await service.app.close();
  }
}

if (import.meta.url === pathToFileURL(process.argv[1]).href) void benchmarkGuides(process.argv.slice(2));
