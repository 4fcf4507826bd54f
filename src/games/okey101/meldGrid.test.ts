/*
 * Tests how melds are laid out on the board, when the key of a grid changes and how far the board
 * scrolls to show new melds. Layout cases give both the melds and the expected rows as short
 * texts, so each reads like a picture of the board. That picture leaves out rows without a meld,
 * which is why the number of rows has its own test.
 */
import { BOARD_PAD } from '../tilekit/layout';
import type { Tile, TileColor } from '../tilekit/rules/tiles';
import { type BoardMeld, computeMeldScrollOffset, gridKey, packSeriesGrid } from './meldGrid';

const INKS: Record<string, TileColor> = { r: 'red', k: 'black', b: 'blue', y: 'yellow' };

/** Parses a meld: "r5 r6 *" is two red tiles and an okey. The text is also the meld's id. */
const meld = (tiles: string, more: Partial<BoardMeld> = {}): BoardMeld => ({
  id: tiles,
  ownerIndex: 1,
  kind: 'seri',
  pending: false,
  tiles: tiles.split(' ').map((face, i): Tile => {
    // The okey has a colour and value of its own, so a layout that wrongly used them would fail:
    // "* r6 r7" would start in the third column instead of the fifth.
    if (face === '*') return { id: `okey${i}`, color: 'red', value: 3, isOkey: true };
    return { id: face, color: INKS[face[0]], value: Number(face.slice(1)) };
  }),
  ...more,
});

/** Returns each used row as text: a tile's face, "*" for an okey, "_" where a meld may grow and "." for a free cell. */
const rowsOf = (...melds: string[]) =>
  packSeriesGrid(melds.map((tiles) => meld(tiles)))
    .map((row) => row.map(({ tile, meldId }) => (tile ? (tile.isOkey ? '*' : tile.id) : meldId ? '_' : '.')).join(' '))
    .filter((row) => /[^ .]/.test(row));

// In "r11 r12 * *", the 11 asks for index 10, but four tiles fit no further right than 13 − 4 = 9.
// A third set would start at index 10 and need four cells, which is one too many.
test.each([
  ['places a run in the columns of its values and reserves its row', ['r5 r6 r7'], ['_ _ _ _ r5 r6 r7 _ _ _ _ _ _']],
  ['places an okey in the column it stands for', ['* r6 r7'], ['_ _ _ _ * r6 r7 _ _ _ _ _ _']],
  ['keeps a run within the board', ['r11 r12 * *'], ['_ _ _ _ _ _ _ _ _ r11 r12 * *']],
  ['places two sets of three in one row', ['r5 k5 b5', 'r9 k9 b9'], ['r5 k5 b5 _ . r9 k9 b9 _ . . . .']],
  [
    'starts a new row for a third set',
    ['r1 k1 b1', 'r2 k2 b2', 'r3 k3 b3'],
    ['r1 k1 b1 _ . r2 k2 b2 _ . . . .', 'r3 k3 b3 _ . . . . . . . . .'],
  ],
  ['reserves no extra cell for a set of four', ['r5 k5 b5 y5'], ['r5 k5 b5 y5 . . . . . . . . .']],
  ['treats one tile with two okeys as a set', ['r5 * *'], ['r5 * * _ . . . . . . . . .']],
  [
    'starts a new row for a set after a run',
    ['r5 k5 b5', 'r1 r2 r3', 'r9 k9 b9'],
    ['r5 k5 b5 _ . . . . . . . . .', 'r1 r2 r3 _ _ _ _ _ _ _ _ _ _', 'r9 k9 b9 _ . . . . . . . . .'],
  ],
])('%s', (_rule, melds, rows) => expect(rowsOf(...melds)).toEqual(rows));

test('has fifteen rows, and more if they are needed', () => {
  expect(packSeriesGrid([])).toHaveLength(15);
  expect(packSeriesGrid(Array.from({ length: 17 }, () => meld('r1 r2 r3')))).toHaveLength(17);
});

test('the key of a grid changes with every visible change', () => {
  const key = (...melds: BoardMeld[]) => gridKey(packSeriesGrid(melds));
  const plain = meld('r5 k5 b5');
  // The variants differ in the meld's state, owner, tile order or number of melds, and no two of
  // them may share a key.
  const keys = [
    key(),
    key(plain),
    key({ ...plain, pending: true }),
    key({ ...plain, ownerIndex: 2 }),
    key({ ...plain, tiles: [...plain.tiles].reverse() }),
    key(plain, meld('r1 r2 r3')),
  ];
  expect(new Set(keys).size).toBe(keys.length);
  // This meld is built anew, so the key has to depend on its content and not on object identity.
  expect(key(plain)).toBe(key(meld('r5 k5 b5')));
});

// Ten rows are visible, each 20 points high.
test.each([
  ['no new melds', [], 40, 40],
  ['new melds in view', [4, 6], 40, 40],
  ['new melds below', [12, 13], 0, 80],
  ['new melds above', [1], 80, 20],
  ['more new melds than fit, showing the last one', [0, 14], 0, 100],
])("finds the scroll offset of a board that doesn't fit its space for %s", (_where, rows, offset, to) => {
  // Rows 12 and 13 end at 14 × 20 = 280, so 200 visible points need an offset of 80. For rows 0
  // and 14, the end at 300 wins over the top, which gives 100.
  expect(computeMeldScrollOffset(rows, offset, 20, 200 + 2 * BOARD_PAD)).toBe(to);
});
