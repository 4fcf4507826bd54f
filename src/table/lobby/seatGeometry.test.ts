/*
 * Pins the seat coordinates of card tables and voice rooms, then checks the layout rules for each
 * game at each table size it offers. The exact coordinates catch accidental moves, while the last
 * test catches new positions that overlap or leave the drawing.
 */
import { GAME_KEYS, GAMES, type GameKey, normalizeOptions, seatCount } from '../../core/catalog';
import { FELT_H, FELT_W } from './feltParts';
import { ROOM_SCENE_H, ROOM_SCENE_W } from './sceneParts';
import { cardSlots, roomSpots } from './seatGeometry';

// A single player at `tavla` still gets the duel layout, because the total is raised to 2 before
// the lookup. Five at `batak` match no full table and get the four default seats.
test.each([
  ['pisti', 2, '155,268 155,14'],
  ['tavla', 1, '155,268 155,14'],
  ['pisti', 3, '158,247 297,144 19,144'],
  ['okey101', 3, '158,247 297,144 19,144'],
  ['okey', 4, '159,276 296,145 159,14 22,145'],
  ['renk', 2, '158,247 158,41'],
  ['renk', 4, '158,247 297,144 158,41 19,144'],
  ['batak', 5, '158,247 297,144 158,41 19,144'],
] as const)('%s seats %s players around a table, starting at the bottom', (game, total, places) => {
  expect(
    cardSlots(game, total)
      .map(({ ax, ay }) => `${ax},${ay}`)
      .join(' '),
  ).toBe(places);
});

// `renk` and five players of `casus` have no listed spots, so theirs lie on an ellipse. The second
// of five is at 72 degrees: 183 + 143 × 0.951 gives 319, and 158 + 112 × 0.309 gives 193.
test.each([
  ['ciz', 4, '183,270 326,167 183,40 40,167'],
  ['renk', 4, '183,270 326,158 183,46 40,158'],
  ['casus', 5, '183,270 319,193 267,67 99,67 47,193'],
] as const)('%s seats %s players in a room', (game, n, places) => expect(roomSpots(game, n).join(' ')).toBe(places));

// An overhang of 143 equals the reach, which doubles the horizontal distance from the middle: 306
// becomes 183 + 2 × 123 = 429. Heights don't change.
test('in a room that is wider than its drawing, the seats move apart', () =>
  expect(roomSpots('gece', 6, 143).join(' ')).toBe('183,270 429,235 429,95 183,46 -63,95 -63,235'));

/** Returns every number of seats that a table of the game can have. */
const seatCounts = (game: GameKey) => {
  // A game without an option for seats has one fixed number of them.
  const option = GAMES[game].options.find(({ seats }) => seats);
  const counts = option?.choices.map(({ value }) => seatCount(game, normalizeOptions(game, { [option.key]: value })));
  return counts ?? [GAMES[game].seats];
};

test.each(GAME_KEYS)('no two avatars of %s touch, and all stay inside the drawing', (game) => {
  for (const total of seatCounts(game)) {
    // Room spots are centres already, but card slots are top left corners and need half the size
    // added.
    const faces = GAMES[game].voice
      ? roomSpots(game, total).map(([x, y]) => ({ x, y, size: 46 }))
      : cardSlots(game, total).map(({ ax, ay, size }) => ({ x: ax + size / 2, y: ay + size / 2, size }));
    const [width, height] = GAMES[game].voice ? [ROOM_SCENE_W, ROOM_SCENE_H] : [FELT_W, FELT_H];
    // The default card layout has at most four seats, so a larger table would come up short here.
    expect(faces).toHaveLength(total);
    for (const [place, { x, y, size }] of faces.entries()) {
      const inside = Math.min(x, y, width - x, height - y) >= size / 2;
      // Compares only with later seats, so each pair is checked once. Avatars of 46 need centres
      // more than 56 apart.
      const apart = faces.slice(place + 1).every((other) => Math.hypot(other.x - x, other.y - y) > size + 10);
      // Including `total` and `place` makes a failure show which seat is wrong.
      expect({ total, place, inside, apart }).toEqual({ total, place, inside: true, apart: true });
    }
  }
});
