/*
 * Draws four animated scenes for onboarding slides, each a square made of parts stacked in drawing
 * order. The scroll position becomes a page offset that shifts the parts at different speeds,
 * while loop clocks and springs move them on their own. A scene creates its clocks and hands them
 * down as shared values, so its tiles, coins, hearts, bubbles or stars read one clock with a phase
 * of their own instead of running separate loops. `active` starts and stops these clocks. Many
 * lengths are fractions of `size`, and moving parts are placed from the middle of the scene.
 */
import { type ReactNode, useEffect } from 'react';
import { Image, type ImageSourcePropType, StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  interpolate,
  type SharedValue,
  useAnimatedStyle,
  useDerivedValue,
  useSharedValue,
  withDelay,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle, Defs, LinearGradient, Path, RadialGradient, Stop } from 'react-native-svg';
import { avatarsByLook } from '../assets/avatars';
import { LEAGUES, type League } from '../core/contentDefaults';
import { useAppStore } from '../core/store';
import { Text } from '../ui/boxedText';
import { COIN_IMAGE, ShopArt } from '../ui/Coin';
import { formatNumber } from '../ui/format';
import { RankEmblem } from '../ui/Rank';
import { useDecorReduced } from '../ui/reducedMotion';
import { withSpring } from '../ui/spring';
import { tileArt } from '../ui/tileArt';
import { useLoopClock } from './onboardingMotion';

/**
 * The scenes hand these props on by spreading them. A part that takes more props strips off its
 * own first and passes the rest to `usePageOffset`.
 */
export interface OnboardingSceneProps {
  /**
   * Position of the slide, counted from 0. The slide is in the middle when `scrollX` equals `index
   * * width`.
   */
  index: number;
  scrollX: SharedValue<number>;
  /**
   * Distance between two slides, in the unit of `scrollX`. It must not be 0, because the page
   * offset is divided by it.
   */
  width: number;
  /** Side length of the square scene. */
  size: number;
  /**
   * Turning true starts the loops from 0 and replays the entrances that depend on it. Turning
   * false freezes the loops where they are, but an entrance under way still runs to its end.
   */
  active: boolean;
}

const TAU = 2 * Math.PI;
/**
 * Width of a tile divided by its height. A tile 26 wide is therefore about 36.6 high.
 */
const TILE_RATIO = 0.71;

/** Returns how far the slide is from the middle, in pages. */
function usePageOffset({ scrollX, index, width }: OnboardingSceneProps) {
  // Negative before the slide reaches the middle and positive after it. With a width of 400 and
  // index 2, a scroll of 600 gives (600 - 800) / 400 = -0.5.
  return useDerivedValue(() => (scrollX.value - index * width) / width);
}

interface LayerProps extends OnboardingSceneProps {
  /** Strength of the parallax: the larger, the faster the layer moves away with the finger. */
  depth?: number;
  children: ReactNode;
}

/**
 * Fills the scene and centres its children, so layers lie on top of each other in the order they
 * are written. `pointerEvents` lets touches through to whatever lies behind. Without a depth, the
 * layer has no shift of its own.
 */
function Layer({ depth = 0, children, ...scene }: LayerProps) {
  const pageOffset = usePageOffset(scene);
  // At an offset of -0.5, a width of 400 and a depth of 0.6, the layer lies 120 to the right of
  // its resting place. It slides back to 0 as the slide arrives.
  const style = useAnimatedStyle(() => ({ transform: [{ translateX: -pageOffset.value * scene.width * depth }] }));
  return (
    <Animated.View pointerEvents="none" style={[StyleSheet.absoluteFill, styles.centred, style]}>
      {children}
    </Animated.View>
  );
}

/**
 * Returns a value that springs from 0 to 1 whenever `play` turns true. If that never happens, because motion is
 * reduced, it stays at 1, the final pose.
 */
function useEntrance(play: boolean, delay: number, damping: number, stiffness: number) {
  const value = useSharedValue(1);
  useEffect(() => {
    if (!play) return;
    // Going to 0 first lets the spring run again on a later activation, when the value already
    // rests at 1. It also holds the part in its starting pose during the delay.
    value.value = 0;
    value.value = withDelay(delay, withSpring(1, { damping, stiffness }));
  }, [play, delay, damping, stiffness, value]);
  return value;
}

// ---- Table: a hand is dealt on the felt

const tileImage = (color: string, value: number) => tileArt({ color, value }, false, false);

/**
 * `x` and `y` are offsets from the middle as fractions of the scene. `turn` is in degrees and also
 * serves as the React key, so it must differ from tile to tile.
 */
const DRIFT = [
  { x: -0.44, y: -0.4, turn: -18, depth: 0.12 },
  { x: 0.42, y: -0.36, turn: 22, depth: 0.18 },
  { x: -0.46, y: 0.34, turn: 14, depth: 0.08 },
  { x: 0.45, y: 0.4, turn: -12, depth: 0.14 },
];

/**
 * The tiles mirror each other around an upright middle one, and the outer ones lie lower, which
 * gives the arc. `FanTile` gets the index as `order`, enlarges index 2 and derives the starting
 * angles from it, so adding or removing a tile needs changes there too.
 */
const FAN = [
  { tile: tileImage('red', 13), turn: -24, x: -0.36, y: 0.1, depth: 0.22 },
  { tile: tileImage('blue', 12), turn: -12, x: -0.18, y: 0.025, depth: 0.42 },
  { tile: tileImage('red', 0), turn: 0, x: 0, y: 0, depth: 0.62 },
  { tile: tileImage('yellow', 11), turn: 12, x: 0.18, y: 0.025, depth: 0.42 },
  { tile: tileImage('black', 10), turn: 24, x: 0.36, y: 0.1, depth: 0.22 },
];

export function TableScene(scene: OnboardingSceneProps) {
  const { size, active } = scene;
  // `spin` and `float` can jump from 1 to 0 unseen, because they feed only full turns and sines,
  // which are equal at both ends. `pulse` scales size and opacity directly, so it has to run back
  // and forth.
  const spin = useLoopClock(active, 16000);
  const float = useLoopClock(active, 3200);
  const pulse = useLoopClock(active, 1600, true);
  const feltStyle = useAnimatedStyle(() => ({ transform: [{ rotate: `${360 * spin.value}deg` }] }));
  const haloStyle = useAnimatedStyle(() => ({
    opacity: 0.35 + 0.4 * pulse.value,
    transform: [{ scale: 0.9 + 0.25 * pulse.value }],
  }));
  const cardStyle = useAnimatedStyle(() => ({
    transform: [{ translateY: -4 * Math.sin(TAU * float.value) }, { rotate: '-6deg' }],
  }));
  const badgeStyle = useAnimatedStyle(() => ({ transform: [{ rotate: '6deg' }, { scale: 1 + 0.06 * pulse.value }] }));

  // Later children cover earlier ones: the drifting tiles lie behind the halo, and the halo lies
  // behind the fan.
  return (
    <View style={{ width: size, height: size }}>
      <Layer {...scene} depth={0.1}>
        <Animated.View style={feltStyle}>
          <Felt size={0.86 * size} />
        </Animated.View>
      </Layer>
      {DRIFT.map((tile) => (
        <DriftTile key={tile.turn} {...scene} {...tile} float={float} />
      ))}
      <Layer {...scene} depth={0.62}>
        <Animated.View style={[styles.halo, circle(0.42 * size), haloStyle]} />
      </Layer>
      {FAN.map((tile, order) => (
        <FanTile key={tile.turn} {...scene} {...tile} order={order} float={float} />
      ))}
      <Layer {...scene} depth={0.85}>
        <Animated.View style={[styles.indicator, { top: 0.04 * size, left: 0.12 * size }, cardStyle]}>
          <Image source={tileImage('red', 12)} style={{ width: 26, height: 26 / TILE_RATIO }} />
          <View>
            <Text style={styles.indicatorLabel}>GÖSTERGE</Text>
            <Text style={styles.indicatorText}>Okey: kırmızı 13</Text>
          </View>
        </Animated.View>
      </Layer>
      <Layer {...scene} depth={0.95}>
        <Animated.View style={[styles.opening, { bottom: 0.06 * size }, badgeStyle]}>
          <Text style={styles.openingNumber}>101</Text>
          <Text style={styles.pillLabel}>İLE ELİNİ AÇ</Text>
        </Animated.View>
      </Layer>
    </View>
  );
}

/**
 * The dashed ring and the gradient, whose centre sits above the middle, make the turning in
 * `TableScene` visible. Plain centred circles would look still.
 */
function Felt({ size }: { size: number }) {
  return (
    <Svg width={size} height={size} viewBox="0 0 100 100">
      <Defs>
        <RadialGradient id="introFelt" cx="0.5" cy="0.4" r="0.62">
          <Stop offset="0" stopColor="#3F78B5" />
          <Stop offset="1" stopColor="#17365C" />
        </RadialGradient>
      </Defs>
      <Circle cx={50} cy={50} r={50} fill="url(#introFelt)" />
      <Circle cx={50} cy={50} r={47} fill="none" stroke="#FF6A5C" strokeOpacity={0.55} strokeDasharray="3 5" />
      <Circle cx={50} cy={50} r={38} fill="none" stroke="#FFFFFF" strokeOpacity={0.12} />
    </Svg>
  );
}

interface PlacedTile extends OnboardingSceneProps {
  x: number;
  y: number;
  turn: number;
  depth: number;
  float: SharedValue<number>;
}

/**
 * Applies the parallax itself instead of sitting in a `Layer`, so that place, shift, drift and
 * tilt share one transform.
 */
function DriftTile({ x, y, turn, depth, float, ...scene }: PlacedTile) {
  const { size, width } = scene;
  const pageOffset = usePageOffset(scene);
  const style = useAnimatedStyle(() => {
    // `x` doubles as the phase, which keeps the tiles out of step. Cosine across and sine down
    // make the tile trace a small ellipse once per loop, 5 to either side and 8 up and down.
    const t = TAU * (float.value + x);
    return {
      transform: [
        { translateX: x * size - pageOffset.value * width * depth + 5 * Math.cos(t) },
        { translateY: y * size + 8 * Math.sin(t) },
        { rotate: `${turn + 6 * Math.sin(t)}deg` },
      ],
    };
  });
  return (
    <Placed style={[styles.drift, style]}>
      <Image source={tileArt(null, true, true)} style={{ width: 0.12 * size, height: (0.12 * size) / TILE_RATIO }} />
    </Placed>
  );
}

function FanTile({
  tile,
  x,
  y,
  turn,
  depth,
  order,
  float,
  ...scene
}: PlacedTile & { tile: ImageSourcePropType; order: number }) {
  const { size, width } = scene;
  const reduced = useDecorReduced();
  // Depends on reduced motion and not on `active`, so the hand is dealt when the tile mounts and
  // not again on a return to the slide. The delays run from 260 ms for the first tile to 700 ms
  // for the fifth.
  const deal = useEntrance(!reduced, 260 + 110 * order, 13, 110);
  const pageOffset = usePageOffset(scene);
  const grown = order === 2 ? 1.12 : 1;
  // Blends from a bunched pose at `dealt` 0 to the fan at 1: the first tile turns from -80 to -24
  // degrees, the last from 80 to 24. Opacity is full after a third of the way and is capped
  // because a spring may pass 1. Position and scale aren't capped, so a tile may swing slightly
  // beyond its place. The translations come before the rotation to keep `x` and `y` on the axes of
  // the scene.
  const style = useAnimatedStyle(() => {
    const dealt = deal.value;
    const offset = pageOffset.value;
    return {
      opacity: Math.min(1, 3 * dealt),
      transform: [
        // The tiles fly out from the middle of the felt. If they came from below, they would cross the headline.
        { translateX: x * size * dealt - offset * width * depth },
        { translateY: y * size * dealt + 6 * Math.sin(TAU * (float.value + 0.18 * order)) },
        { rotate: `${(40 * order - 80) * (1 - dealt) + turn * dealt + 18 * offset}deg` },
        { scale: 0.5 + (grown - 0.5) * dealt },
      ],
    };
  });
  return (
    <Placed style={style}>
      <Image source={tile} style={[styles.fanTile, { width: 0.22 * size, height: (0.22 * size) / TILE_RATIO }]} />
    </Placed>
  );
}

// ---- Chips: a chest that throws coins

export function ChipsScene(scene: OnboardingSceneProps) {
  const { size, active } = scene;
  const spin = useLoopClock(active, 14000);
  const breathe = useLoopClock(active, 1400, true);
  const fountain = useLoopClock(active, 2200);
  const badge = useEntrance(active, 500, 8, 160);
  // A missing, non-numeric or zero setting becomes 0, and the badge then shows the daily reward
  // text instead of an amount. A numeric string such as '500' works too.
  const bonus = useAppStore((state) => Number(state.appSettings.welcome_bonus_chips) || 0);
  const raysStyle = useAnimatedStyle(() => ({
    opacity: 0.55 + 0.3 * breathe.value,
    transform: [{ rotate: `${360 * spin.value}deg` }],
  }));
  const chestStyle = useAnimatedStyle(() => ({
    transform: [{ translateY: 0.08 * size - 6 * breathe.value }, { scale: 1 + 0.04 * breathe.value }],
  }));
  // The tilt follows half a sine over `breathe`, from -8 to -4 degrees and back within one leg of
  // the clock. The badge therefore rocks twice while the chest bobs once.
  const badgeStyle = useAnimatedStyle(() => ({
    opacity: badge.value,
    transform: [{ scale: badge.value }, { rotate: `${-8 + 4 * Math.sin(Math.PI * breathe.value)}deg` }],
  }));

  // The coins are drawn before the chest, so they seem to rise from behind it.
  return (
    <View style={{ width: size, height: size }}>
      <Layer {...scene} depth={0.15}>
        <Animated.View style={raysStyle}>
          <Rays size={1.05 * size} />
        </Animated.View>
      </Layer>
      <Layer {...scene} depth={0.75}>
        {Array.from({ length: 9 }, (_, coin) => (
          <FountainCoin key={coin} coin={coin} clock={fountain} size={size} />
        ))}
      </Layer>
      <Layer {...scene} depth={0.55}>
        <Animated.View style={chestStyle}>
          <ShopArt kind="chest" size={0.58 * size} />
        </Animated.View>
      </Layer>
      <Layer {...scene} depth={0.9}>
        <Animated.View style={[styles.bonus, { top: 0.08 * size, right: 0.02 * size }, badgeStyle]}>
          <Image source={COIN_IMAGE} style={styles.bonusCoin} />
          <View>
            <Text style={styles.bonusAmount}>{bonus > 0 ? `+${formatNumber(bonus)}` : 'GÜNLÜK'}</Text>
            <Text style={styles.pillLabel}>{bonus > 0 ? 'HOŞ GELDİN ÇİPİ' : 'ÖDÜL SERİSİ'}</Text>
          </View>
        </Animated.View>
      </Layer>
    </View>
  );
}

/**
 * Joins 14 wedges into one path, built once when the module loads. A wedge starts every 25.7
 * degrees and is about 8 degrees wide (180 / 14 / 1.6), so the gaps are wider than the rays. Ray 0
 * begins with `M50 50L100 50`.
 */
const RAYS = Array.from({ length: 14 }, (_, ray) => {
  const from = (TAU * ray) / 14;
  const to = from + Math.PI / 14 / 1.6;
  const point = (angle: number) => `${50 + 50 * Math.cos(angle)} ${50 + 50 * Math.sin(angle)}`;
  return `M50 50L${point(from)}L${point(to)}Z`;
}).join('');

/**
 * The gradient is laid out in viewBox units and not over the box of the path, so it shares its
 * centre with the rays. It turns fully transparent at the radius where the wedges end, which hides
 * their straight outer edges.
 */
function Rays({ size }: { size: number }) {
  return (
    <Svg width={size} height={size} viewBox="0 0 100 100">
      <Defs>
        <RadialGradient id="introRays" gradientUnits="userSpaceOnUse" cx={50} cy={50} r={50}>
          <Stop offset="0" stopColor="#FFC542" stopOpacity={0.85} />
          <Stop offset="1" stopColor="#FFC542" stopOpacity={0} />
        </RadialGradient>
      </Defs>
      <Path d={RAYS} fill="url(#introRays)" />
    </Svg>
  );
}

/**
 * Derives the flight from the index alone, so a new render repeats it, unlike with random numbers.
 * Coin 3 flies to the right with a spread of 0.35 and a lift of 0.47 of the scene.
 */
function FountainCoin({ coin, clock, size }: { coin: number; clock: SharedValue<number>; size: number }) {
  const side = coin % 2 === 1 ? 1 : -1;
  const spread = (0.14 + 0.07 * (coin % 4)) * size;
  const lift = (0.42 + 0.05 * ((7 * coin) % 5)) * size;
  const style = useAnimatedStyle(() => {
    // Shifts the shared clock by a ninth of a loop per coin, so that a coin starts about every 244
    // ms. The 9 must match the number of coins that `ChipsScene` creates.
    const t = (clock.value + coin / 9) % 1;
    // The height is a parabola plus a steady fall. With a lift of 0.42, the coin is 0.33 of the
    // scene above its start at `t` 0.5 and ends 0.18 below it. The opacity is 0 at both ends,
    // which hides the jump back to the start.
    return {
      opacity: t < 0.08 ? t / 0.08 : t > 0.82 ? (1 - t) / 0.18 : 1,
      transform: [
        { translateX: side * spread * t },
        { translateY: -4 * lift * t * (1 - t) + 0.18 * size * t },
        { rotate: `${side * 540 * t}deg` },
        { scale: 0.55 + 0.45 * Math.sin(Math.PI * t) },
      ],
    };
  });
  return (
    <Placed style={style}>
      <Image source={COIN_IMAGE} style={{ width: 0.13 * size, height: 0.13 * size }} />
    </Placed>
  );
}

// ---- Social: players around a conversation

/** Each text appears beside the player who says it. */
const SPEAKERS = [
  { face: avatarsByLook.brunette, text: 'Masaya gel! 🎲', mine: false, y: -0.32 },
  { face: avatarsByLook.manV2, text: 'Okey attım 😎', mine: true, y: 0 },
  { face: avatarsByLook.redhead, text: 'Bir el daha? 🔥', mine: false, y: 0.32 },
];
/**
 * Both are fractions of the scene: the diameter of a portrait, and the distance of its centre from
 * the middle.
 */
const FACE_SIZE = 0.2;
const FACE_X = 0.4;

export function SocialScene(scene: OnboardingSceneProps) {
  const { size, active } = scene;
  const orbit = useLoopClock(active, 18000);
  const bubbles = useLoopClock(active, 5200);
  const hearts = useLoopClock(active, 3600);
  const pulse = useLoopClock(active, 1300, true);
  const orbitStyle = useAnimatedStyle(() => ({ transform: [{ rotate: `${360 * orbit.value}deg` }] }));
  // The stops follow the bubble of the middle speaker, which starts at 0.18 and leaves between
  // 0.86 and 1. If the timing in `Speaker` changes, these have to change with it.
  const coreStyle = useAnimatedStyle(() => ({
    // The 💬 in the middle fades out while a message covers it.
    opacity: interpolate(bubbles.value, [0.16, 0.24, 0.9, 1], [1, 0, 0, 1], 'clamp'),
    transform: [{ scale: 1 + 0.08 * pulse.value }],
  }));

  return (
    <View style={{ width: size, height: size }}>
      <Layer {...scene} depth={0.2}>
        <Animated.View style={[{ width: size, height: size }, styles.centred, orbitStyle]}>
          <Svg width={size} height={size} viewBox="0 0 100 100" style={StyleSheet.absoluteFill}>
            <Circle
              cx={50}
              cy={50}
              r={36}
              fill="none"
              stroke="#8C7CFF"
              strokeOpacity={0.6}
              strokeWidth={0.6}
              strokeDasharray="2 7"
            />
          </Svg>
        </Animated.View>
      </Layer>
      <Layer {...scene} depth={0.4}>
        <Animated.View style={[styles.core, circle(0.26 * size), coreStyle]}>
          <Text style={{ fontSize: 0.12 * size }}>💬</Text>
        </Animated.View>
      </Layer>
      <View pointerEvents="none" style={[StyleSheet.absoluteFill, styles.centred]}>
        {Array.from({ length: 5 }, (_, heart) => (
          <Heart key={heart} heart={heart} clock={hearts} size={size} />
        ))}
      </View>
      {SPEAKERS.map((speaker, order) => (
        <Speaker key={speaker.text} {...scene} {...speaker} order={order} clock={bubbles} />
      ))}
    </View>
  );
}

function Heart({ heart, clock, size }: { heart: number; clock: SharedValue<number>; size: number }) {
  // Multiplying by 37 scatters the hearts without random numbers: hearts 0 to 4 get -0.5, -0.13,
  // 0.24, -0.39 and -0.02.
  const x = ((37 * heart) % 100) / 100 - 0.5;
  // The heart rises from 0.42 of the scene below the middle to 0.38 above it and sways twice on
  // the way. Its opacity is 0 at both ends, so the return to the bottom can't be seen.
  const style = useAnimatedStyle(() => {
    const t = (clock.value + heart / 5) % 1;
    return {
      opacity: t < 0.15 ? t / 0.15 : 1 - t,
      transform: [
        { translateX: 0.8 * x * size + 8 * Math.sin(2 * TAU * t) },
        { translateY: 0.42 * size - 0.8 * size * t },
        { scale: 0.6 + 0.6 * t },
      ],
    };
  });
  return (
    <Placed style={style}>
      <Text style={styles.heart}>{heart % 2 === 1 ? '💖' : '✨'}</Text>
    </Placed>
  );
}

interface SpeakerProps extends OnboardingSceneProps {
  face: ImageSourcePropType;
  text: string;
  /**
   * Puts the portrait on the right with the bubble to its left, and selects the other bubble
   * colours.
   */
  mine: boolean;
  y: number;
  /**
   * Place in the conversation. It sets when the bubble appears, how strong the parallax is and the
   * phase of the bobbing.
   */
  order: number;
  clock: SharedValue<number>;
}

function Speaker({ face, text, mine, y, order, clock, ...scene }: SpeakerProps) {
  const { size, width } = scene;
  const pageOffset = usePageOffset(scene);
  // The bubbles start at 0, 0.18 and 0.36 of the loop, which is 0, 936 and 1872 ms with the
  // scene's 5200 ms.
  const start = 0.18 * order;
  const positionStyle = useAnimatedStyle(() => ({
    transform: [
      { translateX: -pageOffset.value * width * (0.5 + 0.15 * order) },
      { translateY: y * size + 4 * Math.sin(TAU * (clock.value + order / 3)) },
    ],
  }));
  // `pop` runs from 0 to 1 while the bubble appears, and `out` while it leaves. For the second
  // speaker at `t` 0.3, `pop` is 0.12 / 0.16 = 0.75 and the sine lifts the scale to about 0.94, so
  // it grows fast and then settles. The last bubble is complete at 0.52, well before all of them
  // leave together at 0.86. They are invisible when the loop restarts.
  const bubbleStyle = useAnimatedStyle(() => {
    const t = clock.value;
    const pop = Math.min(1, Math.max(0, (t - start) / 0.16));
    const out = Math.max(0, (t - 0.86) / 0.14);
    const grown = pop < 1 ? pop * (1 + 0.35 * Math.sin(Math.PI * pop)) : 1;
    return {
      opacity: out > 0 ? 1 - out : Math.min(1, 2 * pop),
      transform: [{ translateY: -12 * out }, { scale: out > 0 ? 1 - 0.2 * out : grown }],
    };
  });
  // The outer diameter includes the border of 3 on each side, so the image inside is 6 smaller.
  const ring = FACE_SIZE * size;
  // The row is just wide enough to put the centre of the portrait at `FACE_X`. With a size of 300
  // it is 300 wide, the portrait takes 60 at one edge, and its centre lies 120 from the middle.
  return (
    <Placed
      style={[{ width: (2 * FACE_X + FACE_SIZE) * size }, styles.speaker, mine && styles.speakerMine, positionStyle]}
    >
      <View style={[styles.portrait, circle(ring)]}>
        <Image source={face} style={circle(ring - 6)} />
        <View style={[styles.online, circle(0.26 * ring)]} />
      </View>
      <Animated.View style={[styles.bubble, mine ? styles.bubbleMine : styles.bubbleTheirs, bubbleStyle]}>
        <Text style={[styles.bubbleText, mine && styles.bubbleTextMine]}>{text}</Text>
      </Animated.View>
    </Placed>
  );
}

// ---- League: a cup, the ranks and a bar that fills

const TWINKLES = [
  [-0.38, -0.32],
  [0.36, -0.36],
  [-0.42, 0.02],
  [0.42, -0.04],
  [-0.16, -0.46],
  [0.18, -0.44],
];

/**
 * Shared by the style of the card and by `RankPop`, which needs it to place the ranks above the
 * card.
 */
const LEVEL_CARD_HEIGHT = 52;
/**
 * Falls between two ranks when their number is even: five entries would give 2, four would give
 * 1.5. The row stays centred either way.
 */
const MIDDLE_RANK = (LEAGUES.length - 1) / 2;

export function LeagueScene(scene: OnboardingSceneProps) {
  const { size, active } = scene;
  const glow = useLoopClock(active, 1800, true);
  const twinkle = useLoopClock(active, 2600);
  const fill = useLevelFill(active);
  const haloStyle = useAnimatedStyle(() => ({
    opacity: 0.35 + 0.45 * glow.value,
    transform: [{ translateY: -0.2 * size }, { scale: 0.85 + 0.3 * glow.value }],
  }));
  const trophyStyle = useAnimatedStyle(() => ({
    transform: [{ translateY: -0.2 * size - 8 * glow.value }, { rotate: `${(glow.value - 0.5) * 6}deg` }],
  }));
  // The bar is never empty: it grows from 8% to 100% of the track.
  const fillStyle = useAnimatedStyle(() => ({ width: `${8 + 92 * fill.value}%` }));

  return (
    <View style={{ width: size, height: size }}>
      <Layer {...scene} depth={0.45}>
        <Animated.View style={[styles.halo, circle(0.48 * size), haloStyle]} />
      </Layer>
      <View pointerEvents="none" style={[StyleSheet.absoluteFill, styles.centred]}>
        {TWINKLES.map(([x, y], star) => (
          <Twinkle key={star} star={star} x={x * size} y={y * size} clock={twinkle} />
        ))}
      </View>
      <Layer {...scene} depth={0.6}>
        <Animated.View style={trophyStyle}>
          <Trophy size={0.42 * size} />
        </Animated.View>
      </Layer>
      {LEAGUES.map((rank, order) => (
        <RankPop key={rank} {...scene} rank={rank} order={order} />
      ))}
      <Layer {...scene} depth={0.85}>
        <View style={[styles.level, { bottom: 0.02 * size, width: 0.8 * size }]}>
          <View style={styles.levelTexts}>
            <Text style={styles.levelText}>Seviye 12</Text>
            <Text style={[styles.levelText, styles.levelUp]}>+1 ▲</Text>
          </View>
          <View style={styles.track}>
            <Animated.View style={[styles.fill, fillStyle]} />
          </View>
        </View>
      </Layer>
    </View>
  );
}

function useLevelFill(active: boolean) {
  const fill = useSharedValue(0);
  useEffect(() => {
    if (!active) return;
    fill.value = 0;
    // One round takes 3100 ms: a wait of 400, the fill of 1800 and a pause of 900 with the full
    // bar. The last timing has no duration, so the bar drops back at once instead of draining.
    fill.value = withRepeat(
      withSequence(
        withDelay(400, withTiming(1, { duration: 1800, easing: Easing.out(Easing.cubic) })),
        withDelay(900, withTiming(0, { duration: 0 })),
      ),
      -1,
    );
    // The repeat has no end, so it would go on running after the scene becomes inactive.
    return () => cancelAnimation(fill);
  }, [active, fill]);
  return fill;
}

function Twinkle({ star, x, y, clock }: { star: number; x: number; y: number; clock: SharedValue<number> }) {
  const style = useAnimatedStyle(() => {
    // The 6 matches the number of entries in `TWINKLES` and spreads the stars evenly over the
    // loop. `shine` is 0 at both ends, which hides the jump of the rotation from 90 degrees to 0.
    const t = (clock.value + star / 6) % 1;
    const shine = Math.sin(Math.PI * t);
    return {
      opacity: shine,
      transform: [{ translateX: x }, { translateY: y }, { scale: 0.4 + 0.8 * shine }, { rotate: `${90 * t}deg` }],
    };
  });
  return (
    <Placed style={style}>
      <Text style={styles.star}>✦</Text>
    </Placed>
  );
}

function RankPop({ rank, order, ...scene }: OnboardingSceneProps & { rank: League; order: number }) {
  const { size, width, active } = scene;
  // The ranks pop up one after another, 120 ms apart, each time the scene becomes active.
  const pop = useEntrance(active, 350 + 120 * order, 9, 170);
  const pageOffset = usePageOffset(scene);
  const emblem = (order === LEAGUES.length - 1 ? 0.17 : 0.14) * size;
  // The ranks form a shallow curve above the level card, lowest in the middle.
  const bow = 0.02 * size * (order - MIDDLE_RANK) ** 2;
  // Measured down from the middle of the scene. The card ends at 0.48 of the size, so subtracting
  // its height gives its top edge, and another 0.1 leaves room for half an emblem and a gap. With
  // a size of 300, a rank in the middle lies at 144 - 52 - 30 = 62.
  const y = 0.48 * size - LEVEL_CARD_HEIGHT - 0.1 * size - bow;
  // The opacity is clamped because the spring may pass 1, while the scale is left free to show the
  // bounce. Later ranks have a stronger parallax, so the row spreads or closes up during a swipe.
  const style = useAnimatedStyle(() => ({
    opacity: interpolate(pop.value, [0, 1], [0, 1], 'clamp'),
    transform: [
      { translateX: 0.2 * size * (order - MIDDLE_RANK) - pageOffset.value * width * (0.3 + 0.1 * order) },
      { translateY: y },
      { scale: pop.value },
    ],
  }));
  return (
    <Placed style={style}>
      <RankEmblem rank={rank} size={emblem} />
    </Placed>
  );
}

/**
 * The shapes are painted from back to front, so the cup covers the inner ends of the handles. The
 * gradient has no units of its own and therefore spans the box of each shape that uses it.
 */
function Trophy({ size }: { size: number }) {
  return (
    <Svg width={size} height={size} viewBox="0 0 100 100">
      <Defs>
        <LinearGradient id="introCup" x1="0" y1="0" x2="1" y2="1">
          <Stop offset="0" stopColor="#FFF3C4" />
          <Stop offset="0.45" stopColor="#FFC93C" />
          <Stop offset="1" stopColor="#C98A12" />
        </LinearGradient>
      </Defs>
      <Path
        d="M28 20H12c0 18 8 26 22 27M72 20h16c0 18-8 26-22 27"
        fill="none"
        stroke="url(#introCup)"
        strokeWidth={6}
        strokeLinecap="round"
      />
      <Path d="M25 10h50c2 28-6 46-25 48C31 56 23 38 25 10Z" fill="url(#introCup)" />
      <Path d="M46 56h8v14h-8zM36 70h28l4 8H32Z" fill="url(#introCup)" />
      <Path d="M28 78h44v12H28Z" fill="#4A2C14" />
      <Path
        d="M50 19l4.2 8.6 9.4 1.3-6.8 6.6 1.6 9.4-8.4-4.5-8.4 4.5 1.6-9.4-6.8-6.6 9.4-1.3Z"
        fill="#FFFFFF"
        opacity={0.85}
      />
    </Svg>
  );
}

// ---- Shared by the scenes

/** Centres its children in the scene. `style` moves them from there. */
function Placed({
  style,
  children,
}: {
  /**
   * Taken from `Animated.View`, so that animated styles pass the type check as well as plain ones.
   */
  style: React.ComponentProps<typeof Animated.View>['style'];
  children: ReactNode;
}) {
  // The outer view fills the scene and does the centring, and the inner one takes the transform.
  // Siblings therefore overlap instead of pushing each other aside.
  return (
    <View pointerEvents="none" style={[StyleSheet.absoluteFill, styles.centred]}>
      <Animated.View style={style}>{children}</Animated.View>
    </View>
  );
}

/**
 * React Native counts a border inside the width and height, so a circle with a border keeps this
 * outer diameter and has less room for its content.
 */
function circle(diameter: number) {
  return { width: diameter, height: diameter, borderRadius: diameter / 2 };
}

/**
 * Sizes that depend on the scene are added where the styles are used. Variants such as
 * `speakerMine` and `bubbleTextMine` must come after their base style in a list, because the later
 * entry wins.
 */
const styles = StyleSheet.create({
  centred: { alignItems: 'center', justifyContent: 'center' },
  halo: { backgroundColor: 'rgba(255,200,80,0.32)', borderWidth: 2, borderColor: 'rgba(255,226,150,0.6)' },
  drift: { opacity: 0.45 },
  fanTile: { borderRadius: 6, boxShadow: '0 8px 14px rgba(0,0,0,0.35)' },
  indicator: {
    position: 'absolute',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 10,
    paddingVertical: 7,
    borderRadius: 14,
    backgroundColor: 'rgba(11,18,36,0.86)',
  },
  indicatorLabel: { color: '#FF9A8E', fontSize: 9, fontWeight: '900', letterSpacing: 1 },
  indicatorText: { color: '#FFFFFF', fontSize: 12, fontWeight: '700' },
  opening: {
    position: 'absolute',
    right: 0,
    alignItems: 'center',
    paddingHorizontal: 16,
    paddingVertical: 7,
    borderRadius: 18,
    backgroundColor: '#FF6A5C',
  },
  openingNumber: { color: '#FFFFFF', fontSize: 25, lineHeight: 28, fontWeight: '900' },
  pillLabel: { color: '#FFFFFF', fontSize: 9, fontWeight: '900', letterSpacing: 0.8 },
  bonus: {
    position: 'absolute',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderRadius: 18,
    backgroundColor: '#FF6A5C',
  },
  bonusCoin: { width: 28, height: 28 },
  bonusAmount: { color: '#FFFFFF', fontSize: 17, lineHeight: 20, fontWeight: '900' },
  core: {
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 3,
    borderColor: 'rgba(255,255,255,0.45)',
    backgroundColor: '#6E5BEF',
    boxShadow: '0 0 34px rgba(140,124,255,0.8)',
  },
  portrait: {
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 3,
    borderColor: '#FFFFFF',
    backgroundColor: '#6E5BEF',
  },
  online: {
    position: 'absolute',
    right: -1,
    bottom: -1,
    borderWidth: 2,
    borderColor: '#FFFFFF',
    backgroundColor: '#2BC97A',
  },
  heart: { fontSize: 20 },
  speaker: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  speakerMine: { flexDirection: 'row-reverse' },
  bubble: { paddingHorizontal: 14, paddingVertical: 9, borderRadius: 18 },
  bubbleTheirs: { backgroundColor: '#FFFFFF', borderBottomLeftRadius: 4 },
  bubbleMine: { backgroundColor: '#8C7CFF', borderBottomRightRadius: 4 },
  bubbleText: { color: '#121826', fontSize: 14, fontWeight: '700' },
  bubbleTextMine: { color: '#FFFFFF' },
  star: { color: '#FFE9A8', fontSize: 20 },
  level: {
    position: 'absolute',
    height: LEVEL_CARD_HEIGHT,
    gap: 6,
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderRadius: 16,
    borderWidth: 1,
    borderColor: '#36C2A0',
    backgroundColor: 'rgba(8,26,32,0.88)',
  },
  levelTexts: { flexDirection: 'row', justifyContent: 'space-between' },
  levelText: { color: '#FFFFFF', fontSize: 13, fontWeight: '800' },
  levelUp: { color: '#5BE3BF' },
  track: { height: 8, borderRadius: 4, overflow: 'hidden', backgroundColor: 'rgba(255,255,255,0.14)' },
  fill: { height: 8, borderRadius: 4, backgroundColor: '#36C2A0' },
});
