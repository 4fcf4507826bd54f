import { BOARD_PAD, SERIES_COLS, SERIES_ROWS } from '../tilekit/layout';
import type { Tile } from '../tilekit/rules/tiles';
import type { Meld } from './rules/melds';

export interface BoardCell {
  tile: Tile | null;
  /** The meld that owns this cell. It also owns empty cells into which it may still grow. */
  meldId: string | null;
  pending: boolean;
  /** The owner's seat, counted from the player; −1 on a free cell. */
  ownerIndex: number;
  /** Whether this cell has the first of the meld's tiles in this row. */
  start: boolean;
}

export type BoardMeld = Meld & { pending: boolean };

export const emptyCell = (): BoardCell => ({
  tile: null,
  meldId: null,
  pending: false,
  ownerIndex: -1,
  start: false,
});

const blankRow = (): BoardCell[] => Array.from({ length: SERIES_COLS }, emptyCell);

const hasOwnValue = (tile: Tile) => !tile.isOkey && tile.value > 0;

/** Whether to lay out the tiles as a group (one value in several colours) rather than as a run. */
function isPer(tiles: readonly Tile[]): boolean {
  const fixed = tiles.filter(hasOwnValue);
  if (fixed.length === 0) return tiles.length <= 4;
  return (
    fixed.every((tile) => tile.value === fixed[0].value) && new Set(fixed.map((t) => t.color)).size === fixed.length
  );
}

const ownerFields = (meld: BoardMeld) => ({ meldId: meld.id, pending: meld.pending, ownerIndex: meld.ownerIndex });

/** Fills a whole row with a run, with each tile in the column of its value if the run fits there. */
function placeRun(row: BoardCell[], meld: BoardMeld) {
  const { tiles } = meld;
  const anchor = tiles.findIndex(hasOwnValue);
  const preferredColumn = anchor < 0 ? 0 : tiles[anchor].value - 1 - anchor;
  const firstColumn = Math.max(0, Math.min(SERIES_COLS - tiles.length, preferredColumn));
  row.forEach((cell, column) => {
    Object.assign(cell, ownerFields(meld), {
      tile: tiles[column - firstColumn] ?? null,
      start: column === firstColumn,
    });
  });
}

/** Returns how many cells a group takes. A group of three reserves a cell for its fourth tile. */
const groupWidth = ({ tiles }: BoardMeld) => (tiles.length >= 4 ? tiles.length : tiles.length + 1);

function placePer(row: BoardCell[], meld: BoardMeld, column: number) {
  row.slice(column, column + groupWidth(meld)).forEach((cell, k) => {
    Object.assign(cell, ownerFields(meld), { tile: meld.tiles[k] ?? null, start: k === 0 });
  });
}

/** Lays out melds in rows, in the given order. */
export function packSeriesGrid(melds: readonly BoardMeld[]): BoardCell[][] {
  const rows: BoardCell[][] = [];
  // The last row, if it consists of groups, and how many of its columns are used.
  let openRow: BoardCell[] | null = null;
  let usedColumns = 0;
  for (const meld of melds) {
    if (!isPer(meld.tiles)) {
      openRow = null;
      const row = blankRow();
      placeRun(row, meld);
      rows.push(row);
      continue;
    }
    const width = groupWidth(meld);
    let column = usedColumns + 1;
    if (!openRow || column + width > SERIES_COLS) {
      openRow = blankRow();
      rows.push(openRow);
      column = 0;
    }
    placePer(openRow, meld, column);
    usedColumns = column + width;
  }
  while (rows.length < SERIES_ROWS) rows.push(blankRow());
  return rows;
}

/** Returns a key that changes whenever the grid looks different. */
export function gridKey(grid: readonly BoardCell[][]): string {
  const cellKey = ({ tile, meldId, pending, start, ownerIndex }: BoardCell) => {
    if (tile) return `${tile.id}${pending ? 'p' : ''}${start ? 's' : ''}${ownerIndex}`;
    return meldId === null ? '.' : `m${meldId}${pending ? 'p' : ''}`;
  };
  return grid.map((row) => row.map(cellKey).join(',')).join('|');
}

/**
 * Returns the scroll offset that brings these rows into view with the least movement. If they don't all fit, the last
 * ones are shown.
 */
export function computeMeldScrollOffset(
  rows: readonly number[],
  offset: number,
  cellH: number,
  height: number,
): number {
  if (rows.length === 0) return offset;
  const top = Math.min(...rows) * cellH;
  const end = (Math.max(...rows) + 1) * cellH + 2 * BOARD_PAD - height;
  return Math.max(0, end, Math.min(top, offset));
}
