/*
 * Plays the celebration of a pişti as one overlay that lets touches through. A single shared clock
 * starts on mount and counts elapsed milliseconds; the burst, the word and the points chip each
 * derive their opacity and transforms from it, so they stay in step without timers of their own.
 * The keyframe lists below are therefore times in milliseconds. Positions come from the table
 * geometry, in design units that its scale converts to pixels.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { memo, useEffect, useId } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  interpolate,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import Svg, {
  Circle,
  Defs,
  LinearGradient as Fill,
  Path,
  RadialGradient,
  Stop,
  Text as SvgText,
} from 'react-native-svg';
import { TableText } from '../../table/match/tableText';
import { type PistiGeometry, pileBox, scoreCenter } from './geometry';
import { GREEN_RAMP } from './look';
import { Twinkle } from './Twinkle';
import { CELEBRATION_MS } from './timing';

interface PistiCelebrationProps {
  g: PistiGeometry;
  points: number;
  mine: boolean;
  decor: boolean;
}

/**
 * The word "pişti" and the points that fly to the score. Unless decoration is off, also a burst of light over the pile.
 */
export const PistiCelebration = memo(function PistiCelebration({ g, points, mine, decor }: PistiCelebrationProps) {
  // The clock shared by the parts. To replay the celebration the component has to be mounted anew,
  // because the effect doesn't depend on the points.
  const time = useSharedValue(0);
  useEffect(() => {
    // Target and duration are the same number and the easing is linear, so the value equals the
    // milliseconds elapsed. Any other easing would shift every keyframe.
    time.value = withTiming(CELEBRATION_MS, { duration: CELEBRATION_MS, easing: Easing.linear });
    return () => cancelAnimation(time);
  }, [time]);
  return (
    <View style={styles.all}>
      {decor ? <Burst g={g} time={time} /> : null}
      <Word g={g} points={points} time={time} />
      <PointsChip g={g} points={points} mine={mine} time={time} />
    </View>
  );
});

interface PartProps {
  g: PistiGeometry;
  time: SharedValue<number>;
}

/**
 * One path with 15 wedges from the centre of a 100 by 100 box. They start 24 degrees apart, which
 * fills the circle, and are 7 degrees wide: wedge 1 runs from 24 to 31 degrees.
 */
const RAYS = Array.from({ length: 15 }, (_, i) => {
  // The point on the circle of radius 50 at this angle: 0 degrees gives "100.00 50.00", and 90
  // degrees gives "50.00 100.00", the bottom, as y grows downwards.
  const rim = (degrees: number) => {
    const angle = (degrees * Math.PI) / 180;
    return `${(50 + 50 * Math.cos(angle)).toFixed(2)} ${(50 + 50 * Math.sin(angle)).toFixed(2)}`;
  };
  return `M50 50L${rim(24 * i)}L${rim(24 * i + 7)}Z`;
}).join('');

function Burst({ g, time }: PartProps) {
  // React's ids may contain punctuation that doesn't work inside url(#…), so only word characters
  // are kept. The suffixes below keep the two gradients apart.
  const id = useId().replace(/\W/g, '');
  const { mid } = g;
  const box = pileBox(mid);
  const cx = box.x + box.w / 2;
  const cy = box.y + box.h / 2;
  // In landscape the half side is the pile centre's distance from the top plus 40 units, with the
  // whole side held between 180 and 300. A centre at 80 gives 240; one at 40 would give 160 and is
  // raised to 180.
  const design = g.landscape ? Math.min(300, Math.max(180, 2 * (cy / mid.s + 40))) : 300;
  const side = mid.px(design);
  const disc = mid.px(180);

  // The rays open within 250 ms, then turn slowly and fade. At 775 ms, halfway between two
  // keyframes, opacity is 0.9 and the rotation 30 degrees.
  const rays = useAnimatedStyle(() => ({
    opacity: interpolate(time.value, [0, 250, 1300, 1700], [0, 1, 0.8, 0]),
    transform: [
      { scale: interpolate(time.value, [0, 250, 1300, 1700], [0.3, 1, 1.05, 1.1]) },
      { rotate: `${interpolate(time.value, [0, 250, 1300, 1700], [0, 10, 50, 64])}deg` },
    ],
  }));
  // A short flash: brightest at 120 ms and gone by 700 ms, while the rays still shine.
  const flash = useAnimatedStyle(() => ({
    opacity: interpolate(time.value, [0, 120, 700, 1700], [0, 1, 0, 0]),
    transform: [{ scale: interpolate(time.value, [0, 120, 700, 1700], [0.4, 1, 1.5, 1.5]) }],
  }));
  const star = (x: number, y: number, size: number, color: string, pace: number) => (
    <Twinkle x={mid.x(x)} y={mid.yMid(y)} size={mid.px(size)} color={color} pace={pace} />
  );
  return (
    <>
      <Animated.View style={[styles.part, { left: cx - side / 2, top: cy - side / 2 }, rays]}>
        <Svg width={side} height={side} viewBox="0 0 100 100">
          <Defs>
            <RadialGradient id={`${id}rays`} gradientUnits="userSpaceOnUse" cx={50} cy={50} r={50}>
              <Stop offset={0} stopColor="#FFECAA" stopOpacity={0.55} />
              <Stop offset={0.28} stopColor="#FFECAA" stopOpacity={0.55} />
              <Stop offset={1} stopColor="#FFECAA" stopOpacity={0} />
            </RadialGradient>
          </Defs>
          <Path d={RAYS} fill={`url(#${id}rays)`} />
        </Svg>
      </Animated.View>
      <Animated.View style={[styles.part, { left: cx - disc / 2, top: cy - disc / 2 }, flash]}>
        <Svg width={disc} height={disc} viewBox="0 0 100 100">
          <Defs>
            <RadialGradient id={`${id}flash`} cx="50%" cy="50%" r="50%">
              <Stop offset={0} stopColor="#FFFFFF" stopOpacity={0.85} />
              <Stop offset={0.4} stopColor="#A7F3D0" stopOpacity={0.45} />
              <Stop offset={1} stopColor="#34D399" stopOpacity={0} />
            </RadialGradient>
          </Defs>
          <Circle cx={50} cy={50} r={50} fill={`url(#${id}flash)`} />
        </Svg>
      </Animated.View>
      {star(108, 300, 14, '#FFE08A', 0)}
      {star(270, 382, 10, '#FFFFFF', 1)}
      {star(124, 420, 12, '#A7F3D0', 2)}
      {star(258, 286, 9, '#FFE08A', 1)}
    </>
  );
}

const WORD = 'PİŞTİ!';

function Word({ g, points, time }: PartProps & { points: number }) {
  const id = useId().replace(/\W/g, '');
  const { mid } = g;
  const box = pileBox(mid);
  const width = mid.px(220);
  // Landscape centres the word over the pile, portrait over the full width of the table.
  const left = (g.landscape ? box.x + box.w / 2 : g.W / 2) - width / 2;
  // On a low landscape table the computed place could lie above the screen, so the word stays at
  // least 4 pixels from the top.
  const top = g.landscape ? Math.max(4, mid.yMid(232)) : mid.yMid(232);
  // The pop overshoots to 1.22 at 300 ms, dips to 0.94 at 420 and rests at 1 from 540. The word
  // holds until 1450 ms and then fades.
  const popping = useAnimatedStyle(() => ({
    opacity: interpolate(time.value, [0, 60, 300, 1450, 1700], [0, 0, 1, 1, 0]),
    transform: [
      { scale: interpolate(time.value, [0, 60, 300, 420, 540, 1700], [0.2, 0.2, 1.22, 0.94, 1, 1]) },
      { rotate: `${interpolate(time.value, [0, 300, 1700], [-10, -5, -5])}deg` },
    ],
  }));
  // Used by two copies of the word. The brown one is drawn first and 3 units lower, so that it
  // shows as an edge beneath the gold one. The x of 110 is the middle of the 220 wide view box.
  const text = { x: 110, fontFamily: 'sans-serif', fontSize: 42, fontWeight: '900', textAnchor: 'middle' } as const;
  return (
    <Animated.View
      accessible
      accessibilityRole="text"
      accessibilityLabel={`Pişti! ${points} puan`}
      style={[styles.part, { left, top }, popping]}
    >
      <Svg width={width} height={mid.px(60)} viewBox="0 0 220 60">
        <Defs>
          <Fill id={id} x1="0" y1="0" x2="0" y2="1">
            <Stop offset={0} stopColor="#FFF7D6" />
            <Stop offset={0.52} stopColor="#F5C542" />
            <Stop offset={1} stopColor="#D99A1E" />
          </Fill>
        </Defs>
        <SvgText {...text} y={47} fill="#7A4F00" opacity={0.9}>
          {WORD}
        </SvgText>
        <SvgText {...text} y={44} fill={`url(#${id})`}>
          {WORD}
        </SvgText>
      </Svg>
    </Animated.View>
  );
}

const CHIP = { w: 58, h: 30 };

function PointsChip({ g, points, mine, time }: PartProps & { points: number; mine: boolean }) {
  const { mid } = g;
  const left = mid.x(228);
  const top = mid.yMid(300);
  const goal = scoreCenter(g, mine);
  // The shift is applied to the top left corner, so half the chip is taken off to bring its centre
  // to the goal. At scale 1, with the goal at 100 and left at 228, dx is 100 − 228 − 29 = −157.
  const dx = goal.x - left - mid.px(CHIP.w / 2);
  const dy = goal.y - top - mid.px(CHIP.h / 2);
  const [low, high] = [mid.px(10), mid.px(-6)];
  // The chip rises into view until 450 ms, hops up by 550, and then flies to the score until 1350.
  // At 950 ms it is halfway across. It fades only after arriving.
  const flying = useAnimatedStyle(() => ({
    opacity: interpolate(time.value, [0, 250, 450, 1350, 1500, 1700], [0, 0, 1, 1, 0, 0]),
    transform: [
      { translateX: interpolate(time.value, [0, 550, 1350, 1700], [0, 0, dx, dx]) },
      { translateY: interpolate(time.value, [0, 250, 450, 550, 1350, 1700], [low, low, 0, high, dy, dy]) },
      { scale: interpolate(time.value, [0, 250, 450, 550, 1350, 1700], [0.6, 0.6, 1.2, 1, 0.85, 0.85]) },
    ],
  }));
  return (
    <Animated.View style={[styles.part, { left, top }, flying]}>
      <LinearGradient
        colors={GREEN_RAMP}
        style={[styles.chip, { width: mid.px(CHIP.w), height: mid.px(CHIP.h), borderRadius: mid.px(CHIP.h / 2) }]}
      >
        <TableText size={mid.px(17)} style={styles.points}>{`+${points}`}</TableText>
      </LinearGradient>
    </Animated.View>
  );
}

/**
 * The overlay takes no touches, so the table beneath can still be used while the celebration runs.
 */
const styles = StyleSheet.create({
  all: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  part: { position: 'absolute' },
  chip: {
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: 'rgba(209, 250, 229, 0.8)',
    boxShadow: '0px 0px 16px rgba(52, 211, 153, 0.8)',
  },
  points: { fontWeight: '900' },
});
