/*
 * Checks how a session is loaded, saved, renewed and ended, using a faked service and a mocked
 * encrypted store. A session lives in two places, its tokens in memory and its record in the
 * store, and the two have to agree after a call. Before each test, `saveSession` puts the same old
 * session in both. A test then sets the service's answers, or changes the store directly as
 * another window would. Module state such as the write queue and the readiness flag outlasts a
 * test.
 */
import { secretStore } from '../../platform/secretStore';
import { unencryptedStore } from '../../platform/unencryptedStore';
import { internalStoreState } from '../store/internalStoreState';
import { api } from './api';
import { type FakeAnswer, installFakeService } from './fakeService';
import { getAccessToken, setTokens } from './http';
import {
  clearSession,
  isSessionOver,
  loadSession,
  markSessionReady,
  refreshIfNeeded,
  type Session,
  saveOwnUser,
  saveSession,
  whenSessionReady,
} from './session';

jest.mock('../../platform/secretStore');

const KEY = '@pavra/session_v1';
const ME = 'GET /v1/me';
const REFRESH = 'POST /v1/auth/refresh';
const PAGE = { text: '<html>Giriş yapın</html>' };
/**
 * The lower-case code makes this a refusal with a reason, while `BARE_401` leaves `text` empty.
 * The difference decides what happens to a token that was just renewed: without a reason, the
 * session is kept.
 */
const REFUSED = { status: 401, json: { error: 'unauthorized' } };
/** How gateways refuse an expired token. */
const BARE_401 = { status: 401 };

const oldSession: Session = {
  tokens: { access_token: 'eski', refresh_token: 'yenile' },
  user: { id: 'u1', name: 'Ayşe' },
};
const renewedTokens = { access_token: 'yeni', refresh_token: 'yenile2' };
const newestUser = { id: 'u1', name: 'Ayşe Nur' };
const readStored = async () => JSON.parse((await secretStore.get(KEY)) ?? 'null');

beforeEach(() => saveSession(oldSession));

test('a session survives a restart', async () => {
  setTokens(null);
  await expect(loadSession()).resolves.toEqual(oldSession);
  expect(getAccessToken()).toBe('eski');
});

test.each([
  ['nothing is stored', null],
  ['the record is damaged', '{"tokens":{"acc'],
  ['it has no access token', '{"tokens":{"access_token":"","refresh_token":"r"},"user":{}}'],
  ["the stored value isn't a record", '"eski"'],
])('there is no session if %s', async (_situation, text) => {
  await clearSession();
  if (text) await secretStore.set(KEY, text);
  await expect(loadSession()).resolves.toBeNull();
  expect(getAccessToken()).toBeNull();
});

test('moves the record of an earlier version of the app to the encrypted store', async () => {
  await clearSession();
  await unencryptedStore.set(KEY, JSON.stringify(oldSession));
  const session = await loadSession();
  expect(session).toEqual(oldSession);
  // Loading leaves the old record where it is. The save removes it, after the encrypted write has
  // succeeded.
  await saveSession(oldSession);
  expect(await unencryptedStore.get(KEY)).toBeNull();
  expect(await readStored()).toEqual(oldSession);
});

test("doesn't save a sign-in if a captive portal responded to it", async () => {
  // The check for an access token comes before `setTokens` and the write, so the previous session
  // stays intact in memory and in the store.
  await expect(saveSession({ tokens: undefined, user: undefined } as unknown as Session)).rejects.toThrow();
  expect(getAccessToken()).toBe('eski');
  expect(await readStored()).toEqual(oldSession);
});

test('signing out while the session is being read leaves nobody signed in', async () => {
  await saveSession({ tokens: { access_token: 'eski' }, user: {} });
  const reading = loadSession();
  // One microtask lets `loadSession` get past its wait for the last write and start reading. The
  // removal then replaces `lastWrite`, so the result is thrown away and the store is read again.
  await Promise.resolve();
  await clearSession();
  await expect(reading).resolves.toBeNull();
  expect(getAccessToken()).toBeNull();
});

// Only a refusal may end a session, not a lost connection or a captive portal.
const HARMLESS_FAILURES: [string, Record<string, FakeAnswer | FakeAnswer[]>, Session][] = [
  ['there is no network', {}, oldSession],
  ['the service responds with an error', { [ME]: { status: 500 } }, oldSession],
  ['the check is cut off', { [ME]: 'cut off' }, oldSession],
  ['a web page responds to the check', { [ME]: PAGE }, oldSession],
  ['the check gets an empty response', { [ME]: {} }, oldSession],
  ['the connection is lost before the renewal', { [ME]: REFUSED }, oldSession],
  [
    'the service fails to renew the token',
    { [ME]: REFUSED, [REFRESH]: { status: 503, json: { error: 'busy' } } },
    oldSession,
  ],
  ['a web page responds to the renewal', { [ME]: REFUSED, [REFRESH]: PAGE }, oldSession],
  ['a captive portal responds to the check with 401', { [ME]: { status: 401, ...PAGE } }, oldSession],
  ['a proxy refuses the renewal', { [ME]: REFUSED, [REFRESH]: { status: 401, ...PAGE } }, oldSession],
  [
    'the renewal is rate-limited',
    { [ME]: REFUSED, [REFRESH]: { status: 429, json: { error: 'slow_down' } } },
    oldSession,
  ],
  [
    'the renewed token is refused without a reason',
    { [ME]: BARE_401, [REFRESH]: { json: { tokens: renewedTokens } } },
    { tokens: renewedTokens, user: oldSession.user },
  ],
  [
    'the connection is lost after the renewal',
    { [ME]: [REFUSED, 'offline'], [REFRESH]: { json: { tokens: renewedTokens } } },
    { tokens: renewedTokens, user: oldSession.user },
  ],
];

// Until renewed tokens have been received, a failure returns the old session. The last two rows
// fail after that and must keep the new tokens, because the old refresh token may work only once.
test.each(HARMLESS_FAILURES)('the player stays signed in if %s', async (_situation, answers, newest) => {
  installFakeService(answers);
  await expect(refreshIfNeeded(oldSession)).resolves.toEqual(newest);
  expect(getAccessToken()).toBe(newest.tokens.access_token);
  expect((await readStored()).tokens).toEqual(newest.tokens);
});

test('renews an expired access token', async () => {
  const sent = installFakeService({
    [ME]: [REFUSED, { json: { user: newestUser } }],
    [REFRESH]: { json: { tokens: renewedTokens } },
  });
  await expect(refreshIfNeeded(oldSession)).resolves.toEqual({ tokens: renewedTokens, user: newestUser });
  expect(sent.map(({ headers }) => headers.Authorization)).toEqual(['Bearer eski', undefined, 'Bearer yeni']);
  // The store is written before the player's new record arrives, so it still has the old `user`
  // here. Only the tokens are compared.
  expect((await readStored()).tokens).toEqual(renewedTokens);
});

// A refusal is final with 401, or with a status that isn't worth a retry, such as 400 or 403. In
// the fourth row the renewal works, but `/v1/me` refuses the new token with a reason, so it
// doesn't pass for a token that is merely too new.
test.each<[string, Record<string, FakeAnswer | FakeAnswer[]>]>([
  ['the refresh token', { [ME]: REFUSED, [REFRESH]: REFUSED }],
  ['both tokens without a reason', { [ME]: BARE_401, [REFRESH]: BARE_401 }],
  ['the refresh token with 400', { [ME]: BARE_401, [REFRESH]: { status: 400, json: { error: 'invalid_grant' } } }],
  ['the renewed token', { [ME]: REFUSED, [REFRESH]: { json: { tokens: renewedTokens } } }],
  ['the player', { [ME]: REFUSED, [REFRESH]: { status: 403, json: { error: 'banned' } } }],
])('the session ends if the service refuses %s', async (_what, answers) => {
  installFakeService(answers);
  await expect(refreshIfNeeded(oldSession)).resolves.toBeNull();
  expect(getAccessToken()).toBeNull();
  expect(await readStored()).toBeNull();
});

test("a renewal that completes after signing out doesn't sign the player in again", async () => {
  installFakeService({ [ME]: REFUSED, [REFRESH]: { json: { tokens: renewedTokens } } });
  const check = refreshIfNeeded(oldSession);
  // This sets the token to null at once. When the renewed tokens arrive, the current token is no
  // longer 'eski', so they are dropped before anything is saved.
  await clearSession();
  await expect(check).resolves.toBeNull();
  expect(getAccessToken()).toBeNull();
  expect(await readStored()).toBeNull();
});

test('signing out works even while the session is still being written', async () => {
  const { set } = secretStore;
  jest.spyOn(secretStore, 'set').mockImplementationOnce(async (key, text) => {
    // The delay makes the write slower than the removal. Without the queue, the removal would
    // finish first and the write would bring the record back.
    await new Promise((resolve) => setTimeout(resolve, 5));
    return set(key, text);
  });
  const saving = saveOwnUser(newestUser);
  await Promise.all([clearSession(), saving]);
  expect(await readStored()).toBeNull();
});

test("a record that couldn't be written is written with the next response, even if that has the same data", async () => {
  // The first write reports failure, so `lastSaved` isn't set and the second call isn't skipped as
  // a duplicate.
  jest.spyOn(secretStore, 'set').mockResolvedValueOnce(false);
  const richer = { ...newestUser, chips: 900 };
  await saveOwnUser(richer);
  await saveOwnUser(richer);
  expect((await readStored()).user).toEqual(richer);
});

test('two checks at the same time use the refresh token once', async () => {
  const sent = installFakeService({
    [ME]: [REFUSED, { json: { user: newestUser } }],
    [REFRESH]: { json: { tokens: renewedTokens } },
  });
  await Promise.all([refreshIfNeeded(oldSession), refreshIfNeeded(oldSession)]);
  expect(sent.filter(({ call }) => call === REFRESH)).toHaveLength(1);
});

// `isSessionOver` renews without asking for `/v1/me` first. That is asked only after a successful
// renewal, and its empty answer in the second row leaves the player's record as it was.
test.each<[boolean, string, Record<string, FakeAnswer | FakeAnswer[]>]>([
  [false, 'the connection is lost', { [ME]: REFUSED }],
  [false, 'the token can be renewed', { [ME]: { json: {} }, [REFRESH]: { json: { tokens: renewedTokens } } }],
  [true, 'the service refuses the renewal', { [ME]: REFUSED, [REFRESH]: REFUSED }],
])('after a 401, isSessionOver returns %s if %s', async (isOver, _situation, answers) => {
  installFakeService(answers);
  await expect(isSessionOver()).resolves.toBe(isOver);
});

test('uses a token that another window has renewed instead of renewing it again', async () => {
  const sent = installFakeService({ [REFRESH]: { json: { tokens: { access_token: 'üçüncü' } } } });
  // Writing past `saveSession` leaves 'eski' in memory, as if another window had renewed the
  // token. The service would answer a needless renewal with 'üçüncü', which the last check would
  // notice.
  await secretStore.set(KEY, JSON.stringify({ ...oldSession, tokens: renewedTokens }));
  await expect(isSessionOver()).resolves.toBe(false);
  expect([getAccessToken(), sent]).toEqual(['yeni', []]);
});

test("saving a player's record doesn't overwrite tokens that another window has renewed", async () => {
  await secretStore.set(KEY, JSON.stringify({ ...oldSession, tokens: renewedTokens }));
  // The stored token is 'yeni', but this window last saved 'eski', so nothing is written, not even
  // the new player record.
  await saveOwnUser({ ...newestUser, chips: 901 });
  expect((await readStored()).tokens).toEqual(renewedTokens);
});

test('everyone waiting for the session is notified once, at the latest after their timeout', async () => {
  jest.useFakeTimers();
  const resolved: string[] = [];
  void whenSessionReady(100).then(() => resolved.push('impatient'));
  // This one has the default limit of 15 seconds, so only `markSessionReady` can resolve it here.
  // Readiness is never reset, so no earlier test in this file may mark the session as ready.
  void whenSessionReady().then(() => resolved.push('patient'));
  await jest.advanceTimersByTimeAsync(100);
  expect(resolved).toEqual(['impatient']);
  markSessionReady();
  markSessionReady();
  await jest.advanceTimersByTimeAsync(0);
  expect(resolved).toEqual(['impatient', 'patient']);
  jest.useRealTimers();
  await whenSessionReady();
});

describe('a request whose access token has expired', () => {
  const [SPIN, CLAIM] = ['POST /v1/wheel/spin', 'POST /v1/daily/claim'];
  const paid = { json: { chips: 5 } };

  test.each([
    ['with', REFUSED],
    ['without', BARE_401],
  ])('is sent again after a single renewal if it was refused %s a reason', async (_given, refused) => {
    // The 20 ms keep the renewal in flight while both requests are refused, so that they have to
    // share it.
    const sent = installFakeService({
      [SPIN]: [refused, paid],
      [CLAIM]: [refused, paid],
      [REFRESH]: { json: { tokens: renewedTokens }, afterMs: 20 },
      [ME]: { json: { user: newestUser } },
    });
    await expect(Promise.all([api.wheelSpin(), api.dailyClaim()])).resolves.toEqual([paid.json, paid.json]);
    expect(sent.filter(({ call }) => call === REFRESH)).toHaveLength(1);
    const tokens = sent.filter(({ call }) => call === SPIN).map(({ headers }) => headers.Authorization);
    expect(tokens).toEqual(['Bearer eski', 'Bearer yeni']);
  });

  test('causes only one renewal, however often it is refused with the new token too', async () => {
    const tokens = { access_token: 'too new', refresh_token: 'r3' };
    const sent = installFakeService({ [SPIN]: BARE_401, [REFRESH]: { json: { tokens } }, [ME]: BARE_401 });
    // The first tap renews the token and is refused again. The later taps are refused with the
    // token from that renewal, and must not cause another.
    for (let tap = 0; tap < 3; tap += 1) await expect(api.wheelSpin()).rejects.toMatchObject({ status: 401 });
    expect(sent.filter(({ call }) => call === REFRESH)).toHaveLength(1);
    expect(getAccessToken()).toBe('too new');
  });

  test('is sent again after a renewal even if a gateway had refused the expired token when that was new', async () => {
    const spins = [BARE_401, BARE_401, paid, BARE_401, paid];
    const tokens = ['first', 'second'].map((access_token) => ({
      json: { tokens: { ...renewedTokens, access_token } },
    }));
    installFakeService({ [SPIN]: spins, [REFRESH]: tokens, [ME]: { json: { user: newestUser } } });
    await expect(api.wheelSpin()).rejects.toMatchObject({ status: 401 });
    await expect(api.wheelSpin()).resolves.toEqual(paid.json);
    const startedAt = Date.now();
    // An hour later, 'first' is no longer new. Its refusal now counts as expiry, so the fourth
    // answer leads to a second renewal and the fifth pays out.
    jest.spyOn(Date, 'now').mockReturnValue(startedAt + 3_600_000);
    await expect(api.wheelSpin()).resolves.toEqual(paid.json);
    jest.restoreAllMocks();
  });

  test('is refused if the session is over, which can still be checked afterwards', async () => {
    installFakeService({ [SPIN]: REFUSED, [REFRESH]: REFUSED });
    await expect(api.wheelSpin()).rejects.toMatchObject({ status: 401 });
    // `tokenRefused` renews with `canEndSession` set to false, so the tokens survive the refusal.
    // `isSessionOver` needs them to try the renewal again, and is the one that clears the session.
    expect(getAccessToken()).toBe('eski');
    await expect(isSessionOver()).resolves.toBe(true);
  });

  test('is not sent again for the next player', async () => {
    const sent = installFakeService({
      [SPIN]: [REFUSED, paid],
      [REFRESH]: { json: { tokens: renewedTokens }, afterMs: 20 },
    });
    const spin = api.wheelSpin();
    // The renewal takes 20 ms, so the next player signs in while it is under way. The 401 must
    // then reach the caller, because a repeat could spin the wheel for the wrong player.
    await new Promise((resolve) => setTimeout(resolve, 5));
    internalStoreState.signIns += 1;
    await saveSession({ tokens: { access_token: 'baska' }, user: { id: 'u2' } });
    await expect(spin).rejects.toMatchObject({ status: 401 });
    expect(sent.filter(({ call }) => call === SPIN)).toHaveLength(1);
  });

  test('can be followed up with its original token, even after the player has signed out', async () => {
    const LEAVE = 'POST /v1/tables/t1/leave';
    const sent = installFakeService({
      [SPIN]: [REFUSED, paid],
      [REFRESH]: { json: { tokens: renewedTokens } },
      [ME]: { json: { user: newestUser } },
      [LEAVE]: paid,
    });
    await api.wheelSpin();
    internalStoreState.signIns += 1;
    setTokens({ access_token: 'baska' });
    // The caller still has the token it started with. That was replaced during the spin, so 'yeni'
    // is sent, and not 'baska', which belongs to the next player.
    await api.leaveTable('t1', { token: 'eski' });
    expect(sent.at(-1)).toMatchObject({ call: LEAVE, headers: { Authorization: 'Bearer yeni' } });
  });
});
