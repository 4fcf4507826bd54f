import type { Tile } from './rules/tiles';

/** Slot of each tile, by tile id. */
export type SlotsByTileId = Record<string, number>;

export function slotMap(slots: readonly (Tile | null)[]): SlotsByTileId {
  const map: SlotsByTileId = {};
  slots.forEach((tile, slot) => {
    if (tile) map[tile.id] = slot;
  });
  return map;
}

/** Returns 1 for each slot with a tile, 0 for each empty one. */
export const rackSlotOccupancy = (slots: readonly (Tile | null)[]): number[] => slots.map((tile) => (tile ? 1 : 0));

/**
 * Returns the slot where the tile of slot `index` is shown while the player drags another one from slot `from` over
 * slot `to`. A drop in `to` moves the tile to exactly the returned slot. Returns -1 for the dragged tile itself.
 */
export function getVisualIndex(
  index: number,
  from: number,
  to: number,
  occupied: readonly number[] | null,
  cols: number,
): number {
  'worklet';
  if (from < 0) return index;
  if (index === from) return -1;
  if (to < 0 || to === from) return index;

  const row = Math.floor(to / cols);
  if (Math.floor(from / cols) === row) {
    if (from < index && index <= to) return index - 1;
    if (to <= index && index < from) return index + 1;
    return index;
  }
  if (occupied?.[to] !== 1) return index;

  let gap = -1;
  for (let slot = row * cols; slot < (row + 1) * cols; slot++) {
    if (occupied[slot] === 1) continue;
    if (gap < 0 || Math.abs(slot - to) < Math.abs(gap - to)) gap = slot;
  }
  if (gap >= 0) {
    if (to <= index && index < gap) return index + 1;
    if (gap < index && index <= to) return index - 1;
    return index;
  }
  if (index !== to) return index;
  // The row is full, so the tile in slot `to` moves to the first free slot of the rack. There always is one, because
  // the dragged tile has left its own.
  for (let slot = 0; slot < occupied.length; slot++) if (slot === from || occupied[slot] !== 1) return slot;
  return index;
}
