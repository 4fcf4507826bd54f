import { act, create } from 'react-test-renderer';
import { closeAlert, currentAlert, mountAlertHost } from '../core/alert';
import { signedIn } from '../core/service/fakePlayer';
import { useAppStore } from '../core/store';
import type { User } from '../core/store/records';
import { useLogout } from './logout';

mountAlertHost();
const navigation = { navigate: jest.fn() };
let logout: ReturnType<typeof useLogout>;
function Screen() {
  logout = useLogout(navigation);
  return null;
}
const press = (text: string) => {
  const alert = currentAlert()!;
  act(() =>
    closeAlert(
      alert,
      alert.buttons.find((button) => button.text === text),
    ),
  );
};
const isIn = () => useAppStore.getState().isAuthenticated;

const GUEST: Partial<User> = { isGuest: true, authProvider: 'guest' };
const MAIL: Partial<User> = { authProvider: 'email' };

test.each<[who: string, Partial<User>, ask: boolean, buttons: string[]]>([
  ['a guest', GUEST, false, ['Vazgeç', 'Hesabı bağla', 'Yine de çık']],
  ['a guest who is asked', GUEST, true, ['Vazgeç', 'Hesabı bağla', 'Yine de çık']],
  ['an e-mail account', MAIL, false, ['Vazgeç', 'Hesabı bağla', 'Yine de çık']],
  ['an e-mail account with Google', { ...MAIL, linkedGoogle: true }, true, ['Vazgeç', 'Çıkış Yap']],
  ['a Google account', { authProvider: 'google', linkedGoogle: true }, false, []],
])('%s signs out', (_who, user, ask, buttons) => {
  act(() => signedIn({ id: 'u1', ...user }));
  const after = jest.fn();
  act(() => void create(<Screen />));
  act(() => logout.confirmLogout({ after, ask }));
  expect(currentAlert()?.buttons.map(({ text }) => text) ?? []).toEqual(buttons);
  if (buttons.length > 0) {
    expect(isIn()).toBe(true);
    press(buttons.at(-1)!);
  }
  expect([isIn(), after.mock.calls.length]).toEqual([false, 1]);
});

const match = { tableId: 't1', gameType: 'pisti', online: true, phase: 'playing', stake: 5000, players: [] };
test.each([
  ['costs the stake of a match that runs', match, 'Masaya koyduğun 5.000 çip geri verilmez.\n\nHesabından çıkış'],
  ['costs nothing once it is over', { ...match, phase: 'finished', matchOver: true }, undefined],
  ['costs nothing when the phone keeps it for later', { ...match, gameType: undefined, online: false }, undefined],
])('signing out %s', (_what, game, told) => {
  act(() => signedIn({ id: 'u1', authProvider: 'google', linkedGoogle: true }));
  act(() => useAppStore.setState({ game: game as never }));
  act(() => void create(<Screen />));
  act(() => logout.confirmLogout());
  expect([currentAlert()?.message, isIn()]).toEqual([told && expect.stringContaining(told), told !== undefined]);
  if (told) press('Vazgeç');
});

test('linking keeps the player signed in', () => {
  act(() => signedIn({ id: 'u1', ...GUEST }));
  act(() => void create(<Screen />));
  expect(logout.needsLink).toBe(true);
  act(() => logout.confirmLogout());
  press('Hesabı bağla');
  expect(navigation.navigate).toHaveBeenCalledWith('LoginSheet', { reason: 'link' });
  expect(isIn()).toBe(true);
});
