/*
 * Checks when a component that reads the player's record through `useOwnUser` renders again, and
 * with which balance. `Header` adds its balance to a shared list at each commit, and the tests
 * empty that list before a step, so an empty list afterwards means that nothing was rendered. The
 * route in front is faked with spies, and the screen switch has to be announced by hand after the
 * route is set.
 */
import { NavigationContext } from '@react-navigation/native';
import { useLayoutEffect } from 'react';
import { act, create } from 'react-test-renderer';
import { navigationRef } from '../core/navigation';
import { useAppStore } from '../core/store';
import { notifyScreenSwitchListeners } from './screenFocus';
import { useOwnUser } from './useOwnUser';

/** The balance in each render. */
const renderedBalances: number[] = [];

function Header() {
  const { chips } = useOwnUser((user) => user);
  // Without a dependency list, the effect runs after each committed render, so a needless render
  // adds an entry even if the balance is the same.
  useLayoutEffect(() => void renderedBalances.push(chips));
  return null;
}

test('updates a balance below a match when the player is back, and one below a sheet at once', () => {
  const route = jest.spyOn(navigationRef, 'getCurrentRoute').mockReturnValue({ key: 'Oyna', name: 'Oyna' });
  jest.spyOn(navigationRef, 'isReady').mockReturnValue(true);
  const lookAt = (name: 'Oyna' | 'DailyTasks' | 'Game') => {
    renderedBalances.length = 0;
    route.mockReturnValue({ key: name, name });
    act(notifyScreenSwitchListeners);
  };
  const win = (chips: number) =>
    act(() => useAppStore.setState(({ user }) => ({ user: { ...user, chips: user.chips + chips } })));
  const { chips } = useAppStore.getState().user;
  let page!: ReturnType<typeof create>;
  act(() => {
    page = create(<Header />);
  });

  lookAt('DailyTasks');
  win(5);
  expect(renderedBalances).toEqual([chips + 5]);

  lookAt('Game');
  win(100);
  expect(renderedBalances).toEqual([]);
  lookAt('Oyna');
  expect(renderedBalances).toEqual([chips + 105]);

  // Losing 50 and winning 50 leaves a new record with equal data. `useOwnUser` then returns the
  // object it had before, so coming back renders nothing.
  lookAt('Game');
  win(-50);
  win(50);
  lookAt('Oyna');
  expect(renderedBalances).toEqual([]);
  act(() => page.unmount());
});

test('updates the balance in an unselected tab right after the first render of the selected one', () => {
  jest.useFakeTimers();
  const route = jest.spyOn(navigationRef, 'getCurrentRoute').mockReturnValue({ key: 'Game', name: 'Game' });
  jest.spyOn(navigationRef, 'isReady').mockReturnValue(true);
  // Unfocused in a focused parent: this is how a tab behind the selected one looks.
  const tab = { isFocused: () => false, getParent: () => ({ isFocused: () => true }) };
  let page!: ReturnType<typeof create>;
  act(() => {
    page = create(
      <NavigationContext value={tab as never}>
        <Header />
      </NavigationContext>,
    );
  });
  renderedBalances.length = 0;
  const chips = useAppStore.getState().user.chips + 7;
  act(() => useAppStore.setState(({ user }) => ({ user: { ...user, chips } })));
  route.mockReturnValue({ key: 'Masalar', name: 'Masalar' });
  act(notifyScreenSwitchListeners);
  expect(renderedBalances).toEqual([]);
  // The switch alone must not render the hidden tab. The 7 chips reach it only when the timers
  // run.
  act(() => jest.runAllTimers());
  expect(renderedBalances).toEqual([chips]);
  act(() => page.unmount());
  jest.useRealTimers();
});
