import { seatAfter } from '../../engine';
import { type Rng, shuffleWith } from '../../random';
import { isWild, resolveOkey, type Tile, tileDeckWithoutIds } from './tiles';

export const SEATS = 4;

export const nextSeat = (seat: number): number => seatAfter(seat, SEATS);
/** Returns the seat whose discard `seat` may take. */
export const prevSeat = (seat: number): number => seatAfter(seat, SEATS, -1);

/**
 * Returns a shuffled deck. Its ids are random, because they are also sent for face-down tiles and must not reveal them.
 */
export function freshDeck(rng: Rng): Tile[] {
  const usedIds = new Set<string>();
  const randomPart = () => Math.floor(rng() * 2147483647).toString(36);
  return shuffleWith(tileDeckWithoutIds(), rng).map((face) => {
    let id: string;
    do id = `k${randomPart()}${randomPart()}`;
    while (usedIds.has(id));
    usedIds.add(id);
    return { id, ...face };
  });
}

/**
 * Deals `tilesEach` tiles to every seat and one more to the starter, from the end of the deck, which is its top. The
 * next tile that isn't a false okey becomes the indicator. False okeys before it go to the end of the stock.
 */
export function dealFrom(shuffled: readonly Tile[], seatCount: number, tilesEach: number, starter: number) {
  const deck = [...shuffled];
  const hands: Tile[][] = Array.from({ length: seatCount }, () => []);
  for (let round = 0; round < tilesEach; round++) for (const hand of hands) hand.push(deck.pop()!);
  hands[starter].push(deck.pop()!);

  const skipped: Tile[] = [];
  let turned = deck.pop()!;
  while (turned.isFalseOkey && deck.length > 0) {
    skipped.push(turned);
    turned = deck.pop()!;
  }
  const indicator: Tile = { ...turned };
  const okey = resolveOkey(indicator);
  const markOkey = (tile: Tile): Tile => ({ ...tile, isOkey: isWild(tile, okey) });
  return {
    hands: hands.map((hand) => hand.map(markOkey)),
    stock: [...deck, ...skipped].map(markOkey),
    indicator,
    okey,
  };
}

/** Deals one hand of a match from a fresh deck. */
export function dealHands(tilesEach: number, starter: number, rng: Rng) {
  const deal = dealFrom(freshDeck(rng), SEATS, tilesEach, starter);
  return { ...deal, stock: shuffleWith(deal.stock, rng) };
}
