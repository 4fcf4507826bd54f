/*
 * Runs the store against real files in a temporary folder that each test gets anew. Every test
 * ends by opening the file with a fresh `Store`, so it checks what reached the disk and not what
 * the writing store still holds in memory.
 */
import { execFile } from 'node:child_process';
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Store } from './store';

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'store-'));
});
afterEach(() => rmSync(folder, { recursive: true }));

const open = (file: string) => new Store(file, () => ({ chips: new Map<string, number>() }));

test('what was changed while a write ran is written too', async () => {
  const file = join(folder, 'state.json');
  const store = open(file);
  for (let i = 1; i <= 20; i++) {
    store.state.chips.set('Işıl', i);
    store.changed();
    // Not awaited, so the loop goes on while the write begun at 5 is under way. That write has
    // already turned the state into text with 5 in it, and the saves at 10, 15 and 20 join it. The
    // awaited save then finds 5 of 20 changes written and writes again.
    if (i % 5 === 0) void store.save();
  }
  await store.save();
  expect(open(file).state.chips).toEqual(new Map([['Işıl', 20]]));
});

test('what still changes in a service that was stopped does not undo what the next one has written', async () => {
  const file = join(folder, 'state.json');
  const [former, next] = [open(file), open(file)];
  former.changed();
  await former.close();
  next.state.chips.set('Işıl', 2);
  next.changed();
  await next.save();
  // `close()` has marked this store as closed, so this call sets no timer and the save below
  // writes nothing.
  former.changed();
  void former.save();
  // Longer than the 150 ms for which the store gathers changes, so a write that was wrongly
  // scheduled would have happened by now.
  await new Promise((done) => setTimeout(done, 400));
  expect(open(file).state.chips).toEqual(new Map([['Işıl', 2]]));
});

test('a kill at any moment leaves a whole state behind', async () => {
  const file = join(folder, 'state.json');
  // Writes without a pause, the balances always adding up, until it is killed.
  const writer = `
    const { Store } = require('./service/store.ts');
    const store = new Store(${JSON.stringify(file)}, () => ({ chips: new Map() }));
    (async () => {
      for (let i = 0; ; i++) {
        for (let n = 0; n < 20000; n++) store.state.chips.set('p' + n, n % 2 ? i : -i);
        store.changed();
        await store.save();
        if (i === 0) console.log('writing');
      }
    })();`;
  for (const wait of [0, 3, 7, 12, 25]) {
    const child = execFile(process.execPath, ['--import', 'tsx', '-e', writer], { cwd: join(__dirname, '..') });
    // The child prints only after its first save, so a whole file exists before the kill.
    await new Promise((started) => child.stdout?.once('data', started));
    await new Promise((done) => setTimeout(done, wait));
    // Listens before the kill, so that the exit can't be missed.
    const ended = new Promise((done) => child.once('exit', done));
    child.kill('SIGKILL');
    await ended;

    const balances = [...open(file).state.chips.values()];
    expect(balances).toHaveLength(20000);
    // In round 3, 10,000 players hold 3 and 10,000 hold -3, so each whole round adds up to 0.
    expect(balances.reduce((sum, chips) => sum + chips, 0)).toBe(0);
  }
}, 60_000);

test('a file that cannot be read is put aside, not overwritten', async () => {
  const file = join(folder, 'state.json');
  // Breaks off inside an entry. `JSON.parse` then throws an error without a `syscall`, which the
  // store takes for damage and not for a file it has no access to.
  writeFileSync(file, '{"chips": {"$map": [["Işıl", 5');
  const complaint = jest.spyOn(console, 'error').mockImplementation(() => undefined);
  const store = open(file);
  store.changed();
  await store.save();
  complaint.mockRestore();

  const aside = readdirSync(folder).find((name) => name.includes('damaged'))!;
  expect(readFileSync(join(folder, aside), 'utf8')).toContain('Işıl');
  expect(open(file).state.chips.size).toBe(0);
});
