import { isWild, type OkeyOfHand, type Tile, type TileColor } from './tiles';

/** The okey for tiles from `parseTiles`: both real blue 7s are wild, and a false okey plays as a blue 7. */
export const TEST_OKEY: OkeyOfHand = { id: 'okey-resolved', color: 'blue', value: 7, isOkey: true };

const COLORS: Record<string, TileColor> = { r: 'red', k: 'black', b: 'blue', y: 'yellow' };

let tileCount = 0;

/** Parses tiles: "r5" is the red 5 ("k" is black), "*" a real okey, "f" a false okey. */
export function parseTiles(text: string): Tile[] {
  return text
    .split(' ')
    .filter((word) => word !== '')
    .map((word): Tile => {
      const id = `w${++tileCount}`;
      if (word === '*') return { id, color: TEST_OKEY.color, value: TEST_OKEY.value };
      if (word === 'f') return { id, color: 'red', value: 0, isFalseOkey: true };
      return { id, color: COLORS[word[0]], value: Number(word.slice(1)) };
    });
}

/** Returns the tiles in the notation of `parseTiles`, with "-" for an empty slot. */
export const formatTiles = (list: readonly (Tile | null)[]): string =>
  list
    .map((tile) => {
      if (!tile) return '-';
      if (tile.isFalseOkey) return 'f';
      if (isWild(tile, TEST_OKEY)) return '*';
      return (tile.color === 'black' ? 'k' : tile.color[0]) + tile.value;
    })
    .join(' ');
