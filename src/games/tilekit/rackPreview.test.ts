/*
 * Checks that the rack looks the same during a drag as after the drop. Racks are strings with a
 * letter for a tile and a dash for an empty slot. Fixed cases pin down what `moveSlot` does. Then
 * a seeded random run builds the picture that `getVisualIndex` gives and compares it with the
 * result of `moveSlot`, and on racks with `RACK_COLS` columns with that of `moveRackTile` too.
 */
import { OKEY_RACK } from '../okey/rules/rack';
import { moveRackTile } from '../okey101/rules/rack';
import { seededRng } from '../random';
import { getVisualIndex, rackSlotOccupancy, slotMap } from './rackPreview';
import { moveSlot } from './rules/moveSlot';
import { RACK_COLS, RACK_ROWS } from './rules/rackSize';
import type { Tile } from './rules/tiles';

type Slots = (Tile | null)[];

const rackOf = (letters: string): Slots =>
  [...letters].map((id) => (id === '-' ? null : { id, color: 'red' as const, value: 1 }));
const lettersOf = (slots: Slots) => slots.map((tile) => tile?.id ?? '-').join('');

/** Returns the slots as the player sees them while holding a tile over `to`, with that tile where it would land. */
function preview(slots: Slots, from: number, to: number, cols: number): Slots {
  // Starts empty instead of as a copy, so that two tiles shown in the same slot are noticed.
  const shown: Slots = slots.map(() => null);
  const occupied = rackSlotOccupancy(slots);
  for (const [id, slot] of Object.entries(slotMap(slots))) {
    const index = getVisualIndex(slot, from, to, occupied, cols);
    const tile = slots[slot]!;
    // The dragged tile goes to `to` unchecked. If another tile were shown there too, it would
    // either throw when its turn came later or be overwritten and missing from the comparison.
    if (index === -1) shown[to] = tile;
    else if (shown[index]) throw new Error(`${id} covers ${shown[index]?.id}`);
    else shown[index] = tile;
  }
  return shown;
}

// In the second case, the gap nearest to slot 1 is slot 3, so B and C shift from 1 and 2 to 2 and
// 3, and K lands in 1.
test.each([
  [
    'within a row, everything between the two slots shifts by one',
    'AB--C----- ----------',
    0,
    3,
    'B--AC----- ----------',
  ],
  [
    'in the other row, tiles in the way shift towards the nearest gap',
    'ABC------- K---------',
    10,
    1,
    'AKBC------ ----------',
  ],
  ['of two equally near gaps, the left one is filled', '-ABC------ K---------', 10, 2, 'ABKC------ ----------'],
  [
    "a tile pushed out of a full row takes the dragged tile's slot",
    'ABCDEFGHIJ K---------',
    10,
    3,
    'ABCKEFGHIJ D---------',
  ],
  [
    'a tile pushed out of a full row takes an earlier free slot if there is one',
    'ABCDEFGHIJ XY-ZWK----',
    15,
    3,
    'ABCKEFGHIJ XYDZW-----',
  ],
  ['a move to a free slot in the other row shifts nothing', 'AB-------- K---------', 0, 15, '-B-------- K----A----'],
])('%s', (_rule, before, from, to, after) => {
  const slots = rackOf(before.replace(' ', ''));
  const { cols, rows } = OKEY_RACK;
  expect(lettersOf(moveSlot(slots, from, to, cols, rows))).toBe(after.replace(' ', ''));
});

test('every tile lands where the preview showed it', () => {
  const rng = seededRng(11);
  for (let round = 0; round < 3000; round++) {
    const { cols, rows } = round % 2 ? OKEY_RACK : { cols: RACK_COLS, rows: RACK_ROWS };
    const fill = rng();
    const slots = Array.from({ length: cols * rows }, (_, slot): Tile | null =>
      rng() < fill ? { id: String.fromCharCode(65 + slot), color: 'red', value: 1 } : null,
    );
    // Draws a new threshold for each tile it tests. It is at most 19, so a tile in slot 19 or
    // later always passes.
    const from = slots.findIndex((tile, slot) => tile && slot >= Math.floor(rng() * 20));
    if (from < 0) continue;
    const to = Math.floor(rng() * slots.length);
    const landed = lettersOf(moveSlot(slots, from, to, cols, rows));
    const previewed = lettersOf(preview(slots, from, to, cols));
    if (previewed !== landed) throw new Error(`${lettersOf(slots)} from ${from} to ${to}: ${previewed}, but ${landed}`);
    // 101 Okey moves tiles on the rack with `moveRackTile`, which must give the same result.
    if (cols === RACK_COLS && lettersOf(moveRackTile(slots, from, to)) !== landed) throw new Error(landed);
  }
});

test('ignores a move within one slot, off the rack or from an empty slot', () => {
  const slots = rackOf('AB------------------');
  for (const [from, to] of [
    [1, 1],
    [-1, 2],
    [0, 20],
  ]) {
    // `toBe` demands the same array, not an equal copy.
    expect(moveSlot(slots, from, to, 10, 2)).toBe(slots);
  }
  expect(moveSlot(slots, 5, 0, 10, 2)).toEqual(slots);
});
