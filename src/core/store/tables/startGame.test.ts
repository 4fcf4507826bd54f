/*
 * Checks what becomes of the match, the lobby and the stake after a start, depending on how the
 * service answers. `startMatch` signs in a player, restores a lobby, starts its match and waits
 * for the first answers, then returns the list of sent requests. `record` builds the table that
 * the app loads once its start report is accepted. The tests then read the store, the requests and
 * the alerts. They share one store, and some wait in real time for the retry.
 */
import { AppAlert } from '../../alert';
import { fakeSignIn, fakeTable } from '../../service/fakePlayer';
import { type FakeAnswer, installFakeService } from '../../service/fakeService';
import { getBalanceStaleCount } from '../../service/http';
import { setServerRematch } from '../../service/onlineConnection';
import { useAppStore } from '../../store';
import type { Table } from '../records';
import { startGameFromLobby } from './startGame';

jest.mock('../../../platform/secretStore');

const app = () => useAppStore.getState();
const START = 'POST /v1/tables/t1/start';
const seat = (id: string, ready?: boolean | 0) => ({ ready, user: { id } });
/**
 * `maxPlayers` counts the entries in `free` too, so the table is full unless one of them has
 * `user: null`, which stands for an empty seat.
 */
const record = (status: string, startsAt: string | null, ready?: boolean | 0, ...free: object[]): FakeAnswer => {
  const players = [seat('u1', ready), seat('u2', true), ...free];
  return { json: { table: { id: 't1', status, startsAt, maxPlayers: players.length, players } } };
};

/**
 * The answers in `start` are used up first. The last one leaves 900 chips, which is 1000 minus the
 * stake of 100.
 */
async function startMatch(tableResponse: FakeAnswer, start: FakeAnswer[] = [], table: Partial<Table> = {}) {
  const sent = installFakeService({
    [START]: [...start, { json: { chips: 900 } }],
    'GET /v1/tables/t1': tableResponse,
  });
  fakeSignIn({ id: 'u1', chips: 1000 });
  // A phone game starts only with four players, so two bots complete the table.
  const seats = ['u1', 'u2', 'bot-1', 'bot-2'].map((id) => ({ ...app().user, id }));
  app().restoreLobby(fakeTable({ id: 't1', stake: 100, players: seats, ...table }));
  expect(app().startGameFromLobby()).toBe(true);
  // The start returns before the service has answered. 20 ms is enough for the fake answers but
  // far below the first retry pause of 2000 ms.
  await new Promise((resolve) => setTimeout(resolve, 20));
  return sent;
}

test('pays the stake when the match begins', async () => {
  await startMatch(record('playing', null, true));
  expect(app()).toMatchObject({ user: { chips: 900 }, lobbyTable: null, game: { phase: 'playing', tableId: 't1' } });
});

// None of these counts as a withdrawn start: `startsAt` is set, the only player without a flag is
// a bot, or no table could be loaded.
test.each([
  ['the service is a moment behind', record('full', '2026-01-01 10:00:00', true)],
  ["the service doesn't report bots as ready", record('full', null, true, { user: { id: 'bot-1' } })],
  ['there is no network', 'offline'],
] as const)('the match goes on if %s', async (_situation, tableResponse) => {
  await startMatch(tableResponse);
  expect(app()).toMatchObject({ lobbyTable: null, game: { phase: 'playing' } });
});

test.each([
  ['has spent the stake', record('full', null, false)],
  ['has the ready flag 0', record('full', null, 0)],
  ['has no ready flag', record('full', null)],
  ['has left', record('waiting', null, true, { seat: 2, user: null })],
])('returns to the lobby if the service has withdrawn the start because a player %s', async (_who, tableResponse) => {
  const sent = await startMatch(tableResponse);
  expect(app()).toMatchObject({ lobbyTable: { id: 't1' }, game: { phase: 'lobby' } });
  // No leave request may follow, because the player keeps the seat in the lobby.
  expect(sent.map(({ call }) => call).filter((call) => call.startsWith('POST'))).toEqual([START]);
});

// The phone starts with id 7 and the service reports 8. With a second person the match takes over
// 8, but a match against a bot keeps 7.
test.each([
  ['u2', 8],
  ['bot-1', 7],
])('after a restarted countdown that the phone missed, a match with %s has the id %d', async (other, playId) => {
  const staleCount = getBalanceStaleCount();
  const players = [seat('u1', true), seat(other, true)];
  await startMatch({ json: { table: { id: 't1', status: 'playing', playId: 8, players } } }, [], { playId: 7 });
  expect(app().game).toMatchObject({ tableId: 't1', playId });
  // With a new id, the balance counts as outdated: the match may have taken the stake after the service reported it.
  expect(getBalanceStaleCount() > staleCount).toBe(playId === 8);
});

test('tells a player who spent the stake during the countdown why no match has begun', async () => {
  const alerts = jest.spyOn(AppAlert, 'alert').mockImplementation(() => {});
  const tableResponse = record('full', null, false);
  // The balance after the start is 900, so a stake of 1000 leads to the dialog about chips instead
  // of the one about the match.
  Object.assign((tableResponse as { json: { table: object } }).json.table, { stake: 1000 });
  await startMatch(tableResponse);
  expect(alerts.mock.calls.map(([title]) => title)).toEqual(['Çip yetmiyor']);
  alerts.mockRestore();
});

test('returns to the lobby and says why if the service was out of reach when it called the start off', async () => {
  const alerts = jest.spyOn(AppAlert, 'alert').mockImplementation(() => {});
  await startMatch(record('full', null, false), ['offline']);
  expect(app().game).toMatchObject({ phase: 'playing' });
  // The first report fails, and the next follows after 2000 ms. Only then does the app load the
  // table and find the start withdrawn.
  await new Promise((resolve) => setTimeout(resolve, 2100));
  expect(app()).toMatchObject({ lobbyTable: { id: 't1' }, game: { phase: 'lobby' } });
  expect(alerts.mock.calls).toEqual([['Maç başlamadı', 'Oynamak için yeniden hazır ol.']]);
  alerts.mockRestore();
});

test("doesn't disturb a player who is waiting for the next match by then", async () => {
  const sent = await startMatch(record('full', null, false), ['offline']);
  // An open lobby makes `isOpen` false, so the retry loop ends after its pause without a second
  // report.
  app().restoreLobby(fakeTable({ id: 't1' }));
  await new Promise((resolve) => setTimeout(resolve, 2100));
  expect(sent.map(({ call }) => call)).toEqual([START]);
});

test('keeps the results on screen if the match is over before the service has responded', async () => {
  // Without `await`, the helper runs up to its 20 ms wait. The match has begun by then, but no
  // answer has been handled.
  const beginning = startMatch(record('waiting', null, false));
  const { game } = app();
  useAppStore.setState({ game: game && { ...game, phase: 'finished', matchOver: true } });
  await beginning;
  expect(app()).toMatchObject({ lobbyTable: null, game: { matchOver: true } });
});

test('keeps a private table private after its match, with the same owner and seats', async () => {
  const table = { isPrivate: true, hasPassword: true, ownerId: 'u2', seatOf: { u1: 1, u2: 0 } };
  await startMatch(record('playing', null, true), [], table);
  setServerRematch(true);
  await app().returnToTableLobby();
  setServerRematch(false);
  expect(app().lobbyTable).toMatchObject({ id: 't1', ...table });
});

test('keeps a private table private even if the app restarted during the match', async () => {
  await startMatch(record('playing', null, true), [], { isPrivate: true, hasPassword: true });
  const { game, user } = app();
  // Loads a fresh copy of the store, as after a restart. Only `user` and `game` are carried over,
  // and the fake record says nothing about privacy, so `game` has to preserve it.
  await jest.isolateModulesAsync(async () => {
    const store: typeof useAppStore = require('../../store').useAppStore;
    store.setState({ user, game: JSON.parse(JSON.stringify(game)) });
    await store.getState().returnToTableLobby();
    expect(store.getState().lobbyTable).toMatchObject({ id: 't1', isPrivate: true, hasPassword: true });
  });
});

test("takes no stake for a game that this app can't play", async () => {
  const sent = installFakeService({});
  fakeSignIn({ id: 'u1', chips: 1000 });
  const seats = ['u1', 'bot-1', 'bot-2', 'bot-3'].map((id) => ({ ...app().user, id }));
  app().restoreLobby(fakeTable({ id: 't1', gameType: 'okey', players: seats }));
  // The table is full, so the empty map of games is what prevents the start. The lobby must stay
  // open and nothing may be reported.
  expect(startGameFromLobby(useAppStore, {})).toBe(false);
  expect(app().lobbyTable?.id).toBe('t1');
  expect(sent).toEqual([]);
});
