/*
 * Renders `ChatPanel` with one line and then with a second, and looks for polite live regions.
 * There must be none at first and at least one after the new line has arrived.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { ChatPanel } from './ChatPanel';
import { DARK_TONE } from './tones';

test('a screen reader says what is written while the chat is open, not all that was there', async () => {
  // Each text is also the id of its line, so the first line stays the same between the two
  // renders.
  const said = (...texts: string[]) => (
    <ChatPanel
      tone={DARK_TONE}
      lines={texts.map((text) => ({ id: text, text }))}
      isNews={() => true}
      draft={{ current: '' }}
      onSend={() => undefined}
    />
  );
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(said('Ali: hadi'));
  });
  // Components can match as well as the elements they render, so one region may count more than
  // once.
  const aloud = () => page.root.findAll(({ props }) => props.accessibilityLiveRegion === 'polite').length;
  expect(aloud()).toBe(0);
  await act(async () => page.update(said('Ali: hadi', 'Can: oyum Ali')));
  expect(aloud()).toBeGreaterThan(0);
  await act(async () => page.unmount());
});
