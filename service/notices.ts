import type { FastifyInstance } from 'fastify';
import { drawnFacePath } from '../src/core/drawnFace';
import { messagePreview } from '../src/core/messageText';
import { signedIn } from './accounts';
import { fields } from './input';
import { newId } from './secrets';
import type { Service } from './service';
import type { Account, Message, NoticeRecord, Thread } from './state';

const KEPT = 50;

interface News {
  kind: string;
  title: string;
  body: string;
  refId?: string;
  screen?: string;
  /** Whose picture stands beside it. */
  from?: Account;
}

export function notify(service: Service, to: Account, news: News) {
  if (to.resident) return;
  const notice: NoticeRecord = {
    id: newId('n'),
    title: news.title,
    body: news.body,
    createdAt: new Date().toISOString(),
    kind: news.kind,
    read: false,
    refId: news.refId ?? '',
    screen: news.screen ?? '',
    actorName: news.from?.name ?? '',
    // Whoever has no photo is known by the drawn face that stands for it, here as everywhere.
    actorAvatar: news.from ? news.from.avatarUrl || drawnFacePath(news.from.id, news.from.gender === 'M') : '',
    imageUrl: '',
  };
  const earlier = service.state.notices.get(to.id) ?? [];
  service.state.notices.set(to.id, [notice, ...earlier].slice(0, KEPT));
  service.changed();
}

/**
 * Messages stand in their chat. Only a gift is worth a notice as well, and what opens a chat that the other one doesn't have
 * on the list yet.
 */
export function notifyOfMessage(service: Service, { id, members, messages, hiddenAt }: Thread, sent: Message) {
  const { accounts } = service.state;
  const [from, to] = [sent.from, members.find((member) => member !== sent.from)!].map((one) => accounts.get(one));
  if (!from || !to || to.blocked.includes(from.id)) return;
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

/** Whoever reads a chat has seen what the notices of it tell. */
export function readNoticesOf({ state }: Service, player: Account, threadId: string) {
  for (const notice of state.notices.get(player.id) ?? []) if (notice.refId === threadId) notice.read = true;
}

export function noticeRoutes(app: FastifyInstance, service: Service) {
  const { notices } = service.state;

  app.get(
    '/v1/notifications',
    signedIn(service, (player) => ({ notifications: notices.get(player.id) ?? [] })),
  );

  app.post(
    '/v1/notifications/read',
    signedIn(service, (player, request) => {
      const { ids, all } = fields(request.body);
      const wanted = new Set(Array.isArray(ids) ? ids.map(String) : []);
      for (const notice of notices.get(player.id) ?? []) {
        if (all === true || wanted.has(notice.id)) notice.read = true;
      }
      service.changed();
      return {};
    }),
  );

  app.post(
    '/v1/notifications/clear',
    signedIn(service, (player) => {
      notices.delete(player.id);
      service.changed();
      return {};
    }),
  );
}
