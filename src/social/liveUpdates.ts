import { parseNumber, parseRecords } from '../core/lookup';
import { messagePreview, parseGiftLabel } from '../core/messageText';
import { noticeSubjectOf } from '../core/noticeKinds';
import { api } from '../core/service/api';
import { getAccessToken } from '../core/service/http';
import { poll, pollAlways } from '../core/service/polling';
import { refusalOf } from '../core/service/refusal';
import { sendLowPriority } from '../core/service/sendLowPriority';
import { fetchMissingData } from '../core/start/bootstrap';
import { syncFromOtherPhones } from '../core/start/otherPhones';
import { startStopwatch } from '../core/stopwatch';
import { useAppStore } from '../core/store';
import { chatsResponseReceiver } from '../core/store/chats/chatList';
import { noticesResponseReceiver } from '../core/store/noticeList';
import type { ChatThread, Notice } from '../core/store/records';
import { refreshOwnUser } from '../core/store/staleResponses';
import { whenIdle } from '../core/whenIdle';
import { isAppActive, isAppAway, onAppActive } from '../platform/appState';
import { refreshOpenTablesIfStale } from '../table/joining/refreshOpenTables';
import { NewNoticeAndChatTracker } from './newItemTracker';
import { isChatInFront, replaceCurrentToast, useCurrentToast } from './toast/toast';

export const LIVE_UPDATES_POLL_MS = 3000;
/**
 * Milliseconds between regular checks for changes made on the player's other phones. The service doesn't announce such
 * changes.
 */
const OTHER_PHONES_MS = 30_000;

/**
 * Keeps chats, notices, open tables and the number of players online up to date while somebody is signed in. Returns a
 * function that stops it.
 */
export function startLiveUpdates(): () => void {
  let followedId = '';
  let stopPolling = () => {};
  const followCurrentPlayer = () => {
    const { isAuthenticated, user } = useAppStore.getState();
    const playerId = isAuthenticated ? user.id : '';
    if (playerId === followedId) return;
    followedId = playerId;
    stopPolling();
    stopPolling = playerId ? followPlayer() : () => {};
  };
  const unsubscribe = useAppStore.subscribe(followCurrentPlayer);
  followCurrentPlayer();
  return () => {
    unsubscribe();
    stopPolling();
  };
}

/**
 * Polls for the player who is signed in. Returns a function that stops the polls. Responses that arrive after the
 * player has signed out have no effect.
 */
function followPlayer(): () => void {
  const tracker = new NewNoticeAndChatTracker();
  // Starts at zero, because the app loads the same data when it starts and after a sign-in.
  let sinceSync = startStopwatch();

  const pollOnce = async (isWanted: () => boolean) => {
    if (!getAccessToken()) return;
    let isRefused = false;
    const handleError = (error: unknown) => {
      if (refusalOf(error)?.status === 401) isRefused = true;
      return null;
    };
    const receiveChats = chatsResponseReceiver(useAppStore);
    const receiveNotices = noticesResponseReceiver(useAppStore);
    const [chats, notices] = await Promise.all([
      sendLowPriority(api.chats, { isFirst: true }).catch(handleError),
      sendLowPriority(api.notifications, { isFirst: true }).catch(handleError),
    ]);
    if (!isWanted() || !getAccessToken()) return;
    if (chats || notices || isRefused) void fetchMissingData(useAppStore, isRefused);
    const threads = receiveChats(chats?.threads);
    const news = tracker.findNew(
      receiveNotices(notices?.notifications),
      threads && { listed: parseRecords(chats?.threads) ?? [], threads },
    );
    if (news.changesPlayer) refreshOwnUser(useAppStore);
    if (!isAppActive()) return;
    if (news.isChatGone || sinceSync() > OTHER_PHONES_MS) {
      sinceSync = startStopwatch();
      void syncFromOtherPhones(useAppStore);
    }
    // The lists start with the newest item. Show its toast last, because each toast replaces the one before.
    for (const notice of [...news.notices].reverse()) showNoticeToast(notice);
    for (const thread of [...news.chats].reverse()) showMessageToast(thread);
    // Load new messages only for the open chat, because loading them shows the other player that they were read.
    const openThread = threads?.find(({ id, user }) => isChatInFront(id, user.id));
    if (openThread) void useAppStore.getState().loadThreadMessages(openThread.id);
    if (threads) void useAppStore.getState().sendWaiting();
  };

  let stop = () => {};
  // Don't poll at once: the app loads the same lists when it starts and after a sign-in, and the first screen is still
  // rendering.
  const cancelStart = whenIdle(() => {
    // When the player returns to the app, the polls run at once. The tracker must know of the return before it gets
    // their responses.
    const unsubscribe = onAppActive(() => tracker.comeBack());
    const polls = [pollAlways(pollOnce, LIVE_UPDATES_POLL_MS), poll(refreshOnlineAndTables, LIVE_UPDATES_POLL_MS)];
    stop = () => {
      unsubscribe();
      for (const loop of polls) loop.stop();
    };
  });
  return () => {
    cancelStart();
    stop();
    useCurrentToast.setState({ toast: null });
  };
}

const wantsMessageToasts = () => useAppStore.getState().prefs.msgNotif !== false;

function showNoticeToast({ id, kind = '', refId, screen, title, body, actorName, actorAvatar }: Notice): void {
  if (isChatInFront(refId) || (noticeSubjectOf(kind) === 'chat' && !wantsMessageToasts())) return;
  replaceCurrentToast({
    avatar: actorAvatar,
    title: actorName || title || 'Bildirim',
    body,
    kind,
    to: { refId, kind, screen },
    noticeId: id,
  });
}

function showMessageToast({ id, user, lastMessage }: ChatThread): void {
  if (isChatInFront(id, user.id) || !wantsMessageToasts()) return;
  replaceCurrentToast({
    avatar: user.avatarUrl,
    title: `${user.name} ${parseGiftLabel(lastMessage) ? 'hediye gönderdi' : 'yazdı'}`,
    body: messagePreview(lastMessage),
    kind: 'message',
    to: { refId: id, kind: 'message' },
    peerId: user.id,
  });
}

/** Updates the number of players online and the open tables. */
async function refreshOnlineAndTables(isWanted: () => boolean): Promise<void> {
  // `poll` makes its first call even if the app is in the background.
  if (isAppAway()) return;
  const [answer] = await Promise.all([
    sendLowPriority(api.online).catch(() => null),
    sendLowPriority(refreshOpenTablesIfStale),
  ]);
  const onlineCount = parseNumber(answer?.online);
  if (Number.isNaN(onlineCount) || !isWanted() || onlineCount === useAppStore.getState().onlineCount) return;
  useAppStore.setState({ onlineCount });
}
