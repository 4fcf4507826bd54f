/*
 * Checks how the list of players is filtered, reloaded by hand and reloaded automatically. Small
 * components render the hooks and copy their results into module variables, which the tests read
 * after each `act`. A fake service answers the requests, the lists arrive in the app's store, and
 * fake timers let minutes of polling pass at once.
 */
import { AppState } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeSignIn } from '../core/service/fakePlayer';
import { installFakeService } from '../core/service/fakeService';
import { useAppStore } from '../core/store';
import { mapUser } from '../core/store/records';
import { useAutoPlayerListRefresh, useDiscoverRefresh, usePlayersToMeet } from './playersToMeet';

jest.mock('../platform/secretStore');
// The components render without a navigator, which the real `useIsFocused` needs.
jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useIsFocused: () => true,
}));

let touch = () => {};
function AutomaticRefresh({ isLongList = false }) {
  touch = useAutoPlayerListRefresh({ isLongList }).onTouchStart;
  return null;
}
let metIds: string[] = [];
function PlayersToMeet() {
  metIds = usePlayersToMeet().map(({ id }) => id);
  return null;
}
let refreshing: ReturnType<typeof useDiscoverRefresh>;
function ManualRefresh() {
  refreshing = useDiscoverRefresh();
  return null;
}
const listedIds = () => useAppStore.getState().users.map(({ id }) => id);

beforeEach(() => {
  jest.useFakeTimers();
  fakeSignIn({ id: 'u1' });
});
afterEach(() => jest.useRealTimers());

test('leaves out the player and guests, and a blocked player from the moment of the block', async () => {
  installFakeService({ 'POST /v1/users/u3/block': {}, 'GET /v1/me': {} });
  useAppStore.setState({ users: [{ id: 'u1' }, { id: 'u2', isGuest: true }, { id: 'u3' }, { id: 'u4' }].map(mapUser) });
  let screen: ReactTestRenderer;
  await act(async () => {
    screen = create(<PlayersToMeet />);
  });
  expect(metIds).toEqual(['u3', 'u4']);
  await act(async () => useAppStore.getState().blockUser('u3'));
  expect(metIds).toEqual(['u4']);
  act(() => screen.unmount());
});

test('the error of a failed refresh disappears when a list has loaded, no matter which part of the app requested it', async () => {
  // With no answer set up for the list, the request fails and the hook remembers the list stored
  // at that moment.
  installFakeService({});
  let screen: ReactTestRenderer;
  await act(async () => {
    screen = create(<ManualRefresh />);
  });
  await act(async () => refreshing.refresh());
  expect(refreshing.error).toMatch(/^Yenilenemedi/);
  // The error shows only while the store holds the same array as at the failure, so a new array
  // clears it without another refresh.
  await act(async () => useAppStore.setState({ users: [mapUser({ id: 'u4' })] }));
  expect(refreshing.error).toBe('');
  act(() => screen.unmount());
});

test('a screen with a short list of players reloads it every minute', async () => {
  const sent = installFakeService({
    'GET /v1/discover': [{ json: { users: [{ id: 'u2' }] } }, { json: { users: [{ id: 'u3' }] } }],
  });
  let feed: ReactTestRenderer;
  await act(async () => {
    feed = create(<AutomaticRefresh />);
  });
  // There is no request yet, because the app itself loads the list when it starts.
  expect(sent).toEqual([]);
  // The poll at 60 seconds finds the last request older than `FRESH_MS` (45 seconds), so it loads
  // the first answer. The next poll gets the second.
  await act(() => jest.advanceTimersByTimeAsync(61_000));
  expect(listedIds()).toEqual(['u2']);
  await act(() => jest.advanceTimersByTimeAsync(60_000));
  expect(listedIds()).toEqual(['u3']);
  act(() => feed.unmount());
});

test('a long list reloads only when the player returns to the app, and not once they have touched it', async () => {
  jest.spyOn(AppState, 'addEventListener');
  installFakeService({ 'GET /v1/discover': { json: { users: [{ id: 'u4' }] } } });
  let list: ReactTestRenderer;
  await act(async () => {
    list = create(<AutomaticRefresh isLongList />);
  });
  // Ten minutes prove that no poll runs, and also make the list stale. Otherwise the return to the
  // app would request nothing.
  await act(() => jest.advanceTimersByTimeAsync(600_000));
  expect(listedIds()).toEqual([]);
  await act(async () => {
    // Calls the recorded listeners directly, because the app's state doesn't really change in a
    // test.
    for (const [, listener] of jest.mocked(AppState.addEventListener).mock.calls) listener('active');
    await jest.advanceTimersByTimeAsync(100);
  });
  expect(listedIds()).toEqual(['u4']);

  // On a slow connection, the player touches the list before the new one has loaded.
  installFakeService({ 'GET /v1/discover': { json: { users: [{ id: 'u5' }] }, afterMs: 2000 } });
  await act(() => jest.advanceTimersByTimeAsync(600_000));
  await act(async () => {
    for (const [, listener] of jest.mocked(AppState.addEventListener).mock.calls) listener('active');
    await jest.advanceTimersByTimeAsync(500);
    // The touch comes after 500 of the 2000 milliseconds that the response takes. `isWanted` is
    // therefore false when u5 arrives, and the store keeps u4.
    touch();
    await jest.advanceTimersByTimeAsync(5000);
  });
  expect(listedIds()).toEqual(['u4']);
  act(() => list.unmount());
});
