/**
 * Runs every check that a change must pass. `npm test -- lint journeys` runs only the named steps. The last line of
 * output counts unit tests and journeys. A failed step without tests counts as one failure.
 */
import { ensureBrowser } from './browser';
import { exportApp } from './exportApp';
import { checkPrebuild } from './prebuild';
import { run } from './run';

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

/** If more tests than this fail, it isn't by chance. */
const SECOND_ATTEMPTS = 4;

const chosen = process.argv.slice(2);
const total = { passed: 0, failed: 0 };

async function main() {
  const unknown = chosen.filter((name) => !STEPS.some((step) => step === name));
  if (unknown.length > 0) {
    console.error(`There is no step called ${unknown.join(', ')}. The steps are ${STEPS.join(', ')}`);
    process.exitCode = 1;
    return;
  }
  if (chosen.length === 0 || chosen.includes('journeys')) ensureBrowser();

  await Promise.all([
    step('types', () => check(typesOf('tsconfig.json'), typesOf('tsconfig.node.json'))),
    step('lint', () => check(run('biome', ['check', '--error-on-warnings', '--max-diagnostics=50']))),
  ]);
  const web = webBundles();
  const phone = web.then(android);
  const [bundled] = await Promise.all([web, step('unit', unitTests)]);
  await Promise.all([bundled && step('journeys', () => tests(run('tsx', ['e2e/run.ts']))), phone]);

  console.log(`${total.passed} passed, ${total.failed} failed`);
  if (total.failed > 0) process.exitCode = 1;
}

/**
 * Runs the unit tests. The bundles are built at the same time, so tests that fail run once more alone. If they pass
 * then, the first failure is still printed, as it may be a rare bug.
 */
async function unitTests(): Promise<Outcome> {
  const first = await tests(run('jest', ['--ci', '--maxWorkers=50%']));
  if (first.failed === 0) return { ...first, output: '' };
  if (first.failed > SECOND_ATTEMPTS) return first;
  const second = await tests(run('jest', ['--ci', '--onlyFailures', '--maxWorkers=1']));
  if (second.failed > 0) return first;
  return {
    passed: first.passed + first.failed,
    failed: 0,
    output: `Passed only at the second attempt:\n${first.output}`,
  };
}

/**
 * Builds the web bundles one after the other, and the Android bundle follows them: each keeps several cores busy, and
 * the unit tests run at the same time.
 */
async function webBundles() {
  const dev = await step('web-dev-bundle', () => check(exportApp('webDev')));
  const web = await step('web-bundle', () => check(exportApp('web')));
  return dev && web;
}

async function android() {
  await step('android-bundle', () => check(exportApp('android')));
  await step('prebuild', () => check(checkPrebuild({ withAccounts: false })));
  await step('prebuild-accounts', () => check(checkPrebuild({ withAccounts: true })));
}

/**
 * Runs a step and prints its result and its output, which is empty for most steps that pass. Returns whether it passed.
 */
async function step(name: (typeof STEPS)[number], attempt: () => Promise<Outcome>) {
  if (chosen.length > 0 && !chosen.includes(name)) return true;
  const started = Date.now();
  const { passed, failed, output } = await attempt();
  total.passed += passed;
  total.failed += failed;
  const seconds = ((Date.now() - started) / 1000).toFixed(1);
  const tests = passed > 0 ? `, ${passed} tests passed` : '';
  console.log(`${failed > 0 ? '✗' : '✓'} ${name} (${seconds} s${tests})${output && `\n${output}\n`}`);
  return failed === 0;
}

const typesOf = (project: string) => run('tsc', ['--noEmit', '-p', project]);

/** Runs a check that may have several parts, and reports all that fail. */
async function check(...parts: Promise<unknown>[]): Promise<Outcome> {
  const ended = await Promise.allSettled(parts);
  const failures = ended.flatMap((part) => (part.status === 'rejected' ? [(part.reason as Error).message] : []));
  return { passed: 0, failed: failures.length > 0 ? 1 : 0, output: failures.join('\n') };
}

/** Counts the tests from the summary line of Jest or of the journeys. */
async function tests(work: Promise<string>): Promise<Outcome> {
  let ended = true;
  const output = await work.catch((error: Error) => {
    ended = false;
    return error.message;
  });
  const line = /^(?:Tests: .*|\d+ passed, \d+ failed)$/m.exec(output)?.[0] ?? '';
  const count = (word: string) => Number(new RegExp(`(\\d+) ${word}`).exec(line)?.[1] ?? 0);
  const passed = count('passed');
  // A suite that fails to load counts no tests, and a run without any tests proves nothing.
  const failed = Math.max(count('failed'), ended && passed > 0 ? 0 : 1);
  return { passed, failed, output: output.replace(/^(?:PASS .*|\d+ passed, \d+ failed)\n?/gm, '') };
}

void main();
