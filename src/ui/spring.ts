import {
  type AnimatableValue,
  type AnimationCallback,
  type ReduceMotion,
  withSpring as withAnySpring,
} from 'react-native-reanimated';

// By default, Reanimated's springs have a mass of 4 and a stiffness of 900. With as little damping as in this app, they
// would overshoot by far and swing for seconds. So create all springs here, where the stiffness is required and the
// mass defaults to 1.

export interface Spring {
  stiffness: number;
  damping: number;
  mass?: number;
  velocity?: number;
  overshootClamping?: boolean;
  /** The spring stops when this fraction of its initial energy is left. Must be above 0. */
  energyThreshold?: number;
  reduceMotion?: ReduceMotion;
}

/**
 * Once only this fraction of a spring's energy is left, the rest of the movement is invisible. With Reanimated's own
 * default, most springs would run for about a third longer.
 */
const INVISIBLE_ENERGY = 1e-6;

/** Animates a value with a spring. */
export function withSpring<Value extends AnimatableValue>(to: Value, spring: Spring, callback?: AnimationCallback) {
  'worklet';
  return withAnySpring(to, { mass: 1, energyThreshold: INVISIBLE_ENERGY, ...spring }, callback);
}

interface Springy<Motion> {
  stiffness(value: number): Motion;
  damping(value: number): Motion;
  mass(value: number): Motion;
}

/** Applies a spring to the animation with which a view enters, exits or moves to its new place. */
export const applySpringToAnimation = <Motion extends Springy<Motion>>(
  motion: { springify(): Motion },
  { stiffness, damping, mass = 1 }: Spring,
): Motion => motion.springify().stiffness(stiffness).damping(damping).mass(mass);
