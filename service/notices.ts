import type { FastifyInstance } from 'fastify';
import { messagePreview } from '../src/core/messageText';
import type { NoticeKind, NoticeTargetScreen } from '../src/core/noticeKinds';
import { DAILY_TASKS } from '../src/economy/dailyTasks';
import { requireSignIn } from './accounts';
import { dateInTurkey } from './calendar';
import { credit } from './chips';
import { avatarUrlOf } from './faces';
import { bodyFields } from './input';
import { hasBlockBetween } from './players';
import { newId } from './secrets';
import type { Service } from './service';
import type { Account, Message, NoticeRecord, Table, Thread } from './state';

const MAX_NOTICES = 50;
const TASKS_SCREEN = 'DailyTasks';

interface NoticeText {
  title: string;
  body: string;
  refId?: string;
  /** The player whose picture appears next to the notice. It's always their current picture. */
  from?: Account;
}

/**
 * Only the notice about a completed task may open `TASKS_SCREEN`, because reading a notice that opens this screen pays
 * the task's reward.
 */
type NewNotice = NoticeText &
  (
    | { kind: 'task'; screen: typeof TASKS_SCREEN }
    | { kind: Exclude<NoticeKind, 'task'>; screen?: Exclude<NoticeTargetScreen, typeof TASKS_SCREEN> }
  );

export function notifyPlayer(service: Service, to: Account, content: NewNotice) {
  if (to.resident || (content.from && hasBlockBetween(content.from, to))) return;
  const notice: NoticeRecord = {
    id: newId('n'),
    title: content.title,
    body: content.body,
    createdAt: new Date().toISOString(),
    kind: content.kind,
    read: false,
    refId: content.refId ?? '',
    screen: content.screen ?? '',
    actorId: content.from?.id,
    actorName: content.from?.name ?? '',
    imageUrl: '',
  };
  // A missed call replaces the notice about an earlier one from the same player.
  const isRepeated = ({ kind, refId }: NoticeRecord) =>
    kind === 'call' && notice.kind === kind && notice.refId === refId;
  const earlier = (service.state.notices.get(to.id) ?? []).filter((one) => !isRepeated(one));
  markRead(service, to, earlier.splice(MAX_NOTICES - 1));
  service.state.notices.set(to.id, [notice, ...earlier]);
  service.changed();
}

/**
 * Marks notices as read and pays the reward for a completed task. Call this also for notices that are about to be
 * deleted, because nothing else pays the reward.
 */
function markRead(service: Service, player: Account, notices: NoticeRecord[]) {
  for (const notice of notices) {
    if (notice.read) continue;
    notice.read = true;
    // Pay the reward here. When a player collects it, the app only marks the notice as read.
    if (notice.screen === TASKS_SCREEN) credit(service, player, TASK_REWARD);
  }
}

export function notifyOfInvite(service: Service, table: Pick<Table, 'id' | 'name'>, from: Account, to: Account) {
  const body = `${from.name} seni masasına çağırıyor: ${table.name}`;
  notifyPlayer(service, to, { kind: 'table_invite', title: 'Masa daveti', body, refId: table.id, from });
}

/**
 * Notifies a player of a message if it's a gift, or if it makes the chat appear in their list. They find all other
 * messages in their chats.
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
  notifyPlayer(service, to, {
    kind: isGift ? 'gift' : 'message',
    title: isGift ? 'Hediye geldi' : 'Yeni mesaj',
    body: messagePreview(sent.text, sent.type),
    refId: id,
    from,
  });
}

/**
 * Number of people that a player has to write to in a day to complete a daily task. It is the only daily task whose
 * reward can be collected, because the app never shows the others as completed.
 */
const PEOPLE_TO_WRITE_TO = 3;
const TASK_REWARD = DAILY_TASKS.filter(({ done }) => done).reduce((sum, { reward }) => sum + reward, 0);

/**
 * Notifies the player once they have written to enough people, because only a notice leads to the screen with the daily
 * tasks.
 */
function notifyOfTask(service: Service, player: Account) {
  const today = dateInTurkey(Date.now());
  if (player.taskOn === today) return;
  const chats = [...service.state.threads.values()].filter(
    ({ id, messages }) =>
      id.startsWith('c:') && messages.some(({ from, at }) => from === player.id && dateInTurkey(at) === today),
  );
  if (chats.length < PEOPLE_TO_WRITE_TO) return;
  player.taskOn = today;
  const body = `Bugün ${PEOPLE_TO_WRITE_TO} kişiye yazdın, ödülün hazır 🎁`;
  notifyPlayer(service, player, { kind: 'task', title: 'Günlük görevler', body, screen: TASKS_SCREEN });
}

/** Marks the notices about a chat as read, because its reader has seen what they report. */
export function markChatNoticesRead({ state }: Service, player: Account, threadId: string) {
  for (const notice of state.notices.get(player.id) ?? []) if (notice.refId === threadId) notice.read = true;
}

export function noticeRoutes(app: FastifyInstance, service: Service) {
  const { accounts, notices } = service.state;

  app.get(
    '/v1/notifications',
    requireSignIn(service, (player) => ({
      notifications: (notices.get(player.id) ?? []).flatMap((notice) => {
        const actor = accounts.get(notice.actorId ?? '');
        if (actor && hasBlockBetween(player, actor)) return [];
        return { ...notice, actorAvatar: actor ? avatarUrlOf(actor) : '' };
      }),
    })),
  );

  app.post(
    '/v1/notifications/read',
    requireSignIn(service, (player, request) => {
      const { ids, all } = bodyFields(request.body);
      const readIds = new Set<unknown>(Array.isArray(ids) ? ids : []);
      const ownNotices = notices.get(player.id) ?? [];
      markRead(service, player, all === true ? ownNotices : ownNotices.filter(({ id }) => readIds.has(id)));
      service.changed();
      return {};
    }),
  );

  app.post(
    '/v1/notifications/clear',
    requireSignIn(service, (player) => {
      markRead(service, player, notices.get(player.id) ?? []);
      notices.delete(player.id);
      service.changed();
      return {};
    }),
  );
}
