/** Runs the journeys, several at a time: `npx tsx e2e/run.ts [part of a file's or journey's name]`. */
import { type ChildProcess, fork } from 'node:child_process';
import { mkdirSync, rmSync } from 'node:fs';
import { availableParallelism } from 'node:os';
import { join } from 'node:path';
import { ensureBrowser } from '../scripts/browser';
import { exportApp } from '../scripts/exportApp';
import { findJourneys, type JourneyJob, SCREENSHOT_FOLDER } from './journeyWorker';

const WORKER_COUNT = availableParallelism();
/**
 * Files with long journeys, which start first. If they started last, one of them would still be running when all others
 * are done.
 */
const SLOWEST_FILES =
  'batak gece casus pisti okey tables tableVoice tavla connectionLoss ciz matchLife rematch okey101 messages calls'.split(
    ' ',
  );
/**
 * Maximum number of failed journeys that are repeated, one at a time. On a busy machine, journeys can make each other
 * fail, and if the machine stalls, all running ones fail. If even more have failed, there is probably another cause, so
 * none is repeated.
 */
const MAX_RETRIED = Math.max(4, WORKER_COUNT);

async function main() {
  const namePart = process.argv[2] ?? '';
  const queue = findJourneys()
    .filter(({ name }) => name.includes(namePart))
    .sort((one, other) => startIndexOf(one.name) - startIndexOf(other.name));
  if (queue.length === 0) {
    console.error(`No journey has “${namePart}” in its name`);
    process.exitCode = 1;
    return;
  }
  ensureBrowser();
  const builds = {
    dev: queue.some(({ file }) => !file.journeysNeedFinalBuild) ? await exportApp('webDev') : '',
    final: queue.some(({ file }) => file.journeysNeedFinalBuild) ? await exportApp('web') : '',
  };
  rmSync(SCREENSHOT_FOLDER, { recursive: true, force: true });
  mkdirSync(SCREENSHOT_FOLDER, { recursive: true });

  let passed = 0;
  const failed: typeof queue = [];
  const runJourney = async (worker: JourneyWorker, journey: (typeof queue)[number], remark = '') => {
    const { name, file } = journey;
    const startedAt = Date.now();
    const failure = await worker.walk({ name, webFolder: file.journeysNeedFinalBuild ? builds.final : builds.dev });
    const seconds = ((Date.now() - startedAt) / 1000).toFixed(1);
    if (failure) failed.push(journey);
    else passed += 1;
    console.log(`${failure ? '✗' : '✓'} ${name} (${seconds} s${remark})${failure && `\n${failure}`}`);
  };
  const runQueue = async () => {
    const worker = new JourneyWorker();
    for (let next = queue.shift(); next; next = queue.shift()) await runJourney(worker, next);
    worker.dismiss();
  };
  await Promise.all(Array.from({ length: Math.min(WORKER_COUNT, queue.length) }, runQueue));
  if (passed > 0 && failed.length <= MAX_RETRIED) {
    const worker = new JourneyWorker();
    for (const journey of failed.splice(0)) await runJourney(worker, journey, ', alone, at the second attempt');
    worker.dismiss();
  }

  console.log(`${passed} passed, ${failed.length} failed`);
  process.exitCode = failed.length > 0 ? 1 : 0;
}

function startIndexOf(name: string) {
  const index = SLOWEST_FILES.indexOf(name.split(/[,:]/)[0]);
  return index < 0 ? SLOWEST_FILES.length : index;
}

/**
 * Runs journeys in a separate process with its own browser. If journeys shared a process, they would wait for each
 * other.
 */
class JourneyWorker {
  private process?: ChildProcess;

  /** Runs a journey. Returns what went wrong, or an empty string. */
  walk(job: JourneyJob): Promise<string> {
    this.process ??= fork(join(__dirname, 'journeyWorker.ts'));
    const worker = this.process;
    return new Promise((resolve) => {
      const onExit = (code: number | null) => {
        this.process = undefined;
        resolve(`The process exited with code ${code}`);
      };
      worker.once('exit', onExit);
      worker.once('message', (failure: string) => {
        worker.off('exit', onExit);
        resolve(failure);
      });
      worker.send(job);
    });
  }

  dismiss() {
    this.process?.disconnect();
  }
}

void main();
