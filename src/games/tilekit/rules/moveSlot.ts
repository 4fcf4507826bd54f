/**
 * Moves what stands in one slot to another one, as a drag does: within a row everything between them moves up, in the
 * other row the nearest gap takes what is in the way, and a full row gives its piece to the first free slot of all.
 */
export function moveSlot<Piece>(
  slots: (Piece | null)[],
  from: number,
  to: number,
  cols: number,
  rows: number,
): (Piece | null)[] {
  const total = cols * rows;
  const isSlot = (slot: number) => slot >= 0 && slot < total;
  if (from === to || !isSlot(from) || !isSlot(to)) return slots;
  const moved = Array.from({ length: total }, (_, slot) => slots[slot] ?? null);
  const piece = moved[from];
  if (piece === null) return moved;

  const row = Math.floor(to / cols);
  if (Math.floor(from / cols) === row) {
    moved.splice(from, 1);
    moved.splice(to, 0, piece);
    return moved;
  }

  moved[from] = null;
  const displaced = moved[to];
  if (displaced !== null) {
    const gaps = moved.flatMap((held, slot) => (held === null && Math.floor(slot / cols) === row ? [slot] : []));
    if (gaps.length === 0) {
      moved[moved.indexOf(null)] = displaced;
    } else {
      // Of two equally near gaps the left one: it comes first, and only a nearer one replaces it.
      const gap = gaps.reduce((best, slot) => (Math.abs(slot - to) < Math.abs(best - to) ? slot : best));
      moved.splice(gap, 1);
      moved.splice(to, 0, null);
    }
  }
  moved[to] = piece;
  return moved;
}
