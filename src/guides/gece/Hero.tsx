/*
 * Paints a still village picture of 390 by 176 as one SVG, then lays bats and small glinting dots
 * over it as ordinary views. The tables and path helpers above the component hold the geometry,
 * all in the same pixel coordinates with y growing downwards. Within the SVG later shapes cover
 * earlier ones, so the order runs from sky through moon, hills and mist to houses, windows and
 * ground.
 */
import { useId } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, {
  Circle,
  Defs,
  G,
  Path,
  RadialGradient,
  Rect,
  Stop,
  LinearGradient as SvgGradient,
} from 'react-native-svg';
import { BatIcon } from '../../games/gece/RoleArt';
import { keyframes, kfTwinkle } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { at, circle } from '../kit/sceneStyles';

/**
 * Begins and ends at the same opacity, so a repeat joins up without a jump.
 */
const kfBlink = keyframes({ '0%, 100%': { opacity: 0.9 }, '50%': { opacity: 0.3 } });

/**
 * Each row is centre x, centre y, radius and opacity. The x value doubles as the React key, so no
 * two rows may share it. The two gold blinking dots sit on the rows at 92, 18 and 214, 52: 90.8 +
 * 2.4 / 2 = 92. Move them together.
 */
const DUST = [
  [24, 30, 0.9, 0.6],
  [58, 62, 0.7, 0.4],
  [92, 18, 1, 0.8],
  [128, 48, 0.8, 0.5],
  [150, 20, 0.7, 0.6],
  [176, 74, 0.9, 0.4],
  [206, 96, 0.7, 0.5],
  [214, 52, 1, 0.8],
  [240, 84, 0.8, 0.4],
  [352, 24, 0.9, 0.7],
  [372, 70, 0.7, 0.5],
];

/**
 * Outlines a gabled wall standing on y 176. The ridge must be a smaller number than the eaves to
 * point upwards: house(10, 42, 146, 124) rises at x 10 to 146, peaks at 31, 124 and comes down at
 * x 52.
 */
const house = (x: number, w: number, eaves: number, ridge: number) =>
  `M${x} 176V${eaves}L${x + w / 2} ${ridge}L${x + w} ${eaves}V176Z`;
/**
 * A triangle 12 wide on the same ground line; conifer(54, 140) has its tip at x 60.
 */
const conifer = (x: number, tip: number) => `M${x} 176L${x + 6} ${tip}L${x + 12} 176Z`;
/**
 * The pieces can be joined without separators because each starts with an absolute M and closes
 * with Z. One path means one fill for the whole row. The chimney at x 40 to 47 ends at y 142,
 * inside the first house, so no gap shows on the sloping roof.
 */
const SKYLINE = [
  conifer(-2, 138),
  house(10, 42, 146, 124),
  'M40 142V113H47V142Z',
  conifer(54, 140),
  house(66, 36, 152, 134),
  'M106 176V98L118 80L130 98V176ZM117.4 82V70H118.6V82Z',
  house(134, 48, 142, 116),
  conifer(184, 136),
  house(198, 38, 154, 138),
  conifer(238, 144),
  house(250, 50, 144, 120),
  conifer(302, 138),
  house(316, 36, 156, 142),
  house(348, 44, 146, 126),
].join('');

/** Windows. The first eight are lit and have a glow around them. */
const WINDOWS = [
  [24, 152, 5, 6],
  [36, 152, 5, 6],
  [146, 148, 6, 7],
  [164, 148, 6, 7],
  [264, 150, 6, 7],
  [282, 150, 6, 7],
  [360, 152, 5, 6],
  [212, 159, 5, 6],
  [78, 158, 4, 5],
  [90, 158, 4, 5],
  [326, 161, 4, 5],
  [374, 152, 5, 6],
];

/** The village at dusk, under a large moon. */
export function GeceHero() {
  // SVG ids are shared across a web page, so each instance needs its own prefix for its gradients.
  // useId can return punctuation such as colons, which would upset the url(#...) references, hence
  // the strip to word characters.
  const id = useId().replace(/\W/g, '');
  // A lit window gets a glow 2 wider on each side: the one at 24, 152 of 5 by 6 has a glow at 22,
  // 150 of 9 by 10. Being lit depends on position in WINDOWS (i < 8), so inserting a row early
  // shifts the split.
  return (
    <View style={styles.hero}>
      <Svg width={390} height={176}>
        <Defs>
          <SvgGradient id={`${id}sky`} x1="0" y1="0" x2="0" y2="1">
            <Stop offset={0} stopColor="#FFF5F6" />
            <Stop offset={0.55} stopColor="#FFE1E7" />
            <Stop offset={1} stopColor="#FBB6C4" />
          </SvgGradient>
          <RadialGradient id={`${id}moon`} cx="36%" cy="30%" r="75%">
            <Stop offset={0} stopColor="#FFF8F0" />
            <Stop offset={0.6} stopColor="#FDE2E4" />
            <Stop offset={1} stopColor="#F9A8B4" />
          </RadialGradient>
          <RadialGradient id={`${id}light`}>
            <Stop offset={0} stopColor="#FFFFFF" stopOpacity={0.85} />
            <Stop offset={1} stopColor="#FFFFFF" stopOpacity={0} />
          </RadialGradient>
          <RadialGradient id={`${id}mist`} cx="50%" cy="100%" r="80%">
            <Stop offset={0} stopColor="#BE123C" stopOpacity={0.32} />
            <Stop offset={1} stopColor="#BE123C" stopOpacity={0} />
          </RadialGradient>
        </Defs>
        <Rect width={390} height={176} fill={`url(#${id}sky)`} />
        {DUST.map(([cx, cy, r, opacity]) => (
          <Circle key={cx} cx={cx} cy={cy} r={r} fill="#F5B83D" fillOpacity={opacity} />
        ))}
        <Circle cx={292} cy={64} r={80} fill={`url(#${id}light)`} />
        <Circle cx={292} cy={64} r={32} fill={`url(#${id}moon)`} />
        <G fill="#F4B6C0">
          <Circle cx={281} cy={56} r={5} fillOpacity={0.45} />
          <Circle cx={301} cy={75} r={7} fillOpacity={0.32} />
          <Circle cx={304} cy={52} r={3} fillOpacity={0.4} />
        </G>
        <Path d="M0 146C60 130 120 142 190 134S320 132 390 126V176H0Z" fill="#F7A1B5" />
        <Rect y={96} width={390} height={80} fill={`url(#${id}mist)`} />
        <Path d={SKYLINE} fill="#881337" />
        {WINDOWS.map(([x, y, w, h], i) => (
          <G key={`${x}`}>
            {i < 8 ? (
              <Rect x={x - 2} y={y - 2} width={w + 4} height={h + 4} rx={2} fill="#FCD34D" fillOpacity={0.45} />
            ) : null}
            <Rect x={x} y={y} width={w} height={h} fill="#FDE68A" fillOpacity={i < 8 ? 1 : 0.35} />
          </G>
        ))}
        <Circle cx={118} cy={110} r={3.4} fill="#FDE68A" />
        <Rect x={155} y={160} width={6} height={16} fill="#FDE68A" fillOpacity={0.55} />
        <Rect y={170} width={390} height={6} fill="#6B0F2A" />
      </Svg>
      <View style={at(222, 40)}>
        <BatIcon width={26.4} color="#881337" />
      </View>
      <View style={at(330, 98)}>
        <BatIcon width={18} color="#881337" />
      </View>
      <View style={at(250, 22)}>
        <BatIcon width={13.2} color="#881337" />
      </View>
      <A kf={kfBlink} dur={3000} still={false} style={[at(90.8, 16.8), circle(2.4), styles.gold]} />
      <A kf={kfBlink} dur={4000} still={false} style={[at(212.9, 50.9), circle(2.2), styles.gold]} />
      <A kf={kfTwinkle} dur={3600} delay={-900} still={false} style={[at(186, 30), circle(2), styles.white]} />
    </View>
  );
}

/**
 * The size repeats the SVG's, since the bats and dots are placed in the drawing's coordinates.
 */
const styles = StyleSheet.create({
  hero: { width: 390, height: 176 },
  gold: { backgroundColor: '#F5B83D' },
  white: { backgroundColor: '#FFFFFF' },
});
