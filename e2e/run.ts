/** Runs the journeys, several at a time: `npx tsx e2e/run.ts [part of a file's or journey's name]`. */
import { type ChildProcess, fork } from 'node:child_process';
import { mkdirSync, rmSync } from 'node:fs';
import { availableParallelism } from 'node:os';
import { join } from 'node:path';
import { ensureBrowser } from '../scripts/browser';
import { exportApp } from '../scripts/exportApp';
import { findJourneys, type JourneyJob, SCREENSHOT_FOLDER } from './journeyWorker';

const AT_ONCE = availableParallelism();
/**
 * Files with the longest journeys. These start first, or one of them would still be running when all others are done.
 */
const LONGEST =
  'batak gece casus pisti okey tables tableVoice tavla line ciz matchLife rematch okey101 messages calls'.split(' ');
/**
 * If at most this many journeys fail, they are repeated one at a time. On a busy machine, journeys can make each other
 * fail, and if the machine stalls, all running ones fail. More failures than this have another cause.
 */
const SECOND_WALKS = Math.max(4, AT_ONCE);

async function main() {
  const wanted = process.argv[2] ?? '';
  const waiting = findJourneys()
    .filter(({ name }) => name.includes(wanted))
    .sort((one, other) => turnOf(one.name) - turnOf(other.name));
  if (waiting.length === 0) {
    console.error(`No journey has “${wanted}” in its name`);
    process.exitCode = 1;
    return;
  }
  ensureBrowser();
  const builds = {
    dev: waiting.some(({ file }) => !file.finalBuild) ? await exportApp('webDev') : '',
    final: waiting.some(({ file }) => file.finalBuild) ? await exportApp('web') : '',
  };
  rmSync(SCREENSHOT_FOLDER, { recursive: true, force: true });
  mkdirSync(SCREENSHOT_FOLDER, { recursive: true });

  let passed = 0;
  const failed: typeof waiting = [];
  const walkNext = async (walker: Walker, journey: (typeof waiting)[number], mark = '') => {
    const { name, file } = journey;
    const started = Date.now();
    const failure = await walker.walk({ name, webFolder: file.finalBuild ? builds.final : builds.dev });
    const seconds = ((Date.now() - started) / 1000).toFixed(1);
    if (failure) failed.push(journey);
    else passed += 1;
    console.log(`${failure ? '✗' : '✓'} ${name} (${seconds} s${mark})${failure && `\n${failure}`}`);
  };
  const runner = async () => {
    const walker = new Walker();
    for (let next = waiting.shift(); next; next = waiting.shift()) await walkNext(walker, next);
    walker.dismiss();
  };
  await Promise.all(Array.from({ length: Math.min(AT_ONCE, waiting.length) }, runner));
  if (passed > 0 && failed.length <= SECOND_WALKS) {
    const walker = new Walker();
    for (const journey of failed.splice(0)) await walkNext(walker, journey, ', alone, at the second attempt');
    walker.dismiss();
  }

  console.log(`${passed} passed, ${failed.length} failed`);
  process.exitCode = failed.length > 0 ? 1 : 0;
}

function turnOf(name: string) {
  const turn = LONGEST.indexOf(name.split(/[,:]/)[0]);
  return turn < 0 ? LONGEST.length : turn;
}

/** Runs journeys in a separate process with its own browser. In a shared one, they would wait for each other. */
class Walker {
  private process?: ChildProcess;

  /** Runs a journey. Returns what went wrong, or an empty string. */
  walk(errand: JourneyJob): Promise<string> {
    this.process ??= fork(join(__dirname, 'journeyWorker.ts'));
    const walker = this.process;
    return new Promise((resolve) => {
      const stopped = (code: number | null) => {
        this.process = undefined;
        resolve(`The process exited with code ${code}`);
      };
      walker.once('exit', stopped);
      walker.once('message', (failure: string) => {
        walker.off('exit', stopped);
        resolve(failure);
      });
      walker.send(errand);
    });
  }

  dismiss() {
    this.process?.disconnect();
  }
}

void main();
