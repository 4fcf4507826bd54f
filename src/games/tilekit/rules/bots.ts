import type { BotSkill } from '../../engine';
import type { Rng } from '../../random';
import { isWild, type Tile, type TileFace } from './tiles';

const SKILLS: readonly BotSkill[] = ['easy', 'medium', 'hard'];

/** The skill that the service's setting asks for; "mixed" seats bots of all skills. */
export function pickBotSkill(setting: unknown, rng: Rng): BotSkill {
  const wanted = String(setting ?? '').trim();
  if (wanted === 'mixed') return SKILLS[Math.min(2, Math.floor(rng() * 3))];
  return SKILLS.find((skill) => skill === wanted) ?? 'medium';
}

/** How much a tile is worth to a player who only looks at its neighbours. */
export function tileUsefulness(tile: Tile, hand: readonly Tile[], okey: TileFace | null): number {
  if (isWild(tile, okey)) return 1000;
  let useful = 0;
  for (const other of hand) {
    if (other.id === tile.id || isWild(other, okey)) continue;
    // Such a player takes a false okey for what is printed on it.
    const apart = other.value - tile.value;
    if (apart === 0) useful += 12;
    else if (apart >= -2 && apart <= 2 && other.color === tile.color) useful += apart === 1 || apart === -1 ? 14 : 6;
  }
  return useful;
}

/** The element with the highest score; the first one on ties. */
export function highest<T>(list: readonly T[], score: (element: T) => number): T {
  let best = list[0];
  let bestScore = Number.NEGATIVE_INFINITY;
  for (const element of list) {
    const found = score(element);
    if (found <= bestScore) continue;
    best = element;
    bestScore = found;
  }
  return best;
}
