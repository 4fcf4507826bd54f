/*
 * Checks tile values, the deal and the rack helpers with tiles written as short text. In that text
 * `*` is a real okey, `f` a false okey and `-` an empty slot. Deals use seeded random numbers, so
 * a failing one can be repeated.
 */
import { seededRng } from '../../random';
import { dealFrom } from '../../tilekit/rules/deal';
import { formatTiles, parseTiles, TEST_OKEY } from '../../tilekit/rules/testTiles';
import { resolveOkey, type Tile, tileFace } from '../../tilekit/rules/tiles';
import { adjacentGroups, dealGame, emptyRack, putTile, takeTile, takeTiles, tilePoints, toRackSlots } from './tiles';

// The okey is one above the indicator in the same colour, and 13 wraps round to 1. A false okey as
// the indicator gives yellow 1.
test.each([
  ['r12', 'red', 13],
  ['k13', 'black', 1],
  ['f', 'yellow', 1],
])('derives the okey from the indicator %s', (indicator, color, value) => {
  expect(resolveOkey(parseTiles(indicator)[0])).toEqual({ id: 'okey-resolved', color, value, isOkey: true });
});

test("counts real okeys as wild and worth 25 points, and false okeys as the okey's face", () => {
  const [wild, falseOkey, other] = parseTiles('* f r3');
  expect([wild, falseOkey, other].map((tile) => tilePoints(tile, TEST_OKEY))).toEqual([25, 7, 3]);
  expect(tileFace(wild, TEST_OKEY)).toBe('wild');
  expect(tileFace(falseOkey, TEST_OKEY)).toEqual({ color: 'blue', value: 7 });
  // Without a known okey, a false okey has no face to stand for and falls back to value 0.
  expect(tileFace(falseOkey, null)).toEqual({ color: 'red', value: 0 });
  expect(tilePoints(falseOkey, null)).toBe(0);
});

test('deals the whole deck and marks exactly the two okeys', () => {
  for (let seed = 0; seed < 50; seed++) {
    const { racks, stock, indicator, okey } = dealGame(4, seededRng(seed));
    // 22 + 3 × 21 + 20 makes 105 tiles; the indicator is the 106th.
    expect([...racks.map((rack) => rack.length), stock.length]).toEqual([22, 21, 21, 21, 20]);
    const all = [...racks.flat(), ...stock];
    expect(new Set([...all, indicator].map((tile) => tile.id)).size).toBe(106);
    const marked = all.filter((tile) => tile.isOkey);
    expect(marked.map((tile) => [tile.color, tile.value])).toEqual(marked.map(() => [okey.color, okey.value]));
    // The comparison above would also pass for an empty list, so the count is needed.
    expect(marked).toHaveLength(2);
  }
});

test('puts a false okey into the stock instead of turning it up as the indicator', () => {
  // The hands use up the 85 tiles at the end, so the two false okeys come up before r4. They join
  // the 18 left over, which makes a stock of 20.
  const deck: Tile[] = [...parseTiles('r1 '.repeat(18)), ...parseTiles('r4 f f'), ...parseTiles('k2 '.repeat(85))];
  const { indicator, stock } = dealFrom(deck, 4, 21, 0);
  expect(formatTiles([indicator])).toBe('r4');
  expect(stock).toHaveLength(20);
  expect(formatTiles(stock.slice(-2))).toBe('f f');
});

test('puts a tile into the chosen slot, or into the first free one', () => {
  const rack = toRackSlots(parseTiles('r1 r2 r3'));
  const [tile] = parseTiles('k9');
  expect(putTile(rack, tile, 20)[20]).toBe(tile);
  // Slot 1 is taken and slot 30 is past the end, so both calls fall back to slot 3.
  expect(putTile(rack, tile, 1)[3]).toBe(tile);
  expect(putTile(rack, tile, 30)[3]).toBe(tile);
  const full = toRackSlots(parseTiles('r1 '.repeat(30)));
  expect(putTile(full, tile)).toEqual(full);
});

test('leaves the slots of taken tiles empty', () => {
  const rack = toRackSlots(parseTiles('r1 r2 r3'));
  expect(formatTiles(takeTile(rack, rack[1]!.id).rack.slice(0, 3))).toBe('r1 - r3');
  expect(takeTile(rack, 'elsewhere')).toEqual({ rack, tile: null });
  // Tiles come back in rack order, not in the order of the ids, and an unknown id is ignored.
  const { rack: left, tiles: taken } = takeTiles(rack, [rack[2]!.id, 'elsewhere', rack[0]!.id]);
  expect([formatTiles(left.slice(0, 3)), formatTiles(taken)]).toEqual(['- r2 -', 'r1 r3']);
});

test('splits a rack into groups at gaps and at the end of a row', () => {
  let rack = emptyRack();
  parseTiles('r1 r2 r3 r4 r5').forEach((tile, i) => {
    // Slot 1 stays empty and splits r1 from r2. Slot 15 starts the second row, so r5 stands apart
    // from r4 in slot 14.
    rack = putTile(rack, tile, [0, 2, 13, 14, 15][i]);
  });
  expect(adjacentGroups(rack).map(formatTiles)).toEqual(['r1', 'r2', 'r3 r4', 'r5']);
});
