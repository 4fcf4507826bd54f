/*
 * Draws the waiting-room picture of a drawing board and fills in how many players are seated and
 * ready. The room props set the numbers and the width: `overhang` widens the dashed oval and
 * pushes the doodles outwards, while the board keeps its place. Siblings paint in source order, so
 * the scribbles lie at the back, then come the board, the shelf and the crayons. The wavy line and
 * the pencil run on their own loops of equal length, so their movement does not depend on new
 * props.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { interpolate, useAnimatedProps, useAnimatedStyle } from 'react-native-reanimated';
import Svg, { Ellipse, G, Path, Rect } from 'react-native-svg';
import { useLoop } from '../../ui/loops';
import { dot } from '../gameGlyphs';
import { abs, NAVY, round } from './lobbyLooks';
import { DotGrid, type RoomSceneProps, SceneText, WideRoomSceneSvg } from './sceneParts';

/**
 * The board and its dot grid repeat this colour as `rgba(13,148,136,…)` to give it an alpha, so a
 * change here has to be made there too.
 */
const TEAL = '#0D9488';
/**
 * Drawn around 0,0, as is `SUN`, so that a `translate` places the shape and a `scale` resizes it
 * on the spot. Both serve as a doodle and again on the board.
 */
const CLOUD = 'M-12 7a6 6 0 0 1 1-12 8 8 0 0 1 15-2 7 7 0 0 1 8 7 4 4 0 0 1-1 7Z';
/**
 * The diagonal rays match the straight ones: 6.4 on both axes is about 9 from the centre, and 2.8
 * more on both axes ends at about 13.
 */
const SUN = `${dot(0, 0, 5)}M0-9v-4M0 9v4M-9 0h-4M9 0h4M6.4-6.4l2.8-2.8M-6.4-6.4l-2.8-2.8M6.4 6.4l2.8 2.8M-6.4 6.4l-2.8 2.8`;

/** Scribbles near the walls, clear of the seats at every table size. */
const DOODLES = [
  { x: 24, y: 30, color: '#F59E0B', d: 'M0-11l3.2 7 7.8.8-5.8 5.2 1.7 7.6L0 5.8l-6.9 3.8 1.7-7.6L-11-3.2l7.8-.8Z' },
  { x: 22, y: 112, color: '#8B5CF6', d: 'M0 0a3 3 0 0 1 6 0 6 6 0 0 1-12 0 9 9 0 0 1 18 0 11 11 0 0 1-8 11' },
  { x: 347, y: 112, color: '#38BDF8', d: CLOUD },
  { x: 342, y: 30, color: '#F97316', d: SUN },
  { x: 22, y: 304, color: '#EC4899', d: 'M-12 4l6-9 5 9 6-9 6 9' },
  { x: 348, y: 308, color: '#EF4444', d: 'M0 9C-8 3-11-1-11-5a5.5 5.5 0 0 1 11-1 5.5 5.5 0 0 1 11 1c0 4-3 8-11 14Z' },
];

/**
 * The first entry gets the `chosen` border. The colours double as React keys, here and in
 * `DOODLES` and `CRAYONS`, so a colour may appear just once within each list.
 */
const SWATCHES = [NAVY, '#EF4444', '#FACC15', '#3B82F6', '#22C55E'];
/**
 * The drawings are 40 wide and start 44 apart, which leaves a gap of 4. They are placed at y 221
 * and the body ends 9 lower, at 230, exactly where the shelf begins.
 */
const CRAYONS = [
  { x: 106, color: '#EF4444', turn: -4 },
  { x: 150, color: '#FACC15', turn: 0 },
  { x: 194, color: '#3B82F6', turn: 5 },
];

/** A drawing board waiting for its first word. */
export const CizScene = memo(function CizScene({ filled, n, ready, overhang }: RoomSceneProps) {
  // Doodles left of the centre line at 183 move left by `overhang` and the others move right. With
  // an overhang of 40, x 24 becomes -16 and x 347 becomes 387.
  return (
    <>
      <WideRoomSceneSvg>
        <Ellipse
          cx={183}
          cy={160}
          rx={148 + overhang}
          ry={106}
          fill="none"
          stroke={TEAL}
          strokeOpacity={0.25}
          strokeDasharray={[4, 7]}
        />
        {DOODLES.map(({ x, y, color, d }) => (
          <Path
            key={color}
            d={d}
            transform={`translate(${x < 183 ? x - overhang : x + overhang} ${y})`}
            fill="none"
            stroke={color}
            strokeOpacity={0.75}
            strokeWidth={2.2}
            strokeLinecap="round"
            strokeLinejoin="round"
          />
        ))}
      </WideRoomSceneSvg>
      <View
        accessible
        accessibilityLabel={`Çizim tahtası: oyuncular bekleniyor, ${filled} / ${n}`}
        style={styles.board}
      >
        <View style={styles.paper}>
          <DotGrid gap={14} r={0.9} color="rgba(13,148,136,0.18)" />
        </View>
        <Svg width={70} height={36} style={abs(138, 8)}>
          <G fill="none" strokeWidth={2} strokeLinecap="round" strokeLinejoin="round">
            <Path d={CLOUD} transform="translate(20 18) scale(0.85)" stroke="#7DD3FC" />
            <Path d={SUN} transform="translate(52 16) scale(0.8)" stroke="#FBBF24" />
          </G>
        </Svg>
        <SceneText style={styles.word}>Bekleniyor…</SceneText>
        <DrawLine />
        <View style={styles.palette}>
          {SWATCHES.map((color, index) => (
            <View key={color} style={[styles.swatch, index === 0 && styles.chosen]}>
              <View style={[round(10), { backgroundColor: color }]} />
            </View>
          ))}
        </View>
        <View style={styles.note}>
          <View style={styles.tape} />
          <SceneText style={styles.filled}>
            {filled}
            <SceneText style={styles.of}>/{n}</SceneText>
          </SceneText>
          <SceneText style={styles.ready}>{ready} hazır</SceneText>
        </View>
        <Pencil />
      </View>
      <View style={styles.shelf} />
      {CRAYONS.map(({ x, color, turn }) => (
        <Svg key={color} width={40} height={10} style={[abs(x, 221), { transform: [{ rotate: `${turn}deg` }] }]}>
          <Path d="M0 5L8 1.5v7Z" fill={color} />
          <Rect x={8} y={1} width={31} height={8} rx={1.5} fill={color} />
          <Path d="M14 1v8M33 1v8" stroke="#FFFFFF" strokeOpacity={0.6} strokeWidth={1.5} />
        </Svg>
      ))}
    </>
  );
});

/**
 * Created once at module level. Inside a component, each render would make a new component type,
 * and React would remount the path.
 */
const AnimatedPath = Animated.createAnimatedComponent(Path);
/**
 * Length of the dash that draws the line. It is slightly longer than the line, so that the line is fully hidden at the
 * start.
 */
const LINE_DASH = 136;
/**
 * `DrawLine` and `Pencil` share this period. With two different values the pencil would drift out
 * of step with the line.
 */
const DRAW_MS = 2600;

/** A wavy line that draws itself and then stays for a moment. */
function DrawLine() {
  // From 0.55 up to 1 the dash offset is 0, so a value of 1 stands for the finished line, whereas
  // 0 would leave it hidden.
  const value = useLoop(DRAW_MS, { still: 1 });
  // Dash and gap are both 136 long. An offset of 136 puts the gap over the whole line, 68 uncovers
  // the first half of the dash, and 0 shows everything. The last 45% of the loop holds the
  // finished line.
  const drawn = useAnimatedProps(() => ({
    strokeDashoffset: interpolate(value.value, [0, 0.55, 1], [LINE_DASH, 0, 0]),
  }));
  return (
    <Svg width={126} height={20} style={abs(14, 54)}>
      <AnimatedPath
        d="M3 10q10-7 20 0t20 0 20 0 20 0 20 0 20 0"
        fill="none"
        stroke={TEAL}
        strokeWidth={3.5}
        strokeLinecap="round"
        strokeDasharray={[LINE_DASH, LINE_DASH]}
        animatedProps={drawn}
      />
    </Svg>
  );
}

/**
 * Each output list in `Pencil` needs one value per step. They begin and end with 0, so the restart
 * of the loop causes no jump.
 */
const STROKE_STEPS = [0, 0.3, 0.6, 1];

function Pencil() {
  const value = useLoop(DRAW_MS);
  // Between two steps the values are interpolated: at 0.15 the pencil is 3.5 to the left, 1 down
  // and turned by -1.5 degrees.
  const drawing = useAnimatedStyle(() => ({
    transform: [
      { translateX: interpolate(value.value, STROKE_STEPS, [0, -7, -13, 0]) },
      { translateY: interpolate(value.value, STROKE_STEPS, [0, 2, -1, 0]) },
      { rotate: `${interpolate(value.value, STROKE_STEPS, [0, -3, 2, 0])}deg` },
    ],
  }));
  // The fixed tilt of -40 degrees sits on the inner `Svg`, because a later `transform` style
  // replaces an earlier one instead of adding to it. On the same view, the animated transform
  // would discard the tilt.
  return (
    <Animated.View style={[styles.pencil, drawing]}>
      <Svg width={64} height={14} style={styles.pencilTurn}>
        <Path d="M0 7L13 1.5v11Z" fill="#F3D9B1" />
        <Path d="M0 7l5-2.1v4.2Z" fill={NAVY} />
        <Rect x={13} y={1.5} width={36} height={11} fill="#FACC15" />
        <Path d="M13 5.2h36M13 8.9h36" stroke="#CA8A04" strokeOpacity={0.6} />
        <Rect x={49} y={1.5} width={5} height={11} fill="#94A3B8" />
        <Rect x={54} y={1.5} width={9} height={11} rx={3} fill="#F9A8D4" />
      </Svg>
    </Animated.View>
  );
}

/**
 * Positions inside the board count from the board's corner, but the shelf and crayons are placed
 * in the scene. The board spans 74 to 292 and the shelf 96 to 270, so both are centred on 183. The
 * shelf starts at 230 and covers the lowest 4 units of the board, which ends at 234.
 */
const styles = StyleSheet.create({
  board: {
    ...abs(74, 100, 218, 134),
    borderRadius: 16,
    backgroundColor: 'rgba(13,148,136,0.28)',
    boxShadow: '0 8px 16px rgba(15,118,110,0.18)',
  },
  paper: {
    position: 'absolute',
    top: 5,
    right: 5,
    bottom: 5,
    left: 5,
    overflow: 'hidden',
    borderRadius: 11,
    backgroundColor: '#FFFFFF',
  },
  word: {
    ...abs(16, 20),
    color: NAVY,
    fontSize: 18,
    lineHeight: 24,
    fontWeight: '900',
    fontStyle: 'italic',
    transform: [{ rotate: '-3deg' }],
  },
  palette: { ...abs(14, 96), flexDirection: 'row', gap: 3 },
  swatch: { ...round(16), alignItems: 'center', justifyContent: 'center' },
  chosen: { borderWidth: 2, borderColor: '#2DD4BF' },
  note: {
    ...abs(152, 70, 54, 46),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 3,
    backgroundColor: '#FEF08A',
    boxShadow: '0 4px 8px rgba(113,63,18,0.25)',
    transform: [{ rotate: '6deg' }],
  },
  tape: { ...abs(15, -5, 24, 9), backgroundColor: 'rgba(45,212,191,0.5)' },
  filled: { color: NAVY, fontSize: 20, lineHeight: 23, fontWeight: '900' },
  of: { color: '#64748B', fontSize: 12, fontWeight: '800' },
  ready: { color: '#047857', fontSize: 9, lineHeight: 11, fontWeight: '900' },
  pencil: abs(148, 43, 64, 14),
  pencilTurn: { transform: [{ rotate: '-40deg' }] },
  shelf: {
    ...abs(96, 230, 174, 7),
    borderRadius: 3.5,
    backgroundColor: TEAL,
    boxShadow: '0 3px 5px rgba(15,118,110,0.3)',
  },
});
