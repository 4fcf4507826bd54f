/*
 * Checks how a game session turns its connection's reports and the player's moves into store
 * state. The connection class is mocked, so a test plays the service itself: it takes the newest
 * connection and the listener given to it, calls them, and then reads the store. The session
 * outlives a test because it is module state, so each test begins by starting a new one.
 */
import { currentUserSeed } from '../store/builtIns';
import {
  initialGameSession,
  leaveGameSession,
  readyNextRound,
  sendGameAction,
  startGameSession,
  useGameSession,
} from './gameSession';
import { type MatchConnectionListener, OnlineConnection, onlineAuth } from './onlineConnection';

jest.mock('./onlineConnection');

const connections = jest.mocked(OnlineConnection);
/** Returns the connection of the last session, and the listener that receives its reports. */
const lastSession = () => {
  // Each start constructs one connection, so the last instance and the last constructor call
  // belong together.
  const index = connections.mock.instances.length - 1;
  return {
    connection: jest.mocked(connections.mock.instances[index]),
    listener: connections.mock.calls[index][3] as MatchConnectionListener,
  };
};
const startSession = () =>
  startGameSession({
    gameType: 'renk',
    tableId: 't1',
    tableName: 'Masa',
    stake: 500,
    options: { players: 2 },
    roster: [currentUserSeed, { ...currentUserSeed, name: 'Ayşe' }],
    url: 'ws://x',
    auth: onlineAuth,
    // Returns the listener unwrapped, so reports reach the session's store directly.
    follow: (listener) => listener,
  });
const view = { gameType: 'renk' as const, seq: 3, phase: 'play', matchOver: false };
const state = () => useGameSession.getState();

beforeEach(startSession);

test('a session holds what its connection reports', () => {
  const { listener } = lastSession();
  expect(state()).toMatchObject({ active: true, status: 'connecting', roster: { guest: { name: 'Ayşe' } } });
  listener.onView(view, [{ kind: 'deal' }]);
  // An empty batch keeps the previous events and their number: the view moves on to 4 while
  // `events.seq` stays 1.
  listener.onView({ ...view, seq: 4 }, []);
  expect(state()).toMatchObject({ view: { seq: 4 }, events: { seq: 1, list: [{ kind: 'deal' }], light: false } });
  // The session ignores the 9 and counts batches itself, so the next number is 2.
  listener.onEvents?.(9, [{ kind: 'talk' }]);
  expect(state().events).toEqual({ seq: 2, list: [{ kind: 'talk' }], light: true });
  listener.onStatus('error', 'Olmadı');
  listener.onStatus('live');
  expect(state()).toMatchObject({ status: 'live', info: undefined });
});

test('reports a refused move, unless the table has moved on by then, and requests a new view in any case', async () => {
  const { connection } = lastSession();
  const refused = { ok: false, reason: '' };
  connection.act.mockResolvedValue(refused);
  await expect(sendGameAction({ type: 'play' })).resolves.toBe(refused);
  // The refusal count isn't reset with a session, so the test compares with the first number it
  // sees instead of a fixed one.
  const { seq } = state().rejected ?? { seq: 0 };
  expect(state().rejected).toEqual({ seq, reason: 'Hamle yapılamadı' });
  await sendGameAction({ type: 'play' });
  expect(state().rejected?.seq).toBe(seq + 1);
  await sendGameAction({ type: 'stroke' }, () => true);
  expect(state().rejected?.seq).toBe(seq + 1);
  expect(connection.sync).toHaveBeenCalledTimes(3);
});

test('after the player has left, a session sends nothing more', async () => {
  const { connection } = lastSession();
  connection.act.mockResolvedValue({ ok: false, reason: 'Bağlantı kapandı' });
  // The move is already with the connection when the player leaves. Its refusal arrives when
  // `connection` is no longer the sender, so it neither sets `rejected` nor requests a view.
  const move = sendGameAction({ type: 'play' });
  leaveGameSession();
  await move;
  readyNextRound();
  expect(state()).toEqual(initialGameSession());
  // Once stopped, the connection could no longer tell the service that the player is leaving.
  expect(connection.leave.mock.invocationCallOrder[0]).toBeLessThan(connection.stop.mock.invocationCallOrder[0]);
  expect(connection.sync).not.toHaveBeenCalled();
  expect(connection.next).not.toHaveBeenCalled();
  await expect(sendGameAction({})).resolves.toEqual({ ok: false, reason: 'Masaya bağlı değilsin' });
});

test('a new session replaces the old one', () => {
  const { connection, listener } = lastSession();
  listener.onEnd({ outcome: 'lose' });
  startSession();
  expect(connection.stop).toHaveBeenCalled();
  expect(state().end).toBeNull();
});
