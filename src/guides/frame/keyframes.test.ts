/*
 * Checks that keyframes are completed and sorted, that poses between them are computed correctly,
 * and that equal shared animations are reused. The first two tests use the same `turn` fixture.
 */
import { interpolateKeyframePose, keyframes, kfFloat, kfTap } from './keyframes';

/**
 * The pose at 60% leaves out `opacity` and `translateY` on purpose: a missing transform is filled
 * in, a missing opacity isn't.
 */
const turn = keyframes({
  '0%, 20%': { opacity: 0, transform: [{ translateY: 30 }, { rotate: '0deg' }] },
  '60%': { transform: [{ rotate: '720deg' }] },
  to: { opacity: 1, transform: [{ translateY: 0 }, { rotate: '720deg' }] },
});

it("gives every pose the same transforms, so that rotations aren't interpolated as matrices", () => {
  expect(turn.stops.map(({ at, pose }) => [at, pose.transform?.map((move) => Object.keys(move)[0])])).toEqual(
    [0, 20, 60, 100].map((at) => [at, ['translateY', 'rotate']]),
  );
  expect(turn.stops[2].pose.transform).toEqual([{ translateY: 0 }, { rotate: '720deg' }]);
});

it('computes a pose at any moment of the loop', () => {
  expect(interpolateKeyframePose(turn, 0)).toEqual({ opacity: 0, transform: [{ translateY: 30 }, { rotate: '0deg' }] });
  // At 40%, the transforms are halfway between 20% and 60%. Opacity has no stop at 60%, so it runs
  // from 20% to 100%: 20 / 80 = 0.25.
  expect(interpolateKeyframePose(turn, 0.4)).toEqual({
    opacity: 0.25,
    transform: [{ translateY: 15 }, { rotate: '360deg' }],
  });
  expect(interpolateKeyframePose(turn, 1).opacity).toBe(1);
  // The opacity at 0% and 100% comes from the piece's own style. The function doesn't know that style, so it leaves out
  // the opacity.
  expect(interpolateKeyframePose(keyframes({ '50%': { opacity: 0.5 } }), 0.5)).toEqual({});
});

it('shares one set of keyframes between pieces that move alike', () => {
  expect(kfFloat()).toBe(kfFloat(6));
  // The peak comes 4 percent after the start. A start at 0 must not produce a second stop at 0%.
  expect(kfTap(10, 40).stops.map(({ at }) => at)).toEqual([0, 10, 14, 40, 100]);
  expect(kfTap().stops.map(({ at }) => at)).toEqual([0, 4, 32, 100]);
});
