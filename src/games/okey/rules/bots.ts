import type { BotSkill } from '../../engine';
import { highest, tileUsefulness } from '../../tilekit/rules/bots';
import { nextSeat } from '../../tilekit/rules/deal';
import { naturalPairs } from '../../tilekit/rules/pairs';
import { isWild, playedFace, type Tile, type TileFace } from '../../tilekit/rules/tiles';
import { type Leftover, searchCovers } from './cover';
import { type FinishKind, OKEY_HAND, OKEY_PAIRS, OKEY_POINTS, okeyFinishKind } from './finish';
import type { OkeyMatch } from './match';
import { canShowIndicator, type OkeyAction, okeyHasDrawn, takeableDiscard } from './steps';

interface Tuning {
  /** Chance of showing the indicator's twin. */
  show: number;
  /** Chance of checking for a finish before discarding. */
  notice: number;
  /** Chance of judging a discard only by the tile's neighbours. */
  slip: number;
  /** How much the left neighbour's discard must add to the hand's value for the bot to take it. */
  take: number;
  /** Weight of the risk that the next seat can use the tile. */
  guard: number;
}

export const OKEY_BOT_TUNING: Record<BotSkill, Tuning> = {
  easy: { show: 0.5, notice: 0.85, slip: 0.35, take: 20, guard: 0 },
  medium: { show: 0.9, notice: 1, slip: 0.2, take: 14, guard: 0 },
  hard: { show: 1, notice: 1, slip: 0, take: 8, guard: 1.2 },
};

/** Chance that an easy bot notices that the tile on offer would finish its hand. */
const EASY_GRAB = 0.6;

/** Returns the bot's next action. Call it again after each accepted action until the turn has passed. */
export function okeyBotStep(match: OkeyMatch, seat: number): OkeyAction | null {
  if (match.phase !== 'playing' || match.turn !== seat) return null;
  const { skill = 'medium' } = match.players[seat];
  if (canShowIndicator(match, seat) && roll(match, seat, 'show') < OKEY_BOT_TUNING[skill].show) return { type: 'show' };
  if (!okeyHasDrawn(match, seat)) {
    return { type: 'draw', from: okeyWantsDiscard(match, seat, skill) ? 'discard' : 'stock' };
  }
  const plan = okeyPlanDiscard(match, seat, skill);
  return plan && { type: plan.finish ? 'finish' : 'discard', tileId: plan.tileId };
}

/** Returns the action for a seat whose time ran out. It never shows the indicator or finishes. */
export function okeyTimeoutStep(match: OkeyMatch, seat: number): OkeyAction | null {
  if (match.phase !== 'playing' || match.turn !== seat) return null;
  if (!okeyHasDrawn(match, seat)) return { type: 'draw', from: 'stock' };
  const { hand } = match.players[seat];
  if (hand.length === 0) return null;
  const { valueWithout } = judgeHand(hand, match.okey);
  const loose = hand.filter((tile) => !isWild(tile, match.okey));
  return { type: 'discard', tileId: highest(loose.length > 0 ? loose : hand, valueWithout).id };
}

/** Returns the tile that a bot discards, and whether that finishes the hand. */
export function okeyPlanDiscard(
  match: OkeyMatch,
  seat: number,
  skill: BotSkill = 'medium',
): { tileId: string; finish: boolean } | null {
  const { okey } = match;
  const hand = match.players[seat]?.hand ?? [];
  if (hand.length === 0) return null;
  const { notice, slip, guard } = OKEY_BOT_TUNING[skill];
  const judged = judgeHand(hand, okey);

  if (roll(match, seat, 'notice') < notice) {
    const points = (tile: Tile) => {
      const kind = judged.finishWith(tile);
      return kind ? OKEY_POINTS[kind] : 0;
    };
    const dearest = highest(firstOfEachFace(hand, okey), points);
    if (points(dearest) > 0) return { tileId: dearest.id, finish: true };
  }

  const loose = hand.filter((tile) => !isWild(tile, okey));
  if (loose.length === 0) return { tileId: hand[0].id, finish: false };
  if (roll(match, seat, 'slip') < slip) {
    return { tileId: highest(loose, (tile) => -tileUsefulness(tile, hand, okey)).id, finish: false };
  }
  const thrown = highest(firstOfEachFace(loose, okey), (tile) => {
    const risk = guard === 0 ? 0 : guard * feedRisk(tile, match, seat);
    return judged.valueWithout(tile) - risk + roll(match, seat, faceKey(tile, okey)) * 0.01;
  });
  return { tileId: thrown.id, finish: false };
}

/** Whether a bot takes the left neighbour's tile rather than one from the stock. */
export function okeyWantsDiscard(match: OkeyMatch, seat: number, skill: BotSkill = 'medium'): boolean {
  const { okey } = match;
  const hand = match.players[seat]?.hand;
  const offered = hand && takeableDiscard(match, seat);
  if (!offered) return false;
  if (isWild(offered, okey)) return true;

  const { finishWith, valueWithout } = judgeHand([...hand, offered], okey);
  const candidates = firstOfEachFace(hand, okey);
  if (candidates.some(finishWith)) return skill !== 'easy' || roll(match, seat, 'grab') < EASY_GRAB;

  const loose = candidates.filter((tile) => !isWild(tile, okey));
  return Math.max(...loose.map(valueWithout)) - valueWithout(offered) >= OKEY_BOT_TUNING[skill].take;
}

/** Estimates from the next seat's own discards how much a tile may help it, from 0 to 10. */
export function feedRisk(tile: Tile, match: OkeyMatch, seat: number): number {
  const { okey } = match;
  if (isWild(tile, okey)) return 10;
  const { color, value } = playedFace(tile, okey);
  let risk = 3;
  for (const thrown of match.players[nextSeat(seat)].discards) {
    if (isWild(thrown, okey)) continue;
    const face = playedFace(thrown, okey);
    if (face.value === value) risk -= 1.5;
    else if (face.color === color && Math.abs(face.value - value) <= 2) risk -= 1;
  }
  return Math.max(0, risk);
}

/** Rates how close a hand is to finishing, by groups or by pairs, whichever is closer. */
export const okeyHandValue = (tiles: readonly Tile[], okey: TileFace): number => judgeHand(tiles, okey).valueWithout();

/** Evaluates a hand, whole or with any one tile removed. All results share a single search. */
function judgeHand(hand: readonly Tile[], okey: TileFace) {
  const search = searchCovers(hand, okey);
  const { pairs, singles, wilds } = naturalPairs(hand, okey);
  const singleFaces = new Set(singles.map((tile) => faceKey(tile, okey)));

  function pairsWithout(thrown?: Tile): number {
    let made = pairs.length;
    let single = singles.length;
    let helpers = wilds.length;
    if (thrown) {
      if (isWild(thrown, okey)) helpers--;
      else if (singleFaces.has(faceKey(thrown, okey))) single--;
      else {
        made--;
        single++;
      }
    }
    const helped = Math.min(helpers, single);
    return made + helped + Math.floor((helpers - helped) / 2);
  }

  return {
    finishWith(laid: Tile): FinishKind | null {
      if (hand.length !== OKEY_HAND + 1) return null;
      const byPairs = pairsWithout(laid) === OKEY_PAIRS;
      if (!byPairs && search.covered(laid) < OKEY_HAND) return null;
      return okeyFinishKind(byPairs, isWild(laid, okey));
    },

    valueWithout(thrown?: Tile): number {
      const made = pairsWithout(thrown);
      const byPairs = made >= 5 ? 20 * made - 4 : 9 * made;
      return Math.max(groupValue(search.leftover(thrown)), byPairs);
    },
  };
}

/** Tiles in groups count most, then leftover tiles that could still form a group. */
function groupValue({ covered, values, twins, wilds }: Leftover): number {
  let value = 10 * covered + 6 * wilds + 0.5 * twins;
  values.forEach((left, color) => {
    // The 1 also follows the 13.
    const circle = left | ((left & 1) << 13);
    value += 4 * bitCount(left & (circle >> 1)) + 2.5 * bitCount(left & (circle >> 2));
    for (let later = color + 1; later < values.length; later++) value += 3 * bitCount(left & values[later]);
  });
  return value;
}

function bitCount(bits: number): number {
  let count = 0;
  for (let left = bits; left !== 0; left &= left - 1) count++;
  return count;
}

function faceKey(tile: Tile, okey: TileFace): string {
  if (isWild(tile, okey)) return 'W';
  const { color, value } = playedFace(tile, okey);
  return color + value;
}

function firstOfEachFace(tiles: readonly Tile[], okey: TileFace): Tile[] {
  const keys = tiles.map((tile) => faceKey(tile, okey));
  return tiles.filter((_, i) => keys.indexOf(keys[i]) === i);
}

/** Returns a number in [0, 1) derived only from the match, so a bot that is called again decides the same way. */
function roll({ tableId, round, turnSeq }: OkeyMatch, seat: number, label: string): number {
  const text = [tableId, round, turnSeq, seat, label].join('|');
  let hash = 0x811c9dc5;
  for (let i = 0; i < text.length; i++) hash = Math.imul(hash ^ text.charCodeAt(i), 0x01000193);
  return ((hash >>> 0) % 100_000) / 100_000;
}
