/*
 * Checks which table `GameRoute` shows for the game in the app's store and in the session, and
 * when it ignores taps. Each table is replaced by a text with its key, so the texts on screen tell
 * which one was picked. The session is reset before each test but the store's game isn't, so each
 * test sets the game before it renders.
 */
import { StyleSheet, Text } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { initialGameSession, useGameSession } from '../core/service/gameSession';
import { useAppStore } from '../core/store';
import type { CurrentGame } from '../core/store/currentGame';
import type { SeatView } from './engine';
import { GameRoute } from './GameRoute';

jest.mock('./gameScreens', () => {
  // Jest moves this mock above the imports, so the factory has to load `Text` itself.
  const { Text: Name } = jest.requireActual('react-native');
  const games = ['okey101', 'okey', 'pisti', 'batak', 'tavla'];
  return { gameScreens: Object.fromEntries(games.map((game) => [game, () => <Name>{game}</Name>])) };
});

let route: ReactTestRenderer;
const shown = () => route.root.findAllByType(Text).map((text) => text.props.children);
/**
 * Without an argument, this clears the game, as when the player leaves the table.
 */
const setGame = (gameType?: string) =>
  act(async () =>
    useAppStore.setState({
      game: gameType ? ({ gameType, players: [] as CurrentGame['players'] } as CurrentGame) : null,
    }),
  );
const renderRoute = () =>
  act(async () => {
    // biome-ignore lint/suspicious/noExplicitAny: the mocked tables use none of the route's props
    route = create(<GameRoute {...({} as any)} />);
  });
// `true` replaces the whole state instead of merging, so no session field survives from an earlier
// test.
beforeEach(() => useGameSession.setState(initialGameSession(), true));
afterEach(() => act(async () => route.unmount()));

// A missing second value defaults to the game type itself. That also applies to 'satranç', which
// has no table and is expected to show no text. Without a game type, the route starts with
// 'okey101'.
test.each([[undefined, 'okey101'], ['okey'], ['pisti'], ['satranç', undefined]])(
  'picks the screen for the game type %s',
  async (gameType, screen = gameType) => {
    await setGame(gameType);
    await renderRoute();
    expect(shown()).toEqual(screen === 'satranç' ? [] : [screen]);
  },
);

test('keeps showing the table while the game is being cleared', async () => {
  await setGame('pisti');
  await renderRoute();
  await setGame();
  // The route remembers the last game in a ref, so an empty store doesn't switch it to the default
  // table.
  expect(shown()).toEqual(['pisti']);
});

test("shows the session's game if the store names another one", async () => {
  useGameSession.setState({ gameType: 'tavla' });
  await setGame('batak');
  await renderRoute();
  expect(shown()).toEqual(['tavla']);
});

test('ignores taps meant for the lobby during the first half second of a match', async () => {
  jest.useFakeTimers();
  // Looks for a view that has `pointerEvents: 'none'` in its flattened style, which the guard sets
  // only while it blocks taps.
  const acceptsTaps = () =>
    route.root.findAll(({ props }) => StyleSheet.flatten(props.style)?.pointerEvents === 'none').length === 0;
  await setGame('pisti');
  await renderRoute();
  // The session has no view yet, so no match counts as started.
  expect(acceptsTaps()).toBe(true);
  await act(async () => useGameSession.setState({ view: {} as SeatView, startedAt: 1 }));
  expect(acceptsTaps()).toBe(false);
  await act(async () => jest.advanceTimersByTime(500));
  expect(acceptsTaps()).toBe(true);
  // Minimizing and reopening the table doesn't block taps again.
  await act(async () => route.unmount());
  await renderRoute();
  expect(acceptsTaps()).toBe(true);
  // A different `startedAt` means a new match, so the guard blocks taps again even though the
  // table stays mounted.
  await act(async () => useGameSession.setState({ startedAt: 2 }));
  expect(acceptsTaps()).toBe(false);
  jest.useRealTimers();
});
