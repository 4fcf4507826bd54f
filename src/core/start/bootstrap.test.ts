/*
 * Runs the app's launch loading against a fake service and checks what ends up in the store and
 * which requests were sent. `startApp` supplies fresh modules, `installFakeService` takes answers
 * keyed by method and path, and the test then calls the code and compares. The answers have to be
 * installed before the call that needs them, and a later installation takes over for the requests
 * that follow. A finished launch still has lists and single tables loading in the background, so
 * tests of these wait a few milliseconds more before they look at the store.
 */
import AsyncStorage from '@react-native-async-storage/async-storage';
import { useCallConfig } from '../callConfig';
import { GAME_KEYS } from '../catalog';
import { dateKey } from '../dailyStreak';
import { type FakeAnswer, installFakeService } from '../service/fakeService';
import { mapUser } from '../store/records';
import { waitAtMost } from '../waitAtMost';

// Also applies to the copies that `startApp` requires, so no test needs the phone's own secret
// storage.
jest.mock('../../platform/secretStore');

/**
 * Real time, not fake: 5 ms let answers without a delay arrive and the code that handles them run.
 * Tests with `afterMs` choose their delays around this value.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 5));
const json = (body: object): FakeAnswer => ({ json: body });
const REFUSED: FakeAnswer = { status: 401, json: { error: 'unauthorized' } };
/**
 * The 700 chips differ from the 500 that the signed-in player starts with below, so a balance of
 * 700 proves that this response was applied.
 */
const ME = { id: 'u1', name: 'Ayşe', chips: 700 };

/** Loads the module as a newly started app does. It remembers whether a configuration has ever arrived. */
function startApp() {
  let modules = {} as typeof import('./bootstrap') &
    typeof import('../store') &
    typeof import('../store/staleResponses') &
    typeof import('../service/api') &
    typeof import('../service/http') &
    typeof import('../service/fakePlayer');
  // `hasConfig`, `missing`, `currentRun` and the stopwatches are module variables, so they would
  // leak from one test into the next without a separate registry. All modules are required in one
  // callback so that they share the same store and tokens.
  jest.isolateModules(() => {
    modules = {
      ...require('./bootstrap'),
      ...require('../store'),
      ...require('../store/staleResponses'),
      ...require('../service/api'),
      ...require('../service/http'),
      ...require('../service/fakePlayer'),
    };
  });
  return modules;
}

test('without a network, uses safe settings and requests the configuration again at the next opportunity', async () => {
  const { bootstrapFromApi, refreshServerConfig, useAppStore } = startApp();
  installFakeService({});
  await expect(bootstrapFromApi(useAppStore)).resolves.toEqual({ ok: true, maintenance: false });
  const { appSettings, onlineCount } = useAppStore.getState();
  // Without a response, `countOnline` computes `Number(undefined) || 1`, which counts at least
  // this player.
  expect(onlineCount).toBe(1);
  expect(appSettings).toMatchObject({ game_types: 'okey101', game_state_okey101: 'on', game_state_okey: 'off' });

  const sent = installFakeService({ 'GET /v1/config': json({ settings: { maintenance_mode: '1' } }) });
  // The failed launch didn't start the one-minute stopwatch, so the first call may send its
  // request although it isn't forced. The second finds `currentRefresh` set and gets the same
  // promise, hence two results of true but one request.
  const both = [refreshServerConfig(useAppStore), refreshServerConfig(useAppStore, { force: true })];
  await expect(Promise.all(both)).resolves.toEqual([true, true]);
  // That refresh started the stopwatch, so this call resolves to false without a request. With
  // `force`, the call below skips the check and sends the second one.
  await expect(refreshServerConfig(useAppStore)).resolves.toBe(false);
  expect(sent).toHaveLength(1);
  await refreshServerConfig(useAppStore, { force: true });
  expect(sent).toHaveLength(2);

  // An outage doesn't change the configuration.
  installFakeService({});
  // `hasConfig` is true by now, so `loadConfig` leaves the settings alone instead of applying its
  // defaults, and '1' survives.
  await bootstrapFromApi(useAppStore);
  expect(useAppStore.getState().appSettings.maintenance_mode).toBe('1');
});

// In each row, only one clock passes the limit of 60,000 ms: the wall clock with 3,600,000 against
// 5000, then the monotonic one with 61,000 while the other runs backwards. A stopwatch that relied
// on a single clock would fail one of the rows.
test.each([
  ['slept for an hour, during which its monotonic clock stopped', 5000, 3_600_000],
  ['had its clock set back by an hour', 61_000, -3_600_000],
])('fetches the configuration again on a phone that %s', async (_what, monotonicMs, clockMs) => {
  const { refreshServerConfig, useAppStore } = startApp();
  const sent = installFakeService({ 'GET /v1/config': json({ games: ['okey101'] }) });
  const [monotonicStart, clockStart] = [performance.now(), Date.now()];
  await refreshServerConfig(useAppStore);
  jest.spyOn(performance, 'now').mockReturnValue(monotonicStart + monotonicMs);
  jest.spyOn(Date, 'now').mockReturnValue(clockStart + clockMs);
  await refreshServerConfig(useAppStore);
  // Restored before the assertion, so that a failure here doesn't leave the clocks frozen for
  // later tests.
  jest.restoreAllMocks();
  expect(sent).toHaveLength(2);
});

// `isInMaintenance` compares the setting as a string with '1'. The number 1 and the text '1'
// match, but 'true' and a missing value don't.
test.each([
  [1, true],
  ['1', true],
  ['true', false],
  [undefined, false],
])('a maintenance setting of %j closes the service to players: %s', async (maintenance_mode, maintenance) => {
  const { bootstrapFromApi, useAppStore } = startApp();
  installFakeService({ 'GET /v1/config': json({ settings: { maintenance_mode }, games: [] }) });
  await expect(bootstrapFromApi(useAppStore)).resolves.toEqual({ ok: true, maintenance });
});

test('the configuration controls features, games and calls', () => {
  const { applyServerConfig, useAppStore } = startApp();
  // These values come from an earlier configuration. The flag has to survive because flags are
  // merged, and the leagues because this configuration contains no `ranks`.
  useAppStore.setState({ featureFlags: { old: false }, ranks: [{ code: 'ALTIN' }] });
  applyServerConfig(useAppStore, {
    features: [
      { code: 'voice_call', enabled: 1, minLevel: '5' },
      { code: 'discover_enabled', enabled: true },
      { code: 'discover.enabled', enabled: false },
    ],
    games: ['okey101', 'okey'],
    gameStates: { renk: 'on', pisti: 'x' },
    settings: { game_types: 'all', bot_level: 2 },
  });
  // The two spellings of the discover flag contradict each other. The first alias pair copies
  // false from `discover.enabled` to `discover_enabled`, and the second copies it back, so the
  // dotted name wins. `game_types` comes from `games`, which is spread after the settings and thus
  // overrides 'all'.
  expect(useAppStore.getState()).toMatchObject({
    featureFlags: { old: false, voice_call: true, 'calls.voice': true, discover_enabled: false },
    featureRules: { voice_call: { minLevel: 5, minRank: '' } },
    ranks: [{ code: 'ALTIN' }],
    appSettings: { game_types: 'okey101,okey', bot_level: 2, game_state_renk: 'on', game_state_pisti: 'soon' },
  });
  expect(useCallConfig.getState().ready).toBe(false);
});

test("a league keeps the app's own name, colour and image if the service doesn't send them as text", () => {
  const { applyServerConfig, useAppStore } = startApp();
  const sent = { label: 5, color: 0xd4af37, imageUrl: {}, sort: '3' };
  applyServerConfig(useAppStore, {
    ranks: [
      { code: 'ALTIN', ...sent },
      { code: 7, label: 'Usta', color: '#123456' },
    ],
  });
  // `toEqual` ignores keys that are undefined, so the missing label, colour and image of ALTIN
  // mean that `rankOf` dropped them. The sort order '3' becomes 3, and a missing one becomes 0.
  expect(useAppStore.getState().ranks).toEqual([
    { code: 'ALTIN', sort: 3 },
    { code: '7', label: 'Usta', color: '#123456', sort: 0 },
  ]);
});

describe('with a signed-in player', () => {
  // This first call gives the variables their types. `beforeEach` replaces their values, so tests
  // must use these variables and not keep a copy from an earlier test.
  let { api, bootstrapFromApi, fetchMissingData, refreshOwnUser, setTokens, fakeSignIn, useAppStore } = startApp();
  const state = () => useAppStore.getState();
  const boot = (answers: Record<string, FakeAnswer | FakeAnswer[]>) => {
    // The test's answers are spread last, so a test can replace the default response to `/v1/me`.
    installFakeService({ 'GET /v1/me': json({ user: ME }), ...answers });
    return bootstrapFromApi(useAppStore);
  };

  beforeEach(async () => {
    await AsyncStorage.clear();
    ({ api, bootstrapFromApi, fetchMissingData, refreshOwnUser, setTokens, fakeSignIn, useAppStore } = startApp());
    fakeSignIn({ id: 'u1', chips: 500 });
  });
  // `settle` relies on real timers and would never finish if a test left the fake ones on.
  afterEach(() => jest.useRealTimers());

  const startTable = () => api.startTable('t1').catch(() => undefined);
  test.each<[string, () => Promise<unknown>, Record<string, FakeAnswer>]>([
    ['the response to starting a match was lost', startTable, {}],
    [
      'another phone has spent some chips',
      startTable,
      { 'POST /v1/tables/t1/start': { status: 409, json: { error: 'no', code: 'chips' } } },
    ],
    ["the balance couldn't be fetched after a match", () => refreshOwnUser(useAppStore), {}],
  ])('fetches the balance as soon as the service responds if %s', async (_which, act, answers) => {
    // The service doesn't deliver the balance during this first attempt. `handledStaleCount` must
    // then stay as it is, or the later attempts would consider the balance up to date.
    installFakeService(answers);
    await act();
    await fetchMissingData(useAppStore, false);
    await settle();
    const sent = installFakeService({ 'GET /v1/me': json({ user: ME }) });
    // The first pass fetches the balance and remembers the count for which it did so. The second
    // finds the same count and sends nothing. `fetchMissingData` doesn't wait for the balance,
    // hence the `settle` in each pass.
    for (const _look of ['first', 'second']) {
      await fetchMissingData(useAppStore, false);
      await settle();
    }
    expect(state().user.chips).toBe(700);
    expect(sent.filter(({ call }) => call === 'GET /v1/me')).toHaveLength(1);
  });

  test("fetches a configuration that was missing at launch, even if the phone's clock was set back since", async () => {
    // `passed` moves both clocks, whereas `back` only affects the wall clock.
    const setClocks = (passed: number, back: number) => {
      jest.spyOn(performance, 'now').mockReturnValue(1_000_000 + passed);
      jest.spyOn(Date, 'now').mockReturnValue(1_800_000_000_000 + passed - back);
    };
    setClocks(0, 0);
    await boot({ 'GET /v1/config': 'offline' });
    // This attempt fails too, but starts the stopwatch for the 15-second limit. Afterwards, 20
    // seconds pass on the monotonic clock while the wall clock ends up 3580 seconds earlier, and
    // the next attempt must still be allowed.
    await fetchMissingData(useAppStore, false);
    setClocks(20_000, 3_600_000);
    const sent = installFakeService({
      'GET /v1/me': json({ user: ME }),
      'GET /v1/config': json({ games: ['okey101'] }),
    });
    await fetchMissingData(useAppStore, false);
    jest.restoreAllMocks();
    expect(sent.some(({ call }) => call === 'GET /v1/config')).toBe(true);
  });

  test('fetches the blocked players and those to discover again if only these are missing', async () => {
    const monotonicMs = jest.spyOn(performance, 'now').mockReturnValue(2_000_000);
    await boot({ 'GET /v1/config': json({ games: ['okey101'] }), 'GET /v1/me/blocks': { status: 503 } });
    // The launch doesn't wait for `loadPeople`, which sets `missing.people` only at its end.
    await settle();
    const sent = installFakeService({
      'GET /v1/discover': json({ users: [{ id: 'u2' }] }),
      'GET /v1/me/blocks': json({ ids: ['u3'] }),
    });
    // Both passes are more than 15 seconds after the previous one, so the limit blocks neither.
    // The first loads both lists. The second sends nothing because nothing is missing any more, so
    // exactly two requests are expected.
    for (const passed of [20_000, 40_000]) {
      monotonicMs.mockReturnValue(2_000_000 + passed);
      await fetchMissingData(useAppStore, false);
    }
    jest.restoreAllMocks();
    expect([state().users.map(({ id }) => id), state().blockedUserIds]).toEqual([['u2'], ['u3']]);
    expect(sent.map(({ call }) => call)).toEqual(['GET /v1/me/blocks', 'GET /v1/discover']);
  });

  test('loads all lists', async () => {
    // 45 tables exceed `MAX_TABLES`, so only the first 30 are shown.
    const tables = Array.from({ length: 45 }, (_, id) => ({ id, players: [{ id: 'x' }], stake: 5 }));
    const result = await boot({
      'GET /v1/discover': json({ users: [ME, { id: 'g', isGuest: true }, { id: 'u2' }, null] }),
      [`GET /v1/tables?games=${GAME_KEYS}`]: json({ tables }),
      'GET /v1/tables/3': json({ table: { id: 3, players: [{ id: 'x' }], stake: 9 } }),
      'GET /v1/chats': json({
        threads: [
          { id: 'c:1', user: { id: 'u2' }, mine: 1, seen: '0' },
          { id: 'c:2', user: { id: 'u3' } },
        ],
      }),
      'GET /v1/me/blocks': json({ ids: ['u3'] }),
      'GET /v1/notifications': json({ notifications: [{ id: 5, title: 'Selam', read: '0', is_read: '1' }] }),
    });
    expect(result.ok).toBe(true);
    expect(state().user).toMatchObject({ name: 'Ayşe', chips: 700 });
    expect(state().tables).toHaveLength(30);
    // The records of single tables follow once the app is idle.
    await settle();
    expect(state().users.map(({ id }) => id)).toEqual(['u2']);
    // Only table 3 has a record of its own here, with a stake of 9. For table 2, `readTable` falls
    // back to the listed record with its stake of 5.
    expect(
      state()
        .tables.slice(2, 4)
        .map(({ stake }) => stake),
    ).toEqual([5, 9]);
    // The chat with u3 is missing because this player is among the blocked ones.
    expect(state().threads).toMatchObject([{ id: 'c:1', lastMine: true, lastSeen: false }]);
    expect(state().notifications).toMatchObject([{ id: '5', title: 'Selam', read: true, refId: '' }]);
  });

  test.each([
    ['a newer list has arrived', () => useAppStore.setState({ tables: [] })],
    ['the player has left', () => state().logout()],
  ])('requests tables one at a time, and stops once %s', async (_what, interrupt) => {
    const tables = Array.from({ length: 9 }, (_, id) => ({ id, players: [{ id: 'x' }] }));
    const sent = installFakeService({
      'GET /v1/me': json({ user: ME }),
      [`GET /v1/tables?games=${GAME_KEYS}`]: json({ tables }),
      'GET /v1/tables/0': { afterMs: 10, json: {} },
    });
    await bootstrapFromApi(useAppStore);
    await settle();
    interrupt();
    await new Promise((resolve) => setTimeout(resolve, 20));
    // The slash at the end keeps the request for the list itself, which continues with a question
    // mark, out of the count.
    expect(sent.filter(({ call }) => call.startsWith('GET /v1/tables/'))).toHaveLength(1);
  });

  // An empty list still sets `hasTables`. After a 503 there is no list at all, so `loadTables`
  // returns before it changes the store.
  test.each([
    ['no tables are open', json({ tables: [] }), true],
    ['the request fails', { status: 503 }, false],
  ])('distinguishes an empty list of tables from a missing one: %s', async (_what, respond, hasTables) => {
    useAppStore.setState({ tables: [], hasTables: false });
    await boot({ [`GET /v1/tables?games=${GAME_KEYS}`]: respond });
    expect(state().hasTables).toBe(hasTables);
  });

  test('treats null as an empty list of chats, notices and tables', async () => {
    useAppStore.setState({ hasTables: false, hasChats: false, hasNotices: false });
    await boot({
      [`GET /v1/tables?games=${GAME_KEYS}`]: json({ tables: null }),
      'GET /v1/chats': json({ threads: null }),
      'GET /v1/notifications': json({ notifications: null }),
    });
    await settle();
    expect(state()).toMatchObject({ hasTables: true, hasChats: true, hasNotices: true });
  });

  test('the blocked players are known before the long list of players to discover arrives', async () => {
    useAppStore.setState({ blockedUserIds: [] });
    await boot({
      'GET /v1/me/blocks': json({ ids: ['u3'] }),
      'GET /v1/discover': { afterMs: 30, json: { users: [] } },
    });
    // 5 ms are too short for the response with the players, which takes 30 ms. The blocked ones
    // must therefore be applied before `loadPeople` waits for the others.
    await settle();
    expect(state().blockedUserIds).toEqual(['u3']);
  });

  test("doesn't replace players that Keşfet has loaded by now", async () => {
    useAppStore.setState({ users: [] });
    await boot({
      'GET /v1/me/blocks': { afterMs: 20, json: { ids: [] } },
      'GET /v1/discover': json({ users: [{ id: 'u2' }] }),
    });
    // The blocked players take 20 ms, so `loadPeople` hasn't reached its check for existing
    // players yet. It then finds u9 and skips its own request.
    useAppStore.setState({ users: [mapUser({ id: 'u9' })] });
    await new Promise((resolve) => setTimeout(resolve, 40));
    expect(state().users.map(({ id }) => id)).toEqual(['u9']);
  });

  const dayKey = (daysAgo: number) => dateKey(new Date(Date.now() - daysAgo * 86_400_000));
  // The store starts with a claim today and a streak of 9, which would give a reward of 0. For an
  // unclaimed reward, the last claim has to become yesterday, so that the streak of 5 continues
  // and pays 90,000. Without any claim, the date is empty and the reward is 10,000.
  test.each([
    ['the reward was claimed today', { streak: 5, claimedToday: 1 }, 5, dayKey(0), 0],
    ['the reward can still be claimed today', { streak: 5, claimedToday: false }, 5, dayKey(1), 90_000],
    ['the player has never claimed a reward', { streak: 0, claimedToday: false }, 0, '', 10_000],
  ])("the service's streak replaces that of an earlier player if %s", async (_what, status, streak, date, reward) => {
    useAppStore.setState({ lastClaimDate: dayKey(0), dailyStreak: 9 });
    await boot({ 'GET /v1/daily/status': json(status) });
    expect(state()).toMatchObject({ dailyStreak: streak, lastClaimDate: date });
    expect(state().claimDailyBonus()).toBe(reward);
    await settle();
  });

  test("doesn't offer a reward that was claimed today, even if the response about it is the last to arrive", async () => {
    useAppStore.setState({ lastClaimDate: '', dailyStreak: 0 });
    // 700 ms lie between the limit of 500 ms for the first tab and that of 1500 ms for the reward,
    // so the launch passes only if it waits for the reward separately.
    await boot({ 'GET /v1/daily/status': { afterMs: 700, json: { streak: 5, claimedToday: true } } });
    expect(state().claimDailyBonus()).toBe(0);
  });

  test("a lost response about the daily reward doesn't keep the splash screen up for long", async () => {
    jest.useFakeTimers();
    // The launch should give up on the reward after 1.5 seconds. If it took more than 2 seconds,
    // `waitAtMost` would end first and the result below wouldn't match.
    const booting = waitAtMost(2000, boot({ 'GET /v1/daily/status': 'silent' }));
    await jest.advanceTimersByTimeAsync(21_000);
    await expect(booting).resolves.toEqual({ ok: true, maintenance: false });
  });

  test.each<[string, FakeAnswer]>([
    ['a service error', { status: 500 }],
    ["a captive portal's page", { text: '<html>' }],
    ['an empty response', {}],
    ['a lost connection', 'offline'],
  ])('changes nothing and signs nobody out after %s', async (_what, respond) => {
    // Gives the list an entry, so that a failed response treated as an empty list would be
    // noticed.
    state().blockUser('u3');
    const { user, users, threads, notifications, blockedUserIds } = state();
    const calls = ['me', 'discover', 'chats', 'daily/status', 'notifications', 'me/blocks', 'config', 'shop/packages'];
    await expect(boot(Object.fromEntries(calls.map((call) => [`GET /v1/${call}`, respond])))).resolves.toMatchObject({
      ok: true,
    });
    expect(state()).toMatchObject({ isAuthenticated: true, user, users, threads, notifications, blockedUserIds });
  });

  test('changes that the player makes during a request override its response', async () => {
    const booting = boot({
      'GET /v1/me': { json: { user: ME }, afterMs: 10 },
      'GET /v1/me/blocks': { json: { ids: [] }, afterMs: 10 },
      'GET /v1/me/notify-prefs': { json: { followNotif: true, profileViewNotif: false }, afterMs: 10 },
    });
    // The requests are already on their way, and their responses follow after 10 ms. The name is
    // then taken from the response, but the balance stays at 50,000 instead of 700.
    state().applyPurchaseBalance(50_000);
    state().blockUser('u3');
    await booting;
    expect(state()).toMatchObject({ user: { name: 'Ayşe', chips: 50_000 }, blockedUserIds: ['u3'] });
    // `applyServedPrefs` compares each setting with its value before the request. A change to
    // `followNotif` therefore doesn't prevent `profileViewNotif` from being applied.
    useAppStore.setState(({ prefs }) => ({ prefs: { ...prefs, followNotif: false } }));
    await new Promise((resolve) => setTimeout(resolve, 20));
    expect(state().prefs).toMatchObject({ profileViewNotif: false });
  });

  test('a refused token ends the session, whatever the configuration says', async () => {
    const config = json({ settings: { maintenance_mode: '1' } });
    // `loadEverything` returns as soon as `loadPlayer` reports a sign-out, so `maintenance` is
    // false although the configuration says '1'.
    await expect(boot({ 'GET /v1/me': REFUSED, 'GET /v1/config': config })).resolves.toEqual({
      ok: false,
      maintenance: false,
    });
    expect(state().isAuthenticated).toBe(false);
  });

  test("doesn't request the players to discover once the player has left", async () => {
    const sent = installFakeService({
      'GET /v1/me': json({ user: ME }),
      'GET /v1/me/blocks': { afterMs: 20, json: { ids: [] } },
    });
    // Resolves while the blocked players are still on their way. The player thus leaves before
    // `loadPeople` checks the sign-in again, which is the step that precedes the request for
    // players to discover.
    await bootstrapFromApi(useAppStore);
    setTokens(null);
    state().logout();
    await new Promise((resolve) => setTimeout(resolve, 40));
    expect(sent.map(({ call }) => call)).not.toContain('GET /v1/discover');
  });

  test('drops responses for a player who has left', async () => {
    const booting = boot({ 'GET /v1/chats': json({ threads: [{ id: 'c:1', user: { id: 'u2' } }] }) });
    state().logout();
    await booting;
    expect(state()).toMatchObject({ isAuthenticated: false, threads: [] });

    fakeSignIn({ id: 'u1' });
    let respond = () => {};
    // The executor runs at once, so `respond` is the real function before the launch starts. It
    // holds the player's record back until the test releases it.
    const after = new Promise<void>((resolve) => {
      respond = resolve;
    });
    const lateBoot = boot({ 'GET /v1/me': { json: { user: ME }, after } });
    // Gives the launch time to send its request, so that the player leaves while the response is
    // pending. The id 'guest' below then shows that the late record was dropped.
    await settle();
    setTokens(null);
    state().logout();
    respond();
    await expect(lateBoot).resolves.toMatchObject({ ok: false });
    expect(state()).toMatchObject({ isAuthenticated: false, user: { id: 'guest' } });
  });
});
