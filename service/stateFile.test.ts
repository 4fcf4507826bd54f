/*
 * Checks `StateFile` against real files in a temporary folder: when it writes, what is left after
 * a kill, and what happens to files that can't be read. The tests change the state in memory,
 * announce that with `changed()`, and wait for `save()` or `close()`. To see the result, they
 * usually open another store on the same path. Its constructor reads the file synchronously, so it
 * shows what is on disk, not what the first store has in memory.
 */
import { execFile } from 'node:child_process';
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { deferredWriteScope, StateFile } from './stateFile';

let folder: string;
// Some tests count or compare the files in the folder, so leftovers of another test would break
// them.
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'store-'));
});
afterEach(() => rmSync(folder, { recursive: true }));

const open = (file: string) => new StateFile(file, () => ({ chips: new Map<string, number>() }));

/** Opens a store that keeps the words of each chat in a separate file. */
const openChats = (file: string) =>
  new StateFile(
    file,
    () => ({ chats: new Map<string, { words: readonly string[] }>() }),
    ({ chats }) => [...chats.values()].map(({ words }) => words),
  );

/**
 * Throws if the folder doesn't exist yet. The first write creates it.
 */
const listsOf = (file: string) => readdirSync(`${file}.lists`);

test('changes during a write are written too', async () => {
  const file = join(folder, 'state.json');
  const store = open(file);
  for (let i = 1; i <= 20; i++) {
    store.state.chips.set('Işıl', i);
    store.changed();
    // The write that starts at 5 takes its text at once, so it contains 5. The saves at 10, 15 and
    // 20 join it instead of starting their own.
    if (i % 5 === 0) void store.save();
  }
  // This save waits until change 20 is written. The running write only covers change 5, so a
  // second one has to follow, and it contains 20.
  await store.save();
  expect(open(file).state.chips).toEqual(new Map([['Işıl', 20]]));
});

test('a change that can wait causes no write, even if it happens during another one, and is saved at the end', async () => {
  const file = join(folder, 'state.json');
  const store = open(file);
  const change = (chips: number) => {
    store.state.chips.set('Işıl', chips);
    store.changed();
  };
  change(1);
  // The text is put together before `save` returns its promise, so the next change comes too late
  // for this write.
  const saved = store.save();
  deferredWriteScope.run(true, () => change(2));
  await saved;
  // Longer than the delay of an automatic write (150 ms), so a timer set by mistake would have
  // fired by now.
  await new Promise((done) => setTimeout(done, 400));
  expect(open(file).state.chips).toEqual(new Map([['Işıl', 1]]));
  // Change 2 is still counted as unwritten, which is why closing writes once more.
  await store.close();
  expect(open(file).state.chips).toEqual(new Map([['Işıl', 2]]));
});

test("changes in a closed store don't overwrite what the next one has written", async () => {
  const file = join(folder, 'state.json');
  const [previous, next] = [open(file), open(file)];
  previous.changed();
  await previous.close();
  next.state.chips.set('Işıl', 2);
  next.changed();
  await next.save();
  // Closing has already ended this store's writes, so this neither sets a timer nor lets the next
  // `save` write its empty map.
  previous.changed();
  void previous.save();
  await new Promise((done) => setTimeout(done, 400));
  expect(open(file).state.chips).toEqual(new Map([['Işıl', 2]]));
});

test('a kill at any moment leaves a complete state behind', async () => {
  const file = join(folder, 'state.json');
  // This process writes constantly until it's killed. In every state that it saves, the balances add up to zero, and
  // both lists are from the same round.
  const writer = `
    const { StateFile } = require('./service/stateFile.ts');
    const store = new StateFile(${JSON.stringify(file)}, () => ({ chips: new Map(), lists: [] }), ({ lists }) => lists);
    (async () => {
      for (let i = 0; ; i++) {
        for (let n = 0; n < 20000; n++) store.state.chips.set('p' + n, n % 2 ? i : -i);
        store.state.lists = [[i], [i, ...Array(20000).fill('Selam')]];
        store.changed();
        await store.save();
        if (i === 0) console.log('writing');
      }
    })();`;
  // The delays make the kill hit different moments of a write.
  for (const delay of [0, 3, 7, 12, 25]) {
    const child = execFile(process.execPath, ['--import', 'tsx', '-e', writer], { cwd: join(__dirname, '..') });
    // The text appears only after the first save, so from here on there is a complete file to
    // find.
    await new Promise((started) => child.stdout?.once('data', started));
    await new Promise((done) => setTimeout(done, delay));
    const ended = new Promise((done) => child.once('exit', done));
    child.kill('SIGKILL');
    // Until the process has ended, it could still replace files while they are read below.
    await ended;

    // No function for separate parts is needed here, because reading follows the file names in the
    // main file anyway.
    const { chips, lists } = new StateFile(file, () => ({ chips: new Map<string, number>(), lists: [[0]] })).state;
    const balances = [...chips.values()];
    // An empty map would pass the check of the sum too.
    expect(balances).toHaveLength(20000);
    expect(balances.reduce((sum, chips) => sum + chips, 0)).toBe(0);
    // Player p1 has the number of the round. In round 7, p1 has 7, p0 has -7, and both lists start
    // with 7. A main file naming a list that is missing or from another round would fail here.
    expect(lists.map(([round]) => round)).toEqual([chips.get('p1'), chips.get('p1')]);
  }
}, 60_000);

test("a file that can't be parsed is set aside, not overwritten", async () => {
  const file = join(folder, 'state.json');
  writeFileSync(file, '{"chips": {"$map": [["Işıl", 5');
  const consoleError = jest.spyOn(console, 'error').mockImplementation(() => undefined);
  const store = open(file);
  store.changed();
  await store.save();
  consoleError.mockRestore();

  const damagedFile = readdirSync(folder).find((name) => name.includes('damaged'))!;
  expect(readFileSync(join(folder, damagedFile), 'utf8')).toContain('Işıl');
  expect(open(file).state.chips.size).toBe(0);
});

test.each(['main file', 'list'])(
  "a %s that can't be accessed isn't treated as damaged, and stays as it is",
  async (which) => {
    const file = join(folder, 'state.json');
    const store = openChats(file);
    store.state.chats.set('a', { words: ['Selam'] });
    store.changed();
    await store.save();
    const inaccessible = which === 'main file' ? file : join(`${file}.lists`, listsOf(file)[0]);
    // Replace the file with a folder, which can't be read as a file. Removing the permissions wouldn't stop root.
    rmSync(inaccessible);
    mkdirSync(inaccessible);
    const filesBefore = readdirSync(folder, { recursive: true });
    // For a list, the error passes through the reading of the main file too, which must not set
    // that file aside either.
    expect(() => openChats(file)).toThrow('EISDIR');
    expect(readdirSync(folder, { recursive: true })).toEqual(filesBefore);
  },
);

test('only replaced lists are written again, and unused ones are deleted', async () => {
  const file = join(folder, 'state.json');
  // An earlier version stored the lists in the main file.
  const entries = [
    ['a', { words: ['Selam'] }],
    ['b', { words: ['Okey?'] }],
  ];
  writeFileSync(file, JSON.stringify({ chats: { $map: entries } }));
  let store = openChats(file);
  store.changed();
  await store.save();
  expect(readFileSync(file, 'utf8')).not.toContain('Selam');
  // The mask leaves only the permission bits of the mode: the owner can read and write, nobody
  // else can do anything.
  expect(listsOf(file).map((name) => statSync(join(`${file}.lists`, name)).mode & 0o777)).toEqual([0o600, 0o600]);
  const previous = listsOf(file);

  store = openChats(file);
  expect([...store.state.chats]).toEqual(entries);
  // A new array, because the store recognizes a changed list by its identity. Pushing to the old
  // one would leave the old file in use.
  store.state.chats.get('b')!.words = ['Okey?', 'Geldim'];
  // This list was being written when the service was killed, so the main file doesn't name it.
  writeFileSync(join(`${file}.lists`, 'left'), '["Sel');
  store.changed();
  await store.save();
  // The list of a keeps its file, while b gets a new one and its old file is deleted.
  expect(listsOf(file).filter((name) => previous.includes(name))).toHaveLength(1);
  expect(openChats(file).state.chats.get('b')).toEqual({ words: ['Okey?', 'Geldim'] });

  store.state.chats.delete('a');
  store.changed();
  await store.save();
  // Only the list of b is left. The files of a and of the interrupted write are gone.
  expect(listsOf(file)).toHaveLength(1);
});

test('a damaged list affects nothing else, and the lists of a damaged main file are kept for its repair', async () => {
  const file = join(folder, 'state.json');
  let store = openChats(file);
  store.state.chats.set('a', { words: ['Selam'] }).set('b', { words: ['Okey?'] });
  store.changed();
  await store.save();
  const consoleError = jest.spyOn(console, 'error').mockImplementation(() => undefined);
  const fileOfA = listsOf(file).find((name) => readFileSync(join(`${file}.lists`, name), 'utf8').includes('Selam'))!;
  writeFileSync(join(`${file}.lists`, fileOfA), '["Selam');
  store = openChats(file);
  // The damaged list becomes an empty one, and its chat stays.
  expect([...store.state.chats.values()]).toEqual([{ words: [] }, { words: ['Okey?'] }]);
  expect(consoleError).toHaveBeenCalledTimes(1);
  store.changed();
  await store.save();
  // It was moved out of the folder of lists, where the save would have deleted it as unused.
  expect(readFileSync(`${file}.damaged-${fileOfA}`, 'utf8')).toBe('["Selam');

  const record = readFileSync(file, 'utf8');
  // Without its opening brace, the main file is no longer valid JSON.
  writeFileSync(file, record.slice(1));
  store = openChats(file);
  store.changed();
  await store.save();
  expect(consoleError).toHaveBeenCalledTimes(2);
  consoleError.mockRestore();
  // The pattern matches only the main file, not the folder of lists that was set aside under the
  // same name plus an ending.
  const damagedFile = readdirSync(folder).find((name) => /damaged-\d+$/.test(name))!;
  writeFileSync(join(folder, damagedFile), record);
  // The repaired file opens under its new name, because its lists were moved to the folder that
  // belongs to that name.
  expect(openChats(join(folder, damagedFile)).state.chats.get('b')).toEqual({ words: ['Okey?'] });
});
