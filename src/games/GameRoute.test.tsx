import { StyleSheet, Text } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { initialGameSession, useGameSession } from '../core/service/gameSession';
import { useAppStore } from '../core/store';
import type { TableGame } from '../core/store/tableGame';
import type { SeatView } from './engine';
import { GameRoute } from './GameRoute';

jest.mock('./gameScreens', () => {
  const { Text: Name } = jest.requireActual('react-native');
  const games = ['okey101', 'okey', 'pisti', 'batak', 'tavla'];
  return { gameScreens: Object.fromEntries(games.map((game) => [game, () => <Name>{game}</Name>])) };
});

let route: ReactTestRenderer;
const shown = () => route.root.findAllByType(Text).map((text) => text.props.children);
const play = (gameType?: string) =>
  act(async () =>
    useAppStore.setState({
      game: gameType ? ({ gameType, players: [] as TableGame['players'] } as TableGame) : null,
    }),
  );
const open = () =>
  act(async () => {
    // biome-ignore lint/suspicious/noExplicitAny: the tables of this test use none of the route's props
    route = create(<GameRoute {...({} as any)} />);
  });
beforeEach(() => useGameSession.setState(initialGameSession(), true));
afterEach(() => act(async () => route.unmount()));

test.each([[undefined, 'okey101'], ['okey'], ['pisti'], ['satranç', undefined]])(
  'a game of type %s',
  async (gameType, screen = gameType) => {
    await play(gameType);
    await open();
    expect(shown()).toEqual(screen === 'satranç' ? [] : [screen]);
  },
);

test('the table stays while the game is being cleared away', async () => {
  await play('pisti');
  await open();
  await play();
  expect(shown()).toEqual(['pisti']);
});

test('what the session plays counts', async () => {
  useGameSession.setState({ gameType: 'tavla' });
  await play('batak');
  await open();
  expect(shown()).toEqual(['tavla']);
});

test('a tap that was on its way to the lobby reaches nothing of the match that has just begun', async () => {
  jest.useFakeTimers();
  const hears = () =>
    route.root.findAll(({ props }) => StyleSheet.flatten(props.style)?.pointerEvents === 'none').length === 0;
  await play('pisti');
  await open();
  expect(hears()).toBe(true);
  await act(async () => useGameSession.setState({ view: {} as SeatView, startedAt: 1 }));
  expect(hears()).toBe(false);
  await act(async () => jest.advanceTimersByTime(500));
  expect(hears()).toBe(true);
  // Made small and opened again, the table is known.
  await act(async () => route.unmount());
  await open();
  expect(hears()).toBe(true);
  await act(async () => useGameSession.setState({ startedAt: 2 }));
  expect(hears()).toBe(false);
  jest.useRealTimers();
});
