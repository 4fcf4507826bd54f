import { foldSearch } from './turkish';

const KEEPS_PROGRESS = 'Misafir hesabındaki çip ve seviyen korunur.';

export const GUEST_GATE_TITLE = 'Misafir hesabı';
export const GUEST_PURCHASE_TEXT = `Satın almak için Google ya da Facebook ile giriş yap. ${KEEPS_PROGRESS}`;
export const GUEST_GIFT_TEXT = `Hediye göndermek için Google ya da Facebook ile giriş yap. ${KEEPS_PROGRESS}`;
export const GUEST_MESSAGE_TEXT = `Mesaj göndermek için Google ya da Facebook ile giriş yap. ${KEEPS_PROGRESS}`;
export const GUEST_CALL_TEXT = `Arama yapmak için Google ya da Facebook ile giriş yap. ${KEEPS_PROGRESS}`;
export const GUEST_FOLLOW_TEXT = `Oyuncuları takip etmek için Google ya da Facebook ile giriş yap. ${KEEPS_PROGRESS}`;
export const GUEST_DISCOVER_TEXT = `Keşfet'te yeni insanlarla tanışmak için Google ya da Facebook ile giriş yap. ${KEEPS_PROGRESS}`;

/** Guests play, but other players don't meet them in lists. */
export function isListedPlayer(user: { isGuest?: boolean }): boolean {
  return !user.isGuest;
}

/** Names that only guests have, so that nobody takes a member for one. */
export const isGuestName = (name: string): boolean => foldSearch(name).startsWith('misafir');

/** Cyrillic and Greek letters that look like ours. */
const TWINS: Record<string, string> = { a: 'аα', e: 'еε', k: 'кκ', p: 'рρ', s: 'ѕ', t: 'тτ', v: 'ν' };
const DESK_NAME = new RegExp([...'pavradestek'].map((letter) => `[${letter}${TWINS[letter] ?? ''}]`).join('[^a-z]*'));

/** Players trust the desk with what they tell nobody else. A name that looks like the desk's is taken for it. */
export const isDeskName = (name: string): boolean => DESK_NAME.test(foldSearch(name));

/** The support account and its chat: the one peer that a guest may write to. */
export function isSupportPeer(id: string): boolean {
  return id === 'staff:support' || id === 'a:staff';
}
