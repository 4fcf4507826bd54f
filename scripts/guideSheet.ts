/**
 * Takes screenshots of the animated scenes in a guide. Each shows a scene's static image, and then the scene paused at
 * several moments of its loop.
 *
 *   npx tsx scripts/guideSheet.ts renk              all scenes at 0, 10, 20 … 90 percent, and the points tab
 *   npx tsx scripts/guideSheet.ts renk 2 --at 12,40,85
 *   npx tsx scripts/guideSheet.ts renk 0            the drawing on the intro sheet; "puan" is the points tab
 *
 * `--scale 0.923` shows them as on a phone that is 360 points wide, and `--out` sets the folder.
 */
import { mkdirSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { prepareBrowserContext } from '../e2e/player';
import { startService } from '../service/app';
import { launchBrowser } from './browser';
import { exportApp } from './exportApp';

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: { at: { type: 'string' }, scale: { type: 'string' }, out: { type: 'string' } },
});

async function main() {
  const [game = 'okey101', step] = positionals;
  const folder = values.out ?? join(tmpdir(), 'pavra-guides');
  mkdirSync(folder, { recursive: true });
  const service = await startService({ webFolder: await exportApp('webDev'), port: 0 });
  const browser = await launchBrowser();
  const context = await browser.newContext({ viewport: { width: 1640, height: 1200 } });
  await prepareBrowserContext(context);
  const page = await context.newPage();
  page.on('console', (message) => {
    if (message.type() === 'error') console.log(`console error: ${message.text()}`);
  });
  page.on('pageerror', (error) => console.log(`page error: ${error.message}`));
  for (const shownStep of step ? [step] : ['0', '1', '2', '3', '4', '5', '6', '7', 'puan']) {
    const query = new URLSearchParams({ game, step: shownStep, ...(values.at && { at: values.at }) });
    if (values.scale) query.set('scale', values.scale);
    await page.goto(`${service.address}/?${shownStep}#gallery&${query}`);
    const sheet = page.getByTestId('guide-sheet');
    await sheet.waitFor();
    await page.waitForTimeout(500);
    const path = join(folder, `${game}-${shownStep}.png`);
    await sheet.screenshot({ path });
    console.log(path);
  }
  await browser.close();
  await service.app.close();
}

main().catch((error: Error) => {
  console.error(error);
  process.exit(1);
});
