/*
 * Feeds hand-made service events to the code that tells a returning player about a missed match,
 * and checks the alert it shows, if any. `OnlineConnection` is mocked, so nothing connects: the
 * tests take the listener passed to its constructor and call it themselves. For a finished match,
 * the view and the end must come before the result, because the result triggers the text that is
 * built from them.
 */
import { closeAlert, getCurrentAlert, registerAlertHost } from '../../core/alert';
import { fakeSignIn } from '../../core/service/fakePlayer';
import { installFakeService } from '../../core/service/fakeService';
import { type MatchConnectionListener, OnlineConnection } from '../../core/service/onlineConnection';
import { CALL_IDLE, useCallStore } from '../../voice/callStore';
import { showMissedMatchEnd } from './missedMatch';

// The module's other exports stay real. Calling this mock with `new` returns the plain object,
// whose `stop` shows whether the connection was closed.
jest.mock('../../core/service/onlineConnection', () => ({
  ...jest.requireActual('../../core/service/onlineConnection'),
  OnlineConnection: jest.fn(() => ({ start: jest.fn(), stop: jest.fn() })),
}));

const view = { gameType: 'pisti' as const, seq: 9, phase: 'finished', matchOver: true, players: [{ name: 'Can' }, {}] };
/**
 * Seat 0, which is "Can", gets the opposite of the player's outcome, so a lost match has a winner
 * to name.
 */
const end = (outcome: 'win' | 'lose') => ({
  outcome,
  summary: { players: [{ seat: 0, outcome: outcome === 'win' ? ('lose' as const) : ('win' as const) }] },
});
const result = (payout: number) => ({ ok: true, progress: null, chips: 9000, table: { payout } });

test.each<[string, (service: MatchConnectionListener) => void, string | undefined]>([
  [
    'was lost',
    (service) => {
      service.onView(view, []);
      service.onEnd(end('lose'));
      service.onResult?.(result(0));
    },
    'Kaybettin\nSen yokken maçın bitti.\nKazanan: Can\nBu maçtan çip kazanmadın',
  ],
  [
    'was won',
    (service) => {
      service.onView(view, []);
      service.onEnd(end('win'));
      service.onResult?.(result(2000));
    },
    'Kazandın!\nSen yokken maçın bitti.\n+2K çip',
  ],
  ['cost the player the seat', (service) => service.onRemoved?.('away'), 'Masadan çıkarıldın'],
  ['continues in another window', (service) => service.onRemoved?.('elsewhere'), undefined],
  [
    'was called off',
    (service) => service.onStatus('error', 'Maç yarıda kaldı. Masa ücretin iade edildi.', true),
    'Maçın yarıda kaldı\nMasa ücretin iade edildi.',
  ],
  ['the service has forgotten', (service) => service.onStatus('error', 'Maç başlamadı.'), undefined],
  ['is still running', (service) => service.onView({ ...view, matchOver: false }, []), undefined],
])('tells the player what is known, if anything, about a match that %s', (_what, sendEvents, expected) => {
  const unmountAlertHost = registerAlertHost();
  installFakeService({});
  fakeSignIn({ id: 'u1' });
  showMissedMatchEnd('t1');
  const { calls, results } = jest.mocked(OnlineConnection).mock;
  // The listener is the constructor's fourth argument. `at(-1)` picks the latest call, since
  // earlier cases may have left theirs in the mock.
  sendEvents(calls.at(-1)![3] as MatchConnectionListener);
  const alert = getCurrentAlert();
  const shownText = alert && [alert.title, alert.message].join('\n');
  if (expected) expect(shownText).toContain(expected);
  else expect(shownText).toBeUndefined();
  expect(results.at(-1)!.value.stop).toHaveBeenCalled();
  // An alert left open here could still be the current one when the next case looks for its own.
  if (alert) closeAlert(alert);
  unmountAlertHost();
});

test('waits until a full-screen call has ended', () => {
  const unmountAlertHost = registerAlertHost();
  installFakeService({});
  fakeSignIn({ id: 'u1' });
  useCallStore.setState({ phase: 'incoming' });
  showMissedMatchEnd('t1');
  const service = jest.mocked(OnlineConnection).mock.calls.at(-1)![3] as MatchConnectionListener;
  service.onEnd(end('lose'));
  service.onResult?.(result(0));
  expect(getCurrentAlert()).toBeUndefined();
  // Answering the call doesn't end it, so the alert has to keep waiting until the call state is
  // idle again.
  useCallStore.setState({ phase: 'active' });
  expect(getCurrentAlert()).toBeUndefined();
  useCallStore.setState(CALL_IDLE, true);
  expect(getCurrentAlert()?.title).toBe('Kaybettin');
  closeAlert(getCurrentAlert()!);
  unmountAlertHost();
});
