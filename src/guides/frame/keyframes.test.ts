import { keyframes, kfFloat, kfTap, poseAt } from './keyframes';

const turn = keyframes({
  '0%, 20%': { opacity: 0, transform: [{ translateY: 30 }, { rotate: '0deg' }] },
  '60%': { transform: [{ rotate: '720deg' }] },
  to: { opacity: 1, transform: [{ translateY: 0 }, { rotate: '720deg' }] },
});

it('writes every movement into each pose, so that no turn is mixed as a matrix', () => {
  expect(turn.stops.map(({ at, pose }) => [at, pose.transform?.map((move) => Object.keys(move)[0])])).toEqual(
    [0, 20, 60, 100].map((at) => [at, ['translateY', 'rotate']]),
  );
  expect(turn.stops[2].pose.transform).toEqual([{ translateY: 0 }, { rotate: '720deg' }]);
});

it('knows how a piece looks at any moment of its loop', () => {
  expect(poseAt(turn, 0)).toEqual({ opacity: 0, transform: [{ translateY: 30 }, { rotate: '0deg' }] });
  expect(poseAt(turn, 0.4)).toEqual({ opacity: 0.25, transform: [{ translateY: 15 }, { rotate: '360deg' }] });
  expect(poseAt(turn, 1).opacity).toBe(1);
  // What isn't said from end to end is left to the piece's own style.
  expect(poseAt(keyframes({ '50%': { opacity: 0.5 } }), 0.5)).toEqual({});
});

it('keeps one set for all pieces that move alike', () => {
  expect(kfFloat()).toBe(kfFloat(6));
  expect(kfTap(10, 40).stops.map(({ at }) => at)).toEqual([0, 10, 14, 40, 100]);
  expect(kfTap().stops.map(({ at }) => at)).toEqual([0, 4, 32, 100]);
});
