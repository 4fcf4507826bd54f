/*
 * Runs the real entry point as a child process and checks what can't be seen from inside it: the
 * exit code, what it prints, and whether it survives failing writes and closed pipes. Each test
 * gets its own temporary folder and service. Requests need `waitForAddress` first, because the
 * port is known only from the output.
 */
import { type ChildProcess, execFile } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdirSync, mkdtempSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { getEarlierBuildsFolder } from './settings';

// These tests start the service in a separate process. Some keep it from writing, by putting a file where it needs a
// folder.

let folder: string;
let service: ChildProcess;
let ended: Promise<unknown[]>;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'main-'));
  // Port 0 lets the system choose a free port.
  const args = ['--port', '0', '--data-file', join(folder, 'state.json'), '--web-folder', join(folder, 'web')];
  service = execFile(process.execPath, ['--import', 'tsx', 'service/main.ts', ...args], { cwd: join(__dirname, '..') });
  // Listen right away, because `once` misses an earlier exit. The promise keeps its result for
  // both the test and `afterEach`.
  ended = once(service, 'exit');
});
afterEach(async () => {
  service.kill('SIGKILL');
  // The process must be gone before its folder is deleted, or it could still write there.
  await ended;
  rmSync(folder, { recursive: true });
});

async function waitForAddress() {
  const [output] = await once(service.stdout!, 'data');
  return output.split(': ')[1].trim();
}

const blockWrites = () => {
  const lists = join(folder, 'state.json.lists');
  if (existsSync(lists)) renameSync(lists, `${lists}.away`);
  writeFileSync(lists, '');
};

test("a service that can't write exits at its start with the reason", async () => {
  blockWrites();
  const [output] = await once(service.stderr!, 'data');
  expect(output).toContain('EEXIST');
  // Exit code 1 and no signal: the service ended by itself.
  expect(await ended).toEqual([1, null]);
});

test('the service keeps running after its output streams are closed', async () => {
  const address = await waitForAddress();
  // Closing the reading ends makes the service's later writes to its output fail.
  service.stdout!.destroy();
  service.stderr!.destroy();
  blockWrites();
  const answers: number[] = [];
  // Failed output is reported with a delay, so a single answer wouldn't prove that the service
  // survives.
  for (let attempt = 0; attempt < 3; attempt += 1) {
    answers.push((await fetch(`${address}/v1/auth/guest`, { method: 'POST' })).status);
  }
  expect(answers).toEqual([500, 500, 500]);
  expect((await fetch(`${address}/v1/config`)).status).toBe(200);
});

test('pages of an earlier build still get their files, and new pages get the latest build', async () => {
  const address = await waitForAddress();
  const web = join(folder, 'web');
  for (const [script, build] of Object.entries({ 'new.js': web, 'old.js': getEarlierBuildsFolder(web) })) {
    mkdirSync(join(build, '_expo/static'), { recursive: true });
    // Each file contains its build's script name, so the answer shows which build it came from.
    for (const file of ['index.html', `_expo/static/${script}`]) writeFileSync(join(build, file), script);
  }
  const read = async (path: string) => {
    const answer = await fetch(address + path);
    return [answer.status, answer.headers.get('cache-control'), await answer.text()];
  };
  expect(await read('/')).toEqual([200, 'no-cache', 'new.js']);
  expect(await read('/_expo/static/old.js')).toEqual([200, expect.stringContaining('immutable'), 'old.js']);
  expect(await read('/_expo/static/none.js')).toEqual([404, null, expect.anything()]);
});
