import { memo } from 'react';
import { StyleSheet } from 'react-native';
import { toggled } from '../../ui/aria';
import { SpokenButton } from '../../ui/SpokenButton';
import type { RackGrid } from './RackTile';
import { indexToPosition } from './rackGeometry';
import type { Tile } from './rules/tiles';
import { tileName } from './tileName';

interface SpokenTilesProps {
  slots: readonly (Tile | null)[];
  grid: RackGrid;
  selected: readonly string[];
  hotIds: readonly string[];
  /** What the table says with the ring around those. */
  hotMeans: string;
  onPress: (tileId: string) => void;
}

/**
 * The rack for screen readers and keys: the tiles by name, in the order of their slots. It knows nothing of a drag, and lies
 * still meanwhile.
 */
export const SpokenTiles = memo(function SpokenTiles(props: SpokenTilesProps) {
  const { slots, grid, selected, hotIds, hotMeans, onPress } = props;
  const { slotW, slotH, tileW, tileH, originX, cols } = grid;
  return slots.map((tile, slot) => {
    if (!tile) return null;
    const { x, y } = indexToPosition(slot, slotW, slotH, tileW, tileH, originX, cols);
    return (
      <SpokenTile
        // By its slot: whoever has pressed one goes on from there, also when that tile has left.
        key={slot}
        id={tile.id}
        name={tileName(tile) + (hotIds.includes(tile.id) ? `, ${hotMeans}` : '')}
        selected={selected.includes(tile.id)}
        left={x}
        top={y}
        width={tileW}
        height={tileH}
        onPress={onPress}
      />
    );
  });
});

interface SpokenTileProps extends Record<'left' | 'top' | 'width' | 'height', number> {
  id: string;
  name: string;
  selected: boolean;
  onPress: (tileId: string) => void;
}

const SpokenTile = memo(function SpokenTile({ id, name, selected, onPress, ...box }: SpokenTileProps) {
  return (
    <SpokenButton
      {...toggled(selected)}
      accessibilityLabel={name}
      onPress={() => onPress(id)}
      style={[styles.tile, box]}
    />
  );
});

const styles = StyleSheet.create({ tile: { position: 'absolute' } });
