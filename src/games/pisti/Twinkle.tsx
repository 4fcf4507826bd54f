/*
 * Draws a four-pointed star that pulses between small and faint and large and bright. `PACES` is
 * built once when the module loads, so twinkles with the same pace share one animation, and `Star`
 * can also be drawn alone, without motion.
 */
import { StyleSheet } from 'react-native';
import Animated from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';
import { backAndForthAnimation } from '../../ui/bakedAnimation';

interface TwinkleProps {
  x: number;
  y: number;
  size: number;
  color: string;
  /** Index in `PACES`. */
  pace: number;
}

/**
 * Each pair is a duration and a delay, which keep stars of different paces out of step.
 */
const PACES = [
  [800, 0],
  [950, 600],
  [1100, 1100],
].map(([duration, delay]) =>
  backAndForthAnimation(
    { opacity: 0.15, transform: [{ scale: 0.5 }] },
    { opacity: 1, transform: [{ scale: 1.2 }] },
    duration,
    delay,
  ),
);

export const Twinkle = ({ x, y, size, color, pace }: TwinkleProps) => (
  <Animated.View style={[styles.twinkle, { left: x, top: y }, PACES[pace]]}>
    <Star size={size} color={color} />
  </Animated.View>
);

export const Star = ({ size, color }: { size: number; color: string }) => (
  <Svg width={size} height={size} viewBox="0 0 24 24">
    <Path
      fill={color}
      d="M12 0C12.8 7.2 16.8 11.2 24 12C16.8 12.8 12.8 16.8 12 24C11.2 16.8 7.2 12.8 0 12C7.2 11.2 11.2 7.2 12 0Z"
    />
  </Svg>
);

const styles = StyleSheet.create({
  twinkle: { position: 'absolute', pointerEvents: 'none' },
});
