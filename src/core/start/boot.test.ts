/*
 * Starts the app with a stored session against a fake service, and checks who is signed in,
 * whether maintenance is reported and which requests went out. `startApp` stores the session,
 * installs the answers, starts the boot and moves the fake clock on; a test can then move it
 * further to let late answers arrive. The store is put back to its initial state before each test,
 * but not between two starts within one test.
 */
import { secretStore } from '../../platform/secretStore';
import { unencryptedStore } from '../../platform/unencryptedStore';
import { getContent } from '../content';
import { type FakeAnswer, installFakeService } from '../service/fakeService';
import { getAccessToken } from '../service/http';
import { clearSession, whenSessionReady } from '../service/session';
import { warmupUiSfx } from '../sounds';
import { useAppStore } from '../store';
import { bootApp } from './boot';
import { bootstrapFromApi } from './bootstrap';
import { installContentLocale } from './contentLocale';

jest.mock('../../platform/secretStore');
jest.mock('../sounds', () => ({ warmupUiSfx: jest.fn() }));
jest.mock('./push');

const initialState = useAppStore.getState();
const session = {
  tokens: { access_token: 'eski', refresh_token: 'yenile' },
  user: { id: 'u1', name: 'Ayşe', chips: 900 },
};
/**
 * Used for the player's record and for the token refresh alike, since a session ends here only
 * when both are refused.
 */
const REFUSED = { status: 401, json: { error: 'unauthorized' } };

beforeEach(async () => {
  jest.useFakeTimers();
  await clearSession();
  // `true` replaces the whole state instead of merging, so nothing that an earlier test added
  // remains.
  useAppStore.setState(initialState, true);
});
afterEach(async () => {
  // Requests without a response are still waiting for their timeouts.
  await jest.advanceTimersByTimeAsync(60_000);
  jest.useRealTimers();
});

/** Starts the app with a stored session, and returns its state after this many seconds. */
async function startApp(answers: Record<string, FakeAnswer | FakeAnswer[]>, seconds = 12) {
  // Written before the boot begins, so that it finds a signed-in player. Each start writes the
  // same record again, with 900 chips.
  await secretStore.set('@pavra/session_v1', JSON.stringify(session));
  const sent = installFakeService(answers);
  let maintenance: boolean | undefined;
  // Not awaited, because the boot may depend on timers that stand still until the clock is moved
  // below. If it hasn't finished by then, `maintenance` stays undefined, so a test that expects
  // `false` also proves that the app opened in time.
  void bootApp().then((closed) => {
    maintenance = closed;
  });
  await jest.advanceTimersByTimeAsync(seconds * 1000);
  const { isAuthenticated, user } = useAppStore.getState();
  // The name counts only while the player is signed in, as the store may hold a user record
  // without that.
  return { maintenance, player: isAuthenticated ? user.name : null, sent };
}

/**
 * Builds the answers for calls that never get a response: `silent('GET /v1/me')` gives `{ 'GET
 * /v1/me': 'silent' }`.
 */
const silent = (...calls: string[]) => Object.fromEntries(calls.map((call) => [call, 'silent' as const]));

test.each<[string, Record<string, FakeAnswer>]>([
  ['without a network', {}],
  [
    'behind a captive portal',
    { 'GET /v1/health': { text: '<html>' }, 'GET /v1/me': { text: '<html>' }, 'GET /v1/config': { text: '<html>' } },
  ],
  ['while the service fails', { 'GET /v1/me': { status: 500 }, 'GET /v1/config': { status: 500 } }],
  ['with a service that never responds', silent('GET /v1/health', 'GET /v1/me', 'GET /v1/config')],
])('%s, the app opens and the player is still signed in', async (_situation, answers) => {
  expect(await startApp(answers)).toMatchObject({ maintenance: false, player: 'Ayşe' });
  // None of these failures is a refusal of the tokens, so the stored one must still be in use.
  expect(getAccessToken()).toBe('eski');
  await whenSessionReady();
});

test("the service's newer record replaces the stored one", async () => {
  expect(await startApp({ 'GET /v1/me': { json: { user: { id: 'u1', name: 'Ayşe Nur' } } } })).toMatchObject({
    player: 'Ayşe Nur',
  });
  // The new record must also reach the stored session, or the next start would show the old name.
  // If the session is gone, parsing the empty text throws and the test fails.
  expect(JSON.parse((await secretStore.get('@pavra/session_v1')) ?? '').user.name).toBe('Ayşe Nur');
});

test('sends no request twice, even though signing in also requests everything', async () => {
  // Requests everything a second time at the moment of signing in, while the boot is still making
  // its own requests.
  const stop = useAppStore.subscribe(({ isAuthenticated }, previous) => {
    if (isAuthenticated && !previous.isAuthenticated) void bootstrapFromApi(useAppStore);
  });
  const answers = {
    'GET /v1/me': { json: { user: session.user } },
    'GET /v1/config': { json: { games: ['okey101'] } },
  };
  const { sent } = await startApp(answers);
  stop();
  const calls = sent.map(({ call }) => call);
  expect(calls).toContain('GET /v1/discover');
  // The set drops repeated calls, so the lists are equal only if each call went out once.
  expect(calls).toEqual([...new Set(calls)]);
});

test('contacts the service before loading the sounds', async () => {
  // The mock sends a request of its own, so that the moment of loading shows up in the same list
  // as the calls to the service.
  jest.mocked(warmupUiSfx).mockImplementationOnce(() => void fetch('/sounds', {}).catch(() => undefined));
  const { sent } = await startApp({});
  const calls = sent.map(({ call }) => call);
  expect(calls).toContain('GET /sounds');
  expect(calls.indexOf('GET /sounds')).toBeGreaterThan(calls.indexOf('GET /v1/me'));
});

test('signs the player out if both tokens are refused', async () => {
  expect(await startApp({ 'GET /v1/me': REFUSED, 'POST /v1/auth/refresh': REFUSED })).toMatchObject({ player: null });
  expect(await secretStore.get('@pavra/session_v1')).toBeNull();
});

test('shows texts in the language chosen in an earlier run', async () => {
  installContentLocale();
  await unencryptedStore.set('okey_app_prefs_v1', '{"locale":"de"}');
  await startApp({});
  expect(getContent().gifts.items[0].name).toBe('Tee');
  // The setup before each test doesn't clear this store, so the language would carry over to the
  // tests that follow.
  await unencryptedStore.remove('okey_app_prefs_v1');
});

test.each([{}, silent('GET /v1/discover')])(
  'reports a closed service at once, even if the other requests get these responses: %j',
  async (otherAnswers) => {
    const answers = { 'GET /v1/config': { json: { settings: { maintenance_mode: 1 } } }, ...otherAnswers };
    // Only one second passes instead of twelve. A boot that waited for the silent request would
    // still be running, and `maintenance` would be undefined.
    expect(await startApp(answers, 1)).toMatchObject({ maintenance: true, player: 'Ayşe' });
  },
);

test('after restarting on an error, the balance is the newest one that the phone has received', async () => {
  await startApp({});
  useAppStore.getState().applyPurchaseBalance(5000, false);
  // The stored session says 900 chips again, but the store in memory still holds 5000, and the
  // second boot must not overwrite it with the older balance.
  await startApp({});
  expect(useAppStore.getState().user.chips).toBe(5000);
});

test.each<[string, FakeAnswer, string | null]>([
  ['a newer record', { afterMs: 15_000, json: { user: { id: 'u1', name: 'Ayşe Nur' } } }, 'Ayşe Nur'],
  ['a refusal', { afterMs: 15_000, ...REFUSED }, null],
])('%s that arrives after the app has opened is still applied', async (_what, answer, player) => {
  expect(await startApp({ 'GET /v1/me': answer, 'POST /v1/auth/refresh': REFUSED })).toMatchObject({ player: 'Ayşe' });
  // The answer comes after 15 seconds, while `startApp` stops at 12 with the stored player shown.
  // Moving on to 32 seconds lets it arrive, and for the refusal leaves time for the refresh that
  // is refused as well.
  await jest.advanceTimersByTimeAsync(20_000);
  const { isAuthenticated, user } = useAppStore.getState();
  expect(isAuthenticated ? user.name : null).toBe(player);
});
