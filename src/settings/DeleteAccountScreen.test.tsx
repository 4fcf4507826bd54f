import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { closeAlert, currentAlert, mountAlertHost } from '../core/alert';
import { type FakeAnswer, fakeService } from '../core/service/fakeService';
import { saveSession } from '../core/service/session';
import { useAppStore } from '../core/store';
import { DeleteAccountScreen } from './DeleteAccountScreen';

jest.mock('../platform/secretStore');

const NAVIGATION = { goBack: jest.fn(), canGoBack: () => true, navigate: jest.fn() };
const refused: FakeAnswer = { status: 401, json: { error: 'unauthorized' } };
let screen: ReactTestRenderer;

beforeEach(async () => {
  mountAlertHost();
  await saveSession({ tokens: { access_token: 'a', refresh_token: 'r' }, user: { id: 'ben' } });
  useAppStore.getState().applyRemoteUser({ id: 'ben', chips: 500 });
  act(() => {
    screen = create(<DeleteAccountScreen navigation={NAVIGATION} />);
  });
});
afterEach(() => {
  act(() => screen.unmount());
  for (let alert = currentAlert(); alert; alert = currentAlert()) closeAlert(alert);
});

async function confirm(meanwhile = () => {}) {
  act(() =>
    screen.root.findAll(({ props }) => props.accessibilityLabel === 'Hesabımı kalıcı olarak sil')[0].props.onPress(),
  );
  const alert = currentAlert()!;
  await act(async () => {
    closeAlert(alert, alert.buttons.at(-1));
    meanwhile();
    await new Promise((resolve) => setTimeout(resolve, 20));
  });
}

test.each<[string, Record<string, FakeAnswer>, boolean, string]>([
  ['is told', { 'POST /v1/me/delete': { json: {} } }, false, 'Hesabın silindi'],
  [
    'went with its answer',
    { 'POST /v1/me/delete': 'cut off', 'GET /v1/me': refused, 'POST /v1/auth/refresh': refused },
    false,
    'Hesabın silindi',
  ],
  [
    'never heard of it',
    { 'POST /v1/me/delete': 'cut off', 'GET /v1/me': { json: { user: { id: 'ben' } } } },
    true,
    'Hesap silinemedi',
  ],
  ['can’t be reached', {}, true, 'Hesap silinemedi'],
])('an account that the service %s', async (_what, answers, isIn, title) => {
  fakeService(answers);
  await confirm();
  expect([useAppStore.getState().isAuthenticated, currentAlert()?.title]).toEqual([isIn, title]);
});

test('whoever is signed out before the answer is here hears of it all the same, and the next player doesn’t', async () => {
  for (const [next, title] of [
    [null, 'Hesabın silindi'],
    ['mert', undefined],
  ] as const) {
    let answer!: () => void;
    const after = new Promise<void>((resolve) => {
      answer = resolve;
    });
    fakeService({ 'POST /v1/me/delete': { json: {}, after } });
    await confirm();
    await act(async () => {
      useAppStore.getState().logout();
      if (next) useAppStore.getState().applyRemoteUser({ id: next });
      answer();
      await new Promise((resolve) => setTimeout(resolve, 20));
    });
    expect(currentAlert()?.title).toBe(title);
    if (title) closeAlert(currentAlert()!);
    act(() => useAppStore.getState().applyRemoteUser({ id: 'ben' }));
  }
});

test.each<[string, FakeAnswer, string | undefined]>([
  ['is gone', refused, 'Hesabın silindi'],
  ['still stands', { json: { user: { id: 'ben' } } }, undefined],
])('whoever is signed out and never gets the answer hears of an account that %s', async (_what, me, title) => {
  fakeService({ 'POST /v1/me/delete': 'cut off', 'GET /v1/me': me });
  await confirm(() => useAppStore.getState().logout());
  expect(currentAlert()?.title).toBe(title);
});
