import { BOARD_PAD, SERIES_COLS, SERIES_ROWS } from '../tilekit/layout';
import type { Tile } from '../tilekit/rules/tiles';
import type { Meld } from './rules/melds';

export interface BoardCell {
  tile: Tile | null;
  /** A meld also owns cells without a tile: there it may still grow. */
  meldId: string | null;
  pending: boolean;
  /** Counted from the player; -1 on a free cell. */
  ownerIndex: number;
  /** The first cell of the meld's tiles in this row. */
  start: boolean;
}

export type BoardMeld = Meld & { pending: boolean };

export const emptyCell = (): BoardCell => ({ tile: null, meldId: null, pending: false, ownerIndex: -1, start: false });

const blankRow = (): BoardCell[] => Array.from({ length: SERIES_COLS }, emptyCell);

const isFixed = (tile: Tile) => !tile.isOkey && tile.value > 0;

/** A set, as against a run: one value in several colours. */
function isPer(tiles: readonly Tile[]): boolean {
  const fixed = tiles.filter(isFixed);
  if (fixed.length === 0) return tiles.length <= 4;
  return (
    fixed.every((tile) => tile.value === fixed[0].value) && new Set(fixed.map((t) => t.color)).size === fixed.length
  );
}

const owned = (meld: BoardMeld) => ({ meldId: meld.id, pending: meld.pending, ownerIndex: meld.ownerIndex });

/** A run has a row to itself, each tile in the column of its value. */
function placeRun(row: BoardCell[], meld: BoardMeld) {
  const { tiles } = meld;
  const anchor = tiles.findIndex(isFixed);
  const wanted = anchor < 0 ? 0 : tiles[anchor].value - 1 - anchor;
  const first = Math.max(0, Math.min(SERIES_COLS - tiles.length, wanted));
  row.forEach((cell, column) => {
    Object.assign(cell, owned(meld), { tile: tiles[column - first] ?? null, start: column === first });
  });
}

/** A set of three keeps a cell free for its fourth tile. */
const perWidth = ({ tiles }: BoardMeld) => (tiles.length >= 4 ? tiles.length : tiles.length + 1);

function placePer(row: BoardCell[], meld: BoardMeld, column: number) {
  row.slice(column, column + perWidth(meld)).forEach((cell, k) => {
    Object.assign(cell, owned(meld), { tile: meld.tiles[k] ?? null, start: k === 0 });
  });
}

/** Lays melds out in rows, in their order. */
export function packSeriesGrid(melds: readonly BoardMeld[]): BoardCell[][] {
  const rows: BoardCell[][] = [];
  // The row that takes further sets, and how far it is filled.
  let open: BoardCell[] | null = null;
  let used = 0;
  for (const meld of melds) {
    if (!isPer(meld.tiles)) {
      open = null;
      const row = blankRow();
      placeRun(row, meld);
      rows.push(row);
      continue;
    }
    const width = perWidth(meld);
    let column = used + 1;
    if (!open || column + width > SERIES_COLS) {
      open = blankRow();
      rows.push(open);
      column = 0;
    }
    placePer(open, meld, column);
    used = column + width;
  }
  while (rows.length < SERIES_ROWS) rows.push(blankRow());
  return rows;
}

/** Changes whenever something that a board draws does. */
export function gridKey(grid: readonly BoardCell[][]): string {
  const cellKey = ({ tile, meldId, pending, start, ownerIndex }: BoardCell) => {
    if (tile) return `${tile.id}${pending ? 'p' : ''}${start ? 's' : ''}${ownerIndex}`;
    return meldId === null ? '.' : `m${meldId}${pending ? 'p' : ''}`;
  };
  return grid.map((row) => row.map(cellKey).join(',')).join('|');
}

/** As little as brings these rows into sight; of more than have room, the last. */
export function scrollFor(rows: readonly number[], offset: number, cellH: number, height: number): number {
  if (rows.length === 0) return offset;
  const top = Math.min(...rows) * cellH;
  const end = (Math.max(...rows) + 1) * cellH + 2 * BOARD_PAD - height;
  return Math.max(0, end, Math.min(top, offset));
}
