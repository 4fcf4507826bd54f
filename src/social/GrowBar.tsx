import { useEffect } from 'react';
import { type ColorValue, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withDelay, withTiming } from 'react-native-reanimated';
import { AppGradient } from '../ui/AppGradient';
import { useDecorReduced } from '../ui/reducedMotion';

interface GrowBarProps {
  /** Fill level, from 0 to 1. */
  value: number;
  /** Colours of the gradient, from left to right. */
  colors: readonly [ColorValue, ColorValue];
  duration?: number;
  delay?: number;
  /** Style of the track, including its height. */
  style: StyleProp<ViewStyle>;
}

const RIGHT = { x: 1, y: 0 };
const LEFT = { x: 0, y: 0 };

/** A bar that grows to its value. */
export function GrowBar({ value, colors, duration = 900, delay = 0, style }: GrowBarProps) {
  const reduced = useDecorReduced();
  const to = Math.min(1, Math.max(0, value));
  const fill = useSharedValue(reduced ? to : 0);
  useEffect(() => {
    fill.value = reduced ? to : withDelay(delay, withTiming(to, { duration, easing: Easing.out(Easing.cubic) }));
  }, [fill, to, duration, delay, reduced]);
  // Moves the fill in from the left. Animating its width instead would cause a layout in each frame.
  const slide = useAnimatedStyle(() => ({ transform: [{ translateX: `${100 * (fill.value - 1)}%` }] }));
  return (
    <View style={[styles.track, style]}>
      <Animated.View style={[styles.fill, styles.whole, { backgroundColor: colors[0] }, slide]}>
        {/* As wide as the part that is visible after the animation, so that this part shows the whole gradient. */}
        <AppGradient colors={colors} start={LEFT} end={RIGHT} style={[styles.fill, { width: `${100 * to}%` }]} />
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  track: { overflow: 'hidden', borderWidth: 0, borderRadius: 999 },
  fill: { position: 'absolute', top: 0, right: 0, bottom: 0, borderRadius: 999 },
  whole: { left: 0 },
});
