import { AccessibilityInfo } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { ToastCard } from './ToastCard';

test.each([
  ['follow', 'Cem', 'Cem seni takip etmeye başladı', 'Cem seni takip etmeye başladı'],
  ['message', 'Elif yazdı', 'Elif nerede?', 'Elif yazdı. Elif nerede?'],
  ['profile_view', 'Profiline bakıldı', 'Biri profiline baktı', 'Biri profiline baktı'],
])('a card reads out everything once: %s, %s, %s', async (kind, title, body, told) => {
  jest.useFakeTimers();
  jest.mocked(AccessibilityInfo.announceForAccessibility).mockClear();
  let card!: ReactTestRenderer;
  await act(async () => {
    card = create(<ToastCard toast={{ id: 1, avatar: '', title, body, kind, to: {} }} onClose={() => {}} />);
  });
  await act(async () => jest.advanceTimersByTime(500));
  expect(AccessibilityInfo.announceForAccessibility).toHaveBeenCalledWith(told);
  await act(async () => card.unmount());
});

test('a card that leaves by itself keeps its place until a finger on its way there has come down', async () => {
  jest.useFakeTimers();
  const close = jest.fn();
  const toast = { id: 1, avatar: '', title: 'Elif yazdı', body: 'Selam', kind: 'message', to: {} };
  let card!: ReactTestRenderer;
  await act(async () => {
    card = create(<ToastCard toast={toast} onClose={close} />);
  });
  await act(async () => jest.advanceTimersByTime(5000));
  expect(close).not.toHaveBeenCalled();
  await act(async () => jest.advanceTimersByTime(100));
  expect(close.mock.calls).toEqual([[false]]);
  await act(async () => card.unmount());
});
