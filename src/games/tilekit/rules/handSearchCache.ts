// The search calls this very often. With this constant, it doesn't have to look the function up on `Math` each time.
const { imul } = Math;

// Columns of a row. Column 0 is the key, which combines the remaining tiles with the number of wild tiles left.
const POINTS = 1;
const NEXT = 2;
const WILDS_AFTER = 3;
const ROW = 4;

/**
 * Stores the search result for each remainder of a hand (`rest`) in one typed array. In Node and Chrome, this makes the
 * search faster than a `Map` would.
 */
export class HandSearchCache {
  private rows = new Int32Array(256 * ROW);
  private count = 0;

  /** Returns the index of the remainder's row, or a negative number if its result isn't stored. */
  find(rest: number, wildsLeft: number): number {
    const key = (rest << 2) | wildsLeft;
    const row = this.rowFor(key);
    return this.rows[row] === key ? row : -1;
  }

  pointsAt(row: number): number {
    return this.rows[row + POINTS];
  }

  nextAt(row: number): number {
    return this.rows[row + NEXT];
  }

  wildsAfterAt(row: number): number {
    return this.rows[row + WILDS_AFTER];
  }

  add(rest: number, wildsLeft: number, points: number, next: number, wildsAfter: number) {
    if (++this.count * 2 * ROW > this.rows.length) this.grow();
    const key = (rest << 2) | wildsLeft;
    const row = this.rowFor(key);
    this.rows[row] = key;
    this.rows[row + POINTS] = points;
    this.rows[row + NEXT] = next;
    this.rows[row + WILDS_AFTER] = wildsAfter;
  }

  /**
   * Returns the index of the key's row, or of the free row where the key belongs. A free row has the key 0. No result
   * has that key, because a result is always for at least one remaining tile.
   */
  private rowFor(key: number): number {
    const { rows } = this;
    const mask = rows.length - 1;
    let row = (imul(key, 0x9e3779b1) >>> 10) & mask & -ROW;
    while (rows[row] !== 0 && rows[row] !== key) row = (row + ROW) & mask;
    return row;
  }

  private grow() {
    const old = this.rows;
    this.rows = new Int32Array(old.length * 4);
    for (let oldRow = 0; oldRow < old.length; oldRow += ROW) {
      if (old[oldRow] === 0) continue;
      const row = this.rowFor(old[oldRow]);
      for (let column = 0; column < ROW; column++) this.rows[row + column] = old[oldRow + column];
    }
  }
}
