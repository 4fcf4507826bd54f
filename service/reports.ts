import type { FastifyInstance } from 'fastify';
import { REPORT_CATEGORIES, REPORT_CONTEXTS } from '../src/core/reportReasons';
import { requireSignIn } from './accounts';
import { threadBetween } from './chats';
import { bodyFields, isOneOf, limitedText } from './input';
import type { MediaStore } from './media';
import { findPlayerOrRefuse } from './players';
import { refuse } from './refusal';
import type { Service } from './service';
import type { PlayerReport } from './state';
import { messagesBy, strokesBy } from './tableChat';

const DAY = 24 * 3_600_000;
const MAX_REPORTS_PER_DAY = 20;
const MAX_COPIED_MESSAGES = 20;
/**
 * How long reports are stored. That's enough time to review them. They can't stay forever, because they contain
 * messages and pictures of players who may have deleted their accounts since.
 */
const KEPT_MS = 30 * DAY;
const POLL_MS = 3_600_000;
const CATEGORIES = REPORT_CATEGORIES.map(({ id }) => id);

/** Lets players report each other, and stores what is needed to judge the report. */
export function reportRoutes(app: FastifyInstance, service: Service, media: MediaStore) {
  const { state } = service;

  async function deleteExpired() {
    const isExpired = ({ at }: PlayerReport) => !(Date.now() - at <= KEPT_MS);
    const reportedIds = new Set(state.reports.filter(isExpired).map(({ about }) => about));
    if (reportedIds.size === 0) return;
    state.reports = state.reports.filter((one) => !isExpired(one));
    service.changed();
    for (const id of reportedIds) {
      const player = state.accounts.get(id);
      if (player) await media.clean(player);
    }
  }
  app.addHook('onReady', deleteExpired);
  const timer = setInterval(deleteExpired, POLL_MS);
  app.addHook('onClose', async () => clearInterval(timer));

  app.post(
    '/v1/users/:id/report',
    requireSignIn(service, (player, request) => {
      const { id } = request.params as { id: string };
      const { category, context, note, ref: rawRef } = bodyFields(request.body);
      const ref = limitedText(rawRef, 200);
      // A bot has no account, so a report about one contains no profile.
      const reportedPlayer = id.startsWith('bot') ? null : findPlayerOrRefuse(service, id);
      if (!isOneOf(category, CATEGORIES) || !isOneOf(context, REPORT_CONTEXTS)) return refuse(422, 'report_invalid');
      const today = state.reports.filter((one) => one.from === player.id && Date.now() - one.at < DAY);
      if (today.length >= MAX_REPORTS_PER_DAY) refuse(429, 'too_many_reports');
      // `ref` may be the id of a table, or of a message in a table's chat.
      const table = [...state.tables.values()].find(
        (one) => one.id === ref || one.chat.some((line) => line.id === ref),
      );
      const chatMessages = threadBetween(state, player.id, id)?.messages.filter(({ from }) => from === id) ?? [];
      const messages = table ? messagesBy(table, id) : chatMessages;
      // Copy the reported message and the latest ones, because they're deleted with the table or the account.
      const copiedMessages = messages.filter(
        (line, index) => line.id === ref || index >= messages.length - MAX_COPIED_MESSAGES,
      );
      state.reports.push({
        from: player.id,
        about: id,
        category,
        context,
        note: limitedText(note, 1000),
        ref,
        said: copiedMessages.map(({ text }) => text),
        drawing: table && strokesBy(table, id),
        tableName: table?.name,
        name: reportedPlayer?.name,
        city: reportedPlayer?.city,
        bio: reportedPlayer?.bio,
        avatarUrl: reportedPlayer?.avatarUrl,
        photos: reportedPlayer?.photos.slice(),
        at: Date.now(),
      });
      service.changed();
      return { ok: true };
    }),
  );
}
