/*
 * Hands a bounce callback to `useCoinTargetRef` and attaches the returned ref to an inner view,
 * while the outer view scales and tilts.
 */
import { type ReactNode, useCallback } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withSequence, withTiming } from 'react-native-reanimated';
import { useCoinTargetRef } from './coinFx';
import { withSpring } from './spring';

interface CoinTargetProps {
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** A view that coins fly to, and that bounces slightly as each of them lands. */
export function CoinTarget({ style, children }: CoinTargetProps) {
  const hit = useSharedValue(0);
  // A hit during a bounce replaces the running sequence, so bounces don't add up.
  const bump = useCallback(() => {
    hit.value = withSequence(withTiming(1, { duration: 70 }), withSpring(0, { damping: 7, stiffness: 300 }));
  }, [hit]);
  // `collapsable={false}` on the view with this ref stops Android from flattening it away.
  const target = useCoinTargetRef(bump);
  // At the peak of 1, the scale is 1.12 and the tilt -3 degrees.
  const bounceStyle = useAnimatedStyle(() => ({
    transform: [{ scale: 1 + 0.12 * hit.value }, { rotate: `${-3 * hit.value}deg` }],
  }));
  return (
    <Animated.View style={[style, bounceStyle]}>
      <View ref={target} collapsable={false} style={styles.inside}>
        {children}
      </View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({ inside: { flexGrow: 1 } });
