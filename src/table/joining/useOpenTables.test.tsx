/*
 * Covers what `useOpenTables` does as the store's tables and the screen's focus change. `Screen`
 * logs the ids that it shows, and the test compares the log with the list set in the store.
 */
import { useLayoutEffect } from 'react';
import { act, create } from 'react-test-renderer';
import { fakeTable } from '../../core/service/fakePlayer';
import { useAppStore } from '../../core/store';
import { fakeFocusableScreen } from '../../ui/fakeFocusableScreen';
import { useOpenTables } from './useOpenTables';

/** The table ids of each render. */
const renderedIds: string[][] = [];

function Screen() {
  const ids = useOpenTables().map(({ id }) => id);
  // Has no dependency list, so it logs each committed render, even one with unchanged ids.
  useLayoutEffect(() => void renderedIds.push(ids));
  return null;
}

test('a covered screen does not re-render when tables change, and shows the current ones once it is uncovered', () => {
  const open = (...ids: string[]) => act(() => useAppStore.setState({ tables: ids.map((id) => fakeTable({ id })) }));
  const screen = fakeFocusableScreen();
  const focus = (isFocused: boolean) => act(() => screen.setFocused(isFocused));
  let page!: ReturnType<typeof create>;
  act(() => {
    page = create(screen.around(<Screen />));
  });
  open('a', 'b');
  expect(renderedIds.at(-1)).toEqual(['a', 'b']);

  focus(false);
  // Start a new log, so that renders up to this point don't count.
  renderedIds.length = 0;
  open('b');
  open('c');
  expect(renderedIds).toEqual([]);
  // Only the latest list shows. The `b` in between is skipped.
  focus(true);
  expect(renderedIds).toEqual([['c']]);
  act(() => page.unmount());
});
