/*
 * Tests what players control about their own account: profile and names, pictures, deletion,
 * support tickets, and the app's update manifest. Each test calls `open`, which starts a service
 * and stores it in the shared `server`; test players then send requests to it, and `afterEach`
 * closes it. Because the service runs in the same process, the tests can also read and change its
 * live state, such as `one.account` or `server.service.state`. Picture tests upload through
 * `sendPhoto` and then check the JSON answers, the picture URLs or the files in the media folder.
 */
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, readdirSync, rmdirSync, rmSync, writeFileSync } from 'node:fs';
import files from 'node:fs/promises';
import { request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fetchLatestRelease } from '../src/settings/update/release';
import { CHAT_AND_LEAVE_FEES } from './config';
import { addMatchToProgress } from './progress';
import type { ServiceSettings } from './settings';
import { installFakeIntervals, openTestService, type TestPlayer, type TestResponse, type TestService } from './testing';

/**
 * Holds only the service that was opened last, and that is the one `afterEach` closes. A test that
 * opens a second one has to close the first itself.
 */
let server: TestService;
const open = async (settings: Partial<ServiceSettings> = {}) => {
  server = await openTestService(settings);
};
afterEach(() => server.close());

const PIXEL = Buffer.from('R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7', 'base64');

/**
 * Uploads `PIXEL` as a multipart form and returns the HTTP status together with the fields of the
 * JSON answer, so that one `toMatchObject` can check both. There is no content type among the
 * headers because `fetch` derives it from the form, including the boundary. The defaults add to
 * the gallery; a profile photo needs both another path and another field name.
 */
async function sendPhoto(player: TestPlayer, path = '/me/gallery', field = 'photo'): Promise<TestResponse> {
  const body = new FormData();
  body.append(field, new Blob([new Uint8Array(PIXEL)]), 'resim.gif');
  const headers = { authorization: `Bearer ${player.token}` };
  const answer = await fetch(`${server.address}/v1${path}`, { method: 'POST', headers, body });
  return { status: answer.status, ...(await answer.json()) };
}

test('players can hide their age and presence from others', async () => {
  await open();
  const [one, two] = [await server.member('elif'), await server.member('mert')];
  const getProfile = async () => (await two.get(`/users/${one.id}`)).user;
  expect(await getProfile()).toMatchObject({ age: one.account.age, online: true });
  await one.patch('/me', { hideAge: true, hideOnline: true });
  expect(await getProfile()).toMatchObject({ age: 0, online: false });
  const [listed] = (await two.get('/discover')).users;
  expect(listed).toMatchObject({ id: one.id, age: 0, online: false });
  // Hiding affects only what others see. The owner still gets the real age and presence, along
  // with the setting itself.
  expect((await one.get('/me')).user).toMatchObject({ age: one.account.age, online: true, hideAge: true });
  // 'no' isn't a boolean, so presence must stay hidden, while the valid `hideAge` in the same
  // request still takes effect.
  await one.patch('/me', { hideAge: false, hideOnline: 'no' });
  expect(await getProfile()).toMatchObject({ age: one.account.age, online: false });
});

test("only guests can have a guest's name, and nobody can have the support desk's, however it's spelled", async () => {
  await open();
  const [guest, member] = [await server.guest(), await server.member('elif')];
  // Turkish has a dotted and a dotless i, in both cases. Plain lowercasing doesn't turn these
  // spellings into the same word, so the comparison has to treat all forms of the letter alike.
  for (const name of ['Misafir 7', 'MİSAFİR', 'mısafir']) {
    expect(await member.patch('/me', { name })).toMatchObject({ status: 422, error: 'name_reserved' });
  }
  // These vary case, spacing, punctuation and decoration. The last two replace some Latin letters
  // with Cyrillic ones that look the same, so comparing characters directly would let them
  // through.
  for (const name of [
    'Pavra Destek',
    'PAVRA  DESTEK',
    'pavra.destek ekibi',
    '✅ Pavra Destek',
    'P a v r a Destek',
    'Pavra D\u0435stek',
    '\u0420\u0410VR\u0410 D\u0415S\u0422\u0415\u041a',
  ]) {
    for (const player of [guest, member]) {
      expect(await player.patch('/me', { name })).toMatchObject({ status: 422, error: 'name_reserved' });
    }
  }
  // Signing up with a reserved name isn't refused, unlike a later change of name. The account gets
  // a neutral name instead.
  expect((await server.member('pavra.destek')).account.name).toBe('Oyuncu');
  // A guest may send back the name they already have, so saving another field along with it, here
  // the city, must work.
  expect(await guest.patch('/me', { name: guest.account.name, city: 'Rize' })).toMatchObject({ status: 200 });
});

// The cases are a right-to-left override, line breaks and a tab, half of a surrogate pair, an
// emoji that needs its invisible joiner, a name with nothing visible in it, and stacked accents.
// Of 15 accents on one letter, 4 remain.
test.each([
  ['\u202eecnirp', 'ecnirp'],
  ['Ali\n\n\tVeli', 'Ali Veli'],
  ['Ali\ud83d', 'Ali'],
  ['👩‍🦰 Işıl ❤️', '👩‍🦰 Işıl ❤️'],
  ['\u200b\u3164', undefined],
  [`Ali${'\u0301'.repeat(15)}`, `Ali${'\u0301'.repeat(4)}`],
])("other phones show the name %j as %j, which can't reverse, hide or cover other text", async (name, shown) => {
  await open();
  const player = await server.member('elif');
  const { user } = await player.patch('/me', { name, city: name });
  // If nothing visible remains, both values are undefined. The optional chaining also covers an
  // answer that has no user in it.
  expect([user?.name, user?.city]).toEqual([shown, shown]);
  const { table } = await player.post('/tables', { gameType: 'pisti', stake: 0, name });
  expect(table.name).toBe(shown ?? 'Masa');
});

test("a new photo stays hidden until it's approved, and one that is deleted before that never appears", async () => {
  // Long enough for the uploads and checks before the waiting loop to finish while the pictures
  // are still pending.
  await open({ approvalMs: 2500 });
  const [one, two] = [await server.member('elif'), await server.member('mert')];
  const { user } = await sendPhoto(one);
  // Pending photos are listed in the order of upload, so the second upload is at index 1 of its
  // own answer.
  const [kept, dropped] = [user.pendingPhotos[0], (await sendPhoto(one)).user.pendingPhotos[1]];
  const avatar = await sendPhoto(one, '/me/avatar', 'avatar');
  expect(avatar).toMatchObject({ user: { avatarUrl: '', pendingAvatar: avatar.pendingAvatar, photos: [] } });
  const left = (await one.post('/me/gallery/remove', { url: dropped })).user;
  expect(left.pendingPhotos).toEqual([kept]);
  expect((await fetch(dropped)).status).toBe(404);
  expect((await two.get(`/users/${one.id}`)).user).toMatchObject({ photos: [], avatarUrl: '' });

  // `account` is the service's live object, so the loop sees the approval without sending
  // requests. The list may be missing altogether, which also ends the loop.
  while (one.account.pending?.length) await new Promise((done) => setTimeout(done, 5));
  const shown = { photos: [kept], avatarUrl: avatar.pendingAvatar };
  expect((await two.get(`/users/${one.id}`)).user).toMatchObject(shown);
  expect((await one.get('/me')).user).toMatchObject({ ...shown, pendingPhotos: [], pendingAvatar: '' });
  // One notification is for the kept photo and one for the profile photo. The photo that was
  // deleted while pending must not cause a third.
  expect((await one.get('/notifications')).notifications.map(({ kind }: { kind: string }) => kind)).toEqual([
    'photo',
    'photo',
  ]);
});

test('a gallery refuses the 25th photo, and only an existing photo from it can become the profile photo', async () => {
  // Nothing gets approved during this test, so all 24 photos are still pending when the 25th is
  // refused. Pending photos therefore count towards the limit.
  await open({ approvalMs: 60_000 });
  const [one, two] = [await server.member('elif'), await server.member('mert')];
  for (let photo = 0; photo < 24; photo += 1) expect(await sendPhoto(one)).toMatchObject({ status: 200 });
  expect(await sendPhoto(one)).toMatchObject({ status: 409, error: 'gallery_full' });
  const [first, second] = (await one.get('/me')).user.pendingPhotos;
  expect(await two.patch('/me', { avatarUrl: first })).toMatchObject({ status: 422 });
  // Choosing a photo that is still pending doesn't get around the approval: it becomes the pending
  // profile photo, and the public one stays empty.
  expect((await one.patch('/me', { avatarUrl: first })).user).toMatchObject({ avatarUrl: '', pendingAvatar: first });
  await one.post('/me/gallery/remove', { url: second });
  expect(await one.patch('/me', { avatarUrl: second })).toMatchObject({ status: 422 });
  expect((await one.get('/me')).user).toMatchObject({ pendingAvatar: first });
});

test("a picture is deleted if it's unpaid, replaced, or still uploading when the account is deleted", async () => {
  const folder = mkdtempSync(join(tmpdir(), 'pavra-pictures-'));
  // Pictures are stored in a `media` folder next to the data file, so a separate folder lets the
  // test count them.
  await open({ dataFile: join(folder, 'state.json') });
  const kept = () => readdirSync(join(folder, 'media')).length;
  // The first player can pay for exactly one picture in a chat. The second upload is therefore
  // refused, and its file must not remain.
  const [one, two] = [await server.member('elif', CHAT_AND_LEAVE_FEES.image), await server.member('mert')];
  const { thread } = await one.post('/chats', { userId: two.id });
  expect(await sendPhoto(one, `/chats/${thread.id}/image`)).toMatchObject({ status: 200 });
  expect(await sendPhoto(one, `/chats/${thread.id}/image`)).toMatchObject({ status: 422 });
  expect(kept()).toBe(1);
  const { avatarUrl } = await sendPhoto(one, '/me/avatar', 'avatar');
  await one.post(`/users/${two.id}/follow`);
  for (let time = 0; time < 3; time += 1) await sendPhoto(one, '/me/avatar', 'avatar');
  // The two files are the paid chat picture and the newest profile photo. The three that were
  // replaced are gone, including the first, whose URL now gives 404.
  expect([kept(), (await fetch(avatarUrl)).status]).toEqual([2, 404]);
  const [{ actorAvatar }] = (await two.get('/notifications')).notifications;
  // The follow happened when the first profile photo was in use. The notification must show the
  // current one, because the old file no longer exists.
  expect(actorAvatar).toBe((await one.get('/me')).user.avatarUrl);
  await one.post('/me/avatar/reset');
  expect(kept()).toBe(1);

  // The form is built by hand so that it can be sent in two pieces. The boundary and the part's
  // headers take up 71 bytes, so a cut after 90 falls inside the picture.
  const body = Buffer.concat([
    Buffer.from('--x\r\ncontent-disposition: form-data; name="photo"; filename="a.gif"\r\n\r\n'),
    PIXEL,
    Buffer.from('\r\n--x--\r\n'),
  ]);
  const headers = { authorization: `Bearer ${one.token}`, 'content-type': 'multipart/form-data; boundary=x' };
  const late = request(`${server.address}/v1/me/gallery`, { method: 'POST', headers });
  late.write(body.subarray(0, 90));
  // Gives the service time to start receiving the upload before the account is deleted.
  await new Promise((done) => setTimeout(done, 100));
  await one.post('/me/delete', { confirm: true });
  late.end(body.subarray(90));
  const [answer] = await once(late, 'response');
  // Nobody reads this answer's body, and Node needs it to be consumed before the connection is
  // released.
  answer.resume();
  expect(answer.statusCode).toBe(401);
  expect(kept()).toBe(0);
  rmSync(folder, { recursive: true });
});

test('a reported photo outlives its gallery and its account until the report expires', async () => {
  // Must come before `open`: advancing the clock later only runs timers that were created while
  // the fakes were installed.
  installFakeIntervals();
  await open();
  const [one, two] = [await server.member('elif'), await server.member('mert')];
  await sendPhoto(one);
  const { avatarUrl } = await sendPhoto(one, '/me/avatar', 'avatar');
  const report = () => two.post(`/users/${one.id}/report`, { category: 'photo', context: 'profile' });
  await report();
  // Uploaded after the report, so the report doesn't cover it. It's the only one of the three
  // pictures that disappears when the gallery is emptied.
  await sendPhoto(one);
  const photos: string[] = (await one.get('/me')).user.photos;
  for (const url of photos) await one.post('/me/gallery/remove', { url });
  const found = () => Promise.all([...photos, avatarUrl].map(async (url) => (await fetch(url)).status));
  expect(await found()).toEqual([200, 404, 200]);
  await one.post('/me/delete', { confirm: true });
  expect(await found()).toEqual([200, 404, 200]);
  // Makes the report 31 days old by changing the live state, instead of moving the clock that far.
  server.service.state.reports[0].at -= 31 * 24 * 3_600_000;
  // The account is gone, so it can't be reported again, and no new report can extend the life of
  // the pictures.
  expect(await report()).toMatchObject({ status: 404 });
  jest.advanceTimersByTime(3_600_000);
  jest.useRealTimers();
  // Files are deleted asynchronously, so the cleanup that the advanced clock started needs some
  // real time to finish.
  await new Promise((done) => setTimeout(done, 100));
  expect(await found()).toEqual([404, 404, 404]);
});

test('on a full disk, the old profile photo stays, and no partial picture is left behind', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'pavra-pictures-'));
  const dataFile = join(folder, 'state.json');
  await open({ dataFile });
  const one = await server.member('elif');
  const { avatarUrl } = await sendPhoto(one, '/me/avatar', 'avatar');
  const consoleError = jest.spyOn(console, 'error').mockImplementation(() => undefined);
  // Writes a few bytes and then fails, as a full disk would. Only the next call is replaced; later
  // uploads use the real `writeFile` again.
  const half = jest.spyOn(files, 'writeFile').mockImplementationOnce(async (file) => {
    writeFileSync(String(file), 'GIF');
    throw new Error('ENOSPC');
  });
  expect(await sendPhoto(one, '/me/avatar', 'avatar')).toMatchObject({ status: 507 });
  expect(readdirSync(join(folder, 'media'))).toHaveLength(1);

  // Make saving fail: put a folder where the service wants to write a file with the next state.
  mkdirSync(`${dataFile}.next`);
  expect(await sendPhoto(one, '/me/avatar', 'avatar')).toMatchObject({ status: 500 });
  // The new picture could be written but the state couldn't be saved, so the saved state still
  // refers to the old picture. Deleting that one too early would leave a broken profile photo.
  expect((await fetch(avatarUrl)).status).toBe(200);
  for (const mock of [consoleError, half]) mock.mockRestore();
  rmdirSync(`${dataFile}.next`);
  await one.post('/me/avatar/reset');
  // After the reset, the folder must be empty, which also shows that the upload whose saving
  // failed left no file.
  expect(readdirSync(join(folder, 'media'))).toEqual([]);
  rmSync(folder, { recursive: true });
});

test('a deleted account immediately loses its seat, its results, its tokens, its messages and its guest key', async () => {
  await open();
  const [guest, friend] = [await server.guest(), await server.member('mert')];
  const { table } = await friend.post('/tables', { gameType: 'pisti', stake: 100, name: 'Bizim masa' });
  await guest.post(`/tables/${table.id}/join`, { games: ['pisti'] });
  await friend.post(`/users/${guest.id}/follow`);
  await friend.post('/chats', { userId: guest.id });
  await guest.post('/last-click/claim');
  // Records a win directly, so that there are results to lose without playing a match.
  addMatchToProgress(server.service, guest.account, 'win');
  await friend.post(`/tables/${table.id}/chat`, { text: 'Hoş geldin' });
  await guest.post(`/tables/${table.id}/chat`, { text: 'Selam, ben Ayşe' });
  await guest.post(`/users/${friend.id}/follow`);
  expect((await friend.get('/notifications')).notifications).toHaveLength(1);

  expect(await guest.post('/me/delete', { reason: 'other' })).toMatchObject({ status: 422 });
  expect(await guest.post('/me/delete', { confirm: true, reason: 'because' })).toMatchObject({ status: 422 });
  expect(await guest.post('/me/delete', { confirm: true, reason: 'other' })).toMatchObject({ status: 200 });

  // The test still holds the deleted account's object, so this shows that the results were cleared
  // in it and not just made unreachable.
  expect(guest.account).toMatchObject({ gamesPlayed: 0, week: { games: 0 } });
  expect(await guest.get('/me')).toMatchObject({ status: 401 });
  expect(await server.send('POST', '/auth/refresh', { refresh_token: guest.refreshToken })).toMatchObject({
    status: 401,
  });
  expect((await friend.get(`/tables/${table.id}`)).table.players).toHaveLength(1);
  expect(await friend.get(`/users/${guest.id}`)).toMatchObject({ status: 404 });
  expect((await friend.get('/me')).user.following).toBe(0);
  expect(await friend.get('/last-click/status')).toMatchObject({ holder: null });
  expect((await friend.get(`/tables/${table.id}/chat`)).messages).toMatchObject([{ text: 'Hoş geldin' }]);
  expect((await friend.get('/notifications')).notifications).toEqual([]);
  // The key no longer leads to the deleted account. Using it again is allowed, but creates a new
  // account with another id.
  const again = await server.send('POST', '/auth/guest', { guestKey: guest.guestKey });
  expect(again.user.id).not.toBe(guest.id);
});

test("the support desk responds to a ticket in the chat, and a player can't have more than three open ones", async () => {
  await open();
  const ticket = { title: 'Çip gelmedi', body: 'Dün aldığım çip görünmüyor', category: 'odeme', urgency: 'high' };
  const guest = await server.guest();
  expect(await guest.post('/support/tickets', ticket)).toMatchObject({ ticket: { status: 'answered' } });
  expect((await guest.get('/notifications')).notifications).toMatchObject([{ refId: 'a:staff', read: false }]);
  expect((await guest.get('/chats/a:staff/messages')).messages).toMatchObject([
    { senderId: 'me', text: expect.stringContaining(ticket.body) },
    { senderId: 'staff:support', text: expect.stringContaining(ticket.title) },
  ]);
  await server.close();

  // Without the support desk, tickets stay open and add up to the limit. With it, they are
  // answered at once, as the first half of the test shows.
  await open({ supportDesk: false });
  const patient = await server.guest();
  for (let sent = 0; sent < 3; sent += 1) await patient.post('/support/tickets', ticket);
  expect(await patient.post('/support/tickets', ticket)).toMatchObject({ status: 409, error: 'too_many_open' });
});

test("only a player's newest tickets are kept", async () => {
  await open();
  const [asker, guest] = [await server.guest(), await server.guest()];
  await guest.post('/support/tickets', { title: 'Öneri', body: 'Yeni oyun' });
  // More than three tickets are possible here because each is answered immediately and so doesn't
  // stay open.
  for (let sent = 1; sent <= 52; sent += 1) {
    await asker.post('/support/tickets', { title: `Talep ${sent}`, body: 'Çip gelmedi' });
  }
  const { tickets } = await asker.get('/support/tickets');
  // Newest first: of 52 tickets, the 50 from 52 down to 3 remain. The other player's older ticket
  // survives, so the limit applies to each player separately.
  expect([tickets.length, tickets[0].title, tickets.at(-1).title]).toEqual([50, 'Talep 52', 'Talep 3']);
  expect((await guest.get('/support/tickets')).tickets).toHaveLength(1);
  const { messages } = await asker.get('/chats/a:staff/messages');
  // Each ticket adds a question and a reply, so 52 tickets make 104 messages, of which 50 are
  // kept. The last is the reply to ticket 52, and the one before it is the question.
  expect([messages.length, messages.at(-2).text]).toEqual([50, 'Talep 52\n\nÇip gelmedi']);
});

test('the update manifest names a package with the right size and digest', async () => {
  await open({ releaseCode: 7 });
  // Reads the manifest with the app's own function, so the test also fails if the service and the
  // app disagree about its format.
  const release = await fetchLatestRelease(`${server.address}/app/android/latest.json`);
  expect(release).toMatchObject({ versionCode: 7, mandatory: false });
  const file = await (await fetch(release!.url)).arrayBuffer();
  expect(file.byteLength).toBe(release!.size);
  const digest = Buffer.from(await crypto.subtle.digest('SHA-256', file)).toString('hex');
  expect(digest).toBe(release!.sha256);
});
