import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { interpolate, useAnimatedProps, useAnimatedStyle } from 'react-native-reanimated';
import { Ellipse, Rect } from 'react-native-svg';
import { AppGradient } from '../../ui/AppGradient';
import { useBreath, useLoop } from '../../ui/loops';
import { round } from './lobbyLooks';

interface DotProps {
  color: string;
  size: number;
  delay: number;
}

function Dot({ color, size, delay }: DotProps) {
  const value = useLoop(1200, { delay, still: 0.4 });
  const lit = useAnimatedStyle(() => ({ opacity: interpolate(value.value, [0, 0.4, 0.8, 1], [0.25, 1, 0.25, 0.25]) }));
  return <Animated.View style={[round(size), { backgroundColor: color }, lit]} />;
}

/** Blinking dots that show that somebody is still awaited. */
export function Dots({ color, size = 3, gap = 2 }: { color: string; size?: number; gap?: number }) {
  return (
    <View style={[styles.row, { gap }]}>
      {[0, 200, 400].map((delay) => (
        <Dot key={delay} color={color} size={size} delay={delay} />
      ))}
    </View>
  );
}

interface WrapperProps {
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

interface BobProps extends WrapperProps {
  duration?: number;
  /** How far the children rise. */
  dy?: number;
}

export function Bob({ duration = 2400, dy = 3, style, children }: BobProps) {
  const value = useBreath(duration, 0);
  const lifted = useAnimatedStyle(() => ({ transform: [{ translateY: -dy * value.value }] }));
  return <Animated.View style={[style, lifted]}>{children}</Animated.View>;
}

interface ExpandRingProps {
  size: number;
  color: string;
  width?: number;
  duration?: number;
  delay?: number;
  /** Scale at which the ring has faded out. */
  grow?: number;
  style?: StyleProp<ViewStyle>;
}

export function ExpandRing({
  size,
  color,
  width = 2,
  duration = 1400,
  delay = 0,
  grow = 1.45,
  style,
}: ExpandRingProps) {
  const value = useLoop(duration, { delay, still: 1 });
  const spread = useAnimatedStyle(() => ({
    opacity: 0.7 * (1 - value.value),
    transform: [{ scale: 1 + (grow - 1) * value.value }],
  }));
  return (
    <Animated.View style={[styles.ring, round(size), { borderWidth: width, borderColor: color }, style, spread]} />
  );
}

const AnimatedEllipse = Animated.createAnimatedComponent(Ellipse);
const AnimatedRect = Animated.createAnimatedComponent(Rect);

/**
 * How far the dots travel in one run. This is four times the distance between two dots, so each run ends where the next
 * one begins.
 */
const FLOW_LENGTH = 40;
/**
 * The dots move in steps of this length, which is about the size of a dot. Smaller steps would look much the same, but
 * a phone redraws the whole `Svg` for each step.
 */
const FLOW_STEP = 2;

const dashOffset = (fraction: number) => {
  'worklet';
  return FLOW_STEP * Math.round((FLOW_LENGTH * fraction) / FLOW_STEP);
};
const DOTTED = { fill: 'none', strokeWidth: 2, strokeLinecap: 'round', strokeDasharray: [1, 9] } as const;

interface FlowEllipseProps {
  cx: number;
  cy: number;
  rx: number;
  ry: number;
  stroke: string;
  duration?: number;
  /** Whether the dots travel counter-clockwise. */
  reverse?: boolean;
}

/** Dots that travel along an outline. Put them in an `Svg` of their own, because every step redraws the whole `Svg`. */
export function FlowEllipse({ duration = 2000, reverse = false, ...shape }: FlowEllipseProps) {
  const value = useLoop(duration);
  const flowing = useAnimatedProps(() => ({ strokeDashoffset: dashOffset(reverse ? value.value : -value.value) }));
  return <AnimatedEllipse {...DOTTED} {...shape} animatedProps={flowing} />;
}

interface FlowRectProps {
  x: number;
  y: number;
  width: number;
  height: number;
  r: number;
  stroke: string;
  duration?: number;
}

export function FlowRect({ duration = 2000, r, ...shape }: FlowRectProps) {
  const value = useLoop(duration);
  const flowing = useAnimatedProps(() => ({ strokeDashoffset: dashOffset(-value.value) }));
  return <AnimatedRect {...DOTTED} {...shape} rx={r} ry={r} animatedProps={flowing} />;
}

interface PulseProps extends WrapperProps {
  duration?: number;
  from?: number;
  to?: number;
  scaleFrom?: number;
  scaleTo?: number;
  delay?: number;
}

/** Slowly varies the opacity and size of its children. */
export function Pulse({
  duration = 2400,
  from = 0.55,
  to = 1,
  scaleFrom = 0.94,
  scaleTo = 1.06,
  delay = 0,
  style,
  children,
}: PulseProps) {
  const value = useBreath(duration, 1, delay);
  const breathing = useAnimatedStyle(() => ({
    opacity: from + (to - from) * value.value,
    transform: [{ scale: scaleFrom + (scaleTo - scaleFrom) * value.value }],
  }));
  return <Animated.View style={[styles.through, style, breathing]}>{children}</Animated.View>;
}

const LEFT = { x: 0, y: 0 };
const RIGHT = { x: 1, y: 0 };

interface ShineProps {
  height: number;
  travel?: number;
  duration?: number;
  /** Must include an opacity: "rgba(…)". */
  color?: string;
  width?: number;
}

/** A sheen that repeatedly sweeps to the right, `travel` points far, and then pauses. The parent has to clip it. */
export function Shine({
  height,
  travel = 340,
  duration = 3400,
  color = 'rgba(255,255,255,0.28)',
  width = 56,
}: ShineProps) {
  const value = useLoop(duration, { still: 1 });
  const sweep = useAnimatedStyle(() => ({
    transform: [{ translateX: interpolate(value.value, [0, 0.55, 1], [-80, travel - 80, travel - 80]) }],
  }));
  // The same colour with an opacity of 0, so that only the opacity changes towards the edges.
  const transparentColor = color.replace(/[^,]+\)$/, '0)');
  return (
    <Animated.View style={[styles.shine, { width, height }, sweep]}>
      {/* The gradient is rotated, because Android can't skew a view. It is taller than the parent, so that its ends
          stay out of sight. */}
      <AppGradient
        colors={[transparentColor, color, transparentColor]}
        start={LEFT}
        end={RIGHT}
        style={[styles.sheen, { top: -height / 4, height: 1.5 * height }]}
      />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  ring: { position: 'absolute', pointerEvents: 'none' },
  through: { pointerEvents: 'none' },
  shine: { position: 'absolute', left: 0, top: 0, pointerEvents: 'none' },
  sheen: { position: 'absolute', left: 0, right: 0, transform: [{ rotate: '20deg' }] },
});
