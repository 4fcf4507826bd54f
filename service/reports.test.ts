/*
 * Tests what a report copies and how long it is kept. Each test opens its own service, sends
 * requests as test players, and then reads the stored reports directly from the service's state.
 * Some steps edit that state by hand, to create situations that would take long to reach through
 * requests.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { CizMatch } from '../src/games/ciz/rules/match';
import { installFakeIntervals, openTestService, type TestPlayer, type TestService } from './testing';

let server: TestService;
// Closes whichever service was opened last, so a test that opens a second one must close the first
// itself.
afterEach(() => server.close());

const report = (from: TestPlayer, about: TestPlayer, context: string, ref = '') =>
  from.post(`/users/${about.id}/report`, { category: 'harassment', context, ref });
/**
 * The route appends reports, so the newest is at the end.
 */
const lastReport = () => server.service.state.reports.at(-1)!;
const reportedTexts = () => lastReport().said;
const DOT = { c: 0, w: 0, e: false, p: [5, 5] };
const DAY = 24 * 3_600_000;

test("a report saves the reported player's latest messages, from the table or the chat", async () => {
  server = await openTestService({ countdownMs: 20 });
  const [ada, mert] = [await server.member('ada'), await server.member('mert')];
  const { id } = (await ada.post('/tables', { stake: 0, gameType: 'ciz', name: 'Masa' })).table;
  await mert.post(`/tables/${id}/join`, { games: ['ciz'] });
  for (let line = 1; line <= 25; line += 1) await mert.post(`/tables/${id}/chat`, { text: `laf ${line}` });
  await ada.post(`/tables/${id}/chat`, { text: 'Yeter' });
  await report(ada, mert, 'table', id);
  // Mert wrote 25 lines, so the latest 20 run from `laf 6` to `laf 25`. Ada's later `Yeter` is
  // missing and takes up no place, because messages are filtered by author before they are
  // counted.
  expect(reportedTexts()).toEqual(Array.from({ length: 20 }, (_, line) => `laf ${line + 6}`));

  // A report can also name a single message by its id. It includes that message even if it isn't among the latest 20.
  const [{ id: line }] = (await ada.get(`/tables/${id}/chat`)).messages;
  await report(ada, mert, 'message', line);
  expect(reportedTexts()!.slice(0, 2)).toEqual(['laf 1', 'laf 6']);

  // In a drawing game, guesses count as messages.
  const table = server.service.state.tables.get(id)!;
  // Seat 0 is Ada and seat 1 is Mert, following the order of `playerIds` below. Only the guess
  // from seat 1 may end up in a report about Mert.
  const guesses = [0, 1].map((seat) => ({ id: seat, seat, kind: 'guess', text: `tahmin ${seat}` }));
  const match = {
    state: { chat: guesses, drawer: 1, strokes: [DOT] } as unknown as CizMatch,
    playerIds: [ada.id, mert.id],
  };
  table.match = match as unknown as typeof table.match;
  await report(ada, mert, 'table', id);
  expect(reportedTexts()!.slice(-2)).toEqual(['laf 25', 'tahmin 1']);
  expect(lastReport().drawing).toEqual([DOT]);
  // The match built by hand has just a few fields, so it is removed before further requests are
  // made.
  table.match = null;

  const { thread } = await mert.post('/chats', { userId: ada.id });
  const sendMessage = (text: string) => mert.post(`/chats/${thread.id}/messages`, { text, type: 'text' });
  const { message } = await sendMessage('Adresini biliyorum');
  // Together with the first message this makes 21, one more than the limit. The first is therefore
  // kept only because the report names its id.
  for (let line = 1; line <= 20; line += 1) await sendMessage(`söz ${line}`);
  await report(ada, mert, 'message', message.id);
  expect([reportedTexts()!.length, reportedTexts()![0], reportedTexts()![1]]).toEqual([
    21,
    'Adresini biliyorum',
    'söz 1',
  ]);
});

test("a report saves the reported player's profile as it was, even if they change it a second later", async () => {
  server = await openTestService();
  const [ada, mert] = [await server.member('ada'), await server.member('mert')];
  const rudeProfile = { name: 'Kaba Söz', city: 'Rize', bio: 'Kaba bir söz' };
  await mert.patch('/me', rudeProfile);
  mert.account.photos.push('/media/a.jpg');
  const { id } = (await mert.post('/tables', { stake: 0, gameType: 'pisti', name: 'Kaba masa' })).table;
  await report(ada, mert, 'table', id);
  // Changes the same array that the account had when it was reported. The check below would fail
  // if the report held that array instead of a copy.
  mert.account.photos.push('/media/b.jpg');
  await mert.patch('/me', { name: 'Melek', city: 'İzmir', bio: '' });
  expect(lastReport()).toMatchObject({ ...rudeProfile, photos: ['/media/a.jpg'], tableName: 'Kaba masa' });
});

test('reports are stored outside the main file, even those of an earlier version, and expire automatically', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'pavra-reports-'));
  const dataFile = join(folder, 'state.json');
  const reportFrom = (days: number) => ({
    from: 'a',
    about: 'b',
    said: [`${days} gün önce`],
    at: Date.now() - days * DAY,
  });
  // The ages lie on either side of the 30 days for which reports are kept, so only the younger one
  // should survive the start.
  writeFileSync(dataFile, JSON.stringify({ reports: [reportFrom(31), reportFrom(29)] }));
  // Has to come before the service opens, because the hourly cleanup creates its interval while
  // the routes are being set up.
  installFakeIntervals();
  // The first round reads the reports from the main file. The second shows that they are still
  // found after a save has removed them from it.
  for (let start = 0; start < 2; start += 1) {
    if (start > 0) await server.close();
    server = await openTestService({ dataFile });
    expect(server.service.state.reports.map(({ said }) => said)).toEqual([['29 gün önce']]);
    await server.service.store.save();
    expect(readFileSync(dataFile, 'utf8')).not.toContain('gün önce');
  }
  // Makes the remaining report 31 days old. Advancing the timers by an hour then triggers one
  // cleanup.
  server.service.state.reports[0].at -= 2 * DAY;
  jest.advanceTimersByTime(3_600_000);
  // Needs no waiting, because the cleanup replaces the list before its first `await`.
  expect(server.service.state.reports).toEqual([]);
  jest.useRealTimers();
  rmSync(folder, { recursive: true });
});
