import type { Tile } from './rules/tiles';

/** Where each tile stands, by its id. */
export type SlotMap = Record<string, number>;

export function slotMap(slots: readonly (Tile | null)[]): SlotMap {
  const map: SlotMap = {};
  slots.forEach((tile, slot) => {
    if (tile) map[tile.id] = slot;
  });
  return map;
}

/** 1 where a tile stands, 0 where none does. */
export const occupancy = (slots: readonly (Tile | null)[]): number[] => slots.map((tile) => (tile ? 1 : 0));

/**
 * Where a tile shows while another one is dragged: exactly the slot that it gets when the finger lets go there.
 * -1 for the dragged tile itself.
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
  // The row is full: its tile goes to the first free place of the rack, at the latest the one that the drag left.
  for (let slot = 0; slot < occupied.length; slot++) if (slot === from || occupied[slot] !== 1) return slot;
  return index;
}
