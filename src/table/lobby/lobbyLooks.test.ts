/*
 * Checks the fallback of `lookOf`, the split between voice and card games in `LOOKS`, and the
 * geometry of the `abs` and `angle` helpers.
 */
import { GAME_KEYS } from '../../core/catalog';
import { abs, angle, LOOKS, lookOf } from './lobbyLooks';

// 'toString' exists on every ordinary object's prototype, so this case fails if the lookup stops
// being limited to own properties.
test('an unknown game looks like 101 Okey', () => {
  expect(['okey', 'toString', '', undefined].map((game) => lookOf(game).key)).toEqual([
    'okey',
    'okey101',
    'okey101',
    'okey101',
  ]);
});

test('a voice game has a room and a tinted page, every other game a felt', () => {
  for (const game of GAME_KEYS) {
    const { voice, felt, room, pageTint } = LOOKS[game];
    expect([game, Boolean(felt), Boolean(room), Boolean(pageTint)]).toEqual([game, !voice, voice, voice]);
  }
});

test.each([
  [0, [0.5, 1], [0.5, 0]],
  [90, [0, 0.5], [1, 0.5]],
  [180, [0.5, 0], [0.5, 1]],
])('a gradient at %s degrees runs from %j to %j', (degrees, from, to) => {
  const { start, end } = angle(degrees);
  // Rounding hides the tiny errors of sine and cosine. Adding 0 turns a possible -0 into 0, which
  // `toEqual` would tell apart.
  const shown = [start.x, start.y, end.x, end.y].map((part) => Math.round(1000 * part) / 1000 + 0);
  expect(shown).toEqual([...from, ...to]);
});

test('a position without a size leaves the size open', () => {
  expect(abs(4, 8)).toEqual({ position: 'absolute', left: 4, top: 8 });
  expect(abs(4, 8, 0)).toEqual({ position: 'absolute', left: 4, top: 8, width: 0 });
});
