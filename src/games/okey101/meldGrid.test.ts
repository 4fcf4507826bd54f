import { BOARD_PAD } from '../tilekit/layout';
import type { Tile, TileColor } from '../tilekit/rules/tiles';
import { type BoardMeld, gridKey, packSeriesGrid, scrollFor } from './meldGrid';

const INKS: Record<string, TileColor> = { r: 'red', k: 'black', b: 'blue', y: 'yellow' };

/** "r5 r6 *": two red tiles and an okey. The meld is called after its tiles. */
const meld = (tiles: string, more: Partial<BoardMeld> = {}): BoardMeld => ({
  id: tiles,
  ownerIndex: 1,
  kind: 'seri',
  pending: false,
  tiles: tiles.split(' ').map((face, i): Tile => {
    if (face === '*') return { id: `okey${i}`, color: 'red', value: 3, isOkey: true };
    return { id: face, color: INKS[face[0]], value: Number(face.slice(1)) };
  }),
  ...more,
});

/** Each used row as text: a tile's face, "_" where a meld may grow, "." where nothing lies. */
const rowsOf = (...melds: string[]) =>
  packSeriesGrid(melds.map((tiles) => meld(tiles)))
    .map((row) => row.map(({ tile, meldId }) => (tile ? (tile.isOkey ? '*' : tile.id) : meldId ? '_' : '.')).join(' '))
    .filter((row) => /[^ .]/.test(row));

test.each([
  ['a run stands under its values and owns its row', ['r5 r6 r7'], ['_ _ _ _ r5 r6 r7 _ _ _ _ _ _']],
  ['an okey keeps the place it stands for', ['* r6 r7'], ['_ _ _ _ * r6 r7 _ _ _ _ _ _']],
  ['a run never leaves the board', ['r11 r12 * *'], ['_ _ _ _ _ _ _ _ _ r11 r12 * *']],
  ['two sets of three share a row', ['r5 k5 b5', 'r9 k9 b9'], ['r5 k5 b5 _ . r9 k9 b9 _ . . . .']],
  [
    'a third one begins a new row',
    ['r1 k1 b1', 'r2 k2 b2', 'r3 k3 b3'],
    ['r1 k1 b1 _ . r2 k2 b2 _ . . . .', 'r3 k3 b3 _ . . . . . . . . .'],
  ],
  ['a set of four is complete', ['r5 k5 b5 y5'], ['r5 k5 b5 y5 . . . . . . . . .']],
  ['one known tile is a set', ['r5 * *'], ['r5 * * _ . . . . . . . . .']],
  [
    'a run between two sets ends their row',
    ['r5 k5 b5', 'r1 r2 r3', 'r9 k9 b9'],
    ['r5 k5 b5 _ . . . . . . . . .', 'r1 r2 r3 _ _ _ _ _ _ _ _ _ _', 'r9 k9 b9 _ . . . . . . . . .'],
  ],
])('%s', (_rule, melds, rows) => expect(rowsOf(...melds)).toEqual(rows));

test('the board has fifteen rows, and more when they are needed', () => {
  expect(packSeriesGrid([])).toHaveLength(15);
  expect(packSeriesGrid(Array.from({ length: 17 }, () => meld('r1 r2 r3')))).toHaveLength(17);
});

test('its key tells every change that can be seen', () => {
  const key = (...melds: BoardMeld[]) => gridKey(packSeriesGrid(melds));
  const plain = meld('r5 k5 b5');
  const keys = [
    key(),
    key(plain),
    key({ ...plain, pending: true }),
    key({ ...plain, ownerIndex: 2 }),
    key({ ...plain, tiles: [...plain.tiles].reverse() }),
    key(plain, meld('r1 r2 r3')),
  ];
  expect(new Set(keys).size).toBe(keys.length);
  expect(key(plain)).toBe(key(meld('r5 k5 b5')));
});

// Ten rows of twenty points have room.
test.each([
  ['nothing new', [], 40, 40],
  ['in sight', [4, 6], 40, 40],
  ['below', [12, 13], 0, 80],
  ['above', [1], 80, 20],
  ['more than has room: the last', [0, 14], 0, 100],
])('a board that is too high for its place shows new melds: %s', (_where, rows, offset, to) => {
  expect(scrollFor(rows, offset, 20, 200 + 2 * BOARD_PAD)).toBe(to);
});
