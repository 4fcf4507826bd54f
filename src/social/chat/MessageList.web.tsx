import { type CSSProperties, memo, useEffect, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import type { ChatMessage } from '../../core/store/records';
import { column } from '../../ui/column';
import type { MessageListProps } from './MessageList';
import { messageKey } from './newMessages';

/** Messages per page. A page is added as a whole, and must be small enough to render in one frame. */
const PAGE_SIZE = 10;
/** Average height of a row, in points. */
const ROW_HEIGHT = 58;
/** Number of rows that fit on a tall phone. */
const FIRST_ROWS = 14;
/**
 * Number of pages at the bottom that re-render when `version` changes. Older pages don't need to, because only the
 * newest messages can be hidden while their gift is shown over the chat. The browser lays out the newest pages even
 * while they are off-screen. If it estimated their height and corrected it later, the text would move while somebody
 * reads further up.
 */
const NEWEST_PAGES = 4;
/**
 * How much of the chat to render above the visible part, as a multiple of the list's height. With less, a fast swipe
 * would reach the end of the rendered messages.
 */
const HEIGHTS_AHEAD = 8;
const SCROLLED_AWAY = 24;

/**
 * In a browser, native scrolling is fastest if it doesn't have to wait for scripts. Scrolling therefore never removes
 * rendered messages, and older ones are added above before they become visible.
 */
export function MessageList(props: MessageListProps) {
  const { handle, messages, renderMessage, version, padding, onLayout, onScroll } = props;
  const list = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const split = useRef(NO_PAGES);
  split.current = splitMessagesIntoPages(messages, split.current);
  const { pages, gone } = split.current;
  const [renderedCount, setRenderedCount] = useState(
    () => 1 + Math.ceil((FIRST_ROWS - (pages.at(-1)?.length ?? 0)) / PAGE_SIZE),
  );
  const total = gone + pages.length;
  const [knownTotal, setTotal] = useState(total);
  if (knownTotal !== total) {
    setTotal(total);
    // The newest `renderedCount` pages are rendered. If more arrive while the player reads further up, add them to that
    // number. Otherwise, the oldest rendered pages would disappear.
    if (knownTotal < total && isScrolledAway(list.current)) setRenderedCount(renderedCount + total - knownTotal);
  }
  const calls = useRef({ onLayout, onScroll });
  calls.current = { onLayout, onScroll };

  /** Whether the list is scrolling down to the newest message and hasn't been interrupted by the player. */
  const isReturning = useRef(false);
  useImperativeHandle(handle, () => ({
    scrollToNewest() {
      const box = list.current;
      if (!box) return;
      isReturning.current = box.scrollTop < -1;
      box.scrollTo({ top: 0, behavior: 'smooth' });
    },
  }));
  const cancelReturn = () => {
    isReturning.current = false;
  };

  // The list is laid out from its bottom edge, where `scrollTop` is 0. Further up, it is negative.
  const hasMore = renderedCount < pages.length;
  useEffect(() => {
    const box = list.current;
    if (!box || !hasMore) return;
    let request = 0;
    const addPageIfNeeded = () => {
      request = 0;
      const above = box.scrollHeight - box.clientHeight + box.scrollTop;
      if (above < HEIGHTS_AHEAD * box.clientHeight) setRenderedCount(renderedCount + 1);
    };
    const scheduleCheck = () => {
      request ||= requestAnimationFrame(addPageIfNeeded);
    };
    scheduleCheck();
    box.addEventListener('scroll', scheduleCheck, { passive: true });
    return () => {
      cancelAnimationFrame(request);
      box.removeEventListener('scroll', scheduleCheck);
    };
  }, [hasMore, renderedCount]);

  useEffect(() => {
    const box = list.current!;
    const reportLayout = () => {
      const { offsetLeft: x, offsetTop: y, offsetWidth: width, offsetHeight: height } = box;
      calls.current.onLayout({ x, y, width, height });
    };
    const reportScroll = () => {
      if (box.scrollTop > -1) isReturning.current = false;
      calls.current.onScroll(-box.scrollTop);
    };
    // During a long scroll down, pages become visible and get their true heights. This can move the newest message, so
    // that the browser stops short of it. In that case, scroll on.
    const continueReturn = () => {
      if (isReturning.current) box.scrollTo({ top: 0, behavior: 'smooth' });
    };
    const resizeObserver = new ResizeObserver(reportLayout);
    resizeObserver.observe(box);
    box.addEventListener('scroll', reportScroll, { passive: true });
    box.addEventListener('scrollend', continueReturn);
    return () => {
      resizeObserver.disconnect();
      box.removeEventListener('scroll', reportScroll);
      box.removeEventListener('scrollend', continueReturn);
    };
  }, []);

  useStablePosition(list, content, messages, isReturning);

  const first = Math.max(0, pages.length - renderedCount);
  const { top, right, bottom, left } = padding;
  return (
    <div
      ref={list}
      role="log"
      aria-label="Sohbet"
      onTouchStart={cancelReturn}
      onWheel={cancelReturn}
      onTouchMove={Keyboard.dismiss}
      style={LIST}
    >
      <div ref={content} style={{ ...CONTENT, padding: `${top}px ${right}px ${bottom}px ${left}px` }}>
        {pages.slice(first).map((page, index) => {
          const isNew = first + index >= pages.length - NEWEST_PAGES;
          return (
            <Page
              key={gone + first + index}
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
  /** Number of old messages that the chat has dropped since it was opened. It keeps only the newest ones. */
  left: number;
  /** Number of pages that contained only dropped messages. */
  gone: number;
}

export const NO_PAGES: Pages = { messages: [], pages: [], left: 0, gone: 0 };

/**
 * Splits the messages into pages. A page without changes stays the same array, even if the chat drops its oldest
 * messages.
 */
export function splitMessagesIntoPages(messages: readonly ChatMessage[], before: Pages): Pages {
  if (before.messages === messages) return before;
  const left = before.left + Math.max(0, before.messages.indexOf(messages[0]));
  const gone = Math.floor(left / PAGE_SIZE);
  const pages = Array.from({ length: Math.ceil((left + messages.length) / PAGE_SIZE) - gone }, (_, index) => {
    const start = (gone + index) * PAGE_SIZE - left;
    const page = messages.slice(Math.max(0, start), start + PAGE_SIZE);
    const old = before.pages[gone + index - before.gone];
    return old?.length === page.length && page.every((message, i) => message === old[i]) ? old : page;
  });
  return { messages, pages, left, gone };
}

/** Keeps the text in place if messages arrive while the player is reading further up. */
function useStablePosition(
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
    // Setting `scrollTop`, even to its current value, would interrupt the scroll to the newest message.
    if (row && isScrolledAway(box) && !isReturning.current) {
      box.scrollTop -= end - row.getBoundingClientRect().bottom - before.below;
    }
    const last = messages.at(-1);
    const key = last ? messageKey(last) : '';
    const newestRow = key && inside.querySelector(`[data-key="${CSS.escape(key)}"]`);
    newest.current = {
      key,
      below: newestRow ? inside.getBoundingClientRect().bottom - newestRow.getBoundingClientRect().bottom : 0,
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
        <div key={messageKey(message)} data-key={messageKey(message)} style={COLUMN}>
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
/** `auto` makes the browser remember the height that the page had when it was last laid out. */
const NEW_PAGE: CSSProperties = { ...COLUMN, containIntrinsicHeight: `auto ${PAGE_SIZE * ROW_HEIGHT}px` };
/**
 * The browser can skip the layout of this page while it is off-screen. The margin keeps anything that extends slightly
 * beyond the page from being cut off.
 */
const OLD_PAGE: CSSProperties = { ...NEW_PAGE, contentVisibility: 'auto', overflowClipMargin: 12 };
