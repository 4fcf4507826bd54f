/*
 * Drives the list's three states by writing to the store and reading the rendered text: nothing
 * loaded, loaded but empty, loaded with one table.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeSignIn, fakeTable } from '../core/service/fakePlayer';
import { useAppStore } from '../core/store';
import { OpenTableList } from './OpenTableList';

// The list renders here without a navigator, where the real `useIsFocused` would throw.
jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useIsFocused: () => true,
}));
jest.mock('../platform/secretStore');

test('says that no table is waiting only once the service has responded', () => {
  fakeSignIn({ id: 'u1' });
  useAppStore.setState({ tables: [], hasTables: false });
  let list!: ReactTestRenderer;
  act(() => {
    list = create(<OpenTableList navigation={{ navigate: jest.fn() }} />);
  });
  // Matches only elements whose `children` is exactly this one string, so text split into several
  // children isn't found.
  const showsText = (text: string) => list.root.findAll(({ props }) => props.children === text).length > 0;
  // Called without ids, it stands for a response with no tables.
  const receiveTables = (...ids: string[]) =>
    act(() => useAppStore.setState({ tables: ids.map((id) => fakeTable({ id, name: id })), hasTables: true }));
  expect(showsText('Şu an bekleyen masa yok')).toBe(false);
  receiveTables();
  expect(showsText('Şu an bekleyen masa yok')).toBe(true);
  receiveTables('Ege');
  expect([showsText('Şu an bekleyen masa yok'), showsText('Ege')]).toEqual([false, true]);
  act(() => list.unmount());
});
