import type { BotSkill } from '../../engine';
import type { Rng } from '../../random';
import { type ColorAndValue, isWild, type Tile } from './tiles';

const SKILLS: readonly BotSkill[] = ['easy', 'medium', 'hard'];

/** Returns the bot skill from the service's settings, "medium" by default. "mixed" picks one at random. */
export function pickBotSkill(setting: unknown, rng: Rng): BotSkill {
  const skillName = String(setting ?? '').trim();
  if (skillName === 'mixed') return SKILLS[Math.min(2, Math.floor(rng() * 3))];
  return SKILLS.find((skill) => skill === skillName) ?? 'medium';
}

/**
 * Roughly rates how useful a tile is in a hand. Only looks for tiles of the same value, and for tiles of the same
 * colour with a nearby value.
 */
export function tileUsefulness(tile: Tile, hand: readonly Tile[], okey: ColorAndValue | null): number {
  if (isWild(tile, okey)) return 1000;
  let score = 0;
  for (const other of hand) {
    if (other.id === tile.id || isWild(other, okey)) continue;
    // Here a false okey counts as its own face, not as the okey's.
    const difference = other.value - tile.value;
    if (difference === 0) score += 12;
    else if (difference >= -2 && difference <= 2 && other.color === tile.color)
      score += difference === 1 || difference === -1 ? 14 : 6;
  }
  return score;
}

/** Returns the element with the highest score, the first one on ties. */
export function maxBy<T>(list: readonly T[], score: (element: T) => number): T {
  let best = list[0];
  let bestScore = Number.NEGATIVE_INFINITY;
  for (const element of list) {
    const elementScore = score(element);
    if (elementScore <= bestScore) continue;
    best = element;
    bestScore = elementScore;
  }
  return best;
}
