import type { ViewStyle } from 'react-native';
import { css } from 'react-native-reanimated';

export type Transform =
  | { translateX: number }
  | { translateY: number }
  | { scale: number }
  | { scaleX: number }
  | { scaleY: number }
  | { rotate: string }
  | { rotateX: string }
  | { rotateY: string }
  | { perspective: number };

export interface PiecePose {
  opacity?: number;
  width?: number;
  transform?: readonly Transform[];
}

/** Returns a shift from the piece's own position, followed by any other transforms. */
export const moveTransforms = (translateX: number, translateY: number, ...more: Transform[]): Transform[] => [
  { translateX },
  { translateY },
  ...more,
];

interface Stop {
  at: number;
  pose: PiecePose;
}

/** The keyframes of one loop. `name` is for Reanimated, and `stops` are for `interpolateKeyframePose`. */
export interface Keyframes {
  name: ReturnType<typeof css.keyframes>;
  stops: readonly Stop[];
}

const PERCENT: Record<string, number> = { from: 0, to: 100 };

/**
 * Creates a set of keyframes from poses by percentage: `{ '0%, 40%': { opacity: 0 }, '52%, 100%': { opacity: 1 } }`.
 * Call it at module level, because a new set restarts the animation.
 *
 * A pose's list of transforms doesn't have to be complete. This function adds the missing ones, with values that have
 * no effect. Without them, the animation might interpolate matrices, and whole turns would be lost.
 */
export function keyframes(poses: Record<string, PiecePose>): Keyframes {
  const order = movesOf(Object.values(poses));
  const stops = Object.entries(poses)
    .flatMap(([key, pose]) =>
      key
        .split(',')
        .map((part) => ({ at: PERCENT[part.trim()] ?? Number.parseFloat(part), pose: completePose(pose, order) })),
    )
    .sort((a, b) => a.at - b.at);
  const posesByPercent = stops.map(({ at, pose }) => [`${at}%`, pose] as const);
  return { name: css.keyframes(Object.fromEntries(posesByPercent) as Record<string, ViewStyle>), stops };
}

type Row = readonly [opacity: number, x?: number, y?: number, turn?: number, scale?: number];

/** Creates keyframes from a table: opacity, x, y, rotation in degrees and scale at each moment. */
export const keyframesFromRows = (rows: Record<string, Row>): Keyframes =>
  keyframes(
    Object.fromEntries(
      Object.entries(rows).map(([key, [opacity, x = 0, y = 0, turn = 0, scale = 1]]) => [
        key,
        { opacity, transform: [{ translateX: x }, { translateY: y }, { rotate: `${turn}deg` }, { scale }] },
      ]),
    ),
  );

const kindOf = (move: Transform) => Object.keys(move)[0];

/** Returns the kinds of all transforms in the poses, starting with those of the longest list. */
function movesOf(poses: readonly PiecePose[]): string[] {
  const lists = poses.map(({ transform = [] }) => transform.map(kindOf)).sort((a, b) => b.length - a.length);
  const order = [...(lists[0] ?? [])];
  for (const list of lists) for (const kind of list) if (!order.includes(kind)) order.push(kind);
  return order;
}

const NEUTRAL_MOVES: Record<string, Transform> = {
  translateX: { translateX: 0 },
  translateY: { translateY: 0 },
  scale: { scale: 1 },
  scaleX: { scaleX: 1 },
  scaleY: { scaleY: 1 },
  rotate: { rotate: '0deg' },
  rotateX: { rotateX: '0deg' },
  rotateY: { rotateY: '0deg' },
  perspective: { perspective: 600 },
};

function completePose({ transform, ...rest }: PiecePose, order: readonly string[]): PiecePose {
  if (!transform || order.length === 0) return { ...rest, ...(transform && { transform }) };
  return {
    ...rest,
    transform: order.map((kind) => transform.find((move) => kindOf(move) === kind) ?? NEUTRAL_MOVES[kind]),
  };
}

/**
 * Returns a piece's pose at a moment of its loop, from 0 to 1, without easing. Leaves out properties that aren't set at
 * both 0% and 100%.
 *
 * Add the pose to the style of a new piece. A phone renders the piece once in that style before the animation starts,
 * so without the pose, the piece could flash.
 */
export function interpolateKeyframePose({ stops }: Keyframes, fraction: number): PiecePose {
  const percent = 100 * fraction;
  return {
    ...between(stops, percent, 'opacity', mixNumbers),
    ...between(stops, percent, 'width', mixNumbers),
    ...between(stops, percent, 'transform', (a, b, t) => a.map((move, i) => mixMoves(move, b[i], t))),
  };
}

function between<Key extends keyof PiecePose>(
  stops: readonly Stop[],
  percent: number,
  key: Key,
  mix: (a: NonNullable<PiecePose[Key]>, b: NonNullable<PiecePose[Key]>, t: number) => PiecePose[Key],
): PiecePose {
  const definedStops = stops.filter(({ pose }) => pose[key] !== undefined);
  if (definedStops[0]?.at !== 0 || definedStops.at(-1)?.at !== 100) return {};
  const nextIndex = Math.max(
    1,
    definedStops.findIndex(({ at }) => at >= percent),
  );
  const [a, b] = [definedStops[nextIndex - 1], definedStops[nextIndex] ?? definedStops[nextIndex - 1]];
  const t = b.at > a.at ? (percent - a.at) / (b.at - a.at) : 0;
  return { [key]: mix(a.pose[key]!, b.pose[key]!, t) };
}

const mixNumbers = (a: number, b: number, t: number) => a + (b - a) * t;

function mixMoves(a: Transform, b: Transform, t: number): Transform {
  const [kind, from] = Object.entries(a)[0];
  const to = Object.values(b)[0] as number | string;
  const value = mixNumbers(Number.parseFloat(from), Number.parseFloat(String(to)), t);
  return { [kind]: typeof from === 'string' ? `${value}deg` : value } as unknown as Transform;
}

// ---- Shared animations

const floats = new Map<number, Keyframes>();
const sways = new Map<number, Keyframes>();
const taps = new Map<string, Keyframes>();

function cachedSet<Key>(sets: Map<Key, Keyframes>, key: Key, make: () => Keyframes): Keyframes {
  const set = sets.get(key) ?? make();
  sets.set(key, set);
  return set;
}

/** Keyframes of a piece that bobs gently up and down. */
export const kfFloat = (n = 6): Keyframes =>
  cachedSet(floats, n, () =>
    keyframes({ '0%, 100%': { transform: [{ translateY: 0 }] }, '50%': { transform: [{ translateY: -n }] } }),
  );

export const kfSway = (n = 7): Keyframes =>
  cachedSet(sways, n, () =>
    keyframes({ '0%, 100%': { transform: [{ rotate: `${-n}deg` }] }, '50%': { transform: [{ rotate: `${n}deg` }] } }),
  );

/** Keyframes of a ring that appears under a finger at `a` percent of the loop and has faded by `b` percent. */
export const kfTap = (a = 0, b = 32): Keyframes =>
  cachedSet(taps, `${a} ${b}`, () =>
    keyframes({
      [a > 0 ? `0%, ${a}%` : '0%']: { opacity: 0, transform: [{ scale: 0.6 }] },
      [`${a + 4}%`]: { opacity: 0.95, transform: [{ scale: 0.8 }] },
      [`${b}%, 100%`]: { opacity: 0, transform: [{ scale: 1.7 }] },
    }),
  );

export const kfTwinkle = keyframes({
  '0%, 100%': { opacity: 0.15, transform: [{ scale: 0.5 }] },
  '50%': { opacity: 0.95, transform: [{ scale: 1.2 }] },
});

export const kfHalo = keyframes({
  '0%, 100%': { opacity: 0.55, transform: [{ scale: 0.94 }] },
  '50%': { opacity: 1, transform: [{ scale: 1.08 }] },
});

export const kfSpin = keyframes({
  from: { transform: [{ rotate: '0deg' }] },
  to: { transform: [{ rotate: '360deg' }] },
});
