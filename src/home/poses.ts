import { lerp, riseAndFall } from '../ui/cycle';
import { ringDelta } from './stageLook';

// Poses of the stage's moving pieces, computed only from the clock, the ring's position and the drag.

/** Pose of a slide. The middle one follows the finger, tilts and shrinks; its neighbours move about half as far. */
export function carouselSlidePose(index: number, n: number, pos: number, drag: number) {
  'worklet';
  // Distance from the middle in slides; negative to the left.
  const distance = ringDelta(pos, index, n);
  const m = Math.abs(distance);
  const middle = Math.max(0, 1 - m);
  const offset = m <= 1 ? lerp(0, 152, m) : lerp(152, 250, m - 1);
  const scale = m <= 1 ? lerp(1, 0.56, m) : lerp(0.56, 0.4, m - 1);
  return {
    opacity: m <= 1 ? lerp(1, 0.5, m) : lerp(0.5, 0, m - 1),
    transform: [
      { translateX: (distance < 0 ? -offset : offset) + drag * (0.55 + 0.45 * middle) },
      { rotate: `${(middle * drag) / 40}deg` },
      { scale: scale * (1 - middle * Math.min(Math.abs(drag) / 900, 0.12)) },
    ],
  };
}

/** Strength of a game's light: 1 while the ring rests on the game. */
export function gameLightStrength(index: number, n: number, pos: number): number {
  'worklet';
  return Math.max(0, 1 - Math.abs(ringDelta(pos, index, n)));
}

/** Opacity of the lamps on the middle podium. They go out when it is dragged aside or `pos` is between two games. */
export function lampStrength(pos: number, drag: number): number {
  'worklet';
  return Math.max(0, 1 - Math.abs(drag) / 30 - 6 * Math.abs(pos - Math.round(pos)));
}

// Looping animations. `p` is the progress through the period, from 0 to 1.

/** Sparks accelerate upwards and fade. */
export function sparkPose(p: number) {
  'worklet';
  return {
    opacity: p < 0.2 ? p / 0.2 : 1 - (p - 0.2) / 0.8,
    transform: [{ translateY: 18 - 128 * p * p }, { scale: 0.6 + 0.5 * p }],
  };
}

export function torchPose(p: number) {
  'worklet';
  const w = riseAndFall(p);
  return {
    opacity: lerp(0.55, 0.9, w),
    transform: [{ translateX: lerp(-26, 26, w) }, { rotate: `${lerp(-3, 3, w)}deg` }],
  };
}

/** The ring on the floor pulses. */
export function floorRingPose(p: number) {
  'worklet';
  const w = riseAndFall(p);
  return { opacity: lerp(0.6, 1, w), transform: [{ scale: lerp(1, 1.045, w) }] };
}

/** Returns by how many games a swipe turns the ring. A long drag always counts, a short one only if it is flung. */
export function swipeStep(distance: number, velocity: number): -1 | 0 | 1 {
  'worklet';
  if (Math.abs(distance) > 45) return distance < 0 ? 1 : -1;
  if (Math.abs(velocity) > 700) return velocity < 0 ? 1 : -1;
  return 0;
}
