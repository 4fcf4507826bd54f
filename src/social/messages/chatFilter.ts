import { isSupportPeer } from '../../core/guestTexts';
import type { ChatThread } from '../../core/store/records';
import type { AppStore } from '../../core/store/storeTypes';
import { foldSearch } from '../../core/turkish';

export type ChatTab = 'all' | 'unread';

/** Support has a page of its own. */
const isListed = ({ id, user }: ChatThread, blocked: readonly string[]) =>
  !blocked.includes(user.id) && !isSupportPeer(id) && !user.id.startsWith('staff:');

/** How much is new in the chats that the list shows: what it counts must be there to be read. */
export const countNew = ({ threads, blockedUserIds }: Pick<AppStore, 'threads' | 'blockedUserIds'>): number =>
  threads.reduce((sum, thread) => sum + (isListed(thread, blockedUserIds) ? thread.unread : 0), 0);

/** The chats that the list shows. */
export function shownChats(
  threads: readonly ChatThread[],
  blocked: readonly string[],
  tab: ChatTab,
  search: string,
): ChatThread[] {
  const wanted = foldSearch(search);
  return threads.filter(
    (thread) =>
      isListed(thread, blocked) &&
      [thread.user.name, thread.lastMessage].some((text) => foldSearch(text).includes(wanted)) &&
      (tab === 'all' || thread.unread > 0),
  );
}

/** "09:05", by the phone's own clock. */
export function timeOfDay(time: string): string {
  const date = new Date(time);
  if (!time || Number.isNaN(date.getTime())) return '';
  return [date.getHours(), date.getMinutes()].map((part) => String(part).padStart(2, '0')).join(':');
}
