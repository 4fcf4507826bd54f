/*
 * Lets players list their support tickets and open new ones. A new ticket is checked first, then
 * stored in the shared state, and its text also goes into the player's private chat with support,
 * where the conversation continues. If the service has a support desk, an automatic reply follows
 * in the same chat.
 */
import type { FastifyInstance } from 'fastify';
import { requireSignIn } from './accounts';
import { type PrivateChats, SUPPORT_HISTORY_LIMIT, SUPPORT_ID } from './chats';
import { bodyFields, limitedText } from './input';
import { refuse } from './refusal';
import type { Service } from './service';

const MAX_OPEN_TICKETS = 3;
const FIRST_TICKET = 1000;

export function supportRoutes(app: FastifyInstance, service: Service, chats: PrivateChats) {
  const { state, settings } = service;

  // `filter` makes a new array, so `reverse` puts the newest ticket first without disturbing the
  // order of the stored ones.
  app.get(
    '/v1/support/tickets',
    requireSignIn(service, (player) => ({
      tickets: state.tickets.filter((one) => one.playerId === player.id).reverse(),
    })),
  );
  app.post(
    '/v1/support/tickets',
    requireSignIn(service, (player, request) => {
      const input = bodyFields(request.body);
      // Each refusal comes before the first change to the state, so a refused request leaves
      // neither a ticket nor a chat message. The code below relies on `refuse` not returning.
      const title = limitedText(input.title, 120) || refuse(422, 'title_required');
      const body = limitedText(input.body, 4000) || refuse(422, 'body_required');
      const openTickets = state.tickets.filter((one) => one.playerId === player.id && one.status === 'open');
      if (openTickets.length >= MAX_OPEN_TICKETS) refuse(409, 'too_many_open');
      const details = {
        title,
        body,
        category: limitedText(input.category, 20),
        urgency: limitedText(input.urgency, 20),
      };
      const createdAt = new Date().toISOString();
      // With a support desk a ticket starts as answered, so it doesn't count towards the limit of
      // open tickets above.
      const status = settings.supportDesk ? ('answered' as const) : ('open' as const);
      // A short number, because the app shows it to the player.
      const id = String(Math.max(FIRST_TICKET, ...state.tickets.map((one) => Number(one.id) || 0)) + 1);
      // The id is one above the highest among all players' tickets: after 1001 and 1005 comes
      // 1006. The very first is 1001, and an id that isn't a number counts as 0.
      const ticket = { id, playerId: player.id, status, createdAt, ...details };
      state.tickets.push(ticket);
      const ownTickets = state.tickets.filter((one) => one.playerId === player.id);
      // New tickets are pushed at the end, so the first of the player's own is the oldest.
      // Removing one is enough, because a request adds only one.
      if (ownTickets.length > SUPPORT_HISTORY_LIMIT) state.tickets.splice(state.tickets.indexOf(ownTickets[0]), 1);

      const thread = chats.open(player, SUPPORT_ID);
      // Must come before the automatic reply, so that the thread shows the request first.
      chats.add(thread, player.id, { text: `${title}\n\n${body}`, type: 'text' });
      if (settings.supportDesk) {
        const text = `Merhaba ${player.name}! “${title}” başlıklı talebini aldık ve inceliyoruz. Eklemek istediğin bir şey varsa buraya yazabilirsin.`;
        chats.add(thread, SUPPORT_ID, { text, type: 'text' });
      }
      return { ticket };
    }),
  );

  // Accepts logs and discards them, because nobody reads them on a development service. If it refused them, phones
  // would send the same logs again at each start.
  app.post('/v1/client-log', () => ({}));
}
