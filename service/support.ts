import type { FastifyInstance } from 'fastify';
import { requireSignIn } from './accounts';
import { type Chats, SUPPORT_HISTORY_LIMIT, SUPPORT_ID } from './chats';
import { fields, limitedText } from './input';
import { refuse } from './refusal';
import type { Service } from './service';

const OPEN_TICKETS = 3;
const FIRST_TICKET = 1000;

export function supportRoutes(app: FastifyInstance, service: Service, chats: Chats) {
  const { state, settings } = service;

  app.get(
    '/v1/support/tickets',
    requireSignIn(service, (player) => ({
      tickets: state.tickets.filter((one) => one.playerId === player.id).reverse(),
    })),
  );
  app.post(
    '/v1/support/tickets',
    requireSignIn(service, (player, request) => {
      const given = fields(request.body);
      const title = limitedText(given.title, 120) || refuse(422, 'title_required');
      const body = limitedText(given.body, 4000) || refuse(422, 'body_required');
      const open = state.tickets.filter((one) => one.playerId === player.id && one.status === 'open');
      if (open.length >= OPEN_TICKETS) refuse(409, 'too_many_open');
      const about = { title, body, category: limitedText(given.category, 20), urgency: limitedText(given.urgency, 20) };
      const createdAt = new Date().toISOString();
      const status = settings.supportDesk ? ('answered' as const) : ('open' as const);
      // A short number, because players read it out to the support desk.
      const id = String(Math.max(FIRST_TICKET, ...state.tickets.map((one) => Number(one.id) || 0)) + 1);
      const ticket = { id, playerId: player.id, status, createdAt, ...about };
      state.tickets.push(ticket);
      const mine = state.tickets.filter((one) => one.playerId === player.id);
      if (mine.length > SUPPORT_HISTORY_LIMIT) state.tickets.splice(state.tickets.indexOf(mine[0]), 1);

      const thread = chats.open(player, SUPPORT_ID);
      chats.add(thread, player.id, { text: `${title}\n\n${body}`, type: 'text' });
      if (settings.supportDesk) {
        const text = `Merhaba ${player.name}! “${title}” başlıklı talebini aldık ve inceliyoruz. Eklemek istediğin bir şey varsa buraya yazabilirsin.`;
        chats.add(thread, SUPPORT_ID, { text, type: 'text' });
      }
      return { ticket };
    }),
  );

  // Nobody reads these logs on a development service. The phone only needs to get rid of them.
  app.post('/v1/client-log', () => ({}));
}
