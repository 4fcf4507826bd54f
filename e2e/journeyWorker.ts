/** Runs the journeys that `run.ts` sends, one after the other, in its own process with its own browser. */
import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser } from 'playwright-core';
import { launchBrowser } from '../scripts/browser';
import { PROJECT_ROOT } from '../scripts/runProgram';
import type { ServiceSettings } from '../service/settings';
import { type Journeys, JourneyWorld } from './journey';

/**
 * Time limit for a journey. It only has to stop journeys that would never end, so it leaves enough time for a long
 * match on a busy machine.
 */
const TIMEOUT_MS = 300_000;
export const SCREENSHOT_FOLDER = join(PROJECT_ROOT, '.cache', 'journeys');

interface JourneyFile {
  journeys?: Journeys;
  settings?: Partial<ServiceSettings>;
  /**
   * Whether the file's journeys need the production build. All other journeys run on the development build, which also
   * reports mistakes.
   */
  journeysNeedFinalBuild?: boolean;
  /**
   * If not set, returning players' pages stay unpainted. Their endless animations are paused, and music and sounds are
   * turned off in the app's settings.
   */
  journeysNeedAnimations?: boolean;
  /** Titles of journeys to run a second time, with a service that offers no extras. */
  journeysToRepeatWithoutExtras?: readonly string[];
}

export interface JourneyJob {
  name: string;
  webFolder: string;
}

export function findJourneys() {
  return readdirSync(__dirname).flatMap((fileName) => {
    if (fileName === 'run.ts' || !fileName.endsWith('.ts')) return [];
    const file = require(join(__dirname, fileName)) as JourneyFile;
    const { journeys = {}, journeysToRepeatWithoutExtras = [] } = file;
    const subject = fileName.replace('.ts', '');
    const plain = { ...file, settings: { ...file.settings, plain: true } };
    return [
      ...Object.entries(journeys).map(([title, walk]) => ({ name: `${subject}: ${title}`, file, walk })),
      ...journeysToRepeatWithoutExtras.map((title) => ({
        name: `${subject}, plain: ${title}`,
        file: plain,
        walk: journeys[title],
      })),
    ];
  });
}

/** Runs a journey. Returns what went wrong, or an empty string. */
async function runJourney(
  browser: Browser,
  name: string,
  walk: Journeys[string],
  file: JourneyFile,
  webFolder: string,
) {
  const folder = mkdtempSync(join(tmpdir(), 'pavra-journey-'));
  const world = new JourneyWorld(
    browser,
    { plain: Boolean(process.env.PAVRA_PLAIN), ...file.settings, webFolder, dataFile: join(folder, 'state.json') },
    file.journeysNeedAnimations,
  );
  const problems: string[] = [];
  let timer: ReturnType<typeof setTimeout> | undefined;
  try {
    await world.startService();
    const timeout = new Promise<never>((_, reject) => {
      timer = setTimeout(() => reject(new Error(`The journey took longer than ${TIMEOUT_MS / 1000} s`)), TIMEOUT_MS);
    });
    await Promise.race([walk(world), timeout]);
  } catch (error) {
    problems.push((error as Error).stack ?? String(error));
  }
  clearTimeout(timer);
  problems.push(...world.players.flatMap((player) => player.errors.map((error) => `Console error: ${error}`)));
  if (problems.length > 0) problems.push(...(await takeScreenshots(name, world)));
  await world.close().catch((error: Error) => problems.push(`The service did not close: ${error.message}`));
  rmSync(folder, { recursive: true, force: true });
  return problems.join('\n');
}

async function takeScreenshots(name: string, world: JourneyWorld) {
  const screenshots = world.players.map(async ({ page }, index) => {
    const path = join(SCREENSHOT_FOLDER, `${name.replace(/[^\p{L}\d]+/gu, '-')}-${index + 1}.png`);
    // Most journeys leave their pages unpainted, so the screenshot would be empty.
    await page.evaluate(() => document.documentElement.style.setProperty('opacity', '1'));
    await page.screenshot({ path });
    return `Screen of player ${index + 1}: ${path}`;
  });
  return Promise.all(screenshots.map((shot) => shot.catch((error: Error) => `No screenshot: ${error.message}`)));
}

function runJobs() {
  const journeys = findJourneys();
  let browser: Browser | undefined;
  process.on('message', async ({ name, webFolder }: JourneyJob) => {
    if (!browser?.isConnected()) browser = await launchBrowser();
    const { file, walk } = journeys.find((journey) => journey.name === name)!;
    process.send!(await runJourney(browser, name, walk, file, webFolder));
  });
  process.on('disconnect', async () => {
    await browser?.close();
    process.exit();
  });
}

if (require.main === module) runJobs();
