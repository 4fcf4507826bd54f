import { API_HOST } from './buildConfig';
import { drawnFacePath } from './drawnFace';

const PICTURE_HOST = (process.env.EXPO_PUBLIC_PICTURE_BASE || API_HOST).replace(/\/+$/, '');
/** Players who came with a drawn face of an outside picture service get ours instead. Empty when there are none. */
const OUTSIDE_AVATAR_HOST = process.env.EXPO_PUBLIC_OUTSIDE_AVATAR_HOST ?? '';

// What records carry for a player without a photo. They are never loaded: the app brings the same pictures.
export const DEFAULT_AVATAR_URL_F = `${PICTURE_HOST}/uploads/avatars/default-f.png`;
export const DEFAULT_AVATAR_URL_M = `${PICTURE_HOST}/uploads/avatars/default-m.png`;

const DEFAULT_ENDINGS = ['default.png', 'default-f.png', 'default-m.png'].map((file) => `/uploads/avatars/${file}`);

export type Address = string | null | undefined;
export const trimAddress = (address: Address) => (address ?? '').trim();

/** Behind the address of a default picture: which face it is, so that two players without a photo are no twins. */
const FACE = /#face(\d)$/;

export const drawnFace = (address: Address): number => Number(FACE.exec(trimAddress(address))?.[1] ?? 0);

/** Whether an address stands for "no photo". */
export function isPlaceholderAvatar(address: Address): boolean {
  const given = trimAddress(address).replace(FACE, '');
  return (
    given === '' ||
    given === DEFAULT_AVATAR_URL_F ||
    given === DEFAULT_AVATAR_URL_M ||
    DEFAULT_ENDINGS.some((ending) => given.endsWith(ending)) ||
    (OUTSIDE_AVATAR_HOST !== '' && given.includes(OUTSIDE_AVATAR_HOST))
  );
}

export interface Pictured {
  id?: string | null;
  avatarUrl?: string | null;
  gender?: string | null;
}

/** The address that a record keeps: a photo's own, else that of a default picture. */
export function resolveAvatarUrl(from?: string | Pictured | null): string {
  const { id, avatarUrl, gender }: Pictured = typeof from === 'string' ? { avatarUrl: from } : (from ?? {});
  const given = trimAddress(avatarUrl);
  if (!isPlaceholderAvatar(given) || FACE.test(given)) return given;
  const isMan = given.includes('default-m') || (gender === 'M' && !given.includes('default-f'));
  return PICTURE_HOST + drawnFacePath(id ?? '', isMan);
}
