/** Returns which fraction of the current period has passed at the time `t`. `delay` is added to `t`. */
export function cycle(t: number, period: number, delay = 0): number {
  'worklet';
  return ((((t + delay) % period) + period) % period) / period;
}

/** Rises to 1 and falls back to 0 while `p` goes from 0 to 1. */
export function riseAndFall(p: number): number {
  'worklet';
  return 0.5 - 0.5 * Math.cos(2 * Math.PI * p);
}

export function lerp(a: number, b: number, p: number): number {
  'worklet';
  return a + (b - a) * Math.min(1, Math.max(0, p));
}
