export type TileColor = 'red' | 'black' | 'blue' | 'yellow';

export interface Tile {
  /** Unique within one deck: every face exists twice. */
  id: string;
  color: TileColor;
  /** 1 to 13; 0 on a false okey. */
  value: number;
  isFalseOkey?: boolean;
  /** Tells the table how to draw and sound the tile. The rules ask `isWild` instead. */
  isOkey?: boolean;
}

/** Colour and value of this hand's okey. It is no tile that anybody could hold. */
export interface OkeyRecord {
  id: 'okey-resolved';
  color: TileColor;
  value: number;
  isOkey: true;
}

export interface TileFace {
  color: TileColor;
  value: number;
}

/** What the sort buttons lay side by side. */
export type ArrangeMode = 'series' | 'pairs';

export const DECK_SIZE = 106;

/** The order in which the deck is built. */
export const BUILD_COLORS: readonly TileColor[] = ['red', 'black', 'blue', 'yellow'];
/** The order of colours inside a laid group and on an arranged rack. */
export const DISPLAY_COLORS: readonly TileColor[] = ['red', 'yellow', 'black', 'blue'];

/** The 106 faces in build order, without ids. */
export function tileFaces(): Omit<Tile, 'id'>[] {
  const copy = BUILD_COLORS.flatMap((color) => Array.from({ length: 13 }, (_, i) => ({ color, value: i + 1 })));
  return [
    ...copy,
    ...copy.map((face) => ({ ...face })),
    { color: 'red', value: 0, isFalseOkey: true },
    { color: 'black', value: 0, isFalseOkey: true },
  ];
}

/** The okey is the next value in the indicator's colour; after 13 comes 1. */
export function resolveOkey(indicator: Tile): OkeyRecord {
  if (indicator.isFalseOkey || !indicator.value)
    return { id: 'okey-resolved', color: 'yellow', value: 1, isOkey: true };
  const value = indicator.value === 13 ? 1 : indicator.value + 1;
  return { id: 'okey-resolved', color: indicator.color, value, isOkey: true };
}

/** A real okey, which can stand for any tile. A false okey can't: it counts as the colour and value of the okey. */
export function isWild(tile: Tile, okey: TileFace | null): boolean {
  return okey !== null && !tile.isFalseOkey && tile.color === okey.color && tile.value === okey.value;
}

/** What a tile counts as when it is not wild. */
export function playedFace(tile: Tile, okey: TileFace | null): TileFace {
  return tile.isFalseOkey && okey ? okey : tile;
}

export function tileFace(tile: Tile, okey: TileFace | null): TileFace | 'wild' {
  if (isWild(tile, okey)) return 'wild';
  const { color, value } = playedFace(tile, okey);
  return { color, value };
}
