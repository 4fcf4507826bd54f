import type { FastifyInstance } from 'fastify';
import { messagePreview } from '../src/core/messageText';
import type { NoticeKind, NoticeScreen } from '../src/core/noticeKinds';
import { DAILY_TASKS } from '../src/economy/dailyTasks';
import { signedIn } from './accounts';
import { dayOf } from './calendar';
import { credit } from './chips';
import { faceOf } from './faces';
import { fields } from './input';
import { blockBetween } from './players';
import { newId } from './secrets';
import type { Service } from './service';
import type { Account, Message, NoticeRecord, Table, Thread } from './state';

const KEPT = 50;
const TASKS = 'DailyTasks';

interface Words {
  title: string;
  body: string;
  refId?: string;
  /** Whose picture stands beside it: that of the day on which it is read. */
  from?: Account;
}

/** Whoever reads that a task is done is paid for it, so nothing else leads there. */
type News = Words &
  (
    | { kind: 'task'; screen: typeof TASKS }
    | { kind: Exclude<NoticeKind, 'task'>; screen?: Exclude<NoticeScreen, typeof TASKS> }
  );

export function notify(service: Service, to: Account, news: News) {
  if (to.resident || (news.from && blockBetween(news.from, to))) return;
  const notice: NoticeRecord = {
    id: newId('n'),
    title: news.title,
    body: news.body,
    createdAt: new Date().toISOString(),
    kind: news.kind,
    read: false,
    refId: news.refId ?? '',
    screen: news.screen ?? '',
    actorId: news.from?.id,
    actorName: news.from?.name ?? '',
    imageUrl: '',
  };
  // Somebody who calls again and again is one piece of news.
  const isRepeated = ({ kind, refId }: NoticeRecord) =>
    kind === 'call' && notice.kind === kind && notice.refId === refId;
  const earlier = (service.state.notices.get(to.id) ?? []).filter((one) => !isRepeated(one));
  read(service, to, earlier.splice(KEPT - 1));
  service.state.notices.set(to.id, [notice, ...earlier]);
  service.changed();
}

/** Notices that are deleted are read as well: a task is paid with its notice, and by nothing else. */
function read(service: Service, player: Account, notices: NoticeRecord[]) {
  for (const notice of notices) {
    if (notice.read) continue;
    notice.read = true;
    // The page behind it adds the reward to the balance on the phone, and asks nobody.
    if (notice.screen === TASKS) credit(service, player, TASK_REWARD);
  }
}

export function notifyOfInvite(service: Service, table: Pick<Table, 'id' | 'name'>, from: Account, to: Account) {
  const body = `${from.name} seni masasına çağırıyor: ${table.name}`;
  notify(service, to, { kind: 'table_invite', title: 'Masa daveti', body, refId: table.id, from });
}

/**
 * Messages stand in their chat. Only a gift is worth a notice as well, and what opens a chat that the other one doesn't have
 * on the list yet.
 */
export function notifyOfMessage(service: Service, thread: Thread, sent: Message) {
  const { id, members, messages, hiddenAt } = thread;
  const { accounts } = service.state;
  const [from, to] = [sent.from, members.find((member) => member !== sent.from)!].map((one) => accounts.get(one));
  if (from) notifyOfTask(service, from);
  if (!from || !to) return;
  const isGift = sent.type === 'gift';
  const isListed = (messages.at(-2)?.at ?? 0) > (hiddenAt[to.id] ?? 0);
  if (isListed && !isGift) return;
  notify(service, to, {
    kind: isGift ? 'gift' : 'message',
    title: isGift ? 'Hediye geldi' : 'Yeni mesaj',
    body: messagePreview(sent.text, sent.type),
    refId: id,
    from,
  });
}

/** On the phone only this task counts as done: having written to so many people today. */
const WRITTEN_TO = 3;
const TASK_REWARD = DAILY_TASKS.filter(({ done }) => done).reduce((sum, { reward }) => sum + reward, 0);

/** Nothing but a notice leads to the day's tasks, so it comes when one of them is done. */
function notifyOfTask(service: Service, player: Account) {
  const today = dayOf(Date.now());
  if (player.taskOn === today) return;
  const chats = [...service.state.threads.values()].filter(
    ({ id, messages }) =>
      id.startsWith('c:') && messages.some(({ from, at }) => from === player.id && dayOf(at) === today),
  );
  if (chats.length < WRITTEN_TO) return;
  player.taskOn = today;
  const body = `Bugün ${WRITTEN_TO} kişiye yazdın, ödülün hazır 🎁`;
  notify(service, player, { kind: 'task', title: 'Günlük görevler', body, screen: TASKS });
}

/** Whoever reads a chat has seen what the notices of it tell. */
export function readNoticesOf({ state }: Service, player: Account, threadId: string) {
  for (const notice of state.notices.get(player.id) ?? []) if (notice.refId === threadId) notice.read = true;
}

export function noticeRoutes(app: FastifyInstance, service: Service) {
  const { accounts, notices } = service.state;

  app.get(
    '/v1/notifications',
    signedIn(service, (player) => ({
      notifications: (notices.get(player.id) ?? []).flatMap((notice) => {
        const actor = accounts.get(notice.actorId ?? '');
        if (actor && blockBetween(player, actor)) return [];
        return { ...notice, actorAvatar: actor ? faceOf(actor) : '' };
      }),
    })),
  );

  app.post(
    '/v1/notifications/read',
    signedIn(service, (player, request) => {
      const { ids, all } = fields(request.body);
      const wanted = new Set<unknown>(Array.isArray(ids) ? ids : []);
      const listed = notices.get(player.id) ?? [];
      read(service, player, all === true ? listed : listed.filter(({ id }) => wanted.has(id)));
      service.changed();
      return {};
    }),
  );

  app.post(
    '/v1/notifications/clear',
    signedIn(service, (player) => {
      read(service, player, notices.get(player.id) ?? []);
      notices.delete(player.id);
      service.changed();
      return {};
    }),
  );
}
