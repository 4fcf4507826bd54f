/*
 * Turns a player's address into an image source. A real address becomes a `uri`; a placeholder
 * selects one of the bundled faces, by the gender and the face number that the address carries.
 */
import type { ImageSourcePropType } from 'react-native';
import { type AvatarAddress, avatarFaceNumberOf, isPlaceholderAvatar, trimAvatarAddress } from '../core/avatarAddress';

export const DEFAULT_AVATAR_F: ImageSourcePropType = require('../assets/avatars/default-f.webp');
export const DEFAULT_AVATAR_M: ImageSourcePropType = require('../assets/avatars/default-m.webp');
export const DEFAULT_AVATAR = DEFAULT_AVATAR_F;

/**
 * The face number is an index into this list, so a new order would give players other faces.
 */
const WOMEN: ImageSourcePropType[] = [
  DEFAULT_AVATAR_F,
  require('../assets/avatars/f6.webp'),
  require('../assets/avatars/f8.webp'),
  require('../assets/avatars/f9.webp'),
  require('../assets/avatars/f12.webp'),
  require('../assets/avatars/f15.webp'),
  require('../assets/avatars/f20.webp'),
  require('../assets/avatars/f22.webp'),
];
const MEN: ImageSourcePropType[] = [
  DEFAULT_AVATAR_M,
  require('../assets/avatars/m0.webp'),
  require('../assets/avatars/m4.webp'),
  require('../assets/avatars/m8.webp'),
  require('../assets/avatars/m10.webp'),
  require('../assets/avatars/m13.webp'),
  require('../assets/avatars/m20.webp'),
  require('../assets/avatars/m22.webp'),
];

/** Returns the picture to show for a player. */
export function avatarSource(address: AvatarAddress, gender?: string | null): ImageSourcePropType {
  const trimmedAddress = trimAvatarAddress(address);
  if (!isPlaceholderAvatar(trimmedAddress)) return { uri: trimmedAddress };
  // A default's name in the address outweighs `gender`: with `default-f`, even 'M' gets a woman's
  // picture. Without either name, anything but 'M' does too.
  const isMan = trimmedAddress.includes('default-m') || (gender === 'M' && !trimmedAddress.includes('default-f'));
  // A number beyond the list finds nothing and falls back to the default.
  return (isMan ? MEN : WOMEN)[avatarFaceNumberOf(trimmedAddress)] ?? DEFAULT_AVATAR;
}
