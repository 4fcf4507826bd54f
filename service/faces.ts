import { drawnFacePath } from '../src/core/drawnFace';
import type { Rng } from '../src/games/random';
import type { Account } from './state';

/** As many drawn faces of each sex lie ready: "f0.webp" to "m23.webp". */
const FACES = 24;
/** The app draws these for players without a photo (src/ui/avatarSource.ts). */
const WITHOUT_PHOTO = { f: [6, 8, 9, 12, 15, 20, 22], m: [0, 4, 8, 10, 13, 20, 22] };

/** The faces of those who have a photo. */
export const facesOf = (woman: boolean) =>
  [...new Array(FACES).keys()].filter((face) => !WITHOUT_PHOTO[woman ? 'f' : 'm'].includes(face));

export const portraitOf = (woman: boolean, face: number) => `/media/${woman ? 'f' : 'm'}${face}.webp`;

/** Those with grey hair. */
const GREY = ['f5', 'f17', 'f23', 'm5', 'm11', 'm17', 'm23'].map((face) => `/media/${face}.webp`);

/** Whoever shows no photo has a drawn face, and those are young. */
export const ageOf = (photo: string, rng: Rng) =>
  GREY.includes(photo) ? 52 + Math.floor(rng() * 16) : 21 + Math.floor(rng() * 26);

/** What others see of somebody: their photo, or the drawn face that stands for it. */
export const faceOf = ({ id, gender, avatarUrl }: Account) => avatarUrl || drawnFacePath(id, gender === 'M');
