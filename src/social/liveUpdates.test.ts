/*
 * Runs startLiveUpdates with the real store and service code against scripted answers and a fake
 * clock. Before each test the modules are loaded anew and a player is signed in; the test then
 * installs its answers, starts the polls and advances the time with `wait`. The first poll comes
 * at 0 ms and the next ones every LIVE_UPDATES_POLL_MS, so the n-th entry of a scripted list
 * belongs to the n-th poll. Results are read from the store, from the log of sent requests or, in
 * the last group, from the toasts that were raised.
 */
import AsyncStorage from '@react-native-async-storage/async-storage';
import { GAME_KEYS } from '../core/catalog';
import { fakeTable } from '../core/service/fakePlayer';
import { type FakeAnswer, installFakeService, type SentServiceRequest } from '../core/service/fakeService';
import { LIVE_UPDATES_POLL_MS } from './liveUpdates';

jest.mock('../platform/secretStore');
// The app counts as active throughout, and only isAppAway can be changed by a test. onAppActive
// never calls its listener, so the tracker isn't told of a return to the app here.
jest.mock('../platform/appState', () => ({
  isAppActive: () => true,
  isAppAway: jest.fn(() => false),
  onAppActive: () => () => {},
  onAppState: () => () => {},
}));
jest.mock('../core/navigation', () => ({
  navigationRef: { isReady: jest.fn(() => true), getCurrentRoute: jest.fn(() => ({ name: 'Main' })) },
}));

/**
 * Loads new copies of the modules, as a newly started app does. The old copies remember what couldn't be loaded in the
 * previous test.
 */
function freshApp() {
  // All modules are merged into one object so that a test gets the store, the session and the
  // mocks from the same set of copies. If two modules exported the same name, the one spread last
  // would win.
  let modules = {} as typeof import('./liveUpdates') &
    typeof import('./toast/toast') &
    typeof import('../core/navigation') &
    typeof import('../core/service/api') &
    typeof import('../core/service/fakePlayer') &
    typeof import('../core/service/http') &
    typeof import('../core/service/session') &
    typeof import('../core/start/bootstrap') &
    typeof import('../core/store') &
    typeof import('../platform/appState');
  // The mock factories run again for each set of copies as well. A return value that one test
  // gives to navigationRef or isAppAway is therefore gone in the next.
  jest.isolateModules(() => {
    modules = {
      ...require('./liveUpdates'),
      ...require('./toast/toast'),
      ...require('../core/navigation'),
      ...require('../core/service/api'),
      ...require('../core/service/fakePlayer'),
      ...require('../core/service/http'),
      ...require('../core/service/session'),
      ...require('../core/start/bootstrap'),
      ...require('../core/store'),
      ...require('../platform/appState'),
    };
  });
  return modules;
}
/**
 * Declared with `let` because beforeEach assigns the new copies to the same names. Helpers such as
 * `state` look the name up when they are called and so reach the current store. A test that kept
 * an old copy would change a store that the running polls don't use.
 */
let {
  api,
  bootstrapFromApi,
  getAccessToken,
  isAppAway,
  navigationRef,
  saveSession,
  fakeSignIn,
  startLiveUpdates,
  useAppStore,
  useCurrentToast,
} = freshApp();

/**
 * The query is part of the key under which the answer is found. Building it from the catalog keeps
 * it in step when a game is added.
 */
const TABLES = `GET /v1/tables?games=${GAME_KEYS}`;
const json = (body: object): FakeAnswer => ({ json: body });
const chat = (lastMessage: string, more = {}) =>
  json({ threads: [{ id: 'c:1', user: { id: 'u2' }, lastMessage, updatedAt: '1', ...more }] });
const state = () => useAppStore.getState();
/**
 * Lets promises settle between the timers, which a poll needs to get from its request to the
 * store.
 */
const wait = (ms: number) => jest.advanceTimersByTimeAsync(ms);
const count = (sent: SentServiceRequest[], wanted: string) => sent.filter(({ call }) => call === wanted).length;

let stop = () => {};
beforeEach(async () => {
  jest.useFakeTimers();
  await AsyncStorage.clear();
  ({
    api,
    bootstrapFromApi,
    getAccessToken,
    isAppAway,
    navigationRef,
    saveSession,
    fakeSignIn,
    startLiveUpdates,
    useAppStore,
    useCurrentToast,
  } = freshApp());
  // Must come after freshApp, because it signs the player in to the new copies. startLiveUpdates
  // polls only while somebody is signed in.
  fakeSignIn({ id: 'u1' });
});
afterEach(async () => {
  stop();
  // Gives delayed answers time to arrive on the fake clock, so that they don't run into the next
  // test. The longest delay used here is 10 seconds.
  await wait(30_000);
  jest.useRealTimers();
});

test('updates the lists, and a poll without news leaves the store unchanged', async () => {
  const lobbyTable = fakeTable({ id: 'own' });
  useAppStore.setState({ lobbyTable });
  // The service sends the count as text here, and the store must hold the number 40. Of the
  // tables, b has started and c is empty, so the list becomes the player's own table followed by
  // a.
  installFakeService({
    'GET /v1/online': json({ online: '40' }),
    'GET /v1/chats': chat('selam'),
    'GET /v1/notifications': json({ notifications: [{ id: 1, read: false }] }),
    [TABLES]: json({
      tables: [
        { id: 'a', players: [{ id: 'x' }] },
        { id: 'b', players: [{ id: 'y' }], status: 'playing' },
        { id: 'c', players: [] },
      ],
    }),
  });
  stop = startLiveUpdates();
  await wait(0);
  expect(state()).toMatchObject({ onlineCount: 40, threads: [{ id: 'c:1' }], notifications: [{ id: '1' }] });
  expect(state().tables.map(({ id }) => id)).toEqual(['own', 'a']);

  const before = state();
  await wait(3 * LIVE_UPDATES_POLL_MS);
  // Compares identity, not content: setting even an equal value would make a new state object and
  // render again whatever depends on it.
  expect(state()).toBe(before);
});

test('requests only chats and notices while the app is in the background', async () => {
  const sent = installFakeService({});
  jest.mocked(isAppAway).mockReturnValue(true);
  stop = startLiveUpdates();
  // Covers just the first round. `poll` makes that call even in the background, so
  // refreshOnlineAndTables has to check isAppAway itself, while the chats and notices are
  // requested regardless.
  await wait(0);
  jest.mocked(isAppAway).mockReturnValue(false);
  expect(sent.map(({ call }) => call)).toEqual(['GET /v1/chats', 'GET /v1/notifications']);
});

test('new messages arrive even if less urgent requests get no response', async () => {
  // The request for the online count never gets an answer. The two chat answers are used at 0 and
  // 3000 ms, so "gel" can arrive only if the pending request doesn't hold up the second poll.
  installFakeService({ 'GET /v1/online': 'silent', 'GET /v1/chats': [chat('selam'), chat('gel')] });
  stop = startLiveUpdates();
  await wait(LIVE_UPDATES_POLL_MS);
  expect(state().threads).toMatchObject([{ lastMessage: 'gel' }]);
});

test("a received gift and a decision on a photo reload the player's record, once each", async () => {
  // The capital İ matters: plain toLowerCase turns it into an i with a combining dot, and "hediye"
  // would not be found in the result. The last chat entry also names a gift, but is marked as the
  // player's own message and must not cause a reload.
  const sent = installFakeService({
    'GET /v1/me': json({ user: { id: 'u1', chips: 77 } }),
    'GET /v1/chats': [
      chat('HEDİYE gönderdi'),
      chat('selam'),
      chat('Elif HEDİYE gönderdi'),
      chat('Hediye', { mine: true }),
    ],
    'GET /v1/notifications': [
      json({}),
      json({}),
      json({}),
      json({}),
      json({ notifications: [{ id: 1, kind: 'photo' }] }),
    ],
  });
  stop = startLiveUpdates();
  // At 5999 ms two polls have run: the first gift was already there, and "selam" is none. The poll
  // at 6000 brings a new gift, and the one at 12,000 the photo notice. The test ends before 30
  // seconds, when the regular check for other phones would request the same record.
  await wait(2 * LIVE_UPDATES_POLL_MS - 1);
  expect(count(sent, 'GET /v1/me')).toBe(0);
  await wait(LIVE_UPDATES_POLL_MS);
  expect(count(sent, 'GET /v1/me')).toBe(1);
  expect(state().user.chips).toBe(77);
  await wait(5 * LIVE_UPDATES_POLL_MS);
  expect(count(sent, 'GET /v1/me')).toBe(2);
});

test("loads changes from the player's other phones every half minute, and at once if a chat is gone", async () => {
  const elif = { id: 'u2' };
  const sent = installFakeService({
    'GET /v1/chats': [chat('selam'), json({ threads: [] })],
    'GET /v1/me': [json({ user: { id: 'u1', name: 'Ada', chips: 50 } }), json({ user: { id: 'u1', name: 'Ece' } })],
    'GET /v1/me/blocks': json({ ids: [elif.id] }),
  });
  stop = startLiveUpdates();
  // The second poll, at 3 seconds, no longer lists c:1. That starts the check at once and also
  // restarts the half minute.
  await wait(LIVE_UPDATES_POLL_MS);
  expect(state()).toMatchObject({ user: { name: 'Ada', chips: 50 }, blockedUserIds: [elif.id] });
  await wait(25_000);
  expect(count(sent, 'GET /v1/me')).toBe(1);
  // Moves from 28 to 38 seconds. The half minute that began at 3 seconds ends at 33, and the
  // comparison is strict, so the poll at 36 is the latest that can start the next check.
  await wait(10_000);
  expect(state().user.name).toBe('Ece');
  const before = state();
  await wait(40_000);
  expect([state().user, state().blockedUserIds]).toEqual([before.user, before.blockedUserIds]);
  // The check runs once more in these 40 seconds and brings the same record, which must not
  // replace the user object.
  expect(state().user).toBe(before.user);
});

test("an older record doesn't undo changes on this phone", async () => {
  installFakeService({
    'GET /v1/chats': json({}),
    'GET /v1/me': json({ user: { id: 'u1', chips: 10_000 } }),
    'POST /v1/chats/c%3A1/hide': { afterMs: 10_000 },
  });
  stop = startLiveUpdates();
  // Stops shortly before the regular check is due. The hide request then stays in flight from 28
  // to 38 seconds, so the check just after 30 seconds gets its record while a change is still on
  // its way. Taking in that record would put the chips back to 10,000 instead of 9700.
  await wait(28_000);
  void api.hideChat('c:1');
  state().addChips(-300);
  await wait(8000);
  expect(state().user.chips).toBe(9700);
});

test('loads the messages of the open chat on every poll', async () => {
  jest.mocked(navigationRef.getCurrentRoute).mockReturnValue({ key: 'k', name: 'Chat', params: { threadId: 'c:1' } });
  const sent = installFakeService({ 'GET /v1/chats': chat('selam') });
  stop = startLiveUpdates();
  await wait(LIVE_UPDATES_POLL_MS);
  expect(count(sent, 'GET /v1/chats/c%3A1/messages')).toBe(2);
});

test('a start without a network is completed once the service responds', async () => {
  installFakeService({});
  await bootstrapFromApi(useAppStore);
  expect(state().appSettings).toMatchObject({ game_state_okey: 'off' });
  // The empty chats answer is enough: pollOnce calls fetchMissingData as soon as either list gets
  // a response, whatever it contains.
  installFakeService({
    'GET /v1/chats': json({}),
    'GET /v1/config': json({ gameStates: { okey: 'on' }, games: ['okey101', 'okey'] }),
    'GET /v1/me': json({ user: { id: 'u1', chips: 77 } }),
  });
  stop = startLiveUpdates();
  await wait(LIVE_UPDATES_POLL_MS);
  expect(state()).toMatchObject({ user: { chips: 77 }, appSettings: { game_state_okey: 'on' } });
});

test('an expired token is renewed without a restart', async () => {
  await saveSession({ tokens: { access_token: 'anahtar', refresh_token: 'yenile' }, user: { id: 'u1' } });
  const refused = { status: 401, json: { error: 'unauthorized' } };
  // A refused poll brings no lists, but a 401 sets isRefused, and that alone makes pollOnce call
  // fetchMissingData. Any other error would leave the poll without effect until the next one.
  installFakeService({
    'GET /v1/chats': [refused, refused, chat('selam')],
    'GET /v1/me': [refused, json({ user: { id: 'u1', chips: 77 } })],
    'POST /v1/auth/refresh': json({ tokens: { access_token: 'yeni', refresh_token: 'yenile2' } }),
  });
  stop = startLiveUpdates();
  await wait(20_000);
  expect(state()).toMatchObject({ user: { chips: 77 }, threads: [{ lastMessage: 'selam' }] });
  expect(getAccessToken()).toBe('yeni');
});

test("a slow request isn't repeated while it is in flight, and its response is ignored once the player has signed out", async () => {
  const slow: FakeAnswer = { json: { online: 9 }, afterMs: 2.5 * LIVE_UPDATES_POLL_MS };
  const sent = installFakeService({ 'GET /v1/online': slow });
  stop = startLiveUpdates();
  await wait(2 * LIVE_UPDATES_POLL_MS);
  // With a delay of 7.5 seconds the first request is still open at 3 and 6 seconds, so those ticks
  // must not send another.
  expect(count(sent, 'GET /v1/online')).toBe(1);
  state().logout();
  await wait(10 * LIVE_UPDATES_POLL_MS);
  expect(count(sent, 'GET /v1/online')).toBe(1);
  // The answer came 1.5 seconds after the logout; isWanted keeps its 9 out of the store.
  expect(state().onlineCount).toBe(0);
});

describe('toasts', () => {
  const elif = { id: 'u2', name: 'Elif' };
  // updatedAt follows the text, so a thread with the same text and unread count is unchanged, and
  // one with a new text is changed.
  const thread = (lastMessage: string, unread = 1, more = {}) => ({
    id: 'c:1',
    user: elif,
    lastMessage,
    unread,
    updatedAt: lastMessage,
    ...more,
  });
  const notice = (id: number, more = {}) => ({
    id,
    kind: 'follow',
    refId: 'u9',
    actorName: 'Can',
    body: 'takip',
    ...more,
  });
  // Targets of notices carry a screen, which is empty because the notices above name none. Targets
  // of messages have no screen.
  const followToast = ['Can', 'takip', { kind: 'follow', refId: 'u9', screen: '' }];
  const giftToast = ['Can', 'takip', { kind: 'gift', refId: 'c:1', screen: '' }];
  const messageToast = (title: string, body: string) => [title, body, { kind: 'message', refId: 'c:1' }];

  /**
   * Simulates one poll for each entry of `polls`, which contains the service's lists of chats and notices. If a list is
   * missing, the request for it fails. Returns the title, text and target of each toast.
   */
  async function collectToasts(polls: { chats?: object[]; notices?: object[] }[], before = () => {}) {
    // Keeps one answer per poll even where a list is missing, so that the later entries stay with
    // their polls.
    const answers = (list: (object | undefined)[], name: string) =>
      list.map((one): FakeAnswer => (one ? { json: { [name]: one } } : 'offline'));
    installFakeService({
      'GET /v1/chats': answers(
        polls.map(({ chats }) => chats),
        'threads',
      ),
      'GET /v1/notifications': answers(
        polls.map(({ notices }) => notices),
        'notifications',
      ),
    });
    const toasts: unknown[] = [];
    // Clearing the toast also notifies this listener, hence the check for null.
    const stopWatching = useCurrentToast.subscribe(
      ({ toast }) => toast && toasts.push([toast.title, toast.body, toast.to]),
    );
    before();
    stop = startLiveUpdates();
    // The first poll runs at 0, so three polls end at 6000 ms. The extra 10 ms let the last
    // answers through without reaching another poll.
    await wait((polls.length - 1) * LIVE_UPDATES_POLL_MS + 10);
    stopWatching();
    return toasts;
  }

  // Runs after the outer beforeEach and so changes the navigation mock of the new copies, which
  // starts on Main.
  beforeEach(() => jest.mocked(navigationRef.getCurrentRoute).mockReturnValue({ key: 'k', name: 'Welcome' }));

  // Each row holds the polls and the toasts expected in order. Notices come before messages, and a
  // list that starts with notice 2 gives the toast of notice 1 first. In the row about a gift
  // already announced, the second poll brings the notice and the third the chat message, which
  // must stay silent. In the row after it both arrive together, and the next message still gets
  // its own toast.
  test.each<[string, Parameters<typeof collectToasts>[0], unknown[]]>([
    ['no toast for what was already there at the start', [{ chats: [thread('selam')], notices: [notice(1)] }], []],
    [
      'one toast each for a message and a notice',
      [
        { chats: [thread('selam')], notices: [] },
        { chats: [thread('orada mısın?', 2)], notices: [notice(1)] },
        { chats: [thread('orada mısın?', 2)], notices: [notice(1)] },
      ],
      [followToast, messageToast('Elif yazdı', 'orada mısın?')],
    ],
    [
      'a gift toast only if the message is a gift',
      [
        { chats: [thread('selam')] },
        { chats: [thread('hediye ister misin?', 2)] },
        { chats: [thread('Gül hediyesi gönderildi', 3)] },
      ],
      [messageToast('Elif yazdı', 'hediye ister misin?'), messageToast('Elif hediye gönderdi', '🎁 Gül hediyesi')],
    ],
    [
      'toasts for several notices that arrive together, the newest last',
      [
        { chats: [], notices: [] },
        { chats: [], notices: [notice(2, { body: 'yeni' }), notice(1)] },
      ],
      [followToast, ['Can', 'yeni', { kind: 'follow', refId: 'u9', screen: '' }]],
    ],
    [
      'a player without a name as “Birisi”',
      [{ chats: [thread('selam')] }, { chats: [thread('kimim ben?', 2, { user: { id: 'u2' } })] }],
      [messageToast('Birisi yazdı', 'kimim ben?')],
    ],
    [
      'no toast for what the player has written, or read elsewhere',
      [{ chats: [thread('selam')] }, { chats: [thread('sana da', 0, { mine: true })] }],
      [],
    ],
    [
      "no toast for the player's own message that arrives late, after the other player's",
      [{ chats: [thread('neredesin?')] }, { chats: [thread('/media/foto.gif', 1, { mine: true })] }],
      [],
    ],
    [
      'no toast for old notices after a start without a network',
      [{}, { chats: [thread('selam')], notices: [notice(1)] }, { chats: [], notices: [notice(2), notice(1)] }],
      [followToast],
    ],
    [
      'no second toast for a gift that a notice has announced',
      [
        { chats: [thread('selam')], notices: [] },
        { chats: [thread('selam')], notices: [notice(1, { kind: 'gift', refId: 'c:1' })] },
        { chats: [thread('Gül hediyesi gönderildi', 2)], notices: [] },
      ],
      [giftToast],
    ],
    [
      'another toast for a message right after a gift',
      [
        { chats: [thread('selam')], notices: [] },
        { chats: [thread('Gül hediyesi gönderildi', 2)], notices: [notice(1, { kind: 'gift', refId: 'c:1' })] },
        { chats: [thread('beğendin mi?', 3)], notices: [] },
      ],
      [giftToast, messageToast('Elif yazdı', 'beğendin mi?')],
    ],
  ])('shows %s', async (_rule, polls, toasts) => {
    expect(await collectToasts(polls)).toEqual(toasts);
  });

  // Without a condition the second poll would raise one message toast, as in the table above, so
  // an empty result shows that the condition held it back.
  const newMessagePolls = [{ chats: [thread('selam')] }, { chats: [thread('orada mısın?', 2)] }];
  // The conditions are functions because the table is built before beforeEach has run; called
  // inside the test, they reach its own copies. In the first row the route names thread th-u2, not
  // c:1, so the open chat can be recognised only by its user, u2.
  test.each<[string, () => void]>([
    [
      'while the chat with the new message is open',
      () =>
        jest
          .mocked(navigationRef.getCurrentRoute)
          .mockReturnValue({ key: 'k', name: 'Chat', params: { threadId: 'th-u2', userId: 'u2' } }),
    ],
    ['while the player has a gate to pass', () => jest.mocked(navigationRef.isReady).mockReturnValue(false)],
    ['for a message from a blocked player', () => useAppStore.setState({ blockedUserIds: ['u2'] })],
    [
      'for a message if the player has turned these toasts off',
      () => useAppStore.setState(({ prefs }) => ({ prefs: { ...prefs, msgNotif: false } })),
    ],
  ])('shows no toast %s', async (_where, before) => {
    const { prefs } = state();
    expect(await collectToasts(newMessagePolls, before)).toEqual([]);
    useAppStore.setState({ prefs, blockedUserIds: [] });
    jest.mocked(navigationRef.isReady).mockReturnValue(true);
  });
});
