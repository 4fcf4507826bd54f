/*
 * Checks how requests to the service are built and how their responses are judged, with `fetch`
 * replaced by a fake. Most tests install answers by method and path, call `api` or `apiRequest`,
 * and then look at the promise or at the list of sent requests. A call without an answer fails as
 * if offline, which is enough where only the sent request matters. The tokens are module state, so
 * they are set again before each test.
 */
import { GAME_KEYS } from '../catalog';
import { api } from './api';
import { type FakeAnswer, installFakeService } from './fakeService';
import { apiRequest, getAccessToken, getTokens, setTokens } from './http';

// Unlike the phone's, Node's `FormData` can't send a file by its address.
jest.mock('../../platform/formFile', () => ({
  // Stores the file's description as JSON text, which the upload test parses again to compare
  // address, type and name.
  appendFileToForm: async (form: FormData, field: string, file: object) => form.append(field, JSON.stringify(file)),
}));

/**
 * Starts with `<`, so it is neither taken for plain text without fields nor parsed as JSON.
 */
const PAGE = '<html><body>Otel internetine hoş geldiniz</body></html>';

beforeEach(() => setTokens({ access_token: 'erişim', refresh_token: 'yenileme' }));

test.each([
  ['JSON', { json: { tables: [] } }, { tables: [] }],
  ['an empty body', { status: 204 }, {}],
  ['a bare OK', { text: 'OK\n' }, {}],
  ['a plain sentence', { text: 'Message sent.' }, {}],
])('accepts a success with %s', async (_what, answer, body) => {
  installFakeService({ 'GET /v1/online': answer });
  await expect(apiRequest('/v1/online')).resolves.toEqual(body);
});

test.each([
  ['the service gives a reason', { status: 500, json: { error: 'table_full', code: 'x' } }, 'table_full', 'x'],
  ['the reason is empty', { status: 500, json: { error: '' } }, 'http_500', ''],
  ['a web page comes instead', { status: 502, text: PAGE }, 'http_502', ''],
])(
  'reports the reason and code of a failure, or its status if there is no reason: %s',
  async (_situation, answer, message, code) => {
    installFakeService({ 'GET /v1/online': answer });
    await expect(apiRequest('/v1/online')).rejects.toMatchObject({ message, status: answer.status, code });
  },
);

test.each<[string, FakeAnswer]>([
  ['a response that breaks off', 'cut off'],
  ["a captive portal's page", { text: PAGE }],
])("%s doesn't count as a success", async (_what, answer) => {
  installFakeService({ 'POST /v1/daily/claim': answer });
  // Turns the rejection into a value. If the claim succeeded, `failure` would be the response body
  // and the next check would fail.
  const failure = await api.dailyClaim().catch((error) => error);
  expect(failure).toBeInstanceOf(Error);
  // A status would mean that the service itself refused the claim. Here its outcome is unknown.
  expect(failure.status).toBeUndefined();
});

describe('timeouts', () => {
  beforeEach(() => jest.useFakeTimers());
  afterEach(() => jest.useRealTimers());

  test.each([
    ['a request', () => api.me(), 'GET /v1/me', 20_000],
    [
      'a purchase',
      () => api.storePurchase({ packageId: 'p', productId: 'q', purchaseToken: 't' }),
      'POST /v1/shop/purchase',
      30_000,
    ],
    [
      'an upload',
      () => apiRequest('/v1/me/avatar', { method: 'POST', body: new FormData() }),
      'POST /v1/me/avatar',
      120_000,
    ],
  ])('%s without a response fails after its timeout', async (_what, sendRequest, call, timeoutMs) => {
    installFakeService({ [call]: 'silent' });
    let failure: unknown;
    // The handler is attached before the clock moves, so the rejection is never unhandled, and
    // `failure` shows at which moment it came.
    sendRequest().catch((error) => {
      failure = error;
    });
    // Stops one millisecond short, at 19,999 for a plain request, to prove that the timeout isn't
    // shorter than stated either.
    await jest.advanceTimersByTimeAsync(timeoutMs - 1);
    expect(failure).toBeUndefined();
    await jest.advanceTimersByTimeAsync(1);
    expect(failure).toBeInstanceOf(Error);
    expect((failure as { status?: number }).status).toBeUndefined();
  });
});

test('accepts a response that has arrived, even if the timeout fires before it is read', async () => {
  jest.useFakeTimers();
  // The body takes 25 seconds, longer than the default timeout of 20. This `fetch` ignores the
  // abort signal, so the text still arrives complete, and `send` looks at the signal only if
  // reading fails.
  const text = () => new Promise((read) => setTimeout(() => read('{"chips":5}'), 25_000));
  globalThis.fetch = (async () => ({ ok: true, status: 200, text })) as unknown as typeof fetch;
  const request = api.dailyClaim();
  await jest.advanceTimersByTimeAsync(25_000);
  jest.useRealTimers();
  await expect(request).resolves.toEqual({ chips: 5 });
});

test("converts numeric ids to text without losing digits, and leaves other numbers and players' texts alone", async () => {
  // `ownerId` is beyond the integers that a JavaScript number holds exactly, so it must become
  // text before `JSON.parse` sees it. The `id` inside the player's text stays as it is because a
  // backslash stands between its `d` and the quote. `String.raw` keeps those backslashes.
  const text = String.raw`{"id":0, "playId":7,"uid":3,"message": {"ownerId": 12345678901234567890 , "text":"\"id\":5,"},"session":{"mic":true,"id":8},"question":{"id":9}}`;
  installFakeService({ 'GET /v1/online': { text } });
  await expect(apiRequest('/v1/online')).resolves.toEqual({
    id: '0',
    playId: 7,
    uid: 3,
    message: { ownerId: '12345678901234567890', text: '"id":5,' },
    session: { mic: true, id: 8 },
    question: { id: 9 },
  });
});

test('a caller can cancel a request', async () => {
  installFakeService({ 'GET /v1/online': 'silent' });
  const controller = new AbortController();
  const request = apiRequest('/v1/online', { signal: controller.signal });
  // A silent answer ends only through the signal, so the request can fail this early only if the
  // caller's abort is passed on to `fetch`.
  controller.abort();
  await expect(request).rejects.toThrow();
});

test("sends the player's token only with operations that need it", async () => {
  const sent = installFakeService({ 'GET /v1/me': { json: {} }, 'GET /v1/config': { json: {} } });
  await api.me();
  await api.config();
  setTokens(null);
  await api.me();
  // `config` goes without the token although a player is signed in, and the second `me` because
  // nobody is any more.
  expect(sent.map(({ headers }) => headers.Authorization)).toEqual(['Bearer erişim', undefined, undefined]);
});

test("an id can't redirect a request to another path", async () => {
  const sent = installFakeService({ 'GET /v1/users/a%2F..%2Fb': { json: {} } });
  // Encoding leaves dots as they are, so these ids are rejected before `fetch` is called. In
  // `a/../b` the slashes become `%2F`, which makes it one harmless step of the path.
  await expect(api.follow('..')).rejects.toThrow('invalid_path');
  await expect(api.follow('.')).rejects.toThrow('invalid_path');
  await api.user('a/../b');
  expect(sent.map(({ call }) => call)).toEqual(['GET /v1/users/a%2F..%2Fb']);
});

test('stores tokens without a refresh token as they are', () => {
  setTokens({ access_token: 'yalnız' });
  expect(getTokens()).toEqual({ access_token: 'yalnız' });
  setTokens(null);
  expect(getAccessToken()).toBeNull();
});

test('operations send what the service expects', async () => {
  const games = GAME_KEYS;
  const sent = installFakeService({});
  // Each call fails for lack of an answer, and `allSettled` waits for them all without failing the
  // test.
  await Promise.allSettled([
    api.joinTable('t1', ''),
    api.joinTable('t1', '1234'),
    api.readyTable('t1'),
    api.leaveTable('t1'),
    api.sendChat('a:staff', 'Merhaba', undefined, { giftId: 'gul' }),
    api.markNotificationsRead([], true),
    api.guestLogin(),
    api.startTable('t1'),
  ]);
  // An empty password is left out of the body, a chat message without a type is sent as `text`,
  // and a colon in a thread id is encoded.
  expect(sent.map(({ call, body }) => [call, body])).toEqual([
    ['POST /v1/tables/t1/join', { games }],
    ['POST /v1/tables/t1/join', { password: '1234', games }],
    ['POST /v1/tables/t1/ready', { ready: true }],
    ['POST /v1/tables/t1/leave', { abandon: false }],
    ['POST /v1/chats/a%3Astaff/messages', { text: 'Merhaba', type: 'text', giftId: 'gul' }],
    ['POST /v1/notifications/read', { all: true }],
    ['POST /v1/auth/guest', {}],
    ['POST /v1/tables/t1/start', undefined],
  ]);
});

test('uploads pictures as files with a name that the service accepts', async () => {
  const sent = installFakeService({});
  await api.uploadGallery({ uri: '/galeri/IMG.HEIC', type: 'image/heic', fileName: 'IMG.HEIC' }).catch(() => undefined);
  await api.uploadAvatar({ uri: 'content://foto/1', fileName: 'BEN.PNG' }).catch(() => undefined);
  const parts = sent.map(({ body }) =>
    [...(body as FormData)].map(([field, file]) => [field, JSON.parse(String(file))]),
  );
  expect(parts).toEqual([
    [
      [
        'photo',
        { uri: 'file:///galeri/IMG.HEIC', type: 'image/heic', name: expect.stringMatching(/^photo_\d+\.jpg$/) },
      ],
    ],
    [['avatar', { uri: 'content://foto/1', type: 'image/jpeg', name: 'BEN.PNG' }]],
  ]);
  // `fetch` sets this header itself, with the boundary between the parts.
  expect(sent.map(({ headers }) => headers['Content-Type'])).toEqual([undefined, undefined]);
});
