import { lerp, swell } from '../ui/cycle';
import { ringDelta } from './stageLook';

// Where every moving piece of the stage stands, worked out from the clock, the ring's position and the finger alone.

/** A slide under the finger: the middle one follows it, leans and shrinks, its neighbours come along at half its pace. */
export function slidePose(place: number, n: number, pos: number, drag: number) {
  'worklet';
  // Negative to the left.
  const d = ringDelta(pos, place, n);
  const m = Math.abs(d);
  const middle = Math.max(0, 1 - m);
  const offset = m <= 1 ? lerp(0, 152, m) : lerp(152, 250, m - 1);
  const size = m <= 1 ? lerp(1, 0.56, m) : lerp(0.56, 0.4, m - 1);
  return {
    opacity: m <= 1 ? lerp(1, 0.5, m) : lerp(0.5, 0, m - 1),
    transform: [
      { translateX: (d < 0 ? -offset : offset) + drag * (0.55 + 0.45 * middle) },
      { rotate: `${(middle * drag) / 40}deg` },
      { scale: size * (1 - middle * Math.min(Math.abs(drag) / 900, 0.12)) },
    ],
  };
}

/** The light of a game is full while the ring rests on it. */
export function lightStrength(place: number, n: number, pos: number): number {
  'worklet';
  return Math.max(0, 1 - Math.abs(ringDelta(pos, place, n)));
}

/** The lamps belong to the podium in the middle, so they go out while it is away. */
export function lampsLit(pos: number, drag: number): number {
  'worklet';
  return Math.max(0, 1 - Math.abs(drag) / 30 - 6 * Math.abs(pos - Math.round(pos)));
}

// The pieces that move by themselves: `p` is the part of their period, from 0 to 1.

/** Sparks rise ever faster and go out. */
export function sparkPose(p: number) {
  'worklet';
  return {
    opacity: p < 0.2 ? p / 0.2 : 1 - (p - 0.2) / 0.8,
    transform: [{ translateY: 18 - 128 * p * p }, { scale: 0.6 + 0.5 * p }],
  };
}

export function torchPose(p: number) {
  'worklet';
  const w = swell(p);
  return {
    opacity: lerp(0.55, 0.9, w),
    transform: [{ translateX: lerp(-26, 26, w) }, { rotate: `${lerp(-3, 3, w)}deg` }],
  };
}

/** The ring on the floor breathes. */
export function ringPose(p: number) {
  'worklet';
  const w = swell(p);
  return { opacity: lerp(0.6, 1, w), transform: [{ scale: lerp(1, 1.045, w) }] };
}

/** The places that a swipe turns the ring by: a long drag counts whatever the finger did last, a short one when flung. */
export function swipeStep(distance: number, velocity: number): -1 | 0 | 1 {
  'worklet';
  if (Math.abs(distance) > 45) return distance < 0 ? 1 : -1;
  if (Math.abs(velocity) > 700) return velocity < 0 ? 1 : -1;
  return 0;
}
