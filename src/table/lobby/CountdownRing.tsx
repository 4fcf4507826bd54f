import { useEffect } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  ReduceMotion,
  useAnimatedProps,
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle } from 'react-native-svg';
import { clamp01 } from '../../ui/easing';
import { useDecorReduced } from '../../ui/reducedMotion';
import { withSpring } from '../../ui/spring';
import { useSecondsToStart } from '../lobbySession';
import { round } from './lobbyLooks';

/**
 * Number of seconds that a full ring stands for. The service decides how long the countdown runs. If it is longer, the
 * ring stays full at first.
 */
export const COUNTDOWN_TOTAL = 5;
/** Diameter of the whole disc. */
export const COUNTDOWN_SIZE = 132;

const RING_SIZE = 120;
const RADIUS = 52;
const CIRCUMFERENCE = 2 * Math.PI * RADIUS;
const CIRCLE = { cx: RING_SIZE / 2, cy: RING_SIZE / 2, r: RADIUS, strokeWidth: 8, fill: 'none' };

const AnimatedCircle = Animated.createAnimatedComponent(Circle);

/** The seconds until the match starts, shown over the middle of the table. */
export function CountdownRing({ style }: { style?: StyleProp<ViewStyle> }) {
  const seconds = useSecondsToStart();
  const reduced = useDecorReduced();
  const fraction = clamp01(seconds / COUNTDOWN_TOTAL);
  const urgent = seconds <= 3;
  const ringFraction = useSharedValue(fraction);
  const beat = useSharedValue(1);

  useEffect(() => {
    // The ring shows the remaining time, so it has to move even with reduced motion.
    ringFraction.value = withTiming(fraction, {
      duration: 900,
      easing: Easing.linear,
      reduceMotion: ReduceMotion.Never,
    });
    return () => cancelAnimation(ringFraction);
  }, [fraction, ringFraction]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each new second starts another beat
  useEffect(() => {
    if (reduced) return;
    beat.value = withSequence(
      withTiming(urgent ? 1.28 : 1.12, { duration: 110 }),
      withSpring(1, { damping: 8, stiffness: 220 }),
    );
    return () => {
      cancelAnimation(beat);
      beat.value = 1;
    };
  }, [seconds, urgent, reduced, beat]);

  const drained = useAnimatedProps(() => ({ strokeDashoffset: CIRCUMFERENCE * (1 - ringFraction.value) }));
  const beating = useAnimatedStyle(() => ({ transform: [{ scale: beat.value }] }));
  return (
    <View
      accessible
      accessibilityRole="timer"
      accessibilityLabel={`Oyun ${seconds} saniye içinde başlıyor`}
      style={[styles.disc, style]}
    >
      {/* An SVG circle starts at three o'clock. `styles.ring` rotates it to start at twelve. */}
      <Svg width={RING_SIZE} height={RING_SIZE} style={styles.ring}>
        <Circle {...CIRCLE} stroke="rgba(255,255,255,0.14)" />
        <AnimatedCircle
          {...CIRCLE}
          stroke={urgent ? '#FF5B4C' : '#FFC542'}
          strokeLinecap="round"
          strokeDasharray={[CIRCUMFERENCE, CIRCUMFERENCE]}
          animatedProps={drained}
        />
      </Svg>
      <Animated.Text allowFontScaling={false} style={[styles.number, urgent && styles.urgent, beating]}>
        {seconds}
      </Animated.Text>
      <Text allowFontScaling={false} style={styles.word}>
        BAŞLIYOR
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  disc: {
    ...round(COUNTDOWN_SIZE),
    position: 'absolute',
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(8,12,24,0.55)',
    pointerEvents: 'none',
  },
  ring: { position: 'absolute', left: 6, top: 6, transform: [{ rotate: '-90deg' }] },
  number: { color: '#FFFFFF', fontSize: 46, lineHeight: 50, fontWeight: '900', fontVariant: ['tabular-nums'] },
  urgent: { color: '#FFD3CE' },
  word: { marginTop: -2, color: '#FDF0DC', fontSize: 10, fontWeight: '900', letterSpacing: 2.4 },
});
