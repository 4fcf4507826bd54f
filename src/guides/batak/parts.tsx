/*
 * Supplies the shared pieces of the guide's scenes: background, cards, table with its seats,
 * labels, icons and a pop animation. The pieces place themselves in scene coordinates, on a stage
 * treated as 358 wide with its middle at x = 179, so scenes can line up their own cards with the
 * seats and the table. The seat names are taken from the sample names once, and both the seats and
 * the scenes use those constants, which is how highlighting a player by name finds the right seat.
 * `kfPopFrom` expects its percentages in rising order; with a start of 0 or an end of 100 it
 * leaves out the second key, which would repeat the first.
 */
import type { ReactNode } from 'react';
import { Image, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Svg, { Path, Rect } from 'react-native-svg';
import { SuitGlyph } from '../../games/cards/suits';
import { DecorativeText } from '../../ui/FixedSizeText';
import { type Keyframes, keyframes, keyframesFromRows } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { Face, SAMPLE_PLAYER_NAMES } from '../kit/Face';
import { type CardCode, PlayingCard } from '../kit/playingCards';
import { at, bg, center, circle, fill, getHeavyTextStyle, rowStyle } from '../kit/sceneStyles';

/**
 * The bundler resolves this path at build time, so it has to stay a literal string.
 */
const LOGO = require('../../assets/brand/logo.webp');

/** The player's opponents. The one at the top wins the bidding, the one on the right a trick. */
export const [RIGHT_OPPONENT_NAME, LEFT_OPPONENT_NAME, TOP_OPPONENT_NAME] = SAMPLE_PLAYER_NAMES;

/**
 * Both gradients run from light at the top to dark at the bottom, which lets tags and badges look
 * lit from above.
 */
export const GOLD_GRAD = 'linear-gradient(180deg, #FDE68A 0%, #F5C542 100%)';
export const VIOLET_GRAD = 'linear-gradient(180deg, #8B5CF6 0%, #5B21B6 100%)';

/** Path of a spade in a square of 24 units. */
export const SPADE =
  'M12 2.5C13.2 5.8 20.3 9.2 20.3 14C20.3 16.6 18.3 18.2 16.1 18.2C14.7 18.2 13.5 17.6 12.8 16.7C12.9 18.9 13.8 20.6 15.5 21.5H8.5C10.2 20.6 11.1 18.9 11.2 16.7C10.5 17.6 9.3 18.2 7.9 18.2C5.7 18.2 3.7 16.6 3.7 14C3.7 9.2 10.8 5.8 12 2.5Z';

// ---- Background of all steps

const kfBreath = keyframes({ '0%, 100%': { opacity: 0.7 }, '50%': { opacity: 1 } });

/**
 * Three layers from back to front: the base gradient, a violet light at the top that pulses
 * between 0.7 and full opacity, and a vignette that darkens the edges from 60% outwards. Only the
 * light is animated.
 */
export const BatakStage = () => (
  <View style={[fill, bg('linear-gradient(180deg, #3B1D6E 0%, #26124A 100%)')]}>
    <A
      kf={kfBreath}
      dur={4000}
      style={[fill, bg('radial-gradient(70% 60% at 50% 0%, rgba(139, 92, 246, 0.6) 0%, rgba(139, 92, 246, 0) 100%)')]}
    />
    <View
      style={[
        fill,
        styles.rim,
        bg('radial-gradient(80% 80% at 50% 50%, rgba(12, 4, 30, 0) 60%, rgba(12, 4, 30, 0.45) 100%)'),
      ]}
    />
  </View>
);

// ---- Cards

interface BatakBackProps {
  /**
   * Width of the card; every other measure of the back follows from it.
   */
  w: number;
  style?: StyleProp<ViewStyle>;
  shadow?: string;
}

/**
 * The first gradient listed is painted on top, so the violet light lies over the dark base.
 */
const BACK =
  'radial-gradient(circle at 50% 42%, rgba(124, 58, 237, 0.5) 0%, rgba(124, 58, 237, 0) 62%), linear-gradient(145deg, #1B2A4A 0%, #121C33 100%)';

/**
 * Measures are given for a card 100 wide and scaled by `s`. With `w` = 50, `s` is 0.5: the card is
 * 72 high with a corner radius of 6, a border of 1.5 and a logo of 32. The inner frame would get a
 * line of 0.5, so the lower limit raises it to 0.6 to keep it visible on small cards. `style`
 * comes last and can override the rest.
 */
export function BatakBack({ w, style, shadow }: BatakBackProps) {
  const s = w / 100;
  const frame = { margin: 4 * s, borderRadius: 6 * s, borderWidth: Math.max(0.6, s) };
  return (
    <View
      style={[
        { width: w, height: 1.44 * w, borderRadius: 12 * s, borderWidth: 3 * s, boxShadow: shadow },
        styles.back,
        bg(BACK),
        style,
      ]}
    >
      <View style={[fill, styles.backFrame, frame]} />
      <Image source={LOGO} resizeMode="contain" style={{ width: 64 * s, height: 64 * s }} />
    </View>
  );
}

/**
 * What the scenes may set on a card; apart from the two defaults in `BCard`, the values go on to
 * `PlayingCard` as they are.
 */
interface BCardProps {
  card: CardCode;
  w?: number;
  ring?: string;
  shadow?: string;
  dim?: number;
}

/**
 * Gives cards the width of 50 that the table scenes are laid out for. The rest object holds
 * `card`, `ring` and `dim`, but never `w` or `shadow`, so spreading it last cannot undo the
 * defaults.
 */
export const BCard = ({ w = 50, shadow = '0 8px 14px rgba(10, 4, 24, 0.55)', ...card }: BCardProps) => (
  <PlayingCard w={w} shadow={shadow} {...card} />
);

/** Colour of the border around a trump. */
export const TRUMP_BORDER_COLOR = '#A78BFA';

// ---- The table

export const TableOval = () => <View style={[at(64, 55), circle(230), styles.oval, bg(FELT)]} />;
/**
 * Declared after `TableOval`, which works because the component reads it while rendering, when the
 * module has finished loading.
 */
const FELT = 'radial-gradient(closest-side, rgba(139, 92, 246, 0.42) 0%, rgba(91, 33, 182, 0.42) 100%)';

/**
 * `x` and `y` place the face, `label` and `w` the box of the name below it. Both must share a
 * middle: for the top seat 159 + 20 and 144 + 35 are both 179. The names also serve as React keys
 * in `Players`, so they have to differ.
 */
const SEATS = [
  { name: TOP_OPPONENT_NAME, x: 159, y: 16, label: 144, w: 70 },
  { name: LEFT_OPPONENT_NAME, x: 14, y: 150, label: 0, w: 68 },
  { name: RIGHT_OPPONENT_NAME, x: 304, y: 150, label: 290, w: 68 },
  { name: 'Sen', x: 159, y: 262, label: 144, w: 70 },
];

/**
 * `Players` picks `mine` for the seat called "Sen" before it looks at `hl`, so highlighting that
 * name changes nothing.
 */
const RINGS = {
  mine: [bg('linear-gradient(160deg, #FDE68A 0%, #D99A1B 100%)'), { boxShadow: '0 0 12px rgba(245, 197, 66, 0.7)' }],
  lit: [bg('linear-gradient(160deg, #C4B5FD 0%, #7C3AED 100%)'), { boxShadow: '0 0 14px rgba(139, 92, 246, 0.9)' }],
  plain: [{ backgroundColor: 'rgba(221, 214, 254, 0.4)' }],
};

/** The four players. The one with the name `hl` is highlighted. */
export const Players = ({ hl }: { hl?: string }) =>
  SEATS.map(({ name, x, y, label, w }) => (
    <View key={name} style={fill}>
      <View style={[at(x, y), circle(40), center, RINGS[name === 'Sen' ? 'mine' : name === hl ? 'lit' : 'plain']]}>
        <Face name={name} size={36} />
      </View>
      <View style={[at(label, y + 42, w), center]}>
        <DecorativeText style={getHeavyTextStyle(10, 13, name === 'Sen' ? '#FDE68A' : '#DDD6FE')}>
          {name}
        </DecorativeText>
      </View>
    </View>
  ));

/**
 * The suit is fixed to spades, so a scene showing this tag has to use spades as its trump cards.
 */
export const KozTag = () => (
  <View style={[at(280, 14, null, 24), styles.koz, bg(VIOLET_GRAD)]}>
    <DecorativeText style={getHeavyTextStyle(11, 14, '#FDE68A', 0.8)}>KOZ</DecorativeText>
    <SuitGlyph suit="S" size={13} color="#FFFFFF" />
  </View>
);

/**
 * Placement and content of a pill; `style` is applied after the basic look and can replace its
 * height and colours.
 */
interface PillProps {
  /**
   * Only a missing value centres the pill. Zero counts as a position and puts it at the left edge.
   */
  x?: number;
  y: number;
  /**
   * Has an effect only together with `x`; a centred pill ignores it.
   */
  w?: number;
  children: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/** A pill at a position in the scene. Without `x`, it is centred horizontally. */
export const Pill = ({ x, y, w, children, style }: PillProps) =>
  x === undefined ? (
    <View style={[at(0, y, 358), center]}>
      <View style={[styles.pill, style]}>{children}</View>
    </View>
  ) : (
    <View style={[at(x, y, w), styles.pill, center, style]}>{children}</View>
  );

// ---- Animations

/** Keyframes of a piece that appears, grows slightly too large, shrinks to its final size, and later disappears. */
export const kfPopFrom = (
  from: number,
  [small, large]: readonly [number, number],
  [peak, rest]: readonly [number, number],
  [until, gone]: readonly [number, number],
  last = 1,
): Keyframes =>
  keyframesFromRows({
    [from > 0 ? `0%, ${from}%` : '0%']: [0, 0, 0, 0, small],
    [`${peak}%`]: [1, 0, 0, 0, large],
    [`${rest}%, ${until}%`]: [1],
    [gone < 100 ? `${gone}%, 100%` : '100%']: [0, 0, 0, 0, last],
  });

// ---- Icons

interface GavelIconProps {
  /**
   * Scales the whole icon, since the drawing keeps its own square of 24 units.
   */
  size?: number;
  color?: string;
  /**
   * Fills the head with a second colour, outlined in `color`, and makes the handle and the base
   * line thinner. Without it, the head is solid `color` and has no outline.
   */
  fillC?: string;
}

/**
 * The head is drawn as a level rectangle and turned by -45 degrees around a point near its middle.
 * It comes after the handle, so it covers the handle's upper end.
 */
export const GavelIcon = ({ size = 12, color = '#F5C542', fillC }: GavelIconProps) => (
  <Svg width={size} height={size} viewBox="0 0 24 24" fill="none" stroke={color} strokeLinecap="round">
    <Path d="M12 12L4 20" strokeWidth={fillC ? 2.6 : 3} />
    <Rect
      x={8.5}
      y={5.5}
      width={12}
      height={6.5}
      rx={1.6}
      transform="rotate(-45 14.5 8.7)"
      fill={fillC ?? color}
      stroke={fillC ? color : 'none'}
      strokeWidth={2}
      strokeLinejoin="round"
    />
    <Path d="M14 21H21" strokeWidth={fillC ? 2.2 : 2.6} />
  </Svg>
);

/** A mark on the upper right corner of a card. */
export const Mark = ({ ok = false }: { ok?: boolean }) => (
  <View style={[at(38, -12), circle(28), center, styles.mark, { backgroundColor: ok ? '#22C55E' : '#EF4444' }]}>
    <Svg width={14} height={14} viewBox="0 0 24 24" fill="none" stroke="#FFFFFF" strokeWidth={5} strokeLinecap="round">
      <Path d={ok ? 'M4 13L10 19L20 6' : 'M5 5L19 19M19 5L5 19'} strokeLinejoin="round" />
    </Svg>
  </View>
);

/**
 * The oval is a circle of 230 squeezed to a height of 172. Scaling works from the middle, so it
 * stays centred on (179, 170), level with the side seats at 150 + 20, and covers y from 84 to 256.
 * `back` clips its content to the rounded corners.
 */
const styles = StyleSheet.create({
  rim: { borderRadius: 28, boxShadow: 'inset 0 1px 0 rgba(255, 255, 255, 0.12)' },
  back: { ...center, overflow: 'hidden', borderColor: '#FFFDF7' },
  backFrame: { borderColor: 'rgba(245, 197, 66, 0.7)' },
  oval: {
    borderWidth: 1,
    borderColor: 'rgba(196, 181, 253, 0.5)',
    transform: [{ scaleY: 172 / 230 }],
  },
  koz: {
    ...rowStyle,
    gap: 5,
    paddingHorizontal: 9,
    borderRadius: 12,
    borderWidth: 1,
    borderColor: '#F5C542',
    boxShadow: '0 0 12px rgba(139, 92, 246, 0.8)',
  },
  pill: {
    ...rowStyle,
    height: 22,
    gap: 5,
    paddingHorizontal: 10,
    borderRadius: 13,
    borderWidth: 1,
    borderColor: 'rgba(196, 181, 253, 0.4)',
    backgroundColor: 'rgba(20, 8, 44, 0.72)',
  },
  mark: { borderWidth: 2, borderColor: '#FFFFFF' },
});
