/*
 * Checks that two quick taps on a call button lead to one dialog, and to none if the player signs
 * out or the screen loses focus before the service responds. A component without output runs the
 * hook and passes its result to the test through `call`. The service's response takes 30 ms, so
 * each case can change the state between the taps and the response.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { AppAlert } from '../core/alert';
import { parseCallConfig, useCallConfig } from '../core/callConfig';
import { fakeSignIn } from '../core/service/fakePlayer';
import { installFakeService } from '../core/service/fakeService';
import { useAppStore } from '../core/store';
import { useStartCall } from './startCall';

jest.mock('../platform/secretStore');

const MERT = { id: 'mert', name: 'Mert', avatarUrl: '' };
const navigation = { navigate: jest.fn(), isFocused: jest.fn() };

let call: ReturnType<typeof useStartCall>;
function Button() {
  call = useStartCall(navigation);
  return null;
}

test.each([
  ['asks the player once before calling', '', 1],
  ['asks nothing if the player signs out before the service responds', 'the app', 0],
  ['asks nothing if the player has moved on to another screen, such as a match', 'the screen', 0],
])('%s', async (_case, leaves, questions) => {
  navigation.isFocused.mockReturnValue(true);
  fakeSignIn({ id: 'elif', isVip: true });
  useCallConfig.setState(parseCallConfig({ ready: true, appId: '0'.repeat(32) }));
  installFakeService({ 'GET /v1/users/mert/call-status': { json: { accepts: true }, afterMs: 30 } });
  const alerts = jest
    .spyOn(AppAlert, 'alert')
    .mockClear()
    .mockImplementation(() => {});
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<Button />);
  });
  // Players tap again if nothing happens at once.
  let started: Promise<unknown> | undefined;
  act(() => {
    started = Promise.all([call.start(MERT, 'voice'), call.start(MERT, 'voice')]);
  });
  if (leaves === 'the app') await act(async () => useAppStore.getState().logout());
  // The player stays signed in here, so the focus check alone has to stop the dialog.
  if (leaves === 'the screen') navigation.isFocused.mockReturnValue(false);
  await act(async () => void (await started));
  expect(alerts).toHaveBeenCalledTimes(questions);
  act(() => page.unmount());
});
