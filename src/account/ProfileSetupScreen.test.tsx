/*
 * Runs the profile form against a faked service and checks late answers, failed saves and an
 * interrupted form. Buttons are found by accessibility label and pressed through their `onPress`
 * prop, while an `after` promise holds back an answer until the test releases it. Drafts belong to
 * an account and outlive the screen, so the order counts: the first test ends with a save that
 * empties the drafts of `u1`, which lets the second start with no gender chosen.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeSignIn } from '../core/service/fakePlayer';
import { installFakeService } from '../core/service/fakeService';
import { useAppStore } from '../core/store';
import { refreshOwnUser } from '../core/store/staleResponses';
import { ProfileSetupScreen } from './ProfileSetupScreen';

jest.mock('../platform/secretStore');

test('closes the form once the profile is saved, even if a later request has returned the old record', async () => {
  const record = { id: 'u1', chips: 10, city: 'İzmir', gender: '', profileIncomplete: true };
  const saved = { ...record, gender: 'F', profileIncomplete: false };
  let answer!: () => void;
  // Holds back the answer to the save until `answer` is called, so that the refresh can finish
  // first.
  const after = new Promise<void>((resolve) => {
    answer = resolve;
  });
  installFakeService({
    'PATCH /v1/me': { json: { user: saved }, after },
    'GET /v1/me': [{ json: { user: record } }, { json: { user: saved } }],
  });
  // The store starts with `M`, so a final `F` must come from the saved record.
  act(() => fakeSignIn({ ...record, gender: 'M' }));
  let screen!: ReactTestRenderer;
  act(() => {
    screen = create(<ProfileSetupScreen />);
  });
  const press = (label: string) =>
    act(async () => screen.root.findAll(({ props }) => props.accessibilityLabel === label)[0].props.onPress());
  await press('Kız');
  await press('Devam');
  // The refresh gets the old record while the save is still waiting for its answer. The short wait
  // lets the rest of `save` run inside `act`.
  await act(async () => {
    await refreshOwnUser(useAppStore);
    answer();
    await new Promise((resolve) => setTimeout(resolve, 10));
  });
  expect(useAppStore.getState().user).toMatchObject({ gender: 'F', profileIncomplete: false });
  act(() => screen.unmount());
});

test('clears an error once the missing field is filled in, and reports a failed save even if the form has changed since', async () => {
  act(() => fakeSignIn({ id: 'u1', city: 'Konya', profileIncomplete: true }));
  let screen!: ReactTestRenderer;
  act(() => {
    screen = create(<ProfileSetupScreen />);
  });
  const press = (label: string) =>
    act(async () => screen.root.findAll(({ props }) => props.accessibilityLabel === label)[0].props.onPress());
  const asksForGender = () => JSON.stringify(screen.toJSON()).includes('Cinsiyet seçmelisin.');
  await press('Devam');
  expect(asksForGender()).toBe(true);
  await press('Erkek');
  expect(asksForGender()).toBe(false);

  let cut!: () => void;
  // A `TypeError` is not an `ApiFailure`, so the form has to blame the connection.
  const after = new Promise<void>((_resolve, reject) => {
    cut = () => reject(new TypeError('Network request failed'));
  });
  installFakeService({ 'PATCH /v1/me': { after } });
  await press('Devam');
  // Changes the form while the request is in flight. The failure must show all the same.
  await press('Kız');
  await act(async () => {
    cut();
    await new Promise((resolve) => setTimeout(resolve, 10));
  });
  expect(JSON.stringify(screen.toJSON())).toContain('İnternet bağlantısı yok.');
  act(() => screen.unmount());
});

test('keeps the chosen gender if the age gate interrupts the form', async () => {
  // The failed save above leaves a draft for `u1`, so this test uses another account.
  act(() => fakeSignIn({ id: 'u2', city: '', profileIncomplete: true }));
  let screen!: ReactTestRenderer;
  const open = () =>
    act(() => {
      screen = create(<ProfileSetupScreen />);
    });
  const girl = () => screen.root.findAll(({ props }) => props.accessibilityLabel === 'Kız')[0];
  open();
  await act(async () => girl().props.onPress());
  // Unmounting drops the component's state, so the choice can only come back from the draft.
  act(() => screen.unmount());
  open();
  expect(girl().props['aria-checked']).toBe(true);
  act(() => screen.unmount());
});
