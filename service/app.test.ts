/*
 * Tests how the service as a whole treats HTTP requests and sockets: invalid input, repeated
 * requests, failed saves, compression, allowed origins, public pages, starting and closing. A hook
 * opens a new service for each test and stores it in `server`, which the helpers `sendToSocket`
 * and `statusFor` read when they are called. Another hook closes whatever `server` holds at the
 * end. Tests that need other settings replace `server`, or open a service of their own and close
 * it themselves.
 */
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, rmdirSync, rmSync } from 'node:fs';
import { type IncomingMessage, request } from 'node:http';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import WebSocket from 'ws';
import { LEGAL_URLS, PROFILE_PAGE_URL } from '../src/core/buildConfig';
import { startService } from './app';
import { readServiceSettings } from './settings';
import { openTestService, type TestService } from './testing';

let server: TestService;
beforeEach(async () => {
  server = await openTestService();
});
afterEach(() => server.close());

/**
 * Sends these messages over a new socket. Returns "open" if it's still open 100 ms later, or else "closed" or the
 * error.
 */
async function sendToSocket(path: string, lines: string[], headers: Record<string, string> = {}) {
  const socket = new WebSocket(`${server.address.replace('http', 'ws')}${path}`, { headers });
  // The first event decides the result, because a promise settles once. When the service refuses
  // the connection, `error` comes before `close`, so the caller gets the message with the HTTP
  // status.
  return new Promise<string>((done) => {
    socket.on('open', () => {
      for (const line of lines) socket.send(line);
      setTimeout(() => done('open'), 100);
    });
    socket.on('close', () => done('closed'));
    socket.on('error', (error) => done(error.message));
  }).finally(() => socket.terminate());
}

// The values are pasted into the messages as JSON. The first becomes an object whose `toString`
// and `valueOf` aren't functions, so converting it to text throws. The second is nested 20,000
// deep, which can exhaust the stack of code that walks through it recursively.
test.each([
  ['an object instead of text', '{"toString":1,"valueOf":1}'],
  ['deeply nested lists', '['.repeat(20_000) + ']'.repeat(20_000)],
])('the service survives a socket that sends %s', async (_what, value) => {
  const consoleError = jest.spyOn(console, 'error').mockImplementation(() => undefined);
  const player = await server.guest();
  // This message signs the socket in, so that the invalid value in the message after it reaches
  // the code for signed-in players.
  const hello = JSON.stringify({ type: 'og_hello', token: player.token });
  await sendToSocket('/ws', [`{"type":"auth","token":${value}}`]);
  await sendToSocket('/ws/voice', [`{"type":"enter","token":${value}}`]);
  await sendToSocket('/ws/og', [`{"type":"og_hello","token":${value}}`]);
  await sendToSocket('/ws/og', [hello, `{"type":"og_join","tableId":${value}}`]);
  await sendToSocket('/ws/og', [hello, `{"type":"og_action","rid":${value},"action":${value}}`]);
  consoleError.mockRestore();
  // What became of each socket doesn't matter here. The test passes if the service still answers
  // an ordinary request afterwards.
  expect(await player.get('/me')).toMatchObject({ status: 200 });
});

test.each([
  ['/chats', 'userId'],
  ['/tables', 'gameType'],
  ['/tables', 'options'],
  ['/tables/t1/join', 'games'],
  ['/games/result', 'tableId'],
  ['/games/result', 'playId'],
  ['/notifications/read', 'ids'],
  ['/tables/t1/voice/beat', 'session'],
  ['/tables/t1/voice/leave', 'session'],
])('%s responds without a server error to an invalid %s', async (path, field) => {
  const consoleError = jest.spyOn(console, 'error').mockImplementation(() => undefined);
  const player = await server.guest();
  const headers = { 'content-type': 'application/json', authorization: `Bearer ${player.token}` };
  const lists = '['.repeat(20_000) + ']'.repeat(20_000);
  for (const value of ['{"toString":1}', '[{"toString":1}]', '{"players":{"toString":1}}', lists]) {
    // The tested field comes last because `JSON.parse` keeps the last of two equal keys. For
    // `tableId`, the invalid value thus replaces `"t1"`, while the other fields stay plausible and
    // let the request get further.
    const body = `{"result":"win","stake":0,"gameType":"renk","tableId":"t1","${field}":${value}}`;
    const { status } = await fetch(`${server.address}/v1${path}`, { method: 'POST', headers, body });
    // Both a refusal and a success are fine, for example when the service ignores the field. A
    // status of 500 or more means that the value caused an unexpected error.
    expect(status).toBeLessThan(500);
  }
  consoleError.mockRestore();
});

test.each([
  [
    'breaks off in the middle',
    'multipart/form-data; boundary=x',
    '--x\r\ncontent-disposition: form-data; name="avatar"; fil',
  ],
  ['has no parts', 'multipart/form-data', 'photo'],
])('a form that %s is refused without an error in the log', async (_how, type, body) => {
  // This spy has no mock implementation, so an unexpected error is still printed and helps to
  // explain a failure.
  const consoleError = jest.spyOn(console, 'error');
  const player = await server.guest();
  const headers = { 'content-type': type, authorization: `Bearer ${player.token}` };
  const answer = await fetch(`${server.address}/v1/me/avatar`, { method: 'POST', headers, body });
  expect([answer.status, await answer.json()]).toEqual([400, { error: 'upload_failed' }]);
  expect(consoleError).not.toHaveBeenCalled();
});

const BODY = { method: 'POST', headers: { 'content-type': 'application/json' } };

// A reason tells the app that the request wasn't carried out.
test.each<[string, string, RequestInit, number]>([
  ['without an access token', '/v1/me', {}, 401],
  ['to an unknown address', '/v1/nothing', {}, 404],
  ['with an incomplete body', '/v1/auth/guest', { ...BODY, body: '{"guestKey"' }, 400],
  ['that is too long', '/v1/auth/guest', { ...BODY, body: `"${'a'.repeat(2_000_000)}"` }, 413],
  [
    'with an unknown content type',
    '/v1/auth/guest',
    { method: 'POST', body: 'a', headers: { 'content-type': 'a/b' } },
    415,
  ],
])('a request %s is refused with a reason', async (_what, path, request, status) => {
  const answer = await fetch(server.address + path, request);
  // `toEqual` allows no fields besides `error`, and the pattern requires at least one character,
  // so each refusal must give a reason and nothing else.
  expect([answer.status, await answer.json()]).toEqual([status, { error: expect.stringMatching(/./) }]);
});

// The last column is the status for a new key once the action is done. A second spin or table
// conflicts with the first, hence 409. After the deletion, the access token no longer belongs to a
// usable account, hence 401.
test.each([
  ['/wheel/spin', {}, 409],
  ['/tables', { gameType: 'pisti', stake: 0 }, 409],
  ['/me/delete', { confirm: true }, 401],
])('a repeated request to %s is carried out once and gets the same response again', async (path, body, refused) => {
  const player = await server.guest();
  const send = async (key: string) => {
    const headers = { ...BODY.headers, authorization: `Bearer ${player.token}`, 'idempotency-key': key };
    const answer = await fetch(`${server.address}/v1${path}`, { method: 'POST', headers, body: JSON.stringify(body) });
    return [answer.status, await answer.json()];
  };
  // The second request can arrive while the first is still in progress.
  const [first, ...again] = [...(await Promise.all([send('a'), send('a')])), await send('a')];
  expect(first[0]).toBe(200);
  // For `/me/delete`, this also shows that the stored response is found although the player can't
  // sign in any more.
  expect(again).toEqual([first, first]);
  // With another key, this counts as a new request. It is refused, because the first one has already been carried out.
  expect((await send('b'))[0]).toBe(refused);
});

test("an idempotency key that was used for one address doesn't affect requests to another", async () => {
  const player = await server.guest();
  const headers = { authorization: `Bearer ${player.token}`, 'idempotency-key': 'a' };
  const send = async (path: string) => (await fetch(`${server.address}/v1${path}`, { method: 'POST', headers })).json();
  expect(await send('/daily/claim')).toHaveProperty('streak');
  // If the key alone identified the stored response, this request would get the one from
  // `/daily/claim`, which has `streak` instead of `prizeChips`.
  expect(await send('/wheel/spin')).toHaveProperty('prizeChips');
});

test("a photo that a phone sends again from a new network doesn't wait for the rest of the first upload", async () => {
  const player = await server.guest();
  const pixel = Buffer.from('R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7', 'base64');
  const head = '--x\r\ncontent-disposition: form-data; name="avatar"; filename="a.gif"\r\n\r\n';
  const form = Buffer.concat([Buffer.from(head), pixel, Buffer.from('\r\n--x--\r\n')]);
  const headers = {
    'content-type': 'multipart/form-data; boundary=x',
    'content-length': form.length,
    authorization: `Bearer ${player.token}`,
    'idempotency-key': 'a',
  };
  const startUpload = () => request(`${server.address}/v1/me/avatar`, { method: 'POST', headers });
  const first = startUpload();
  // Listen before the upload starts: the service drops this connection later, and an `error` event
  // without a listener would be thrown as an exception.
  const firstError = once(first, 'error');
  // Node emits `request` as soon as the headers have arrived, without waiting for the body.
  // Waiting for it ensures that the first upload is in progress when the second one begins.
  const firstArrival = once(server.app.server, 'request');
  // The closing boundary with its line breaks takes 9 bytes, so leaving out 30 also cuts 21 bytes
  // off the photo. The service can't take this upload for a complete one.
  first.write(form.subarray(0, form.length - 30));
  await firstArrival;
  const [answer] = (await once(startUpload().end(form), 'response')) as [IncomingMessage];
  answer.resume();
  expect(answer.statusCode).toBe(200);
  await firstError;
});

test("a change that can't be saved is neither confirmed nor refused, and closing the service logs the failure", async () => {
  // Closes the service from the hook, because this test needs one that saves to a file. The hook
  // after the test closes the new one again, so `close` must allow a second call.
  await server.close();
  const folder = mkdtempSync(join(tmpdir(), 'disk-'));
  const dataFile = join(folder, 'state.json');
  server = await openTestService({ dataFile });
  const player = await server.guest(0);
  const consoleError = jest.spyOn(console, 'error').mockImplementation(() => undefined);
  // Make saving fail: put a folder where the service wants to write a file with the next state.
  mkdirSync(`${dataFile}.next`);
  // The exact match matters: a response without `error` leaves open whether the request was
  // carried out, so the app can't take it for a refusal.
  expect(await player.post('/daily/claim')).toEqual({ status: 500 });
  expect(await server.send('POST', '/auth/guest', {})).toEqual({ status: 500 });
  expect(await player.get('/me')).toMatchObject({ status: 200 });
  rmdirSync(`${dataFile}.next`);
  // The guest started with 0 chips, so 10,000 means that the two attempts together paid the reward
  // once.
  expect(await player.post('/daily/claim')).toMatchObject({ status: 200, chips: 10_000 });

  mkdirSync(`${dataFile}.next`);
  // Changes the state directly and reports it with `changed`, so that there is something unsaved
  // when the service closes.
  player.account.chips = 5;
  server.service.changed();
  // Forgets the errors from the failed requests above. Otherwise, one of them could satisfy the
  // expectation below.
  consoleError.mockClear();
  await server.close();
  expect(consoleError).toHaveBeenCalledWith(expect.stringContaining('could not be written'), expect.anything());
  consoleError.mockRestore();
  rmSync(folder, { recursive: true });
});

test('a request that fails half-way is neither confirmed nor refused', async () => {
  const consoleError = jest.spyOn(console, 'error').mockImplementation(() => undefined);
  const player = await server.guest(0);
  // Just the next call of `changed` throws, which is the one in the first claim. The second claim
  // reaches the real method again.
  jest.spyOn(server.service, 'changed').mockImplementationOnce(() => {
    throw new Error('The reward is booked, and nobody can say so');
  });
  expect(await player.post('/daily/claim')).toEqual({ status: 500 });
  expect(await player.post('/daily/claim')).toMatchObject({ status: 200, chips: 10_000 });
  consoleError.mockRestore();
});

// The service offers gzip alone, so the first row gets it although the phone lists `br` first. In
// HTTP, `q=0` means that an encoding isn't acceptable, so merely finding the word `gzip` in the
// header isn't enough.
test.each([
  ['a long response is compressed for a phone that accepts gzip', '/config', 'br, gzip', 'gzip'],
  ["a long response isn't compressed for a phone that accepts no compression", '/config', 'identity', null],
  ["a long response isn't compressed for a phone that refuses gzip", '/config', 'gzip;q=0, br', null],
  ["a short response isn't compressed", '/chats', 'gzip', null],
])('%s', async (_what, path, accepted, encoding) => {
  const { token } = await server.guest();
  const headers = { authorization: `Bearer ${token}`, 'accept-encoding': accepted, origin: 'http://localhost:8081' };
  const answer = await fetch(`${server.address}/v1${path}`, { headers });
  expect(answer.headers.get('content-encoding')).toBe(encoding);
  // Phones store the request headers that `vary` names, so the one with the access token mustn't be among them.
  expect(answer.headers.get('vary')).toBe(path === '/config' ? 'origin, accept-encoding' : 'origin');
  // `fetch` decompresses the body according to its header, so reading it as JSON also proves that
  // the two match.
  expect(Object.keys(await answer.json())).not.toHaveLength(0);
});

/** Sends a request with these `Host` and `Origin` headers, and returns the status of the response. */
const statusFor = (origin: string | undefined, name = 'localhost') =>
  new Promise<number | undefined>((done) => {
    const { port } = new URL(server.address);
    const headers = { host: `${name}:${port}`, ...(origin !== undefined && { origin }) };
    const sent = request({ host: '127.0.0.1', port, method: 'POST', path: '/v1/auth/guest', headers }, (answer) => {
      answer.resume();
      done(answer.statusCode);
    });
    sent.end();
  });

test.each([
  ['accepts a page on this machine', 'http://localhost:8081', 'localhost', 200],
  ['accepts a page on this machine by its IP address', 'http://127.0.0.1:8081', '127.0.0.1', 200],
  ['accepts an app that reaches this machine at another IP address', undefined, '10.0.2.2', 200],
  ['refuses a page from elsewhere', 'https://elsewhere.test', 'localhost', 403],
  ['refuses a page that hides its origin', 'null', 'localhost', 403],
  ['refuses a page whose own domain name resolves to this machine', 'http://elsewhere.test', 'elsewhere.test', 403],
  [
    'refuses another domain name that resolves to this machine, even without an origin',
    undefined,
    'elsewhere.test',
    403,
  ],
])('%s', async (_who, origin, name, status) => {
  expect(await statusFor(origin, name)).toBe(status);
  const socket = await sendToSocket('/ws/og', ['{}'], { host: name, ...(origin && { origin }) });
  // A refused handshake gives an error message that contains the status, so sockets must follow
  // the same rule as the HTTP requests.
  expect(socket).toEqual(status === 200 ? 'open' : expect.stringMatching('403'));
});

test("an unchanged long response isn't sent again, and nobody gets another player's response", async () => {
  const [ada, can] = [await server.guest(), await server.guest()];
  // Makes both responses over 1,000 characters long, since the test is about long ones.
  for (const player of [ada, can]) await player.patch('/me', { bio: 'Okey '.repeat(200) });
  const getOwnUser = async ({ token }: { token: string }, etag = '') => {
    const headers = { authorization: `Bearer ${token}`, 'if-none-match': etag };
    const answer = await fetch(`${server.address}/v1/me`, { headers });
    return { status: answer.status, tag: answer.headers.get('etag') ?? '', text: await answer.text() };
  };
  const first = await getOwnUser(ada);
  expect(first).toMatchObject({ status: 200, tag: expect.stringMatching(/^W/) });
  expect(await getOwnUser(ada, first.tag)).toEqual({ status: 304, tag: first.tag, text: '' });
  // Sends Ada's tag with Can's token. The tag must depend on the content of the response, not just
  // its address, or Can would get 304 and keep showing Ada's data.
  expect(await getOwnUser(can, first.tag)).toMatchObject({ status: 200, text: expect.stringContaining(can.id) });
  // One chip more changes the content, so the old tag must stop matching.
  ada.account.chips += 1;
  expect(await getOwnUser(ada, first.tag)).toMatchObject({ status: 200, text: expect.stringContaining(ada.id) });
});

test.each([true, false])(
  "a service sends etags and compresses messages only if it isn't plain (plain: %s)",
  async (plain) => {
    const other = await openTestService({ plain });
    const { token } = await other.guest();
    const { headers } = await fetch(`${other.address}/v1/config`, { headers: { authorization: `Bearer ${token}` } });
    const socket = new WebSocket(`${other.address.replace('http', 'ws')}/ws/og`);
    await once(socket, 'open');
    // `extensions` names what both sides agreed on. The client of `ws` offers compression by
    // default, so the result depends on the service.
    expect([headers.has('etag'), socket.extensions]).toEqual(plain ? [false, ''] : [true, 'permessage-deflate']);
    socket.terminate();
    await other.close();
  },
);

test('every legal link opens its own page', async () => {
  const pages = Object.values(LEGAL_URLS).map(async (path) => {
    const answer = await fetch(server.address + path, { headers: { accept: 'text/html' } });
    return [answer.status, /<h1>(.+)<\/h1>/.exec(await answer.text())?.[1]] as const;
  });
  const found = await Promise.all(pages);
  expect(found.map(([status]) => status)).toEqual(found.map(() => 200));
  // Two links that open the same page would have the same title and make the set smaller than the
  // list.
  expect(new Set(found.map(([, title]) => title)).size).toBe(found.length);
});

test("the link to a shared profile shows the player's name as plain text", async () => {
  const player = await server.guest();
  player.account.name = '<b>Işıl</b> & "Can"';
  const read = async (id: string) => {
    // Takes just the path from the configured address, so that the request goes to the test's
    // service even if that address names another host.
    const answer = await fetch(`${server.address}${new URL(PROFILE_PAGE_URL, server.address).pathname}?u=${id}`);
    return [answer.status, /<h1>(.+)<\/h1>/.exec(await answer.text())?.[1]];
  };
  // Each special character is replaced once. The `&` in the name becomes `&#38;`, but the `&` of
  // the other replacements isn't escaped again.
  expect(await read(player.id)).toEqual([200, '&#60;b&#62;Işıl&#60;/b&#62; &#38; &#34;Can&#34;']);
  await player.post('/me/delete', { confirm: true });
  expect(await read(player.id)).toEqual([404, 'Profil bulunamadı']);
});

test('pictures have the address that the phone used, even behind an https proxy', async () => {
  const player = await server.guest();
  // The account holds a path without a host. The service completes it for each request, so the
  // same account can give different addresses.
  player.account.avatarUrl = '/media/a.jpg';
  const read = async (headers: Record<string, string>) => {
    const answer = await fetch(`${server.address}/v1/me`, {
      headers: { authorization: `Bearer ${player.token}`, ...headers },
    });
    return (await answer.json()).user.avatarUrl;
  };
  const picture = `${server.address}/media/a.jpg`;
  expect(await read({})).toBe(picture);
  expect(await read({ 'x-forwarded-proto': 'https' })).toBe(picture.replace('http:', 'https:'));
});

test('a service that is open to the network prints addresses that a browser can open', async () => {
  const { app, address, others } = await startService({ host: '0.0.0.0', port: 0 });
  expect(new URL(address).hostname).toBe('localhost');
  for (const url of [address, ...others]) expect((await fetch(`${url}/v1/config`)).status).toBe(200);
  await app.close();
});

test('an IPv6 address is printed in a form that a browser can open', async () => {
  const { app, address } = await startService({ host: '::1', port: 0 });
  // In a URL, an IPv6 address needs square brackets, or its colons can't be told from the one
  // before the port. `fetch` would reject the address without them.
  expect((await fetch(`${address}/v1/config`)).status).toBe(200);
  await app.close();
});

test("a sleeping phone that sends no close frame doesn't keep the service from closing", async () => {
  const { app, address } = await startService({ port: 0 });
  const sleepingPhone = new WebSocket(`${address.replace('http', 'ws')}/ws/og`);
  await once(sleepingPhone, 'open');
  // A paused socket reads nothing, so it doesn't answer the service's close frame. Closing must
  // still finish within this test's limit of 10 seconds.
  sleepingPhone.pause();
  await app.close();
  sleepingPhone.terminate();
}, 10_000);

test('a port that is taken is named in the error', async () => {
  const other = createServer().listen(0, '127.0.0.1');
  await new Promise((listening) => other.once('listening', listening));
  const { port } = other.address() as { port: number };
  await expect(startService({ port })).rejects.toThrow(`Port ${port} is taken`);
  other.close();
});

test('no second service can use a port, even at another address or while the first one still saves: they share a file', async () => {
  const free = createServer().listen(0, '127.0.0.1');
  await once(free, 'listening');
  const { port } = free.address() as { port: number };
  // Frees the port again, so that its number is known and the service can take it. `bind` is
  // needed because `promisify` calls the function without its object.
  await promisify(free.close.bind(free))();
  const { app } = await startService({ port });
  // Resolves to the error message if the service can't start. If it starts, it is closed at once
  // and the result is undefined.
  const startAnother = (host = '127.0.0.1') =>
    startService({ port, host }).then(
      (next) => next.app.close(),
      (error: Error) => error.message,
    );

  // The system itself would let two servers use one port at different addresses, so this refusal
  // depends on the service's own check.
  const refusals = [await startAnother('127.0.0.2')];
  // Runs in place of the store's `close`, in the middle of closing the first service. The port
  // must still be taken at that moment, because the file may not be complete yet.
  jest.spyOn(app.service.store, 'close').mockImplementationOnce(async () => {
    refusals.push(await startAnother());
  });
  await app.close();
  const portTaken = expect.stringContaining(`Port ${port} is taken`);
  expect(refusals).toEqual([portTaken, portTaken]);
  expect(await startAnother()).toBeUndefined();
});

test('services on different ports use different files by default', () => {
  const fileAt = (...args: string[]) => readServiceSettings(args, {}).dataFile;
  // Without arguments, the service uses the file that belongs to port 4101. Another port gets
  // another file, unless `--data-file` names one, which then takes precedence.
  expect(fileAt()).toBe(fileAt('--port', '4101'));
  expect(fileAt('--port', '4102')).not.toBe(fileAt());
  expect(fileAt('--port', '4102', '--data-file', 'mine.json')).toBe('mine.json');
});
