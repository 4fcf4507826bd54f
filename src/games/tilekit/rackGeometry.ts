import { RACK_COLS, RACK_ROWS } from './rules/rackSize';

// A row of the rack consists of a gap, the tiles, and the ledge that they stand on, from top to bottom. The worklets
// here also run on the UI thread, while the player touches or drags a tile.

/** Height of a rack without a set height, until it has been measured. */
export const RACK_H = 120;
export const RACK_PAD = { left: 8, right: 8, top: 8, bottom: 6 } as const;
export const TILE_ASPECT = 0.72;
/** Share of a slot's width that its tile fills. */
export const TILE_FIT = 0.95;
export const ROW_GAP = 3;
/** Movement after which a finger drags the tile. */
export const DRAG_SLOP = 4;

export interface RackLayout {
  width: number;
  height: number;
  slotW: number;
  slotH: number;
  tileW: number;
  tileH: number;
  /** Left edge of the first column. */
  originX: number;
}

export const ledgeOf = (tileH: number): number => {
  'worklet';
  return Math.max(4, Math.round(0.12 * tileH));
};

export const rowHeightFor = (tileH: number): number => tileH + ledgeOf(tileH) + ROW_GAP;

export const rackHeightFor = (tileH: number, rows = RACK_ROWS): number =>
  RACK_PAD.top + rows * rowHeightFor(tileH) + RACK_PAD.bottom;

export const rackWidthFor = (tileW: number, sideInset = 0, cols = RACK_COLS): number =>
  Math.ceil(RACK_PAD.left + cols * (tileW / TILE_FIT) + RACK_PAD.right + 2 * sideInset);

/** Returns the height of a tile that nearly fills a row, but at least 10. */
export function tileHForRow(rowH: number): number {
  let tileH = Math.max(10, Math.floor((rowH - ROW_GAP) / 1.12));
  while (tileH > 10 && rowHeightFor(tileH) > rowH) tileH--;
  return tileH;
}

/**
 * Fits slots and tiles into a rack. With `spread`, the slots fill the rack's width even if the rack is so low that the
 * tiles have to be smaller.
 */
export function computeLayout(
  width: number,
  height: number,
  spread = false,
  tileAspect: number = TILE_ASPECT,
  sideInset = 0,
  cols: number = RACK_COLS,
  rows: number = RACK_ROWS,
): RackLayout {
  const left = RACK_PAD.left + sideInset;
  const innerW = Math.max(1, width - left - RACK_PAD.right - sideInset);
  const innerH = Math.max(1, height - RACK_PAD.top - RACK_PAD.bottom);
  const slotH = innerH / rows;
  const tallest = Math.max(18, tileHForRow(slotH));

  let slotW = innerW / cols;
  let originX = left;
  let tileW = Math.max(14, Math.floor(slotW * TILE_FIT));
  let tileH = Math.round(tileW / tileAspect);
  if (tileH > tallest) {
    tileH = tallest;
    if (!spread) {
      tileW = Math.max(14, Math.round(tallest * tileAspect));
      slotW = tileW / TILE_FIT;
      originX += (innerW - slotW * cols) / 2;
    }
  }
  return { width, height, slotW, slotH, tileW, tileH, originX };
}

/** Returns the top left corner of a tile in a slot, relative to the rack. */
export function indexToPosition(
  index: number,
  slotW: number,
  slotH: number,
  tileW: number,
  tileH: number,
  originX: number,
  cols: number,
): { x: number; y: number } {
  'worklet';
  const row = Math.floor(index / cols);
  const col = index % cols;
  return {
    x: originX + col * slotW + (slotW - tileW) / 2,
    y: RACK_PAD.top + (row + 1) * slotH - ledgeOf(tileH) - tileH,
  };
}

/** Returns the slot under a point, or -1. */
export function positionToIndex(
  x: number,
  y: number,
  slotW: number,
  slotH: number,
  originX: number,
  cols: number,
  rows: number,
): number {
  'worklet';
  if (slotW < 1 || slotH < 1) return -1;
  const col = Math.floor((x - originX) / slotW);
  const row = Math.floor((y - RACK_PAD.top) / slotH);
  return col < 0 || col >= cols || row < 0 || row >= rows ? -1 : row * cols + col;
}

/**
 * Returns the slot of the tile that a touch means: the one under the finger, else the nearest within reach, else -1.
 */
export function hitOccupiedIndex(
  x: number,
  y: number,
  slotW: number,
  slotH: number,
  occupied: readonly number[],
  originX: number,
  cols: number,
  rows: number,
): number {
  'worklet';
  const under = positionToIndex(x, y, slotW, slotH, originX, cols, rows);
  if (under >= 0 && occupied[under] === 1) return under;
  if (slotW < 1 || slotH < 1) return -1;
  let nearest = -1;
  let nearestDistance = (0.55 * slotW) ** 2 + (0.45 * slotH) ** 2;
  for (let slot = 0; slot < cols * rows; slot++) {
    if (occupied[slot] !== 1) continue;
    const dx = x - originX - ((slot % cols) + 0.5) * slotW;
    const dy = y - RACK_PAD.top - (Math.floor(slot / cols) + 0.55) * slotH;
    const distance = dx * dx + dy * dy;
    if (distance < nearestDistance) {
      nearestDistance = distance;
      nearest = slot;
    }
  }
  return nearest;
}
