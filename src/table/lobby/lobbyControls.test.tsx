/*
 * Tests the lobby at three levels: the pure `lobbyFacts`, the `useLobbyControls` hook behind a
 * screen that draws nothing, and the real `LobbyScreen`. The tests drive a real navigator through
 * `navigationRef` and compare its routes, the store and the requests that the fake service
 * recorded. Store, session, drafts and call state are shared by all tests, so each test starts
 * from a fresh session and undoes what would outlive it. A test must seat the players before it
 * opens the lobby, because a lobby without a table returns to `Main`.
 */
import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator, type NativeStackScreenProps } from '@react-navigation/native-stack';
import { AppState, DeviceEventEmitter, Keyboard, TextInput } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { type AlertButton, AppAlert } from '../../core/alert';
import type { GameKey } from '../../core/catalog';
import { navigationRef } from '../../core/navigation';
import type { RootStackParamList } from '../../core/routes';
import { fakeSignIn, fakeTable } from '../../core/service/fakePlayer';
import { installFakeService, type SentServiceRequest } from '../../core/service/fakeService';
import { closeReport, useReportSheet } from '../../core/service/report';
import { useAppStore } from '../../core/store';
import type { Table, User } from '../../core/store/records';
import * as playerWindow from '../../platform/browserWindows';
import { CALL_IDLE, isCallMinimized, useCallStore } from '../../voice/callStore';
import { acceptTableInvite } from '../joining/tableInvite';
import { mergeTableChat, resetLobbySession, useLobbySession } from '../lobbySession';
import { tableChatDraft } from '../match/tableChat';
import { LobbyScreen } from './LobbyScreen';
import { type LobbyControls, useLobbyControls } from './lobbyControls';
import { closeEndedLobby, enterGame } from './lobbyExits';
import { lobbyFacts } from './lobbyFacts';

/**
 * Returns a snapshot, so call it again after each change instead of keeping the result.
 */
const app = () => useAppStore.getState();
const player = (id: string) => ({ ...app().user, id, name: id });
const people = (...ids: string[]): User[] => ids.map(player);

describe('the derived state of a lobby', () => {
  // Calculates the facts for Ben at a table that the service knows. `session` is spread last, so a
  // row can override `counting` or `botsMode`.
  const factsOf = (table: Partial<Table>, ready: string[] = [], session = {}) =>
    lobbyFacts({
      lobbyTable: fakeTable({ id: 't1', ...table }),
      lobbyReady: Object.fromEntries(ready.map((id) => [id, true])),
      user: player('ben'),
      counting: false,
      botsMode: false,
      ...session,
    });

  // Ben owns the table when he is listed first and is a guest when he comes after Can. The last
  // row also shows that bots count as ready without an entry in `ready`.
  test.each<[string, Partial<Table>, string[], string]>([
    ['the player is not ready', { players: people('ben') }, [], 'Hazır ol, masa dolunca oyun başlar'],
    ['other players are not ready', { players: people('ben', 'can') }, ['ben'], 'Diğer oyuncular bekleniyor'],
    ['the owner sees free seats', { players: people('ben') }, ['ben'], 'Boş koltukları botlarla doldurabilirsin'],
    ['a guest sees free seats', { players: people('can', 'ben') }, ['ben', 'can'], 'Masanın dolması bekleniyor'],
    ['the table is full and ready', { players: people('ben', 'bot1', 'bot2', 'bot3') }, ['ben'], 'Herkes hazır!'],
  ])('has the right status if %s', (_name, table, ready, status) => expect(factsOf(table, ready).status).toBe(status));

  // Joins the names in a fixed order, so the expected strings below must keep the order edit,
  // invite, start, move.
  const allowedActions = ({ canEdit, canInvite, canStart, canPickSeat }: LobbyControls | ReturnType<typeof factsOf>) =>
    [canEdit && 'edit', canInvite && 'invite', canStart && 'start', canPickSeat && 'move'].filter(Boolean).join(' ');
  // Spreading 'abcdefg' gives seven players, eight with Ben. That fills the room, so inviting is
  // no longer offered, but the owner can still start. At the full table of four, by contrast,
  // starting isn't offered either.
  test.each<[string, Partial<Table>, object, string]>([
    ['the owner', { players: people('ben') }, {}, 'edit invite start move'],
    ['a guest', { players: people('can', 'ben') }, {}, 'invite move'],
    ['the owner of a full table', { players: people('ben', 'a', 'b', 'c') }, {}, 'edit move'],
    ['the owner of a full room', { gameType: 'ciz', players: people('ben', ...'abcdefg') }, {}, 'edit start move'],
    ['the owner of a table for two', { gameType: 'pisti', players: people('ben') }, {}, 'edit invite start'],
    ['anybody during the countdown', { players: people('ben') }, { counting: true }, ''],
    ['anybody while bots are being added', { players: people('ben') }, { botsMode: true }, ''],
    ['the player of a table that exists only on this phone', { id: 't-new-1', players: people('ben') }, {}, ''],
  ])('offers the right actions to %s', (_name, table, session, expected) =>
    expect(allowedActions(factsOf(table, [], session))).toBe(expected),
  );

  // Both players claim seat 2. Can is listed first and keeps it, and Ben gets seat 0, which is
  // free. In the second check, twelve players are cut to ten, so `filled` can't exceed `total`.
  test('resolves two claims to one seat, and never has more than ten seats', () => {
    const { seats, mySeat } = factsOf({ players: people('can', 'ben'), seatOf: { can: 2, ben: 2 } });
    expect([seats[2].player?.id, mySeat]).toEqual(['can', 0]);
    expect(factsOf({ players: people(...'abcdefghijkl') })).toMatchObject({ total: 10, filled: 10 });
  });
});

/**
 * Each render of the screen below overwrites this, so tests read the hook's latest result and must
 * wrap changes in `act` before they look at it.
 */
let c: LobbyControls;
function Lobby({ navigation }: NativeStackScreenProps<RootStackParamList, 'Lobby'>) {
  c = useLobbyControls(navigation);
  return null;
}
const EmptyScreen = () => null;
const Stack = createNativeStackNavigator<RootStackParamList>();

describe('the lobby screen', () => {
  const routes = () => navigationRef.getRootState()!.routes.map(({ name }) => name);
  const go = (name: 'Lobby' | 'Shop') => act(async () => navigationRef.navigate(name));

  let page: ReactTestRenderer;
  let sent: SentServiceRequest[];
  let alertButtons: AlertButton[];
  // Puts the players at table t1 with Ben ready. If his entry were false, `enterGame` could ask
  // where to play instead of starting the match.
  const sit = (gameType: GameKey, ...players: User[]) => {
    app().restoreLobby(fakeTable({ id: 't1', gameType, players, maxPlayers: gameType === 'pisti' ? 2 : 4 }));
    useAppStore.setState({ lobbyReady: { ben: true } });
  };

  // Simulates the service reporting who sits where. It builds a new table object, because the
  // memoized facts are only recalculated when the reference changes.
  const reportSeats = (seatOf: Record<string, number>) =>
    useAppStore.setState(({ lobbyTable }) => ({ lobbyTable: lobbyTable && { ...lobbyTable, seatOf } }));

  beforeEach(async () => {
    sent = installFakeService({
      'POST /v1/tables/t1/leave': { json: { chips: 1000 } },
      'POST /v1/tables/t1/ready': { json: {} },
      'POST /v1/tables/t1/seat': { json: {} },
    });
    fakeSignIn({ id: 'ben', name: 'Ben' });
    alertButtons = [];
    // No dialog is drawn. The mock keeps the buttons of the latest alert, and a test answers by
    // calling their `onPress`.
    jest.spyOn(AppAlert, 'alert').mockImplementation((_title, _message, buttons = []) => {
      alertButtons = buttons;
    });
    // `enterGame` does nothing once `lobbyLive.entered` is set, nor does `closeEndedLobby` once
    // `closedHandled` is. Neither flag may carry over from the previous test.
    resetLobbySession('t1');
    await act(async () => {
      page = create(
        <NavigationContainer ref={navigationRef}>
          <Stack.Navigator>
            <Stack.Screen name="Main" component={EmptyScreen} />
            <Stack.Screen name="Lobby" component={Lobby} />
            <Stack.Screen name="Game" component={EmptyScreen} />
            <Stack.Screen name="Shop" component={EmptyScreen} />
          </Stack.Navigator>
        </NavigationContainer>,
      );
    });
  });
  afterEach(async () => {
    // Unmount first. Otherwise clearing the table would update a mounted screen outside `act`.
    await act(async () => page.unmount());
    app().leaveGame();
  });

  // `goBack` fires `beforeRemove`, which the hook cancels and turns into `minimize`, so the table
  // stays. The only recorded request comes from `exitLobby`, which shows that going back didn't
  // tell the service anything.
  test('the back button keeps the seat, and leaving gives it up', async () => {
    sit('okey101', ...people('ben', 'can'));
    await go('Lobby');
    await act(async () => navigationRef.goBack());
    expect([routes(), app().lobbyTable?.id]).toEqual([['Main'], 't1']);
    await go('Lobby');
    await act(async () => c.exitLobby());
    expect([routes(), app().lobbyTable]).toEqual([['Main'], null]);
    expect(sent.map(({ call }) => call)).toEqual(['POST /v1/tables/t1/leave']);
  });

  // The status makes `isInMatch` true, so `exitLobby` takes the `minimize` path: the screen
  // closes, but the table stays in the store.
  test('a player who is returning to a match cannot give it up here', async () => {
    app().restoreLobby(fakeTable({ id: 't1', status: 'playing', players: people('ben', 'can') }));
    await go('Lobby');
    await act(async () => c.exitLobby());
    expect([routes(), app().lobbyTable?.id]).toEqual([['Main'], 't1']);
  });

  test('does not open without a table', async () => {
    await go('Lobby');
    expect(routes()).toEqual(['Main']);
  });

  // A bot doesn't count as company, so Ben is the last person here. The table must stay until he
  // presses “Çık”, because only that button runs the exit.
  test('asks the last player to confirm before leaving', async () => {
    sit('okey101', ...people('ben', 'bot1'));
    await go('Lobby');
    await act(async () => c.exitLobby());
    expect(app().lobbyTable).not.toBeNull();
    await act(async () => alertButtons.find(({ text }) => text === 'Çık')?.onPress?.());
    expect([routes(), app().lobbyTable]).toEqual([['Main'], null]);
  });

  // With the shop on top, the routes are Main, Lobby, Shop. `showGameScreen` keeps those before
  // the lobby and appends the game, so the shop goes too. The match must clear `lobbyTable` before
  // the screens change, or the lobby's `beforeRemove` handler would cancel the removal and
  // minimize.
  test.each([
    ['that is focused', [], ['Main', 'Game']],
    ['under another screen', ['Shop'], ['Main', 'Game']],
  ] as const)('the match replaces a lobby %s', async (_place, above, expected) => {
    sit('pisti', ...people('ben', 'can'));
    await go('Lobby');
    for (const name of above) await go(name);
    await act(async () => enterGame());
    expect(routes()).toEqual(expected);
    expect(app()).toMatchObject({ lobbyTable: null, game: { phase: 'playing' } });
  });

  // `flag` is the start of the sign that another window shows: “looks” for a visible table,
  // “plays” for a begun match. “nobody” matches neither. In the last row this window is active, so
  // `startMatchInOneWindow` doesn't even ask about “looks”.
  test.each([
    ['in the background leaves the match to a visible one', 'background', 'looks', ['Main'], null],
    ['in the background begins the match if it is alone', 'background', 'nobody', ['Main', 'Game'], 'playing'],
    ['leaves the match to another window that has begun it', 'active', 'plays', ['Main'], null],
    ['begins the match if another window only shows the lobby', 'active', 'looks', ['Main', 'Game'], 'playing'],
  ] as const)('a window %s', async (_what, appState, flag, expected, phase) => {
    const isFlagSetInOtherWindow = jest
      .spyOn(playerWindow, 'isFlagSetInOtherWindow')
      .mockImplementation(async (sign) => sign.startsWith(flag));
    // With bots in the other seats, the service doesn't host the match, so `enterGame` takes the
    // path that checks other windows.
    sit('okey101', ...people('ben', 'bot1', 'bot2', 'bot3'));
    await go('Lobby');
    AppState.currentState = appState;
    await act(async () => enterGame());
    // `AppState` is shared with the other tests, so put it back before any check can fail.
    AppState.currentState = 'active';
    isFlagSetInOtherWindow.mockRestore();
    expect([routes(), app().lobbyTable, app().game?.phase ?? null]).toEqual([expected, null, phase]);
    // Even a window that drops the lobby must not give up the seat, because the player is using it
    // in the other window.
    expect(sent.filter(({ call }) => call.endsWith('/leave'))).toEqual([]);
  });

  test('minimizes a call when the match begins', async () => {
    sit('pisti', ...people('ben', 'can'));
    await go('Lobby');
    useCallStore.setState({ phase: 'active' });
    await act(async () => enterGame());
    expect(isCallMinimized(useCallStore.getState())).toBe(true);
    // The call store outlives the test, so an active call would carry over to the next one.
    useCallStore.setState(CALL_IDLE);
  });

  // The lobby lies between the other two screens, so going back once would close the shop instead.
  test('closes only the lobby screen when its table closes, and not the screen above it', async () => {
    sit('okey101', ...people('ben', 'can'));
    await go('Lobby');
    await go('Shop');
    await act(async () => closeEndedLobby());
    expect(routes()).toEqual(['Main', 'Shop']);
  });

  test('does not rotate the table when the player changes seats', async () => {
    sit('okey101', ...people('can', 'ben'));
    // The seats are known before the lobby opens, so the hook stores seat 1 as the bottom of the
    // drawing. The order is then 1, 2, 3, 0, which gives Ben, two empty seats and Can.
    await act(async () => reportSeats({ can: 0, ben: 1 }));
    await go('Lobby');
    const around = () => c.around.map(({ player: seated }) => seated?.id ?? '');
    expect(around()).toEqual(['ben', '', '', 'can']);
    await act(async () => c.onEmptySeat(3));
    expect(alertButtons.map(({ text }) => text)).toEqual(['Vazgeç', 'Davet et', 'Buraya geç']);
    await act(async () => alertButtons[2].onPress?.());
    // Ben now has seat 3, but the drawing still starts at seat 1, so he appears third. If it
    // followed him, he would be first again.
    expect([around(), c.mySeat]).toEqual([['', '', 'ben', 'can'], 3]);
  });

  // Until the report arrives, Ben's seat is a guess and isn't stored. Then seat 2 becomes the
  // bottom, and the order 2, 3, 0, 1 puts Can third. A stored guess of 0 would have put Can first.
  test('puts the player nearest even if the service reports the seats later', async () => {
    sit('okey101', ...people('ben', 'can'));
    await go('Lobby');
    await act(async () => reportSeats({ can: 0, ben: 2 }));
    expect(c.around.map(({ player: seated }) => seated?.id ?? '')).toEqual(['ben', '', 'can', '']);
  });

  // Swaps in the real lobby screen. Call it before opening the lobby. `Game` and `Shop` aren't
  // registered here, so these tests can't navigate to them.
  const showScreen = () =>
    act(async () =>
      page.update(
        <NavigationContainer ref={navigationRef}>
          <Stack.Navigator>
            <Stack.Screen name="Main" component={EmptyScreen} />
            <Stack.Screen name="Lobby" component={LobbyScreen} />
          </Stack.Navigator>
        </NavigationContainer>,
      ),
    );
  // `findByType` throws unless there is exactly one input, so the lobby must be open and drawn
  // once. Read the props again after each change, because they belong to one render.
  const field = () => page.root.findByType(TextInput).props;

  test('keeps a draft when the lobby follows a match, and when the next match follows the lobby', async () => {
    await showScreen();
    tableChatDraft('t1').current = 'Güzel';
    sit('okey101', ...people('ben', 'can'));
    await go('Lobby');
    expect(field().value).toBe('Güzel');
    await act(async () => field().onChangeText('Güzel oyun'));
    await act(async () => useAppStore.setState({ lobbyTable: null }));
    expect(tableChatDraft('t1').current).toBe('Güzel oyun');
    // Drafts are kept by table id outside the screen, and other tests use t1 too.
    tableChatDraft('t1').current = '';
  });

  const nothing = () => {};
  // `meanwhile` runs after the dialog has appeared but before the player answers it. `fields`
  // lists the value of every text input at the end, so it also shows that only one lobby is open.
  test.each([
    ['to another table opens its lobby, without the draft from the old one', 'waiting', nothing, ['']],
    ['to another table shows no message there if the old lobby has just closed', 'waiting', closeEndedLobby, ['']],
    ['to a closed table leaves the lobby and its draft as they were', 'finished', nothing, ['Yalnız sana']],
  ])('an invitation %s', async (_what, status, meanwhile, fields) => {
    const table = { id: 't2', status, players: [{ user: { id: 'ali' } }] };
    installFakeService({
      'POST /v1/tables/t1/leave': { json: { chips: 1000 } },
      'GET /v1/tables/t2': { json: { table } },
      'POST /v1/tables/t2/join': { json: {} },
    });
    await showScreen();
    sit('okey101', ...people('ben', 'can'));
    await go('Lobby');
    await act(async () => field().onChangeText('Yalnız sana'));
    const alerts = jest.mocked(AppAlert.alert).mockClear();
    await act(async () => {
      // Don't await this yet: the dialog has to be answered while the invitation is still being
      // handled. The short wait lets the fake responses arrive. The button is looked up before
      // `meanwhile`, because another alert would overwrite `alertButtons`. A finished table offers
      // no such button, hence the optional call.
      const accepted = acceptTableInvite('t2');
      await new Promise((resolve) => setTimeout(resolve, 20));
      const move = alertButtons.find(({ text }) => text === 'Masaya geç');
      meanwhile();
      move?.onPress?.();
      await accepted;
    });
    // In the second row, `closeEndedLobby` would add a second alert, but `explainEnd` waits for
    // the new seat and stays silent once there is a table.
    expect(alerts).toHaveBeenCalledTimes(1);
    expect(routes()).toEqual(['Main', 'Lobby']);
    expect(page.root.findAllByType(TextInput).map(({ props }) => props.value)).toEqual(fields);
  });

  test('a tap on a message reports its author, even one who has left, and a block hides the message', async () => {
    await showScreen();
    sit('okey101', ...people('ben', 'can'));
    await go('Lobby');
    // Ali isn't at the table any more, and his name contains a colon, so the author can't be found
    // by splitting the label. Ben's own message must not get a report button.
    const messages = [
      { id: 'm1', userId: 'ali', name: 'Ali: 2', text: 'Aptal' },
      { id: 'm2', userId: 'can', name: 'Can', text: 'Ayıp' },
      { id: 'm3', userId: 'ben', name: 'Ben', text: 'Evet', mine: true },
    ];
    await act(async () => useLobbySession.setState({ feed: mergeTableChat([], messages) }));
    const messageButtons = () =>
      page.root
        .findAll(({ props }) => props.accessibilityLabel?.endsWith(', şikayet et') && props.onPress, { deep: false })
        .map(({ props }) => props);
    expect(messageButtons().map(({ accessibilityLabel }) => accessibilityLabel)).toEqual([
      'Ali: 2: Aptal, şikayet et',
      'Can: Ayıp, şikayet et',
    ]);
    // The tap is ignored, because the messages have just appeared.
    await act(async () => messageButtons()[0].onPress());
    expect(useReportSheet.getState().people).toEqual([]);
    await act(() => new Promise((resolve) => setTimeout(resolve, 550)));
    // While the player types, the same tap only closes the keyboard.
    const dismiss = jest.spyOn(Keyboard, 'dismiss').mockImplementation(() => {});
    await act(async () =>
      DeviceEventEmitter.emit('keyboardDidShow', { endCoordinates: { screenY: 400, height: 300 } }),
    );
    await act(async () => messageButtons()[0].onPress());
    expect([dismiss.mock.calls.length, useReportSheet.getState().people, c.meReady]).toEqual([1, [], true]);
    // Without this event the lobby still believes that the keyboard is open, and the next tap
    // would only dismiss it again.
    await act(async () => DeviceEventEmitter.emit('keyboardDidHide'));
    await act(async () => messageButtons()[0].onPress());
    expect(useReportSheet.getState()).toMatchObject({
      people: [{ id: 'ali', name: 'Ali: 2' }],
      context: 'message',
      refId: 'm1',
    });
    await act(async () => app().blockUser('ali'));
    // Only Can's message still has a button: Ali's is hidden, and Ben's never had one.
    expect(messageButtons()).toHaveLength(1);
    closeReport();
  });

  test('a tap on “Hazırsın” does not start the match if the owner of a voice table has just left', async () => {
    await showScreen();
    sit('casus', ...people('can', 'ben', 'ali', 'ece', 'nur'));
    await go('Lobby');
    const others = people('ben', 'ali', 'ece', 'nur');
    // With Can gone, Ben is first in the list and becomes the owner. Everybody is ready, so he is
    // now offered the start button.
    await act(async () =>
      useAppStore.setState(({ lobbyTable }) => ({
        lobbyTable: lobbyTable && { ...lobbyTable, players: others },
        lobbyReady: Object.fromEntries(others.map(({ id }) => [id, true])),
      })),
    );
    const tapStart = () =>
      act(async () => page.root.findAllByProps({ accessibilityLabel: 'Oyunu şimdi başlat' })[0].props.onPress());
    await tapStart();
    // The button has only just changed, so the tap may have been meant for “Hazırsın” and must
    // send nothing. The same tap counts after the wait below.
    expect(sent).toEqual([]);
    await act(() => new Promise((resolve) => setTimeout(resolve, 550)));
    await tapStart();
    expect(sent.map(({ call }) => call)).toContain('POST /v1/tables/t1/bots');
  });

  test('a ready-made message leaves the draft alone', async () => {
    await showScreen();
    sit('okey101', ...people('ben', 'can'));
    await go('Lobby');
    await act(async () => field().onChangeText('  bir dakika '));
    // Several nested nodes can carry the same label and handler, so take the first.
    const [quickButton] = page.root.findAll(
      ({ props }) => props.accessibilityLabel === 'Gönder: Selam 👋' && props.onPress,
    );
    await act(async () => quickButton.props.onPress());
    expect(field().value).toBe('  bir dakika ');
    await act(async () => field().onSubmitEditing());
    expect(field().value).toBe('');
    // The field is already empty, so this must not send anything. The feed below holds just two
    // messages, and the typed one has lost its outer spaces, although the draft kept them.
    await act(async () => field().onSubmitEditing());
    expect(useLobbySession.getState().feed.map(({ text }) => text)).toEqual(['Ben: Selam 👋', 'Ben: bir dakika']);
  });
});
