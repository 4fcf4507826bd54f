/*
 * Handles a player's request to delete their account. The route checks the confirmation and the
 * optional reason, then `erase` takes the player out of their table and call, ends their sessions,
 * and clears shared state of entries that point to them. After that, it overwrites the account in
 * place and removes the collected pictures from the media store.
 */
import type { FastifyInstance } from 'fastify';
import { DELETION_REASONS } from '../src/settings/deletionReasons';
import { endSessions, requireSignIn } from './accounts';
import type { PrivateCalls } from './calls';
import { bodyFields, isOneOf } from './input';
import { type MediaStore, threadPictures } from './media';
import { newAccount } from './players';
import { refuse } from './refusal';
import type { Service } from './service';
import type { Account } from './state';
import type { Tables } from './tables';

const REASON_IDS = DELETION_REASONS.map(({ id }) => id);

/**
 * Deletes accounts. An anonymous account with the same id remains, because purchase receipts refer to it. Reports about
 * the player remain until they expire.
 */
export function deletionRoutes(
  app: FastifyInstance,
  service: Service,
  media: MediaStore,
  tables: Tables,
  calls: PrivateCalls,
) {
  const { state } = service;

  // Nothing here waits until the pictures are removed, so no other request sees a half-deleted
  // player. If that removal fails, the request fails, too, but the account is already anonymous.
  async function erase(player: Account) {
    const table = tables.of(player.id);
    if (table) tables.leave(player, table.id, true);
    const call = calls.callOf(player);
    if (call) calls.hangUp(player, call.id);
    endSessions(service, player);

    // Collect the paths now, because `Object.assign` below resets these fields.
    const { avatarUrl, photos, pending, uploads } = player;
    const pictures = [avatarUrl, ...photos, ...pending.map(({ path }) => path), ...uploads];
    // A chat disappears for its other members, too. A `Map` allows deleting the current entry
    // during the loop.
    for (const [id, thread] of state.threads) {
      if (!thread.members.includes(player.id)) continue;
      pictures.push(...threadPictures(thread));
      state.threads.delete(id);
    }
    for (const byPlayer of [state.notices, state.lastWords, state.lastResults]) byPlayer.delete(player.id);
    state.tickets = state.tickets.filter(({ playerId }) => playerId !== player.id);
    // Entries without an id, such as a notice that has no actor, are kept.
    const isOther = (id?: string) => id !== player.id;
    for (const [id, list] of state.notices) {
      const remaining = list.filter(({ actorId }) => isOther(actorId));
      state.notices.set(id, remaining);
    }
    for (const one of state.tables.values()) one.chat = one.chat.filter(({ userId }) => isOther(userId));
    for (const account of state.accounts.values()) {
      account.following = account.following.filter(isOther);
      account.blocked = account.blocked.filter(isOther);
      account.viewers = account.viewers.filter(({ id }) => isOther(id));
    }
    const { lastClick } = state;
    // The anonymous account keeps its id, so `turnOver` would still find it and pay it the prize.
    for (const field of ['holderId', 'lastWinnerId'] as const) {
      if (lastClick[field] === player.id) lastClick[field] = '';
    }
    const { id, createdAt } = player;
    Object.assign(player, newAccount({ id, createdAt, name: 'Silinmiş oyuncu', seenAt: 0, deleted: true, uploads }));
    service.changed();
    await media.remove(pictures);
  }

  app.post(
    '/v1/me/delete',
    requireSignIn(service, async (player, request) => {
      const { confirm, reason } = bodyFields(request.body);
      // Only a literal `true` confirms. The text "true" or the number 1 is refused.
      if (confirm !== true) refuse(422, 'confirm_required');
      if (reason !== undefined && !isOneOf(reason, REASON_IDS)) refuse(422, 'reason_invalid');
      await erase(player);
      return {};
    }),
  );
}
