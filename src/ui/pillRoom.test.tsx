/*
 * Checks that `usePillRoom` leaves a covered screen alone when `lobbyTable` changes and catches up
 * once the screen is in sight again. The list of recorded values grows by one with each render, so
 * an unwanted render would show up as an extra entry.
 */
import { useLayoutEffect } from 'react';
import { act, create } from 'react-test-renderer';
import { openTable } from '../core/service/fakePlayer';
import { useAppStore } from '../core/store';
import { fakeScreen } from './fakeScreen';
import { usePillRoom } from './pillRoom';

/** The room in each picture. */
const pictures: number[] = [];

function Screen() {
  const room = usePillRoom();
  useLayoutEffect(() => void pictures.push(room));
  return null;
}

test('a covered screen is not drawn when its player sits down, and has made room when they are back', () => {
  const screen = fakeScreen();
  const focus = (isFocused: boolean) => act(() => screen.setFocused(isFocused));
  const sit = (lobbyTable: ReturnType<typeof openTable> | null) => act(() => useAppStore.setState({ lobbyTable }));
  let page!: ReturnType<typeof create>;
  act(() => {
    page = create(screen.around(<Screen />));
  });
  focus(false);
  sit(openTable({ id: 't1' }));
  expect(pictures).toEqual([0]);
  focus(true);
  expect(pictures).toEqual([0, 64]);
  // The screen is in sight now, so its store subscription reacts at once.
  sit(null);
  expect(pictures).toEqual([0, 64, 0]);
  act(() => page.unmount());
});
