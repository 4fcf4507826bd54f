/*
 * Mounts the exit hook in a stack navigator and checks where its actions lead, what they ask of
 * the service and what the player is told. `openTable` opens Main and then Game, whose render puts
 * the hook's functions into `exit`; the tests call these or go back, then read routes, stores and
 * requests. The alert is mocked, so a question lands in `question` and `answer` presses its
 * buttons. The first group uses canned replies, while the last test runs the service itself and
 * compares the balance with the announced penalty.
 */
import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { type AlertButton, AppAlert } from '../../core/alert';
import { navigationRef } from '../../core/navigation';
import type { RootStackParamList } from '../../core/routes';
import { api } from '../../core/service/api';
import { fakeSignIn } from '../../core/service/fakePlayer';
import { installFakeService, type SentServiceRequest } from '../../core/service/fakeService';
import { initialGameSession, useGameSession } from '../../core/service/gameSession';
import { setTokens } from '../../core/service/http';
import { useAppStore } from '../../core/store';
import { mapTable } from '../../core/store/records';
import type { SeatView } from '../../games/engine';
import { useGameExit } from './gameExit';

// The service is Node code and isn't part of the app's types.
const { startService } = require('../../../service/app');

let exit: ReturnType<typeof useGameExit>;
let backLeaves = false;
function Game() {
  exit = useGameExit(undefined, backLeaves);
  return null;
}
const Nothing = () => null;
const Stack = createNativeStackNavigator<RootStackParamList>();

let app: ReactTestRenderer;
const routes = () => navigationRef.getRootState()!.routes.map(({ name }) => name);
const tabsKey = () => navigationRef.getRootState()!.routes[0].key;
async function openTable() {
  await act(async () => {
    app = create(
      <NavigationContainer ref={navigationRef}>
        <Stack.Navigator>
          <Stack.Screen name="Main" component={Nothing} />
          <Stack.Screen name="Lobby" component={Nothing} />
          <Stack.Screen name="Game" component={Game} />
        </Stack.Navigator>
      </NavigationContainer>,
    );
  });
  // Game opens in a second step, once the container is mounted with Main in its stack. Main then
  // lies below Game, and its key can show whether the tabs survive.
  await act(async () => navigationRef.navigate('Game'));
}

let question: { message?: string; buttons: AlertButton[]; signal?: AbortSignal };
/**
 * A label without a button does nothing and raises no error, so a test must check the effect of
 * the answer. The buttons still work after the question is withdrawn, which allows a late tap.
 */
const answer = (text: string) => act(async () => question.buttons.find((button) => button.text === text)?.onPress?.());
beforeEach(() => {
  question = { buttons: [] };
  jest.spyOn(AppAlert, 'alert').mockImplementation((_title, message, buttons = [], options) => {
    question = { message, buttons, signal: options?.signal };
  });
});
afterEach(async () => {
  await act(async () => app?.unmount());
});

describe('a table on the service', () => {
  let sent: SentServiceRequest[];
  const leaveRequests = () => sent.filter(({ call }) => call.endsWith('/leave')).map(({ body }) => body);
  beforeEach(async () => {
    sent = installFakeService({ 'POST /v1/tables/t1/leave': { json: { chips: 1000 } } });
    fakeSignIn({ id: 'u1' });
    useAppStore.getState().restoreLobby({
      ...mapTable({ id: 't1', gameType: 'pisti', status: 'playing', stake: 1000, playId: 7, players: [] }),
    });
    // The restored table brings `playId` 7, which the leave requests must repeat. Clearing the
    // lobby and setting the phase turns it into a running match.
    useAppStore.setState(({ game }) => ({ lobbyTable: null, game: game && { ...game, phase: 'playing' } }));
    useGameSession.setState({ ...initialGameSession(), active: true, tableId: 't1', gameType: 'pisti' });
    backLeaves = false;
    await openTable();
  });

  test('the back button leads from a running match to the existing tabs, and the player keeps the seat', async () => {
    const tabs = tabsKey();
    // The hook prevents this removal because the match is running, and pops to the existing Main
    // instead. An unchanged key shows that no second set of tabs was created.
    await act(async () => navigationRef.goBack());
    expect(routes()).toEqual(['Main']);
    expect(tabsKey()).toBe(tabs);
    expect(useAppStore.getState().game?.phase).toBe('playing');
    expect(leaveRequests()).toEqual([]);
  });

  test.each([
    ['the player can return to them', false, []],
    ['the player gives up the seat if the table says so', true, [{ abandon: false, playId: 7 }]],
  ])('when the back button closes the results, %s', async (_result, leaves, calls) => {
    backLeaves = leaves;
    // The setup has already mounted Game with `backLeaves` false. Changing that plain variable
    // causes no render, so the table is opened again to pass the new value to the hook.
    await act(async () => app.unmount());
    await openTable();
    useGameSession.setState({ end: { outcome: 'lose' } });
    await act(async () => navigationRef.goBack());
    expect(routes()).toEqual(['Main']);
    // `toMatchObject` ignores extra fields in a body but compares the array's length, so `[]`
    // means that no leave request was sent.
    expect(leaveRequests()).toMatchObject(calls);
    expect(useAppStore.getState().game === null).toBe(leaves);
  });

  test('the question disappears when the match ends, and an answer at that moment costs nothing', async () => {
    exit.leave();
    expect(question.message).toContain('2.000 çip ceza');
    expect(question.signal?.aborted).toBe(false);
    // The end of the match must reach the app store at once, because the hook listens there and
    // the next line checks the signal without waiting.
    useGameSession.setState({ end: { outcome: 'lose' } });
    expect(question.signal?.aborted).toBe(true);
    // `giveUp` checks the match again when it is tapped. The match is over by now, so the request
    // says `abandon: false` despite the warning about 2.000 chips.
    await answer('Ayrıl');
    expect(leaveRequests()).toMatchObject([{ abandon: false, playId: 7 }]);
    expect(routes()).toEqual(['Main']);
    expect(useAppStore.getState().game).toBeNull();
  });

  test.each<[string, Partial<ReturnType<typeof initialGameSession>>]>([
    ['has ended', { end: { outcome: 'win' } }],
    ['is decided but still shows its last scene', { view: { matchOver: true } as SeatView }],
  ])('asks no question before the player leaves a match that %s', async (_state, session) => {
    const tabs = tabsKey();
    useGameSession.setState(session);
    await act(async () => exit.leave());
    expect(question.buttons).toEqual([]);
    // The tabs keep their key, and with it what the player has selected on each tab.
    expect([routes(), tabsKey()]).toEqual([['Main'], tabs]);
    expect(leaveRequests()).toMatchObject([{ abandon: false, playId: 7 }]);
  });

  test.each([
    ['leads to the lobby if the table is waiting for its players', 'waiting', ['Main', 'Lobby'], []],
    ['leaves the table if it plays on without the player', 'playing', ['Main'], [{ abandon: false, playId: 7 }]],
  ])('the way out of a match that the service isn’t running %s', async (_where, status, where, calls) => {
    const table = { id: 't1', gameType: 'pisti', status, players: [{ ready: false, user: { id: 'u1' } }] };
    sent = installFakeService({
      'GET /v1/tables/t1': { json: { table } },
      'POST /v1/tables/t1/leave': { json: { chips: 1000 } },
    });
    useAppStore.setState(({ game }) => ({ lobbyTable: null, game: game && { ...game, matchOver: true } }));
    // Both calls start before either has its reply. If the first one closes the table, the second
    // no longer finds the same `tableId` in the store and stops, so a single leave request goes
    // out.
    await act(async () => {
      void exit.backToTable();
      void exit.backToTable();
    });
    expect(routes()).toEqual(where);
    expect(leaveRequests()).toMatchObject(calls);
  });

  test('playing again opens a single lobby, even after two taps', async () => {
    const tabs = tabsKey();
    const returnToTableLobby = jest.fn(async () => true);
    useAppStore.setState({ returnToTableLobby });
    // `backToLobby` sets `canLeave` before its first `await`, so the second call returns at once.
    // The mock's `true` then leads to the lobby; `false` would lead to the tabs.
    await act(async () => {
      void exit.backToLobby();
      void exit.backToLobby();
    });
    expect(returnToTableLobby).toHaveBeenCalledTimes(1);
    expect(routes()).toEqual(['Main', 'Lobby']);
    expect(tabsKey()).toBe(tabs);
  });
});

test('leaving costs exactly what the question says', async () => {
  const { app: service, address } = await startService({ port: 0, countdownMs: 20 });
  const { nodeFetch, WebSocket: Socket } = globalThis as typeof globalThis & { nodeFetch: typeof fetch };
  const localUrl = (url: string) => address + url.replace(/^\w+:\/\/[^/]+/, '');
  globalThis.fetch = ((url: string, options: RequestInit) => nodeFetch(localUrl(url), options)) as typeof fetch;
  class SocketHere extends Socket {
    constructor(url: string) {
      super(localUrl(url).replace('http', 'ws'));
    }
  }
  globalThis.WebSocket = SocketHere as typeof WebSocket;
  const waitUntil = async (done: () => boolean | Promise<boolean>) => {
    // `limit` is set once, when the loop starts. After 20 seconds the wait fails, and the error
    // prints the source of the condition. Pausing inside `act` lets React apply updates that
    // arrive meanwhile.
    for (const limit = Date.now() + 20_000; !(await done()); ) {
      if (Date.now() > limit) throw new Error(`Still waiting for ${done}`);
      await act(async () => new Promise<void>((next) => void setTimeout(next, 10)));
    }
  };
  const player = () => useAppStore.getState();

  try {
    const { user, tokens } = await api.guestLogin();
    fakeSignIn({ id: 'u1' });
    setTokens(tokens!);
    player().applyRemoteUser(user!);
    // The warning is worded from these settings, so they must come from the same service that
    // charges the penalty.
    useAppStore.setState({ appSettings: (await api.config()).settings! });
    const { id = '' } = await player().createTable({ stake: 700, mode: 'TEK', rounds: 1, gameType: 'pisti' });
    await player().setLobbyReady(player().user.id, true);
    await api.fillTableBots(id);
    await waitUntil(async () => mapTable((await api.table(id)).table).status === 'playing');
    player().restoreLobby(mapTable((await api.table(id)).table));
    player().startGameFromLobby();
    await waitUntil(() => useGameSession.getState().view !== null);

    const fetchBalance = async () => (await api.me()).user!.chips as number;
    // The stake is already paid at this point, so the balance may fall only by the penalty of 2 ×
    // 700 = 1400, not by 700 + 1400.
    const before = await fetchBalance();
    await openTable();
    exit.leave();
    expect(question.message).toContain('700 çip geri verilmez, ayrıca 1.400 çip ceza kesilir');
    await answer('Ayrıl');
    // Waits for any change rather than for the expected amount, so a wrong penalty fails below
    // with its number instead of a timeout.
    await waitUntil(async () => (await fetchBalance()) !== before);
    expect(await fetchBalance()).toBe(before - 1400);
    await waitUntil(() => player().user.chips === before - 1400);
  } finally {
    globalThis.WebSocket = Socket;
    await service.close();
  }
});
