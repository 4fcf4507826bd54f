import type { ChatMessage } from '../../core/store/records';
import { NO_PAGES, pagesOf } from './MessageList.web';

const talk = Array.from({ length: 60 }, (_, i) => ({ id: `m${i}` }) as ChatMessage);

test('a new message draws one page anew, also when the oldest one leaves the chat for it', () => {
  let held = pagesOf(talk.slice(0, 34), NO_PAGES);
  for (let newest = 34; newest < talk.length; newest += 1) {
    const next = pagesOf(talk.slice(newest - 33, newest + 1), held);
    expect(next.pages.flat()).toEqual(next.messages);
    const before = new Map(held.pages.map((page, place) => [held.gone + place, page]));
    const drawn = next.pages.filter((page, place) => page !== before.get(next.gone + place));
    // The first one only loses a message, and the last one gets it.
    expect(drawn.length).toBeLessThanOrEqual(2);
    held = next;
  }
});
