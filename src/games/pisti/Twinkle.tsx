import { StyleSheet } from 'react-native';
import Animated, { interpolate, type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';

interface TwinkleProps {
  x: number;
  y: number;
  size: number;
  color: string;
  v: SharedValue<number>;
}

export function Twinkle({ x, y, size, color, v }: TwinkleProps) {
  const shining = useAnimatedStyle(() => ({
    opacity: interpolate(v.value, [0, 1], [0.15, 1]),
    transform: [{ scale: interpolate(v.value, [0, 1], [0.5, 1.2]) }],
  }));
  return (
    <Animated.View style={[styles.twinkle, { left: x, top: y }, shining]}>
      <Star size={size} color={color} />
    </Animated.View>
  );
}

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
