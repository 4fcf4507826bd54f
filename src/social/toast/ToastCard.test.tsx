import { AccessibilityInfo } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { ToastCard } from './ToastCard';

test.each([
  ['Cem', 'Cem seni takip etmeye başladı', 'Cem seni takip etmeye başladı'],
  ['Elif yazdı', 'Elif nerede?', 'Elif yazdı. Elif nerede?'],
])('a card reads out a name once: %s, %s', async (title, body, told) => {
  jest.useFakeTimers();
  jest.mocked(AccessibilityInfo.announceForAccessibility).mockClear();
  let card!: ReactTestRenderer;
  await act(async () => {
    card = create(<ToastCard toast={{ id: 1, avatar: '', title, body, kind: 'follow', to: {} }} onClose={() => {}} />);
  });
  await act(async () => jest.advanceTimersByTime(400));
  expect(AccessibilityInfo.announceForAccessibility).toHaveBeenCalledWith(told);
  await act(async () => card.unmount());
});
