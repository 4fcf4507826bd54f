import type { FastifyInstance } from 'fastify';
import { REPORT_CATEGORIES, REPORT_CONTEXTS } from '../src/core/reportReasons';
import { signedIn } from './accounts';
import { threadBetween } from './chats';
import { fields, isOneOf, textOf } from './input';
import type { Media } from './media';
import { findPlayer } from './players';
import { refuse } from './refusal';
import type { Service } from './service';
import { saidAt } from './tableChat';

const DAY = 24 * 3_600_000;
const REPORTS_A_DAY = 20;
const KEPT_LINES = 20;
/** By then somebody has looked into it, and what a deleted account has said and shown must be gone for good. */
const KEPT_MS = 30 * DAY;
const CATEGORIES = REPORT_CATEGORIES.map(({ id }) => id);

/** What players tell of each other, with what it takes to judge it. */
export function reportRoutes(app: FastifyInstance, service: Service, media: Media) {
  const { state } = service;

  async function forgetOld() {
    const old = state.reports.filter(({ at }) => Date.now() - at > KEPT_MS);
    state.reports = state.reports.filter((one) => !old.includes(one));
    for (const { about } of old) {
      const player = state.accounts.get(about);
      if (player) await media.clean(player);
    }
  }

  app.post(
    '/v1/users/:id/report',
    signedIn(service, async (player, request) => {
      const { id } = request.params as { id: string };
      const { category, context, note, ref: given } = fields(request.body);
      const ref = textOf(given, 200);
      // Bots look like players to those who report them.
      const avatarUrl = id.startsWith('bot') ? '' : findPlayer(service, id).avatarUrl;
      if (!isOneOf(category, CATEGORIES) || !isOneOf(context, REPORT_CONTEXTS)) return refuse(422, 'report_invalid');
      const today = state.reports.filter((one) => one.from === player.id && Date.now() - one.at < DAY);
      if (today.length >= REPORTS_A_DAY) refuse(429, 'too_many_reports');
      const table = context === 'table' && state.tables.get(ref);
      const written = threadBetween(state, player.id, id)?.messages.filter(({ from }) => from === id) ?? [];
      const lines = table ? saidAt(table, id) : written;
      // The words would go with the table, or with the account.
      const said = lines.filter((line, place) => line.id === ref || place >= lines.length - KEPT_LINES);
      state.reports.push({
        from: player.id,
        about: id,
        category,
        context,
        note: textOf(note, 1000),
        ref,
        said: said.map(({ text }) => text),
        avatarUrl,
        at: Date.now(),
      });
      service.changed();
      await forgetOld();
      return { ok: true };
    }),
  );
}
