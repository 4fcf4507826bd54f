import type { BotSkill } from '../../engine';
import { maxBy, tileUsefulness } from '../../tilekit/rules/bots';
import { nextSeat } from '../../tilekit/rules/deal';
import { naturalPairs } from '../../tilekit/rules/pairs';
import { type ColorAndValue, isWild, resolveFalseOkeyTile, type Tile } from '../../tilekit/rules/tiles';
import { createHandGroupingSearch, type HandGroupingSummary } from './cover';
import { type FinishKind, OKEY_HAND, OKEY_PAIRS, OKEY_POINTS, okeyFinishKind } from './finish';
import type { OkeyMatch } from './match';
import { canShowIndicator, type OkeyAction, okeyHasDrawn, takeableDiscard } from './steps';

interface Tuning {
  /** Chance of showing the indicator's twin. */
  show: number;
  /** Chance of checking for a finish before discarding. */
  notice: number;
  /**
   * Chance of a careless discard. The bot then discards the tile with the lowest `tileUsefulness`, instead of comparing
   * what each discard would leave in its hand.
   */
  slip: number;
  /**
   * How much the left neighbour's discard must add to the hand's value for the bot to take it, unless it is an okey or
   * lets the bot finish.
   */
  take: number;
  /** Weight of the risk that the next seat can use the discarded tile. */
  guard: number;
}

export const OKEY_BOT_TUNING: Record<BotSkill, Tuning> = {
  easy: { show: 0.5, notice: 0.85, slip: 0.35, take: 20, guard: 0 },
  medium: { show: 0.9, notice: 1, slip: 0.2, take: 14, guard: 0 },
  hard: { show: 1, notice: 1, slip: 0, take: 8, guard: 1.2 },
};

/** Chance that an easy bot notices that its left neighbour's discard would let it finish. */
const EASY_GRAB_CHANCE = 0.6;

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

/** Returns the next action for a seat whose time ran out. It never shows the indicator or finishes. */
export function okeyTimeoutStep(match: OkeyMatch, seat: number): OkeyAction | null {
  if (match.phase !== 'playing' || match.turn !== seat) return null;
  if (!okeyHasDrawn(match, seat)) return { type: 'draw', from: 'stock' };
  const { hand } = match.players[seat];
  if (hand.length === 0) return null;
  const { valueWithout } = evaluateHand(hand, match.okey);
  const naturals = hand.filter((tile) => !isWild(tile, match.okey));
  return { type: 'discard', tileId: maxBy(naturals.length > 0 ? naturals : hand, valueWithout).id };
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
  const evaluation = evaluateHand(hand, okey);

  if (roll(match, seat, 'notice') < notice) {
    const finishPoints = (tile: Tile) => {
      const kind = evaluation.finishWith(tile);
      return kind ? OKEY_POINTS[kind] : 0;
    };
    const bestFinish = maxBy(firstOfEachFace(hand, okey), finishPoints);
    if (finishPoints(bestFinish) > 0) return { tileId: bestFinish.id, finish: true };
  }

  const naturals = hand.filter((tile) => !isWild(tile, okey));
  if (naturals.length === 0) return { tileId: hand[0].id, finish: false };
  if (roll(match, seat, 'slip') < slip) {
    return { tileId: maxBy(naturals, (tile) => -tileUsefulness(tile, hand, okey)).id, finish: false };
  }
  const discardedTile = maxBy(firstOfEachFace(naturals, okey), (tile) => {
    const risk = guard === 0 ? 0 : guard * feedRisk(tile, match, seat);
    return evaluation.valueWithout(tile) - risk + roll(match, seat, faceKey(tile, okey)) * 0.01;
  });
  return { tileId: discardedTile.id, finish: false };
}

/** Whether a bot takes the left neighbour's tile rather than one from the stock. */
export function okeyWantsDiscard(match: OkeyMatch, seat: number, skill: BotSkill = 'medium'): boolean {
  const { okey } = match;
  const hand = match.players[seat]?.hand;
  const offeredTile = hand && takeableDiscard(match, seat);
  if (!offeredTile) return false;
  if (isWild(offeredTile, okey)) return true;

  const { finishWith, valueWithout } = evaluateHand([...hand, offeredTile], okey);
  const candidates = firstOfEachFace(hand, okey);
  if (candidates.some(finishWith)) return skill !== 'easy' || roll(match, seat, 'grab') < EASY_GRAB_CHANCE;

  const naturals = candidates.filter((tile) => !isWild(tile, okey));
  return Math.max(...naturals.map(valueWithout)) - valueWithout(offeredTile) >= OKEY_BOT_TUNING[skill].take;
}

/**
 * Estimates how much a tile may help the next seat, from 0 to 10. The risk is lower if that seat has discarded similar
 * tiles.
 */
export function feedRisk(tile: Tile, match: OkeyMatch, seat: number): number {
  const { okey } = match;
  if (isWild(tile, okey)) return 10;
  const { color, value } = resolveFalseOkeyTile(tile, okey);
  let risk = 3;
  for (const discardedTile of match.players[nextSeat(seat)].discards) {
    if (isWild(discardedTile, okey)) continue;
    const face = resolveFalseOkeyTile(discardedTile, okey);
    if (face.value === value) risk -= 1.5;
    else if (face.color === color && Math.abs(face.value - value) <= 2) risk -= 1;
  }
  return Math.max(0, risk);
}

/** Rates how close a hand is to finishing, by groups or by pairs, whichever is closer. */
export const okeyHandValue = (tiles: readonly Tile[], okey: ColorAndValue): number =>
  evaluateHand(tiles, okey).valueWithout();

/** Returns functions that evaluate a hand, whole or without one of its tiles. They all use the same search. */
function evaluateHand(hand: readonly Tile[], okey: ColorAndValue) {
  const search = createHandGroupingSearch(hand, okey);
  const { pairs, singles, wilds } = naturalPairs(hand, okey);
  const singleFaces = new Set(singles.map((tile) => faceKey(tile, okey)));

  function pairsWithout(removedTile?: Tile): number {
    let pairCount = pairs.length;
    let singleCount = singles.length;
    let wildCount = wilds.length;
    if (removedTile) {
      if (isWild(removedTile, okey)) wildCount--;
      else if (singleFaces.has(faceKey(removedTile, okey))) singleCount--;
      else {
        pairCount--;
        singleCount++;
      }
    }
    const completedPairs = Math.min(wildCount, singleCount);
    return pairCount + completedPairs + Math.floor((wildCount - completedPairs) / 2);
  }

  return {
    finishWith(finishTile: Tile): FinishKind | null {
      if (hand.length !== OKEY_HAND + 1) return null;
      const byPairs = pairsWithout(finishTile) === OKEY_PAIRS;
      if (!byPairs && search.covered(finishTile) < OKEY_HAND) return null;
      return okeyFinishKind(byPairs, isWild(finishTile, okey));
    },

    valueWithout(removedTile?: Tile): number {
      const pairCount = pairsWithout(removedTile);
      const pairValue = pairCount >= 5 ? 20 * pairCount - 4 : 9 * pairCount;
      return Math.max(groupValue(search.leftover(removedTile)), pairValue);
    },
  };
}

/** Rates a hand by its groups. Tiles in groups count most, then leftover tiles that could still form a group. */
function groupValue({ covered, values, twins, wilds }: HandGroupingSummary): number {
  let value = 10 * covered + 6 * wilds + 0.5 * twins;
  values.forEach((bits, color) => {
    // Set the bit above the 13 too if there is a 1, because the 1 also follows the 13.
    const withHighOne = bits | ((bits & 1) << 13);
    value += 4 * bitCount(bits & (withHighOne >> 1)) + 2.5 * bitCount(bits & (withHighOne >> 2));
    for (let later = color + 1; later < values.length; later++) value += 3 * bitCount(bits & values[later]);
  });
  return value;
}

function bitCount(bits: number): number {
  let count = 0;
  for (let left = bits; left !== 0; left &= left - 1) count++;
  return count;
}

function faceKey(tile: Tile, okey: ColorAndValue): string {
  if (isWild(tile, okey)) return 'W';
  const { color, value } = resolveFalseOkeyTile(tile, okey);
  return color + value;
}

function firstOfEachFace(tiles: readonly Tile[], okey: ColorAndValue): Tile[] {
  const keys = tiles.map((tile) => faceKey(tile, okey));
  return tiles.filter((_, i) => keys.indexOf(keys[i]) === i);
}

/**
 * Returns a number in [0, 1) that depends only on the turn, the seat and `label`. A bot that is called again in the
 * same turn therefore decides the same way.
 */
function roll({ tableId, round, turnSeq }: OkeyMatch, seat: number, label: string): number {
  const text = [tableId, round, turnSeq, seat, label].join('|');
  let hash = 0x811c9dc5;
  for (let i = 0; i < text.length; i++) hash = Math.imul(hash ^ text.charCodeAt(i), 0x01000193);
  return ((hash >>> 0) % 100_000) / 100_000;
}
