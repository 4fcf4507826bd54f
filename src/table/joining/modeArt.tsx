/*
 * Draws the small animated scene on the card of each tile game mode, plus the pulsing oval beneath
 * it. `ModeArt` looks up the scene by the mode's key and passes on whether the card is selected.
 * Each scene is built from tiles, glows and badges placed at fixed coordinates, wrapped in loops
 * that move them. Movement specific to these scenes, such as the frames, speed lines and timer, is
 * computed from the stage clock in animated styles, so it needs no React render per step. On a
 * card that isn't selected, those parts hold a fixed resting pose.
 */
import type { ReactNode } from 'react';
import { Image, type ImageSourcePropType, StyleSheet, Text, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import Svg, { Circle, Defs, LinearGradient, Path, Stop } from 'react-native-svg';
import { cycle, lerp } from '../../ui/cycle';
import { useDecorReduced } from '../../ui/reducedMotion';
import { useStageClock } from '../../ui/stageClock';
import { abs, FILL_IMAGE, Glow, Grad, IconPeople, Loop, rot, TwinkleSparkle } from '../../ui/stageKit';
import type { TileGameMode } from './okeyModes';

/** Size of a mode's drawing on its card. */
export const MODE_ART_W = 244;
/**
 * The scenes use absolute coordinates within this 244 by 124 area, with many parts arranged around
 * its middle at x = 122. Changing the size alone would leave the drawings off centre.
 */
export const MODE_ART_H = 124;

// Listed one by one. Importing `assets/tiles` instead would run a `require` for every tile.
const FACES = {
  red5: require('../../assets/tiles/red_5.webp'),
  red6: require('../../assets/tiles/red_6.webp'),
  red7: require('../../assets/tiles/red_7.webp'),
  red10: require('../../assets/tiles/red_10.webp'),
  blue3: require('../../assets/tiles/blue_3.webp'),
  blue4: require('../../assets/tiles/blue_4.webp'),
  blue5: require('../../assets/tiles/blue_5.webp'),
  blue6: require('../../assets/tiles/blue_6.webp'),
  blue7: require('../../assets/tiles/blue_7.webp'),
  blue10: require('../../assets/tiles/blue_10.webp'),
  yellow7: require('../../assets/tiles/yellow_7.webp'),
  joker: require('../../assets/tiles/joker.webp'),
} satisfies Record<string, ImageSourcePropType>;
/**
 * The path must be a literal string, because the bundler resolves each `require` when it builds
 * the app.
 */
const RACK_WOOD: ImageSourcePropType = require('../../assets/table/rack_wood.webp');

/** The tile that represents each game in the sheet's header. */
export const MODE_SHEET_TILE_IMAGES = { okey101: FACES.red7, okey: FACES.joker };

/**
 * Height of a tile divided by its width. A tile 50 wide is 69 high.
 */
const TILE_PROPORTION = 1.38;
const GOLD = '#F5C542';

interface TileProps {
  /**
   * `satisfies` on `FACES` checks the values but keeps the exact keys, so a face that isn't listed
   * there is a type error.
   */
  face: keyof typeof FACES;
  left: number;
  top: number;
  width: number;
  /** Rotation in degrees around the middle of the bottom edge. */
  tilt?: number;
}

/**
 * Callers give only the width; the height follows from the proportion. The shadow sits on the
 * outer view, which the tilt turns together with the image.
 */
const Tile = ({ face, left, top, width, tilt = 0 }: TileProps) => (
  <View style={[abs(left, top, width, width * TILE_PROPORTION), styles.tile, rot(tilt)]}>
    <Image source={FACES[face]} resizeMode="contain" style={FILL_IMAGE} />
  </View>
);

interface Moving {
  /** Whether the card is selected. Only the drawing of the selected card moves. */
  active: boolean;
}

/**
 * `active`, `period` and `delay` are passed on unchanged to the `Loop`.
 */
interface FloatLayerProps extends Moving {
  period: number;
  delay?: number;
  children: ReactNode;
}

/**
 * Covers the whole drawing area, so children keep the same coordinates they would have outside the
 * layer, and everything in one layer floats as a unit.
 */
const FloatLayer = ({ children, ...loop }: FloatLayerProps) => (
  <Loop kind="float" {...loop} style={abs(0, 0, MODE_ART_W, MODE_ART_H)}>
    {children}
  </Loop>
);

/** The pulsing oval under the drawing. */
export const PulseOval = ({ mode, active }: Moving & { mode: TileGameMode }) => (
  <Loop
    kind="pulse"
    period={mode.key === 'tek' ? 2200 : 2600}
    delay={mode.key === 'tek' ? 500 : 0}
    active={active}
    style={abs(42, 84, 160, 30)}
  >
    <View style={[styles.oval, { borderColor: `rgba(${mode.isik}, 0.45)` }]}>
      <Glow left={0} top={0} width={160} height={30} color={mode.color} opacity={0.32} />
    </View>
  </Loop>
);

/**
 * The record type demands a scene for every mode key. The entries are called as plain functions,
 * not rendered as components, so they must not use hooks themselves: a change of mode would change
 * the order of hooks in `ModeArt`. Parts that need hooks, such as `Sparkles` or `TimerBadge`, are
 * components of their own. Later elements are painted over earlier ones, which is why the red 7
 * comes last among the three tiles.
 */
const ART: Record<TileGameMode['key'], (moving: Moving) => ReactNode> = {
  TEK: ({ active }) => (
    <>
      <FloatLayer period={3400} active={active}>
        <Glow left={52} top={8} width={140} height={104} color="#E85D4C" opacity={0.34} />
        <Tile face="yellow7" left={68} top={36} width={46} tilt={-16} />
        <Tile face="blue7" left={130} top={36} width={46} tilt={16} />
        <Tile face="red7" left={95} top={24} width={54} />
      </FloatLayer>
      <Loop kind="bob" period={2800} delay={600} active={active} style={abs(14, 26, 46, 46)}>
        <Loop kind="sway" period={3600} active={active} style={styles.medal}>
          <Grad colors={['#FFE9A3', '#E2A721']} deg={135} style={styles.medalFace}>
            <Text style={styles.medalText}>101</Text>
          </Grad>
        </Loop>
      </Loop>
      <Sparkles at={{ left: 196, top: 22 }} second={{ left: 212, top: 58 }} periods={[2400, 3000, 1100]} on={active} />
    </>
  ),
  // Two pairs of tiles mirror each other around x = 122: the left one starts at 28 and the right
  // one ends at 174 + 42 = 216, which is 28 from the edge. The arc (82 + 40) and the round badge
  // (105 + 17) are centred on the same line.
  ESLI: ({ active }) => (
    <>
      <FloatLayer period={3600} delay={500} active={active}>
        <Glow left={32} top={12} width={180} height={100} color="#14B8A6" opacity={0.3} />
        <Tile face="red5" left={28} top={42} width={42} tilt={-12} />
        <Tile face="red6" left={60} top={38} width={42} tilt={-4} />
        <Tile face="blue5" left={142} top={38} width={42} tilt={4} />
        <Tile face="blue6" left={174} top={42} width={42} tilt={12} />
        <DashArc active={active} />
      </FloatLayer>
      <Loop kind="bob" period={2600} active={active} style={abs(105, 54, 34, 34)}>
        <View style={styles.pair}>
          <IconPeople size={20} color="#0F766E" back="#5EEAD4" />
        </View>
      </Loop>
    </>
  ),
  // The blue run 3, 4, 6, 7 leaves a gap from x = 106 to 138, and the joker hovers over it in a
  // loop of its own as the missing 5. The rack follows the tiles so that it covers their feet:
  // they reach down to about 90, and the rack begins at 82.
  puan: ({ active }) => (
    <>
      <FloatLayer period={3600} delay={400} active={active}>
        <Glow left={32} top={20} width={180} height={96} color="#10B981" opacity={0.28} />
        <Tile face="blue3" left={32} top={38} width={38} />
        <Tile face="blue4" left={68} top={38} width={38} />
        <Tile face="blue6" left={138} top={38} width={38} />
        <Tile face="blue7" left={174} top={38} width={38} />
        <Rack />
      </FloatLayer>
      <Loop kind="bob" period={2600} active={active} style={abs(98, 6, 48, 72)}>
        <Glow left={-16} top={-6} width={80} height={84} color="#34D399" opacity={0.7} />
        <Tile face="joker" left={3} top={4} width={42} />
      </Loop>
      <Sparkles at={{ left: 82, top: 12 }} second={{ left: 150, top: 22 }} periods={[2200, 3000, 1200]} on={active} />
    </>
  ),
  // The three speed lines sit 16 apart, at 42, 58 and 74, and start 350 apart, so they sweep one
  // after another rather than together.
  tek: ({ active }) => (
    <>
      {['#22D3EE', '#3B82F6', '#22D3EE'].map((color, line) => (
        <SpeedLine
          key={line}
          color={color}
          top={42 + 16 * line}
          width={[34, 48, 30][line]}
          delay={350 * line}
          active={active}
        />
      ))}
      <FloatLayer period={3200} delay={300} active={active}>
        <Glow left={116} top={12} width={118} height={100} color="#22D3EE" opacity={0.32} />
        <Tile face="blue10" left={142} top={30} width={46} tilt={8} />
        <Tile face="red10" left={176} top={36} width={44} tilt={16} />
      </FloatLayer>
      <Loop kind="bob" period={2200} active={active} style={abs(82, 32, 60, 60)}>
        <TimerBadge active={active} />
      </Loop>
    </>
  ),
};

/**
 * Calls the entry directly, so the scene's elements belong to this component's own output.
 */
export const ModeArt = ({ mode, active }: Moving & { mode: TileGameMode }) => ART[mode.key]({ active });

interface SparklesProps {
  at: { left: number; top: number };
  /**
   * Positions are measured from the top left corner of the drawing area.
   */
  second: { left: number; top: number };
  /** Period of the first sparkle, period of the second, and delay of the second. */
  periods: [number, number, number];
  /**
   * What the card asks for. The sparkles stay inactive when decoration is reduced, whatever this
   * says.
   */
  on: boolean;
}

function Sparkles({ at, second, periods, on }: SparklesProps) {
  // The hook comes first on purpose. Written as `on && !useDecorReduced()`, it would be skipped
  // while `on` is false, and React requires the same hooks on every render.
  const active = !useDecorReduced() && on;
  return (
    <>
      <TwinkleSparkle {...at} size={15} color={GOLD} period={periods[0]} active={active} />
      <TwinkleSparkle {...second} size={11} color={GOLD} period={periods[1]} delay={periods[2]} active={active} />
    </>
  );
}

/**
 * Two strips of the same wood image under different gradients: a lighter one for the top edge and
 * a darker one for the front, which gives the rack its depth.
 */
const Rack = () => (
  <View style={styles.rack}>
    <View style={styles.rackTop}>
      <Image source={RACK_WOOD} resizeMode="cover" style={FILL_IMAGE} />
      <Grad colors={['rgba(255,214,150,0.35)', 'rgba(60,30,10,0.2)']} style={StyleSheet.absoluteFill} />
    </View>
    <View style={styles.rackFront}>
      <Image source={RACK_WOOD} resizeMode="cover" style={FILL_IMAGE} />
      <Grad colors={['rgba(255,190,120,0.15)', 'rgba(40,18,6,0.6)']} style={StyleSheet.absoluteFill} />
    </View>
  </View>
);

interface FrameProps extends Moving {
  /**
   * Counts from 0. Sibling frames must cover 0 to `count - 1` and share `count`, `period` and
   * `active`; otherwise there would be moments with no frame, or with two.
   */
  index: number;
  count: number;
  period: number;
  children: ReactNode;
}

/** One of several drawings that are shown in turn. */
function Frame({ index, count, period, active, children }: FrameProps) {
  // Sibling frames read the same clock, so they agree on whose turn it is without any shared
  // state.
  const clock = useStageClock();
  const turn = useAnimatedStyle(() => {
    // Splits the period into `count` equal turns. With 3 frames and a phase of 0.5, `floor(1.5)`
    // gives frame 1. `Math.min` keeps a phase of exactly 1 on the last frame. When inactive, frame
    // 0 is shown, so the first frame must also work as a still picture.
    const shown = active ? Math.min(count - 1, Math.floor(cycle(clock.value, period) * count)) : 0;
    // Switches without a fade. All frames stay mounted on top of each other, and changing the
    // opacity avoids mounting drawings while the animation runs.
    return { opacity: shown === index ? 1 : 0 };
  });
  return <Animated.View style={[StyleSheet.absoluteFill, turn]}>{children}</Animated.View>;
}

/** A dashed arc from one pair of tiles to the other. */
const DashArc = ({ active }: Moving) => (
  <View style={abs(82, 14, 80, 34)}>
    {[0, -3, -6].map((offset, index) => (
      <Frame key={offset} index={index} count={3} period={600} active={active}>
        <Svg width={80} height={34} viewBox="0 0 80 34" fill="none">
          <Path
            d="M4 30C16 2 64 2 76 30"
            stroke="#14B8A6"
            strokeWidth={3}
            strokeLinecap="round"
            strokeDasharray="4 5"
            strokeDashoffset={offset}
          />
        </Svg>
      </Frame>
    ))}
  </View>
);

interface SpeedLineProps extends Moving {
  color: string;
  top: number;
  width: number;
  /**
   * Offsets the line's phase in its sweep. It has no effect while the card is inactive.
   */
  delay: number;
}

function SpeedLine({ color, top, width, delay, active }: SpeedLineProps) {
  const clock = useStageClock();
  const sweeping = useAnimatedStyle(() => {
    // At rest the line is fully visible and unshifted, so an unselected card still suggests speed.
    if (!active) return { opacity: 1, transform: [{ translateX: 0 }] };
    // The opacity climbs to 1 during the first 0.3 of the sweep and falls to 0 by its end.
    // Meanwhile the line slides left from 12 to -16, quickly at first and then slower: at p = 0.5
    // it is already at 12 - 28 * 0.75 = -9. Since it is invisible at both ends, the jump back to
    // the start can't be seen.
    const p = cycle(clock.value, 1100, delay);
    return {
      opacity: p < 0.3 ? p / 0.3 : (1 - p) / 0.7,
      transform: [{ translateX: 12 - 28 * (1 - (1 - p) ** 2) }],
    };
  });
  return <Animated.View style={[abs(26, top, width, 5), styles.speedLine, { backgroundColor: color }, sweeping]} />;
}

/**
 * Circumference of the ring with radius 21, rounded: 2 * π * 21 ≈ 131.9. It must be changed
 * together with that radius, or the ring would no longer match the share of time left.
 */
const RING_LENGTH = 132;
/**
 * Number of frames in the countdown, with 1000 of the period for each. Frame 3 shifts the dash by
 * 132 * 3 / 10 = 39.6, which leaves 70% of the ring. The last frame still shows 10%, after which
 * the full ring returns. The ring is rotated by -90 degrees so that it starts at the top.
 */
const SECONDS = 10;
/**
 * Drawn in the same 60 by 60 box as the clock face, so it needs no offset of its own.
 */
const BOLT = 'M32 16L20 33h8l-3 12 13-18h-8.5l2.5-11Z';

/** A clock that runs down. It stands for the Okey mode in which a match lasts only one hand. */
function TimerBadge({ active }: Moving) {
  const clock = useStageClock();
  const ticking = useAnimatedStyle(() => {
    // The inactive value of 1 lies past the blink, where `dip` is 0, so the bolt is fully opaque.
    const p = active ? cycle(clock.value, 2400) : 1;
    // Rises from 0 to 1 until p = 0.06, falls back to 0 by p = 0.1 and stays there. The opacity
    // follows it, from 1 down to 0.4 and up again.
    const dip = p < 0.06 ? p / 0.06 : p < 0.1 ? 1 - (p - 0.06) / 0.04 : 0;
    // Takes over from the dip at p = 0.06, where both give a scale of 0.9, so there is no jump.
    // The bolt then grows to 1.14 at p = 0.1 and is back at 1 by p = 0.16. These limits have to be
    // changed together with those in `dip` and in the returned scale.
    const swell = p < 0.1 ? lerp(0.9, 1.14, (p - 0.06) / 0.04) : lerp(1.14, 1, (p - 0.1) / 0.06);
    return { opacity: 1 - 0.6 * dip, transform: [{ scale: p < 0.06 ? 1 - 0.1 * dip : swell }] };
  });
  return (
    <View style={styles.timer}>
      <Svg width={60} height={60} viewBox="0 0 60 60" style={StyleSheet.absoluteFill}>
        <Defs>
          <LinearGradient id="mode-timer" x1="0" y1="0" x2="1" y2="1">
            <Stop offset={0} stopColor="#22D3EE" />
            <Stop offset={1} stopColor="#1D4ED8" />
          </LinearGradient>
        </Defs>
        <Circle cx={30} cy={30} r={27.5} fill="url(#mode-timer)" stroke="#FFFFFF" strokeWidth={3} />
        <Circle cx={30} cy={30} r={21} fill="none" stroke="#FFFFFF" strokeOpacity={0.25} strokeWidth={3} />
      </Svg>
      {Array.from({ length: SECONDS }, (_, second) => (
        <Frame key={second} index={second} count={SECONDS} period={1000 * SECONDS} active={active}>
          <Svg width={60} height={60} viewBox="0 0 60 60">
            <Circle
              cx={30}
              cy={30}
              r={21}
              fill="none"
              stroke="#FFFFFF"
              strokeWidth={3}
              strokeLinecap="round"
              strokeDasharray={`${RING_LENGTH} ${RING_LENGTH}`}
              strokeDashoffset={(RING_LENGTH * second) / SECONDS}
              transform="rotate(-90 30 30)"
            />
          </Svg>
        </Frame>
      ))}
      <Animated.View style={[StyleSheet.absoluteFill, ticking]}>
        <Svg width={60} height={60} viewBox="0 0 60 60">
          <Defs>
            <LinearGradient id="mode-bolt" x1="0" y1="0" x2="0" y2="1">
              <Stop offset={0} stopColor="#FFFFFF" />
              <Stop offset={1} stopColor="#BFE3FF" />
            </LinearGradient>
          </Defs>
          <Path d={BOLT} fill="url(#mode-bolt)" />
        </Svg>
      </Animated.View>
    </View>
  );
}

/**
 * The oval's radius is a percentage because a fixed number would give a pill with straight sides.
 * In the rack, the top strip takes 7 of the 28 and `flex: 1` leaves 21 for the front; both hide
 * their overflow so that the wood image follows the rounded corners.
 */
const styles = StyleSheet.create({
  tile: {
    shadowColor: '#14223F',
    shadowOffset: { width: 0, height: 4 },
    shadowOpacity: 0.2,
    shadowRadius: 5,
  },
  oval: { width: 160, height: 30, borderRadius: '50%', borderWidth: 1.5, overflow: 'hidden' },
  medal: { width: 46, height: 46 },
  medalFace: {
    width: 46,
    height: 46,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 23,
    borderWidth: 2,
    borderColor: '#FFF6D8',
  },
  medalText: { color: '#7A4A06', fontSize: 15, fontWeight: '900' },
  pair: {
    width: 34,
    height: 34,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 17,
    backgroundColor: '#FFFFFF',
    shadowColor: '#0F766E',
    shadowOffset: { width: 0, height: 3 },
    shadowOpacity: 0.25,
    shadowRadius: 6,
    elevation: 3,
  },
  rack: { ...abs(20, 82, 204, 28) },
  rackTop: { height: 7, overflow: 'hidden', borderWidth: 0, borderTopLeftRadius: 5, borderTopRightRadius: 5 },
  rackFront: { flex: 1, overflow: 'hidden', borderWidth: 0, borderBottomLeftRadius: 7, borderBottomRightRadius: 7 },
  speedLine: { borderRadius: 3 },
  timer: { width: 60, height: 60 },
});
