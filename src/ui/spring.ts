import {
  type AnimatableValue,
  type AnimationCallback,
  type ReduceMotion,
  withSpring as withAnySpring,
} from 'react-native-reanimated';

// Where nothing is said, Reanimated's springs weigh 4 and pull with 900: they shoot far beyond their goal and sway for
// seconds. So all springs come from here, where each says how it pulls and weighs 1.

export interface Spring {
  stiffness: number;
  damping: number;
  mass?: number;
  velocity?: number;
  overshootClamping?: boolean;
  /** It stops when only this part of its first energy is left; above 0. */
  energyThreshold?: number;
  reduceMotion?: ReduceMotion;
}

/** What is left of a movement by then can't be seen. Reanimated itself would go on drawing it for half as long again. */
const OVER = 1e-6;

/** Moves a value like something that hangs on a spring. */
export function withSpring<Value extends AnimatableValue>(to: Value, spring: Spring, callback?: AnimationCallback) {
  'worklet';
  return withAnySpring(to, { mass: 1, energyThreshold: OVER, ...spring }, callback);
}

interface Springy<Motion> {
  stiffness(value: number): Motion;
  damping(value: number): Motion;
  mass(value: number): Motion;
}

/** Lets a view come in or go on a spring. */
export const onSpring = <Motion extends Springy<Motion>>(
  motion: { springify(): Motion },
  { stiffness, damping, mass = 1 }: Spring,
): Motion => motion.springify().stiffness(stiffness).damping(damping).mass(mass);
