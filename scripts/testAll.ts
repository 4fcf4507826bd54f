/**
 * Runs every check that a change must pass. `npm test -- lint journeys` runs only the named steps. The last line of
 * output counts unit tests and journeys. A failed step without tests counts as one failure.
 */
import { ensureBrowser } from './browser';
import { exportApp } from './exportApp';
import { checkPrebuild } from './prebuild';
import { runProgram } from './runProgram';

interface Outcome {
  passed: number;
  failed: number;
  output: string;
}

const STEPS = [
  'types',
  'lint',
  'unit',
  'web-dev-bundle',
  'web-bundle',
  'journeys',
  'android-bundle',
  'prebuild',
  'prebuild-accounts',
] as const;

/** Maximum number of failed unit tests that run once more. If more have failed, it is hardly by chance. */
const MAX_RETRIED_TESTS = 4;

const chosenSteps = process.argv.slice(2);
const total = { passed: 0, failed: 0 };

async function main() {
  const unknown = chosenSteps.filter((name) => !STEPS.some((step) => step === name));
  if (unknown.length > 0) {
    console.error(`There is no step called ${unknown.join(', ')}. The steps are ${STEPS.join(', ')}`);
    process.exitCode = 1;
    return;
  }
  if (chosenSteps.length === 0 || chosenSteps.includes('journeys')) ensureBrowser();

  await Promise.all([
    runStep('types', () => check(checkTypes('tsconfig.json'), checkTypes('tsconfig.node.json'))),
    runStep('lint', () => check(runProgram('biome', ['check', '--error-on-warnings', '--max-diagnostics=50']))),
  ]);
  const webBundles = buildWebBundles();
  const androidChecks = webBundles.then(checkAndroid);
  const [hasBundles] = await Promise.all([webBundles, runStep('unit', unitTests)]);
  await Promise.all([
    hasBundles && runStep('journeys', () => countTests(runProgram('tsx', ['e2e/run.ts']))),
    androidChecks,
  ]);

  console.log(`${total.passed} passed, ${total.failed} failed`);
  if (total.failed > 0) process.exitCode = 1;
}

/**
 * Runs the unit tests. Some may fail because the bundles are built at the same time, so a few failed tests run once
 * more, one file after the other. If they pass then, the first failure is still printed, because it may be a rare bug.
 */
async function unitTests(): Promise<Outcome> {
  const first = await countTests(runProgram('jest', ['--ci', '--maxWorkers=50%']));
  if (first.failed === 0) return { ...first, output: '' };
  if (first.failed > MAX_RETRIED_TESTS) return first;
  const second = await countTests(runProgram('jest', ['--ci', '--onlyFailures', '--maxWorkers=1']));
  if (second.failed > 0) return first;
  return {
    passed: first.passed + first.failed,
    failed: 0,
    output: `Passed only at the second attempt:\n${first.output}`,
  };
}

/**
 * Builds the web bundles one after the other, because each build keeps several cores busy and the unit tests run at the
 * same time. For the same reason, the Android bundle is built after them.
 */
async function buildWebBundles() {
  const dev = await runStep('web-dev-bundle', () => check(exportApp('webDev')));
  const web = await runStep('web-bundle', () => check(exportApp('web')));
  return dev && web;
}

async function checkAndroid() {
  await runStep('android-bundle', () => check(exportApp('android')));
  await runStep('prebuild', () => check(checkPrebuild({ withAccounts: false })));
  await runStep('prebuild-accounts', () => check(checkPrebuild({ withAccounts: true })));
}

/**
 * Runs a step and prints its result and its output, which is empty for most steps that pass. Returns false if it
 * failed.
 */
async function runStep(name: (typeof STEPS)[number], perform: () => Promise<Outcome>) {
  if (chosenSteps.length > 0 && !chosenSteps.includes(name)) return true;
  const started = Date.now();
  const { passed, failed, output } = await perform();
  total.passed += passed;
  total.failed += failed;
  const seconds = ((Date.now() - started) / 1000).toFixed(1);
  const tests = passed > 0 ? `, ${passed} tests passed` : '';
  console.log(`${failed > 0 ? '✗' : '✓'} ${name} (${seconds} s${tests})${output && `\n${output}\n`}`);
  return failed === 0;
}

const checkTypes = (project: string) => runProgram('tsc', ['--noEmit', '-p', project]);

/** Runs a check that may have several parts, and reports all that fail. */
async function check(...checks: Promise<unknown>[]): Promise<Outcome> {
  const results = await Promise.allSettled(checks);
  const failures = results.flatMap((part) => (part.status === 'rejected' ? [(part.reason as Error).message] : []));
  return { passed: 0, failed: failures.length > 0 ? 1 : 0, output: failures.join('\n') };
}

/** Counts the tests from the summary line of Jest or of the journeys. */
async function countTests(work: Promise<string>): Promise<Outcome> {
  let hasSucceeded = true;
  const output = await work.catch((error: Error) => {
    hasSucceeded = false;
    return error.message;
  });
  const summary = /^(?:Tests: .*|\d+ passed, \d+ failed)$/m.exec(output)?.[0] ?? '';
  const count = (word: string) => Number(new RegExp(`(\\d+) ${word}`).exec(summary)?.[1] ?? 0);
  const passed = count('passed');
  // Count at least one failure if the command failed, because a suite that doesn't load isn't in the summary. A run
  // without any tests proves nothing, so it counts as a failure too.
  const failed = Math.max(count('failed'), hasSucceeded && passed > 0 ? 0 : 1);
  return { passed, failed, output: output.replace(/^(?:PASS .*|\d+ passed, \d+ failed)\n?/gm, '') };
}

void main();
