import { type CSSProperties, memo, useEffect, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import type { ChatMessage } from '../../core/store/records';
import { column } from '../../ui/column';
import { keyOf } from './chatNews';
import type { MessageListProps } from './MessageList';

/** Messages that are drawn together, and stay as they are while others come. Few enough for one frame. */
const PAGE = 10;
/** What a row takes on average, in points. */
const ROW = 58;
/** Rows that a tall phone can show. */
const FIRST_SIGHT = 14;
/** Only the newest messages are ever held back, and what comes below a reader must have its true height at once. */
const NEWEST_PAGES = 4;
/** So much of the chat waits beyond the upper edge, in heights of the list, for a swipe to run into. */
const AHEAD = 8;
const SCROLLED_AWAY = 24;

/**
 * In a browser the page's own scrolling is the quickest there is, as long as no script has to run for it: what has been
 * drawn stays, and older messages join above before they can be seen.
 */
export function MessageList(props: MessageListProps) {
  const { handle, messages, renderMessage, version, padding, onLayout, onScroll } = props;
  const list = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const held = useRef(NO_PAGES);
  held.current = pagesOf(messages, held.current);
  const { pages, gone } = held.current;
  const [count, setCount] = useState(() => 1 + Math.ceil((FIRST_SIGHT - (pages.at(-1)?.length ?? 0)) / PAGE));
  const total = gone + pages.length;
  const [knownTotal, setTotal] = useState(total);
  if (knownTotal !== total) {
    setTotal(total);
    // Who reads further up keeps the oldest messages that are drawn, however many come below.
    if (knownTotal < total && isScrolledAway(list.current)) setCount(count + total - knownTotal);
  }
  const calls = useRef({ onLayout, onScroll });
  calls.current = { onLayout, onScroll };

  /** On the way down to the newest message, until it is reached or a finger stops it. */
  const isReturning = useRef(false);
  useImperativeHandle(handle, () => ({
    scrollToNewest() {
      const box = list.current;
      if (!box) return;
      isReturning.current = box.scrollTop < -1;
      box.scrollTo({ top: 0, behavior: 'smooth' });
    },
  }));
  const stay = () => {
    isReturning.current = false;
  };

  // The list is laid out from its lower edge, where `scrollTop` is 0; further up it is negative.
  const hasMore = count < pages.length;
  useEffect(() => {
    const box = list.current;
    if (!box || !hasMore) return;
    let request = 0;
    const look = () => {
      request = 0;
      const above = box.scrollHeight - box.clientHeight + box.scrollTop;
      if (above < AHEAD * box.clientHeight) setCount(count + 1);
    };
    const ask = () => {
      request ||= requestAnimationFrame(look);
    };
    ask();
    box.addEventListener('scroll', ask, { passive: true });
    return () => {
      cancelAnimationFrame(request);
      box.removeEventListener('scroll', ask);
    };
  }, [hasMore, count]);

  useEffect(() => {
    const box = list.current!;
    const tellLayout = () => {
      const { offsetLeft: x, offsetTop: y, offsetWidth: width, offsetHeight: height } = box;
      calls.current.onLayout({ x, y, width, height });
    };
    const tellScroll = () => {
      if (box.scrollTop > -1) isReturning.current = false;
      calls.current.onScroll(-box.scrollTop);
    };
    // Messages that come into sight on a long way down get their true heights, and the way ends short of the newest.
    const goOn = () => {
      if (isReturning.current) box.scrollTo({ top: 0, behavior: 'smooth' });
    };
    const watch = new ResizeObserver(tellLayout);
    watch.observe(box);
    box.addEventListener('scroll', tellScroll, { passive: true });
    box.addEventListener('scrollend', goOn);
    return () => {
      watch.disconnect();
      box.removeEventListener('scroll', tellScroll);
      box.removeEventListener('scrollend', goOn);
    };
  }, []);

  useSamePlace(list, content, messages, isReturning);

  const first = Math.max(0, pages.length - count);
  const { top, right, bottom, left } = padding;
  return (
    <div
      ref={list}
      role="log"
      aria-label="Sohbet"
      onTouchStart={stay}
      onWheel={stay}
      onTouchMove={Keyboard.dismiss}
      style={LIST}
    >
      <div ref={content} style={{ ...CONTENT, padding: `${top}px ${right}px ${bottom}px ${left}px` }}>
        {pages.slice(first).map((page, place) => {
          const isNew = first + place >= pages.length - NEWEST_PAGES;
          return (
            <Page
              key={gone + first + place}
              messages={page}
              renderMessage={renderMessage}
              version={isNew ? version : 0}
              isOld={!isNew}
            />
          );
        })}
      </div>
    </div>
  );
}

const isScrolledAway = (box: HTMLDivElement | null) => box !== null && box.scrollTop < -SCROLLED_AWAY;

interface Pages {
  messages: readonly ChatMessage[];
  pages: readonly (readonly ChatMessage[])[];
  /** Messages that have left the chat since it was opened: of a long one only the newest are kept. */
  left: number;
  /** Pages that have left with them. */
  gone: number;
}

export const NO_PAGES: Pages = { messages: [], pages: [], left: 0, gone: 0 };

/** The messages in pages; one without news stays the same list, also while the oldest messages leave the chat. */
export function pagesOf(messages: readonly ChatMessage[], before: Pages): Pages {
  if (before.messages === messages) return before;
  const left = before.left + Math.max(0, before.messages.indexOf(messages[0]));
  const gone = Math.floor(left / PAGE);
  const pages = Array.from({ length: Math.ceil((left + messages.length) / PAGE) - gone }, (_, place) => {
    const start = (gone + place) * PAGE - left;
    const page = messages.slice(Math.max(0, start), start + PAGE);
    const old = before.pages[gone + place - before.gone];
    return old?.length === page.length && page.every((message, i) => message === old[i]) ? old : page;
  });
  return { messages, pages, left, gone };
}

/** Who reads further up stays there when something new comes below. */
function useSamePlace(
  list: React.RefObject<HTMLDivElement | null>,
  content: React.RefObject<HTMLDivElement | null>,
  messages: readonly ChatMessage[],
  isReturning: React.RefObject<boolean>,
) {
  const newest = useRef<{ key: string; below: number }>({ key: '', below: 0 });
  useLayoutEffect(() => {
    const [box, inside] = [list.current!, content.current!];
    const before = newest.current;
    const row = before.key && inside.querySelector(`[data-key="${CSS.escape(before.key)}"]`);
    const end = inside.getBoundingClientRect().bottom;
    // Setting the place, even to where it is, would end the way down.
    if (row && isScrolledAway(box) && !isReturning.current) {
      box.scrollTop -= end - row.getBoundingClientRect().bottom - before.below;
    }
    const last = messages.at(-1);
    const key = last ? keyOf(last) : '';
    const now = key && inside.querySelector(`[data-key="${CSS.escape(key)}"]`);
    newest.current = {
      key,
      below: now ? inside.getBoundingClientRect().bottom - now.getBoundingClientRect().bottom : 0,
    };
  }, [list, content, messages, isReturning]);
}

interface PageProps extends Pick<MessageListProps, 'renderMessage' | 'version'> {
  messages: readonly ChatMessage[];
  isOld: boolean;
}

const Page = memo(function Page({ messages, renderMessage, isOld }: PageProps) {
  return (
    <div style={isOld ? OLD_PAGE : NEW_PAGE}>
      {messages.map((message) => (
        <div key={keyOf(message)} data-key={keyOf(message)} style={COLUMN}>
          {renderMessage(message)}
        </div>
      ))}
    </div>
  );
});

const LIST: CSSProperties = {
  display: 'flex',
  flex: '1 1 0',
  flexDirection: 'column-reverse',
  minHeight: 0,
  overflowY: 'auto',
  overflowX: 'hidden',
  overflowAnchor: 'none',
  overscrollBehavior: 'contain',
};
const CONTENT: CSSProperties = {
  ...column,
  boxSizing: 'border-box',
  display: 'flex',
  flexDirection: 'column',
  flexShrink: 0,
};
const COLUMN: CSSProperties = { display: 'flex', flexDirection: 'column' };
/** The browser remembers the height that the page has had in sight. */
const NEW_PAGE: CSSProperties = { ...COLUMN, containIntrinsicHeight: `auto ${PAGE * ROW}px` };
/** Out of sight it costs no layout. It would cut off the shadows of gifts at its edges. */
const OLD_PAGE: CSSProperties = { ...NEW_PAGE, contentVisibility: 'auto', overflowClipMargin: 12 };
