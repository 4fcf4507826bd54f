export const clamp01 = (v: number): number => {
  'worklet';
  return Math.min(1, Math.max(0, v));
};

export const mix = (a: number, b: number, t: number): number => {
  'worklet';
  return a + (b - a) * t;
};

/** One coordinate of a quadratic Bézier curve from `a` to `b` with the control point `c`. */
export const quad = (a: number, c: number, b: number, t: number): number => {
  'worklet';
  return (1 - t) ** 2 * a + 2 * (1 - t) * t * c + t ** 2 * b;
};

/** Returns 0 up to `e0`, 1 from `e1` on, and a smooth transition in between. */
export const smooth = (e0: number, e1: number, x: number): number => {
  'worklet';
  const t = clamp01((x - e0) / (e1 - e0));
  return t * t * (3 - 2 * t);
};

interface Point {
  x: number;
  y: number;
}

/**
 * Returns the point `distance` away from `from` in the direction of `to`, or straight below `from` if there is no `to`.
 */
export function towards(from: Point, to: Point | null | undefined, distance: number): Point {
  if (!to) return { x: from.x, y: from.y + distance };
  const dx = to.x - from.x;
  const dy = to.y - from.y;
  const length = Math.hypot(dx, dy) || 1;
  return { x: from.x + (dx / length) * distance, y: from.y + (dy / length) * distance };
}
