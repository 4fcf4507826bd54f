import { type ColorAndValue, isWild, resolveFalseOkeyTile, type Tile } from './tiles';

type Okey = ColorAndValue | null;

export function splitWilds(tiles: readonly Tile[], okey: Okey): { naturals: Tile[]; wilds: Tile[] } {
  const naturals: Tile[] = [];
  const wilds: Tile[] = [];
  for (const tile of tiles) (isWild(tile, okey) ? wilds : naturals).push(tile);
  return { naturals, wilds };
}

/** Splits a hand into pairs of the same face (the later tile first), single tiles and wild ones. */
export function naturalPairs(tiles: readonly Tile[], okey: Okey): { pairs: Tile[][]; singles: Tile[]; wilds: Tile[] } {
  const { naturals, wilds } = splitWilds(tiles, okey);
  const byFace = new Map<string, Tile[]>();
  for (const tile of naturals) {
    const { color, value } = resolveFalseOkeyTile(tile, okey);
    const twins = byFace.get(color + value);
    if (twins) twins.push(tile);
    else byFace.set(color + value, [tile]);
  }
  const pairs: Tile[][] = [];
  const singles: Tile[] = [];
  for (const twins of byFace.values()) {
    while (twins.length >= 2) pairs.push([twins.pop()!, twins.pop()!]);
    singles.push(...twins);
  }
  return { pairs, singles, wilds };
}

/** Returns all pairs, completed with wild tiles where possible, and the tiles left over. */
export function extractIdenticalPairs(tiles: readonly Tile[], okey: Okey): { pairs: Tile[][]; leftover: Tile[] } {
  const { pairs, singles, wilds } = naturalPairs(tiles, okey);
  while (singles.length > 0 && wilds.length > 0) pairs.push([singles.pop()!, wilds.pop()!]);
  while (wilds.length >= 2) pairs.push([wilds.pop()!, wilds.pop()!]);
  return { pairs, leftover: [...singles, ...wilds] };
}
