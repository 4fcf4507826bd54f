import type { PhoneConnection } from './attendance';
import type { Service } from './service';
import type { Account, MissedMatchEnd } from './state';

const KEPT_MS = 24 * 3_600_000;

/** Stores messages for a player who returns to a table where their match is over. The next match replaces them. */
export function saveMatchEnd(service: Service, playerId: string, word: Omit<MissedMatchEnd, 'at'>) {
  const { lastWords } = service.state;
  const now = Date.now();
  for (const [id, { at }] of lastWords) if (now - at > KEPT_MS) lastWords.delete(id);
  lastWords.set(playerId, { ...word, at: now });
  service.changed();
}

const sent = new WeakMap<PhoneConnection, MissedMatchEnd>();

/**
 * Sends a player the stored end of their match. Returns false if there is nothing to send for this table. `isBack` is
 * for players who haven't seen the end. A phone that nobody is looking at (`aside`) doesn't need it if the player has
 * seen it on another one.
 */
export function sendMatchEnd(
  service: Service,
  player: Account,
  tableId: string,
  phone: PhoneConnection,
  { isBack = false, aside = false } = {},
): boolean {
  const word = service.state.lastWords.get(player.id);
  if (isBack && service.settings.plain) return false;
  if (word?.tableId !== tableId || (aside && word.isSeen)) return false;
  sent.set(phone, word);
  if (isBack && word.view) phone.send({ type: 'og_view', view: word.view, events: [] });
  for (const message of word.messages) {
    // The player may have won and spent many chips since.
    phone.send({ ...message, ...('chips' in message && { chips: player.chips }) });
  }
  return true;
}

/**
 * Notes that a phone has closed the connection itself after receiving the end of a match. If the app was killed
 * instead, the player may have missed it.
 */
export function noteClosed(service: Service, phone: PhoneConnection) {
  const word = sent.get(phone);
  if (!word) return;
  word.isSeen = true;
  service.changed();
}
