import { api } from '../core/api';
import { getAccessToken } from '../core/http';
import { isRecord, type Loose } from '../core/lookup';
import { mapNotice, mapTable, mapUser, mergeThreads, sameThreads, type Table } from '../core/records';
import { keepEqual, sameData } from '../core/sameData';
import { useAppStore } from '../core/store';
import { lowerTr } from '../core/turkish';
import { navigationRef } from '../ui/navigation';
import { whenIdle } from '../ui/whenIdle';

export const LIVE_POLL_MS = 3000;

const recordsOf = (value: unknown): Loose[] | null => (Array.isArray(value) ? value.filter(isRecord) : null);
const noAnswer = () => null;

/**
 * Keeps chats, notices, open tables and the number of players online fresh while somebody is signed in. Returns what
 * ends it.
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
    endLoop = now ? poll(now) : () => {};
  };
  const unfollow = useAppStore.subscribe(follow);
  follow();
  return () => {
    unfollow();
    endLoop();
  };
}

/** One player's loop. Its memory ends with it, and so does the right of a late answer to change anything. */
function poll(player: string): () => void {
  const signatures = new Map<string, string>();
  const seenPhotos = new Set<string>();
  let isRunning = true;
  let isAsking = false;

  const pass = async () => {
    if (isAsking || !getAccessToken()) return;
    isAsking = true;
    try {
      const [chats, notices, online, tables] = await Promise.all([
        api.chats().catch(noAnswer),
        api.notifications().catch(noAnswer),
        api.online().catch(noAnswer),
        api.tables().catch(noAnswer),
      ]);
      if (!isRunning || !getAccessToken()) return;
      takeOnline(online?.online);
      takeTables(recordsOf(tables?.tables));
      const isPhotoDecided = takeNotices(recordsOf(notices?.notifications), seenPhotos);
      const isGiftHere = takeThreads(recordsOf(chats?.threads), signatures);
      // Approved pictures and received gifts change the player's own record.
      if (isPhotoDecided || isGiftHere) refreshPlayer(() => isRunning && useAppStore.getState().user.id === player);
      const open = openThread();
      if (open && chats?.threads) void useAppStore.getState().loadThreadMessages(open);
    } catch {
      // The next pass asks again.
    } finally {
      isAsking = false;
    }
  };

  // Signing in has just brought the same lists, and the first screen is still being drawn.
  const cancelFirst = whenIdle(pass);
  const timer = setInterval(pass, LIVE_POLL_MS);
  return () => {
    isRunning = false;
    cancelFirst();
    clearInterval(timer);
  };
}

function takeOnline(online: unknown): void {
  if (typeof online !== 'number' || online === useAppStore.getState().onlineCount) return;
  useAppStore.setState({ onlineCount: online });
}

function takeTables(listed: Loose[] | null): void {
  if (!listed) return;
  const { lobbyTable, tables } = useAppStore.getState();
  const isOpen = ({ status, players }: Table) => (status === 'waiting' || status === 'full') && players.length > 0;
  const open = listed.map(mapTable).filter(isOpen);
  // The player's own table stays in sight, whatever the service's list leaves out.
  const isMissing = lobbyTable && lobbyTable.status !== 'playing' && !open.some(({ id }) => id === lobbyTable.id);
  const next = keepEqual(isMissing ? [lobbyTable, ...open] : open, tables);
  if (next !== tables) useAppStore.setState({ tables: next });
}

/** True when the service has decided on a picture since the last pass. */
function takeNotices(listed: Loose[] | null, seenPhotos: Set<string>): boolean {
  if (!listed) return false;
  const next = listed.map(mapNotice);
  if (!sameData(next, useAppStore.getState().notifications)) useAppStore.setState({ notifications: next });
  const photos = next.filter(({ kind, id }) => kind === 'photo' && !seenPhotos.has(id));
  for (const { id } of photos) seenPhotos.add(id);
  return photos.length > 0;
}

/** True when somebody has sent the player a gift since the last pass. */
function takeThreads(listed: Loose[] | null, signatures: Map<string, string>): boolean {
  if (!listed) return false;
  const { threads, blockedUserIds } = useAppStore.getState();
  const next = mergeThreads(listed, threads, new Set(blockedUserIds));
  if (!sameThreads(next, threads)) useAppStore.setState({ threads: next });

  let isGiftHere = false;
  for (const { id, updatedAt, lastMessage, unread, mine } of listed) {
    const key = String(id);
    const signature = `${updatedAt ?? ''}|${lastMessage ?? ''}|${unread || 0}`;
    const before = signatures.get(key);
    signatures.set(key, signature);
    const isNews = before !== undefined && before !== signature && mine !== true;
    if (isNews && lowerTr(String(lastMessage ?? '')).includes('hediye')) isGiftHere = true;
  }
  return isGiftHere;
}

function refreshPlayer(isHere: () => boolean): void {
  api.me().then(
    ({ user }) => {
      if (user && isHere()) useAppStore.getState().applyRemoteUser(mapUser(user));
    },
    () => undefined,
  );
}

/** The chat on screen. */
function openThread(): string | undefined {
  const route = navigationRef.isReady() ? navigationRef.getCurrentRoute() : undefined;
  const params = route?.name === 'Chat' && isRecord(route.params) ? route.params : {};
  return typeof params.threadId === 'string' ? params.threadId : undefined;
}
