/*
 * Checks the calculations behind the stage without rendering anything: table counts and texts, the
 * geometry of the ring, swipes, slide poses and the podium's lamps. Inputs are plain numbers or
 * small table objects, and the tests share no mutable state. Slide poses go through `poseOf`,
 * which flattens the style for comparison. The lamp test rebuilds the combined brightness of the
 * overlaid pictures and derives from it when each lamp peaks.
 */
import type { GameKey } from '../core/catalog';
import type { Table } from '../core/store/records';
import { cycle } from '../ui/cycle';
import { getLampPictureTiming, LAMP_PICTURE_COUNT, lampFadePose, lampOpacity, PODIUM_LAMP_CENTRES } from './lamps';
import { carouselSlidePose, gameLightStrength, swipeStep } from './poses';
import { gameStats, mod, ringDelta, roomRange, rozetOf, stakeMeta } from './stageLook';

/**
 * By default three of four seats are taken, so each case overrides only what it is about. The cast
 * allows players without any fields, as only their number is counted.
 */
const table = (change: Partial<Table>): Table =>
  ({ id: 't', gameType: 'okey101', status: 'waiting', maxPlayers: 4, players: [{}, {}, {}], ...change }) as Table;

// A password only keeps a table from counting as open; its players still count as seated. A
// finished table adds to neither number.
test.each<[string, Partial<Table>, GameKey, [open: number, seated: number]]>([
  ['one seat is free', {}, 'okey101', [1, 3]],
  ['the table has a password', { hasPassword: true }, 'okey101', [0, 3]],
  ['no seat is free', { status: 'full', maxPlayers: 3 }, 'okey101', [0, 3]],
  ['the match is over', { status: 'finished' }, 'okey101', [0, 0]],
  ['the game is unknown, which counts as 101 Okey', { gameType: 'new' as GameKey }, 'okey101', [1, 3]],
  ['the table plays another game', {}, 'tavla', [0, 0]],
])('counts open tables and seated players if %s', (_situation, change, game, [open, seated]) => {
  expect(gameStats([table(change)], game)).toEqual({ open, seated });
});

test("shows the lowest and highest fee, preferably the service's limits, and nothing if one is missing", () => {
  expect(stakeMeta({ stakes: [5000, 1000] })).toBe('Min. 1K · Maks. 5K');
  expect(stakeMeta({ stakes: [500], min: 1000, max: 1_000_000 })).toBe('Min. 1K · Maks. 1M');
  // The upper limit alone isn't enough: with no stakes there is no lowest fee, so the text stays
  // empty.
  expect(stakeMeta({ stakes: [], max: 500 })).toBe('');
});

test('labels a game with a badge, and a voice game with its room size', () => {
  expect([rozetOf('okey', 'soon'), rozetOf('okey', 'on'), rozetOf('gece', 'on'), rozetOf('tavla', 'on')]).toEqual([
    'YAKINDA',
    'POPÜLER',
    'SESLİ',
    'YENİ',
  ]);
  expect([roomRange('gece'), roomRange('ciz'), roomRange('pisti')]).toEqual(['6–10 kişi', '4–8 kişi', undefined]);
});

test('the ring turns the shorter way, and forwards if both are equal', () => {
  expect([ringDelta(8, 0, 9), ringDelta(0, 8, 9), ringDelta(0, 2, 4), ringDelta(0, 0, 1)]).toEqual([1, -1, 2, 0]);
  // A ring without games gives 0, where a plain remainder would be NaN.
  expect([mod(-1, 9), mod(5, 0)]).toEqual([8, 0]);
});

test.each([
  ["a short slow drag doesn't turn the ring", -40, 0, 0],
  ['a long drag to the left turns to the next game', -60, 0, 1],
  ['a long drag to the right turns to the previous game', 60, 0, -1],
  ['a short fling turns the ring', 20, 900, -1],
  ["a short push doesn't turn the ring", 20, 600, 0],
  ['a long drag counts even if it is flung back', -60, 1000, 1],
])('%s', (_movement, distance, velocity, steps) => {
  expect(swipeStep(distance, velocity)).toBe(steps);
});

/**
 * Uses a ring of nine slides. The destructuring relies on the order translateX, rotate, scale, and
 * `parseFloat` drops the "deg".
 */
const poseOf = (place: number, pos: number, drag = 0) => {
  const { opacity, transform } = carouselSlidePose(place, 9, pos, drag);
  const [{ translateX }, { rotate }, { scale }] = transform as [
    { translateX: number },
    { rotate: string },
    { scale: number },
  ];
  return { x: translateX, turn: Number.parseFloat(rotate), scale, opacity };
};

test('places the slides around the selected one, even if the counter is below 0', () => {
  expect(poseOf(0, 0)).toEqual({ x: 0, turn: 0, scale: 1, opacity: 1 });
  expect(poseOf(8, 0)).toEqual({ x: -152, turn: 0, scale: 0.56, opacity: 0.5 });
  expect(poseOf(8, -1)).toEqual({ x: 0, turn: 0, scale: 1, opacity: 1 });
  // Three places away `lerp` gets 2 as its progress, so it has to stop at its end value:
  // extrapolated, the opacity would be -0.5.
  expect(poseOf(3, 0).opacity).toBe(0);
  expect([gameLightStrength(8, 9, -1), gameLightStrength(0, 9, 0.5), gameLightStrength(1, 9, 0)]).toEqual([1, 0.5, 0]);
});

test('the middle slide follows the finger, and its neighbours move about half as far', () => {
  // The tilt is 170 / 40 = 4.25 degrees. 170 / 900 exceeds the limit of 0.12, so the scale is 1 -
  // 0.12.
  expect(poseOf(0, 0, 170)).toEqual({ x: 170, turn: 4.25, scale: 0.88, opacity: 1 });
  expect(poseOf(1, 0, 170).x).toBeCloseTo(152 + 93.5);
});

test('the light runs from the left end of the podium to the right, and no lamp goes out', () => {
  const brightness = (t: number, lamp: number) => {
    let darkness = 1;
    for (let picture = 0; picture < LAMP_PICTURE_COUNT; picture += 1) {
      const { period, delay } = getLampPictureTiming(picture);
      // Each picture lets through what it doesn't cover, so the remaining darkness is a product.
      darkness *= 1 - lampOpacity(picture, lamp) * lampFadePose(cycle(t, period, delay)).opacity;
    }
    return 1 - darkness;
  };
  PODIUM_LAMP_CENTRES.forEach((_, lamp) => {
    const samples = Array.from({ length: 15 }, (_, index) => brightness(100 * index, lamp));
    // Correlates the 15 samples, which span 1500 ms, with one sine or cosine wave. The angle of
    // both results gives the peak more finely than the 100 ms steps.
    const component = (turn: (angle: number) => number) =>
      samples.reduce((sum, light, index) => sum + light * turn((2 * Math.PI * index) / 15), 0);
    // `atan2` can give a negative time; `ringDelta` below treats -700 and 800 ms as the same
    // moment.
    const brightestAt = (1500 * Math.atan2(component(Math.sin), component(Math.cos))) / (2 * Math.PI);
    // Each lamp is at its brightest 140 ms before its neighbour to the right.
    expect(Math.abs(ringDelta(brightestAt, 675 - 140 * lamp, 1500))).toBeLessThan(50);
    expect(Math.min(...samples)).toBeGreaterThan(0.3);
  });
});
