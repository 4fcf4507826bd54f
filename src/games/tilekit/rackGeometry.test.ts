/*
 * Pins the rack's arithmetic to worked numbers: slot and tile sizes, slot positions, and the way
 * back from a touch to a slot. The hit tests take their slot size and origin from `computeLayout`,
 * so drawing and touch must agree on them. The last test covers the distances that tell a tap on a
 * pile from a drag.
 */
import { isDragMove, missedDropIsTap } from './pileTouch';
import {
  computeLayout,
  hitOccupiedIndex,
  indexToPosition,
  positionToIndex,
  rackHeightFor,
  rackWidthFor,
  tileHForRow,
} from './rackGeometry';
import { RACK_COLS, RACK_ROWS } from './rules/rackSize';

const round = (values: object) =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [name, Math.round(value * 100) / 100]));

test('sizes tiles to fill the rack, and centres or spreads them if its height limits their size', () => {
  expect(round(computeLayout(320, 120))).toMatchObject({ slotH: 53, slotW: 20.27, tileW: 19, tileH: 26, originX: 8 });
  // Height limits tiles to 35 by 26 here, so 15 slots of 27.37 leave 94.74 free on each side.
  const low = computeLayout(600, 100, false, 0.75);
  expect(round(low)).toMatchObject({ slotH: 43, slotW: 27.37, tileW: 26, tileH: 35, originX: 94.74 });
  const spread = computeLayout(600, 100, true, 0.75);
  expect(round(spread)).toMatchObject({ slotW: 38.93, tileW: 36, tileH: 35, originX: 8 });
  // Tiles are centred in their slots: 94.74 + (27.37 - 26) / 2 gives 95.42. Slot 16 is the second
  // row's second column.
  const at = (slot: number) =>
    round(indexToPosition(slot, low.slotW, low.slotH, low.tileW, low.tileH, low.originX, RACK_COLS));
  expect([at(0), at(16)]).toEqual([
    { x: 95.42, y: 12 },
    { x: 122.79, y: 55 },
  ]);
  // A row of 4 still gives a tile height of 10, the lower limit.
  expect([30, 48, 20, 4].map(tileHForRow)).toEqual([23, 40, 13, 10]);
  expect([rackHeightFor(40), rackHeightFor(30), rackWidthFor(30), rackWidthFor(30, 0, 10)]).toEqual([
    110, 88, 490, 332,
  ]);
});

test('a touch hits the tile under the finger, or the nearest one within reach', () => {
  const { slotW, slotH, originX } = computeLayout(476, 94);
  // Slot 4 stays empty between two tiles, so touches in it test the reach from either side.
  const occupied = Array.from({ length: 30 }, (_, slot) => (slot === 3 || slot === 5 ? 1 : 0));
  const hit = (col: number, y = 28) =>
    hitOccupiedIndex(originX + col * slotW, y, slotW, slotH, occupied, originX, RACK_COLS, RACK_ROWS);
  expect(hit(3.5)).toBe(3);
  expect(hit(4.02)).toBe(3);
  expect(hit(4.98)).toBe(5);
  // These touches are too far from any tile to hit one.
  expect(hit(4.5)).toBe(-1);
  expect(hit(9)).toBe(-1);
  expect(positionToIndex(originX - 1, 20, slotW, slotH, originX, RACK_COLS, RACK_ROWS)).toBe(-1);
  // One slot height below the top padding of 8, the second row starts at index 15.
  expect(positionToIndex(originX + 1, 8 + slotH, slotW, slotH, originX, RACK_COLS, RACK_ROWS)).toBe(15);
  expect(hitOccupiedIndex(10, 10, 0.5, 0.5, occupied, originX, RACK_COLS, RACK_ROWS)).toBe(-1);
});

test('a press on a pile is a tap unless the finger clearly moves away', () => {
  // Both limits are exclusive: 6 and 8 make exactly 10, which isn't a drag yet.
  expect([isDragMove(6, 8), isDragMove(6, 8.1)]).toEqual([false, true]);
  expect([missedDropIsTap(0, 35.9), missedDropIsTap(0, 36)]).toEqual([true, false]);
});
