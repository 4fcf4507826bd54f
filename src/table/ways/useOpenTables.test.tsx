/*
 * Checks that the list of open tables is not drawn while its screen lacks the focus, and is drawn
 * just once, with the present tables, when the focus returns. A small component notes the ids of
 * each commit, and a mocked hook decides whether the screen has the focus.
 */
import { useIsFocused } from '@react-navigation/native';
import { useLayoutEffect } from 'react';
import { act, create } from 'react-test-renderer';
import { openTable } from '../../core/service/fakePlayer';
import { useAppStore } from '../../core/store';
import { useOpenTables } from './useOpenTables';

jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useIsFocused: jest.fn(() => true),
}));

/** The tables of each picture. */
const pictures: string[][] = [];

function Screen() {
  const ids = useOpenTables().map(({ id }) => id);
  useLayoutEffect(() => void pictures.push(ids));
  return null;
}

test('a covered screen is not drawn for tables that change, and comes back with the present ones', () => {
  const open = (...ids: string[]) => act(() => useAppStore.setState({ tables: ids.map((id) => openTable({ id })) }));
  const focus = (isFocused: boolean) => {
    // The mock notifies nobody, so the update has to follow for the hook to read the new value.
    jest.mocked(useIsFocused).mockReturnValue(isFocused);
    act(() => page.update(<Screen />));
  };
  let page!: ReturnType<typeof create>;
  act(() => {
    page = create(<Screen />);
  });
  open('a', 'b');
  expect(pictures.at(-1)).toEqual(['a', 'b']);

  focus(false);
  // Forgets what the loss of focus itself committed.
  pictures.length = 0;
  open('b');
  open('c');
  expect(pictures).toEqual([]);
  focus(true);
  expect(pictures).toEqual([['c']]);
  act(() => page.unmount());
});
