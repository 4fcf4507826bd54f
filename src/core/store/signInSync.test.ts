/*
 * Checks what a change of player does to this window and to others. One module instance plays both
 * windows: `elsewhere` records what an action tells other windows, and the function it returns
 * passes those messages to this window's listeners. A test can therefore change the state between
 * sending and delivery.
 */
import { onWindowMessage, tellWindows } from '../../platform/browserWindows';
import { AppAlert, getCurrentAlert, registerAlertHost } from '../alert';
import { fakeSignIn } from '../service/fakePlayer';
import { installFakeService } from '../service/fakeService';
import { getAccessToken, setTokens } from '../service/http';
import { openReport, useReportSheet } from '../service/report';
import { loadSession, saveSession } from '../service/session';
import { useAppStore } from '../store';
import { broadcastSignedInPlayer } from './signInSync';

jest.mock('../../platform/secretStore');
jest.mock('../../platform/browserWindows', () => ({
  storageKeyFor: (key: string) => key,
  tellWindows: jest.fn(),
  onWindowMessage: jest.fn(),
  showFlagToOtherWindows: () => () => {},
}));
/**
 * The listeners are registered once, while the store is being imported, so they are collected here
 * from the mock's recorded calls.
 */
const listeners = jest.mocked(onWindowMessage).mock.calls.map(([listener]) => listener);

/** Runs `act` as if in another window. The returned function delivers its messages to this one. */
function elsewhere(act: () => void) {
  jest.mocked(tellWindows).mockClear();
  act();
  const messages = jest.mocked(tellWindows).mock.calls.map(([message]) => message);
  return () => {
    for (const message of messages) for (const deliver of listeners) deliver(message);
  };
}

beforeEach(() => installFakeService({}));

test('signs a player out of all windows, but keeps the session of the next one', async () => {
  fakeSignIn({ id: 'elif' });
  const deliver = elsewhere(() => useAppStore.getState().logout());
  fakeSignIn({ id: 'elif' });
  const mert = { tokens: { access_token: 'mert' }, user: { id: 'mert' } };
  await saveSession(mert);
  setTokens({ access_token: 'elif' });
  // The message names nobody, which differs from Elif's id, so this window signs out and clears
  // its token. Mert's stored session must survive that.
  deliver();
  expect([useAppStore.getState().isAuthenticated, getAccessToken()]).toEqual([false, null]);
  expect(await loadSession()).toEqual(mert);
});

test.each([
  ['elif', true],
  ['mert', false],
])('when %s signs in elsewhere, Elif stays signed in here: %s', (player, stays) => {
  fakeSignIn({ id: 'elif' });
  elsewhere(() => broadcastSignedInPlayer(player))();
  expect(useAppStore.getState().isAuthenticated).toBe(stays);
});

test('closes dialogs and an unfinished report when the player signs out', () => {
  registerAlertHost();
  fakeSignIn({ id: 'elif' });
  const [yes, no] = [jest.fn(), jest.fn()];
  AppAlert.alert('Kaydedildi', 'Profilin güncellendi.');
  AppAlert.alert('Masaya geç', '', [{ onPress: yes }, { style: 'cancel', onPress: no }]);
  openReport({ id: 'mert' }, 'profile');
  useAppStore.getState().logout();
  // The seed user's id differs from Elif's, which triggers the closing of both dialogs and the
  // report. The question counts as cancelled: `no` runs once and `yes` doesn't run.
  expect([getCurrentAlert(), useReportSheet.getState().people]).toEqual([undefined, []]);
  expect([yes, no].map(({ mock }) => mock.calls.length)).toEqual([0, 1]);
});
