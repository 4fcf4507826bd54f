import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { T } from '../../ui/tableTokens';
import { SMALL_TILE_MAX_H, tileArt } from '../../ui/tileArt';
import type { Tile } from './rules/tiles';
import { TilePicture } from './TilePicture';

const SIZES = { tiny: [15, 21], small: [34, 48], rack: [28, 40], board: [22, 32] } as const;

interface TileViewProps {
  tile?: Tile | null;
  /** Draws the tile slightly higher. */
  selected?: boolean;
  small?: boolean;
  size?: keyof typeof SIZES;
  faceDown?: boolean;
  /** Draws a gold ring around the tile. */
  hot?: boolean;
  width?: number;
  height?: number;
}

/** A tile. Racks and boards draw many of them, so it re-renders only when its own props change. */
export const TileView = memo(function TileView(props: TileViewProps) {
  const { tile, selected, small, size = 'rack', faceDown, hot, ...args } = props;
  const box = SIZES[small ? 'small' : size] ?? SIZES.rack;
  const width = args.width ?? box[0];
  const height = args.height ?? box[1];
  const isSmall = height < SMALL_TILE_MAX_H || width < 26;
  const dotSize = Math.max(5, Math.round(0.2 * width));
  return (
    <View style={[{ width, height }, selected && styles.selected]}>
      {tile || faceDown ? (
        <TilePicture source={tileArt(tile, Boolean(faceDown), isSmall)} width={width} height={height} />
      ) : null}
      {tile?.isOkey && !faceDown ? (
        <View
          pointerEvents="none"
          style={[
            styles.okey,
            width > SIZES.tiny[0] && styles.rim,
            {
              width: dotSize,
              height: dotSize,
              top: Math.max(2, Math.round(0.05 * height)),
              right: Math.max(2, Math.round(0.09 * width)),
            },
          ]}
        />
      ) : null}
      {hot ? (
        <View pointerEvents="none" style={[styles.ring, { borderRadius: Math.max(2, Math.round(0.12 * width)) + 2 }]} />
      ) : null}
    </View>
  );
});

const styles = StyleSheet.create({
  selected: { transform: [{ translateY: -2 }] },
  okey: { position: 'absolute', borderRadius: 99, borderWidth: 1, borderColor: '#FFF6D8', backgroundColor: T.gold },
  // In sunlight, a gold dot on ivory is invisible without this dark rim. On a tiny tile, the dot covers part of the
  // number, and a dark rim would look like another part of it.
  rim: { borderColor: '#8A5A12' },
  ring: { position: 'absolute', top: -2, right: -2, bottom: -2, left: -2, borderWidth: 2, borderColor: T.gold },
});
