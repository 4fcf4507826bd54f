/*
 * Draws the decoration behind the players: the sky with its moon, and the village with its fire.
 * Both turn their `night` flag into a value between 0 and 1 through `useNight`, and animated
 * styles derive opacities and sizes from it, so the drawings themselves do not change at dusk.
 * Small looping animations for the star, the glow and the sparks run apart from that value. With
 * reduced decoration the transitions jump, the loops stop and the sparks are left out.
 */
import { memo, type ReactNode, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle, Defs, Ellipse, G, LinearGradient, Path, RadialGradient, Rect, Stop } from 'react-native-svg';
import { AppGradient } from '../../ui/AppGradient';
import { backAndForthAnimation, bakedAnimation, LOOP_FOREVER_STYLE, outQuad } from '../../ui/bakedAnimation';
import { useDecorReduced } from '../../ui/reducedMotion';

const DUSK_MS = 900;

/** Returns an animated value that is 1 at night and 0 by day, with a short transition unless decoration is off. */
function useNight(night: boolean): SharedValue<number> {
  const reduced = useDecorReduced();
  const level = night ? 1 : 0;
  // Starts at the current level, so a table that opens at night is dark at once and does not fade
  // in.
  const value = useSharedValue(level);
  // The cleanup stops a running transition before the next one starts and when the component goes
  // away. If the phase changes halfway, the new transition continues from the value reached,
  // without a jump.
  useEffect(() => {
    value.value = reduced ? level : withTiming(level, { duration: DUSK_MS });
    return () => cancelAnimation(value);
  }, [level, reduced, value]);
  return value;
}

const SKY = ['#1C0D33', '#161538', '#3A1537', '#2A0A1A'] as const;
/**
 * One position per colour of `SKY`, in the same order; the two lists must keep the same length.
 */
const SKY_STOPS = [0, 0.36, 0.68, 1];
/**
 * Each star's position (a fraction of the width, and points from the top at scale 1), size and brightness. On a
 * portrait table, all stars are below the pills at the top, because a star that shines through a pill looks like a
 * stray dot.
 */
const STARS = [
  [0.05, 128, 1.2, 0.55],
  [0.14, 182, 0.9, 0.4],
  [0.27, 124, 1, 0.5],
  [0.36, 196, 0.8, 0.35],
  [0.44, 121, 1.3, 0.6],
  [0.6, 158, 0.9, 0.4],
  [0.69, 123, 1.1, 0.5],
  [0.79, 214, 0.9, 0.35],
  [0.95, 226, 1.1, 0.45],
] as const;

interface GeceSkyProps {
  width: number;
  height: number;
  scale: number;
  night: boolean;
  /** Centre of the moon */
  moonX?: number;
  moonY?: number;
}

/**
 * The props are plain numbers and a flag, so `memo` skips this large drawing when the table
 * renders again for a vote or a chat line.
 */
export const GeceSky = memo(function GeceSky(props: GeceSkyProps) {
  // By default the moon is near the right edge: with a width of 390 at scale 1 its centre is at
  // 348, 150. A caller can move it with both coordinates, which are then taken as they are,
  // without scaling.
  const { width, height, scale, night, moonX = width - 42 * scale, moonY = 150 * scale } = props;
  const nightLevel = useNight(night);
  // One style serves both the dark veil and the bright moon. By day both are transparent, and the
  // faint moon inside the SVG is what remains.
  const dark = useAnimatedStyle(() => ({ opacity: nightLevel.value }));
  // Larger than the faint moon's radius of 15, so at night the bright disc covers it together with
  // its spots.
  const moonRadius = 22 * scale;
  // The order matters: the veil lies over the sky, the stars and the faint moon, and the bright
  // moon comes after the veil so that it is not darkened.
  return (
    <View style={styles.sky}>
      <AppGradient colors={SKY} locations={SKY_STOPS} style={StyleSheet.absoluteFill} />
      <Svg width={width} height={height} style={StyleSheet.absoluteFill}>
        <Defs>
          <RadialGradient id="gece-horizon">
            <Stop offset="0" stopColor="#F97316" stopOpacity={0.2} />
            <Stop offset="1" stopColor="#F97316" stopOpacity={0} />
          </RadialGradient>
          <RadialGradient id="gece-middle">
            <Stop offset="0" stopColor="#E11D48" stopOpacity={0.2} />
            <Stop offset="1" stopColor="#E11D48" stopOpacity={0} />
          </RadialGradient>
          <RadialGradient id="gece-moon">
            <Stop offset="0" stopColor="#FDA4AF" stopOpacity={0.32} />
            <Stop offset="1" stopColor="#FDA4AF" stopOpacity={0} />
          </RadialGradient>
          <RadialGradient id="gece-edge" r="75%">
            <Stop offset="0.58" stopColor="#000000" stopOpacity={0} />
            <Stop offset="1" stopColor="#000000" stopOpacity={0.5} />
          </RadialGradient>
        </Defs>
        <Ellipse cx={width / 2} cy={0.8 * height} rx={0.75 * width} ry={0.16 * height} fill="url(#gece-horizon)" />
        <Ellipse cx={width / 2} cy={0.47 * height} rx={0.6 * width} ry={0.34 * height} fill="url(#gece-middle)" />
        {STARS.map(([x, y, r, opacity]) => (
          <Circle key={x} cx={x * width} cy={y * scale} r={r * scale} fill="#FFFFFF" opacity={opacity} />
        ))}
        <Circle cx={moonX} cy={moonY} r={46 * scale} fill="url(#gece-moon)" />
        <Circle cx={moonX} cy={moonY} r={15 * scale} fill="#FDF1E3" opacity={0.55} />
        <Circle cx={moonX - 5 * scale} cy={moonY - 4 * scale} r={3 * scale} fill="#E9C9C4" opacity={0.5} />
        <Circle cx={moonX + 5 * scale} cy={moonY + 5 * scale} r={2.2 * scale} fill="#E9C9C4" opacity={0.5} />
        <Rect width={width} height={height} fill="url(#gece-edge)" />
      </Svg>
      <Twinkle left={150 * scale} top={132 * scale} />
      <Animated.View style={[StyleSheet.absoluteFill, styles.veil, dark]} />
      <Animated.View
        style={[
          styles.moon,
          {
            left: moonX - moonRadius,
            top: moonY - moonRadius,
            width: 2 * moonRadius,
            height: 2 * moonRadius,
            borderRadius: moonRadius,
          },
          dark,
        ]}
      />
    </View>
  );
});

const SHINE = backAndForthAnimation({ opacity: 0 }, { opacity: 1 }, 1600);

/**
 * With reduced decoration the star stays at half brightness instead of pulsing between invisible
 * and full.
 */
function Twinkle({ left, top }: { left: number; top: number }) {
  const reduced = useDecorReduced();
  return <Animated.View style={[styles.star, { left, top }, reduced ? styles.stillStar : SHINE]} />;
}

/**
 * The village is drawn in a space of 180 by 160. `Ring` uses the same two numbers to fit and
 * centre it, so a change here needs the same change there.
 */
const W = 180;
const H = 160;

/**
 * Uses relative steps only, so the same tree can be placed by the `M` in front of it. It is 22
 * wide and 35 high: the one that starts at 12, 92 ends at x 34 and reaches up to y 57.
 */
const TREE = 'l7-13h-4l6-11h-3l5-11 5 11h-3l6 11h-4l7 13Z';
/**
 * The houses and trees stand on y 92, just above the ground line at 92.4. Joined into one path,
 * they share a single fill and outline.
 */
const SKYLINE = [
  `M12 92${TREE}`,
  'M37 92V73l11-11 11 11v19Z',
  'M59 92V67l10-10 10 10v25Z',
  'M80 92V50h-3l13-25 13 25h-3v42Z',
  'M101 92V68l10-10 10 10v24Z',
  'M121 92V74l11-11 11 11v18Z',
  `M144 92${TREE}`,
].join('');
const WINDOWS = 'M45 77h6v7h-6ZM108 73h6v7h-6ZM90 53.5a3.6 3.6 0 1 0 0 7.2 3.6 3.6 0 0 0 0-7.2Z';
/**
 * Kept apart from `WINDOWS` because these are drawn at half opacity, which applies to a whole
 * path.
 */
const DIM_WINDOWS = 'M66 72h6v7h-6ZM129 78h6v7h-6Z';
/**
 * The foot of the flame is near y 124, and the village code uses that number to hold it in place.
 * A flame with another foot needs a new offset there.
 */
const FLAME =
  'M90 95c1 8 11 12 11 20 0 6-5 9.5-11 9.5s-11-3.5-11-9.5c0-5 4-8 5-13.5 2 1.5 3 3.2 3.6 5C89.4 103 90 99 90 95Z';
const FLAME_CORE =
  'M90 107.5c.6 4 5.5 6 5.5 10.7 0 3.7-2.5 5.8-5.5 5.8s-5.5-2.1-5.5-5.8c0-3 2.2-4.7 3-7.7.8.6 1.3 1.4 1.6 2.3.6-1.5.9-3.3.9-5.3Z';

const WARMTH = backAndForthAnimation({ transform: [{ scale: 1 }] }, { transform: [{ scale: 1.15 }] }, 900);

/** The village and its fire, in the middle of the players who sit around it */
export const GeceVillage = memo(function GeceVillage({ size, night }: { size: number; night: boolean }) {
  // Converts drawing units to points: a village 90 wide gives 0.5. The layers get this from their
  // view box, but positions set in styles have to be multiplied by hand.
  const k = size / W;
  const nightLevel = useNight(night);
  const reduced = useDecorReduced();
  // From day to night the glow falls from 1 to 0.45. In the same way, the light on the ground
  // falls from 0.5 to 0.25 and the windows from 1 to 0.35, so the fire burns low but does not go
  // out.
  const warm = useAnimatedStyle(() => ({ opacity: 1 - 0.55 * nightLevel.value }));
  const ground = useAnimatedStyle(() => ({ opacity: 0.5 - 0.25 * nightLevel.value }));
  const lit = useAnimatedStyle(() => ({ opacity: 1 - 0.65 * nightLevel.value }));
  // A layer scales around its centre. Move it down at the same time, so the foot of the flame stays in its place.
  const footOffset = (124 - H / 2) * k;
  // At night the flame shrinks to 0.7. With `k` at 1 the foot is 44 below the layer's centre at
  // 80, so it would rise to 110.8; the shift of 13.2 brings it back to 124. The shift is listed
  // before the scale, because after it the shift would itself be scaled, to 9.24.
  const burning = useAnimatedStyle(() => {
    const scale = 1 - 0.3 * nightLevel.value;
    return { transform: [{ translateY: footOffset * (1 - scale) }, { scale }] };
  });
  // Gives each layer its own SVG with the same view box. The layers stay aligned, while the
  // animated view around each one can fade or move it alone.
  const layer = (children: ReactNode) => (
    <Svg width={size} height={H * k} viewBox={`0 0 ${W} ${H}`}>
      {children}
    </Svg>
  );
  // Side of the square that holds the glow. Its centre is at 90, 112 in the drawing, so with `k`
  // at 1 it starts at 54, 76.
  const fire = 72 * k;
  // Layers go from back to front: glow and ground light lie behind the dark houses, and the flame
  // comes after stones and logs so that it burns in front of them. The glow uses two nested views,
  // the outer for the change to night and the inner for the pulse. Sparks fly by day only, and not
  // with reduced decoration.
  return (
    <View style={[styles.village, { width: size, height: H * k }]}>
      <Animated.View
        style={[styles.layer, { left: 90 * k - fire / 2, top: 112 * k - fire / 2, width: fire, height: fire }, warm]}
      >
        <Animated.View style={!reduced && WARMTH}>
          <Svg width={fire} height={fire}>
            <Defs>
              <RadialGradient id="gece-fire">
                <Stop offset="0" stopColor="#FB923C" stopOpacity={0.8} />
                <Stop offset="0.5" stopColor="#F97316" stopOpacity={0.28} />
                <Stop offset="1" stopColor="#F97316" stopOpacity={0} />
              </RadialGradient>
            </Defs>
            <Circle cx={fire / 2} cy={fire / 2} r={fire / 2} fill="url(#gece-fire)" />
          </Svg>
        </Animated.View>
      </Animated.View>
      <Animated.View style={[styles.layer, ground]}>
        {layer(
          <>
            <Defs>
              <RadialGradient id="gece-ground">
                <Stop offset="0" stopColor="#F97316" stopOpacity={0.9} />
                <Stop offset="0.5" stopColor="#BE123C" stopOpacity={0.4} />
                <Stop offset="1" stopColor="#BE123C" stopOpacity={0} />
              </RadialGradient>
            </Defs>
            <Ellipse cx={90} cy={116} rx={90} ry={42} fill="url(#gece-ground)" />
          </>,
        )}
      </Animated.View>
      <View style={styles.layer}>
        {layer(
          <>
            <Path
              d={SKYLINE}
              fill="#0D0A22"
              stroke="#FDA4AF"
              strokeOpacity={0.4}
              strokeWidth={0.9}
              strokeLinejoin="round"
            />
            <Path d="M6 92.4h168" stroke="#FDA4AF" strokeOpacity={0.4} strokeLinecap="round" />
          </>,
        )}
      </View>
      <Animated.View style={[styles.layer, lit]}>
        {layer(
          <>
            <Path d={WINDOWS} fill="#FDE68A" />
            <Path d={DIM_WINDOWS} fill="#FDE68A" opacity={0.5} />
          </>,
        )}
      </Animated.View>
      <View style={styles.layer}>
        {layer(
          <>
            <Ellipse
              cx={90}
              cy={125}
              rx={44}
              ry={12}
              fill="none"
              stroke="#FDA4AF"
              strokeOpacity={0.35}
              strokeDasharray={[3, 5]}
            />
            <G fill="#4B4761" stroke="#1B1730">
              <Circle cx={71} cy={125} r={4} />
              <Circle cx={80} cy={129} r={4} />
              <Circle cx={100} cy={129} r={4} />
              <Circle cx={109} cy={125} r={4} />
            </G>
            <G fill="#7C4320" stroke="#3A1A0C">
              <Rect x={74} y={120.5} width={32} height={5} rx={2.5} transform="rotate(14 90 123)" />
              <Rect x={74} y={120.5} width={32} height={5} rx={2.5} transform="rotate(-14 90 123)" />
            </G>
          </>,
        )}
      </View>
      <Animated.View style={[styles.layer, burning]}>
        {layer(
          <>
            <Defs>
              <LinearGradient id="gece-flame" x1="0" y1="1" x2="0" y2="0">
                <Stop offset="0" stopColor="#DC2626" />
                <Stop offset="0.5" stopColor="#F97316" />
                <Stop offset="1" stopColor="#FDE68A" />
              </LinearGradient>
            </Defs>
            <Path d={FLAME} fill="url(#gece-flame)" />
            <Path d={FLAME_CORE} fill="#FFF7DC" />
          </>,
        )}
      </Animated.View>
      {night || reduced ? null : SPARKS.map((spark) => <Spark key={spark.x} {...spark} k={k} />)}
    </View>
  );
});

/**
 * The rise is given as a percentage of the spark's own height, which makes it independent of the
 * village size. A rise of 24 is about -923 %, and with `k` at 0.5 the spark is 1.3 high and climbs
 * 12 points, half as far as at full size.
 */
const SPARK_SIZE = 2.6;

/** Returns the animation of a spark that rises by `rise` and fades out. */
const rising = (rise: number, duration: number) => [
  bakedAnimation(duration, (t) => ({
    opacity: 1 - outQuad(t),
    transform: [{ translateY: `${((-100 * rise) / SPARK_SIZE) * outQuad(t)}%` }],
  })),
  LOOP_FOREVER_STYLE,
];
/**
 * The flights are computed once when the module loads and shared by later sparks. Their different
 * durations keep the three from rising in step. `x` also serves as the React key, so it must be
 * different for each spark.
 */
const SPARKS = [
  { x: 84, color: '#FB923C', flight: rising(24, 1600) },
  { x: 92, color: '#FDE68A', flight: rising(28, 2100) },
  { x: 97, color: '#FB923C', flight: rising(22, 1300) },
];

/**
 * `x` is the left edge of the spark in drawing units, and each flight starts at y 98, near the tip
 * of the flame at 95. The flight style comes last and sets just opacity and transform, so it does
 * not disturb the position.
 */
function Spark({ x, color, flight, k }: (typeof SPARKS)[number] & { k: number }) {
  const size = SPARK_SIZE * k;
  const position = {
    left: x * k,
    top: 98 * k,
    width: size,
    height: size,
    borderRadius: size / 2,
    backgroundColor: color,
  };
  return <Animated.View style={[styles.spark, position, flight]} />;
}

/**
 * `sky` and `village` ignore touches, so the decoration does not take a press meant for a seat.
 * `layer` pins its views to the same corner, which the shared coordinates of the village rely on.
 */
const styles = StyleSheet.create({
  sky: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
  star: { position: 'absolute', width: 2, height: 2, borderRadius: 1, backgroundColor: '#FFFFFF' },
  stillStar: { opacity: 0.5 },
  veil: { backgroundColor: 'rgba(4,6,24,0.42)' },
  moon: { position: 'absolute', backgroundColor: '#FDF1E3', boxShadow: '0 0 26px rgba(253,164,175,0.55)' },
  village: { pointerEvents: 'none' },
  layer: { position: 'absolute', left: 0, top: 0 },
  spark: { position: 'absolute' },
});
