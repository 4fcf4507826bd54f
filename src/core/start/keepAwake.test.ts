/*
 * Installs the keep-awake logic on the real store and follows its requests down to a fake window.
 * Joining a table must turn the screen lock on, leaving must turn it off, and a return to the app
 * must renew it.
 */
import { AppState } from 'react-native';
import { useAppStore } from '../store';
import { installKeepAwake } from './keepAwake';

/** Mimics `expo-keep-awake`: only the first request and the release of the last one reach the window. */
const mockRequests = new Set<string>();
const mockWindow = { staysOn: false };
jest.mock('expo-keep-awake', () => ({
  async activateKeepAwakeAsync(what: string) {
    if (mockRequests.size === 0) mockWindow.staysOn = true;
    mockRequests.add(what);
  },
  async deactivateKeepAwake(what: string) {
    if (mockRequests.delete(what) && mockRequests.size === 0) mockWindow.staysOn = false;
  },
}));

test("keeps the screen on at a table, even after the phone has recreated the app's window", async () => {
  const addEventListener = jest.spyOn(AppState, 'addEventListener');
  installKeepAwake();
  useAppStore.setState({ lobbyTable: {} as never });
  expect(mockWindow.staysOn).toBe(true);
  // The window loses its flag while the request stays in `mockRequests`. A repeated request alone
  // would change nothing, so the listener has to withdraw it first.
  mockWindow.staysOn = false;
  for (const [, listener] of addEventListener.mock.calls) listener('active');
  expect(mockWindow.staysOn).toBe(true);
  useAppStore.setState({ lobbyTable: null });
  expect(mockWindow.staysOn).toBe(false);
});
