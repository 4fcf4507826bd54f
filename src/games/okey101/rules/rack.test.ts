/*
 * Checks how a rack is arranged and how a drag changes it. Tiles are written as text, parsed, run
 * through the rack functions and formatted back row by row, so an expectation shows gaps as well
 * as tiles.
 */
import { formatTiles, parseTiles, TEST_OKEY } from '../../tilekit/rules/testTiles';
import { arrangeRack, moveRackTile, placeSeparatedGroups } from './rack';
import { filledTiles, type RackSlots, toRackSlots } from './tiles';

/**
 * Trailing empty slots are dropped, but an empty row still reads "-", because the pattern needs a
 * space before each dash that it removes.
 */
const rows = (rack: RackSlots) =>
  [formatTiles(rack.slice(0, 15)), formatTiles(rack.slice(15))].map((row) => row.replace(/( -)+$/, ''));
const arrange = (hand: string, mode: 'series' | 'pairs') => arrangeRack(toRackSlots(parseTiles(hand)), TEST_OKEY, mode);

test('arranges by series: sets, then couples, then singles', () => {
  const result = arrange('b2 r8 y9 r4 k9 y11 r3 b9 r7 b2 r5', 'series');
  expect(rows(result.rack)).toEqual(['r3 r4 r5 - y9 k9 b9 - r7 r8 - b2 b2 - y11', '-']);
  // Only the run (3 + 4 + 5 = 12) and the group (3 × 9 = 27) count. The couples r7 r8 and b2 b2
  // are blocks but not sets.
  expect(result).toMatchObject({ groups: 2, leftover: 0, points: 39 });
});

test('arranges by series without a set: couples, then singles by colour, then the okey', () => {
  expect(rows(arrange('b13 y5 * k1 y5 r9', 'series').rack)[0]).toBe('y5 y5 - r9 k1 b13 *');
});

test('arranges eleven pairs on both rows and splits the last one', () => {
  const result = arrange('r1 r1 r2 r2 r3 r3 r4 r4 r5 r5 r6 r6 r8 r8 r9 r9 k1 k1 k2 k2 k3 k3', 'pairs');
  // Five pairs and four gaps take 14 of 15 slots, so neither row has space for the eleventh pair,
  // and its tiles land in gaps.
  expect(rows(result.rack)).toEqual([
    'r1 r1 k3 r2 r2 k3 r3 r3 - r4 r4 - r5 r5',
    'r6 r6 - r8 r8 - r9 r9 - k1 k1 - k2 k2',
  ]);
  expect(result).toMatchObject({ groups: 11, leftover: 0 });
});

test('arranges by pairs: other tiles by printed value, with false okeys last', () => {
  expect(rows(arrange('f k9 r9 r4 r4 y2', 'pairs').rack)[0]).toBe('r4 r4 - y2 r9 k9 f');
});

test('puts a block into the next row if it would touch its neighbour', () => {
  const rack = placeSeparatedGroups(
    [parseTiles('r1 r2 r3 r4 r5 r6 r7 r8 r9 r10 r11 r12 r13'), parseTiles('k1 k1')],
    [],
  );
  expect(rows(rack)).toEqual(['r1 r2 r3 r4 r5 r6 r7 r8 r9 r10 r11 r12 r13', 'k1 k1']);
});

const upper = 'r1 r2 r3 r4 r5 r6 r8';

test.each([
  ['to the right', 2, 5, 'r1 r2 r4 r5 r6 r3 r8', '-'],
  ['to the left', 5, 2, 'r1 r2 r6 r3 r4 r5 r8', '-'],
  ['into the other row', 0, 20, '- r2 r3 r4 r5 r6 r8', '- - - - - r1'],
  ['that starts at an empty slot', 9, 2, upper, '-'],
  ['that ends off the rack', 2, 30, upper, '-'],
])('handles a drag %s', (_where, from, to, first, second) => {
  expect(rows(moveRackTile(toRackSlots(parseTiles(upper)), from, to))).toEqual([first, second]);
});

test('makes room in the other row at the nearest gap, or at the left one of two equally near', () => {
  // Slots 15 and 19 are empty, both two away from the target slot 17. The left one is used, so k1
  // and k2 shift left.
  const rack = [
    ...toRackSlots(parseTiles('r1')).slice(0, 15),
    null,
    ...parseTiles('k1 k2 k3'),
    null,
    ...Array(10).fill(null),
  ];
  expect(rows(moveRackTile(rack, 0, 17))[1]).toBe('k1 k2 r1 k3');
});

test('moves the tile in the way to the first free slot if the row is full', () => {
  const rack = toRackSlots(parseTiles(`r1 ${'k1 '.repeat(14)}${'y1 '.repeat(15)}`));
  const moved = moveRackTile(rack, 0, 20);
  expect([formatTiles([moved[0]]), formatTiles([moved[20]])]).toEqual(['y1', 'r1']);
  expect(filledTiles(moved)).toHaveLength(30);
});
