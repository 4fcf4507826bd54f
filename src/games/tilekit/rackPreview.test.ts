import { OKEY_RACK } from '../okey/rules/rack';
import { moveRackTile } from '../okey101/rules/rack';
import { seededRng } from '../random';
import { getVisualIndex, occupancy, slotMap } from './rackPreview';
import { moveSlot } from './rules/moveSlot';
import { RACK_COLS, RACK_ROWS } from './rules/rackSize';
import type { Tile } from './rules/tiles';

type Slots = (Tile | null)[];

const rackOf = (letters: string): Slots =>
  [...letters].map((id) => (id === '-' ? null : { id, color: 'red' as const, value: 1 }));
const lettersOf = (slots: Slots) => slots.map((tile) => tile?.id ?? '-').join('');

/** What the player sees while the tile hangs over `to`, with the dragged tile where it would land. */
function preview(slots: Slots, from: number, to: number, cols: number): Slots {
  const shown: Slots = slots.map(() => null);
  const occupied = occupancy(slots);
  for (const [id, slot] of Object.entries(slotMap(slots))) {
    const place = getVisualIndex(slot, from, to, occupied, cols);
    const tile = slots[slot]!;
    if (place === -1) shown[to] = tile;
    else if (shown[place]) throw new Error(`${id} covers ${shown[place]?.id}`);
    else shown[place] = tile;
  }
  return shown;
}

test.each([
  ['a row closes up behind the tile, gaps and all', 'AB--C----- ----------', 0, 3, 'B--AC----- ----------'],
  ['the nearest gap takes what is in the way', 'ABC------- K---------', 10, 1, 'AKBC------ ----------'],
  ['of two equally near gaps it is the left one', '-ABC------ K---------', 10, 2, 'ABKC------ ----------'],
  ['a full row changes places with an empty slot', 'ABCDEFGHIJ K---------', 10, 3, 'ABCKEFGHIJ D---------'],
  ['or gives its tile to the first free one', 'ABCDEFGHIJ XY-ZWK----', 15, 3, 'ABCKEFGHIJ XYDZW-----'],
  ['a free slot of the other row just takes the tile', 'AB-------- K---------', 0, 15, '-B-------- K----A----'],
])('%s', (_rule, before, from, to, after) => {
  const slots = rackOf(before.replace(' ', ''));
  const { cols, rows } = OKEY_RACK;
  expect(lettersOf(moveSlot(slots, from, to, cols, rows))).toBe(after.replace(' ', ''));
});

test('a tile lands where the preview showed it, and so do all others', () => {
  const rng = seededRng(11);
  for (let round = 0; round < 3000; round++) {
    const { cols, rows } = round % 2 ? OKEY_RACK : { cols: RACK_COLS, rows: RACK_ROWS };
    const fill = rng();
    const slots = Array.from({ length: cols * rows }, (_, slot): Tile | null =>
      rng() < fill ? { id: String.fromCharCode(65 + slot), color: 'red', value: 1 } : null,
    );
    const from = slots.findIndex((tile, slot) => tile && slot >= Math.floor(rng() * 20));
    if (from < 0) continue;
    const to = Math.floor(rng() * slots.length);
    const landed = lettersOf(moveSlot(slots, from, to, cols, rows));
    const seen = lettersOf(preview(slots, from, to, cols));
    if (seen !== landed) throw new Error(`${lettersOf(slots)} from ${from} to ${to}: ${seen}, but ${landed}`);
    // The match keeps its own order of the rack and must come to the same.
    if (cols === RACK_COLS && lettersOf(moveRackTile(slots, from, to)) !== landed) throw new Error(landed);
  }
});

test('a move that makes no sense changes nothing', () => {
  const slots = rackOf('AB------------------');
  for (const [from, to] of [
    [1, 1],
    [-1, 2],
    [0, 20],
  ]) {
    expect(moveSlot(slots, from, to, 10, 2)).toBe(slots);
  }
  expect(moveSlot(slots, 5, 0, 10, 2)).toEqual(slots);
});
