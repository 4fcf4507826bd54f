import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedProps, useSharedValue } from 'react-native-reanimated';
import Svg, { Circle } from 'react-native-svg';
import { bakedAnimation, LOOP_FOREVER_STYLE, outQuad } from '../../ui/bakedAnimation';
import { clamp01, smooth } from '../../ui/easing';
import { useLowEnd, useSystemReducedMotion } from '../../ui/reducedMotion';

const AnimatedCircle = Animated.createAnimatedComponent(Circle);

const GOLD = '#FFD35E';
const RED = '#FF5A46';
const STROKE_WIDTH = 3;
const STEP_MS = 250;

/** Returns how red the ring is: 0 while at least a quarter of the turn is left, and 1 when a tenth or less is left. */
const warnLevel = (left: number): number => {
  'worklet';
  return 1 - smooth(0.1, 0.25, left);
};

interface RingProps {
  size: number;
  /** Length of a whole turn in milliseconds. */
  duration: number;
  /** End of the turn, on the clock of `performance.now()`. Without it, the turn starts now. */
  deadline?: number | null;
}

interface TurnRingProps extends RingProps {
  active: boolean;
  /** How far the ring extends beyond its parent at the top and on the left. */
  inset: number;
}

/** Shows the time left in a turn as an arc around the player's avatar. */
export function TurnRing({ active, size, inset, duration, deadline }: TurnRingProps) {
  const lowEnd = useLowEnd();
  if (!active) return null;
  const Ring = lowEnd ? SteppedRing : GlidingRing;
  return (
    <View style={[styles.box, { width: size, height: size, top: -inset, left: -inset }]}>
      <Ring size={size} duration={duration} deadline={deadline} />
    </View>
  );
}

const arcOf = (size: number) => {
  const r = (size - STROKE_WIDTH) / 2;
  const around = 2 * Math.PI * r;
  const circle = { cx: size / 2, cy: size / 2, r, strokeWidth: STROKE_WIDTH, fill: 'none' };
  return { around, circle, arc: { ...circle, strokeLinecap: 'round', strokeDasharray: [around, around] } as const };
};

/**
 * Milliseconds between updates of the arc. Each step is too small to see, and updating with every frame would keep the
 * phone busy.
 */
const GLIDE_MS = 100;

function GlidingRing({ size, duration, deadline }: RingProps) {
  const [startedAt] = useState(() => performance.now());
  const end = deadline || startedAt + duration;
  const fractionLeft = () => clamp01((end - performance.now()) / duration);
  const left = useSharedValue(fractionLeft());
  // biome-ignore lint/correctness/useExhaustiveDependencies: `fractionLeft` depends only on `end` and `duration`
  useEffect(() => {
    const updateArc = () => {
      left.value = fractionLeft();
    };
    updateArc();
    const timer = setInterval(updateArc, GLIDE_MS);
    return () => clearInterval(timer);
  }, [left, duration, end]);

  const { around, circle, arc } = arcOf(size);
  const gold = useAnimatedProps(() => ({
    strokeDashoffset: around * (1 - left.value),
    opacity: left.value > 0 ? 1 - warnLevel(left.value) : 0,
  }));
  const red = useAnimatedProps(() => ({
    strokeDashoffset: around * (1 - left.value),
    opacity: left.value > 0 ? warnLevel(left.value) : 0,
  }));
  return (
    <>
      <Halo size={size} />
      <Svg width={size} height={size} style={styles.ring}>
        <Circle {...circle} stroke="rgba(0,0,0,0.35)" />
        <AnimatedCircle {...arc} stroke={GOLD} animatedProps={gold} />
        <AnimatedCircle {...arc} stroke={RED} animatedProps={red} />
      </Svg>
    </>
  );
}

const haloAt = (p: number) => ({ opacity: 0.55 * (1 - p), transform: [{ scale: 0.9 + 0.4 * p }] });
const PULSE = [bakedAnimation(1300, (t) => haloAt(outQuad(t))), LOOP_FOREVER_STYLE];

function Halo({ size }: { size: number }) {
  const reduced = useSystemReducedMotion();
  return <Animated.View style={[styles.halo, { borderRadius: size / 2 }, reduced ? haloAt(0) : PULSE]} />;
}

/** The ring on slow phones. It updates only four times a second and has no halo. */
export function SteppedRing({ size, duration, deadline }: RingProps) {
  const [startedAt] = useState(() => performance.now());
  const end = deadline || startedAt + duration;
  const [now, setNow] = useState(startedAt);
  const left = clamp01((end - now) / duration);

  useEffect(() => {
    setNow(performance.now());
    const timer = setInterval(() => {
      setNow(performance.now());
      if (performance.now() >= end) clearInterval(timer);
    }, STEP_MS);
    return () => clearInterval(timer);
  }, [end]);

  const { around, circle, arc } = arcOf(size);
  return (
    <Svg width={size} height={size} style={styles.ring}>
      <Circle {...circle} stroke="rgba(0,0,0,0.35)" />
      {left > 0 ? (
        <Circle {...arc} stroke={warnLevel(left) > 0.5 ? RED : GOLD} strokeDashoffset={around * (1 - left)} />
      ) : null}
    </Svg>
  );
}

const styles = StyleSheet.create({
  box: { position: 'absolute', pointerEvents: 'none' },
  // SVG arcs start at three o'clock, but the turn starts at twelve.
  ring: { transform: [{ rotate: '-90deg' }] },
  halo: {
    ...StyleSheet.absoluteFill,
    borderWidth: 2,
    borderColor: 'rgba(255,211,94,0.9)',
    backgroundColor: 'rgba(255,211,94,0.12)',
  },
});
