/**
 * Moves a piece to another slot, as a drag does. If it stays in its row, the pieces in between shift by one. If it
 * moves to another row, the pieces in its way shift towards the nearest gap there. If that row is full, the piece in
 * the target slot moves to the first free slot of the rack.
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
      // Prefers the left one of two equally near gaps, because only a nearer gap replaces the first.
      const gap = gaps.reduce((best, slot) => (Math.abs(slot - to) < Math.abs(best - to) ? slot : best));
      moved.splice(gap, 1);
      moved.splice(to, 0, null);
    }
  }
  moved[to] = piece;
  return moved;
}
