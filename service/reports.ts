import type { FastifyInstance } from 'fastify';
import { REPORT_CATEGORIES, REPORT_CONTEXTS } from '../src/core/reportReasons';
import { requireSignIn } from './accounts';
import { threadBetween } from './chats';
import { fields, isOneOf, limitedText } from './input';
import type { Media } from './media';
import { findPlayer } from './players';
import { refuse } from './refusal';
import type { Service } from './service';
import type { Report } from './state';
import { messagesBy, strokesBy } from './tableChat';

const DAY = 24 * 3_600_000;
const REPORTS_A_DAY = 20;
const KEPT_LINES = 20;
/**
 * How long reports are stored. By then somebody has reviewed them, and everything that a deleted account has said and
 * shown must be gone for good.
 */
const KEPT_MS = 30 * DAY;
const LOOK_MS = 3_600_000;
const CATEGORIES = REPORT_CATEGORIES.map(({ id }) => id);

/** Lets players report each other, and stores what is needed to judge the report. */
export function reportRoutes(app: FastifyInstance, service: Service, media: Media) {
  const { state } = service;

  async function forgetOld() {
    const isOld = ({ at }: Report) => !(Date.now() - at <= KEPT_MS);
    const reported = new Set(state.reports.filter(isOld).map(({ about }) => about));
    if (reported.size === 0) return;
    state.reports = state.reports.filter((one) => !isOld(one));
    service.changed();
    for (const id of reported) {
      const player = state.accounts.get(id);
      if (player) await media.clean(player);
    }
  }
  app.addHook('onReady', forgetOld);
  const forgetting = setInterval(forgetOld, LOOK_MS);
  app.addHook('onClose', async () => clearInterval(forgetting));

  app.post(
    '/v1/users/:id/report',
    requireSignIn(service, (player, request) => {
      const { id } = request.params as { id: string };
      const { category, context, note, ref: given } = fields(request.body);
      const ref = limitedText(given, 200);
      // Bots can be reported too, because players take them for people.
      const seen = id.startsWith('bot') ? null : findPlayer(service, id);
      if (!isOneOf(category, CATEGORIES) || !isOneOf(context, REPORT_CONTEXTS)) return refuse(422, 'report_invalid');
      const today = state.reports.filter((one) => one.from === player.id && Date.now() - one.at < DAY);
      if (today.length >= REPORTS_A_DAY) refuse(429, 'too_many_reports');
      // A message at a table is reported by its own id.
      const table = [...state.tables.values()].find(
        (one) => one.id === ref || one.chat.some((line) => line.id === ref),
      );
      const written = threadBetween(state, player.id, id)?.messages.filter(({ from }) => from === id) ?? [];
      const lines = table ? messagesBy(table, id) : written;
      // Copy the messages, because they're deleted with the table or the account.
      const said = lines.filter((line, index) => line.id === ref || index >= lines.length - KEPT_LINES);
      state.reports.push({
        from: player.id,
        about: id,
        category,
        context,
        note: limitedText(note, 1000),
        ref,
        said: said.map(({ text }) => text),
        drawing: table && strokesBy(table, id),
        tableName: table?.name,
        name: seen?.name,
        city: seen?.city,
        bio: seen?.bio,
        avatarUrl: seen?.avatarUrl,
        photos: seen?.photos.slice(),
        at: Date.now(),
      });
      service.changed();
      return { ok: true };
    }),
  );
}
