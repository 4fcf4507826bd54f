import { memo, type ReactNode, useId, useState } from 'react';
import { type ColorValue, type StyleProp, StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import Svg, { Circle, Defs, Ellipse, Path, RadialGradient, Stop } from 'react-native-svg';
import { groupDigits } from '../core/turkish';
import { AppGradient } from '../ui/Surface';
import { useStageClock } from './stageClock';

// ---- Layout

/** Every stage layout is drawn for a window of this width and scaled to the real one. */
export const DESIGN_W = 390;

export const stageScale = (width: number): number => Math.min(1.3, Math.max(0.8, width / DESIGN_W));

export const FILL_IMAGE = { position: 'absolute', left: 0, top: 0, width: '100%', height: '100%' } as const;

export const abs = (left: number, top: number, width: number, height: number) =>
  ({ position: 'absolute', left, top, width, height }) as const;

export const rot = (degrees: number, transformOrigin = '50% 100%') => ({
  transform: [{ rotate: `${degrees}deg` }],
  transformOrigin,
});

interface ScaledProps {
  s: number;
  /** The height in design points until it is measured. */
  estimate?: number;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Shows a layout of the design width at the scale `s`, with the room that it then takes. */
export function Scaled({ s, estimate = 0, style, children }: ScaledProps) {
  const [height, setHeight] = useState(estimate);
  return (
    <View style={[{ alignSelf: 'center', width: DESIGN_W * s, height: height * s }, style]}>
      <View
        onLayout={({ nativeEvent }) => setHeight(Math.round(nativeEvent.layout.height))}
        style={{ width: DESIGN_W, transform: [{ scale: s }], transformOrigin: '0% 0%' }}
      >
        {children}
      </View>
    </View>
  );
}

/** A count of people as the stage writes it: 1.250. */
export const countText = (count: number): string => groupDigits(Math.max(0, Math.floor(count)));

// ---- Motion

/** The part of its period, from 0 up to 1, at which a piece stands. */
export function cycle(t: number, period: number, delay = 0): number {
  'worklet';
  return ((((t + delay) % period) + period) % period) / period;
}

/** Up to 1 and back to 0 in each period. */
export function wave(t: number, period: number, delay = 0): number {
  'worklet';
  return 0.5 - 0.5 * Math.cos(2 * Math.PI * cycle(t, period, delay));
}

export function lerp(a: number, b: number, p: number): number {
  'worklet';
  return a + (b - a) * Math.min(1, Math.max(0, p));
}

export type LoopKind = 'float' | 'bob' | 'sway' | 'twinkle' | 'pulse';

interface LoopProps {
  kind: LoopKind;
  period: number;
  delay?: number;
  /** How far it moves: points, or degrees for a sway. */
  amp?: number;
  active?: boolean;
  style?: StyleProp<ViewStyle>;
  pointerEvents?: ViewProps['pointerEvents'];
  children?: ReactNode;
}

/** Keeps its children moving with the stage's clock. */
export function Loop({
  kind,
  period,
  delay = 0,
  amp,
  active = true,
  style,
  pointerEvents = 'none',
  children,
}: LoopProps) {
  const clock = useStageClock();
  const moving = useAnimatedStyle(() => {
    const w = active ? wave(clock.value, period, delay) : 0;
    const rises = active && (kind === 'float' || kind === 'bob');
    const pulses = active && kind !== 'float' && kind !== 'bob' && kind !== 'sway' && kind !== 'twinkle';
    const twinkles = active && kind === 'twinkle';
    const turn = active && kind === 'sway' ? lerp(-(amp ?? 8), amp ?? 8, w) : 0;
    return {
      opacity: twinkles ? lerp(0.1, 0.9, w) : pulses ? lerp(0.6, 1, w) : 1,
      transform: [
        { translateY: rises ? -(amp ?? (kind === 'float' ? 8 : 5)) * w : 0 },
        { rotate: `${turn}deg` },
        { scale: twinkles ? lerp(0.5, 1.25, w) : pulses ? lerp(1, 1.045, w) : 1 },
      ],
    };
  });
  return <Animated.View style={[{ pointerEvents }, style, moving]}>{children}</Animated.View>;
}

const SHEEN = ['rgba(255,255,255,0)', 'rgba(255,255,255,0.5)', 'rgba(255,255,255,0)'];
const SHEEN_W = 56;

/** A light that passes over a box of this width now and then. */
export function Shine({ width }: { width: number }) {
  const clock = useStageClock();
  const passing = useAnimatedStyle(() => {
    const p = Math.min(1, cycle(clock.value, 3400) / 0.55);
    return { transform: [{ translateX: lerp(-2 * SHEEN_W, width + SHEEN_W, p) }, { skewX: '-20deg' }] };
  });
  return (
    <Animated.View style={[styles.sheen, passing]}>
      <AppGradient colors={SHEEN} end={{ x: 1, y: 0 }} style={StyleSheet.absoluteFill} />
    </Animated.View>
  );
}

// ---- Drawing

interface GradProps {
  colors: readonly ColorValue[];
  locations?: readonly number[];
  /** The direction in degrees: 180 from top to bottom, 90 from left to right. */
  deg?: number;
  style?: StyleProp<ViewStyle>;
  pointerEvents?: ViewProps['pointerEvents'];
  children?: ReactNode;
}

export function Grad({ deg = 180, ...rest }: GradProps) {
  const r = (deg * Math.PI) / 180;
  const dx = Math.sin(r) / 2;
  const dy = -Math.cos(r) / 2;
  return <AppGradient {...rest} start={{ x: 0.5 - dx, y: 0.5 - dy }} end={{ x: 0.5 + dx, y: 0.5 + dy }} />;
}

interface GlowProps {
  left: number;
  top: number;
  width: number;
  height: number;
  color: string;
  opacity?: number;
  /** A stop between the middle and the edge: where, and how strong. */
  mid?: readonly [offset: number, opacity: number];
}

/** A soft light. Nobody sees its pixels, so it is drawn at a quarter of its size and enlarged. */
export const Glow = memo(function Glow({ left, top, width, height, color, opacity = 1, mid }: GlowProps) {
  // Names of gradients are shared by the whole page.
  const id = `glow${useId()}`;
  const w = Math.max(4, Math.ceil(width * 0.25));
  const h = Math.max(4, Math.ceil(height * 0.25));
  const enlarged = { transform: [{ scaleX: width / w }, { scaleY: height / h }], transformOrigin: '0% 0%' };
  return (
    <View style={[abs(left, top, width, height), styles.untouched]}>
      <View style={[{ width: w, height: h }, enlarged]}>
        <Svg width={w} height={h} viewBox={`0 0 ${width} ${height}`} preserveAspectRatio="none">
          <Defs>
            <RadialGradient id={id} cx="50%" cy="50%" rx="50%" ry="50%">
              <Stop offset={0} stopColor={color} stopOpacity={opacity} />
              <Stop offset={mid?.[0] ?? 0} stopColor={color} stopOpacity={mid?.[1] ?? opacity} />
              <Stop offset={1} stopColor={color} stopOpacity={0} />
            </RadialGradient>
          </Defs>
          <Ellipse cx={width / 2} cy={height / 2} rx={width / 2} ry={height / 2} fill={`url(#${id})`} />
        </Svg>
      </View>
    </View>
  );
});

const STAR = 'M12 0C12.8 7.2 16.8 11.2 24 12 16.8 12.8 12.8 16.8 12 24 11.2 16.8 7.2 12.8 0 12 7.2 11.2 11.2 7.2 12 0Z';

interface TwinkleProps {
  left: number;
  top: number;
  size: number;
  color?: string;
  period: number;
  delay?: number;
  active?: boolean;
}

export const TwinkleSparkle = ({ left, top, size, color = '#FFFFFF', ...loop }: TwinkleProps) => (
  <Loop kind="twinkle" {...loop} style={abs(left, top, size, size)}>
    <Svg width={size} height={size} viewBox="0 0 24 24">
      <Path d={STAR} fill={color} />
    </Svg>
  </Loop>
);

// ---- Icons, drawn on a square of 24 units

interface IconProps {
  size?: number;
  color?: string;
  /** Of the line. */
  width?: number;
}

interface LineProps extends Required<IconProps> {
  d: string;
  children?: ReactNode;
}

const Line = ({ d, size, color, width, children }: LineProps) => (
  <Svg width={size} height={size} viewBox="0 0 24 24" fill="none">
    <Path d={d} stroke={color} strokeWidth={width} strokeLinecap="round" strokeLinejoin="round" />
    {children}
  </Svg>
);

export const IconCheck = ({ size = 12, color = '#FFFFFF', width = 3.4 }: IconProps) => (
  <Line d="M5 12.6l4.6 4.6L19 7.4" size={size} color={color} width={width} />
);

export const IconClose = ({ size = 16, color = '#1B2A4A' }: IconProps) => (
  <Line d="M6 6l12 12M18 6L6 18" size={size} color={color} width={2.6} />
);

export const IconPlus = ({ size = 14, color = '#FFFFFF', width = 3 }: IconProps) => (
  <Line d="M12 5v14M5 12h14" size={size} color={color} width={width} />
);

export const IconSwipe = ({ size = 14, color = '#94A3B8' }: IconProps) => (
  <Line d="M8 6l-6 6 6 6M16 6l6 6-6 6" size={size} color={color} width={2.4} />
);

export const IconQuestion = ({ size = 20, color = '#FFFFFF', width = 2.3 }: IconProps) => (
  <Line d="M8.4 9a3.7 3.7 0 1 1 5.6 3.2c-1.3.8-2 1.5-2 2.8" size={size} color={color} width={width}>
    <Circle cx={12} cy={18.6} r={1.4} fill={color} />
  </Line>
);

export const IconPlay = ({ size = 13, color = '#FFFFFF' }: IconProps) => (
  <Svg width={size} height={size} viewBox="0 0 24 24">
    <Path d="M7 4.4v15.2a1.2 1.2 0 0 0 1.8 1L21 13a1.2 1.2 0 0 0 0-2L8.8 3.4A1.2 1.2 0 0 0 7 4.4Z" fill={color} />
  </Svg>
);

interface PeopleProps extends IconProps {
  /** The colour of the smaller one behind. */
  back?: string;
}

export const IconPeople = ({ size = 16, color = '#FDA4AF', back }: PeopleProps) => (
  <Svg width={size} height={size} viewBox="0 0 24 24">
    <Path
      d="M17 5.5a3 3 0 1 1 0 6 3 3 0 0 1 0-6ZM17 13.2c3.2 0 5.4 1.9 5.4 4.7 0 .7-.5 1.1-1.2 1.1H15Z"
      fill={back ?? color}
      opacity={back ? 1 : 0.6}
    />
    <Path
      d="M8.8 4a3.9 3.9 0 1 1 0 7.8 3.9 3.9 0 0 1 0-7.8ZM8.8 13.4c4 0 6.8 2.2 6.8 5.5 0 .8-.6 1.3-1.4 1.3H3.4c-.8 0-1.4-.5-1.4-1.3 0-3.3 2.8-5.5 6.8-5.5Z"
      fill={color}
    />
  </Svg>
);

const styles = StyleSheet.create({
  untouched: { pointerEvents: 'none' },
  sheen: { position: 'absolute', top: 0, bottom: 0, left: 0, width: SHEEN_W, pointerEvents: 'none' },
});
