import { defaultAvatarPath } from '../src/core/defaultAvatarPath';
import type { Rng } from '../src/games/random';
import type { Account } from './state';

/** Number of drawn faces per gender: "f0.webp" to "m23.webp". */
const FACE_COUNT = 24;
/** Faces that the app shows for players without a photo (src/ui/avatarSource.ts). */
const WITHOUT_PHOTO = { f: [6, 8, 9, 12, 15, 20, 22], m: [0, 4, 8, 10, 13, 20, 22] };

/** Returns the faces that serve as players' photos. */
export const getFacePhotoNumbers = (isWoman: boolean) =>
  [...new Array(FACE_COUNT).keys()].filter((face) => !WITHOUT_PHOTO[isWoman ? 'f' : 'm'].includes(face));

export const facePhotoPath = (isWoman: boolean, face: number) => `/media/${isWoman ? 'f' : 'm'}${face}.webp`;

/** Photos of people with grey hair. */
const GREY_HAIRED = ['f5', 'f17', 'f23', 'm5', 'm11', 'm17', 'm23'].map((face) => `/media/${face}.webp`);

/** Returns a random age: above 50 for a photo with grey hair, and below 50 for any other photo or none. */
export const randomAgeForPhoto = (photo: string, rng: Rng) =>
  GREY_HAIRED.includes(photo) ? 52 + Math.floor(rng() * 16) : 21 + Math.floor(rng() * 26);

/** Returns the path of the player's photo or, if there is none, of a drawn face. */
export const avatarUrlOf = ({ id, gender, avatarUrl }: Account) => avatarUrl || defaultAvatarPath(id, gender === 'M');
