import { memo, useCallback } from 'react';
import { StyleSheet } from 'react-native';
import { toggled } from '../../ui/aria';
import { useOpeningTap } from '../../ui/SecondTap';
import { SpokenButton } from '../../ui/SpokenButton';
import { useLatest } from '../../ui/useLatest';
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
  /** It is time to throw: whoever presses the only chosen tile again throws it. For keys, each way to a button is long. */
  canThrow: boolean;
  onPress: (tileId: string) => void;
  onThrow: (tileId: string) => void;
}

/**
 * The rack for screen readers and keys: the tiles by name, in the order of their slots. It knows nothing of a drag, and lies
 * still meanwhile.
 */
export const SpokenTiles = memo(function SpokenTiles(props: SpokenTilesProps) {
  const { slots, grid, selected, hotIds, hotMeans, canThrow, onPress, onThrow } = props;
  const { slotW, slotH, tileW, tileH, originX, cols } = grid;
  const toThrow = canThrow && selected.length === 1 ? selected[0] : '';
  const isOpeningTap = useOpeningTap(toThrow);
  const latest = useLatest((tileId: string) => {
    if (tileId !== toThrow) onPress(tileId);
    // A trembling hand presses twice and means once.
    else if (!isOpeningTap()) onThrow(tileId);
  });
  const press = useCallback((tileId: string) => latest.current(tileId), [latest]);
  const nameOf = (tile: Tile) =>
    tileName(tile) +
    (hotIds.includes(tile.id) ? `, ${hotMeans}` : '') +
    (tile.id === toThrow ? ', atmak için yeniden dokun' : '');
  return slots.map((tile, slot) => {
    if (!tile) return null;
    const { x, y } = indexToPosition(slot, slotW, slotH, tileW, tileH, originX, cols);
    return (
      <SpokenTile
        // By its slot: whoever has pressed one goes on from there, also when that tile has left.
        key={slot}
        id={tile.id}
        name={nameOf(tile)}
        selected={selected.includes(tile.id)}
        left={x}
        top={y}
        width={tileW}
        height={tileH}
        onPress={press}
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
