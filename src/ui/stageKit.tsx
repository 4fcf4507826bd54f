/*
 * Provides the building blocks of the stage: a scaled layout, looping movements, soft lights and
 * icons. Layouts use the coordinates of a window `DESIGN_W` wide, and `Scaled` fits them to the
 * real one. For movement, `Loop` and `Shine` pass `AnimatedStagePiece` a worklet that turns a
 * progress `p` into a pose. The worklets of loops are kept in a map at module level, so pieces
 * with the same kind and amplitude share one. Most icons are paths that `Line` strokes or `Solid`
 * fills.
 */
import { memo, type ReactNode, useId, useState } from 'react';
import { type ColorValue, type StyleProp, StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import Svg, { Circle, Defs, Ellipse, Path, RadialGradient, Rect, Stop } from 'react-native-svg';
import { groupDigits } from '../core/turkish';
import { AnimatedStagePiece, type StagePiecePose } from './AnimatedStagePiece';
import { AppGradient } from './AppGradient';
import { lerp, riseAndFall } from './cycle';

// ---- Layout

/** The stage is designed for a window of this width and scaled for the real one. */
export const DESIGN_W = 390;

/**
 * The limits keep the stage legible on narrow windows and moderate on wide ones: 320 points give
 * about 0.82, while 780 give 1.3 instead of 2. Below 312 points (390 * 0.8), a scaled layout is
 * wider than the window.
 */
export const stageScale = (width: number): number => Math.min(1.3, Math.max(0.8, width / DESIGN_W));

export const FILL_IMAGE = { position: 'absolute', left: 0, top: 0, width: '100%', height: '100%' } as const;

/**
 * The `as const` keeps `position` as the literal type 'absolute'. As a plain string, it wouldn't
 * fit a view's style.
 */
export const abs = (left: number, top: number, width: number, height: number) =>
  ({ position: 'absolute', left, top, width, height }) as const;

/**
 * By default, the pivot is the middle of the bottom edge, so a piece tilts as if it stood on the
 * ground. Positive angles turn it clockwise.
 */
export const rot = (degrees: number, transformOrigin = '50% 100%') => ({
  transform: [{ rotate: `${degrees}deg` }],
  transformOrigin,
});

interface ScaledProps {
  s: number;
  /** The estimated height of the unscaled layout, used until it has been measured. */
  estimate?: number;
  /**
   * Applied to the outer view after its own styles, so it can override the alignment and the size.
   */
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Shows a layout that is `DESIGN_W` wide, scaled by the factor `s`. Takes up only the scaled size. */
export function Scaled({ s, estimate = 0, style, children }: ScaledProps) {
  // The estimate counts only on the first render. With the default of 0, the content below the
  // layout moves down as soon as the height has been measured.
  const [height, setHeight] = useState(estimate);
  // A transform changes how a view is drawn but not the room it takes up, so the outer view gets
  // the scaled size explicitly. A layout 500 points high at a scale of 0.8 takes up 400. The inner
  // view shrinks or grows from its top left corner and therefore stays aligned with the outer one.
  return (
    <View style={[{ alignSelf: 'center', width: DESIGN_W * s, height: height * s }, style]}>
      <View
        onLayout={({ nativeEvent: { layout } }) => setHeight(Math.round(layout.height))}
        style={{ width: DESIGN_W, transform: [{ scale: s }], transformOrigin: '0% 0%' }}
      >
        {children}
      </View>
    </View>
  );
}

/** Formats a count with a dot between groups of three digits: 1.250 */
export const countText = (count: number): string => groupDigits(Math.max(0, Math.floor(count)));

// ---- Motion

export type LoopAnimationKind = 'float' | 'bob' | 'sway' | 'twinkle' | 'pulse';

interface LoopProps {
  kind: LoopAnimationKind;
  period: number;
  delay?: number;
  /** How far a float or a bob moves the children, in points, or how far a sway tilts them, in degrees. */
  amp?: number;
  /**
   * While this is false, the piece gets `STILL` as its resting pose.
   */
  active?: boolean;
  style?: StyleProp<ViewStyle>;
  pointerEvents?: ViewProps['pointerEvents'];
  children?: ReactNode;
}

/** The default `amp` of each kind of loop. */
const DEFAULT_AMP: Record<LoopAnimationKind, number> = { float: 8, bob: 5, sway: 8, twinkle: 0, pulse: 0 };

/**
 * The outer function fixes the amplitude, and the worklet it returns computes the pose. The minus
 * sign moves the piece up, because y grows downwards: where `riseAndFall` gives 1, a float with
 * the default `amp` is 8 points higher.
 */
const rising = (amp: number) => (p: number) => {
  'worklet';
  return { transform: [{ translateY: -amp * riseAndFall(p) }] };
};
/**
 * Swings to both sides, so the whole arc is twice `amp`: from -8 to 8 degrees by default. The
 * piece is upright where `riseAndFall` gives 0.5.
 */
const swaying = (amp: number) => (p: number) => {
  'worklet';
  return { transform: [{ rotate: `${lerp(-amp, amp, riseAndFall(p))}deg` }] };
};
/**
 * Takes no amplitude, so `amp` has no effect on this kind. Opacity and size change together: where
 * `riseAndFall` gives 0.5, the opacity is 0.5 and the scale 0.875.
 */
const twinkling = () => (p: number) => {
  'worklet';
  return { opacity: lerp(0.1, 0.9, riseAndFall(p)), transform: [{ scale: lerp(0.5, 1.25, riseAndFall(p)) }] };
};
/**
 * Like `twinkling`, it ignores `amp`. The piece never gets smaller than its normal size, and at
 * most 4.5% larger: 200 points become 209.
 */
const pulsing = () => (p: number) => {
  'worklet';
  return { opacity: lerp(0.6, 1, riseAndFall(p)), transform: [{ scale: lerp(1, 1.045, riseAndFall(p)) }] };
};
/**
 * A float and a bob are the same movement and differ only in their default amplitude. A new kind
 * needs an entry here and in `DEFAULT_AMP`.
 */
const LOOKS = { float: rising, bob: rising, sway: swaying, twinkle: twinkling, pulse: pulsing };
/**
 * Entries are never removed. That suits a few fixed amplitudes, but an `amp` that is computed anew
 * for each render would make the map grow.
 */
const looksByName = new Map<string, (p: number) => StagePiecePose>();

/** Returns the animation of a loop, created once for all pieces that share it. */
function lookOf(kind: LoopAnimationKind, amp = DEFAULT_AMP[kind]) {
  // The default has been filled in by now, so a float without `amp` and one with an `amp` of 8
  // share the name "float 8".
  const name = `${kind} ${amp}`;
  const look = looksByName.get(name) ?? LOOKS[kind](amp);
  looksByName.set(name, look);
  return look;
}

/**
 * Full opacity, normal size, and no shift or tilt, so that it suits every kind of loop.
 */
const STILL: StagePiecePose = { opacity: 1, transform: [{ scale: 1 }] };

/** Animates its children while the stage's clock runs. */
export const Loop = ({ kind, amp, active = true, ...rest }: LoopProps) => (
  <AnimatedStagePiece look={lookOf(kind, amp)} rest={!active && STILL} {...rest} />
);

/**
 * The ends are transparent white, so the strip fades out on both sides without a visible edge.
 */
const SHEEN = ['rgba(255,255,255,0)', 'rgba(255,255,255,0.45)', 'rgba(255,255,255,0)'];

/**
 * The light travels `DESIGN_W` points in the first 55% of a cycle: at a `p` of 0.275, it has moved
 * 195 points. For the rest of the cycle it is at least `DESIGN_W` away, which makes the pause
 * between two passes. The shift comes before the rotation, so the tilted strip moves horizontally
 * and not along its own slope.
 */
const passing = (p: number) => {
  'worklet';
  return { transform: [{ translateX: lerp(0, DESIGN_W, p / 0.55) }, { rotate: '20deg' }] };
};

/** A light that passes over the surrounding button now and then. */
export const Shine = () => (
  <AnimatedStagePiece look={passing} period={3400} delay={-1000} style={styles.sheen}>
    <AppGradient colors={SHEEN} end={{ x: 1, y: 0 }} style={StyleSheet.absoluteFill} />
  </AnimatedStagePiece>
);

// ---- Drawing

interface GradProps {
  colors: readonly ColorValue[];
  locations?: readonly number[];
  /** The direction in degrees: 180 is from top to bottom, 90 from left to right. */
  deg?: number;
  style?: StyleProp<ViewStyle>;
  pointerEvents?: ViewProps['pointerEvents'];
  children?: ReactNode;
}

/**
 * Turns the angle into a start and an end point, given as fractions of the box and lying opposite
 * each other around its centre. For 180 degrees, they are (0.5, 0) and (0.5, 1); for 90 degrees,
 * (0, 0.5) and (1, 0.5). In a box that isn't square, slanted directions are stretched along with
 * it.
 */
export function Grad({ deg = 180, ...rest }: GradProps) {
  const r = (deg * Math.PI) / 180;
  const dx = Math.sin(r) / 2;
  // An angle of 0 points up, but y grows downwards, hence the minus sign.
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
  /** A stop between the centre and the edge: its offset and its opacity. */
  mid?: readonly [offset: number, opacity: number];
}

/** A soft light. It has no visible details, so it is drawn at a quarter of its size and enlarged. */
export const Glow = memo(function Glow({ left, top, width, height, color, opacity = 1, mid }: GlowProps) {
  // In a browser, the ids of gradients have to be unique on the page.
  const id = `glow${useId()}`;
  // The minimum leaves small glows enough pixels for a gradient, and the size is never 0 in the
  // divisions below.
  const w = Math.max(4, Math.ceil(width * 0.25));
  const h = Math.max(4, Math.ceil(height * 0.25));
  // Rounding and the minimum change the ratio, so it isn't simply 4: a width of 90 is drawn at 23
  // and enlarged by about 3.91.
  const enlarged = { transform: [{ scaleX: width / w }, { scaleY: height / h }], transformOrigin: '0% 0%' };
  // The view box keeps the full-size coordinates, and without a fixed aspect ratio the drawing
  // fills the small canvas in both directions. If `mid` is missing, the second stop repeats the
  // first one, which leaves an even fade from the centre to the edge.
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

/**
 * A star with four points, each touching the middle of one side of the 24 by 24 box. The sparkles
 * and `IconStar` share it.
 */
const STAR = 'M12 0C12.8 7.2 16.8 11.2 24 12 16.8 12.8 12.8 16.8 12 24 11.2 16.8 7.2 12.8 0 12 7.2 11.2 11.2 7.2 12 0Z';

interface SparkleProps {
  left: number;
  top: number;
  size: number;
  color?: string;
  opacity?: number;
}

export const Sparkle = ({ left, top, size, color = '#FFFFFF', opacity = 1 }: SparkleProps) => (
  <View style={[abs(left, top, size, size), styles.untouched, { opacity }]}>
    <Svg width={size} height={size} viewBox="0 0 24 24">
      <Path d={STAR} fill={color} />
    </Svg>
  </View>
);

/**
 * There is no `opacity` here, because the twinkle animates it.
 */
interface TwinkleProps extends Omit<SparkleProps, 'opacity'> {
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

// ---- Icons, in a view box of 24 by 24 units

interface IconProps {
  size?: number;
  color?: string;
  /** The stroke width. */
  width?: number;
}

/**
 * All values are required, so each icon has to choose its own defaults.
 */
interface LineProps extends Required<IconProps> {
  d: string;
  children?: ReactNode;
}

/**
 * The stroke width is in units of the view box and scales with the icon: 3.4 at a size of 12 is
 * 1.7 points on the screen. Children inherit the missing fill, so a solid shape has to set its
 * own.
 */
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

/**
 * Any `dir` other than 'right' points to the left.
 */
export const IconChevron = ({
  size = 20,
  color = '#FFFFFF',
  width = 2.6,
  dir = 'right',
}: IconProps & { dir?: string }) => (
  <Line d={dir === 'right' ? 'M9 5l7 7-7 7' : 'M15 5l-7 7 7 7'} size={size} color={color} width={width} />
);

export const IconSmallChevron = ({ size = 16, color = '#FFFFFF', width = 2.4 }: IconProps) => (
  <Line d="M9.500 6l6 6-6 6" size={size} color={color} width={width} />
);

/**
 * The body is drawn after the shackle and starts half a unit above its ends, so it covers them.
 */
export const IconLock = ({ size = 11, color = '#FFFFFF', width = 2.4 }: IconProps) => (
  <Line d="M7.500 11V7.500a4.500 4.500 0 0 1 9 0V11" size={size} color={color} width={width}>
    <Rect x={4.5} y={10.5} width={15} height={11} rx={3} fill={color} />
  </Line>
);

export const IconMic = ({ size = 12, color = '#FFFFFF' }: IconProps) => (
  <Line d="M5.500 11.500a6.500 6.500 0 0 0 13 0M12 18v3.500M8.500 21.500h7" size={size} color={color} width={2}>
    <Rect x={8.5} y={2} width={7} height={13} rx={3.5} fill={color} />
  </Line>
);

export const IconBell = ({ size = 18, color = '#FFFFFF' }: IconProps) => (
  <Line d="M9.700 20.300a2.600 2.600 0 0 0 4.600 0" size={size} color={color} width={1.8}>
    <Path
      d="M12 2.400a6.600 6.600 0 0 1 6.600 6.600c0 4.200 1.100 5.900 2 7.100.500.700 0 1.500-.800 1.500H4.200c-.800 0-1.300-.800-.800-1.500.900-1.200 2-2.900 2-7.100A6.600 6.600 0 0 1 12 2.400Z"
      fill={color}
    />
  </Line>
);

/**
 * The square sets no fill and stays an outline, because it inherits "none" from `Line`.
 */
export const IconTable = ({ size = 20, color = '#FFFFFF' }: IconProps) => (
  <Line d="M10 2.800h4M10 21.200h4M2.800 10v4M21.200 10v4" size={size} color={color} width={2.2}>
    <Rect x={6} y={6} width={12} height={12} rx={3.5} stroke={color} strokeWidth={2} />
  </Line>
);

interface SolidProps extends Required<Omit<IconProps, 'width'>> {
  d: string;
}

const Solid = ({ d, size, color }: SolidProps) => (
  <Svg width={size} height={size} viewBox="0 0 24 24">
    <Path d={d} fill={color} />
  </Svg>
);

export const IconStar = ({ size = 11, color = '#FFFFFF' }: IconProps) => <Solid d={STAR} size={size} color={color} />;

export const IconFlame = ({ size = 12, color = '#B45309' }: IconProps) => (
  <Solid
    d="M12.800 1.600c.700 4-4.600 6.400-6.300 10.200C4.400 16.600 7.300 22.400 12.200 22.400c4.700 0 7.700-3.700 7.300-8.200-.200-2.600-1.500-4.700-3.200-6.300.100 1.700-.400 2.900-1.500 3.600.500-3.700-.200-7.300-2-9.900Z"
    size={size}
    color={color}
  />
);

/**
 * Each path holds two diagonal squares. The pair at the top right and bottom left is fainter,
 * which gives two tones from a single colour.
 */
export const IconGrid = ({ size = 18, color = '#FFFFFF' }: IconProps) => (
  <Svg width={size} height={size} viewBox="0 0 24 24" fill={color}>
    <Path d="M5.700 3.500h2.600a2.200 2.200 0 0 1 2.200 2.200v2.600a2.200 2.200 0 0 1-2.200 2.200H5.700a2.200 2.200 0 0 1-2.200-2.200V5.700a2.200 2.200 0 0 1 2.200-2.200ZM15.700 13.500h2.600a2.200 2.200 0 0 1 2.200 2.200v2.600a2.200 2.200 0 0 1-2.200 2.200h-2.600a2.200 2.200 0 0 1-2.200-2.200v-2.600a2.200 2.200 0 0 1 2.200-2.200Z" />
    <Path
      d="M15.700 3.500h2.600a2.200 2.200 0 0 1 2.200 2.200v2.600a2.200 2.200 0 0 1-2.200 2.200h-2.600a2.200 2.200 0 0 1-2.200-2.200V5.700a2.200 2.200 0 0 1 2.200-2.200ZM5.700 13.500h2.600a2.200 2.200 0 0 1 2.200 2.200v2.600a2.200 2.200 0 0 1-2.200 2.200H5.700a2.200 2.200 0 0 1-2.200-2.200v-2.600a2.200 2.200 0 0 1 2.200-2.200Z"
      opacity={0.55}
    />
  </Svg>
);

/**
 * Later shapes cover earlier ones: the box, its lid, the ribbon, and the bow on top.
 */
export const IconGift = ({ size = 20 }: { size?: number }) => (
  <Svg width={size} height={size} viewBox="0 0 24 24" fill="none">
    <Rect x={4} y={11} width={16} height={10.5} rx={2} fill="#F5A524" />
    <Rect x={2.8} y={7} width={18.4} height={5} rx={1.6} fill="#F5C542" />
    <Path d="M12 7v14.500" stroke="#B45309" strokeWidth={2} />
    <Path
      d="M12 7C9.500 7 6.500 6.300 6.500 4.400 6.500 1.500 11 2 12 7ZM12 7c2.500 0 5.500-.700 5.500-2.600C17.500 1.500 13 2 12 7Z"
      stroke="#F5C542"
      strokeWidth={1.8}
      strokeLinejoin="round"
    />
  </Svg>
);

interface PeopleProps extends IconProps {
  /** The colour of the smaller person in the background. */
  back?: string;
}

/**
 * Without `back`, the person in the background has the main colour at 60% opacity. A given `back`
 * is drawn at full opacity. The person in front comes second in order to cover the other.
 */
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

/**
 * Views with `pointerEvents` set to 'none' let touches through to what lies below, so a light
 * doesn't block a button. Before it is tilted, the sheen spans from -30 to -8 points, left of the
 * button's edge.
 */
const styles = StyleSheet.create({
  untouched: { pointerEvents: 'none' },
  sheen: { ...abs(-30, -10, 22, 80), pointerEvents: 'none' },
});
