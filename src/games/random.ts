/** A random source. Each call returns the next number in [0, 1). */
export type Rng = () => number;

/** Mulberry32. The same seed gives the same numbers on every phone and in the service. */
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
 * Returns the random source for one hand on a phone, or for the match as a whole if `round` is 0. If the service has
 * given the match an id, the same hand always gets the same deal, even if the phone couldn't save the match.
 */
export const handRng = (playId: number | undefined, round: number, fallback: Rng = Math.random): Rng =>
  playId ? seededRng(playId + round) : fallback;

/** Returns a shuffled copy of `list`. */
export function shuffleWith<T>(list: readonly T[], rng: Rng): T[] {
  const shuffled = [...list];
  for (let i = shuffled.length - 1; i > 0; i--) {
    const j = Math.floor(rng() * (i + 1));
    [shuffled[i], shuffled[j]] = [shuffled[j], shuffled[i]];
  }
  return shuffled;
}
