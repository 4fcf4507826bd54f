import type { ImageSourcePropType } from 'react-native';
import { type Address, isPlaceholderAvatar, trimAddress } from './avatarAddress';

export {
  DEFAULT_AVATAR_URL,
  DEFAULT_AVATAR_URL_F,
  DEFAULT_AVATAR_URL_M,
  isPlaceholderAvatar,
  resolveAvatarUrl,
} from './avatarAddress';

export const DEFAULT_AVATAR_F: ImageSourcePropType = require('../assets/avatars/default-f.webp');
export const DEFAULT_AVATAR_M: ImageSourcePropType = require('../assets/avatars/default-m.webp');
export const DEFAULT_AVATAR = DEFAULT_AVATAR_F;

/** The picture to draw for a player. */
export function avatarSource(address: Address, gender?: string | null): ImageSourcePropType {
  const given = trimAddress(address);
  if (!isPlaceholderAvatar(given)) return { uri: given };
  if (given.includes('default-m')) return DEFAULT_AVATAR_M;
  if (given.includes('default-f')) return DEFAULT_AVATAR_F;
  return gender === 'M' ? DEFAULT_AVATAR_M : DEFAULT_AVATAR_F;
}
