import type { ImageSourcePropType } from 'react-native';
import { smallTileFaces, smallTileJoker, tileBack, tileFaces, tileJoker } from '../assets/tiles';

/** What of a tile can be seen. */
interface TileLook {
  color: string;
  /** 0 on a false okey. */
  value: number;
  isFalseOkey?: boolean;
}

/** Tiles lower than this are drawn with the larger digits of the small set. */
export const SMALL_TILE_MAX_H = 36;

/** The picture for a tile; without a tile it lies face down. */
export function tileArt(tile: TileLook | null | undefined, faceDown: boolean, small: boolean): ImageSourcePropType {
  if (faceDown || !tile) return tileBack;
  if (tile.value === 0 || tile.isFalseOkey) return small ? smallTileJoker : tileJoker;
  const faces: Partial<Record<string, ImageSourcePropType[]>> = small ? smallTileFaces : tileFaces;
  return faces[tile.color]?.[tile.value - 1] ?? tileBack;
}
