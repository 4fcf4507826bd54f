/*
 * Checks that a full chat, which drops its oldest message for each new one, keeps unchanged pages
 * as the same arrays, so that memoized pages needn't render again.
 */
import type { ChatMessage } from '../../core/store/records';
import { NO_PAGES, splitMessagesIntoPages } from './MessageList.web';

const chat = Array.from({ length: 60 }, (_, i) => ({ id: `m${i}` }) as ChatMessage);

test('a new message re-renders at most two pages, even if the oldest message leaves the chat', () => {
  let previous = splitMessagesIntoPages(chat.slice(0, 34), NO_PAGES);
  for (let newest = 34; newest < chat.length; newest += 1) {
    const next = splitMessagesIntoPages(chat.slice(newest - 33, newest + 1), previous);
    expect(next.pages.flat()).toEqual(next.messages);
    // Pages are matched by their absolute number, because their index shifts whenever a page is
    // gone.
    const before = new Map(previous.pages.map((page, index) => [previous.gone + index, page]));
    const rerendered = next.pages.filter((page, index) => page !== before.get(next.gone + index));
    // The first page loses a message, and the last one gains one.
    expect(rerendered.length).toBeLessThanOrEqual(2);
    previous = next;
  }
});
