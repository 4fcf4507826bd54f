/** Runs the journeys, several at a time: `npx tsx e2e/run.ts [part of a file's or journey's name]`. */
import { mkdirSync, mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser } from 'playwright-core';
import { ensureBrowser, launchBrowser } from '../scripts/browser';
import { exportApp } from '../scripts/exportApp';
import { root } from '../scripts/run';
import type { Settings } from '../service/settings';
import { type Journeys, World } from './journey';

const AT_ONCE = 4;
const LONGEST_MS = 180_000;
/** So many are walked again alone: on a busy machine a journey may lose to its neighbours. More than these are broken. */
const SECOND_WALKS = 4;
const pictures = join(root, '.cache', 'journeys');

interface JourneyFile {
  journeys?: Journeys;
  settings?: Partial<Settings>;
  /** Runs on the build that players get, not on the one that also tells of mistakes. */
  finalBuild?: boolean;
}

async function main() {
  const wanted = process.argv[2] ?? '';
  const waiting = findJourneys().filter(({ name }) => name.includes(wanted));
  ensureBrowser();
  const builds = {
    dev: waiting.some(({ file }) => !file.finalBuild) ? await exportApp('webDev') : '',
    final: waiting.some(({ file }) => file.finalBuild) ? await exportApp('web') : '',
  };
  rmSync(pictures, { recursive: true, force: true });
  mkdirSync(pictures, { recursive: true });

  const browser = await launchBrowser();
  let passed = 0;
  const failed: typeof waiting = [];
  const walkNext = async (journey: (typeof waiting)[number], mark: string) => {
    const { name, file, walk } = journey;
    const webFolder = file.finalBuild ? builds.final : builds.dev;
    const failure = await walkOnce(browser, name, walk, { ...file.settings, webFolder });
    if (failure) failed.push(journey);
    else passed += 1;
    console.log(failure ? `✗ ${name}\n${failure}` : `✓ ${name}${mark}`);
  };
  const runner = async () => {
    for (let next = waiting.shift(); next; next = waiting.shift()) await walkNext(next, '');
  };
  await Promise.all(Array.from({ length: AT_ONCE }, runner));
  if (passed > 0 && failed.length <= SECOND_WALKS) {
    for (const journey of failed.splice(0)) await walkNext(journey, ' (alone, at the second attempt)');
  }
  await browser.close();

  console.log(`${passed} passed, ${failed.length} failed`);
  process.exit(failed.length > 0 ? 1 : 0);
}

function findJourneys() {
  return readdirSync(__dirname).flatMap((fileName) => {
    if (fileName === 'run.ts' || !fileName.endsWith('.ts')) return [];
    const file = require(join(__dirname, fileName)) as JourneyFile;
    return Object.entries(file.journeys ?? {}).map(([title, walk]) => ({
      name: `${fileName.replace('.ts', '')}: ${title}`,
      file,
      walk,
    }));
  });
}

/** Answers what went wrong, or nothing. */
async function walkOnce(browser: Browser, name: string, walk: Journeys[string], settings: Partial<Settings>) {
  const folder = mkdtempSync(join(tmpdir(), 'pavra-journey-'));
  const world = new World(browser, { ...settings, dataFile: join(folder, 'state.json') });
  const wrong: string[] = [];
  let alarm: ReturnType<typeof setTimeout> | undefined;
  try {
    await world.startService();
    const tooLong = new Promise<never>((_, reject) => {
      alarm = setTimeout(() => reject(new Error(`It took longer than ${LONGEST_MS / 1000} s`)), LONGEST_MS);
    });
    await Promise.race([walk(world), tooLong]);
  } catch (error) {
    wrong.push((error as Error).stack ?? String(error));
  }
  clearTimeout(alarm);
  wrong.push(...world.players.flatMap((player) => player.errors.map((error) => `On the console: ${error}`)));
  if (wrong.length > 0) wrong.push(...(await photograph(name, world)));
  await world.close().catch((error: Error) => wrong.push(`The service did not close: ${error.message}`));
  rmSync(folder, { recursive: true, force: true });
  return wrong.join('\n');
}

async function photograph(name: string, world: World) {
  const shots = world.players.map(async ({ page }, index) => {
    const path = join(pictures, `${name.replace(/[^\p{L}\d]+/gu, '-')}-${index + 1}.png`);
    await page.screenshot({ path });
    return `Screen of player ${index + 1}: ${path}`;
  });
  return Promise.all(shots.map((shot) => shot.catch((error: Error) => `No picture: ${error.message}`)));
}

void main();
