import type { FastifyInstance } from 'fastify';
import { signedIn } from './accounts';
import { fields, textOf } from './input';
import { refuse } from './refusal';
import { newId } from './secrets';
import type { Service } from './service';

const OPEN_TICKETS = 3;

export function supportRoutes(app: FastifyInstance, service: Service) {
  const { tickets } = service.state;

  app.get(
    '/v1/support/tickets',
    signedIn(service, (player) => ({ tickets: tickets.filter((one) => one.playerId === player.id).reverse() })),
  );
  app.post(
    '/v1/support/tickets',
    signedIn(service, (player, request) => {
      const given = fields(request.body);
      const title = textOf(given.title, 120) || refuse(422, 'title_required');
      const body = textOf(given.body, 4000) || refuse(422, 'body_required');
      const open = tickets.filter((one) => one.playerId === player.id && one.status === 'open');
      if (open.length >= OPEN_TICKETS) refuse(409, 'too_many_open');
      const about = { title, body, category: textOf(given.category, 20), urgency: textOf(given.urgency, 20) };
      const createdAt = new Date().toISOString();
      const ticket = { id: newId('k'), playerId: player.id, status: 'open' as const, createdAt, ...about };
      tickets.push(ticket);
      service.changed();
      return { ticket };
    }),
  );

  // A development service has nobody who reads them; the phone only needs to get rid of them.
  app.post('/v1/client-log', () => ({}));
}
