import { parseRecords, type UncheckedRecord } from '../lookup';
import { api } from '../service/api';
import { internalStoreState } from './internalStoreState';
import { PendingChanges } from './pendingChanges';
import { mapNotice, type Notice } from './records';
import { reuseUnchanged } from './sameData';
import { refreshOwnUser, stillSignedInGuard } from './staleResponses';
import type { Store } from './storeTypes';

// Every response with notices is applied here, and none undoes what the player has done since the request.

const pendingChanges = new PendingChanges<Notice>(internalStoreState.notices);

/**
 * Call this when requesting the notices. The returned function applies the response and returns the new list. It
 * returns null if the response has no list or is outdated, or if the player has signed out.
 */
export function noticesResponseReceiver({
  getState,
  setState,
}: Store): (notices?: UncheckedRecord[]) => Notice[] | null {
  const isStillSignedIn = stillSignedInGuard();
  const isNewest = internalStoreState.notices.ask();
  return (answer) => {
    const listed = parseRecords(answer);
    if (!listed || !isStillSignedIn() || !isNewest()) return null;
    const { notifications, hasNotices } = getState();
    const next = reuseUnchanged(pendingChanges.applyTo(listed.map(mapNotice)), notifications);
    if (next !== notifications || !hasNotices) setState({ notifications: next, hasNotices: true });
    return next;
  };
}

/** Reloads the notices. If that fails, nothing changes. */
export async function refreshNotices(store: Store): Promise<void> {
  const receiveNotices = noticesResponseReceiver(store);
  const answer = await api.notifications().catch(() => null);
  receiveNotices(answer?.notifications);
}

function change({ setState }: Store, update: (notices: Notice[]) => Notice[], request: Promise<unknown>) {
  setState(({ notifications }) => ({ notifications: update(notifications) }));
  return pendingChanges.add(update, request);
}

/** Whether the service pays a reward when this notice is read or deleted. */
const paysReward = ({ read, screen }: Notice) => !read && screen === 'DailyTasks';

/**
 * Marks a notice as read, unless it pays a reward. Such a notice stays unread until the player collects the reward or
 * marks all notices as read.
 */
export async function markNoticeRead(store: Store, noticeId: string): Promise<void> {
  if (!store.getState().notifications.some((notice) => notice.id === noticeId && !notice.read && !paysReward(notice)))
    return;
  const markOne = (notices: Notice[]) =>
    notices.map((notice) => (notice.id === noticeId ? { ...notice, read: true } : notice));
  await change(store, markOne, api.markNotificationsRead([noticeId]));
}

async function changeAll(store: Store, update: (notices: Notice[]) => Notice[], request: Promise<unknown>) {
  const isStillSignedIn = stillSignedInGuard();
  const isPaid = store.getState().notifications.some(paysReward);
  await change(store, update, request);
  if (isPaid && isStillSignedIn()) await refreshOwnUser(store);
}

export const markAllNoticesRead = (store: Store): Promise<void> =>
  changeAll(
    store,
    (notices) => notices.map((notice) => (notice.read ? notice : { ...notice, read: true })),
    api.markNotificationsRead([], true),
  );

export function clearNotices(store: Store): Promise<void> {
  const removedIds = new Set(store.getState().notifications.map(({ id }) => id));
  return changeAll(store, (notices) => notices.filter(({ id }) => !removedIds.has(id)), api.clearNotifications());
}
