import { AppState } from 'react-native';
import { useAppStore } from '../store';
import { installKeepAwake } from './keepAwake';

/** As the phone's library does it: only the first wish reaches the window, and only the end of the last one. */
const mockWishes = new Set<string>();
const mockWindow = { staysOn: false };
jest.mock('expo-keep-awake', () => ({
  async activateKeepAwakeAsync(what: string) {
    if (mockWishes.size === 0) mockWindow.staysOn = true;
    mockWishes.add(what);
  },
  async deactivateKeepAwake(what: string) {
    if (mockWishes.delete(what) && mockWishes.size === 0) mockWindow.staysOn = false;
  },
}));

test('at a table the screen stays on, also after the phone has built the app’s window anew', async () => {
  const listen = jest.spyOn(AppState, 'addEventListener');
  installKeepAwake();
  useAppStore.setState({ lobbyTable: {} as never });
  expect(mockWindow.staysOn).toBe(true);
  mockWindow.staysOn = false;
  for (const [, listener] of listen.mock.calls) listener('active');
  expect(mockWindow.staysOn).toBe(true);
  useAppStore.setState({ lobbyTable: null });
  expect(mockWindow.staysOn).toBe(false);
});
