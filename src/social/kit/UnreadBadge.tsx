/*
 * Draws a count with two effects on top: the whole badge swells and springs back, while a ring
 * spreads out and fades. An effect compares each new count with the last one and starts both
 * animations if it has grown, unless motion is reduced.
 */
import { useEffect, useRef } from 'react';
import { type StyleProp, StyleSheet, Text, type TextStyle, type ViewStyle } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withSequence, withTiming } from 'react-native-reanimated';
import { useDecorReduced } from '../../ui/reducedMotion';
import { withSpring } from '../../ui/spring';

interface UnreadBadgeProps {
  count: number;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
}

const BACK = { damping: 7, stiffness: 260 };

/** Shows the number of unread messages, and pops when the shown number grows. */
export function UnreadBadge({ count, style, textStyle }: UnreadBadgeProps) {
  const reduced = useDecorReduced();
  // Starts with the first count, so a badge that appears with unread messages doesn't pop.
  const shown = useRef(count);
  const scale = useSharedValue(1);
  const ring = useSharedValue(1);
  useEffect(() => {
    const isMore = count > shown.current;
    // Stored before the early return, so that falls count too: after 3 → 1, a change to 2 pops
    // again.
    shown.current = count;
    if (!isMore || reduced) return;
    scale.value = withSequence(
      withTiming(1.35, { duration: 120, easing: Easing.out(Easing.quad) }),
      withSpring(1, BACK),
    );
    // Back to the start, since the last wave left the value at 1.
    ring.value = 0;
    ring.value = withTiming(1, { duration: 600, easing: Easing.out(Easing.cubic) });
  }, [count, reduced, scale, ring]);

  const pop = useAnimatedStyle(() => ({ transform: [{ scale: scale.value }] }));
  const wave = useAnimatedStyle(() => {
    const p = ring.value;
    // Halfway, at 0.5, the ring has an opacity of 0.3 and a scale of 1.45. At rest, with `p` at 1,
    // it is invisible.
    return { opacity: p > 0 && p < 1 ? (1 - p) * 0.6 : 0, transform: [{ scale: 1 + 0.9 * p }] };
  });
  return (
    <Animated.View style={[style, pop]}>
      <Animated.View style={[StyleSheet.absoluteFill, styles.ring, wave]} />
      <Text style={textStyle}>{count}</Text>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  ring: { borderWidth: 2, borderColor: '#FF4A47', borderRadius: 999, pointerEvents: 'none' },
});
