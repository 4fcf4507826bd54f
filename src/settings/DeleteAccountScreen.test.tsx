/*
 * Drives the deletion screen against a fake service and checks what the player is told, whether
 * they stay signed in and what happens to the guest key. The cases differ in how the service
 * answers: normally, late, with a refusal or not at all. Before each test 'ben' is signed in and
 * the screen mounted. A test then installs its answers, runs confirm, and reads the outcome from
 * the shared store, the current alert or the secret store.
 */
import AsyncStorage from '@react-native-async-storage/async-storage';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { GUEST_KEY_STORAGE } from '../account/guestKey';
import { loginAsGuest } from '../account/signIn';
import { closeAlert, getCurrentAlert, registerAlertHost } from '../core/alert';
import { type FakeAnswer, installFakeService } from '../core/service/fakeService';
import { saveSession } from '../core/service/session';
import { useAppStore } from '../core/store';
import { secretStore } from '../platform/secretStore';
import { DeleteAccountScreen } from './DeleteAccountScreen';

jest.mock('../platform/secretStore');

const NAVIGATION = { goBack: jest.fn(), canGoBack: () => true, navigate: jest.fn() };
/**
 * As the answer to the profile request, this 401 is what lets the screen conclude that the account
 * is gone.
 */
const refused: FakeAnswer = { status: 401, json: { error: 'unauthorized' } };
let screen: ReactTestRenderer;

beforeEach(async () => {
  registerAlertHost();
  await saveSession({ tokens: { access_token: 'a', refresh_token: 'r' }, user: { id: 'ben' } });
  useAppStore.getState().applyRemoteUser({ id: 'ben', chips: 500 });
  act(() => {
    screen = create(<DeleteAccountScreen navigation={NAVIGATION} />);
  });
});
// Alerts outlive the screen, so they are closed one by one until none is left. Otherwise the next
// test would read an old title.
afterEach(() => {
  act(() => screen.unmount());
  for (let alert = getCurrentAlert(); alert; alert = getCurrentAlert()) closeAlert(alert);
});

/**
 * Presses the delete button, then takes the last button of the confirmation, which is the one that
 * deletes. The meanwhile callback runs before the code first waits, so no response can have been
 * handled by then. The 20 ms leave time for the chain of requests and cleanup to finish.
 */
async function confirm(meanwhile = () => {}) {
  act(() =>
    screen.root.findAll(({ props }) => props.accessibilityLabel === 'Hesabımı kalıcı olarak sil')[0].props.onPress(),
  );
  const alert = getCurrentAlert()!;
  await act(async () => {
    closeAlert(alert, alert.buttons.at(-1));
    meanwhile();
    await new Promise((resolve) => setTimeout(resolve, 20));
  });
}

// The third column says whether the player is still signed in at the end. A lost response alone
// proves nothing: the second row ends in a deletion because the profile request is refused too,
// the third doesn't because the profile still loads.
test.each<[string, Record<string, FakeAnswer>, boolean, string]>([
  ['deletes the account', { 'POST /v1/me/delete': { json: {} } }, false, 'Hesabın silindi'],
  [
    'deletes the account, but the response is lost',
    { 'POST /v1/me/delete': 'cut off', 'GET /v1/me': refused, 'POST /v1/auth/refresh': refused },
    false,
    'Hesabın silindi',
  ],
  [
    'never receives the request',
    { 'POST /v1/me/delete': 'cut off', 'GET /v1/me': { json: { user: { id: 'ben' } } } },
    true,
    'Hesap silinemedi',
  ],
  ['can’t be reached', {}, true, 'Hesap silinemedi'],
])('reports the right result if the service %s', async (_what, answers, staysSignedIn, title) => {
  installFakeService(answers);
  await confirm();
  expect([useAppStore.getState().isAuthenticated, getCurrentAlert()?.title]).toEqual([staysSignedIn, title]);
});

test('reports the deletion to a player who is signed out before the response, but not to the next player', async () => {
  for (const [nextPlayer, title] of [
    [null, 'Hesabın silindi'],
    ['mert', undefined],
  ] as const) {
    let respond!: () => void;
    const after = new Promise<void>((resolve) => {
      respond = resolve;
    });
    // The response is held back until respond is called, which leaves time to change who is signed
    // in.
    installFakeService({ 'POST /v1/me/delete': { json: {}, after } });
    await confirm();
    await act(async () => {
      // The order matters: the sign-out and the next sign-in must both have happened when the
      // response arrives.
      useAppStore.getState().logout();
      if (nextPlayer) useAppStore.getState().applyRemoteUser({ id: nextPlayer });
      respond();
      await new Promise((resolve) => setTimeout(resolve, 20));
    });
    expect(getCurrentAlert()?.title).toBe(title);
    if (title) closeAlert(getCurrentAlert()!);
    // The setup runs once per test, not once per round, so 'ben' has to be signed in again for the
    // second round.
    act(() => useAppStore.getState().applyRemoteUser({ id: 'ben' }));
  }
});

test.each<[string, FakeAnswer, string | undefined]>([
  ['reports the deletion if the account is gone', refused, 'Hesabın silindi'],
  ['reports nothing if the account still exists', { json: { user: { id: 'ben' } } }, undefined],
])('if the player is signed out and the response is lost, %s', async (_what, profileAnswer, title) => {
  installFakeService({ 'POST /v1/me/delete': 'cut off', 'GET /v1/me': profileAnswer });
  await confirm(() => useAppStore.getState().logout());
  expect(getCurrentAlert()?.title).toBe(title);
});

test.each<[string, boolean, string | null]>([
  ['is deleted too', false, null],
  ['stays if it belongs to the next guest, who has signed in by then', true, 'yeni'],
])('after a deletion whose response was lost, the guest key %s', async (_what, hasNextGuest, key) => {
  await AsyncStorage.clear();
  await secretStore.set(GUEST_KEY_STORAGE, 'gizli');
  // The screen forgets the guest key just for guests, so the player has to be one here.
  act(() => useAppStore.getState().applyRemoteUser({ id: 'ben', isGuest: true }));
  let respond = () => {};
  const after = new Promise<void>((resolve) => {
    respond = resolve;
  });
  // The deletion fails at once, but the profile check waits for respond. The next guest can
  // therefore sign in while the screen is still finding out whether the account is gone.
  installFakeService({
    'POST /v1/me/delete': 'cut off',
    'GET /v1/me': { ...(refused as object), after },
    'POST /v1/auth/guest': { json: { tokens: { access_token: 'b' }, user: { id: 'yeni' }, guestKey: 'yeni' } },
  });
  // Another request was refused, which has signed the player out.
  await confirm(() => useAppStore.getState().logout());
  await act(async () => {
    // The new sign-in replaces the key 'gizli' with 'yeni'. The cleanup for 'ben' runs after that
    // and must leave the new key alone.
    if (hasNextGuest) await loginAsGuest();
    respond();
    await new Promise((resolve) => setTimeout(resolve, 20));
  });
  await expect(secretStore.get(GUEST_KEY_STORAGE)).resolves.toBe(key);
});
