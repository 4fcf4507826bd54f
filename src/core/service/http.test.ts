import { GAME_KEYS } from '../catalog';
import { api } from './api';
import { type FakeAnswer, fakeService } from './fakeService';
import { apiRequest, getAccessToken, getTokens, setTokens } from './http';

// Node's forms take no address of a file, as the phone's do.
jest.mock('../../platform/formFile', () => ({
  appendFile: async (form: FormData, field: string, file: object) => form.append(field, JSON.stringify(file)),
}));

const PAGE = '<html><body>Otel internetine hoş geldiniz</body></html>';

beforeEach(() => setTokens({ access_token: 'erişim', refresh_token: 'yenileme' }));

test.each([
  ['JSON', { json: { tables: [] } }, { tables: [] }],
  ['an empty body', { status: 204 }, {}],
  ['a bare OK', { text: 'OK\n' }, {}],
  ['a plain sentence', { text: 'Message sent.' }, {}],
])('a success with %s is taken', async (_what, answer, body) => {
  fakeService({ 'GET /v1/online': answer });
  await expect(apiRequest('/v1/online')).resolves.toEqual(body);
});

test.each([
  ['the service gives a reason', { status: 500, json: { error: 'table_full', code: 'x' } }, 'table_full', 'x'],
  ['the reason is empty', { status: 500, json: { error: '' } }, 'http_500', ''],
  ['a page comes instead', { status: 502, text: PAGE }, 'http_502', ''],
])('a failure says why when %s', async (_situation, answer, message, code) => {
  fakeService({ 'GET /v1/online': answer });
  await expect(apiRequest('/v1/online')).rejects.toMatchObject({ message, status: answer.status, code });
});

test.each<[string, FakeAnswer]>([
  ['an answer that breaks off', 'cut off'],
  ["a network's own page", { text: PAGE }],
])('%s is no success', async (_what, answer) => {
  fakeService({ 'POST /v1/daily/claim': answer });
  const failure = await api.dailyClaim().catch((error) => error);
  expect(failure).toBeInstanceOf(Error);
  expect(failure.status).toBeUndefined();
});

describe('with a clock', () => {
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
      'a picture',
      () => apiRequest('/v1/me/avatar', { method: 'POST', body: new FormData() }),
      'POST /v1/me/avatar',
      120_000,
    ],
  ])('%s without an answer is given up in time', async (_what, ask, call, limit) => {
    fakeService({ [call]: 'silent' });
    let failure: unknown;
    ask().catch((error) => {
      failure = error;
    });
    await jest.advanceTimersByTimeAsync(limit - 1);
    expect(failure).toBeUndefined();
    await jest.advanceTimersByTimeAsync(1);
    expect(failure).toBeInstanceOf(Error);
    expect((failure as { status?: number }).status).toBeUndefined();
  });
});

test('an answer that is there counts, though the time-out fires before it is read', async () => {
  jest.useFakeTimers();
  const text = () => new Promise((read) => setTimeout(() => read('{"chips":5}'), 25_000));
  globalThis.fetch = (async () => ({ ok: true, status: 200, text })) as unknown as typeof fetch;
  const asked = api.dailyClaim();
  await jest.advanceTimersByTimeAsync(25_000);
  jest.useRealTimers();
  await expect(asked).resolves.toEqual({ chips: 5 });
});

test('an id that comes as a number is a text, to its last digit; other numbers and what players write stay', async () => {
  const text = String.raw`{"id":0, "playId":7,"uid":3,"message": {"ownerId": 12345678901234567890 , "text":"\"id\":5,"},"session":{"mic":true,"id":8},"question":{"id":9}}`;
  fakeService({ 'GET /v1/online': { text } });
  await expect(apiRequest('/v1/online')).resolves.toEqual({
    id: '0',
    playId: 7,
    uid: 3,
    message: { ownerId: '12345678901234567890', text: '"id":5,' },
    session: { mic: true, id: 8 },
    question: { id: 9 },
  });
});

test('a caller can call a request off', async () => {
  fakeService({ 'GET /v1/online': 'silent' });
  const controller = new AbortController();
  const asked = apiRequest('/v1/online', { signal: controller.signal });
  controller.abort();
  await expect(asked).rejects.toThrow();
});

test("only the operations that need it carry the player's token", async () => {
  const sent = fakeService({ 'GET /v1/me': { json: {} }, 'GET /v1/config': { json: {} } });
  await api.me();
  await api.config();
  setTokens(null);
  await api.me();
  expect(sent.map(({ headers }) => headers.Authorization)).toEqual(['Bearer erişim', undefined, undefined]);
});

test('an id can not lead a request elsewhere', async () => {
  const sent = fakeService({ 'GET /v1/users/a%2F..%2Fb': { json: {} } });
  await expect(api.follow('..')).rejects.toThrow('invalid_path');
  await expect(api.follow('.')).rejects.toThrow('invalid_path');
  await api.user('a/../b');
  expect(sent.map(({ call }) => call)).toEqual(['GET /v1/users/a%2F..%2Fb']);
});

test('tokens without a refresh token are held as they are', () => {
  setTokens({ access_token: 'yalnız' });
  expect(getTokens()).toEqual({ access_token: 'yalnız' });
  setTokens(null);
  expect(getAccessToken()).toBeNull();
});

test('operations send what the service expects', async () => {
  const games = GAME_KEYS;
  const sent = fakeService({});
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

test('pictures go out as files with a name that the service takes', async () => {
  const sent = fakeService({});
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
  // The sender itself writes the type, with the boundary between the parts.
  expect(sent.map(({ headers }) => headers['Content-Type'])).toEqual([undefined, undefined]);
});
