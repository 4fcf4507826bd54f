/*
 * Draws a waiting room with a night skyline, a turning radar and a sealed envelope, and shows the
 * player counts below. CasusScene puts the still background into one wide drawing and lays Radar,
 * Envelope and the count row over it, in that order. The paths for the skyline and the seal's rim
 * are built once when the module loads, since they don't depend on props. `overhang` widens only
 * the background; the radar, envelope and counts keep their fixed places.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Circle, Ellipse, Path, Text as SvgText } from 'react-native-svg';
import { DecorativeText } from '../../ui/FixedSizeText';
import { Spin } from '../../ui/loops';
import { dot } from '../gameGlyphs';
import { UsersIcon } from './lobbyIcons';
import { abs, round } from './lobbyLooks';
import { Pulse } from './lobbyMotion';
import { ROOM_SCENE_H, ROOM_SCENE_W, type RoomSceneProps, SceneText, WideRoomSceneSvg } from './sceneParts';
import { Glow } from './seatParts';

const PALE = '#A5B4FC';

/** Width and height of each roof along the lower edge. */
const ROOFS = [
  [14, 22],
  [12, 34],
  [16, 20],
  [10, 46],
  [18, 28],
  [22, 18],
  [12, 38],
  [16, 26],
  [44, 16],
  [12, 30],
  [18, 44],
  [14, 24],
  [24, 34],
  [12, 18],
  [16, 50],
  [20, 26],
  [14, 36],
  [22, 20],
  [12, 40],
  [38, 24],
];
/**
 * Builds one closed outline from left to right: for each roof, go to its height and then across,
 * so [14, 22] gives a vertical move to 22 above the lower edge and 14 to the right. The widths add
 * up to 366. The dome and spires have absolute coordinates that match certain roofs: the dome from
 * 122 to 162 stands on the roof of width 44, which runs from 120 to 164. A changed width in ROOFS
 * shifts all later roofs but not these shapes.
 */
const SKYLINE = [
  `M0 ${ROOM_SCENE_H}`,
  ...ROOFS.map(([width, height]) => `V${ROOM_SCENE_H - height}h${width}`),
  `V${ROOM_SCENE_H}Z`,
  // A dome and two spires.
  'M122 314a20 20 0 0 1 40 0ZM42 284l5-14 5 14ZM244 280l8-16 8 16Z',
].join('');

/**
 * The tip is at (0, 0), so translating the path puts the tip on the marked spot. The round head
 * has its centre 16 above it, which is why the white dots are drawn at 262 - 16 = 246 and 50 - 16
 * = 34.
 */
const PIN = 'M0 0C-7-8-9-12-9-16a9 9 0 0 1 18 0c0 4-2 8-9 16Z';

const TITLE = 'GİZLİ YER';

/** A spy's radar over the city, with the secret place in a sealed envelope. */
export const CasusScene = memo(function CasusScene({ filled, n, ready, overhang }: RoomSceneProps) {
  // The skyline is repeated one scene width to the left and right, so it continues into the
  // overhang. The pins and the ellipse move outwards instead: with an overhang of 20, the pins
  // stand at x = 4 and 362, and the ellipse's horizontal radius grows from 143 to 163. The white
  // dots repeat the pins' offsets and must change together with them.
  return (
    <>
      <WideRoomSceneSvg>
        {[-ROOM_SCENE_W, 0, ROOM_SCENE_W].map((x) => (
          <Path key={x} d={SKYLINE} transform={`translate(${x} 0)`} fill={PALE} opacity={0.13} />
        ))}
        {[62, 118].map((r) => (
          <Circle
            key={r}
            cx={183}
            cy={152}
            r={r}
            fill="none"
            stroke={PALE}
            strokeOpacity={0.24}
            strokeDasharray={[3, 6]}
          />
        ))}
        <Ellipse
          cx={183}
          cy={160}
          rx={143 + overhang}
          ry={100}
          fill="none"
          stroke={PALE}
          strokeOpacity={0.22}
          strokeDasharray={[4, 7]}
        />
        <Path d={PIN} transform={`translate(${24 - overhang} 262)`} fill="#F472B6" />
        <Path d={PIN} transform={`translate(${342 + overhang} 50)`} fill="#FBBF24" />
        <Path d={`${dot(24 - overhang, 246, 3.2)}${dot(342 + overhang, 34, 3.2)}`} fill="#FFFFFF" />
      </WideRoomSceneSvg>
      <Radar />
      <Envelope />
      <View accessible accessibilityLabel={`${filled} / ${n} oyuncu, ${ready} hazır`} style={styles.countRow}>
        <View style={styles.count}>
          <UsersIcon size={14} color={PALE} />
          <SceneText style={styles.filled}>
            {filled}
            <SceneText style={styles.of}>/{n}</SceneText>
          </SceneText>
          <View style={styles.between} />
          <SceneText style={styles.ready}>{ready} hazır</SceneText>
        </View>
      </View>
    </>
  );
});

/**
 * Slightly more than the outer dashed circle of 118, so the fan reaches over that line.
 */
const SWEEP_RADIUS = 120;
const WEDGE_COUNT = 7;
/**
 * Returns a point on the rim as "x y" for a path, with the angle measured clockwise from twelve
 * o'clock. 0 gives "120.00 0.00" and 90 gives "240.00 120.00". The circle's centre is at (120,
 * 120), so the points stay within Radar's drawing of 240 by 240.
 */
const rimPoint = (degrees: number) => {
  const radians = (degrees * Math.PI) / 180;
  return `${(SWEEP_RADIUS + SWEEP_RADIUS * Math.sin(radians)).toFixed(2)} ${(SWEEP_RADIUS - SWEEP_RADIUS * Math.cos(radians)).toFixed(2)}`;
};

/** A rotating fan that fades behind its leading edge, which starts at twelve o'clock. */
const Radar = () => (
  <Spin duration={5000} style={abs(183 - SWEEP_RADIUS, 152 - SWEEP_RADIUS)}>
    <Svg width={2 * SWEEP_RADIUS} height={2 * SWEEP_RADIUS}>
      {Array.from({ length: WEDGE_COUNT }, (_, index) => {
        // The seven wedges cover the 70 degrees before twelve o'clock: index 0 runs from -70 to
        // -60, index 6 from -10 to 0.
        const from = 10 * (index - WEDGE_COUNT);
        // Each wedge goes from the centre to the rim, along a clockwise arc and back. The opacity
        // rises from 0.3 / 7, about 0.04, at the tail to 0.3 at the leading edge.
        return (
          <Path
            key={from}
            d={`M${SWEEP_RADIUS} ${SWEEP_RADIUS}L${rimPoint(from)}A${SWEEP_RADIUS} ${SWEEP_RADIUS} 0 0 1 ${rimPoint(from + 10)}Z`}
            fill="#818CF8"
            fillOpacity={(0.3 * (index + 1)) / WEDGE_COUNT}
          />
        );
      })}
    </Svg>
  </Spin>
);

/** The scalloped rim of the seal, 40 units across. */
const SEAL = Array.from({ length: 12 }, (_, index) => {
  const radians = (index * Math.PI) / 6;
  // Twelve dots of radius 4 lie on a circle of radius 16, so the rim reaches 20 from the centre
  // and just fills the 40 units. Index 0 is at (20, 4), index 3 at (36, 20). Neighbours are about
  // 8.3 apart and don't quite touch; the filled circle of 16.5 in Envelope closes the middle.
  return dot(20 + 16 * Math.sin(radians), 20 - 16 * Math.cos(radians), 4);
}).join('');

/**
 * Painted from back to front: folds and flap, title, stamp, glow, seal. The glow and the seal
 * share the centre (64, 54), from 30 + 34 and 44 + 20 across, and 20 + 34 and 34 + 20 down, so the
 * pulse spreads evenly around the seal.
 */
const Envelope = () => (
  <View accessible accessibilityLabel="Gizli yer mühürlü, oyun başlayınca açılır" style={styles.envelope}>
    <Svg width={128} height={88} style={StyleSheet.absoluteFill}>
      <Path d="M2 84l48-38M126 84L78 46" stroke="#D9C9A3" strokeWidth={1.5} />
      <Path d="M3 5l54 46a11 11 0 0 0 14 0l54-46" fill="#FFFBEF" stroke="#D9C9A3" strokeWidth={1.5} />
    </Svg>
    <DecorativeText style={styles.title}>{TITLE}</DecorativeText>
    <View style={styles.stamp}>
      <Svg width={12} height={18}>
        <Path d="M6 0l3 5v2H3V5ZM3.5 8h5v8h-5ZM1.5 16h9v2h-9Z" fill="#EC4899" />
      </Svg>
    </View>
    <Pulse duration={2400} from={0} scaleFrom={0.9} scaleTo={1.05} style={abs(30, 20)}>
      <Glow size={68} color="#6366F1" />
    </Pulse>
    <Svg width={40} height={40} style={abs(44, 34)}>
      <Path d={SEAL} fill="#4338CA" />
      <Circle cx={20} cy={20} r={16.5} fill="#4F46E5" />
      <Circle cx={20} cy={20} r={12.5} fill="none" stroke="#A5B4FC" strokeOpacity={0.6} />
      <SvgText x={20} y={27} fontSize={20} fontFamily="sans-serif" fontWeight="900" fill="#FFFFFF" textAnchor="middle">
        ?
      </SvgText>
    </Svg>
  </View>
);

/**
 * The envelope's middle is 119 + 64 = 183 and 108 + 44 = 152, the same point as the radar's
 * centre, and its rotation turns everything inside it. The count row is a fixed strip of 200
 * centred on the same x, so the pill inside can grow with its numbers and stay in the middle.
 */
const styles = StyleSheet.create({
  envelope: {
    ...abs(119, 108, 128, 88),
    borderRadius: 9,
    backgroundColor: '#FBF3DF',
    boxShadow: '0 12px 22px rgba(5,3,26,0.6)',
    transform: [{ rotate: '-4deg' }],
  },
  title: {
    ...abs(0, 9, 128),
    color: '#4338CA',
    fontSize: 8.5,
    fontWeight: '900',
    letterSpacing: 2.2,
    textAlign: 'center',
  },
  stamp: {
    ...abs(102, 7, 20, 24),
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1.2,
    borderStyle: 'dashed',
    borderColor: '#EC4899',
    transform: [{ rotate: '8deg' }],
  },
  countRow: { ...abs(83, 208, 200), alignItems: 'center' },
  count: {
    height: 24,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 11,
    borderRadius: 12,
    borderWidth: 1,
    borderColor: 'rgba(165,180,252,0.4)',
    backgroundColor: 'rgba(10,8,36,0.72)',
  },
  filled: { color: '#FFFFFF', fontSize: 14, fontWeight: '900' },
  of: { color: PALE, fontSize: 11 },
  between: { ...round(3), backgroundColor: PALE },
  ready: { color: '#A7F3D0', fontSize: 10.5, fontWeight: '800' },
});
