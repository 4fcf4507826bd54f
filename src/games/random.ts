/** A source of chance: each call gives the next number in [0, 1). */
export type Rng = () => number;

/** Mulberry32: the same seed deals the same match again, on every phone and in the service. */
export function seededRng(seed: number): Rng {
  let state = seed >>> 0;
  return () => {
    state = (state + 0x6d2b79f5) >>> 0;
    let t = Math.imul(state ^ (state >>> 15), state | 1);
    t ^= t + Math.imul(t ^ (t >>> 7), t | 61);
    return ((t ^ (t >>> 14)) >>> 0) / 4294967296;
  };
}

/**
 * The chance of one hand on a phone, and with 0 that of the match as a whole. Whatever the phone has kept of a match that the
 * service has named, its second deal is the first one again.
 */
export const handRng = (playId: number | undefined, round: number, chance: Rng = Math.random): Rng =>
  playId ? seededRng(playId + round) : chance;

/** A shuffled copy; a list of n elements takes n − 1 numbers from `rng`. */
export function shuffleWith<T>(list: readonly T[], rng: Rng): T[] {
  const shuffled = [...list];
  for (let i = shuffled.length - 1; i > 0; i--) {
    const j = Math.floor(rng() * (i + 1));
    [shuffled[i], shuffled[j]] = [shuffled[j], shuffled[i]];
  }
  return shuffled;
}
