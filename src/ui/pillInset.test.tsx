/*
 * Checks when `useGamePillInset` re-renders a screen. A fake screen is covered and uncovered while
 * the store's `lobbyTable` changes, and each render adds its inset to a list, so the list shows
 * both the values and the number of renders.
 */
import { useLayoutEffect } from 'react';
import { act, create } from 'react-test-renderer';
import { fakeTable } from '../core/service/fakePlayer';
import { useAppStore } from '../core/store';
import { fakeFocusableScreen } from './fakeFocusableScreen';
import { useGamePillInset } from './pillInset';

/** The inset in each render. */
const renderedInsets: number[] = [];

function Screen() {
  const inset = useGamePillInset();
  // Without dependencies, the effect runs after each render. `void` keeps the result of `push`
  // from being taken for a cleanup function.
  useLayoutEffect(() => void renderedInsets.push(inset));
  return null;
}

test("doesn't re-render a covered screen when its player sits down, but leaves space for the pill by the time they are back", () => {
  const screen = fakeFocusableScreen();
  const focus = (isFocused: boolean) => act(() => screen.setFocused(isFocused));
  const sit = (lobbyTable: ReturnType<typeof fakeTable> | null) => act(() => useAppStore.setState({ lobbyTable }));
  let page!: ReturnType<typeof create>;
  act(() => {
    page = create(screen.around(<Screen />));
  });
  focus(false);
  sit(fakeTable({ id: 't1' }));
  expect(renderedInsets).toEqual([0]);
  focus(true);
  expect(renderedInsets).toEqual([0, 64]);
  sit(null);
  expect(renderedInsets).toEqual([0, 64, 0]);
  act(() => page.unmount());
});
