import { plainStore } from '../../platform/plainStore';
import * as playerWindow from '../../platform/playerWindow';
import { navigationRef } from '../navigation';
import { reactions } from '../reactions';
import { fakeService } from '../service/fakeService';
import { useGameSession } from '../service/gameSession';
import { setTokens } from '../service/http';
import { useAppStore } from '../store';
import { storeGuards } from '../store/storeGuards';
import type { AppState } from '../store/storeTypes';
import type { SavedGameInfo } from '../store/tableGame';
import { wantsKeepAwake } from './keepAwake';
import { activeTableOf, resumeFrom } from './resume';

jest.mock('../../platform/secretStore');
jest.mock('../navigation', () => ({
  navigationRef: {
    isReady: () => true,
    navigate: jest.fn(),
    getCurrentRoute: () => undefined,
    addListener: () => undefined,
  },
}));

/** As at another start of the app. */
function install() {
  jest.isolateModules(() => {
    jest.doMock('../store', () => ({ useAppStore }));
    jest.doMock('../../platform/playerWindow', () => playerWindow);
    jest.doMock('../../platform/plainStore', () => ({ plainStore }));
    jest.doMock('../reactions', () => ({ reactions }));
    require('./resume').installResume();
  });
}

const start = useAppStore.getState();
const joinTable = jest.fn(async () => ({ ok: true }));
const minutesAgo = (minutes: number) => Date.now() - minutes * 60_000;
const record = { at: minutesAgo(19), userId: 'u1', tableId: 't5' };

const table = (status: string, players = ['u1', 'u2']) => ({
  'GET /v1/tables/t5': {
    json: { table: { id: 't5', status, players: players.map((id, seat) => ({ seat, user: { id } })) } },
  },
});

beforeEach(() => {
  joinTable.mockClear();
  jest.mocked(navigationRef.navigate).mockClear();
  useAppStore.setState({ ...start, isAuthenticated: true, user: { ...start.user, id: 'u1' }, joinTable }, true);
});

test('a player who sat at a waiting table is back in its lobby', async () => {
  fakeService(table('waiting'));
  await expect(resumeFrom(record)).resolves.toBe('table');
  expect(joinTable).toHaveBeenCalledWith('t5');
  expect(useAppStore.getState().tables[0].id).toBe('t5');
  expect(jest.mocked(navigationRef.navigate).mock.calls).toEqual([['Lobby']]);
});

test.each([
  ['a moment ago', record, ['u1', 'u2']],
  ['before the service stood still for hours', { ...record, at: minutesAgo(200), plays: true }, ['u1', 'u2']],
  ['that all others had left before', { ...record, at: minutesAgo(200), plays: true }, ['u1', 'bot-1']],
])('a player who sat at a running table %s is handed to its lobby, which enters the game', async (_when, held, ids) => {
  fakeService(table('playing', ids));
  await expect(resumeFrom(held)).resolves.toBe('game');
  expect(useAppStore.getState().lobbyTable?.id).toBe('t5');
});

test('a match that another window plays by itself is not dealt a second time', async () => {
  const asked = jest.spyOn(playerWindow, 'isShownElsewhere').mockResolvedValue(true);
  fakeService(table('playing', ['u1', 'bot-1']));
  await expect(resumeFrom(record)).resolves.toBe('none');
  // One among people runs on the service, and goes on where its player is now.
  fakeService(table('playing'));
  await expect(resumeFrom(record)).resolves.toBe('game');
  asked.mockRestore();
});

test("a match that is saved on the phone is left to the player's own choice", async () => {
  fakeService(table('playing'));
  useAppStore.setState({ loadSavedGame: async () => ({ tableId: 't5' }) as SavedGameInfo });
  await expect(resumeFrom(record)).resolves.toBe('none');
  expect(useAppStore.getState().lobbyTable).toBeNull();
});

test.each<[string, object | null, Parameters<typeof fakeService>[0]]>([
  ['nothing was recorded', null, table('waiting')],
  ['the record is too old for a lobby', { ...record, at: minutesAgo(21) }, table('waiting')],
  ['the phone played by itself, long ago', { ...record, at: minutesAgo(21) }, table('playing', ['u1', 'bot-1'])],
  ['another player sat there', { ...record, userId: 'u9' }, table('waiting')],
  ['the player had left', { ...record, tableId: null }, table('waiting')],
  ['the seat is gone', record, table('waiting', ['u2'])],
  ['the table is closed', record, table('closed')],
  ['there is no network', record, {}],
  ['a page answers', record, { 'GET /v1/tables/t5': { text: '<html>' } }],
])('nothing happens when %s', async (_situation, held, answers) => {
  fakeService(answers);
  await expect(resumeFrom(held as typeof record | null)).resolves.toBe('none');
  expect(joinTable).not.toHaveBeenCalled();
  expect(useAppStore.getState().lobbyTable).toBeNull();
});

test.each<[string, object, Parameters<typeof fakeService>[0], boolean]>([
  ['ended, and the table waits again', {}, table('waiting'), true],
  ['ended, and the seat was given away', {}, table('waiting', ['u2']), true],
  ['ended long ago', { at: minutesAgo(200) }, table('waiting'), true],
  ['goes on', {}, table('playing'), false],
  ['goes on after a long stop', { at: minutesAgo(200) }, table('playing'), false],
  ['goes on without the others', { at: minutesAgo(200) }, table('playing', ['u1', 'bot-1']), false],
  ['had not begun', { plays: undefined }, table('waiting'), false],
  ["was another player's", { userId: 'u9' }, table('waiting'), false],
])('a match that %s', async (_what, change, answers, isTold) => {
  const told = jest.spyOn(reactions, 'matchMissed').mockImplementation();
  fakeService(answers);
  await resumeFrom({ ...record, plays: true, ...change });
  expect(told.mock.calls).toEqual(isTold ? [['t5']] : []);
  told.mockRestore();
});

test('the player who sits down elsewhere while the service answers stays there', async () => {
  fakeService(table('playing'));
  const resumed = resumeFrom(record);
  useAppStore.setState({ lobbyTable: { id: 't8' } as AppState['lobbyTable'] });
  await expect(resumed).resolves.toBe('none');
  expect(useAppStore.getState().lobbyTable?.id).toBe('t8');
});

test.each<[string, Partial<AppState>, string | null, boolean]>([
  ['in a lobby', { lobbyTable: { id: 't5' } as AppState['lobbyTable'] }, 't5', true],
  ['in a game', { game: { phase: 'playing', tableId: 't6' } as AppState['game'] }, 't6', true],
  ['in a game of the phone', { game: { phase: 'playing', tableId: 't-new-1' } as AppState['game'] }, null, true],
  ['between two hands', { game: { phase: 'finished', tableId: 't6' } as AppState['game'] }, 't6', true],
  ['after a game', { game: { phase: 'finished', matchOver: true, tableId: 't6' } as AppState['game'] }, null, false],
  ['on the way to a game', { online: { status: 'connecting' } as AppState['online'] }, null, true],
  ['at no table', {}, null, false],
])('a player %s has a table to come back to, and a screen that stays on', (_place, change, tableId, awake) => {
  const state = { lobbyTable: null, game: null, online: null, ...change };
  expect(activeTableOf(state)).toBe(tableId);
  expect(wantsKeepAwake(state)).toBe(awake);
});

test('a match is the way back until its player has seen how it ended', () => {
  const game = { gameType: 'pisti', phase: 'finished', matchOver: true, tableId: 't6' } as AppState['game'];
  const place = { lobbyTable: null, game };
  useGameSession.setState({ view: { matchOver: true } as never });
  expect(activeTableOf(place)).toBe('t6');
  useGameSession.setState({ end: { outcome: 'win' } as never });
  expect(activeTableOf(place)).toBeNull();
  useGameSession.setState({ view: null, end: null });
});

test('nothing leads back to a match that its player has declined without a line', async () => {
  const playing = table('playing', ['u1', 'bot-1']);
  const declined = { userId: 'u1', tableId: 't5', leave: { abandon: false, playId: 7 } };
  storeGuards.unheard = [declined];
  setTokens({ access_token: 'anahtar' });
  fakeService(playing);
  await expect(resumeFrom(record)).resolves.toBe('none');
  expect(useAppStore.getState().lobbyTable).toBeNull();
  storeGuards.unheard = [];
  clearTimeout(storeGuards.retry);
  setTokens(null);
});

test('whoever signs out of a match that the phone keeps is led back to it, also after somebody else has signed in', async () => {
  jest.useFakeTimers();
  await plainStore.remove('@pavra/resume_v1');
  install();
  await jest.advanceTimersByTimeAsync(0);
  const game = { gameType: 'okey', phase: 'playing', tableId: 't5', online: true } as AppState['game'];
  useAppStore.setState({ game, endPlaySession: () => undefined });
  fakeService(table('playing', ['u1', 'bot-1']));
  const seats: unknown[] = [];
  for (const id of ['u2', 'u1']) {
    useAppStore.getState().logout();
    await jest.advanceTimersByTimeAsync(60_000);
    useAppStore.setState({ isAuthenticated: true, user: { ...start.user, id } });
    await jest.advanceTimersByTimeAsync(60_000);
    seats.push(useAppStore.getState().lobbyTable?.id);
  }
  expect(seats).toEqual([undefined, 't5']);
  jest.useRealTimers();
});

test('a start in a tunnel leads back to the table as soon as there is a line', async () => {
  jest.useFakeTimers();
  fakeService({});
  await plainStore.set('@pavra/resume_v1', JSON.stringify({ ...record, at: Date.now() }));
  install();
  await jest.advanceTimersByTimeAsync(60_000);
  expect(JSON.parse((await plainStore.get('@pavra/resume_v1')) ?? '')).toMatchObject({ tableId: 't5' });
  useAppStore.getState().logout();
  await jest.advanceTimersByTimeAsync(5000);
  fakeService(table('waiting'));
  useAppStore.setState({ isAuthenticated: true, user: { ...start.user, id: 'u1' } });
  await jest.advanceTimersByTimeAsync(5000);
  expect(joinTable).toHaveBeenCalledWith('t5');
  jest.useRealTimers();
});

test('the end of a match of long ago waits for a line, also over the next start', async () => {
  jest.useFakeTimers();
  const told = jest.spyOn(reactions, 'matchMissed').mockImplementation();
  fakeService({});
  await plainStore.set('@pavra/resume_v1', JSON.stringify({ ...record, at: minutesAgo(200), plays: true }));
  install();
  await jest.advanceTimersByTimeAsync(60_000);
  expect(told).not.toHaveBeenCalled();
  expect(JSON.parse((await plainStore.get('@pavra/resume_v1')) ?? '')).toMatchObject({ tableId: 't5' });
  fakeService(table('waiting'));
  await jest.advanceTimersByTimeAsync(5000);
  expect(told.mock.calls).toEqual([['t5']]);
  told.mockRestore();
  jest.useRealTimers();
});

test('a player who goes on in another window leaves the way back to it', async () => {
  jest.useFakeTimers();
  const written = async () => JSON.parse((await plainStore.get('@pavra/resume_v1')) ?? '').tableId;
  install();
  await jest.advanceTimersByTimeAsync(0);
  const asked = jest.spyOn(playerWindow, 'isShownElsewhere').mockResolvedValue(true);
  for (const [isThere, left] of [
    [true, 't1'],
    [false, null],
  ] as const) {
    asked.mockResolvedValue(isThere);
    useAppStore.setState({ lobbyTable: { id: 't1' } as AppState['lobbyTable'] });
    await jest.advanceTimersByTimeAsync(400);
    useAppStore.setState({ lobbyTable: null });
    await jest.advanceTimersByTimeAsync(400);
    expect(await written()).toBe(left);
  }
  asked.mockRestore();
  jest.useRealTimers();
});

test('the table is written down as soon as it changes', async () => {
  jest.useFakeTimers();
  await plainStore.set('@pavra/resume_v1', '{ damaged');
  install();
  await jest.advanceTimersByTimeAsync(0);
  const written = async () => JSON.parse((await plainStore.get('@pavra/resume_v1')) ?? '');
  for (const id of ['t1', 't2']) useAppStore.setState({ lobbyTable: { id } as AppState['lobbyTable'] });
  expect(await written()).toEqual({ at: expect.any(Number), userId: 'u1', tableId: 't2' });
  useAppStore.setState({ lobbyReady: { u1: true } });
  expect(await written()).toMatchObject({ tableId: 't2', plays: true });
  useAppStore.setState({ lobbyReady: {} });
  expect(await written()).not.toHaveProperty('plays');
  useAppStore.setState({
    lobbyTable: null,
    game: { gameType: 'pisti', phase: 'playing', tableId: 't2', online: true } as AppState['game'],
  });
  expect(await written()).toMatchObject({ tableId: 't2', plays: true });
  useAppStore.setState({ game: null });
  await jest.advanceTimersByTimeAsync(0);
  expect(await written()).toMatchObject({ tableId: null, leftId: 't2' });
  jest.useRealTimers();
});
