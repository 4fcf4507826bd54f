/*
 * Plays a gift's full-screen scene: it rises, shines with rays and sparks, then flies to its
 * bubble or fades out. A new shot key mounts a new HeroRun, whose effect starts the rise and sets
 * timers for the shine, the flight, the landing and the end. These steps change a common set of
 * shared values, from which the animated styles compute each frame. The parent is asked for the
 * target when the flight starts and is told the shot's key on landing and at the end.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle, Defs, Path, RadialGradient, Stop } from 'react-native-svg';
import { playUiSfx } from '../../core/sounds';
import { buzz } from '../../core/store/prefs';
import { GiftMark } from '../../table/gifts/GiftArt';
import { GIFT_ORB, PREMIUM_GIFT_COST } from '../../table/gifts/gifts';
import { ConfettiBurst } from '../../ui/ConfettiBurst';
import { clamp01, mix, quad } from '../../ui/easing';
import { withSpring } from '../../ui/spring';
import { WILL_CHANGE } from '../../ui/willChange';
import type { WindowPoint } from '../../ui/windowPoint';
import type { HeroShot } from './useChatFx';

interface GiftHeroProps {
  shot: HeroShot | null;
  /** Returns where the gift lands, in the chat's coordinates, or null to let the gift fade out instead. */
  target: (incoming: boolean) => WindowPoint | null;
  onLand: (key: number) => void;
  onDone: (key: number) => void;
}

/**
 * The side of the square that moves across the screen. Light, ring, sparks and orb are centred in
 * it, so moving the box moves them together.
 */
const BOX_SIZE = 320;
const ORB_SIZE = 148;
const LIGHT_SIZE = 300;
const RING_SIZE = 170;
/** Scales the gift to the size of the icon in its bubble. */
const FINAL_SCALE = GIFT_ORB / ORB_SIZE;
const GOLD = '#FFD35E';
const WHITE = '#FFFFFF';

/** Milliseconds until the gift shines, and until it flies to its bubble. */
const TIMES = { incoming: { peak: 140, landing: 1500 }, outgoing: { peak: 560, landing: 1750 } };
/**
 * Counted from the start of the flight, which takes 480 ms, so onLand comes just before the gift
 * stops. An incoming gift lands 1500 + 470 = 1970 ms after the start, an outgoing one after 2220.
 */
const LANDED_MS = 470;
/**
 * Leaves 180 ms after landing, enough for the final fade of 110 ms to finish before onDone.
 */
const DONE_MS = 650;

/** Shows a gift over the whole chat before its bubble appears. */
export const GiftHero = (props: GiftHeroProps) =>
  props.shot ? <HeroRun key={props.shot.key} {...props} shot={props.shot} /> : null;

/**
 * Lives for a single shot. The key in GiftHero makes sure that state, path and shared values are
 * never carried over to the next one.
 */
function HeroRun({ shot, target, onLand, onDone }: GiftHeroProps & { shot: HeroShot }) {
  const { gift, incoming, title, sub } = shot;
  const window = useWindowDimensions();
  // The initializer runs once, so the path stays the same during the run even if the window is
  // resized.
  const [path] = useState(() => flightPath(shot, window));
  const [isCelebrated, setCelebrated] = useState(false);
  const values = useHeroValues(incoming, path.center);
  const { fly, grow, tilt, land, tx, ty, glow, spin, ring, burst, dim, fade } = values;
  // The timers fire up to 2.4 seconds after the effect has run. Through this ref they call the
  // latest callbacks, and the callbacks needn't be dependencies, where a new function from the
  // parent would restart the whole scene.
  const calls = useRef({ target, onLand, onDone });
  calls.current = { target, onLand, onDone };

  useEffect(() => {
    const { peak, landing } = TIMES[incoming ? 'incoming' : 'outgoing'];
    startRise(values, incoming, peak);
    if (!incoming) playUiSfx('whoosh', { volume: 0.4, vary: true });
    // Every gift buzzes and sounds at its peak. Confetti and the second sound are added from
    // PREMIUM_GIFT_COST upward.
    const shine = () => {
      buzz(incoming ? 22 : 30);
      playUiSfx('gift', { volume: incoming ? 0.7 : 0.9 });
      if (gift.cost < PREMIUM_GIFT_COST) return;
      setCelebrated(true);
      playUiSfx('celebrate', { volume: 0.55 });
    };
    // All delays count from the start of the effect, not from the previous step. The target is
    // looked up at landing time, so it reflects where the bubble's place is by then.
    const timers = [
      setTimeout(shine, peak),
      setTimeout(() => flyToBubble(values, calls.current.target(incoming)), landing),
      setTimeout(() => {
        // The parent is told before the fade begins, so the bubble can already show beneath the
        // gift while it disappears.
        calls.current.onLand(shot.key);
        values.fade.value = withTiming(0, { duration: 110 });
      }, landing + LANDED_MS),
      setTimeout(() => calls.current.onDone(shot.key), landing + DONE_MS),
    ];
    return () => {
      for (const timer of timers) clearTimeout(timer);
      // The spin repeats without end, so it would go on running after the unmount if it weren't
      // cancelled.
      for (const value of Object.values(values)) cancelAnimation(value);
    };
  }, [values, incoming, gift.cost, shot.key]);

  const { start, control, center } = path;
  // While land is 0, the box follows the curve from start to centre. As land goes to 1, the
  // position blends into tx and ty, and the sine adds a hop that is 50 high halfway and 0 at both
  // ends. Subtracting half of BOX_SIZE puts the middle of the box, not its corner, on that point.
  const box = useAnimatedStyle(() => {
    const l = land.value;
    const x = mix(quad(start.x, control.x, center.x, fly.value), tx.value, l);
    const y = mix(quad(start.y, control.y, center.y, fly.value), ty.value, l) - Math.sin(l * Math.PI) * 50;
    return { opacity: fade.value, transform: [{ translateX: x - BOX_SIZE / 2 }, { translateY: y - BOX_SIZE / 2 }] };
  });
  const scrim = useAnimatedStyle(() => ({ opacity: dim.value }));
  // The light follows the size of the orb but never uses less than 0.3 of it. A full turn ends
  // where it began, so the repeated spin shows no jump.
  const rays = useAnimatedStyle(() => ({
    opacity: 0.9 * glow.value,
    transform: [
      { rotate: `${360 * spin.value}deg` },
      { scale: (0.55 + 0.45 * glow.value) * Math.max(0.3, mix(grow.value, FINAL_SCALE, land.value)) },
    ],
  }));
  // The sine goes through seven waves per turn, which is one pulse per second with a factor
  // between 0.84 and 1. It is back at its starting value when spin restarts.
  const halo = useAnimatedStyle(() => ({
    opacity: glow.value,
    transform: [
      {
        scale:
          (0.92 + 0.08 * Math.sin(14 * Math.PI * spin.value)) * Math.max(0.3, mix(grow.value, FINAL_SCALE, land.value)),
      },
    ],
  }));
  // Hidden at 0, because the formula alone would show the ring at 0.9 before its delay has passed.
  // It grows from 0.45 to 1.95 of its size.
  const wave = useAnimatedStyle(() => ({
    opacity: ring.value <= 0 ? 0 : 0.9 * (1 - ring.value),
    transform: [{ scale: 0.45 + 1.5 * ring.value }],
  }));
  const orb = useAnimatedStyle(() => ({
    transform: [{ scale: mix(grow.value, FINAL_SCALE, land.value) }, { rotate: `${14 * tilt.value}deg` }],
  }));
  const caption = useAnimatedStyle(() => ({
    opacity: glow.value,
    transform: [{ translateY: 14 * (1 - glow.value) }, { scale: 0.85 + 0.15 * glow.value }],
  }));
  // Follows the size at which the orb settles, 0.8 for incoming and 1 for outgoing gifts. The
  // caption starts 59.2 + 20 = 79.2 or 74 + 20 = 94 below the centre.
  const captionTop = center.y + (ORB_SIZE / 2) * (incoming ? 0.8 : 1) + 20;

  return (
    <View style={styles.layer}>
      <Animated.View style={[styles.scrim, scrim]} />
      <Animated.View style={[styles.box, box]}>
        <Animated.View style={[styles.light, rays]}>
          <Rays id={`ray-${shot.key}`} tone={gift.tone} />
        </Animated.View>
        <Animated.View style={[styles.light, halo]}>
          <Glow id={`glow-${shot.key}`} tone={gift.tone} />
        </Animated.View>
        <Animated.View style={[styles.ring, wave]} />
        {SPARKS.map((spark) => (
          <SparkView key={spark.angle} spark={spark} burst={burst} tone={gift.tone} />
        ))}
        <Animated.View style={[styles.orb, { backgroundColor: gift.soft }, orb]}>
          <GiftMark id={gift.id} color={gift.tone} size={0.7 * ORB_SIZE} />
        </Animated.View>
      </Animated.View>
      <Animated.View style={[styles.captionRow, { top: captionTop }, caption]}>
        <View style={[styles.caption, { borderColor: gift.tone }]}>
          <Text style={styles.title}>{title}</Text>
          <Text numberOfLines={1} style={styles.sub}>
            {sub}
          </Text>
        </View>
      </Animated.View>
      {isCelebrated ? (
        <ConfettiBurst
          origin={center}
          count={incoming ? 12 : 16}
          colors={[gift.tone, GOLD, WHITE, '#FF8A7A']}
          spread={0.8}
          duration={1600}
          burstKey={shot.key}
        />
      ) : null}
    </View>
  );
}

/**
 * Bends the path outward and above both ends. In a window of 400 × 800 the centre is (200, 320);
 * from (60, 760) the control point is x = 60 + 21 - 46 = 35 and y = 320 - 70 = 250. Without a
 * starting point, the path begins and ends at the centre.
 */
function flightPath({ from }: HeroShot, window: { width: number; height: number }) {
  const center = { x: window.width / 2, y: 0.4 * window.height };
  const start = from ?? center;
  const side = start.x < center.x ? -1 : 1;
  const control = {
    x: start.x + 0.15 * (center.x - start.x) + 46 * side,
    y: Math.min(start.y, center.y) - 70,
  };
  return { start, control, center };
}

/**
 * An incoming gift starts at the end of the path with size 0, so it pops up at the centre. An
 * outgoing one starts at the beginning of the path, 64 wide. The landing point starts at the
 * centre, which keeps a gift without a target there while it fades.
 */
function useHeroValues(incoming: boolean, center: WindowPoint) {
  const values = {
    fly: useSharedValue(incoming ? 1 : 0),
    grow: useSharedValue(incoming ? 0 : 64 / ORB_SIZE),
    tilt: useSharedValue(0),
    land: useSharedValue(0),
    tx: useSharedValue(center.x),
    ty: useSharedValue(center.y),
    glow: useSharedValue(0),
    spin: useSharedValue(0),
    ring: useSharedValue(0),
    burst: useSharedValue(0),
    dim: useSharedValue(0),
    fade: useSharedValue(1),
  };
  // Keeps the object of the first render. The effect depends on it, so a new object per render
  // would restart the scene, for example when the confetti is switched on.
  return useRef(values).current;
}

type HeroValues = ReturnType<typeof useHeroValues>;

/**
 * Starts everything that leads up to the peak. The light begins 120 ms before it, the ring and the
 * sparks 40 ms before, so peak must be at least 120. For an incoming gift these delays are 20 and
 * 100 ms, for an outgoing one 440 and 520.
 */
function startRise({ fly, grow, tilt, glow, spin, ring, burst, dim }: HeroValues, incoming: boolean, peak: number) {
  dim.value = withTiming(1, { duration: 320 });
  if (incoming) {
    grow.value = withDelay(40, withSpring(0.8, { damping: 8, stiffness: 150, mass: 0.9 }));
    tilt.value = withSequence(withTiming(1, { duration: 140 }), withSpring(0, { damping: 5, stiffness: 160 }));
  } else {
    // Flight, growth and tilt all take 560 ms, which is also the outgoing peak. The gift arrives,
    // overshoots to 1.14 and begins to settle just as the shine starts.
    fly.value = withTiming(1, { duration: 560, easing: Easing.bezier(0.2, 0.9, 0.3, 1) });
    grow.value = withSequence(
      withTiming(1.14, { duration: 560, easing: Easing.out(Easing.cubic) }),
      withSpring(1, { damping: 7, stiffness: 170 }),
    );
    tilt.value = withSequence(withTiming(-1, { duration: 560 }), withSpring(0, { damping: 5, stiffness: 150 }));
  }
  spin.value = withRepeat(withTiming(1, { duration: 7000, easing: Easing.linear }), -1);
  glow.value = withDelay(peak - 120, withTiming(1, { duration: 320 }));
  ring.value = withDelay(peak - 40, withTiming(1, { duration: 700, easing: Easing.out(Easing.cubic) }));
  burst.value = withDelay(peak - 40, withTiming(1, { duration: 1150, easing: Easing.out(Easing.quad) }));
}

/**
 * Starts the landing and dims the light and the scrim. Assigning a new animation to a shared value
 * replaces the one that is running.
 */
function flyToBubble({ land, tx, ty, glow, dim, fade }: HeroValues, target: WindowPoint | null) {
  if (target) {
    // Can be set without animation, because the landing point has no weight while land is still 0.
    // It has to happen before land starts to move.
    tx.value = target.x;
    ty.value = target.y;
  } else fade.value = withDelay(120, withTiming(0, { duration: 300 }));
  land.value = withTiming(1, { duration: 480, easing: Easing.bezier(0.55, 0, 0.25, 1) });
  glow.value = withTiming(0, { duration: 260 });
  dim.value = withTiming(0, { duration: 420 });
}

/**
 * The remainders scatter the sparks irregularly but identically in every run. Spark 1 has size 8,
 * distance 92 + 45 = 137 and delay 0.15. The angles are all different, which they must be, as they
 * serve as React keys.
 */
const SPARKS = Array.from({ length: 12 }, (_, i) => ({
  size: 6 + 2 * ((29 * i) % 4),
  angle: (i * 2 * Math.PI) / 12 + ((37 * i) % 10) / 20,
  distance: 92 + 15 * ((53 * i) % 5),
  delay: 0.05 * ((7 * i) % 4),
  isDot: i % 3 === 0,
  /** Undefined for the gift's own colour. */
  color: [undefined, GOLD, WHITE][i % 3],
}));

type Spark = (typeof SPARKS)[number];

function SparkView({ spark, burst, tone }: { spark: Spark; burst: SharedValue<number>; tone: string }) {
  // The default applies to undefined, so every third spark takes on the gift's tone. These are
  // also the round ones.
  const { size, angle, distance, delay, isDot, color = tone } = spark;
  const [dx, dy] = [Math.cos(angle) * distance, Math.sin(angle) * distance];
  const flying = useAnimatedStyle(() => {
    // Dividing by the remaining time lets late sparks finish together with the others: with a
    // delay of 0.15, a burst of 0.575 gives b = 0.5. The clamp keeps a spark at 0 until its delay
    // has passed.
    const b = clamp01((burst.value - delay) / (1 - delay));
    // Sparks begin at 30% of their distance rather than in the middle of the orb. They fade in
    // until b = 0.2, then fade out until 1.
    const fraction = 0.3 + 0.7 * b;
    return {
      opacity: b <= 0 ? 0 : b < 0.2 ? b / 0.2 : (1 - b) / 0.8,
      transform: [
        { translateX: dx * fraction },
        { translateY: dy * fraction },
        { rotate: `${45 + 120 * b}deg` },
        { scale: 0.4 + 0.9 * Math.sin(b * Math.PI) },
      ],
    };
  });
  const style = {
    left: (BOX_SIZE - size) / 2,
    top: (BOX_SIZE - size) / 2,
    width: size,
    height: size,
    borderRadius: isDot ? size / 2 : 1.5,
    backgroundColor: color,
  };
  return <Animated.View style={[styles.spark, style, flying]} />;
}

/**
 * Rays are 30 degrees apart. Half a ray is 0.42 of 15 degrees, or 6.3, so a ray covers 12.6
 * degrees and the gap 17.4.
 */
const HALF_RAY = (0.42 * Math.PI) / 12;
const RAYS = Array.from({ length: 12 }, (_, i) => {
  const corner = (turn: number) => {
    const angle = (i * Math.PI) / 6 + turn;
    const reach = LIGHT_SIZE / 2;
    return `${(reach + reach * Math.cos(angle)).toFixed(1)} ${(reach + reach * Math.sin(angle)).toFixed(1)}`;
  };
  // Each ray is a triangle with its tip in the middle of the light. The first one is M150
  // 150L299.1 133.5L299.1 166.5Z.
  return `M${LIGHT_SIZE / 2} ${LIGHT_SIZE / 2}L${corner(-HALF_RAY)}L${corner(HALF_RAY)}Z`;
}).join('');

/**
 * The id must be unique among the gradients on screen, since the fill refers to it by name. The
 * caller builds it from a prefix and the shot's key.
 */
const Rays = ({ id, tone }: { id: string; tone: string }) => (
  <Svg width={LIGHT_SIZE} height={LIGHT_SIZE}>
    <Defs>
      <RadialGradient id={id} gradientUnits="userSpaceOnUse" cx={LIGHT_SIZE / 2} cy={LIGHT_SIZE / 2} r={LIGHT_SIZE / 2}>
        <Stop offset="0.15" stopColor={WHITE} stopOpacity={0.85} />
        <Stop offset="0.45" stopColor={tone} stopOpacity={0.45} />
        <Stop offset="1" stopColor={tone} stopOpacity={0} />
      </RadialGradient>
    </Defs>
    <Path d={RAYS} fill={`url(#${id})`} />
  </Svg>
);

/**
 * The gradient and the circle share the radius 108, so the glow reaches full transparency exactly
 * at the circle's edge.
 */
const Glow = ({ id, tone }: { id: string; tone: string }) => (
  <Svg width={LIGHT_SIZE} height={LIGHT_SIZE}>
    <Defs>
      <RadialGradient id={id} gradientUnits="userSpaceOnUse" cx={LIGHT_SIZE / 2} cy={LIGHT_SIZE / 2} r={108}>
        <Stop offset="0" stopColor={WHITE} stopOpacity={0.95} />
        <Stop offset="0.4" stopColor="#FFE9A8" stopOpacity={0.55} />
        <Stop offset="1" stopColor={tone} stopOpacity={0} />
      </RadialGradient>
    </Defs>
    <Circle cx={LIGHT_SIZE / 2} cy={LIGHT_SIZE / 2} r={108} fill={`url(#${id})`} />
  </Svg>
);

/**
 * Centres a square in the box: the orb gets (320 - 148) / 2 = 86 on the left and top.
 */
const middle = (size: number) => ({
  left: (BOX_SIZE - size) / 2,
  top: (BOX_SIZE - size) / 2,
  width: size,
  height: size,
});

/**
 * The layer lets touches through to the chat. The box is pinned to its top left corner, so the
 * translations are coordinates within the layer, and the starting point and target must use the
 * same system.
 */
const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
  scrim: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(10,16,32,0.34)' },
  box: { ...WILL_CHANGE, position: 'absolute', left: 0, top: 0, width: BOX_SIZE, height: BOX_SIZE },
  light: { ...WILL_CHANGE, position: 'absolute', ...middle(LIGHT_SIZE) },
  ring: { position: 'absolute', ...middle(RING_SIZE), borderRadius: RING_SIZE / 2, borderWidth: 3, borderColor: GOLD },
  spark: { position: 'absolute' },
  orb: {
    position: 'absolute',
    ...middle(ORB_SIZE),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ORB_SIZE / 2,
    borderWidth: 3,
    borderColor: WHITE,
    shadowColor: '#0B1530',
    shadowOffset: { width: 0, height: 10 },
    shadowOpacity: 0.3,
    shadowRadius: 18,
    elevation: 8,
  },
  captionRow: { position: 'absolute', left: 16, right: 16, alignItems: 'center' },
  caption: {
    maxWidth: '100%',
    alignItems: 'center',
    paddingHorizontal: 20,
    paddingVertical: 8,
    borderRadius: 999,
    borderWidth: 1.5,
    backgroundColor: 'rgba(18,28,51,0.9)',
  },
  title: { color: WHITE, fontSize: 22, fontWeight: '900', letterSpacing: -0.3 },
  sub: { marginTop: 1, color: 'rgba(255,255,255,0.75)', fontSize: 12, fontWeight: '700' },
});
