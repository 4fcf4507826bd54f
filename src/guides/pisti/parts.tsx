/*
 * Supplies the drawing parts from which the Pişti guide scenes are built: card backs, score rows,
 * tags, tap and hit effects, stars and a trophy. The parts hold no state and place themselves by
 * absolute coordinates, so a scene is simply a stack of them in paint order. Movement comes from
 * keyframe sets built once at module load and handed to the layer component A with a duration.
 * Effects that belong to a throw share LOOP_MS, which keeps their percentages in step with the
 * card keyframes in scenes.tsx.
 */
import { useId } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import Svg, { Defs, Path, RadialGradient, Rect, Stop, LinearGradient as SvgGradient } from 'react-native-svg';
import { SuitGlyph, suitColor } from '../../games/cards/suits';
import { DecorativeText } from '../../ui/FixedSizeText';
import { keyframes, keyframesFromRows, kfTwinkle } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { Face, SAMPLE_PLAYER_NAMES } from '../kit/Face';
import { type CardCode, cardOf, PlayingCard } from '../kit/playingCards';
import { at, bg, center, circle, fill, getHeavyTextStyle, rowStyle, tiltStyle } from '../kit/sceneStyles';

/**
 * Metro resolves this require while bundling, so the path has to stay a plain string literal.
 */
const LOGO = require('../../assets/brand/logo.webp');

/** The opponent in this guide. */
export const [RIVAL_NAME] = SAMPLE_PLAYER_NAMES;
/**
 * Common loop length for the throw scenes. One percent is 36 ms, so the tap peak at 5% comes after
 * 180 ms; a layer with another duration would drift away from the card it belongs to.
 */
export const LOOP_MS = 3600;
/** Position of the pile in the middle of the table. */
export const PILE_POSITION_STYLE = at(150, 100, 58, 82);

export const GREEN_GRAD = 'linear-gradient(180deg, #34D399 0%, #059669 100%)';
export const GOLD_GRAD = 'linear-gradient(135deg, #F5C542 0%, #F5A524 100%)';

/**
 * The first gradient in the list is painted on top. The opaque green has to stay last, or it would
 * cover the dark rim and the light from above.
 */
const GROUND = [
  'radial-gradient(90% 80% at 50% 45%, rgba(0, 20, 12, 0) 60%, rgba(0, 20, 12, 0.45) 100%)',
  'radial-gradient(80% 62% at 50% 0%, rgba(52, 211, 153, 0.45) 0%, rgba(16, 185, 129, 0.12) 55%, rgba(16, 185, 129, 0) 100%)',
  'linear-gradient(180deg, #0E6B4A 0%, #0A4D36 100%)',
].join(', ');

export const PistiStage = () => <View style={[fill, bg(GROUND)]} />;

// ---- Cards

interface BackProps {
  w: number;
  h: number;
  /**
   * Side of the square logo; 0 leaves the image out.
   */
  logo?: number;
  /**
   * Width of the cream rim around the face. With w 54, h 76 and pad 3 the face measures 48 by 70.
   */
  pad?: number;
  /**
   * Outer corner radius. The face uses r - 2, so 6 gives 4 inside; keep it at 2 or more.
   */
  r?: number;
  glow?: boolean;
}

const NAVY = 'linear-gradient(160deg, #1B2A4A 0%, #121C33 100%)';
/**
 * The glow fades to transparent at 62%, so NAVY has to follow it as the base layer.
 */
const GLOWING = `radial-gradient(circle at 50% 45%, rgba(16, 185, 129, 0.34) 0%, rgba(16, 185, 129, 0) 62%), ${NAVY}`;

/**
 * The outer view is the paper and its padding forms the rim, while the face stretches to fill what
 * is left. The size is therefore set in one place, on the outer view.
 */
export const Back = ({ w, h, logo = 0, pad = 2, r = 6, glow = true }: BackProps) => (
  <View style={[styles.back, { width: w, height: h, padding: pad, borderRadius: r }]}>
    <View style={[styles.backFace, center, { borderRadius: r - 2 }, bg(glow ? GLOWING : NAVY)]}>
      {logo > 0 ? <Image source={LOGO} resizeMode="contain" style={{ width: logo, height: logo }} /> : null}
    </View>
  </View>
);

/** The cards that the player has won so far. */
export const Taken = () => (
  <View style={at(280, 254, 64, 64)}>
    <View style={[at(4, 8), tiltStyle(-5)]}>
      <Back w={50} h={34} glow={false} />
    </View>
    <View style={[at(6, 4), tiltStyle(2)]}>
      <Back w={50} h={34} logo={18} />
    </View>
    <View style={[at(0, 46, 62), center]}>
      <DecorativeText numberOfLines={1} style={getHeavyTextStyle(8.5, 10, 'rgba(209, 250, 229, 0.8)', 0.6)}>
        ALDIKLARIN
      </DecorativeText>
    </View>
  </View>
);

const RESTING = '0 6px 12px rgba(0, 0, 0, 0.35)';

/** The player's other two cards. */
export const HandSides = ({ left, right }: { left: CardCode; right: CardCode }) => (
  <>
    <PlayingCard card={left} w={54} dim shadow={RESTING} style={[at(88, 254), tiltStyle(-10)]} />
    <PlayingCard card={right} w={54} dim shadow={RESTING} style={[at(216, 254), tiltStyle(10)]} />
  </>
);

interface CardIconProps {
  card: CardCode;
  /**
   * Tilt in degrees.
   */
  rot?: number;
  /**
   * Offset inside the parent. The default of 2 centres the 22 wide icon in the 26 wide slot of
   * Scene6.
   */
  x?: number;
  y?: number;
}

/**
 * Draws a 22 by 30 card with rank above suit. The rank 10 is the one with two characters, so it
 * gets -0.8 as the last text value, where other ranks get 0.
 */
export function Tiny({ card, rot = 0, x = 2, y = 0 }: CardIconProps) {
  const { rank, suit } = cardOf(card);
  return (
    <View style={[at(x, y, 22, 30), styles.tiny, center, tiltStyle(rot), bg(PAPER_GRAD)]}>
      <DecorativeText style={getHeavyTextStyle(10, 10, suitColor(suit), rank === '10' ? -0.8 : 0)}>
        {rank}
      </DecorativeText>
      <SuitGlyph suit={suit} size={10} />
    </View>
  );
}
/**
 * Declared after Tiny, which works because Tiny reads it while rendering, when the module has
 * finished loading. A module-level constant above this line could not use it.
 */
export const PAPER_GRAD = 'linear-gradient(165deg, #FFFFFF 0%, #FFFDF7 50%, #F2E9D6 100%)';

/**
 * Shows two overlapping cards in a 40 by 40 box. The card code serves as the React key, so a and b
 * must differ. With the default size of 20 a card is 28 high.
 */
export const MiniPair = ({ a, b, size = 20 }: { a: CardCode; b: CardCode; size?: number }) => (
  <View style={styles.pair}>
    {[a, b].map((card, i) => {
      const { rank, suit } = cardOf(card);
      // The second card is painted later, so it overlaps the first, and its gold edge separates
      // the two.
      const place = i === 0 ? [at(4, 6), tiltStyle(-12)] : [at(15, 5), tiltStyle(12), styles.edged];
      return (
        <View key={card} style={[place, { width: size, height: 1.4 * size }, styles.miniCard, center]}>
          <DecorativeText style={getHeavyTextStyle(9, 9, suitColor(suit))}>{rank}</DecorativeText>
          <SuitGlyph suit={suit} size={9} />
        </View>
      );
    })}
  </View>
);

// ---- Names and scores

interface NameTagProps {
  x: number;
  y: number;
  /**
   * Selects the face; the visible text comes from label, as in "Sen" with "Sen · 4".
   */
  name: string;
  label: string;
  mine?: boolean;
}

export const NameTag = ({ x, y, name, label, mine = false }: NameTagProps) => (
  <View style={[at(x, y), styles.nameTag, mine && styles.myTag]}>
    <Face name={name} size={16} />
    <DecorativeText style={getHeavyTextStyle(11, 13, mine ? '#FFFFFF' : '#F4FBF7')}>{label}</DecorativeText>
  </View>
);

/**
 * Grows a bar from a 6% stub to its target, holds it from 62% to 92% and shrinks it again. Start
 * and end are equal, so the loop has no jump.
 */
const barTo = (to: number) =>
  keyframes({ '0%, 100%': { transform: [{ scaleX: 0.06 }] }, '62%, 92%': { transform: [{ scaleX: to }] } });
const kfMyBar = barTo(1);
/**
 * 0.64 is close to 64 / 101, the rival's score in Scene1 against the goal. The bar doesn't read
 * the value prop, so the score text, this number and the still pose in ScoreRow have to be changed
 * together.
 */
const kfRivalBar = barTo(0.64);

/**
 * Lays out face, name, bar and score relative to y. The track runs from x 74 to 285, exactly where
 * Scene1 draws its goal line, and 3200 ms equals GOAL_LOOP there. The player's full bar thus
 * reaches the line at 62%, just before the line lights up.
 */
export function ScoreRow({ y, value, mine = false }: { y: number; value: string; mine?: boolean }) {
  const name = mine ? 'Sen' : RIVAL_NAME;
  return (
    <>
      <View style={[at(20, y), circle(44), center, bg(mine ? MY_RING : RING), mine && styles.myRing]}>
        <Face name={name} size={40} />
      </View>
      <DecorativeText style={[at(74, y), getHeavyTextStyle(12, 15, mine ? '#FFFFFF' : 'rgba(255, 255, 255, 0.85)')]}>
        {name}
      </DecorativeText>
      <View style={[at(74, y + 20, 211, 12), styles.track]}>
        <A
          kf={mine ? kfMyBar : kfRivalBar}
          dur={3200}
          still={{ transform: [{ scaleX: mine ? 1 : 0.64 }] }}
          style={[fill, styles.bar, bg(mine ? MY_BAR : BAR)]}
        />
      </View>
      <DecorativeText
        style={[at(296, y + 14), getHeavyTextStyle(16, 20, mine ? '#FDE68A' : 'rgba(255, 255, 255, 0.7)')]}
      >
        {value}
      </DecorativeText>
    </>
  );
}
const MY_RING = 'linear-gradient(141deg, #A7F3D0 0%, #10B981 60%, #065F46 100%)';
const RING =
  'linear-gradient(141deg, rgba(232, 255, 244, 0.7) 0%, rgba(170, 225, 200, 0.35) 50%, rgba(2, 30, 20, 0.7) 100%)';
const MY_BAR = 'linear-gradient(90deg, #059669 0%, #34D399 70%, #A7F3D0 100%)';
const BAR = 'linear-gradient(90deg, rgba(255, 255, 255, 0.45) 0%, rgba(255, 255, 255, 0.8) 100%)';

/**
 * A row lists opacity, x, y, turn and scale in that order, and trailing values may be left out.
 * The pill stays hidden until 76%, when the pile in Scene3 has reached the won cards, then pops to
 * 1.1 and drifts up 22 while fading.
 */
const kfGain = keyframesFromRows({
  '0%, 76%': [0, 0, 8, 0, 0.7],
  '82%': [1, 0, 0, 0, 1.1],
  '88%': [1, 0, -4],
  '97%, 100%': [0, 0, -22],
});

/**
 * Has no fixed width, so the label and the horizontal padding decide it.
 */
export const GainPill = ({ label }: { label: string }) => (
  <A
    kf={kfGain}
    dur={LOOP_MS}
    ease="ease-out"
    still={{ opacity: 1 }}
    style={[at(276, 222, null, 24), styles.gain, center, bg(GREEN_GRAD)]}
  >
    <DecorativeText numberOfLines={1} style={getHeavyTextStyle(12, 14, '#FFFFFF')}>
      {label}
    </DecorativeText>
  </A>
);

// ---- Taps and light

const kfPress = keyframes({
  '0%': { opacity: 0, transform: [{ scale: 0.55 }] },
  '5%': { opacity: 1, transform: [{ scale: 0.6 }] },
  '16%, 100%': { opacity: 0, transform: [{ scale: 1.5 }] },
});

/** A tap on the card that is played. */
export const Tap = () => (
  <A kf={kfPress} dur={LOOP_MS} ease="ease-out" still={false} style={[at(157, 262), circle(44), styles.tap]} />
);

/**
 * Starts at 32% and peaks at 38%, around the moment the thrown card lands at 34% in Scene3 and 36%
 * in Scene4.
 */
const kfHit = keyframes({
  '0%, 32%': { opacity: 0, transform: [{ scale: 0.7 }] },
  '38%': { opacity: 1, transform: [{ scale: 1 }] },
  '58%, 100%': { opacity: 0, transform: [{ scale: 1.35 }] },
});

/**
 * The centre is 119 + 60 = 179 across and 81 + 60 = 141 down, the same as the centre of
 * PILE_POSITION_STYLE. Move both together.
 */
export const HitRing = ({ color, glow }: { color: string; glow: string }) => (
  <A
    kf={kfHit}
    dur={LOOP_MS}
    ease="ease-out"
    still={false}
    style={[
      at(119, 81),
      circle(120),
      { borderWidth: 3, borderColor: color, boxShadow: `0 0 22px ${glow}, inset 0 0 18px ${glow}` },
    ]}
  />
);

interface TwinkleProps {
  x: number;
  y: number;
  size: number;
  color: string;
  dur: number;
  /**
   * Scenes give neighbouring stars different delays and durations, so that they don't flash
   * together.
   */
  delay?: number;
}

/**
 * Curves whose control points lie one unit off the centre on both axes pinch the shape into a thin
 * four-pointed star.
 */
export const Twinkle = ({ x, y, size, color, dur, delay }: TwinkleProps) => (
  <A kf={kfTwinkle} dur={dur} delay={delay} still={{ opacity: 0.7 }} style={at(x, y, size, size)}>
    <Svg width={size} height={size} viewBox="0 0 24 24">
      <Path d="M12 0Q13 11 24 12Q13 13 12 24Q11 13 0 12Q11 11 12 0Z" fill={color} />
    </Svg>
  </A>
);

/**
 * Fifteen rays, one every 24 degrees, make the full 360. Joined into one path, they need just one
 * fill.
 */
const WEDGES = Array.from({ length: 15 }, (_, i) => {
  // Turns an angle into a point on the circle of radius 50 around 50,50, with 0 at the top and
  // clockwise as positive. 24 degrees gives "70.34 4.32".
  const edge = (degrees: number) => {
    const turn = (degrees * Math.PI) / 180;
    return `${(50 + 50 * Math.sin(turn)).toFixed(2)} ${(50 - 50 * Math.cos(turn)).toFixed(2)}`;
  };
  // A ray covers 7 degrees and leaves a gap of 17 before the next.
  return `M50 50L${edge(24 * i)}L${edge(24 * i + 7)}Z`;
}).join('');

/**
 * The gradient uses the coordinates of the viewBox, with the same centre and radius as the rays,
 * so they are fully transparent at their outer ends.
 */
export function Burst({ size }: { size: number }) {
  // Gives this instance its own gradient id. React's ids can contain characters such as colons,
  // which would break the url(#...) reference.
  const id = useId().replace(/\W/g, '');
  return (
    <Svg width={size} height={size} viewBox="0 0 100 100">
      <Defs>
        <RadialGradient id={id} gradientUnits="userSpaceOnUse" cx={50} cy={50} r={50}>
          <Stop offset={0.26} stopColor="#FFECAA" stopOpacity={0.55} />
          <Stop offset={1} stopColor="#FFECAA" stopOpacity={0} />
        </RadialGradient>
      </Defs>
      <Path d={WEDGES} fill={`url(#${id})`} />
    </Svg>
  );
}

/**
 * Handles and stem are drawn first, so the cup and base painted afterwards cover their ends. The
 * stem overlaps cup and base by one unit each, which avoids a gap.
 */
export function Trophy({ size = 64 }: { size?: number }) {
  const id = useId().replace(/\W/g, '');
  // Shared by cup and base. An SVG gradient is by default fitted to the box of the shape it fills,
  // so both run through the full range from light to dark gold.
  const gold = { fill: `url(#${id})`, stroke: '#A8700E', strokeWidth: 1.5, strokeLinejoin: 'round' } as const;
  return (
    <Svg width={size} height={size} viewBox="0 0 64 64" fill="none">
      <Defs>
        <SvgGradient id={id} x1="0" y1="0" x2="0" y2="1">
          <Stop offset={0} stopColor="#FFF3C4" />
          <Stop offset={0.5} stopColor="#F5C542" />
          <Stop offset={1} stopColor="#C98A12" />
        </SvgGradient>
      </Defs>
      <Path
        d="M18 13H9C9 23 13 27 20 28M46 13H55C55 23 51 27 44 28"
        stroke="#E0A526"
        strokeWidth={4}
        strokeLinecap="round"
      />
      <Rect x={28} y={38} width={8} height={9} fill="#E0A526" />
      <Path d="M18 8H46V20C46 32 40 39 32 39S18 32 18 20Z" {...gold} />
      <Rect x={19} y={46} width={26} height={9} rx={3} {...gold} />
      <Path
        d="M23 13V21C23 26 25 30 28 32"
        stroke="#FFFFFF"
        strokeOpacity={0.75}
        strokeWidth={3}
        strokeLinecap="round"
      />
      <Path
        d="M32 15L34.4 20L40 20.7L36 24.5L37 30L32 27.3L27 30L28 24.5L24 20.7L29.6 20Z"
        fill="#FFFDF7"
        opacity={0.9}
      />
    </Svg>
  );
}

/**
 * The origin of bar at its left edge makes scaleX grow it to the right; with the default centre it
 * would spread both ways.
 */
const styles = StyleSheet.create({
  back: { backgroundColor: '#FFFDF7', boxShadow: '0 4px 8px rgba(0, 0, 0, 0.4)' },
  backFace: { flex: 1, borderWidth: 1, borderColor: 'rgba(245, 197, 66, 0.75)' },
  tiny: { borderRadius: 4, boxShadow: '0 2px 4px rgba(0, 0, 0, 0.3), inset 0 0 0 1px rgba(31, 41, 55, 0.14)' },
  pair: { width: 40, height: 40 },
  miniCard: {
    borderRadius: 4,
    backgroundColor: '#FFFDF7',
    boxShadow: '0 1px 3px rgba(27, 42, 74, 0.2), inset 0 0 0 1px rgba(31, 41, 55, 0.16)',
  },
  edged: { borderWidth: 1.5, borderColor: 'rgba(245, 197, 66, 0.9)' },
  nameTag: {
    ...rowStyle,
    height: 22,
    gap: 5,
    paddingLeft: 3,
    paddingRight: 8,
    borderRadius: 11,
    borderWidth: 1,
    borderColor: 'rgba(209, 250, 229, 0.2)',
    backgroundColor: 'rgba(2, 26, 18, 0.6)',
  },
  myTag: { borderColor: 'rgba(110, 231, 183, 0.55)', backgroundColor: 'rgba(16, 185, 129, 0.3)' },
  myRing: { boxShadow: '0 0 12px rgba(52, 211, 153, 0.55)' },
  track: { overflow: 'hidden', borderRadius: 6, backgroundColor: 'rgba(0, 0, 0, 0.28)' },
  bar: { borderRadius: 6, transformOrigin: '0% 50%' },
  gain: {
    paddingHorizontal: 10,
    borderRadius: 12,
    borderWidth: 1.5,
    borderColor: '#ECFDF5',
    boxShadow: '0 6px 12px rgba(0, 0, 0, 0.35), 0 0 14px rgba(52, 211, 153, 0.7)',
  },
  tap: { borderWidth: 2, borderColor: '#FFFFFF', boxShadow: '0 0 12px rgba(255, 255, 255, 0.6)' },
});
