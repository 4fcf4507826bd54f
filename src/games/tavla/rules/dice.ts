import type { Rng } from '../../random';

/** State of the dice generator: four unsigned 32-bit integers. It reveals every later throw. */
export type DiceSeed = [number, number, number, number];

export interface Opening {
  /** Seat 0's die, then seat 1's. */
  dice: [number, number];
  /** Number of ties thrown before these dice. */
  ties: number;
}

const MOST_TIES = 200;
const WARM_UP = 15;

/** One step of the Small Fast Counter generator. */
function next([a, b, c, d]: DiceSeed): { output: number; seed: DiceSeed } {
  const output = (a + b + d) >>> 0;
  const turned = (c << 21) | (c >>> 11);
  return {
    output,
    seed: [(b ^ (b >>> 9)) >>> 0, (c + (c << 3)) >>> 0, (turned + output) >>> 0, (d + 1) >>> 0],
  };
}

/** Seeds the dice of a round. A match uses no other randomness from outside. */
export function newSeed(rng: Rng): DiceSeed {
  const word = () => Math.floor(rng() * 2 ** 32) >>> 0;
  let seed: DiceSeed = [word(), word(), word(), word()];
  for (let i = 0; i < WARM_UP; i++) seed = next(seed).seed;
  return seed;
}

export function rollDie(before: DiceSeed): { die: number; seed: DiceSeed } {
  const { output, seed } = next(before);
  return { die: 1 + Math.floor((output * 6) / 2 ** 32), seed };
}

export function rollTwo(before: DiceSeed): { dice: [number, number]; seed: DiceSeed } {
  const first = rollDie(before);
  const second = rollDie(first.seed);
  return { dice: [first.die, second.die], seed: second.seed };
}

/** Throws one die per seat until they differ; the larger one starts. A forced starter gets the larger die. */
export function rollOpening(before: DiceSeed, forced?: number) {
  let { dice, seed } = rollTwo(before);
  let ties = 0;
  while (dice[0] === dice[1]) {
    ties++;
    if (ties === MOST_TIES) dice = [2, 1];
    else ({ dice, seed } = rollTwo(seed));
  }
  const thrown = dice[0] > dice[1] ? 0 : 1;
  const starter = forced === 0 || forced === 1 ? forced : thrown;
  const opening: Opening = { dice: starter === thrown ? dice : [dice[1], dice[0]], ties };
  return { opening, starter, seed };
}
