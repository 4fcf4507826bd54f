/*
 * Animates a board tile when it arrives, when its meld is confirmed and when it is removed. One
 * shared value moves the tile into place and the other lights it up; both feed the same scale, so
 * the two effects can overlap. With reduced motion, the tile appears, changes and leaves without a
 * show.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { type StyleProp, StyleSheet, type ViewProps, type ViewStyle } from 'react-native';
import Animated, {
  cancelAnimation,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSequence,
  withSpring,
  withTiming,
  ZoomOut,
} from 'react-native-reanimated';
import { useSystemReducedMotion } from '../../ui/perf';

/**
 * The damping is well below the critical value of about 28, so the tile overshoots its place
 * before it settles.
 */
const DROP = { damping: 11, stiffness: 320, mass: 0.6 };
const LEAVE = ZoomOut.duration(170);

interface MeldTilePopProps {
  /** Drops in when it is first shown. */
  fresh: boolean;
  delay: number;
  /** Lights up when this turns false: the meld is played. */
  pending: boolean;
  style?: StyleProp<ViewStyle>;
  pointerEvents?: ViewProps['pointerEvents'];
  children: ReactNode;
}

/** A tile on the board, as it comes, is confirmed, and goes. */
export function MeldTilePop({ fresh, delay, pending, style, pointerEvents, children }: MeldTilePopProps) {
  const still = useSystemReducedMotion();
  // Decided once on mounting. Later changes of `fresh` don't make the tile drop again.
  const [drops] = useState(fresh && !still);
  const drop = useSharedValue(drops ? 0 : 1);
  const glow = useSharedValue(0);
  const wasPending = useRef(pending);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a tile drops in once
  useEffect(() => {
    if (drops) {
      drop.value = withDelay(delay, withSpring(1, DROP));
      glow.value = withDelay(
        delay + 60,
        withSequence(withTiming(1, { duration: 120 }), withTiming(0, { duration: 620 })),
      );
    }
    return () => {
      cancelAnimation(drop);
      cancelAnimation(glow);
    };
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: only the change of `pending` counts
  useEffect(() => {
    // On the first run the ref equals `pending`, so a tile that mounts already confirmed doesn't
    // light up here.
    if (wasPending.current && !pending && !still) {
      glow.value = withDelay(delay, withSequence(withTiming(1, { duration: 110 }), withTiming(0, { duration: 520 })));
    }
    wasPending.current = pending;
  }, [pending]);

  const falling = useAnimatedStyle(() => {
    // At 0 the tile is invisible, 18 points too high, tilted by 12 degrees and at 45% of its size.
    // It is opaque from 0.4 on (2.5 × 0.4 = 1), and the limit on opacity matters when the spring
    // overshoots 1.
    const d = drop.value;
    return {
      opacity: Math.min(1, 2.5 * d),
      transform: [
        { translateY: -18 * (1 - d) },
        { scale: 0.45 + 0.55 * d + 0.1 * glow.value },
        { rotate: `${-12 * (1 - d)}deg` },
      ],
    };
  });
  const glowing = useAnimatedStyle(() => ({ opacity: glow.value, transform: [{ scale: 1 + 0.18 * glow.value }] }));
  return (
    <Animated.View exiting={still ? undefined : LEAVE} pointerEvents={pointerEvents} style={[styles.place, style]}>
      <Animated.View style={[styles.tile, falling]}>
        {children}
        <Animated.View style={[styles.glow, glowing]} />
      </Animated.View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  place: { position: 'absolute' },
  tile: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  glow: {
    position: 'absolute',
    left: -1,
    top: -1,
    right: -1,
    bottom: -1,
    borderWidth: 1.5,
    borderRadius: 3,
    borderColor: '#FFE08A',
    backgroundColor: 'rgba(255, 224, 138, 0.32)',
    boxShadow: '0px 0px 6px rgba(255, 211, 94, 0.8)',
    pointerEvents: 'none',
  },
});
