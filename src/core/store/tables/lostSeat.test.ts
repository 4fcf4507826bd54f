/*
 * Checks what the player is told and what the store holds when an online match slips away: through
 * a lost seat, an error, or an end missed while the line was down. The connection class is mocked,
 * so the tests speak for the service by calling the listener that the session gave it. Each test
 * starts in a running match, with 10,000 chips.
 */
import { AppAlert } from '../../alert';
import { signedIn } from '../../service/fakePlayer';
import { fakeService } from '../../service/fakeService';
import { startGameSession, useGameSession } from '../../service/gameSession';
import { type ConnectionListener, OnlineConnection, onlineAuth } from '../../service/onlineConnection';
import { useAppStore } from '../../store';
import { isMatchRunning, type TableGame } from '../tableGame';

jest.mock('../../../platform/secretStore');
jest.mock('../../service/onlineConnection');

const connections = jest.mocked(OnlineConnection);
/**
 * Looks up the newest connection at each call, so after a reconnect it reaches the new listener.
 */
const told = () => connections.mock.calls.at(-1)![3] as ConnectionListener;
const alerts = jest.spyOn(AppAlert, 'alert').mockImplementation(() => {});
const answered = () => new Promise((resolve) => setTimeout(resolve, 5));
const state = () => useAppStore.getState();
const game = { tableId: 't1', gameType: 'pisti', online: true, phase: 'playing', stake: 500, players: [] } as unknown;

beforeEach(() => {
  alerts.mockClear();
  signedIn({ id: 'u1', chips: 10_000 });
  useAppStore.setState({ game: game as TableGame, lobbyTable: null });
  startGameSession({
    gameType: 'pisti',
    tableId: 't1',
    tableName: 'Masa',
    stake: 500,
    options: {},
    roster: [state().user],
    url: 'ws://x',
    auth: onlineAuth,
  });
  // Marks the match as begun in `followMatch`. Without a view, an error would count as a match
  // never reached, and the way back to the lobby would be tried first.
  told().onView({ gameType: 'pisti', seq: 1, phase: 'playing', matchOver: false }, []);
});

test('who was taken from the table for staying away is told so, and sees what it has cost', async () => {
  const sent = fakeService({ 'GET /v1/me': { json: { user: { id: 'u1', chips: 8500 } } } });
  told().onRemoved?.('away');
  await answered();
  expect(alerts).toHaveBeenCalledWith('Masadan çıkarıldın', useGameSession.getState().info);
  expect(state()).toMatchObject({ game: null, user: { chips: 8500 } });
  // The game record is gone by now, so leaving finds no table id, sends no leave request and just
  // clears the session.
  state().leaveGame();
  expect(useGameSession.getState().active).toBe(false);
  expect(sent.map(({ call }) => call)).toEqual(['GET /v1/me']);
});

test('a match that goes on in another window is left alone, until the player takes it back', async () => {
  const sent = fakeService({});
  told().onRemoved?.('elsewhere');
  expect(useGameSession.getState()).toMatchObject({
    status: 'error',
    info: expect.stringContaining('devam ediyorsun'),
  });
  const [, , buttons] = alerts.mock.calls[0];
  const count = connections.mock.calls.length;
  buttons?.find(({ text }) => text === 'Burada oyna')?.onPress?.();
  expect(connections.mock.calls).toHaveLength(count + 1);
  expect(state().game).toBe(game);

  // Being removed takes the game record away again, which is why the leave below sends nothing for
  // a seat that the other window plays on.
  told().onRemoved?.('elsewhere');
  state().leaveGame();
  await answered();
  expect(sent).toEqual([]);
});

test('leaving a table that knows no match any more asks nothing and costs nothing', () => {
  told().onStatus('error', 'Bu masada oturmuyorsun.');
  expect(state().game).toMatchObject({ phase: 'finished', matchOver: true });
});

test('a match that goes on after an error is one that leaving costs something', () => {
  told().onStatus('error', 'Bir sorun oldu.');
  // The error has marked the match as over. A live status doesn't undo that, but the next view
  // with `matchOver` false does.
  told().onStatus('live');
  told().onView({ gameType: 'pisti', seq: 2, phase: 'playing', matchOver: false }, []);
  expect(isMatchRunning(state().game)).toBe(true);
});

test.each([
  ['has ended without this phone leads its player to the lobby', 'waiting', true],
  ['waits for somebody who has lost the line goes on', 'playing', false],
])('a match that %s', async (_what, status, isOver) => {
  const players = [{ ready: status === 'playing', user: { id: 'u1' } }];
  fakeService({
    'GET /v1/tables/t1': { json: { table: { id: 't1', gameType: 'pisti', status, stake: 500, players } } },
    'GET /v1/me': { json: { user: { id: 'u1', chips: 10_500 } } },
  });
  // This status doesn't tell which match is meant, so `followWait` asks for the table: "waiting"
  // there leads to the lobby, "playing" changes nothing. The record is reloaded only after such a
  // return, hence 10,500 chips in one row and still 10,000 in the other.
  told().onStatus('waiting', '1/2');
  await answered();
  expect([state().lobbyTable?.id, isMatchRunning(state().game)]).toEqual(isOver ? ['t1', false] : [undefined, true]);
  expect(state().user.chips).toBe(isOver ? 10_500 : 10_000);
  expect(alerts.mock.calls.map(([title]) => title)).toEqual(isOver ? ['Maçın bitti'] : []);
  expect(jest.mocked(connections.mock.instances.at(-1)!.leave)).not.toHaveBeenCalled();
});
