import { API_HOST } from './buildConfig';
import { defaultAvatarPath } from './defaultAvatarPath';

const PICTURE_HOST = (process.env.EXPO_PUBLIC_PICTURE_BASE || API_HOST).replace(/\/+$/, '');
/** Host of an external avatar service. Its generated faces are replaced with the app's own. Empty if there is none. */
const OUTSIDE_AVATAR_HOST = process.env.EXPO_PUBLIC_OUTSIDE_AVATAR_HOST ?? '';

// Avatar addresses in the records of players without a photo. The app shows its own pictures instead of loading them.
export const DEFAULT_AVATAR_URL_F = `${PICTURE_HOST}/uploads/avatars/default-f.png`;
export const DEFAULT_AVATAR_URL_M = `${PICTURE_HOST}/uploads/avatars/default-m.png`;

const DEFAULT_ENDINGS = ['default.png', 'default-f.png', 'default-m.png'].map((file) => `/uploads/avatars/${file}`);

export type AvatarAddress = string | null | undefined;
export const trimAvatarAddress = (address: AvatarAddress) => (address ?? '').trim();

/** The suffix of a default picture's address that selects a face, so players without a photo don't all look alike. */
const FACE_SUFFIX = /#face(\d)$/;

export const avatarFaceNumberOf = (address: AvatarAddress): number =>
  Number(FACE_SUFFIX.exec(trimAvatarAddress(address))?.[1] ?? 0);

/** Whether an address means "no photo". */
export function isPlaceholderAvatar(address: AvatarAddress): boolean {
  const trimmed = trimAvatarAddress(address).replace(FACE_SUFFIX, '');
  return (
    trimmed === '' ||
    trimmed === DEFAULT_AVATAR_URL_F ||
    trimmed === DEFAULT_AVATAR_URL_M ||
    DEFAULT_ENDINGS.some((ending) => trimmed.endsWith(ending)) ||
    (OUTSIDE_AVATAR_HOST !== '' && trimmed.includes(OUTSIDE_AVATAR_HOST))
  );
}

export interface AvatarOwner {
  id?: string | null;
  avatarUrl?: string | null;
  gender?: string | null;
}

/** Returns the address for a player's record: that of the photo, or of a default picture if there is none. */
export function resolveAvatarUrl(from?: string | AvatarOwner | null): string {
  const { id, avatarUrl, gender }: AvatarOwner = typeof from === 'string' ? { avatarUrl: from } : (from ?? {});
  const trimmed = trimAvatarAddress(avatarUrl);
  if (!isPlaceholderAvatar(trimmed) || FACE_SUFFIX.test(trimmed)) return trimmed;
  const isMan = trimmed.includes('default-m') || (gender === 'M' && !trimmed.includes('default-f'));
  return PICTURE_HOST + defaultAvatarPath(id ?? '', isMan);
}
