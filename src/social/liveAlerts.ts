import { numberOf, recordsOf } from '../core/lookup';
import { giftLabelOf, messagePreview } from '../core/messageText';
import { subjectOf } from '../core/noticeKinds';
import { api } from '../core/service/api';
import { getAccessToken } from '../core/service/http';
import { lowPriority } from '../core/service/lowPriority';
import { poll, pollAlways } from '../core/service/polling';
import { refusalOf } from '../core/service/refusal';
import { catchUp } from '../core/start/bootstrap';
import { syncFromOtherPhones } from '../core/start/otherPhones';
import { stopwatch } from '../core/stopwatch';
import { useAppStore } from '../core/store';
import { chatsReceiver } from '../core/store/chats/chatList';
import { noticesReceiver } from '../core/store/noticeList';
import type { ChatThread, Notice } from '../core/store/records';
import { refreshOwnUser } from '../core/store/staleResponses';
import { whenIdle } from '../core/whenIdle';
import { isAppActive, isAppAway, onAppActive } from '../platform/appState';
import { refreshOpenTablesIfStale } from '../table/joining/refreshOpenTables';
import { NewItemTracker } from './newItemTracker';
import { isChatInFront, raiseToast, useToast } from './toast/toast';

export const LIVE_POLL_MS = 3000;
/** Milliseconds between checks for changes by the player's other phones, which the service doesn't announce. */
const OTHER_PHONES_MS = 30_000;

/**
 * Keeps chats, notices, open tables and the number of players online up to date while somebody is signed in. Returns a
 * function that stops it.
 */
export function startLiveAlerts(): () => void {
  let player = '';
  let endLoop = () => {};
  const follow = () => {
    const { isAuthenticated, user } = useAppStore.getState();
    const now = isAuthenticated ? user.id : '';
    if (now === player) return;
    player = now;
    endLoop();
    endLoop = now ? followPlayer() : () => {};
  };
  const unfollow = useAppStore.subscribe(follow);
  follow();
  return () => {
    unfollow();
    endLoop();
  };
}

/** Polls for one player and returns a function that stops it. Late responses then have no effect. */
function followPlayer(): () => void {
  const watch = new NewItemTracker();
  // Signing in has just loaded everything.
  let sinceLook = stopwatch();

  const pass = async (isWanted: () => boolean) => {
    if (!getAccessToken()) return;
    let isRefused = false;
    const noAnswer = (error: unknown) => {
      if (refusalOf(error)?.status === 401) isRefused = true;
      return null;
    };
    const takeChats = chatsReceiver(useAppStore);
    const takeNotices = noticesReceiver(useAppStore);
    const [chats, notices] = await Promise.all([
      lowPriority(api.chats, { isFirst: true }).catch(noAnswer),
      lowPriority(api.notifications, { isFirst: true }).catch(noAnswer),
    ]);
    if (!isWanted() || !getAccessToken()) return;
    if (chats || notices || isRefused) void catchUp(useAppStore, isRefused);
    const threads = takeChats(chats?.threads);
    const news = watch.look(
      takeNotices(notices?.notifications),
      threads && { listed: recordsOf(chats?.threads) ?? [], threads },
    );
    if (news.changesPlayer) refreshOwnUser(useAppStore);
    if (!isAppActive()) return;
    if (news.isChatGone || sinceLook() > OTHER_PHONES_MS) {
      sinceLook = stopwatch();
      void syncFromOtherPhones(useAppStore);
    }
    // The lists start with the newest item, but of several toasts the last one stays.
    for (const notice of [...news.notices].reverse()) tellOfNotice(notice);
    for (const thread of [...news.chats].reverse()) tellOfMessage(thread);
    // Loading messages shows the other player that they were read, so only the open chat is loaded.
    const open = threads?.find(({ id, user }) => isChatInFront(id, user.id));
    if (open) void useAppStore.getState().loadThreadMessages(open.id);
    if (threads) void useAppStore.getState().sendWaiting();
  };

  let stop = () => {};
  // Signing in has just loaded the same lists, and the first screen is still rendering.
  const cancelFirst = whenIdle(() => {
    // Registered before the polls, which run again as soon as the player returns to the app.
    const forget = onAppActive(() => watch.comeBack());
    const loops = [pollAlways(pass, LIVE_POLL_MS), poll(countTown, LIVE_POLL_MS)];
    stop = () => {
      forget();
      for (const loop of loops) loop.stop();
    };
  });
  return () => {
    cancelFirst();
    stop();
    useToast.setState({ toast: null });
  };
}

const wantsMessages = () => useAppStore.getState().prefs.msgNotif !== false;

function tellOfNotice({ id, kind = '', refId, screen, title, body, actorName, actorAvatar }: Notice): void {
  if (isChatInFront(refId) || (subjectOf(kind) === 'chat' && !wantsMessages())) return;
  raiseToast({
    avatar: actorAvatar,
    title: actorName || title || 'Bildirim',
    body,
    kind,
    to: { refId, kind, screen },
    noticeId: id,
  });
}

function tellOfMessage({ id, user, lastMessage }: ChatThread): void {
  if (isChatInFront(id, user.id) || !wantsMessages()) return;
  raiseToast({
    avatar: user.avatarUrl,
    title: `${user.name} ${giftLabelOf(lastMessage) ? 'hediye gönderdi' : 'yazdı'}`,
    body: messagePreview(lastMessage),
    kind: 'message',
    to: { refId: id, kind: 'message' },
    peerId: user.id,
  });
}

/** Updates the number of players online and the open tables. */
async function countTown(isWanted: () => boolean): Promise<void> {
  // The first poll runs even if the app is in the background.
  if (isAppAway()) return;
  const [answer] = await Promise.all([
    lowPriority(api.online).catch(() => null),
    lowPriority(refreshOpenTablesIfStale),
  ]);
  const onlineCount = numberOf(answer?.online);
  if (Number.isNaN(onlineCount) || !isWanted() || onlineCount === useAppStore.getState().onlineCount) return;
  useAppStore.setState({ onlineCount });
}
