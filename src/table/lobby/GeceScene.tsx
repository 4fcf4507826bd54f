/*
 * Draws a night village around a flickering fire and shows the player counts below it. The sky
 * goes into the wide drawing and follows `overhang`, while the village, the fire and the counts
 * stay fixed around x 183. Static shapes are joined into path strings once, when the module loads.
 * Flame and sparks are animated views, which is why the still parts are split into separate `Svg`
 * layers, one behind the fire and one in front.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import Svg, { Defs, Ellipse, G, LinearGradient, Path, Stop } from 'react-native-svg';
import { useLoop } from '../../ui/loops';
import { dot } from '../gameGlyphs';
import { GlowOval } from './feltParts';
import { abs, round, TALK_GREEN } from './lobbyLooks';
import { Pulse } from './lobbyMotion';
import { ROOM_SCENE_H, ROOM_SCENE_W, type RoomSceneProps, SceneText, WideRoomSceneSvg } from './sceneParts';

/**
 * Each entry is x, y and radius. The dots become one path, so a single element draws the whole
 * sky. Entries with a negative x lie left of the scene's own origin and need the wider drawing
 * area to be seen.
 */
const STARS = [
  [110, 20, 1.2],
  [146, 12, 0.8],
  [206, 16, 1],
  [240, 24, 1.3],
  [284, 14, 0.9],
  [20, 52, 1.1],
  [58, 84, 0.8],
  [138, 112, 0.9],
  [232, 108, 1],
  [350, 86, 0.9],
  [-24, 30, 1.1],
  [-70, 66, 0.9],
  [-104, 22, 1.2],
  [388, 24, 1],
  [424, 70, 1.2],
  [462, 34, 0.9],
]
  .map(([x, y, r]) => dot(x, y, r))
  .join('');

/** Trees and buildings on the ground line, on both sides of the fire. */
const VILLAGE = [
  'M78 178l7-14h-4l6-12h-3l5-12 5 12h-3l6 12h-4l7 14Z',
  'M100 178v-21l11-11 11 11v21Z',
  'M124 178v-27l13-14 13 14v27Z',
  'M215 178v-42l-2-1 8-21 8 21-2 1v42Z',
  'M229 178v-25l11-13 11 13v25Z',
  'M252 178v-20l9-10 9 10v20Z',
  'M269 178l6-13h-3l5-11h-3l4-11 4 11h-3l5 11h-3l6 13Z',
].join('');
/**
 * Windows use the same absolute coordinates as `VILLAGE`, so a house that moves has to take its
 * windows along. For example, the window at 131 to 135 belongs to the house whose walls run from
 * 124 to 150.
 */
const WINDOWS = `M131 157h4v6h-4ZM238 160h4v6h-4ZM109 162h4v6h-4Z${dot(221, 145, 2.2)}`;
const DIM_WINDOWS = 'M140 157h4v6h-4ZM259 164h4v5h-4Z';

/**
 * The stones mirror each other around x 183, at distances of 23 and 12.
 */
const STONES = `${dot(160, 186, 4.5)}${dot(171, 189, 4.5)}${dot(195, 189, 4.5)}${dot(206, 186, 4.5)}`;

/** A village at night, with a fire in the middle of the seats. */
export const GeceScene = memo(function GeceScene({ filled, n, ready, overhang }: RoomSceneProps) {
  // The order of the layers gives the depth: the glow lies behind the houses, the pulsing light
  // and the flame come over them, and the logs and stones cover the foot of the flame. Merging the
  // two full-size `Svg` layers would put the logs behind the flame.
  return (
    <>
      <WideRoomSceneSvg>
        <Path d={STARS} fill="#FFFFFF" opacity={0.55} />
        <G transform={`translate(${328 + overhang} 42)`}>
          <Path d={dot(0, 0, 27)} fill="#FDA4AF" opacity={0.1} />
          <Path d={dot(0, 0, 22)} fill="#FDA4AF" opacity={0.16} />
          <Path d={dot(0, 0, 16)} fill="#FDF1E3" />
          <Path d={`${dot(-5, -5, 3.4)}${dot(5, 5, 2.4)}`} fill="#EBCFC4" />
        </G>
        <Ellipse
          cx={183}
          cy={160}
          rx={145 + overhang}
          ry={104}
          fill="none"
          stroke="#FDA4AF"
          strokeOpacity={0.2}
          strokeDasharray={[4, 7]}
        />
      </WideRoomSceneSvg>
      <GlowOval w={236} h={76} color="rgba(249,115,22,0.42)" mid="rgba(225,29,72,0.14)" style={abs(65, 142)} />
      <Svg width={ROOM_SCENE_W} height={ROOM_SCENE_H} style={StyleSheet.absoluteFill}>
        <Path
          d={VILLAGE}
          fill="#0D0A22"
          stroke="#FDA4AF"
          strokeOpacity={0.38}
          strokeWidth={0.8}
          strokeLinejoin="round"
        />
        <Path d={WINDOWS} fill="#FFD166" />
        <Path d={DIM_WINDOWS} fill="#FFD166" opacity={0.4} />
        <Path d="M72 178.5h218" stroke="#FDA4AF" strokeOpacity={0.4} strokeLinecap="round" />
        <Ellipse
          cx={183}
          cy={187}
          rx={44}
          ry={11}
          fill="none"
          stroke="#FDBA74"
          strokeOpacity={0.35}
          strokeDasharray={[3, 5]}
        />
      </Svg>
      <Pulse duration={1800} from={0.8} scaleFrom={0.94} scaleTo={1.12} style={abs(143, 118)}>
        <GlowOval w={80} h={80} color="rgba(251,146,60,0.75)" mid="rgba(249,115,22,0.24)" />
      </Pulse>
      <Flame />
      <Svg width={ROOM_SCENE_W} height={ROOM_SCENE_H} style={StyleSheet.absoluteFill}>
        <Path d="M167 189l32-8M167 181l32 8" stroke="#3A1A0C" strokeWidth={7} strokeLinecap="round" />
        <Path d="M167 188l32-8M167 180l32 8" stroke="#7C4320" strokeWidth={4.5} strokeLinecap="round" />
        <Path d={STONES} fill="#4B4761" stroke="#1B1730" />
      </Svg>
      <Spark x={174} y={124} r={1.4} color="#FB923C" duration={1600} />
      <Spark x={188} y={118} r={1.2} color="#FDE68A" duration={2100} />
      <Spark x={195} y={128} r={1} color="#FDBA74" duration={1300} />

      <View accessible accessibilityLabel={`${filled} / ${n} oyuncu, ${ready} kişi hazır`} style={styles.count}>
        <SceneText style={styles.filled}>
          {filled}
          <SceneText style={styles.of}>/{n}</SceneText>
        </SceneText>
        <View style={styles.readyRow}>
          <View style={styles.readyDot} />
          <SceneText style={styles.ready}>{ready} kişi hazır</SceneText>
        </View>
      </View>
    </>
  );
});

function Flame() {
  // `reverse` suits a flicker whose end differs from its start: running back avoids a jump from
  // the tallest flame to the lowest.
  const value = useLoop(750, { reverse: true, ease: true });
  // From 0 to 1 the flame turns from -2 to 1.5 degrees, narrows to 95% and grows to 107%. At full
  // stretch its 54 units become about 57.8, and the whole gain appears at the tip because the base
  // is the pivot.
  const flicker = useAnimatedStyle(() => ({
    transform: [
      { rotate: `${-2 + 3.5 * value.value}deg` },
      { scaleX: 1 - 0.05 * value.value },
      { scaleY: 1 + 0.07 * value.value },
    ],
  }));
  // The drawing is 54 high and fills the upper half of its 108 high box. Changing one height
  // without the other moves the pivot away from the base.
  return (
    <Animated.View style={[styles.flame, flicker]}>
      <Svg width={40} height={54}>
        <Defs>
          <LinearGradient id="lobby-flame" x1="0" y1="0" x2="0" y2="1">
            <Stop offset="0" stopColor="#DC2626" />
            <Stop offset="0.55" stopColor="#F97316" />
            <Stop offset="1" stopColor="#FDE68A" />
          </LinearGradient>
        </Defs>
        <Path
          d="M21 0c1 11 17 20 17 36 0 11-8 18-18 18S2 47 2 36c0-9 6-13 8-23 4 3 5 6 6 9 4-6 5-13 5-22Z"
          fill="url(#lobby-flame)"
        />
        <Path
          d="M21 21c1 7 9 11 9 20 0 7-4 12-10 12s-10-5-10-12c0-5 3-8 4-13 2 1 3 3 4 5 2-3 3-7 3-12Z"
          fill="#FFC34D"
        />
        <Path d="M20 36c3 4 5 6 5 10 0 4-2 7-5 7s-5-3-5-7c0-4 3-6 5-10Z" fill="#FFF7DC" />
      </Svg>
    </Animated.View>
  );
}

/**
 * `x` and `y` give the centre of the spark before it rises, in scene coordinates, and `r` its
 * radius.
 */
interface SparkProps {
  x: number;
  y: number;
  r: number;
  color: string;
  /**
   * Length of one rise in milliseconds. The sparks in the scene use different values, so they do
   * not rise in unison.
   */
  duration: number;
}

function Spark({ x, y, r, color, duration }: SparkProps) {
  const value = useLoop(duration, { still: 0.3 });
  // A spark is invisible by the time it has risen 22 units, which hides its jump back to the
  // start. At 0.3, the `still` value, it is 6.6 up with an opacity of 0.7.
  const rising = useAnimatedStyle(() => ({
    opacity: 1 - value.value,
    transform: [{ translateY: -22 * value.value }],
  }));
  // Subtracting the radius turns the centre into a top left corner: x 174 with radius 1.4 gives a
  // left edge of 172.6 and a width of 2.8.
  return <Animated.View style={[abs(x - r, y - r), round(2 * r), { backgroundColor: color }, rising]} />;
}

/**
 * `count` starts at 123 and is 120 wide, so its centred text shares the axis of the fire at 183.
 */
const styles = StyleSheet.create({
  // This view is twice as tall as the flame, so its centre is at the flame's base. The flame rotates and scales around
  // that point.
  flame: abs(163, 130, 40, 108),
  count: { ...abs(123, 193, 120), alignItems: 'center' },
  filled: {
    color: '#FFFFFF',
    fontSize: 26,
    lineHeight: 28,
    fontWeight: '900',
    textShadowColor: '#F43F5E',
    textShadowRadius: 12,
  },
  of: { color: '#FECDD3', fontSize: 15, fontWeight: '800' },
  readyRow: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  readyDot: { ...round(6), backgroundColor: TALK_GREEN },
  ready: { color: '#A7F3D0', fontSize: 10, lineHeight: 13, fontWeight: '800' },
});
