/** Takes new screenshots of the app for the README: `npx tsx scripts/readmePictures.ts` */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { JourneyWorld } from '../e2e/journey';
import { PHONE_BROWSER_SETTINGS, type Player } from '../e2e/player';
import { launchBrowser } from './browser';
import { exportApp } from './exportApp';
import { PROJECT_ROOT } from './runProgram';

const FOLDER = join(PROJECT_ROOT, 'docs');
/** Pixels per point. Two are enough for a high-resolution screen, and keep the files small. */
const SCALE = 2;
const QUALITY = 82;
/**
 * Maximum milliseconds to wait for a text. Other players may have to join first, or a whole social game may have to
 * end.
 */
const TIMEOUT_MS = 300_000;

async function main() {
  mkdirSync(FOLDER, { recursive: true });
  const browser = await launchBrowser();
  const settings = { webFolder: await exportApp('web'), residents: 60, pace: 8, countdownMs: 3000 };
  const world = new JourneyWorld(browser, settings, true);
  try {
    await world.startService();
    const player = await world.newMember('Elif Yıldız');
    const { page } = player;
    const openTable = async (...choices: string[]) => {
      for (const label of ['Masalar', 'Yeni Masa Aç', ...choices, 'Masa Aç', 'Hazırım']) await player.tap(label);
    };
    await takeScreenshot(player, 'stage');

    await openTable('Gece Köyü', '6 kişi');
    for (let isWon = false; !isWon; ) {
      await player.see(/^3\/\d kişi oy verdi/, TIMEOUT_MS);
      await takeScreenshot(player, 'village');
      await player.see('Tekrar oyna', TIMEOUT_MS);
      isWon = await player.find('Kazandın!').isVisible();
      if (!isWon) for (const label of ['Tekrar oyna', 'Hazırım']) await player.tap(label);
    }
    await takeScreenshot(player, 'end');
    await player.tap('Çık');

    await openTable('Okey');
    await page.setViewportSize({
      width: PHONE_BROWSER_SETTINGS.viewport.height,
      height: PHONE_BROWSER_SETTINGS.viewport.width,
    });
    await player.see('SIRA SENDE', TIMEOUT_MS);
    await player.tap('SIRALI DİZ');
    await takeScreenshot(player, 'okey');
  } finally {
    await world.close();
    await browser.close();
  }
}

async function takeScreenshot(player: Player, name: string) {
  const { page } = player;
  // Wait until the screen has settled and notices have disappeared.
  await page.waitForTimeout(3000);
  await player.seeNo('şimdi');
  const session = await page.context().newCDPSession(page);
  const clip = { x: 0, y: 0, ...page.viewportSize()!, scale: SCALE };
  const { data } = await session.send('Page.captureScreenshot', { format: 'webp', quality: QUALITY, clip });
  await session.detach();
  const picture = Buffer.from(data, 'base64');
  writeFileSync(join(FOLDER, `${name}.webp`), picture);
  console.log(`${name} ${(picture.length / 1024).toFixed(0)} KB`);
}

void main();
