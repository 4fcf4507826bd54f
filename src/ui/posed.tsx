import { type ReactNode, useCallback } from 'react';
import type { StyleProp, ViewProps, ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { cycle } from './cycle';
import { useClockHeld, useStageClock } from './stageClock';

export type Pose = Pick<ViewStyle, 'opacity' | 'transform'>;

export interface PosedProps {
  /** How the piece stands at each part of its period, from 0 to 1. A worklet that is made once. */
  look: (p: number) => Pose;
  period: number;
  /** How far into its period it is at the start. */
  delay?: number;
  /** It stands like this and doesn't move. */
  rest?: Pose | false;
  style?: StyleProp<ViewStyle>;
  pointerEvents?: ViewProps['pointerEvents'];
  children?: ReactNode;
}

/** A piece that keeps moving with the clock of the stage. */
export function Posed({ look, period, delay = 0, rest = false, style, pointerEvents = 'none', children }: PosedProps) {
  const clock = useStageClock();
  const moving = useAnimatedStyle(() => rest || look(cycle(clock.value, period, delay)));
  return <Animated.View style={[{ pointerEvents }, style, moving]}>{children}</Animated.View>;
}

/** Lets all pieces stand while something else needs every frame, and go on from there. */
export function useHold(): (held: boolean) => void {
  const clock = useClockHeld();
  return useCallback(
    (held) => {
      clock.value = held;
    },
    [clock],
  );
}
