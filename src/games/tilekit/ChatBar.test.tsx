/*
 * Mounts the chat toasts without lines first, so that later lines count as new, then moves a fake
 * clock past the 7000 ms for which a line is shown.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { ChatToasts } from './ChatBar';

const NOW = 1_900_000_000_000;
const HOUR_MS = 3_600_000;

test('chat lines show for a few seconds, even after the clock was set back', async () => {
  jest.useFakeTimers({ now: NOW });
  const draw = (...texts: string[]) => (
    <ChatToasts
      loaded
      lines={texts.map((text) => ({ id: text, text }))}
      frame={{ x: 0, y: 0, w: 100, h: 60 }}
      max={3}
    />
  );
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(draw());
  });
  await act(async () => page.update(draw('Ali: selam')));
  const shows = (text: string) => JSON.stringify(page.toJSON()).includes(text);
  expect(shows('selam')).toBe(true);
  await act(async () => jest.advanceTimersByTimeAsync(7100));
  expect(shows('selam')).toBe(false);

  // The old line now carries a time an hour ahead of the clock. It must stay hidden, while the new
  // line still appears and expires normally.
  jest.setSystemTime(NOW - HOUR_MS);
  await act(async () => page.update(draw('Ali: selam', 'Ali: iyi oyunlar')));
  expect(shows('iyi oyunlar')).toBe(true);
  expect(shows('selam')).toBe(false);
  await act(async () => jest.advanceTimersByTimeAsync(7100));
  expect(shows('iyi oyunlar')).toBe(false);
});
