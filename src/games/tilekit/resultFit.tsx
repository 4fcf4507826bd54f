/*
 * Scales a results page to the space it gets and draws the motion around it: a stamped title,
 * fireworks, and the rays and ring of a winner. `FitBox` measures the space and the page, and
 * turns both sizes into a scale. The endless effects share one pattern: while `useAmbientMotion`
 * allows it, an effect loops a shared value, animated styles derive opacity and transforms from
 * that value, and the cleanup cancels the loop. The title uses a CSS animation instead and plays
 * once.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { type LayoutChangeEvent, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, {
  cancelAnimation,
  css,
  Easing,
  interpolate,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle, Defs, Path, RadialGradient, Stop } from 'react-native-svg';
import { animationDelayStyle } from '../../ui/bakedAnimation';
import { useAmbientMotion } from '../../ui/reducedMotion';

/**
 * A size of zero means that the view hasn't been measured yet.
 */
export interface Size {
  w: number;
  h: number;
}

/** Smallest scale at which a page is still readable. */
export const MIN_FIT_SCALE = 0.72;

/**
 * Takes the tighter of the two ratios, but at most 1, so a small page isn't enlarged. In an area
 * of 600 × 300, a page of 800 × 360 gets min(0.75, 0.83) = 0.75. A page of 1000 × 360 would need
 * 0.6 but gets 0.72, so it overflows.
 */
export function fitScale(area: Size, needed: Size, min = MIN_FIT_SCALE): number {
  // Before the first layout, this also avoids a division by zero.
  if (Math.min(area.w, area.h, needed.w, needed.h) <= 0) return 1;
  return Math.max(min, Math.min(1, area.w / needed.w, area.h / needed.h));
}

interface FitBoxProps {
  children: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/** Scales a whole page down if it doesn't fit, but never below `MIN_FIT_SCALE`. */
export function FitBox({ children, style }: FitBoxProps) {
  const [area, measureArea] = useSize();
  const [needed, measureNeeded] = useSize();
  // Hides the page until it has been measured, so that it doesn't flash at full size. The scale
  // doesn't change what `onLayout` reports, so measuring and scaling can't chase each other.
  const fitted = { opacity: needed.h > 0 ? 1 : 0, transform: [{ scale: fitScale(area, needed) }] };
  return (
    <View onLayout={measureArea} style={[styles.area, style]}>
      <View onLayout={measureNeeded} style={[styles.needed, fitted]}>
        {children}
      </View>
    </View>
  );
}

function useSize() {
  const [size, setSize] = useState<Size>({ w: 0, h: 0 });
  // `useState` calls the outer function once and keeps the inner one, so `onLayout` gets the same
  // callback in each render.
  const [measure] = useState(() => ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    // Returning the old object for an unchanged size lets React skip the update.
    setSize((before) =>
      before.w === layout.width && before.h === layout.height ? before : { w: layout.width, h: layout.height },
    );
  });
  return [size, measure] as const;
}

// Use a CSS animation. In a browser, an entering animation with its own keyframes would remove its element from the
// page's layout a few seconds later.
const STAMP = {
  animationName: css.keyframes<ViewStyle>({
    '0%': { opacity: 0, transform: [{ scale: 2.1 }, { rotate: '-6deg' }] },
    '55%': { opacity: 1, transform: [{ scale: 0.9 }, { rotate: '1deg' }] },
    '80%': { opacity: 1, transform: [{ scale: 1.05 }, { rotate: '0deg' }] },
    '100%': { opacity: 1, transform: [{ scale: 1 }, { rotate: '0deg' }] },
  }),
  animationDuration: 620,
  animationTimingFunction: 'linear',
  animationFillMode: 'both',
} as const;

interface StampInProps {
  children: ReactNode;
  delay?: number;
  style?: StyleProp<ViewStyle>;
}

/** Stamps a title onto the screen once. */
export function StampIn({ children, delay = 260, style }: StampInProps) {
  // `STAMP` fills in both directions: the title is transparent while the delay runs and keeps the
  // last keyframe afterwards.
  return <Animated.View style={[STAMP, animationDelayStyle(delay), style]}>{children}</Animated.View>;
}

/**
 * A shot and its rest take 3100 ms together. With delays of 0, 1000 and 2000 ms, the bursts
 * therefore stay about a second apart in every round.
 */
const SHOT_MS = 2200;
const REST_MS = 900;
/**
 * An even number, so that long and short particles alternate all the way round.
 */
const PARTICLES = 14;
const PARTICLE_COLORS = ['#F4CE81', '#FF9384', '#E8EEF8'];

/** Three staggered fireworks for a player who won. */
export function WinFireworks() {
  const active = useAmbientMotion();
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants" style={styles.sky}>
      <Firework active={active} delay={0} left="12%" top="22%" />
      <Firework active={active} delay={1000} left="88%" top="35%" />
      <Firework active={active} delay={2000} left="52%" top="10%" />
    </View>
  );
}

interface FireworkProps {
  active: boolean;
  delay: number;
  left: `${number}%`;
  top: `${number}%`;
}

function Firework({ active, delay, left, top }: FireworkProps) {
  const shot = useSharedValue(0);
  useEffect(() => {
    // At 0, the particles are transparent, so nothing shows while the firework is inactive.
    shot.value = 0;
    if (!active) return;
    // The value rests at 1, where the particles are transparent again, so the jump back to 0 can't
    // be seen.
    const burst = withSequence(
      withTiming(1, { duration: SHOT_MS, easing: Easing.out(Easing.cubic) }),
      withDelay(REST_MS, withTiming(0, { duration: 0 })),
    );
    // The delay is outside the repetition, so it passes once and not before each burst.
    shot.value = withDelay(delay, withRepeat(burst, -1));
    return () => cancelAnimation(shot);
  }, [active, delay, shot]);
  return (
    <View style={[styles.placed, { left, top }]}>
      {Array.from({ length: PARTICLES }, (_, i) => (
        <Particle key={i} index={i} shot={shot} />
      ))}
    </View>
  );
}

function Particle({ index, shot }: { index: number; shot: SharedValue<number> }) {
  // Particle 1 flies at 2π / 14, about 26°, with a reach of 85, so dx is about 77 and dy about 37.
  // Halfway, it is at (38, 26). It ends at (77, 61), because the extra 24 pulls it down like
  // gravity.
  const angle = (2 * Math.PI * index) / PARTICLES;
  const reach = index % 2 === 0 ? 112 : 85;
  const dx = Math.cos(angle) * reach;
  const dy = Math.sin(angle) * reach;
  // The translations come before the rotation, so they follow the screen's axes and the rotation
  // just points the particle outwards.
  const flying = useAnimatedStyle(() => {
    const p = shot.value;
    return {
      opacity: interpolate(p, [0, 0.06, 0.5, 1], [0, 0.9, 0.65, 0]),
      transform: [
        { translateX: dx * p },
        { translateY: interpolate(p, [0, 0.5, 1], [0, 0.7 * dy, dy + 24]) },
        { rotate: `${angle}rad` },
        { scale: interpolate(p, [0, 0.1, 1], [0.3, 1, 0.2]) },
      ],
    };
  });
  const backgroundColor = PARTICLE_COLORS[index % PARTICLE_COLORS.length];
  return <Animated.View style={[styles.particle, { backgroundColor }, flying]} />;
}

/** Repeatedly runs a value through one full turn while `on`. A full turn adds 1. */
function useTurning(value: SharedValue<number>, on: boolean, duration: number, fromStart: boolean) {
  useEffect(() => {
    if (!on) return;
    // Reads the value before setting it. On a phone, a value that was just set still returns its old state.
    const from = fromStart ? 0 : value.value;
    value.value = from;
    // Each round starts from `from` again. A value stopped at 0.3 runs to 1.3, which is the same
    // angle, so the restart doesn't show.
    value.value = withRepeat(withTiming(from + 1, { duration, easing: Easing.linear }), -1);
    return () => cancelAnimation(value);
  }, [on, duration, fromStart, value]);
}

/**
 * Belongs to the step of π / 6 in `Sun`: 12 rays of 30° make a full circle. Change both together.
 */
const RAYS = 12;

/** Rotating sun rays behind a winner, centred by the parent. */
export function WinRays({ size = 250 }: { size?: number }) {
  const on = useAmbientMotion();
  const spin = useSharedValue(0);
  const breath = useSharedValue(0);
  useTurning(spin, on, 18_000, false);
  useEffect(() => {
    if (!on) return;
    breath.value = withRepeat(withTiming(1, { duration: 1600, easing: Easing.inOut(Easing.quad) }), -1, true);
    return () => cancelAnimation(breath);
  }, [on, breath]);
  // One breath takes 3.2 seconds, there and back. It moves the opacity between 0.75 and 1 and the
  // scale between 0.96 and 1.02.
  const shining = useAnimatedStyle(() => ({
    opacity: 0.75 + 0.25 * breath.value,
    transform: [{ rotate: `${360 * spin.value}deg` }, { scale: 0.96 + 0.06 * breath.value }],
  }));
  return (
    <Animated.View style={[styles.rays, { width: size, height: size }, shining]}>
      <Sun size={size} />
    </Animated.View>
  );
}

function Sun({ size }: { size: number }) {
  // The paths don't depend on `size`, because the view box is always 2 × 2 with its centre at 1 1.
  // So they are built once.
  const [rays] = useState(() =>
    Array.from({ length: RAYS }, (_, i) => {
      const corner = (turn: number) => {
        const angle = (i * Math.PI) / 6 + turn;
        const reach = i % 2 === 0 ? 1 : 0.86;
        return `${(1 + Math.cos(angle) * reach).toFixed(3)} ${(1 + Math.sin(angle) * reach).toFixed(3)}`;
      };
      // A ray is a triangle from the centre, about 14° wide. The first one is `M1 1L1.993
      // 0.879L1.993 1.121Z`.
      return `M1 1L${corner(-Math.PI / 26)}L${corner(Math.PI / 26)}Z`;
    }),
  );
  return (
    <Svg width={size} height={size} viewBox="0 0 2 2">
      <Defs>
        <RadialGradient id="winRays" cx="50%" cy="50%" r="50%">
          <Stop offset={0} stopColor="#FFE08A" stopOpacity={0.42} />
          <Stop offset={0.55} stopColor="#EBC271" stopOpacity={0.12} />
          <Stop offset={1} stopColor="#EBC271" stopOpacity={0} />
        </RadialGradient>
      </Defs>
      <Circle cx={1} cy={1} r={1} fill="url(#winRays)" />
      {rays.map((ray, i) => (
        <Path key={ray} d={ray} fill="#F4CE81" fillOpacity={i % 2 === 0 ? 0.14 : 0.08} />
      ))}
    </Svg>
  );
}

/** A ring that rotates around a winner. */
export function WinnerOrbit() {
  const on = useAmbientMotion();
  const turn = useSharedValue(0);
  useTurning(turn, on, 9000, true);
  const turning = useAnimatedStyle(() => ({ transform: [{ rotate: `${360 * turn.value}deg` }] }));
  // The dots lie on the ring, at 74 − 68 = 6 and 74 + 68 = 142.
  return (
    <Animated.View style={[styles.orbit, turning]}>
      <Svg width={148} height={148}>
        <Circle
          cx={74}
          cy={74}
          r={68}
          fill="none"
          stroke="#EBC271"
          strokeWidth={2}
          strokeOpacity={0.7}
          strokeDasharray={[52, 42, 12, 42]}
        />
        <Circle cx={74} cy={6} r={4} fill="#FFF0BB" />
        <Circle cx={74} cy={142} r={3} fill="#E85D4C" />
      </Svg>
    </Animated.View>
  );
}

/**
 * `needed` has a height set by its content, which can exceed that of `area`. `FitBox` relies on
 * that. The negative offsets of `particle` are half its size and put its centre on the point of
 * the burst.
 */
const styles = StyleSheet.create({
  area: { flex: 1, justifyContent: 'center' },
  needed: { alignSelf: 'stretch' },
  sky: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
  placed: { position: 'absolute' },
  particle: { position: 'absolute', left: -4, top: -1.5, width: 8, height: 3, borderRadius: 2 },
  rays: { position: 'absolute', pointerEvents: 'none' },
  orbit: { position: 'absolute', width: 148, height: 148, pointerEvents: 'none' },
});
