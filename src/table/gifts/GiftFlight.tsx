/*
 * Animates a gift thrown from one point to another, with its landing effects and its caption or
 * card. `GiftFlight` drives four shared values in order: `launch` and `p` carry the gift, and when
 * `p` completes, its callback starts `hit` and `stay`. The orb, trail, sticker and labels derive
 * their styles from these values, while the ring, particles and hearts play prepared animations
 * that are mounted early with a delay. The React state `stage` only decides what is mounted. The
 * flight ends when `stay` reaches 2, and `onDone` then receives the effect's key.
 */
import { memo, startTransition, useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  ReduceMotion,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle, Path, Rect } from 'react-native-svg';
import { scheduleOnRN } from 'react-native-worklets';
import { playUiSfx } from '../../core/sounds';
import { buzz } from '../../core/store/prefs';
import { animationDelayStyle, bakedAnimation, outCubic, outQuad } from '../../ui/bakedAnimation';
import { clamp01, quad, smooth } from '../../ui/easing';
import { FitText } from '../../ui/FitText';
import { useLowEnd, useSystemReducedMotion } from '../../ui/reducedMotion';
import { withSpring } from '../../ui/spring';
import { WILL_CHANGE } from '../../ui/willChange';
import { GiftIcon } from './GiftArt';
import { heartPath } from './giftArt/blocks';
import type { GiftDef } from './gifts';

export interface FxPoint {
  x: number;
  y: number;
}

/** The fields of a gift that its flight uses. */
export type FlyingGiftData = Pick<GiftDef, 'id' | 'label' | 'tone' | 'tier'>;

export interface GiftEffectData {
  kind: 'gift';
  /**
   * Handed back through `onDone`, to tell which flight has ended.
   */
  key: string;
  from: FxPoint;
  to: FxPoint;
  art: FlyingGiftData;
  caption: string;
  /**
   * Whether at least two other gifts were on the screen when this one started. It then has no sparks or hearts: nobody
   * would miss them, and they take time to render.
   */
  crowded: boolean;
}

/**
 * A curve from `from` to `to`, pulled towards `control`, which lies beside the middle of the
 * straight line. `duration` is in milliseconds and excludes the pause before the start.
 */
export interface GiftFlightPath {
  from: FxPoint;
  control: FxPoint;
  to: FxPoint;
  duration: number;
}

/** Returns the path of a thrown gift. It curves upwards, but a steep flight curves to the right instead. */
export function giftFlightPath(from: FxPoint, to: FxPoint, luxury: boolean): GiftFlightPath {
  const dx = to.x - from.x;
  const dy = to.y - from.y;
  // At least 1, so that two equal points don't cause a division by zero. The normal is then zero
  // too, and the control point falls on the start.
  const distance = Math.max(1, Math.hypot(dx, dy));
  // (nx, ny) is a unit vector at a right angle to the flight. Its opposite is just as valid, and
  // the condition below picks one of the two.
  let nx = -dy / distance;
  let ny = dx / distance;
  // Negative y is up, so a normal with `ny > 0` is flipped. If it is nearly horizontal, with `ny`
  // within 0.3 of zero, the sign of `nx` decides instead. A flight by (300, 0) has the normal (0,
  // 1), which becomes (0, -1). A flight by (84, -288) has (0.96, 0.28), which already points right
  // and stays.
  if (Math.abs(ny) < 0.3 ? nx < 0 : ny > 0) {
    nx = -nx;
    ny = -ny;
  }
  // The bow grows with the distance, but stays at 46 below about 135 points and at 150 above about
  // 441. A flight of 300 points gets 102.
  const bow = Math.min(150, Math.max(46, 0.34 * distance));
  // 1.7 ms per point, within limits: 500 points take 850 ms, anything below about 424 takes 720
  // ms, and anything above about 676 takes 1150 ms. The luxury factor is applied after the limits,
  // so it can reach 1322.5 ms.
  const duration = Math.min(1150, Math.max(720, 1.7 * distance));
  return {
    from,
    control: { x: (from.x + to.x) / 2 + nx * bow, y: (from.y + to.y) / 2 + ny * bow },
    to,
    duration: luxury ? 1.15 * duration : duration,
  };
}

/**
 * Returns the subtitle for a gift's card. "Yat → Ali" becomes "Ali için", because the card's title already names the
 * gift. "Yatağan → Ali" stays as it is, because Yatağan is the sender.
 */
export function giftCardSubtitle(caption: string, label: string): string {
  // The arrow must follow the label directly. "Yat → Ali" leaves " → Ali", which matches, but
  // "Yatağan → Ali" leaves "ağan → Ali", which doesn't. A caption that is only the label leaves an
  // empty string and is returned unchanged.
  const rest = caption.startsWith(label) ? /^\s*→\s*(.+)$/.exec(caption.slice(label.length)) : null;
  return rest ? `${rest[1]} için` : caption;
}

interface GiftFlightProps {
  effect: GiftEffectData;
  /** Size of the layer, or 0 until it has been measured. */
  width: number;
  height: number;
  /**
   * Called after the labels have faded out. A flight that is unmounted earlier doesn't call it,
   * because its cancelled animation doesn't count as finished.
   */
  onDone: (key: string) => void;
  /**
   * Called at the landing of a luxury gift. With reduced motion there is no landing, so it isn't
   * called.
   */
  onLuxuryHit: (at: FxPoint) => void;
}

interface FlightValues {
  /**
   * Pops the gift up at its giver, from 0 to 1. It is driven by a spring, so styles that need a
   * limit must clamp it.
   */
  launch: SharedValue<number>;
  /** Progress along the path. */
  p: SharedValue<number>;
  /**
   * Stays 0 during the flight and goes to 1 within `HIT_MS` after the landing. The orb treats any
   * value above 0 as landed.
   */
  hit: SharedValue<number>;
  /**
   * Animates the sticker, and the caption or card. They fade in while this value goes from 0 to 1, and fade out while
   * it goes from 1 to 2.
   */
  stay: SharedValue<number>;
}

// With the system's reduced motion, Reanimated would end these animations at once, and nobody could read the labels.
const IGNORE_REDUCED_MOTION = ReduceMotion.Never;
const GLIDE = Easing.inOut(Easing.quad);
/**
 * The gift pops up at its giver for this long before it starts to move.
 */
const LAUNCH_MS = 120;
/**
 * When the landing effects are mounted, counted from the start. It must come before the earliest
 * landing, which is at 120 + 720 = 840 ms.
 */
const NEAR_MS = 250;
/**
 * Length of the impact. The orb, ring, trail and particles are unmounted this long after the
 * landing, when they have faded out.
 */
const HIT_MS = 760;
/**
 * The hearts outlast the impact, so their rendering doesn't depend on `isFlying`.
 */
const RISE_MS = 1900;

/** Animates a gift that flies from its giver to its receiver. */
export const GiftFlight = memo(function GiftFlight({ effect, width, height, onDone, onLuxuryHit }: GiftFlightProps) {
  const { key, art, caption, to } = effect;
  const luxury = art.tier === 'luxury';
  // Keep the values from the first render, so that a change doesn't affect a gift in the air.
  const [reduced] = useState(useSystemReducedMotion());
  const [lowEnd] = useState(useLowEnd());
  const [path] = useState(() => giftFlightPath(effect.from, to, luxury));
  const launch = useSharedValue(0);
  const p = useSharedValue(0);
  const hit = useSharedValue(0);
  const stay = useSharedValue(0);
  const values: FlightValues = { launch, p, hit, stay };
  // 'thrown' shows the orb and its trail, 'near' adds everything that belongs to the landing, and
  // 'rests' keeps only the hearts, sticker and label. With reduced motion the flight begins at
  // 'rests', so nothing that flies is ever mounted.
  const [stage, setStage] = useState<'thrown' | 'near' | 'rests'>(reduced ? 'rests' : 'thrown');

  // biome-ignore lint/correctness/useExhaustiveDependencies: a flight plays once
  useEffect(() => {
    // Time between fading in and fading out. After its landing, a luxury gift stays for 260 + 2600
    // + 420 = 3280 ms, another gift for 2580 ms.
    const hold = luxury ? 2600 : 1900;
    const done = () => onDone(key);
    // As a transition, the render has a low priority, and React can interrupt it for something
    // urgent such as a touch.
    const enter = (next: typeof stage) => startTransition(() => setStage(next));
    // Runs on the React Native thread, because sounds, vibration, timers and the parent's callback
    // can't be used from the animation's worklet. Its timer joins `timers`, so the cleanup clears
    // that one too.
    const land = () => {
      playUiSfx('gift');
      if (luxury) onLuxuryHit(to);
      buzz(luxury ? 40 : 22);
      timers.push(setTimeout(enter, HIT_MS, 'rests'));
    };
    // Render the effects of the landing while the gift is still flying. Rendering everything at once would delay a tile
    // that the player is dragging.
    const timers = reduced ? [] : [setTimeout(enter, NEAR_MS, 'near')];
    // Runs `stay` from 0 to 1, holds it, and runs it on to 2. It must be a worklet, because the
    // landing calls it on the UI thread, while reduced motion calls it directly from this effect.
    const showLabels = (enterMs: number, leaveMs: number, easing: (t: number) => number) => {
      'worklet';
      stay.value = withSequence(
        IGNORE_REDUCED_MOTION,
        withTiming(1, { duration: enterMs, easing, reduceMotion: IGNORE_REDUCED_MOTION }),
        withDelay(
          hold,
          withTiming(2, { duration: leaveMs, reduceMotion: IGNORE_REDUCED_MOTION }, (finished) => {
            // `finished` is false if the cleanup cancelled the animation. An unmounted flight must
            // not report its end.
            if (finished) scheduleOnRN(done);
          }),
          IGNORE_REDUCED_MOTION,
        ),
      );
    };

    // With reduced motion the labels fade in at once at the receiver. `land` never runs, so there
    // is also no landing sound or vibration.
    if (reduced) {
      showLabels(200, 300, Easing.linear);
    } else {
      playUiSfx('whoosh', { volume: 0.45, vary: true });
      launch.value = withSpring(1, { damping: 9, stiffness: 260, mass: 0.6 });
      // The landing hangs on the completion of this animation and not on a timer, so the impact
      // starts exactly when the gift arrives.
      p.value = withDelay(
        LAUNCH_MS,
        withTiming(1, { duration: path.duration, easing: GLIDE }, (finished) => {
          // A flight that was cancelled on its way must not land.
          if (!finished) return;
          hit.value = withTiming(1, { duration: HIT_MS, easing: Easing.out(Easing.cubic) });
          showLabels(260, 420, Easing.out(Easing.back(1.8)));
          scheduleOnRN(land);
        }),
      );
    }
    // The shared values animate outside React, so they have to be stopped explicitly, just like
    // the timers.
    return () => {
      for (const timer of timers) clearTimeout(timer);
      for (const value of [launch, p, hit, stay]) cancelAnimation(value);
    };
  }, []);

  // Sparks, particles and hearts are only decoration. The ring, sticker and labels don't depend on
  // this.
  const sparkles = !reduced && !lowEnd && !effect.crowded;
  const isFlying = stage !== 'rests';
  const isNear = stage !== 'thrown';
  // Delay of the landing effects, counted from the moment they are mounted. A flight of 850 ms
  // lands at 120 + 850 = 970 ms, and the effects mounted at 250 ms have to wait for 720 ms.
  const landsInMs = LAUNCH_MS + path.duration - NEAR_MS;
  return (
    <View style={styles.layer}>
      {sparkles && isFlying
        ? TRAIL.map((k) => <TrailSpark key={k} k={k} path={path} tone={art.tone} values={values} />)
        : null}
      {isNear && isFlying ? <ImpactRing at={to} tone={art.tone} wait={landsInMs} /> : null}
      {sparkles && isNear && isFlying
        ? PARTICLES.map((_, i) => <GiftParticle key={i} i={i} at={to} tone={art.tone} wait={landsInMs} />)
        : null}
      {isFlying ? <Orb path={path} art={art} luxury={luxury} values={values} /> : null}
      {sparkles && isNear && art.tier !== 'classic'
        ? HEARTS.map((look, i) => <RisingHeart key={look.offset} i={i} at={to} wait={landsInMs} />)
        : null}
      {isNear ? <Sticker at={to} id={art.id} stay={stay} /> : null}
      {!isNear ? null : luxury ? (
        <Showcase art={art} caption={caption} width={width} height={height} plain={lowEnd} stay={stay} />
      ) : (
        <CaptionLabel at={to} art={art} caption={caption} width={width} stay={stay} />
      )}
    </View>
  );
});

/** Returns an opacity that rises while `stay` goes from 0 to 1, and falls while it goes from 1 to 2. */
function presence(stay: number): number {
  'worklet';
  // The back easing of the entrance carries `stay` to about 1.11 before it settles at 1, so the
  // second branch also applies briefly during the entrance. Styles that branch at 1 must therefore
  // give the same value on both sides, or they would jump.
  return stay <= 1 ? clamp01(stay) : 2 - stay;
}

/** Returns the style that centres a box of the given size on a point. */
const around = ({ x, y }: FxPoint, size: number) => ({
  left: x - size / 2,
  top: y - size / 2,
  width: size,
  height: size,
});

interface OrbProps {
  path: GiftFlightPath;
  art: FlyingGiftData;
  luxury: boolean;
  values: FlightValues;
}

function Orb({ path, art, luxury, values: { launch, p, hit } }: OrbProps) {
  const size = luxury ? 58 : 44;
  // The disc leaves 5 points of glow on each side. The picture fills 82% of it, so an ordinary
  // gift is drawn at 28 points and a luxury one at 39, small enough for the ready-made images.
  const core = size - 10;
  const { from, control, to } = path;
  // The translations come first, so the gift turns and grows around its own centre. It sways twice
  // by up to 14 degrees and is 1.45 times as large halfway, as if it came closer. On impact the
  // swaying dies down, and the gift swells by up to 75% while it fades.
  const flying = useAnimatedStyle(() => {
    const t = p.value;
    const struck = hit.value;
    return {
      opacity: struck > 0 ? 1 - smooth(0.15, 0.6, struck) : clamp01(2 * launch.value),
      transform: [
        { translateX: quad(from.x, control.x, to.x, t) - size / 2 },
        { translateY: quad(from.y, control.y, to.y, t) - size / 2 },
        { rotate: `${Math.sin(4 * Math.PI * t) * 14 * (1 - struck)}deg` },
        { scale: launch.value * (1 + 0.45 * Math.sin(Math.PI * t)) * (1 + 0.75 * smooth(0, 0.35, struck)) },
      ],
    };
  });
  const glow = { width: size, height: size, borderRadius: size / 2, backgroundColor: luxury ? '#FFD35E' : art.tone };
  return (
    <Animated.View style={[styles.orb, { width: size, height: size }, flying]}>
      <View style={[styles.glow, glow]} />
      <View style={[styles.core, luxury && styles.luxuryCore, { width: core, height: core, borderRadius: core / 2 }]}>
        <GiftIcon id={art.id} size={Math.round(0.82 * core)} />
      </View>
    </Animated.View>
  );
}

/** Props of the effects that start when the gift lands. They render earlier, `wait` milliseconds before the landing. */
interface LandingProps {
  at: FxPoint;
  tone: string;
  wait: number;
}

/**
 * The ring is mounted before the landing, so its first frame has to be invisible. It then grows
 * from 0.3 to 2.6 times its 56 points, about 17 to 146.
 */
const RING = bakedAnimation(HIT_MS, (t) => ({
  opacity: t > 0 ? 1 - outCubic(t) : 0,
  transform: [{ scale: 0.3 + 2.3 * outCubic(t) }],
}));

const ImpactRing = ({ at, tone, wait }: LandingProps) => (
  <Animated.View style={[styles.ring, around(at, 56), { borderColor: tone }, RING, animationDelayStyle(wait)]} />
);

/**
 * Counted from 1, because spark `k` follows the gift at `k` times 5% of the path. Spark 0 would
 * sit on the gift itself.
 */
const TRAIL = [1, 2, 3, 4, 5, 6, 7];

function TrailSpark(props: { k: number; path: GiftFlightPath; tone: string; values: FlightValues }) {
  const { k, path, tone } = props;
  const { p, hit } = props.values;
  const { from, control, to } = path;
  // The sparks shrink from 8 points to 3 towards the end of the trail. The last two have the same
  // size.
  const size = Math.max(3, 9 - k);
  const trailing = useAnimatedStyle(() => {
    // `p` stops at 1 on landing, so `hit` pushes the stragglers on. Spark 7 is then at 0.65 and
    // would arrive when `hit` is 0.7. Until a spark's progress is above 0 it stays invisible, or
    // the whole trail would wait at the giver.
    const progress = p.value + 0.5 * hit.value - 0.05 * k;
    const t = clamp01(progress);
    // Varies between 0.1 and 1. The offset for each `k` keeps the sparks from twinkling in step.
    const twinkle = 0.55 + 0.45 * Math.sin(22 * p.value + 1.7 * k);
    return {
      opacity: progress > 0 ? (1 - k / 8) * twinkle * (1 - smooth(0.3, 0.8, hit.value)) : 0,
      transform: [
        { translateX: quad(from.x, control.x, to.x, t) - size / 2 },
        { translateY: quad(from.y, control.y, to.y, t) - size / 2 },
        { scale: twinkle },
      ],
    };
  });
  const style = {
    width: size,
    height: size,
    borderRadius: size / 2,
    backgroundColor: k % 2 === 0 ? tone : '#FFF6C8',
    shadowColor: tone,
  };
  return <Animated.View style={[styles.spark, style, trailing]} />;
}

/**
 * Computed once when the module loads and shared by all flights. The position and colour of a
 * burst are added in `GiftParticle`.
 */
const PARTICLES = Array.from({ length: 10 }, (_, i) => {
  // The directions are 36 degrees apart, turned by 0.3 radians so that none points exactly to the
  // side.
  const angle = (i / 10) * 2 * Math.PI + 0.3;
  const reach = i % 2 === 1 ? 40 : 58;
  return bakedAnimation(HIT_MS, (t) => {
    const h = outCubic(t);
    // The particles start 12 points from the centre and end at 70 or 52 by turns. The extra term
    // in `translateY` lets them sink by up to 10 points, as if they had weight.
    const distance = 12 + h * reach;
    return {
      opacity: t > 0 ? 1 - h : 0,
      transform: [
        { translateX: Math.cos(angle) * distance },
        { translateY: Math.sin(angle) * distance + 10 * h * h },
        { scale: 1.2 - 0.7 * h },
      ],
    };
  });
});

function GiftParticle({ i, at, tone, wait }: LandingProps & { i: number }) {
  // Colours repeat in threes, so particles 2, 5 and 8 have the gift's own tone.
  const backgroundColor = ['#FFFFFF', '#FFE08A', tone][i % 3];
  return (
    <Animated.View
      style={[styles.particle, around(at, 6), { backgroundColor }, PARTICLES[i], animationDelayStyle(wait)]}
    />
  );
}

interface HeartLook {
  /**
   * Horizontal distance from the receiver, in points. It also serves as the React key, so it must
   * be unique.
   */
  offset: number;
  size: number;
  /**
   * Part of the eased time, from 0 to 1, that passes before this heart appears.
   */
  start: number;
  /**
   * Width of the sideways swing in points. A negative value swings to the left first.
   */
  sway: number;
  color: string;
}

const HEARTS: HeartLook[] = [
  { offset: -22, size: 11, start: 0, sway: 7, color: '#FF5C8A' },
  { offset: 14, size: 14, start: 0.06, sway: -8, color: '#FF8FB1' },
  { offset: -6, size: 9, start: 0.12, sway: 6, color: '#E5263F' },
  { offset: 26, size: 10, start: 0.18, sway: -5, color: '#FFB3C6' },
  { offset: -30, size: 8, start: 0.24, sway: 5, color: '#FF7BA6' },
  { offset: 4, size: 12, start: 0.3, sway: -7, color: '#FF5C8A' },
];
/**
 * Drawn for the 20 by 20 view box in `RisingHeart`, so one path serves hearts of all sizes.
 */
const HEART = heartPath(10, 10, 20);

/**
 * Has the same order as `HEARTS`, because `RisingHeart` uses one index for both.
 */
const RISES = HEARTS.map(({ offset, start, sway }) =>
  bakedAnimation(RISE_MS, (time) => {
    // Stretches what remains after `start` to the range from 0 to 1, so late hearts rise faster
    // and all arrive together. With a start of 0.3, an eased time of 0.65 gives 0.35 / 0.7 = 0.5.
    // Before the start the result is 0, which hides the heart.
    const t = clamp01((outQuad(time) - start) / (1 - start));
    return {
      opacity: t > 0 ? Math.min(1, 5 * t) * (1 - smooth(0.55, 1, t)) : 0,
      transform: [
        { translateX: offset + Math.sin(2 * Math.PI * t) * sway },
        { translateY: -10 - 70 * t },
        { scale: 0.5 + 0.5 * Math.min(1, 3 * t) },
      ],
    };
  }),
);

function RisingHeart({ i, at, wait }: Omit<LandingProps, 'tone'> & { i: number }) {
  const { size, color } = HEARTS[i];
  return (
    <Animated.View style={[styles.placed, around(at, size), RISES[i], animationDelayStyle(wait)]}>
      <Svg width={size} height={size} viewBox="0 0 20 20">
        <Path d={HEART} fill={color} />
      </Svg>
    </Animated.View>
  );
}

function Sticker({ at, id, stay }: { at: FxPoint; id: string; stay: SharedValue<number> }) {
  // Grows from nothing to full size at the upper right of the receiver, then shrinks to 0.6 while
  // it fades.
  const stuck = useAnimatedStyle(() => ({
    opacity: presence(stay.value),
    transform: [{ rotate: '-12deg' }, { scale: stay.value <= 1 ? stay.value : 1 - 0.4 * (stay.value - 1) }],
  }));
  return (
    <Animated.View style={[styles.sticker, { left: at.x + 6, top: at.y - 30 }, stuck]}>
      <GiftIcon id={id} size={20} />
    </Animated.View>
  );
}

/**
 * A fixed width lets the caption be centred and kept on the screen without measuring its text.
 */
const CAPTION_W = 160;
const EDGE_MARGIN = 6;

interface CaptionLabelProps {
  at: FxPoint;
  art: FlyingGiftData;
  caption: string;
  width: number;
  stay: SharedValue<number>;
}

function CaptionLabel({ at, art, caption, width, stay }: CaptionLabelProps) {
  // Centres the caption on the receiver, but keeps it within the margins. In a layer of 400
  // points, a receiver at x = 390 would give 310, which is limited to 234, and one at x = 20 would
  // give -60, which becomes 6. An unmeasured layer counts as 400 wide.
  const left = Math.max(EDGE_MARGIN, Math.min((width || 400) - CAPTION_W - EDGE_MARGIN, at.x - CAPTION_W / 2));
  // Show the caption above the seat, or below a seat near the upper edge. It must not cover the avatar.
  const below = at.y < 90;
  // The animation lifts the caption by another 16 points, so it comes to rest 80 above or 36 below
  // the receiver's centre.
  const top = below ? at.y + 52 : at.y - 64;
  // While fading out, the caption drifts away from the avatar: down if it is below, up if it is
  // above.
  const leave = below ? 12 : -18;
  const floating = useAnimatedStyle(() => {
    const s = stay.value;
    return {
      opacity: presence(s),
      transform: [{ translateY: s <= 1 ? -16 * s : -16 + leave * (s - 1) }, { scale: s <= 1 ? 0.6 + 0.4 * s : 1 }],
    };
  });
  return (
    <Animated.View style={[styles.caption, { left, top }, floating]}>
      <View style={[styles.pill, { borderColor: art.tone }]}>
        <GiftIcon id={art.id} size={15} />
        <FitText minimumFontScale={0.7} style={styles.pillText}>
          {caption}
        </FitText>
      </View>
    </Animated.View>
  );
}

interface ShowcaseProps {
  art: FlyingGiftData;
  caption: string;
  width: number;
  height: number;
  plain: boolean;
  stay: SharedValue<number>;
}

/** Shows a large picture of a luxury gift over the table for a moment. */
function Showcase({ art, caption, width, height, plain, stay }: ShowcaseProps) {
  // Centres the box, 220 points wide, and puts it a little above the middle. A height of 640 gives
  // 230.4 - 90 = 140.4, and on a low screen the box stays at least 40 from the top. An unmeasured
  // layer counts as 360 by 640.
  const position = { left: (width || 360) / 2 - 110, top: Math.max(40, 0.36 * (height || 640) - 90) };
  // Fully opaque once `stay` reaches 0.625, so the card is readable before it has finished
  // growing.
  const card = useAnimatedStyle(() => {
    const s = stay.value;
    return {
      opacity: s <= 1 ? clamp01(1.6 * s) : 2 - s,
      transform: [
        { translateY: s <= 1 ? 18 * (1 - s) : -14 * (s - 1) },
        { scale: s <= 1 ? 0.7 + 0.3 * s : 1 - 0.08 * (s - 1) },
      ],
    };
  });
  return (
    <View style={[styles.showcase, position]}>
      {plain ? null : <Rays stay={stay} />}
      <Animated.View style={[styles.card, card]}>
        <GiftIcon id={art.id} size={92} />
        <Text numberOfLines={1} style={styles.title}>
          {art.label}
        </Text>
        <Text numberOfLines={1} style={styles.subtitle}>
          {giftCardSubtitle(caption, art.label)}
        </Text>
      </Animated.View>
    </View>
  );
}

/**
 * Turns around (130, 130), the centre of the view box in `Rays`. The unturned beam lies to the
 * right at that height, so the twelve copies point outwards 30 degrees apart.
 */
const BEAMS = Array.from({ length: 12 }, (_, beam) => `rotate(${30 * beam} 130 130)`);

function Rays({ stay }: { stay: SharedValue<number> }) {
  // The rays keep growing to 1.15 while they fade, whereas the card shrinks.
  const shining = useAnimatedStyle(() => {
    const s = stay.value;
    return { opacity: 0.85 * presence(s), transform: [{ scale: s <= 1 ? 0.4 + 0.6 * s : 1 + 0.15 * (s - 1) }] };
  });
  return (
    <Animated.View style={[styles.rays, shining]}>
      <Svg width={260} height={260} viewBox="0 0 260 260">
        {BEAMS.map((turned) => (
          <Rect
            key={turned}
            x={168}
            y={127}
            width={92}
            height={6}
            rx={3}
            fill="#FFD666"
            fillOpacity={0.32}
            transform={turned}
          />
        ))}
        <Circle cx={130} cy={130} r={85} fill="#FFC850" fillOpacity={0.18} />
      </Svg>
    </Animated.View>
  );
}

/**
 * The layer lets touches through to the table. The orb and sparks sit at its corner, because their
 * translations are positions within the layer. The offsets of `rays` centre its 260 points on the
 * showcase of 220 by 200, so these sizes have to change together.
 */
const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  placed: { ...WILL_CHANGE, position: 'absolute' },
  orb: { ...WILL_CHANGE, position: 'absolute', left: 0, top: 0, alignItems: 'center', justifyContent: 'center' },
  glow: { position: 'absolute', opacity: 0.35 },
  core: {
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: '#FFE08A',
    backgroundColor: 'rgba(255,255,255,0.92)',
  },
  luxuryCore: { borderWidth: 2.5, borderColor: '#FFD35E', backgroundColor: '#1B1430' },
  ring: { ...WILL_CHANGE, position: 'absolute', borderWidth: 3, borderRadius: 28 },
  spark: {
    ...WILL_CHANGE,
    position: 'absolute',
    left: 0,
    top: 0,
    shadowOffset: { width: 0, height: 0 },
    shadowOpacity: 0.9,
    shadowRadius: 5,
  },
  particle: { ...WILL_CHANGE, position: 'absolute', borderRadius: 3 },
  sticker: {
    ...WILL_CHANGE,
    position: 'absolute',
    width: 26,
    height: 26,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 13,
    borderWidth: 1.5,
    borderColor: '#FFE08A',
    backgroundColor: 'rgba(255,255,255,0.95)',
  },
  caption: { ...WILL_CHANGE, position: 'absolute', width: CAPTION_W, alignItems: 'center' },
  pill: {
    maxWidth: CAPTION_W,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingVertical: 4,
    paddingHorizontal: 9,
    borderRadius: 999,
    borderWidth: 1,
    backgroundColor: 'rgba(16,26,48,0.94)',
  },
  pillText: { flexShrink: 1, color: '#FFF3D6', fontSize: 11, fontWeight: '900' },
  showcase: { position: 'absolute', width: 220, height: 200, alignItems: 'center', justifyContent: 'center' },
  rays: { ...WILL_CHANGE, position: 'absolute', left: -20, top: -30, width: 260, height: 260 },
  card: {
    ...WILL_CHANGE,
    maxWidth: 220,
    alignItems: 'center',
    paddingVertical: 14,
    paddingHorizontal: 22,
    borderRadius: 22,
    borderWidth: 1.5,
    borderColor: 'rgba(255,211,94,0.75)',
    backgroundColor: 'rgba(20,14,40,0.9)',
  },
  title: { marginTop: 6, color: '#FFE08A', fontSize: 18, fontWeight: '900' },
  subtitle: { marginTop: 2, color: '#FFF3D6', fontSize: 12, fontWeight: '700' },
});
