import type { PhoneConnection } from './attendance';
import type { Service } from './service';
import type { Account, MissedMatchEnd } from './state';

const KEPT_MS = 24 * 3_600_000;

/**
 * Stores the messages that tell a player how their match ended, so that they can also be sent when the player returns
 * later.
 */
export function saveMissedMatchEnd(service: Service, playerId: string, matchEnd: Omit<MissedMatchEnd, 'at'>) {
  const { lastWords } = service.state;
  const now = Date.now();
  for (const [id, { at }] of lastWords) if (now - at > KEPT_MS) lastWords.delete(id);
  lastWords.set(playerId, { ...matchEnd, at: now });
  service.changed();
}

const sentEnds = new WeakMap<PhoneConnection, MissedMatchEnd>();

/**
 * Sends a player the stored end of their match at this table. Returns false if it sends nothing. With `isBack`, also
 * sends the last view of the table, because the player has only now returned to it. With `aside`, sends nothing if the
 * player has probably seen the end already.
 */
export function sendMatchEndToPlayer(
  service: Service,
  player: Account,
  tableId: string,
  phone: PhoneConnection,
  { isBack = false, aside = false } = {},
): boolean {
  const matchEnd = service.state.lastWords.get(player.id);
  if (isBack && service.settings.plain) return false;
  if (matchEnd?.tableId !== tableId || (aside && matchEnd.isSeen)) return false;
  sentEnds.set(phone, matchEnd);
  if (isBack && matchEnd.view) phone.send({ type: 'og_view', view: matchEnd.view, events: [] });
  for (const message of matchEnd.messages) {
    // Send the current number of chips, because the player may have won or spent some since.
    phone.send({ ...message, ...('chips' in message && { chips: player.chips }) });
  }
  return true;
}

/**
 * Call this when a connection was closed properly. If the phone had received the end of a match, notes that the player
 * has seen it. If the connection dropped instead, the player may have missed the end.
 */
export function markMatchEndSeen(service: Service, phone: PhoneConnection) {
  const matchEnd = sentEnds.get(phone);
  if (!matchEnd) return;
  matchEnd.isSeen = true;
  service.changed();
}
