/*
 * Mounts the whole stage on the real store and drives it as a player would, by pressing buttons
 * found through their accessibility labels. The selected game is read from those labels, too,
 * because they contain its name. `screen` simulates leaving and returning, and `navigate` records
 * where a press leads. Each test starts signed in, focused and without a match or a table.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { AppAlert } from '../core/alert';
import { GAME_KEYS, GAMES, gameStateSettings } from '../core/catalog';
import { fakeSignIn } from '../core/service/fakePlayer';
import { useAppStore } from '../core/store';
import { fakeFocusableScreen } from '../ui/fakeFocusableScreen';
import { StageScreen } from './StageScreen';
import { requestStage } from './stageIntent';

jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useIsFocused: () => true,
}));
jest.mock('../platform/secretStore');
jest.mock('../table/joining/refreshOpenTables', () => ({ refreshOpenTablesIfStale: jest.fn(async () => null) }));
const alerts = jest.spyOn(AppAlert, 'alert').mockImplementation(() => {});
const navigate = jest.fn();

let app: ReactTestRenderer;
const screen = fakeFocusableScreen();
const draw = () => screen.around(<StageScreen navigation={{ navigate }} />);
const settle = () => act(() => new Promise((resolve) => setTimeout(resolve, 100)));

beforeEach(async () => {
  // Forgets the recorded calls but keeps the mock implementations, so alerts stay silent.
  jest.clearAllMocks();
  screen.setFocused(true);
  fakeSignIn({ id: 'u1' });
  useAppStore.setState({ game: null, lobbyTable: null, appSettings: { game_state_okey: 'soon' } });
  await act(async () => {
    app = create(draw());
  });
  // The first render shows only a placeholder, so there are no buttons to find before this wait.
  await settle();
});
afterEach(() => act(() => app.unmount()));

/**
 * Several nodes can carry the same label, so this takes the first that also has `onPress`. It
 * returns undefined if there is none, and `press` then throws.
 */
const find = (label: string) =>
  app.root.findAll(({ props }) => props.accessibilityLabel === label && typeof props.onPress === 'function')[0];
const press = async (label: string) => {
  await act(async () => find(label).props.onPress());
  await settle();
};

test('the arrows turn the ring both ways, and the buttons act on the selected game', async () => {
  await press('Önceki oyun');
  // The ring starts at 101 Okey, so one step back wraps round to the last game. The two steps
  // forward then lead over 101 Okey to Okey.
  expect(find(`${GAMES[GAME_KEYS.at(-1)!].name} nasıl oynanır`)).toBeDefined();
  await press('Sonraki oyun');
  await press('Sonraki oyun');
  await press('Okey masaları');
  expect(navigate).toHaveBeenLastCalledWith('Masalar', { game: 'okey' });
  expect(find('Okey: hemen oyna')).toBeUndefined();
  expect(find('Okey masası çok yakında').props.disabled).toBe(true);
});

test('keeps the selected game when the service reports more games than before', async () => {
  await act(async () => useAppStore.setState({ appSettings: gameStateSettings(undefined) }));
  await press('Sonraki oyun');
  await press('Sonraki oyun');
  expect(find('Pişti nasıl oynanır')).toBeDefined();
  await act(async () => useAppStore.setState({ appSettings: gameStateSettings({ games: GAME_KEYS }) }));
  await settle();
  expect(find('Pişti nasıl oynanır')).toBeDefined();
  await press('Sonraki oyun');
  expect(find('Batak nasıl oynanır')).toBeDefined();
});

test("doesn't call a game empty before the tables are loaded", async () => {
  // The list is empty both times. Only `hasTables` differs, which separates unknown counts from a
  // real zero.
  const setTables = (hasTables: boolean) => act(async () => useAppStore.setState({ tables: [], hasTables }));
  await setTables(false);
  expect([find('Masa seç: 101 Okey'), find('Açık masalar, 101 Okey masaları')]).not.toContain(undefined);
  await setTables(true);
  expect([find('Masa seç: 101 Okey, 0 açık masa'), find('İlk masayı sen aç, 101 Okey masaları')]).not.toContain(
    undefined,
  );
});

test.each([
  ['a match started from the stage', false],
  ['a match that was running before the stage mounted', true],
])('selects the game of %s when the player returns', async (_how, isFirst) => {
  const visit = async (focused: boolean, game: object | null) => {
    await act(async () => {
      screen.setFocused(focused);
      useAppStore.setState({ game: game as never });
      // For a match that was already running, the stage mounts only now, with the match in the
      // store. No store change follows that could announce it, so the stage has to look for
      // itself.
      if (!isMounted) app = create(draw());
      isMounted = true;
    });
    await settle();
  };
  let isMounted = !isFirst;
  if (isFirst) await act(async () => app.unmount());
  await visit(false, { tableId: 't1', gameType: 'tavla' });
  await visit(true, null);
  expect(find('Tavla nasıl oynanır')).toBeDefined();
});

test("a saved match that loads while the stage is focused doesn't undo a later selection", async () => {
  await act(async () => useAppStore.setState({ game: { tableId: 't1', gameType: 'okey101', players: [] } as never }));
  await settle();
  await press('Sonraki oyun');
  // Leaving and returning makes the stage look for a pending request. If the one for 101 Okey were
  // still waiting, it would replace Okey here.
  for (const focused of [false, true]) await act(async () => screen.setFocused(focused));
  await settle();
  expect(find('Okey nasıl oynanır')).toBeDefined();
});

test('sends a player who already sits at a table back to its lobby, and refuses a new table', async () => {
  useAppStore.setState({ lobbyTable: { id: 't1', name: 'Ege', players: [] } as never });
  await press('101 Okey: hemen oyna');
  expect(navigate).toHaveBeenLastCalledWith('Lobby');
  await press('Masa kur: 101 Okey');
  expect(alerts).toHaveBeenCalledTimes(1);
  expect(alerts.mock.calls[0][0]).toBe('Zaten açık bir masan var');
  // The one call is the earlier visit to the lobby, so the refused table opened no screen.
  expect(navigate).toHaveBeenCalledTimes(1);
});

test('selects the game picked in the list of all games when the player returns to the stage', async () => {
  const visit = async (focused: boolean) => {
    await act(async () => screen.setFocused(focused));
    await settle();
  };
  await visit(false);
  // Has to come before the return, because the stage takes a waiting request at the moment it
  // gains focus.
  requestStage({ game: 'tavla', play: false });
  await visit(true);
  expect(find('Tavla nasıl oynanır')).toBeDefined();
});
