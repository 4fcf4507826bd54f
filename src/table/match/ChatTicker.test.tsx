import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { ChatTicker, useLastWords } from './ChatTicker';
import type { ChatLine } from './tableChat';

const NOW = 1_900_000_000_000;
const HOUR_MS = 3_600_000;

const Talk = ({ lines, loaded = true }: { lines: readonly ChatLine[]; loaded?: boolean }) => (
  <ChatTicker words={useLastWords(lines, loaded)} />
);

test('what was said goes after some seconds, also when the clock was set back meanwhile', async () => {
  jest.useFakeTimers({ now: NOW });
  const draw = (...texts: string[]) => <Talk lines={texts.map((text) => ({ id: text, text }))} />;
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

test('neither what was said before the player came shows, nor their own words again when the service tells them', async () => {
  jest.useFakeTimers();
  const [old, mine, copy] = [
    { id: 'a', text: 'Ali: hadi' },
    { id: 'msg-1', text: 'Ben: selam' },
    { id: 'b', text: 'Ben: selam', mine: true },
  ];
  let page!: ReactTestRenderer;
  const shows = () => JSON.stringify(page.toJSON()) ?? '';
  await act(async () => {
    page = create(<Talk lines={[mine]} loaded={false} />);
  });
  await act(async () => page.update(<Talk lines={[old, mine]} />));
  expect(shows()).toContain('selam');
  expect(shows()).not.toContain('hadi');
  await act(async () => jest.advanceTimersByTimeAsync(6100));
  await act(async () => page.update(<Talk lines={[old, copy]} />));
  expect(shows()).not.toContain('selam');

  // The next hand shows the same talk anew. Of a gift to a bot, the service never tells.
  await act(async () => {
    page = create(<Talk lines={[old, mine]} />);
  });
  expect(shows()).not.toContain('selam');
  await act(async () => page.update(<Talk lines={[old, copy]} />));
  expect(shows()).not.toContain('selam');
});
