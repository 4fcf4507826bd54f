import { isSupportPeer } from '../../core/guestTexts';
import type { ChatThread } from '../../core/store/records';
import type { AppStore } from '../../core/store/storeTypes';
import { foldSearch } from '../../core/turkish';

export type ChatTabId = 'all' | 'unread';

/** Whether the list shows this chat. Support has its own page. */
const isListed = ({ id, user }: ChatThread, blocked: readonly string[]) =>
  !blocked.includes(user.id) && !isSupportPeer(id) && !user.id.startsWith('staff:');

/**
 * Returns the number of unread messages for the badge of the “Mesajlar” tab. Chats that the tab doesn't list don't
 * count.
 */
export const countUnread = ({ threads, blockedUserIds }: Pick<AppStore, 'threads' | 'blockedUserIds'>): number =>
  threads.reduce((sum, thread) => sum + (isListed(thread, blockedUserIds) ? thread.unread : 0), 0);

/** Returns the chats that the list shows. */
export function shownChats(
  threads: readonly ChatThread[],
  blocked: readonly string[],
  tab: ChatTabId,
  search: string,
): ChatThread[] {
  const foldedQuery = foldSearch(search);
  return threads.filter(
    (thread) =>
      isListed(thread, blocked) &&
      [thread.user.name, thread.lastMessage].some((text) => foldSearch(text).includes(foldedQuery)) &&
      (tab === 'all' || thread.unread > 0),
  );
}

/** Returns a time such as "09:05", in the phone's time zone. */
export function timeOfDayText(time: string): string {
  const date = new Date(time);
  if (!time || Number.isNaN(date.getTime())) return '';
  return [date.getHours(), date.getMinutes()].map((part) => String(part).padStart(2, '0')).join(':');
}
