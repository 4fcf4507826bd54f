import { foldSearch } from './turkish';

const KEEPS_PROGRESS = 'Misafir hesabındaki çip ve seviyen korunur.';

export const GUEST_GATE_TITLE = 'Misafir hesabı';
export const GUEST_PURCHASE_TEXT = `Satın almak için Google ya da Facebook ile giriş yap. ${KEEPS_PROGRESS}`;
export const GUEST_GIFT_TEXT = `Hediye göndermek için Google ya da Facebook ile giriş yap. ${KEEPS_PROGRESS}`;
export const GUEST_MESSAGE_TEXT = `Mesaj göndermek için Google ya da Facebook ile giriş yap. ${KEEPS_PROGRESS}`;
export const GUEST_CALL_TEXT = `Arama yapmak için Google ya da Facebook ile giriş yap. ${KEEPS_PROGRESS}`;
export const GUEST_FOLLOW_TEXT = `Oyuncuları takip etmek için Google ya da Facebook ile giriş yap. ${KEEPS_PROGRESS}`;
export const GUEST_DISCOVER_TEXT = `Keşfet'te yeni insanlarla tanışmak için Google ya da Facebook ile giriş yap. ${KEEPS_PROGRESS}`;

/** Whether a player may appear in lists of people to meet. Guests can play but don't appear there. */
export function isListedPlayer(user: { isGuest?: boolean }): boolean {
  return !user.isGuest;
}

/** Whether a name looks like a guest's. Other players can't choose such a name, or they would be taken for guests. */
export const isGuestName = (name: string): boolean => foldSearch(name).startsWith('misafir');

/** Cyrillic and Greek letters that look like Latin ones. */
const LOOKALIKES: Record<string, string> = { a: 'аα', e: 'еε', k: 'кκ', p: 'рρ', s: 'ѕ', t: 'тτ', v: 'ν' };
const DESK_NAME = new RegExp(
  [...'pavradestek'].map((letter) => `[${letter}${LOOKALIKES[letter] ?? ''}]`).join('[^a-z]*'),
);

/**
 * Whether a name contains "Pavra Destek" or something that looks like it. Players tell the support desk things that
 * they tell nobody else.
 */
export const canPassForSupportName = (name: string): boolean => DESK_NAME.test(foldSearch(name));

/**
 * Whether an id belongs to the support account or its chat. That is the only private chat in which guests can write.
 */
export function isSupportPeer(id: string): boolean {
  return id === 'staff:support' || id === 'a:staff';
}
