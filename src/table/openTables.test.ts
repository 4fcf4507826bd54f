/*
 * Runs `fetchOpenTables` against a fake service and looks at the list it leaves in the app store.
 * Besides the contents, the tests compare object identity, because an unchanged list has to remain
 * the same array for nothing to be redrawn.
 */
import { openTable, signedIn } from '../core/fakePlayer';
import { fakeService } from '../core/fakeService';
import { CLIENT_GAMES, setTokens } from '../core/http';
import { useAppStore } from '../core/store';
import { fetchOpenTables } from './openTables';

jest.mock('../platform/secretStore');

const LIST = `GET /v1/tables?games=${CLIENT_GAMES.join(',')}`;
/**
 * Has one player by default, since a table without players is not counted as open.
 */
const table = (id: string, changes: object = {}) => ({
  id,
  status: 'waiting',
  players: [{ user: { id: `p-${id}` } }],
  ...changes,
});
const answer = (...tables: object[]) => ({ json: { tables } });
const tables = () => useAppStore.getState().tables;

beforeEach(() => {
  signedIn({ id: 'u1' });
  useAppStore.setState({ tables: [] });
});

test('the list changes only where somebody came, went or began', async () => {
  fakeService({
    [LIST]: [
      answer(table('a'), table('b'), table('c', { status: 'playing' }), table('d', { players: [] })),
      answer(table('a', { name: 'Yeni ad', isPrivate: true }), table('b')),
      answer(table('a'), table('b', { players: [{ user: { id: 'x' } }] })),
      'offline',
    ],
  });
  await fetchOpenTables();
  const first = tables();
  expect(first.map(({ id }) => id)).toEqual(['a', 'b']);
  await fetchOpenTables();
  // The name and `isPrivate` are not part of the signature, so the store keeps its array.
  expect(tables()).toBe(first);
  await fetchOpenTables();
  const second = tables();
  // Another player at `b` changes the signature, yet `keepEqual` carries over the object of the
  // unchanged `a`.
  expect([second[0] === first[0], second[1] === first[1]]).toEqual([true, false]);
  await fetchOpenTables();
  // A failed request gives null, which leaves the last list standing.
  expect(tables()).toBe(second);
});

test.each([
  ['waiting', 'own,a'],
  ['playing', 'a'],
] as const)('the own table that is %s: %s', async (status, ids) => {
  fakeService({ [LIST]: answer(table('a')) });
  // The service's answer lacks the player's own table. It is put in front while it waits, and left
  // out once it plays.
  useAppStore.setState({ lobbyTable: openTable({ id: 'own', status }) });
  await fetchOpenTables();
  expect(
    tables()
      .map(({ id }) => id)
      .join(),
  ).toBe(ids);
});

test('nobody asks while signed out, and no answer reaches the next player', async () => {
  const sent = fakeService({ [LIST]: { ...answer(table('a')), afterMs: 10 } });
  const asking = fetchOpenTables();
  // Signs out while the answer is still on its way, so that answer is discarded. The second call
  // finds no token and sends nothing, which leaves one request.
  setTokens(null);
  await asking;
  await fetchOpenTables();
  expect([sent.length, tables()]).toEqual([1, []]);
});
