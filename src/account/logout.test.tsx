/*
 * Signs a fake player in, renders a component that calls `useLogout`, and checks which alert
 * `confirmLogout` shows and whether the player is still signed in afterwards. Two things can call
 * for a warning: an account that the player might not get back into, and a match whose stake would
 * be lost. The match tests use a linked Google account, so that an alert there can come only from
 * the match.
 */
import { act, create } from 'react-test-renderer';
import { closeAlert, getCurrentAlert, registerAlertHost } from '../core/alert';
import { fakeSignIn } from '../core/service/fakePlayer';
import { type FakeAnswer, installFakeService } from '../core/service/fakeService';
import { useAppStore } from '../core/store';
import type { User } from '../core/store/records';
import * as playerWindow from '../platform/browserWindows';
import { unencryptedStore } from '../platform/unencryptedStore';
import { useLogout } from './logout';

registerAlertHost();
const navigation = { navigate: jest.fn() };
let logout: ReturnType<typeof useLogout>;
/**
 * A hook needs a component to run in. Each render stores the hook's latest result in `logout`,
 * where the tests can reach it.
 */
function Screen() {
  logout = useLogout(navigation);
  return null;
}
/**
 * Closes the alert with the button that has this text, as if the player had tapped it.
 */
const press = (text: string) => {
  const alert = getCurrentAlert()!;
  act(() =>
    closeAlert(
      alert,
      alert.buttons.find((button) => button.text === text),
    ),
  );
};
const isSignedIn = () => useAppStore.getState().isAuthenticated;

const GUEST: Partial<User> = { isGuest: true, authProvider: 'guest' };
const MAIL: Partial<User> = { authProvider: 'email' };

test.each<[who: string, Partial<User>, ask: boolean, buttons: string[]]>([
  ['a guest after a warning', GUEST, false, ['Vazgeç', 'Hesabı bağla', 'Yine de çık']],
  ['a guest after a warning, even if asked to confirm', GUEST, true, ['Vazgeç', 'Hesabı bağla', 'Yine de çık']],
  ['an e-mail account after a warning', MAIL, false, ['Vazgeç', 'Hesabı bağla', 'Yine de çık']],
  [
    'an e-mail account with Google after a confirmation',
    { ...MAIL, linkedGoogle: true },
    true,
    ['Vazgeç', 'Çıkış Yap'],
  ],
  ['a Google account without asking', { authProvider: 'google', linkedGoogle: true }, false, []],
])('signs out %s', async (_who, user, ask, buttons) => {
  act(() => fakeSignIn({ id: 'u1', ...user }));
  const after = jest.fn();
  act(() => void create(<Screen />));
  // `confirmLogout` looks for a running match before it decides, so the alert or the sign-out
  // comes only after this has been awaited.
  await act(() => logout.confirmLogout({ after, ask }));
  expect(getCurrentAlert()?.buttons.map(({ text }) => text) ?? []).toEqual(buttons);
  if (buttons.length > 0) {
    expect(isSignedIn()).toBe(true);
    // The last button is the one that signs out. Until it is pressed, the player must stay signed
    // in and `after` must not run.
    press(buttons.at(-1)!);
  }
  expect([isSignedIn(), after.mock.calls.length]).toEqual([false, 1]);
});

const match = { tableId: 't1', gameType: 'pisti', online: true, phase: 'playing', stake: 5000, players: [] };
// The stake is at risk only in an active online match that isn't kept. Each of the last three rows
// breaks one of these conditions, so no alert appears and the player is signed out at once.
test.each([
  ['costs the stake of a running match', match, 'Masaya koyduğun 5.000 çip geri verilmez.\n\nHesabından çıkış'],
  ['costs nothing after the match is over', { ...match, phase: 'finished', matchOver: true }, undefined],
  ['costs nothing if the phone saves the match for later', { ...match, gameType: undefined, online: false }, undefined],
  ['costs nothing if the game itself saves the match', { ...match, gameType: 'okey', isKept: true }, undefined],
])('signing out %s', async (_what, game, expected) => {
  act(() => fakeSignIn({ id: 'u1', authProvider: 'google', linkedGoogle: true }));
  act(() => useAppStore.setState({ game: game as never }));
  act(() => void create(<Screen />));
  await act(() => logout.confirmLogout());
  expect([getCurrentAlert()?.message, isSignedIn()]).toEqual([
    expected && expect.stringContaining(expected),
    expected !== undefined,
  ]);
  // Closes the alert without signing out, so that it isn't still open when the next test reads the
  // current alert.
  if (expected) press('Vazgeç');
});

const MATCH_ELSEWHERE = 'Maçın başka bir pencerede sürüyor.\nOyun bitmeden ayrılırsan';
const table = { id: 't1', gameType: 'pisti', stake: 5000, players: [] };
// With the table's data, the warning can name the stake of 5.000. Without an answer, it falls back
// to a general sentence about the stake. If `plays` is false, `warningFromElsewhere` returns null
// before it asks the service.
test.each<[string, FakeAnswer | null, boolean, string | undefined]>([
  [
    'warns about the match played in another window',
    { json: { table } },
    true,
    `${MATCH_ELSEWHERE} yerin hemen bir botla dolar.\nMasaya koyduğun 5.000 çip`,
  ],
  [
    'warns about the match played in another window, even if the service is unreachable',
    null,
    true,
    `${MATCH_ELSEWHERE} masaya koyduğun çip geri verilmez.`,
  ],
  ["doesn't warn about a match that waits in another window", { json: { table } }, false, undefined],
])('signing out %s', async (_what, answer, plays, expected) => {
  installFakeService(answer ? { 'GET /v1/tables/t1': answer } : {});
  const elsewhere = jest.spyOn(playerWindow, 'isFlagSetInOtherWindow').mockResolvedValue(true);
  // `matchWarning` turns to this saved record only if this window has no active match of its own.
  // The record names the same player and table as the fake sign-in and the fake answer.
  await unencryptedStore.set('@pavra/resume_v1', JSON.stringify({ at: 1, userId: 'u1', tableId: 't1', plays }));
  act(() => fakeSignIn({ id: 'u1', authProvider: 'google', linkedGoogle: true }));
  act(() => void create(<Screen />));
  await act(() => logout.confirmLogout());
  expect([getCurrentAlert()?.message, isSignedIn()]).toEqual([
    expected && expect.stringContaining(expected),
    expected !== undefined,
  ]);
  if (expected) press('Vazgeç');
  elsewhere.mockRestore();
});

// The link button opens the sign-in sheet and never calls `signOut`, so a guest can link the
// account without losing it first.
test('linking keeps the player signed in', async () => {
  act(() => fakeSignIn({ id: 'u1', ...GUEST }));
  act(() => void create(<Screen />));
  expect(logout.needsLink).toBe(true);
  await act(() => logout.confirmLogout());
  press('Hesabı bağla');
  expect(navigation.navigate).toHaveBeenCalledWith('LoginSheet', { reason: 'link' });
  expect(isSignedIn()).toBe(true);
});
