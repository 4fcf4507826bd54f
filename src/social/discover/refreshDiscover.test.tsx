/*
 * Mounts the refreshing hook in an otherwise empty component and moves a fake clock forward to see
 * the stored players change. Two prepared answers stand for two rounds of requests, about a minute
 * apart, and the store is read after each.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { signedIn } from '../../core/service/fakePlayer';
import { fakeService } from '../../core/service/fakeService';
import { useAppStore } from '../../core/store';
import { useFreshPlayers } from './refreshDiscover';

jest.mock('../../platform/secretStore');
jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useIsFocused: () => true,
}));

/**
 * A hook runs only inside a component, so this one exists to carry it and draws nothing.
 */
function Feed() {
  useFreshPlayers();
  return null;
}

test('a first tab that stays open knows who is here now', async () => {
  jest.useFakeTimers();
  signedIn({ id: 'u1' });
  const sent = fakeService({
    'GET /v1/discover': [{ json: { users: [{ id: 'u2' }] } }, { json: { users: [{ id: 'u3' }] } }],
  });
  let feed: ReactTestRenderer;
  await act(async () => {
    feed = create(<Feed />);
  });
  // The start of the app has just brought the list.
  expect(sent).toEqual([]);
  const here = () => useAppStore.getState().users.map(({ id }) => id);
  // One second more than a minute leaves some slack after the first round. The next step ends at
  // 121 s, when the second answer must have replaced the first, not been added to it.
  await act(() => jest.advanceTimersByTimeAsync(61_000));
  expect(here()).toEqual(['u2']);
  await act(() => jest.advanceTimersByTimeAsync(60_000));
  expect(here()).toEqual(['u3']);
  act(() => feed.unmount());
  jest.useRealTimers();
});
