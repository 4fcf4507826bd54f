export type TileColor = 'red' | 'black' | 'blue' | 'yellow';

export interface Tile {
  /** Unique within a deck, unlike colour and value. */
  id: string;
  color: TileColor;
  /** 1 to 13; 0 on a false okey or a hidden tile. */
  value: number;
  isFalseOkey?: boolean;
  /** Only for what the player sees and hears. The rules call `isWild` instead. */
  isOkey?: boolean;
}

/** Colour and value of this hand's okey. This record isn't one of the 106 tiles. */
export interface OkeyOfHand {
  id: 'okey-resolved';
  color: TileColor;
  value: number;
  isOkey: true;
}

export interface ColorAndValue {
  color: TileColor;
  value: number;
}

/** How the sort buttons group tiles. */
export type ArrangeMode = 'series' | 'pairs';

export const DECK_SIZE = 106;

/** Order of colours in which the deck is built. The searches for the best groups use it too. */
export const TILE_DECK_COLOR_ORDER: readonly TileColor[] = ['red', 'black', 'blue', 'yellow'];
/** Order of colours within a laid group and on a sorted rack. */
export const DISPLAY_COLOR_ORDER: readonly TileColor[] = ['red', 'yellow', 'black', 'blue'];

/** Returns all 106 tiles of an unshuffled deck, without their ids. */
export function tileDeckWithoutIds(): Omit<Tile, 'id'>[] {
  const faces = TILE_DECK_COLOR_ORDER.flatMap((color) =>
    Array.from({ length: 13 }, (_, i) => ({ color, value: i + 1 })),
  );
  return [
    ...faces,
    ...faces.map((face) => ({ ...face })),
    { color: 'red', value: 0, isFalseOkey: true },
    { color: 'black', value: 0, isFalseOkey: true },
  ];
}

/** Returns the okey for an indicator. For a numbered tile, it is the next value in the same colour; 1 follows 13. */
export function resolveOkey(indicator: Tile): OkeyOfHand {
  if (indicator.isFalseOkey || !indicator.value)
    return { id: 'okey-resolved', color: 'yellow', value: 1, isOkey: true };
  const value = indicator.value === 13 ? 1 : indicator.value + 1;
  return { id: 'okey-resolved', color: indicator.color, value, isOkey: true };
}

/**
 * Whether a tile is a real okey, which can stand for any tile. A false okey can't: it counts as the okey's colour and
 * value.
 */
export function isWild(tile: Tile, okey: ColorAndValue | null): boolean {
  return okey !== null && !tile.isFalseOkey && tile.color === okey.color && tile.value === okey.value;
}

/** Returns the face that a tile counts as when it isn't wild. */
export function resolveFalseOkeyTile(tile: Tile, okey: ColorAndValue | null): ColorAndValue {
  return tile.isFalseOkey && okey ? okey : tile;
}

export function tileFace(tile: Tile, okey: ColorAndValue | null): ColorAndValue | 'wild' {
  if (isWild(tile, okey)) return 'wild';
  const { color, value } = resolveFalseOkeyTile(tile, okey);
  return { color, value };
}
