/*
 * Checks how a player gets back to the table they were at when the app closed or they signed out.
 * The first tests hand resumeFrom a record and fake service answers, then look at its result
 * ('table', 'game' or 'none') and at the store. The later ones install the module as at a start of
 * the app and drive it through the store, the stored record and fake timers. The app store is
 * reset before each test, but storage, the game session, tokens, pending reports and spies outlive
 * a test, so a test that changes them has to clear up or set its own starting value.
 */
import * as playerWindow from '../../platform/browserWindows';
import { unencryptedStore } from '../../platform/unencryptedStore';
import { appCallbacks } from '../appCallbacks';
import { navigationRef } from '../navigation';
import { type FakeAnswer, installFakeService } from '../service/fakeService';
import { useGameSession } from '../service/gameSession';
import { setTokens } from '../service/http';
import { useAppStore } from '../store';
import type { SavedGameInfo } from '../store/currentGame';
import { internalStoreState } from '../store/internalStoreState';
import type { StoreState } from '../store/storeTypes';
import { wantsKeepAwake } from './keepAwake';
import { activeTableOf, resumeFrom } from './resume';

jest.mock('../../platform/secretStore');
// Jest hoists this call above the imports, so the modules loaded below already get this
// navigation. It reports itself as ready and has no current route, and navigate only records its
// calls.
jest.mock('../navigation', () => ({
  navigationRef: {
    isReady: () => true,
    navigate: jest.fn(),
    getCurrentRoute: () => undefined,
    addListener: () => undefined,
  },
}));

/** Installs the module as a new start of the app does. */
function install() {
  // The isolated registry loads ./resume afresh, so nothing that the module remembers from an
  // earlier install carries over. The same registry would also load a second store, which the
  // tests couldn't reach. The doMock factories therefore hand over the instances imported above,
  // so that setState, spies and stored records act on what the new module uses.
  jest.isolateModules(() => {
    jest.doMock('../store', () => ({ useAppStore }));
    jest.doMock('../../platform/browserWindows', () => playerWindow);
    jest.doMock('../../platform/unencryptedStore', () => ({ unencryptedStore }));
    jest.doMock('../appCallbacks', () => ({ appCallbacks }));
    // This has to follow the doMock calls, because they aren't hoisted and affect only modules
    // required after them.
    require('./resume').installResume();
  });
}

const initialState = useAppStore.getState();
const joinTable = jest.fn(async () => ({ ok: true }));
const minutesAgo = (minutes: number) => Date.now() - minutes * 60_000;
/**
 * The time is fixed when the tests load. 19 minutes is recent enough to return to a lobby, while
 * the cases below with 21 minutes are too old. Tests that let minutes pass on fake timers store a
 * time of their own.
 */
const record = { at: minutesAgo(19), userId: 'u1', tableId: 't5' };

/**
 * Builds the service's answers for table t5. The position in the list becomes the seat: ['u1',
 * 'bot-1'] puts u1 on seat 0 and bot-1 on seat 1.
 */
const table = (status: string, players = ['u1', 'u2'], gameType = 'okey101') => ({
  'GET /v1/config': { json: { games: [] } },
  'GET /v1/tables/t5': {
    json: { table: { id: 't5', gameType, status, players: players.map((id, seat) => ({ seat, user: { id } })) } },
  },
});

beforeEach(() => {
  joinTable.mockClear();
  jest.mocked(navigationRef.navigate).mockClear();
  // The second argument replaces the whole state instead of merging into it, so a lobbyTable or
  // game set by an earlier test disappears.
  useAppStore.setState(
    { ...initialState, isAuthenticated: true, user: { ...initialState.user, id: 'u1' }, joinTable },
    true,
  );
});

test('returns a player who sat at a waiting table to its lobby', async () => {
  installFakeService(table('waiting'));
  await expect(resumeFrom(record)).resolves.toBe('table');
  expect(joinTable).toHaveBeenCalledWith('t5');
  expect(useAppStore.getState().tables[0].id).toBe('t5');
  expect(jest.mocked(navigationRef.navigate).mock.calls).toEqual([['Lobby']]);
});

// The last case differs from the old match against a bot further down, which is not resumed, by
// plays: true. With that mark, even a record of 200 minutes ago leads back to a match in which
// only a bot is left.
test.each([
  ['left minutes ago', record, ['u1', 'u2']],
  ['left hours ago because of an outage', { ...record, at: minutesAgo(200), plays: true }, ['u1', 'u2']],
  ['left hours ago and abandoned by all others', { ...record, at: minutesAgo(200), plays: true }, ['u1', 'bot-1']],
])(
  'puts the player in the lobby of a running match %s, which then opens the match',
  async (_when, savedRecord, ids) => {
    installFakeService(table('playing', ids));
    await expect(resumeFrom(savedRecord)).resolves.toBe('game');
    expect(useAppStore.getState().lobbyTable?.id).toBe('t5');
  },
);

test("doesn't deal a match again that another window is playing", async () => {
  const isFlagSetInOtherWindow = jest.spyOn(playerWindow, 'isFlagSetInOtherWindow').mockResolvedValue(true);
  installFakeService(table('playing', ['u1', 'bot-1']));
  await expect(resumeFrom(record)).resolves.toBe('none');
  // Only a match against bots is left to the other window.
  installFakeService(table('playing'));
  await expect(resumeFrom(record)).resolves.toBe('game');
  isFlagSetInOtherWindow.mockRestore();
});

test('leaves it to the player whether to continue a match saved on the phone', async () => {
  installFakeService(table('playing'));
  useAppStore.setState({ loadSavedGame: async () => ({ tableId: 't5' }) as SavedGameInfo });
  await expect(resumeFrom(record)).resolves.toBe('none');
  expect(useAppStore.getState().lobbyTable).toBeNull();
});

// In each case one condition for returning fails, while the others would allow it. The old match
// against a bot has no plays mark, so its age of 21 minutes rules it out.
test.each<[string, object | null, Parameters<typeof installFakeService>[0]]>([
  ['nothing was recorded', null, table('waiting')],
  ['the record is too old for a lobby', { ...record, at: minutesAgo(21) }, table('waiting')],
  ['the phone played the match itself, long ago', { ...record, at: minutesAgo(21) }, table('playing', ['u1', 'bot-1'])],
  ['another player sat there', { ...record, userId: 'u9' }, table('waiting')],
  ['the player had left', { ...record, tableId: null }, table('waiting')],
  ['the seat is gone', record, table('waiting', ['u2'])],
  ['the table is closed', record, table('closed')],
  ['there is no network', record, {}],
  ['a web page responds', record, { 'GET /v1/tables/t5': { text: '<html>' } }],
])('does nothing if %s', async (_situation, savedRecord, answers) => {
  installFakeService(answers);
  await expect(resumeFrom(savedRecord as typeof record | null)).resolves.toBe('none');
  expect(joinTable).not.toHaveBeenCalled();
  expect(useAppStore.getState().lobbyTable).toBeNull();
});

// An end counts as missed if the record is marked as playing, belongs to the signed-in player and
// the table is no longer playing. Neither the age of the record nor the loss of the seat matters:
// u1 gets the report even if only u2 still sits there.
test.each<[string, object, Parameters<typeof installFakeService>[0], boolean]>([
  ['ended, and the table is waiting again', {}, table('waiting'), true],
  ['ended, and the seat was given away', {}, table('waiting', ['u2']), true],
  ['ended long ago', { at: minutesAgo(200) }, table('waiting'), true],
  ['is still running', {}, table('playing'), false],
  ['is still running after a long outage', { at: minutesAgo(200) }, table('playing'), false],
  ['is still running without the others', { at: minutesAgo(200) }, table('playing', ['u1', 'bot-1']), false],
  ['had not begun', { plays: undefined }, table('waiting'), false],
  ["was another player's", { userId: 'u9' }, table('waiting'), false],
])('reports a missed end only if there was one: the match %s', async (_what, change, answers, isReported) => {
  const matchMissed = jest.spyOn(appCallbacks, 'matchMissed').mockImplementation();
  installFakeService(answers);
  // The change is spread last, so that { plays: undefined } can take away the mark set just before
  // it.
  await resumeFrom({ ...record, plays: true, ...change });
  expect(matchMissed.mock.calls).toEqual(isReported ? [['t5']] : []);
  matchMissed.mockRestore();
});

test("doesn't move a player who has sat down elsewhere by the time the service responds", async () => {
  installFakeService(table('playing'));
  // Not awaited on purpose: the next line has to seat the player at t8 before the answer about t5
  // is handled.
  const resumed = resumeFrom(record);
  useAppStore.setState({ lobbyTable: { id: 't8' } as StoreState['lobbyTable'] });
  await expect(resumed).resolves.toBe('none');
  expect(useAppStore.getState().lobbyTable?.id).toBe('t8');
});

// The two results are independent. A game played by the phone and a connection being set up keep
// the screen on although there is no table to return to. A finished phase without matchOver is
// just the pause between two rounds, so it still counts as playing.
test.each<[string, Partial<StoreState>, string | null, boolean]>([
  ['in a lobby', { lobbyTable: { id: 't5' } as StoreState['lobbyTable'] }, 't5', true],
  ['in a game', { game: { phase: 'playing', tableId: 't6' } as StoreState['game'] }, 't6', true],
  [
    'in a game played by the phone',
    { game: { phase: 'playing', tableId: 't-new-1' } as StoreState['game'] },
    null,
    true,
  ],
  ['between two rounds', { game: { phase: 'finished', tableId: 't6' } as StoreState['game'] }, 't6', true],
  ['after a game', { game: { phase: 'finished', matchOver: true, tableId: 't6' } as StoreState['game'] }, null, false],
  ['connecting to a game', { online: { status: 'connecting' } as StoreState['online'] }, null, true],
  ['at no table', {}, null, false],
])(
  'finds the table to return to, and whether to keep the screen on, for a player %s',
  (_place, change, tableId, awake) => {
    const state = { lobbyTable: null, game: null, online: null, ...change };
    expect(activeTableOf(state)).toBe(tableId);
    expect(wantsKeepAwake(state)).toBe(awake);
  },
);

// The game in the store is already over here, but the session still has a view and no end, so t6
// stays the active table. Setting the end is what releases it.
test('a match can be returned to until the service has reported its end', () => {
  const game = { gameType: 'pisti', phase: 'finished', matchOver: true, tableId: 't6' } as StoreState['game'];
  const state = { lobbyTable: null, game };
  useGameSession.setState({ view: { matchOver: true } as never });
  expect(activeTableOf(state)).toBe('t6');
  useGameSession.setState({ end: { outcome: 'win' } as never });
  expect(activeTableOf(state)).toBeNull();
  // The reset before each test doesn't cover the game session, so a leftover end or view would
  // affect later tests.
  useGameSession.setState({ view: null, end: null });
});

test("doesn't return to a match that the player declined while offline", async () => {
  const playing = table('playing', ['u1', 'bot-1']);
  // The service still lists u1 in the running match, because this report hasn't reached it yet.
  // The unsent report alone has to keep the player from being taken back.
  const declined = { userId: 'u1', tableId: 't5', leave: { abandon: false, playId: 7 } };
  internalStoreState.pendingReports = [declined];
  setTokens({ access_token: 'anahtar' });
  installFakeService(playing);
  await expect(resumeFrom(record)).resolves.toBe('none');
  expect(useAppStore.getState().lobbyTable).toBeNull();
  internalStoreState.pendingReports = [];
  // A retry that is still scheduled would otherwise run during a later test.
  clearTimeout(internalStoreState.retryTimer);
  setTokens(null);
});

test('a player who signed out of a match kept on the phone returns to it, even if somebody else signed in between', async () => {
  jest.useFakeTimers();
  await unencryptedStore.remove('@pavra/resume_v1');
  install();
  // Advancing by 0 ms also lets pending promises settle, so the start is done with the empty
  // storage before the game appears.
  await jest.advanceTimersByTimeAsync(0);
  const game = { gameType: 'okey', phase: 'playing', tableId: 't5', online: true } as StoreState['game'];
  useAppStore.setState({ game, endPlaySession: () => undefined });
  installFakeService(table('playing', ['u1', 'bot-1']));
  const seats: unknown[] = [];
  // u2 signs in first and must not be seated at t5, yet u1's claim to the table has to survive
  // that. u1 signs in three minutes after first signing out, which gives [undefined, 't5'].
  for (const id of ['u2', 'u1']) {
    useAppStore.getState().logout();
    await jest.advanceTimersByTimeAsync(60_000);
    useAppStore.setState({ isAuthenticated: true, user: { ...initialState.user, id } });
    await jest.advanceTimersByTimeAsync(60_000);
    seats.push(useAppStore.getState().lobbyTable?.id);
  }
  expect(seats).toEqual([undefined, 't5']);
  jest.useRealTimers();
});

test('after a start without a network, returns to the table as soon as there is one', async () => {
  jest.useFakeTimers();
  installFakeService({});
  // The shared record is already 19 minutes old, and this test lets another 70 seconds pass. A
  // fresh time keeps the age limit of a lobby out of it.
  await unencryptedStore.set('@pavra/resume_v1', JSON.stringify({ ...record, at: Date.now() }));
  install();
  await jest.advanceTimersByTimeAsync(60_000);
  // A failed attempt must leave the record in place, or there would be nothing to return to later.
  expect(JSON.parse((await unencryptedStore.get('@pavra/resume_v1')) ?? '')).toMatchObject({ tableId: 't5' });
  useAppStore.getState().logout();
  await jest.advanceTimersByTimeAsync(5000);
  installFakeService(table('waiting'));
  useAppStore.setState({ isAuthenticated: true, user: { ...initialState.user, id: 'u1' } });
  await jest.advanceTimersByTimeAsync(5000);
  expect(joinTable).toHaveBeenCalledWith('t5');
  jest.useRealTimers();
});

test.each([
  ['waits for the configuration, which says whether the service runs a match of 101', 'okey101', undefined],
  ['returns to a match of Pişti without the configuration, because the service always runs it', 'pisti', 't5'],
])('%s', async (_what, gameType, tableIdAtFirst) => {
  jest.useFakeTimers();
  // The first request for the configuration fails and the next one succeeds. After one second only
  // the Pişti player is seated; the 101 player has to follow by the fourth second, once the
  // configuration has arrived.
  const configurations: FakeAnswer[] = ['offline', { json: { games: [] } }];
  installFakeService({ ...table('playing', undefined, gameType), 'GET /v1/config': configurations });
  await unencryptedStore.set('@pavra/resume_v1', JSON.stringify({ ...record, at: Date.now() }));
  install();
  await jest.advanceTimersByTimeAsync(1000);
  expect(useAppStore.getState().lobbyTable?.id).toBe(tableIdAtFirst);
  await jest.advanceTimersByTimeAsync(3000);
  expect(useAppStore.getState().lobbyTable?.id).toBe('t5');
  jest.useRealTimers();
});

test('reporting the end of an old match waits for a network, even until the next start', async () => {
  jest.useFakeTimers();
  const matchMissed = jest.spyOn(appCallbacks, 'matchMissed').mockImplementation();
  installFakeService({});
  await unencryptedStore.set('@pavra/resume_v1', JSON.stringify({ ...record, at: minutesAgo(200), plays: true }));
  install();
  await jest.advanceTimersByTimeAsync(60_000);
  expect(matchMissed).not.toHaveBeenCalled();
  expect(JSON.parse((await unencryptedStore.get('@pavra/resume_v1')) ?? '')).toMatchObject({ tableId: 't5' });
  installFakeService(table('waiting'));
  await jest.advanceTimersByTimeAsync(5000);
  // Comparing the whole list of calls also proves that the end is reported just once, although
  // several attempts came before.
  expect(matchMissed.mock.calls).toEqual([['t5']]);
  matchMissed.mockRestore();
  jest.useRealTimers();
});

test('keeps the table on record while the player continues in another window', async () => {
  jest.useFakeTimers();
  const readRecord = async () => JSON.parse((await unencryptedStore.get('@pavra/resume_v1')) ?? '').tableId;
  install();
  await jest.advanceTimersByTimeAsync(0);
  const isFlagSetInOtherWindow = jest.spyOn(playerWindow, 'isFlagSetInOtherWindow').mockResolvedValue(true);
  // Leaving t1 here clears the table on record only if no other window has it open. The second
  // round sits down at t1 again, so its null comes from leaving and not from an empty start.
  for (const [isOpenElsewhere, tableId] of [
    [true, 't1'],
    [false, null],
  ] as const) {
    isFlagSetInOtherWindow.mockResolvedValue(isOpenElsewhere);
    useAppStore.setState({ lobbyTable: { id: 't1' } as StoreState['lobbyTable'] });
    await jest.advanceTimersByTimeAsync(400);
    useAppStore.setState({ lobbyTable: null });
    await jest.advanceTimersByTimeAsync(400);
    expect(await readRecord()).toBe(tableId);
  }
  isFlagSetInOtherWindow.mockRestore();
  jest.useRealTimers();
});

test('saves the table as soon as it changes', async () => {
  jest.useFakeTimers();
  // An unreadable record must not keep the module from installing and saving later changes.
  await unencryptedStore.set('@pavra/resume_v1', '{ damaged');
  install();
  await jest.advanceTimersByTimeAsync(0);
  const readRecord = async () => JSON.parse((await unencryptedStore.get('@pavra/resume_v1')) ?? '');
  // Both changes happen without a pause, so the later one, t2, has to win in storage.
  for (const id of ['t1', 't2']) useAppStore.setState({ lobbyTable: { id } as StoreState['lobbyTable'] });
  expect(await readRecord()).toEqual({ at: expect.any(Number), userId: 'u1', tableId: 't2' });
  // Being ready in the lobby already marks the record as playing, and taking it back removes the
  // mark. The match that starts next sets it again.
  useAppStore.setState({ lobbyReady: { u1: true } });
  expect(await readRecord()).toMatchObject({ tableId: 't2', plays: true });
  useAppStore.setState({ lobbyReady: {} });
  expect(await readRecord()).not.toHaveProperty('plays');
  useAppStore.setState({
    lobbyTable: null,
    game: { gameType: 'pisti', phase: 'playing', tableId: 't2', online: true } as StoreState['game'],
  });
  expect(await readRecord()).toMatchObject({ tableId: 't2', plays: true });
  useAppStore.setState({ game: null });
  // Leaving is recorded after pending promises have settled. The record then keeps the table as
  // leftId, while tableId becomes null.
  await jest.advanceTimersByTimeAsync(0);
  expect(await readRecord()).toMatchObject({ tableId: null, leftId: 't2' });
  jest.useRealTimers();
});
