import { type ReactNode, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  interpolate,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import { useDecorReduced } from '../../ui/reducedMotion';

export const FLIP_MS = 700;
/** A side without any width would lose its place on some phones. */
const THIN = 0.001;

type Axis = 'x' | 'y';

interface FlipCardProps {
  front: ReactNode;
  back: ReactNode;
  /** The face is turned up. */
  shown: boolean;
  width: number;
  height: number;
  /** What the card turns about: "y" narrows it, "x" flattens it. */
  axis?: Axis;
  delay?: number;
}

/** A card that is first drawn with its face up turns it up before the player's eyes. */
export function FlipCard({ front, back, shown, width, height, axis = 'y', delay = 0 }: FlipCardProps) {
  const reduced = useDecorReduced();
  const turned = useSharedValue(shown && reduced ? 1 : 0);

  useEffect(() => {
    const side = shown ? 1 : 0;
    if (reduced) {
      turned.value = side;
      return;
    }
    turned.value = withDelay(delay, withTiming(side, { duration: FLIP_MS, easing: Easing.inOut(Easing.cubic) }));
    return () => cancelAnimation(turned);
  }, [shown, reduced, delay, turned]);

  return (
    <View style={{ width, height }}>
      <Side turned={turned} axis={axis} from={0.5} to={0}>
        {back}
      </Side>
      <Side turned={turned} axis={axis} from={0.5} to={1}>
        {front}
      </Side>
    </View>
  );
}

interface SideProps {
  turned: SharedValue<number>;
  axis: Axis;
  /** Where the side is a mere line, and where it lies flat. */
  from: number;
  to: number;
  children: ReactNode;
}

function Side({ turned, axis, from, to, children }: SideProps) {
  const pose = useAnimatedStyle(() => {
    // From 0 as a line to 1 as a whole side, whichever way the card turns.
    const part = (turned.value - from) / (to - from);
    const size = interpolate(part, [0, 1], [THIN, 1], 'clamp');
    const opacity = interpolate(part, [0, 0.02], [0, 1], 'clamp');
    return { opacity, transform: [axis === 'y' ? { scaleX: size } : { scaleY: size }] };
  });
  return <Animated.View style={[StyleSheet.absoluteFill, pose]}>{children}</Animated.View>;
}
