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
/** Scale of a side that is seen edge-on. The side is then too thin to be visible. */
const MIN_SCALE = 0.001;

type Axis = 'x' | 'y';

interface FlipCardProps {
  front: ReactNode;
  back: ReactNode;
  /** Whether the card is face up */
  shown: boolean;
  width: number;
  height: number;
  /** The axis around which the card turns: "y" narrows it, "x" flattens it. */
  axis?: Axis;
  delay?: number;
}

/**
 * A card that turns over when `shown` changes. A card that is face up from the start turns over once it is mounted, so
 * the player sees it happen. If decoration is off, the other side appears at once.
 */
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
  /** Values of `turned` at which the side is seen edge-on, and at which it is fully visible */
  from: number;
  to: number;
  children: ReactNode;
}

function Side({ turned, axis, from, to, children }: SideProps) {
  const sideStyle = useAnimatedStyle(() => {
    // 0 when seen edge-on, 1 when fully visible, and negative while the other side is up
    const fraction = (turned.value - from) / (to - from);
    const size = interpolate(fraction, [0, 1], [MIN_SCALE, 1], 'clamp');
    const opacity = interpolate(fraction, [0, 0.02], [0, 1], 'clamp');
    return { opacity, transform: [axis === 'y' ? { scaleX: size } : { scaleY: size }] };
  });
  return <Animated.View style={[StyleSheet.absoluteFill, sideStyle]}>{children}</Animated.View>;
}
