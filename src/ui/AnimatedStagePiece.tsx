import { type ReactNode, useCallback } from 'react';
import type { StyleProp, ViewProps, ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { cycle } from './cycle';
import { useStageClock, useStageClockStopFlag } from './stageClock';

export type StagePiecePose = Pick<ViewStyle, 'opacity' | 'transform'>;

export interface AnimatedStagePieceProps {
  /** Returns the piece's style at a point of its period, from 0 to 1. Has to be a worklet, created only once. */
  look: (p: number) => StagePiecePose;
  period: number;
  /** How far into its period the piece starts, in milliseconds. */
  delay?: number;
  /** A fixed pose that replaces the animation. */
  rest?: StagePiecePose | false;
  style?: StyleProp<ViewStyle>;
  pointerEvents?: ViewProps['pointerEvents'];
  children?: ReactNode;
}

/** A piece that is animated by the stage's clock. */
export function AnimatedStagePiece({
  look,
  period,
  delay = 0,
  rest = false,
  style,
  pointerEvents = 'none',
  children,
}: AnimatedStagePieceProps) {
  const clock = useStageClock();
  const moving = useAnimatedStyle(() => rest || look(cycle(clock.value, period, delay)));
  return <Animated.View style={[{ pointerEvents }, style, moving]}>{children}</Animated.View>;
}

/**
 * Returns a function that pauses the stage's pieces (true) while something else needs every frame, and then resumes
 * them (false) where they were.
 */
export function useSetStagePiecesPaused(): (held: boolean) => void {
  const clock = useStageClockStopFlag();
  return useCallback(
    (held) => {
      clock.value = held;
    },
    [clock],
  );
}
