import type { ImageSourcePropType } from 'react-native';
import { smallTileFaces, smallTileJokerPicture, tileBackPicture, tileFaces, tileJokerPicture } from '../assets/tiles';

/** The visible properties of a tile. */
interface TileLook {
  color: string;
  /** 0 for a false okey. */
  value: number;
  isFalseOkey?: boolean;
}

/** Tiles lower than this use the small set, which has larger digits. */
export const SMALL_TILE_MAX_H = 36;

/** Returns the picture of a tile, or of its back if it is face down or missing. */
export function tileArt(tile: TileLook | null | undefined, faceDown: boolean, small: boolean): ImageSourcePropType {
  if (faceDown || !tile) return tileBackPicture;
  if (tile.value === 0 || tile.isFalseOkey) return small ? smallTileJokerPicture : tileJokerPicture;
  const faces: Partial<Record<string, ImageSourcePropType[]>> = small ? smallTileFaces : tileFaces;
  return faces[tile.color]?.[tile.value - 1] ?? tileBackPicture;
}
