/*
 * Feeds chat lines through the hook into the ticker, as a match does, and checks which texts are
 * drawn as fake time passes. The hook remembers seen ids between updates, so each step depends on
 * the renders before it.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { ChatTicker, useRecentTableMessages } from './ChatTicker';
import type { ChatLineData } from './tableChat';

const NOW = 1_900_000_000_000;
const HOUR_MS = 3_600_000;

const Chat = ({ lines, loaded = true }: { lines: readonly ChatLineData[]; loaded?: boolean }) => (
  <ChatTicker messages={useRecentTableMessages(lines, loaded)} />
);

test('hides messages after some seconds, even if the clock has been set back by then', async () => {
  jest.useFakeTimers({ now: NOW });
  // The text doubles as the id, so a line repeated in a later draw counts as already seen.
  const draw = (...texts: string[]) => <Chat lines={texts.map((text) => ({ id: text, text }))} />;
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(draw());
  });
  const shows = (text: string) => JSON.stringify(page.toJSON()).includes(text);
  await act(async () => page.update(draw('Ali: selam')));
  expect(shows('selam')).toBe(true);

  // Ages are measured with `performance.now()`. By the wall clock, the first message would now
  // seem an hour younger and would stay.
  jest.setSystemTime(NOW - HOUR_MS);
  await act(async () => page.update(draw('Ali: selam', 'Can: merhaba')));
  expect(shows('merhaba')).toBe(true);
  // The timer fires 6020 ms after the messages arrived, just past their 6000 ms, and removes both.
  await act(async () => jest.advanceTimersByTimeAsync(6100));
  expect(shows('selam')).toBe(false);
  expect(shows('merhaba')).toBe(false);
});

test('shows neither old messages nor the service’s copies of the player’s own', async () => {
  jest.useFakeTimers();
  const [old, mine, copy] = [
    { id: 'a', text: 'Ali: hadi' },
    { id: 'msg-1', text: 'Ben: selam' },
    { id: 'b', text: 'Ben: selam', mine: true },
  ];
  let page!: ReactTestRenderer;
  const shows = () => JSON.stringify(page.toJSON()) ?? '';
  await act(async () => {
    page = create(<Chat lines={[mine]} loaded={false} />);
  });
  // The first loaded response is still filtered by the rule for local messages, so `old` is only
  // recorded as seen.
  await act(async () => page.update(<Chat lines={[old, mine]} />));
  expect(shows()).toContain('selam');
  expect(shows()).not.toContain('hadi');
  await act(async () => jest.advanceTimersByTimeAsync(6100));
  await act(async () => page.update(<Chat lines={[old, copy]} />));
  expect(shows()).not.toContain('selam');

  // In 101 and Okey, each round mounts a new ticker. It must not repeat messages from earlier rounds. That includes
  // messages that exist only on this phone, such as the one about a gift to a bot.
  await act(async () => {
    page = create(<Chat lines={[old, mine]} />);
  });
  expect(shows()).not.toContain('selam');
  // By now the ticker accepts new ids, so only the `mine` flag keeps `b` out.
  await act(async () => page.update(<Chat lines={[old, copy]} />));
  expect(shows()).not.toContain('selam');
});
