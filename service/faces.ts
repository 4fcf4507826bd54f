import type { Rng } from '../src/games/random';

/** As many drawn faces of each sex lie ready: "f0.webp" to "m23.webp". */
export const FACES = 24;

export const portraitOf = (woman: boolean, face: number) => `/media/${woman ? 'f' : 'm'}${face}.webp`;

/** Every sixth face has grey hair. */
export const ageOf = (face: number, rng: Rng) =>
  face % 6 === 5 ? 52 + Math.floor(rng() * 16) : 21 + Math.floor(rng() * 26);
