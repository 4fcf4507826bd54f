import { type ReactNode, useEffect, useId, useRef } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';
import { AppGradient } from './AppGradient';
import { bakedAnimation, LOOP_FOREVER_STYLE } from './bakedAnimation';
import { clamp01 } from './easing';
import { useScreenActive } from './reducedMotion';
import { withSpring } from './spring';
import { FullCrown, MiniCrown } from './vipCrowns';

/** The colours of the ring's gold gradient. Their positions are in `GOLD_STOPS`. */
export const VIP_GOLD = ['#FFF4C7', '#F4C95D', '#B8781F', '#FFE08A', '#93560F'] as const;
const GOLD_STOPS = [0, 0.32, 0.55, 0.78, 1];
/** The text colour on gold. */
export const VIP_INK = '#4A2A05';
export const VIP_PLUM = ['#2B1B4D', '#3B2466', '#1B2A4A'] as const;
/** A crown's height divided by its width. */
export const CROWN_RATIO = 46 / 64;

const BADGES = {
  xs: { height: 11, padding: 4, fontSize: 7, crown: 0, letterSpacing: 0.6 },
  sm: { height: 17, padding: 6, fontSize: 9, crown: 11, letterSpacing: 0.9 },
  md: { height: 22, padding: 9, fontSize: 11, crown: 15, letterSpacing: 1.2 },
};

export type VipBadgeSize = keyof typeof BADGES;

interface VipBadgeProps {
  size?: VipBadgeSize;
  label?: string;
  style?: StyleProp<ViewStyle>;
}

export function VipBadge({ size = 'sm', label = 'VIP', style }: VipBadgeProps) {
  const { height, padding, fontSize, crown, letterSpacing } = BADGES[size];
  const shape = {
    height,
    borderRadius: height / 2,
    paddingHorizontal: padding,
    borderWidth: crown ? 1 : StyleSheet.hairlineWidth,
    gap: crown ? 3 : 0,
  };
  return (
    <AppGradient colors={['#FFEFB8', '#F2C04F', '#C88A28']} style={[styles.badge, shape, style]}>
      {crown > 0 && <VipCrown size={crown} />}
      <Text
        allowFontScaling={false}
        numberOfLines={1}
        style={[styles.badgeText, { fontSize, letterSpacing, lineHeight: height - 2 }]}
      >
        {label}
      </Text>
    </AppGradient>
  );
}

/** A gold crown. Small ones have fewer and thicker lines, which stay recognisable. */
export function VipCrown({ size = 24 }: { size?: number }) {
  const id = useId();
  const Crown = size >= 34 ? FullCrown : MiniCrown;
  return <Crown id={id} width={size} height={size * CROWN_RATIO} />;
}

interface VipFrameProps {
  children?: ReactNode;
  /** Width and height of the content inside the ring. */
  size?: number;
  radius?: number;
  ring?: number;
  crown?: boolean;
  crownSize?: number;
  /** How far the crown rises above the frame, as a fraction of its own height. */
  crownLift?: number;
  badge?: boolean;
  badgeSize?: VipBadgeSize;
  /** Set it to false in long lists, where animating the frame of every row would be expensive. */
  animated?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** A gold ring around an avatar, with a halo, a crown, and a spark whenever the glow peaks. */
export function VipFrame({
  children,
  size,
  radius = size === undefined ? 16 : size / 2,
  ring = 3,
  crown = true,
  crownSize = Math.round(((size ?? 64) + 2 * ring) * 0.46),
  crownLift = 0.52,
  badge = false,
  badgeSize = 'xs',
  animated = true,
  style,
}: VipFrameProps) {
  const moving = useScreenActive(animated);
  const entrance = useEntrance(moving);
  const outer = radius + ring;
  const haloWidth = Math.max(2, Math.round(1.1 * ring));
  const box = size === undefined ? null : { width: size + 2 * ring, height: size + 2 * ring };
  const haloPosition = {
    top: -haloWidth,
    right: -haloWidth,
    bottom: -haloWidth,
    left: -haloWidth,
    borderRadius: outer + haloWidth,
  };
  const crownMotion = useAnimatedStyle(() => ({
    transform: [{ translateY: -5 * (1 - entrance.value) }, { rotate: '-22deg' }, { scale: 0.7 + 0.3 * entrance.value }],
  }));
  const crownPosition = { left: -0.18 * crownSize, top: -crownLift * crownSize * CROWN_RATIO };

  return (
    <View style={[box, style]}>
      <Animated.View style={[styles.halo, haloPosition, moving && HALO]} />
      <AppGradient
        colors={VIP_GOLD}
        locations={GOLD_STOPS}
        start={{ x: 0.1, y: 0 }}
        end={{ x: 0.9, y: 1 }}
        style={[box, { borderRadius: outer, padding: ring }]}
      >
        <View style={[styles.content, { borderRadius: radius }]}>{children}</View>
        <View style={[styles.bevel, { top: ring, right: ring, bottom: ring, left: ring, borderRadius: radius }]} />
      </AppGradient>
      {crown ? (
        <Animated.View style={[styles.over, crownPosition, crownMotion]}>
          <VipCrown size={crownSize} />
        </Animated.View>
      ) : null}
      {moving ? <Spark outer={outer} ring={ring} /> : null}
      {badge ? (
        <View style={[styles.badgeRow, { bottom: -0.45 * BADGES[badgeSize].height }]}>
          <VipBadge size={badgeSize} />
        </View>
      ) : null}
    </View>
  );
}

/** Drops the crown in once, the first time the frame may move. */
function useEntrance(moving: boolean) {
  const entrance = useSharedValue(1);
  const entered = useRef(false);
  useEffect(() => {
    if (!moving || entered.current) return;
    entered.current = true;
    entrance.value = 0;
    entrance.value = withSpring(1, { damping: 9, stiffness: 150, mass: 1 });
  }, [moving, entrance]);
  return entrance;
}

const BREATH_MS = 5200;
/** Returns the strength of the glow, from 1 down to 0.3 and back to 1 while `t` goes from 0 to 1. */
const glowAt = (t: number) => 0.3 + 0.35 * (1 + Math.cos(2 * Math.PI * t));
const haloAt = (glow: number) => ({ opacity: 0.25 + 0.75 * glow });
const HALO = [bakedAnimation(BREATH_MS, (t) => haloAt(glowAt(t))), LOOP_FOREVER_STYLE];
const TWINKLE = [
  bakedAnimation(
    BREATH_MS,
    (t) => {
      const shine = clamp01((glowAt(t) - 0.82) / 0.18);
      return { opacity: shine, transform: [{ scale: 0.4 + 0.6 * shine }, { rotate: `${45 * shine}deg` }] };
    },
    48,
  ),
  LOOP_FOREVER_STYLE,
];

const SPARK =
  'M12 0 C12.9 7.6 16.4 11.1 24 12 C16.4 12.9 12.9 16.4 12 24 C11.1 16.4 7.6 12.9 0 12 C7.6 11.1 11.1 7.6 12 0 Z';

function Spark({ outer, ring }: { outer: number; ring: number }) {
  const size = Math.max(8, Math.round(3.2 * ring));
  // Centres the spark on the ring, in the middle of the rounded upper right corner.
  const inset = 0.293 * outer + 0.35 * ring - size / 2;
  return (
    <Animated.View style={[styles.over, { top: inset, right: inset }, TWINKLE]}>
      <Svg width={size} height={size} viewBox="0 0 24 24">
        <Path d={SPARK} fill="#FFFBEA" />
      </Svg>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  badge: { flexDirection: 'row', alignItems: 'center', alignSelf: 'center', borderColor: 'rgba(122, 74, 12, 0.7)' },
  badgeText: { color: VIP_INK, fontWeight: '900', includeFontPadding: false, textAlignVertical: 'center' },
  halo: {
    position: 'absolute',
    backgroundColor: 'rgba(255, 193, 71, 0.16)',
    borderWidth: 1.5,
    borderColor: 'rgba(255, 207, 102, 0.7)',
    pointerEvents: 'none',
    ...haloAt(0.8),
  },
  content: { overflow: 'hidden', borderWidth: 0, backgroundColor: '#1F1508' },
  bevel: { position: 'absolute', borderWidth: 1, borderColor: 'rgba(90, 52, 6, 0.55)', pointerEvents: 'none' },
  over: { position: 'absolute', pointerEvents: 'none' },
  badgeRow: { position: 'absolute', left: 0, right: 0, alignItems: 'center', pointerEvents: 'none' },
});
