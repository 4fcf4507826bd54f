import type { Phone } from './attendance';
import type { Service } from './service';
import type { Account, LastWord } from './state';

const KEPT_MS = 24 * 3_600_000;

/** What a player will hear who comes back to a table where they have no match any more. The next match replaces it. */
export function keepWord(service: Service, playerId: string, word: Omit<LastWord, 'at'>) {
  const { lastWords } = service.state;
  const now = Date.now();
  for (const [id, { at }] of lastWords) if (now - at > KEPT_MS) lastWords.delete(id);
  lastWords.set(playerId, { ...word, at: now });
  service.changed();
}

const told = new WeakMap<Phone, LastWord>();

/**
 * False when the table has nothing to say to this player. `isBack` is for those who have not seen the end. A phone that only
 * asks `aside` need not hear what the player has seen on another one.
 */
export function tellWord(
  service: Service,
  player: Account,
  tableId: string,
  phone: Phone,
  { isBack = false, aside = false } = {},
): boolean {
  const word = service.state.lastWords.get(player.id);
  if (isBack && service.settings.plain) return false;
  if (word?.tableId !== tableId || (aside && word.isSeen)) return false;
  told.set(phone, word);
  if (isBack && word.view) phone.send({ type: 'og_view', view: word.view, events: [] });
  for (const message of word.messages) {
    // Much may have been won and spent since.
    phone.send({ ...message, ...('chips' in message && { chips: player.chips }) });
  }
  return true;
}

/** This phone has closed its connection by itself. One that was killed leaves its player without the news. */
export function noteClosed(service: Service, phone: Phone) {
  const word = told.get(phone);
  if (!word) return;
  word.isSeen = true;
  service.changed();
}
