import { type ChildProcess, execFile } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdtempSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

// What only a process of its own shows. Where a file lies in the place of its folder, the service can't write.

let folder: string;
let service: ChildProcess;
let ended: Promise<unknown[]>;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'main-'));
  const args = ['--import', 'tsx', 'service/main.ts', '--port', '0', '--data-file', join(folder, 'state.json')];
  service = execFile(process.execPath, args, { cwd: join(__dirname, '..') });
  ended = once(service, 'exit');
});
afterEach(async () => {
  service.kill('SIGKILL');
  await ended;
  rmSync(folder, { recursive: true });
});

const blockWrites = () => {
  const lists = join(folder, 'state.json.lists');
  if (existsSync(lists)) renameSync(lists, `${lists}.away`);
  writeFileSync(lists, '');
};

test('a service that can write nothing ends its start and says why', async () => {
  blockWrites();
  const [said] = await once(service.stderr!, 'data');
  expect(said).toContain('EEXIST');
  expect(await ended).toEqual([1, null]);
});

test('lines that nobody can read any more end nothing', async () => {
  const [said] = await once(service.stdout!, 'data');
  const address = said.split(': ')[1].trim();
  service.stdout!.destroy();
  service.stderr!.destroy();
  blockWrites();
  const answers: number[] = [];
  for (let line = 0; line < 3; line += 1) {
    answers.push((await fetch(`${address}/v1/auth/guest`, { method: 'POST' })).status);
  }
  expect(answers).toEqual([500, 500, 500]);
  expect((await fetch(`${address}/v1/config`)).status).toBe(200);
});
