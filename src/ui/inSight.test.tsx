/*
 * Checks when `useShownUser` lets a new balance through, by faking the focus and the current route
 * and recording what a small component renders.
 */
import { useIsFocused } from '@react-navigation/native';
import { useLayoutEffect } from 'react';
import { act, create } from 'react-test-renderer';
import { navigationRef } from '../core/navigation';
import { useAppStore } from '../core/store';
import { useShownUser } from './inSight';

// Only `useIsFocused` is replaced. There is no `TabsSight` here, so the focus alone decides what
// is in sight.
jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useIsFocused: jest.fn(() => true),
}));

/** The balance of each picture. */
const pictures: number[] = [];

function Header() {
  const chips = useShownUser((user) => user.chips);
  // Without a dependency list this runs after each commit, so a skipped render leaves no entry.
  useLayoutEffect(() => void pictures.push(chips));
  return null;
}

test('a balance under a match is drawn when the player is back, one under a sheet at once', () => {
  jest.spyOn(navigationRef, 'isReady').mockReturnValue(true);
  const route = jest.spyOn(navigationRef, 'getCurrentRoute');
  // Clears the list last, so that the render caused by the switch itself doesn't count.
  const lookAt = (name: 'Main' | 'DailyTasks' | 'Game') => {
    route.mockReturnValue({ key: name, name } as never);
    jest.mocked(useIsFocused).mockReturnValue(name === 'Main');
    act(() => page.update(<Header />));
    pictures.length = 0;
  };
  const win = (chips: number) =>
    act(() => useAppStore.setState(({ user }) => ({ user: { ...user, chips: user.chips + chips } })));
  const { chips } = useAppStore.getState().user;
  // `lookAt` uses this too, so the page must be created before its first call.
  let page!: ReturnType<typeof create>;
  act(() => {
    page = create(<Header />);
  });

  lookAt('DailyTasks');
  win(5);
  expect(pictures).toEqual([chips + 5]);

  lookAt('Game');
  win(100);
  expect(pictures).toEqual([]);
  // The route is still `Game`: regaining the focus is enough to show both wins, 5 and 100.
  jest.mocked(useIsFocused).mockReturnValue(true);
  act(() => page.update(<Header />));
  expect(pictures).toEqual([chips + 105]);
  act(() => page.unmount());
});
