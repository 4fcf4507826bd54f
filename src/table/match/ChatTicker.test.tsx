import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { ChatTicker } from './ChatTicker';

const NOW = 1_900_000_000_000;
const HOUR_MS = 3_600_000;

test('what was said goes after some seconds, also when the clock was set back meanwhile', async () => {
  jest.useFakeTimers({ now: NOW });
  const draw = (...texts: string[]) => (
    <ChatTicker loaded lines={texts.map((text) => ({ id: text, text }))} top={0} left={0} />
  );
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(draw());
  });
  const shows = (words: string) => JSON.stringify(page.toJSON()).includes(words);
  await act(async () => page.update(draw('Ali: selam')));
  expect(shows('selam')).toBe(true);

  jest.setSystemTime(NOW - HOUR_MS);
  await act(async () => page.update(draw('Ali: selam', 'Can: merhaba')));
  expect(shows('merhaba')).toBe(true);
  await act(async () => jest.advanceTimersByTimeAsync(6100));
  expect(shows('selam')).toBe(false);
  expect(shows('merhaba')).toBe(false);
});
