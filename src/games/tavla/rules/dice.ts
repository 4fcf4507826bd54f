import type { Rng } from '../../random';

/**
 * State of the dice generator: four unsigned 32-bit integers. Whoever knows them can compute every later throw of the
 * round.
 */
export type DiceSeed = [number, number, number, number];

export interface OpeningDice {
  /** Seat 0's die, then seat 1's. */
  dice: [number, number];
  /** Number of ties thrown before these dice. */
  ties: number;
}

const MAX_TIES = 200;
const WARM_UP_STEPS = 15;

/** Runs one step of the sfc32 generator. */
function advance([a, b, c, d]: DiceSeed): { output: number; seed: DiceSeed } {
  const output = (a + b + d) >>> 0;
  const rotated = (c << 21) | (c >>> 11);
  return {
    output,
    seed: [(b ^ (b >>> 9)) >>> 0, (c + (c << 3)) >>> 0, (rotated + output) >>> 0, (d + 1) >>> 0],
  };
}

/** Returns a random seed for the dice of a round. Nothing else in a match depends on `rng`. */
export function newSeed(rng: Rng): DiceSeed {
  const randomUint32 = () => Math.floor(rng() * 2 ** 32) >>> 0;
  let seed: DiceSeed = [randomUint32(), randomUint32(), randomUint32(), randomUint32()];
  for (let i = 0; i < WARM_UP_STEPS; i++) seed = advance(seed).seed;
  return seed;
}

export function rollDie(before: DiceSeed): { die: number; seed: DiceSeed } {
  const { output, seed } = advance(before);
  return { die: 1 + Math.floor((output * 6) / 2 ** 32), seed };
}

export function rollTwo(before: DiceSeed): { dice: [number, number]; seed: DiceSeed } {
  const first = rollDie(before);
  const second = rollDie(first.seed);
  return { dice: [first.die, second.die], seed: second.seed };
}

/**
 * Throws one die for each seat until the two differ, but at most `MAX_TIES` times. The seat with the larger die starts.
 * If `forcedStarter` is given, that seat gets the larger die.
 */
export function rollOpening(before: DiceSeed, forcedStarter?: number) {
  let { dice, seed } = rollTwo(before);
  let ties = 0;
  while (dice[0] === dice[1]) {
    ties++;
    if (ties === MAX_TIES) dice = [2, 1];
    else ({ dice, seed } = rollTwo(seed));
  }
  const winner = dice[0] > dice[1] ? 0 : 1;
  const starter = forcedStarter === 0 || forcedStarter === 1 ? forcedStarter : winner;
  const opening: OpeningDice = { dice: starter === winner ? dice : [dice[1], dice[0]], ties };
  return { opening, starter, seed };
}
