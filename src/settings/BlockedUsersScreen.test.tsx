/*
 * Renders the blocked list with 300 ids against a fake service and counts the requests. It then
 * renders one row a second time, to show that loaded players outlive the rows that requested them.
 */
import { FlatList } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeSignIn } from '../core/service/fakePlayer';
import { installFakeService } from '../core/service/fakeService';
import { useAppStore } from '../core/store';
import { BlockedUsersScreen } from './BlockedUsersScreen';

jest.mock('../platform/secretStore');

test('requests only the players in sight out of hundreds of blocked ones, and each only once', async () => {
  fakeSignIn({ id: 'me1' });
  const ids = Array.from({ length: 300 }, (_, number) => `p${number}`);
  const sent = installFakeService({ 'GET /v1/users/p1': { json: { user: { id: 'p1', name: 'Cem' } } } });
  useAppStore.setState({ blockedUserIds: ids });
  let screen!: ReactTestRenderer;
  await act(async () => {
    screen = create(
      <BlockedUsersScreen navigation={{ goBack: jest.fn(), canGoBack: () => true, navigate: jest.fn() }} />,
    );
  });
  // Gives the answers time to arrive, inside `act` so that the rows' state updates are applied
  // before the checks.
  await act(async () => void (await new Promise((resolve) => setTimeout(resolve, 20))));
  expect(screen.root.findAll(({ props }) => props.children === 'Cem').length).toBeGreaterThan(0);
  expect(sent.length).toBeLessThan(50);

  const before = sent.length;
  let row!: ReactTestRenderer;
  await act(async () => {
    // This row is outside the list, but `renderItem` hands it the screen's own `loadedUsers`, as
    // for a row that scrolls back into view.
    row = create(screen.root.findByType(FlatList).props.renderItem({ item: 'p1' }));
  });
  expect(JSON.stringify(row.toJSON())).toContain('Cem');
  expect(sent).toHaveLength(before);
  act(() => row.unmount());
  act(() => screen.unmount());
});
