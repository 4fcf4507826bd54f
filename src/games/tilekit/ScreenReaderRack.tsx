import { memo, useCallback } from 'react';
import { StyleSheet } from 'react-native';
import { toggleButtonProps } from '../../ui/aria';
import { useEarlyTapCheck } from '../../ui/doubleTap';
import { ScreenReaderButton } from '../../ui/ScreenReaderButton';
import { useLatest } from '../../ui/useLatest';
import type { RackGridLayout } from './RackTile';
import { indexToPosition } from './rackGeometry';
import type { Tile } from './rules/tiles';
import { tileName } from './tileName';

interface ScreenReaderRackProps {
  slots: readonly (Tile | null)[];
  grid: RackGridLayout;
  selected: readonly string[];
  hotIds: readonly string[];
  /** Screen reader text for the ring around `hotIds`. */
  hotLabel: string;
  /**
   * Whether it is the player's turn and they don't have to draw first. If so, pressing the only selected tile again
   * tries to discard it, because the discard pile takes many steps to reach with a keyboard.
   */
  canThrow: boolean;
  onPress: (tileId: string) => void;
  onThrow: (tileId: string) => void;
}

/**
 * The rack for screen readers and keyboards. It lists the tiles by name, in slot order. A dragged tile changes its
 * place in the list only when it is dropped.
 */
export const ScreenReaderRack = memo(function ScreenReaderRack(props: ScreenReaderRackProps) {
  const { slots, grid, selected, hotIds, hotLabel, canThrow, onPress, onThrow } = props;
  const { slotW, slotH, tileW, tileH, originX, cols } = grid;
  const throwableId = canThrow && selected.length === 1 ? selected[0] : '';
  const isEarlyTap = useEarlyTapCheck(throwableId);
  const latest = useLatest((tileId: string) => {
    if (tileId !== throwableId) onPress(tileId);
    // Ignores an accidental second press.
    else if (!isEarlyTap()) onThrow(tileId);
  });
  const press = useCallback((tileId: string) => latest.current(tileId), [latest]);
  const labelOf = (tile: Tile) =>
    tileName(tile) +
    (hotIds.includes(tile.id) ? `, ${hotLabel}` : '') +
    (tile.id === throwableId ? ', atmak için yeniden dokun' : '');
  return slots.map((tile, slot) => {
    if (!tile) return null;
    const { x, y } = indexToPosition(slot, slotW, slotH, tileW, tileH, originX, cols);
    return (
      <ScreenReaderTile
        // Keyed by slot, so that the focus stays in the slot if another tile replaces the pressed one.
        key={slot}
        id={tile.id}
        name={labelOf(tile)}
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

interface ScreenReaderTileProps extends Record<'left' | 'top' | 'width' | 'height', number> {
  id: string;
  name: string;
  selected: boolean;
  onPress: (tileId: string) => void;
}

const ScreenReaderTile = memo(function ScreenReaderTile({
  id,
  name,
  selected,
  onPress,
  ...box
}: ScreenReaderTileProps) {
  return (
    <ScreenReaderButton
      {...toggleButtonProps(selected)}
      accessibilityLabel={name}
      onPress={() => onPress(id)}
      style={[styles.tile, box]}
    />
  );
});

const styles = StyleSheet.create({ tile: { position: 'absolute' } });
