import type { ChatMessage } from '../../core/store/records';
import { NO_PAGES, pagesOf } from './MessageList.web';

const talk = Array.from({ length: 60 }, (_, i) => ({ id: `m${i}` }) as ChatMessage);

test('a new message re-renders at most two pages, even if the oldest message leaves the chat', () => {
  let held = pagesOf(talk.slice(0, 34), NO_PAGES);
  for (let newest = 34; newest < talk.length; newest += 1) {
    const next = pagesOf(talk.slice(newest - 33, newest + 1), held);
    expect(next.pages.flat()).toEqual(next.messages);
    const before = new Map(held.pages.map((page, index) => [held.gone + index, page]));
    const drawn = next.pages.filter((page, index) => page !== before.get(next.gone + index));
    // The first page loses a message, and the last one gains one.
    expect(drawn.length).toBeLessThanOrEqual(2);
    held = next;
  }
});
