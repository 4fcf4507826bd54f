/*
 * Runs the loading of open tables against the real store and a fake service with scripted answers.
 * Where a request key has a list of answers, successive requests use them in order, so a test can
 * set up a whole series of refreshes at once. Several checks compare references as well as ids,
 * because unchanged tables must keep their objects. The last shared request sits in a module
 * variable that outlives each test.
 */
import { fakeSignIn, fakeTable } from '../../core/service/fakePlayer';
import { installFakeService } from '../../core/service/fakeService';
import { CLIENT_GAMES, setTokens } from '../../core/service/http';
import { useAppStore } from '../../core/store';
import { refreshOpenTables, refreshOpenTablesIfStale } from './refreshOpenTables';

jest.mock('../../platform/secretStore');

const LIST = `GET /v1/tables?games=${CLIENT_GAMES.join(',')}`;
const table = (id: string, changes: object = {}) => ({
  id,
  status: 'waiting',
  players: [{ user: { id: `p-${id}` } }],
  ...changes,
});
const answer = (...tables: object[]) => ({ json: { tables } });
const tables = () => useAppStore.getState().tables;

beforeEach(() => {
  fakeSignIn({ id: 'u1' });
  useAppStore.setState({ tables: [] });
});

test('replaces only the tables that have changed', async () => {
  // The first answer also holds a table in play and one without players, and both are left out.
  // The second repeats `a` and `b`, the third changes only the players of `b`, and the fourth
  // fails.
  installFakeService({
    [LIST]: [
      answer(table('a'), table('b'), table('c', { status: 'playing' }), table('d', { players: [] })),
      answer(table('a'), table('b')),
      answer(table('a'), table('b', { players: [{ user: { id: 'x' } }] })),
      'offline',
    ],
  });
  await refreshOpenTables();
  const first = tables();
  expect(first.map(({ id }) => id)).toEqual(['a', 'b']);
  await refreshOpenTables();
  // `toBe` compares references, so an equal response must leave the very same array in the store.
  expect(tables()).toBe(first);
  await refreshOpenTables();
  const second = tables();
  expect([second[0] === first[0], second[1] === first[1]]).toEqual([true, false]);
  await refreshOpenTables();
  expect(tables()).toBe(second);
});

test('returns the newer list if a later request has overtaken this one', async () => {
  // The first request is answered after 20 ms, when the second has already stored its list. The
  // late caller then gets the stored list, not its own.
  installFakeService({ [LIST]: [{ ...answer(table('old')), afterMs: 20 }, answer(table('new'))] });
  const [late] = await Promise.all([refreshOpenTables(), refreshOpenTables()]);
  expect(late?.map(({ id }) => id)).toEqual(['new']);
});

test.each([
  ['waiting', 'own,a'],
  ['playing', 'a'],
] as const)('while the table where the player sits is %s, the list is "%s"', async (status, ids) => {
  installFakeService({ [LIST]: answer(table('a')) });
  useAppStore.setState({ lobbyTable: fakeTable({ id: 'own', status }) });
  await refreshOpenTables();
  expect(
    tables()
      .map(({ id }) => id)
      .join(),
  ).toBe(ids);
});

test('sends no request while signed out, and ignores a response that arrives after signing out', async () => {
  const sent = installFakeService({ [LIST]: { ...answer(table('a')), afterMs: 10 } });
  const refreshing = refreshOpenTables();
  // The request is already on its way here, so its answer arrives for a signed-out player. The
  // next call stops at the missing token, which keeps the count at 1.
  setTokens(null);
  await refreshing;
  await refreshOpenTables();
  expect([sent.length, tables()]).toEqual([1, []]);
});

test('sends a new request after the phone has slept, without waiting for the old one', async () => {
  installFakeService({ [LIST]: ['silent', answer(table('a'))] });
  void refreshOpenTablesIfStale();
  // `performance.now` stops while an Android phone sleeps.
  const clock = jest.spyOn(performance, 'now').mockReturnValue(performance.now());
  const calendar = jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 8 * 3_600_000);
  // The first answer never comes. If the old request were still shared, the 200 ms timer would end
  // the wait and the list would be empty.
  await Promise.race([refreshOpenTablesIfStale(), new Promise((done) => setTimeout(done, 200))]);
  expect(tables().map(({ id }) => id)).toEqual(['a']);
  calendar.mockRestore();
  clock.mockRestore();
});

test('callers that poll in turn share a response, but not with the next player', async () => {
  const sent = installFakeService({ [LIST]: answer(table('a')) });
  const clock = jest.spyOn(performance, 'now');
  const refreshAt = async (ms: number) => {
    clock.mockReturnValue(1e9 + ms);
    await refreshOpenTablesIfStale();
    return sent.length;
  };
  // A response is shared for 1600 ms. The call at 1000 reuses the request from 0, the one at 3000
  // sends a second, and the one at 4000 is only 1000 ms after that.
  expect([await refreshAt(0), await refreshAt(1000), await refreshAt(3000), await refreshAt(4000)]).toEqual([
    1, 1, 2, 2,
  ]);
  await useAppStore.getState().logout();
  fakeSignIn({ id: 'u2' });
  const before = sent.length;
  // Only 1100 ms have passed since the request at 3000, so it is the change of player, not age,
  // that forces a new request.
  expect(await refreshAt(4100)).toBe(before + 1);
  clock.mockRestore();
});
