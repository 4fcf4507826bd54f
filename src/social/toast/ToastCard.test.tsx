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
  await act(async () => jest.advanceTimersByTime(400));
  expect(AccessibilityInfo.announceForAccessibility).toHaveBeenCalledWith(told);
  await act(async () => card.unmount());
});
