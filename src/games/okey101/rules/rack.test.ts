import { OKEY, text, tiles } from '../../tilekit/rules/testTiles';
import { arrangeRack, moveRackTile, placeSeparatedGroups } from './rack';
import { filledTiles, type RackSlots, toRackSlots } from './tiles';

const rows = (rack: RackSlots) =>
  [text(rack.slice(0, 15)), text(rack.slice(15))].map((row) => row.replace(/( -)+$/, ''));
const arranged = (hand: string, mode: 'series' | 'pairs') => arrangeRack(toRackSlots(tiles(hand)), OKEY, mode);

test('by series: sets, then couples, then singles', () => {
  const result = arranged('b2 r8 y9 r4 k9 y11 r3 b9 r7 b2 r5', 'series');
  expect(rows(result.rack)).toEqual(['r3 r4 r5 - y9 k9 b9 - r7 r8 - b2 b2 - y11', '-']);
  expect(result).toMatchObject({ groups: 2, leftover: 0, points: 39 });
});

test('by series without a set: couples, then singles by colour, and the okey last', () => {
  expect(rows(arranged('b13 y5 * k1 y5 r9', 'series').rack)[0]).toBe('y5 y5 - r9 k1 b13 *');
});

test('by pairs: eleven pairs fill both rows, and the last one is split', () => {
  const result = arranged('r1 r1 r2 r2 r3 r3 r4 r4 r5 r5 r6 r6 r8 r8 r9 r9 k1 k1 k2 k2 k3 k3', 'pairs');
  expect(rows(result.rack)).toEqual([
    'r1 r1 k3 r2 r2 k3 r3 r3 - r4 r4 - r5 r5',
    'r6 r6 - r8 r8 - r9 r9 - k1 k1 - k2 k2',
  ]);
  expect(result).toMatchObject({ groups: 11, leftover: 0 });
});

test('by pairs: the rest by its printed values, false okeys last', () => {
  expect(rows(arranged('f k9 r9 r4 r4 y2', 'pairs').rack)[0]).toBe('r4 r4 - y2 r9 k9 f');
});

test('a block goes to a later row rather than touch its neighbour', () => {
  const rack = placeSeparatedGroups([tiles('r1 r2 r3 r4 r5 r6 r7 r8 r9 r10 r11 r12 r13'), tiles('k1 k1')], []);
  expect(rows(rack)).toEqual(['r1 r2 r3 r4 r5 r6 r7 r8 r9 r10 r11 r12 r13', 'k1 k1']);
});

const upper = 'r1 r2 r3 r4 r5 r6 r8';

test.each([
  ['to the right', 2, 5, 'r1 r2 r4 r5 r6 r3 r8', '-'],
  ['to the left', 5, 2, 'r1 r2 r6 r3 r4 r5 r8', '-'],
  ['into the other row', 0, 20, '- r2 r3 r4 r5 r6 r8', '- - - - - r1'],
  ['from an empty slot', 9, 2, upper, '-'],
  ['off the rack', 2, 30, upper, '-'],
])('a tile moves %s', (_where, from, to, first, second) => {
  expect(rows(moveRackTile(toRackSlots(tiles(upper)), from, to))).toEqual([first, second]);
});

test('in the other row the nearest gap makes room, the lower one of two', () => {
  const rack = [...toRackSlots(tiles('r1')).slice(0, 15), null, ...tiles('k1 k2 k3'), null, ...Array(10).fill(null)];
  expect(rows(moveRackTile(rack, 0, 17))[1]).toBe('k1 k2 r1 k3');
});

test('a full row sends the tile that was there to the first free slot', () => {
  const rack = toRackSlots(tiles(`r1 ${'k1 '.repeat(14)}${'y1 '.repeat(15)}`));
  const moved = moveRackTile(rack, 0, 20);
  expect([text([moved[0]]), text([moved[20]])]).toEqual(['y1', 'r1']);
  expect(filledTiles(moved)).toHaveLength(30);
});
