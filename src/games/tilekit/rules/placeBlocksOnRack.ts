export const emptySlots = <Piece>(length: number): (Piece | null)[] => Array.from({ length }, () => null);

/**
 * Places blocks on an empty rack, each in a single row, with a gap between neighbours where there is space. Blocks that
 * fit in no row are returned as `overflow`, and so is the end of a block that is longer than a row. The returned
 * `place` adds another block.
 */
export function placeBlocksOnRack<Piece>(blocks: readonly (readonly Piece[])[], cols: number, rows: number) {
  const slots = emptySlots<Piece>(cols * rows);
  const overflow: Piece[] = [];
  const filled = Array.from({ length: rows }, () => 0);
  const gapOf = (row: number) => (filled[row] > 0 ? 1 : 0);

  const placeInRow = (block: readonly Piece[], withGap: boolean) => {
    const startIn = (row: number) => filled[row] + (withGap ? gapOf(row) : 0);
    const row = filled.findIndex((_, i) => startIn(i) + block.length <= cols);
    if (row < 0) return false;
    const start = startIn(row);
    block.forEach((piece, i) => {
      slots[row * cols + start + i] = piece;
    });
    filled[row] = start + block.length;
    return true;
  };
  const place = (block: readonly Piece[]) => placeInRow(block, true) || placeInRow(block, false);
  /**
   * Returns how many more pieces fit into the first row with space. If the row isn't empty, one slot stays free as a
   * gap.
   */
  const room = () => filled.map((fill, row) => cols - fill - gapOf(row)).find((free) => free > 0);

  for (const block of blocks) {
    if (block.length === 0) continue;
    const whole = block.slice(0, cols);
    if (!place(whole)) overflow.push(...whole);
    overflow.push(...block.slice(cols));
  }
  return { slots, overflow, place, room };
}
