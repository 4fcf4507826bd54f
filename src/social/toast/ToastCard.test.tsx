/*
 * Checks what a toast says to a screen reader and when it reports that it has closed. Both tests
 * render a single card and move fake timers forward, because the announcement and the closing each
 * happen some time after mounting.
 */
import { AccessibilityInfo } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { ToastCard } from './ToastCard';

test.each([
  ['follow', 'Cem', 'Cem seni takip etmeye başladı', 'Cem seni takip etmeye başladı'],
  ['message', 'Elif yazdı', 'Elif nerede?', 'Elif yazdı. Elif nerede?'],
  ['profile_view', 'Profiline bakıldı', 'Biri profiline baktı', 'Biri profiline baktı'],
])('reads out a toast without repeating anything: %s, %s, %s', async (kind, title, body, expected) => {
  jest.useFakeTimers();
  // Without this, an announcement from an earlier row could satisfy the check.
  jest.mocked(AccessibilityInfo.announceForAccessibility).mockClear();
  let card!: ReactTestRenderer;
  await act(async () => {
    card = create(<ToastCard toast={{ id: 1, avatar: '', title, body, kind, to: {} }} onClose={() => {}} />);
  });
  await act(async () => jest.advanceTimersByTime(500));
  expect(AccessibilityInfo.announceForAccessibility).toHaveBeenCalledWith(expected);
  await act(async () => card.unmount());
});

test('an expired toast still catches taps for a moment, because they may have been meant for it', async () => {
  jest.useFakeTimers();
  const close = jest.fn();
  const toast = { id: 1, avatar: '', title: 'Elif yazdı', body: 'Selam', kind: 'message', to: {} };
  let card!: ReactTestRenderer;
  await act(async () => {
    card = create(<ToastCard toast={toast} onClose={close} />);
  });
  // The card's time is up at 4600 ms, but `onClose` waits `EARLY_TAP_MS` longer. The call
  // therefore has to come after 5000 ms and no later than 5100.
  await act(async () => jest.advanceTimersByTime(5000));
  expect(close).not.toHaveBeenCalled();
  await act(async () => jest.advanceTimersByTime(100));
  // Exactly one call, with false because nobody tapped.
  expect(close.mock.calls).toEqual([[false]]);
  await act(async () => card.unmount());
});
