import { AppAlert } from '../../alert';
import { signedIn } from '../../service/fakePlayer';
import { fakeService } from '../../service/fakeService';
import { startGameSession, useGameSession } from '../../service/gameSession';
import { type ConnectionListener, OnlineConnection, onlineAuth } from '../../service/onlineConnection';
import { useAppStore } from '../../store';
import type { TableGame } from '../tableGame';

jest.mock('../../../platform/secretStore');
jest.mock('../../service/onlineConnection');

const connections = jest.mocked(OnlineConnection);
const told = () => connections.mock.calls.at(-1)![3] as ConnectionListener;
const alerts = jest.spyOn(AppAlert, 'alert').mockImplementation(() => {});
const answered = () => new Promise((resolve) => setTimeout(resolve, 5));
const state = () => useAppStore.getState();
const game = { tableId: 't1', gameType: 'pisti', online: true, phase: 'playing', stake: 500, players: [] } as unknown;

beforeEach(() => {
  alerts.mockClear();
  signedIn({ id: 'u1', chips: 10_000 });
  useAppStore.setState({ game: game as TableGame });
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
  told().onView({ gameType: 'pisti', seq: 1, phase: 'playing', matchOver: false }, []);
});

test('who was taken from the table for staying away is told so, and sees what it has cost', async () => {
  const sent = fakeService({ 'GET /v1/me': { json: { user: { id: 'u1', chips: 8500 } } } });
  told().onRemoved?.('away');
  await answered();
  expect(alerts).toHaveBeenCalledWith('Masadan çıkarıldın', useGameSession.getState().info);
  expect(state()).toMatchObject({ game: null, user: { chips: 8500 } });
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

  told().onRemoved?.('elsewhere');
  state().leaveGame();
  await answered();
  expect(sent).toEqual([]);
});

test('leaving a table that knows no match any more asks nothing and costs nothing', () => {
  told().onStatus('error', 'Bu masada oturmuyorsun.');
  expect(state().game).toMatchObject({ phase: 'finished', matchOver: true });
});
