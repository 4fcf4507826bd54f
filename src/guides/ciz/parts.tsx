/*
 * Supplies the drawn pieces of the Çiz guide: colours, the cat, the pencil, pills, word cards,
 * player marks and podium steps. Motion comes from looping keyframe tables handed to `A`, whose
 * row stops are percentages of one loop, so pieces stay in step only while they share a duration
 * and matching stops. The cat and the stations run on 3600 ms, while the typed text, the time bar
 * marks and the podium run on `LOOP_MS`. The two `create…` functions build their keyframes once
 * and return a component that reuses them.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Svg, { Circle, G, Path, Polygon, Rect } from 'react-native-svg';
import { DecorativeText } from '../../ui/FixedSizeText';
import { type Keyframes, keyframes, keyframesFromRows, kfTwinkle } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { BrightSceneBackground } from '../kit/BrightSceneBackground';
import { Face } from '../kit/Face';
import { at, bg, center, circle, getHeavyTextStyle } from '../kit/sceneStyles';
import { DrawPath, type flipKf, kfPopAt, LOOP_MS } from '../kit/socialMotion';
import { FlipCard, Stripes } from '../kit/socialParts';

export const TEAL = '#0D9488';
export const DEEP_TEAL = '#0F766E';
export const NAVY = '#1B2A4A';
export const SLATE = '#5B6A82';
export const CORAL = '#E85D4C';
export const YELLOW = '#F5C542';
export const BLUE = '#3B82F6';
export const GREEN = '#10B981';
export const BROWN = '#2B1A00';
export const MINT = '#99F6E4';

/**
 * Both gradients are complete strings for `bg`. They can't be passed to `down`, which takes only
 * the colour stops and adds the direction itself.
 */
export const GOLD_GRAD = 'linear-gradient(180deg, #FFE08A 0%, #F5C542 100%)';
export const DEEP_GRAD = 'linear-gradient(180deg, #0F766E 0%, #115E59 100%)';

export const CizStage = () => (
  <BrightSceneBackground background={['#F0FDFA', '#C9F3EC']} rgb="13, 148, 136" glow="45, 212, 191, 0.4" step={14} />
);

// ---- The cat on the paper

export const CAT_PATHS = {
  head: 'M75 30C96 30 105 42 105 57C105 73 93 82 75 82C57 82 45 73 45 57C45 42 54 30 75 30Z',
  ears: 'M50 41L52 16L67 31M83 31L98 16L100 41',
  mouth: 'M75 68C74.5 72.5 69.5 74 66.5 71.5M75 68C75.5 72.5 80.5 74 83.5 71.5',
  whiskers: ['M60 67L41 64', 'M60 71L42 75', 'M90 67L109 64', 'M90 71L108 75'],
  tail: 'M105 80C119 74 132 88 122 108',
};

/**
 * Draws the cat in four overlapping steps: head, ears, whiskers with mouth, then tail. The first
 * two numbers in each `kf` are that line's own start and end, and 86 and 94 are common to all
 * four. `CatDots` uses the same 86 and 94 but a fixed 3600 ms, so another `dur` here would put the
 * eyes and nose out of step. The whiskers can be joined without a separator because each piece
 * starts with its own M command.
 */
export function CatDrawing({ dur = 3600 }: { dur?: number }) {
  // Shared by all four paths. The tail sets `stroke` after spreading this object, so its coral
  // replaces the navy; written before the spread, it would be lost.
  const line = { dur, stroke: NAVY, width: 3.2 };
  return (
    <View style={at(-1, -1, 150, 126)}>
      <Svg width={150} height={126}>
        <DrawPath {...line} d={CAT_PATHS.head} len={190} kf={[0, 24, 86, 94]} />
        <DrawPath {...line} d={CAT_PATHS.ears} len={120} kf={[22, 38, 86, 94]} />
        <DrawPath {...line} d={CAT_PATHS.whiskers.join('') + CAT_PATHS.mouth} len={130} kf={[36, 54, 86, 94]} />
        <DrawPath {...line} d={CAT_PATHS.tail} len={45} kf={[52, 66, 86, 94]} stroke={CORAL} />
      </Svg>
    </View>
  );
}

/**
 * Keeps the eyes and nose hidden until the head, ears and whiskers are done (54%), then pops them
 * to 1.35 times their size at 62% and settles them by 66%, when the tail ends too. A row of just
 * `[1]` means full opacity with no shift, turn or scaling.
 */
const kfDot = keyframesFromRows({
  '0%, 56%': [0, 0, 0, 0, 0],
  '62%': [1, 0, 0, 0, 1.35],
  '66%, 86%': [1],
  '94%, 100%': [0],
});
/**
 * These positions are one less than in the cat's paths, because the drawing itself sits at -1, -1.
 * The left eye's centre is 60.6 + 3.4 = 64 across and 53 down, which is 65, 54 in path units; the
 * right one is at 85, 54, mirrored about the head's middle at 75. The nose ends at 74, 67, exactly
 * where the mouth path starts at 75, 68.
 */
export const CatDots = () => (
  <>
    {[60.6, 80.6].map((x) => (
      <A key={x} kf={kfDot} dur={3600} ease="ease-out" style={[at(x, 49.6), circle(6.8), styles.eye]} />
    ))}
    <A kf={kfDot} dur={3600} ease="ease-out" style={at(70, 61, 8, 6)}>
      <Svg width={8} height={6}>
        <Polygon points="0,0 8,0 4,6" fill={CORAL} />
      </Svg>
    </A>
  </>
);

// ---- The pencil

/** Position of the pencil's tip in its drawing, which is 80 by 60. */
export const PENCIL_TIP = { x: 14, y: 56 };

/**
 * The shapes are drawn with the tip at 0, 0, then turned and moved to `PENCIL_TIP`, so the turn
 * never shifts the tip. The height is kept at three quarters of the width to match the 80 by 60
 * view box. Only at `w` 80 is a drawing unit one layout unit: at the default 70 the tip lies at
 * 12.25, 49, so callers that subtract `PENCIL_TIP` directly must pass 80.
 */
export const Pencil = ({ w = 70 }: { w?: number }) => (
  <Svg width={w} height={0.75 * w} viewBox="0 0 80 60">
    <G transform={`translate(${PENCIL_TIP.x} ${PENCIL_TIP.y}) rotate(-38)`}>
      <Path d="M0 0L12 -5V5Z" fill="#F3D9B1" />
      <Path d="M0 0L4 -1.7V1.7Z" fill={NAVY} />
      <Rect x={12} y={-5} width={40} height={10} fill="#F5B93E" />
      <Rect x={12} y={-5} width={40} height={3.5} fill="#FFE08A" />
      <Rect x={52} y={-5} width={4} height={10} fill="#94A3B8" />
      <Path d="M56 -5H61A3 3 0 0 1 64 -2V2A3 3 0 0 1 61 5H56Z" fill="#F9A8B4" />
    </G>
  </Svg>
);

// ---- Pills

interface GoldPillProps {
  text: string;
  /**
   * Switches the box and the text size together, since the larger text needs the taller pill.
   */
  big?: boolean;
}
export const GoldPill = ({ text, big = false }: GoldPillProps) => (
  <View style={[styles.gold, big && styles.bigGold]}>
    <DecorativeText style={big ? getHeavyTextStyle(12.5, 16, BROWN) : getHeavyTextStyle(11, 14, BROWN)}>
      {text}
    </DecorativeText>
  </View>
);

// ---- 1: the three stages of the game

const kfLit = keyframesFromRows({ '0%, 18%, 100%': [1, 0, 0, 0, 1.14], '30%, 88%': [1] });
/**
 * Uses the same stops as `kfLit`, so the glow is at its strongest exactly while the circle is
 * enlarged. Both hold until 18%, are back to rest by 30% and build up again from 88%. Change the
 * stops in both tables together.
 */
const kfLight = keyframes({ '0%, 18%, 100%': { opacity: 1 }, '30%, 88%': { opacity: 0 } });

interface StationProps {
  /**
   * Left edge of the 52-wide circle, not of the whole station.
   */
  x: number;
  y: number;
  label: string;
  icon: ReactNode;
  /**
   * Milliseconds, passed to the circle and its glow alike so that they stay together.
   */
  delay?: number;
}

/**
 * The box is 80 wide to give the label room, so it starts 14 to the left of `x`: (80 - 52) / 2 =
 * 14. The glow is placed at 14 inside the box for the same reason and so covers the circle
 * exactly.
 */
export const Station = ({ x, y, label, icon, delay = 0 }: StationProps) => (
  <View style={[at(x - 14, y, 80), styles.station]}>
    <A kf={kfLit} dur={3600} delay={delay} style={[circle(52), center, styles.stop]}>
      {icon}
    </A>
    <A kf={kfLight} dur={3600} delay={delay} still={false} style={[at(14, 0), circle(52), styles.lit]} />
    <View style={styles.stopTag}>
      <DecorativeText style={getHeavyTextStyle(11, 14, '#FFFFFF')}>{label}</DecorativeText>
    </View>
  </View>
);

interface StarProps {
  x: number;
  y: number;
  size: number;
  delay?: number;
}

/**
 * The star's points touch 0 and 10, and the view box adds half a unit on each side. Without that
 * margin the outer half of the 0.6 outline, 0.3 units, would be cut off at the tips.
 */
export const Star = ({ x, y, size, delay = 0 }: StarProps) => (
  <A kf={kfTwinkle} dur={2400} delay={delay} still={{ opacity: 0.7 }} style={at(x, y, size, size)}>
    <Svg width={size} height={size} viewBox="-0.5 -0.5 11 11">
      <Polygon
        points="5,0 6.2,3.8 10,5 6.2,6.2 5,10 3.8,6.2 0,5 3.8,3.8"
        fill="#FFFFFF"
        stroke={TEAL}
        strokeOpacity={0.5}
        strokeWidth={0.6}
      />
    </Svg>
  </A>
);

// ---- 2: words on cards

const PICTURES: Record<string, ReactNode> = {
  Kedi: (
    <>
      <Path d="M28 10C38 10 43 16 43 23.5C43 32 37 36 28 36S13 32 13 23.5C13 16 18 10 28 10ZM15 17L16 4L24 11M32 11L40 4L41 17" />
      <Circle cx={22.5} cy={22} r={1.8} fill={DEEP_TEAL} stroke="none" />
      <Circle cx={33.5} cy={22} r={1.8} fill={DEEP_TEAL} stroke="none" />
      <Path d="M26 26H30L28 28.6Z" fill={CORAL} stroke="none" />
    </>
  ),
  Şemsiye: (
    <>
      <Path d="M8 23A20 18 0 0 1 48 23Q43 18 38 23Q33 18 28 23Q23 18 18 23Q13 18 8 23Z" fill="#CCFBF1" />
      <Path d="M28 5V2M28 23V34A4 4 0 0 1 20 34" />
    </>
  ),
  Köprü: (
    <>
      <Path d="M8 28C18 4 38 4 48 28" stroke={CORAL} />
      <Path d="M3 24H53M18 15V30M28 11V30M38 15V30" />
      <Path d="M3 35Q8 31 13 35T23 35T33 35T43 35T53 35" stroke={BLUE} />
    </>
  ),
};

/**
 * Size of both faces and of the flipping card around them. `Scene2` repeats 84 by 112 for the
 * lifted card and derives its ring from it, so a change here has to be made there too.
 */
const CARD = { w: 84, h: 112 };

const WordBack = () => (
  <View style={[at(0, 0, CARD.w, CARD.h), styles.wordBack]}>
    <Stripes {...CARD} step={12} color={TEAL} />
    <View style={[circle(40), center, styles.secret]}>
      <DecorativeText style={getHeavyTextStyle(22, 26, '#FFFFFF')}>?</DecorativeText>
    </View>
    <DecorativeText style={getHeavyTextStyle(8, 11, '#CCFBF1', 1)}>ÇİZ BİL</DecorativeText>
  </View>
);

/**
 * The picture is looked up by the exact word, so a word without an entry in `PICTURES` gets an
 * empty picture area. Lines inherit the stroke set on the `Svg`, which is why solid details such
 * as eyes turn it off. The letter count spreads the string to count code points rather than UTF-16
 * units: "Köprü" gives "5 harf".
 */
const WordFront = ({ word }: { word: string }) => (
  <View style={[at(0, 0, CARD.w, CARD.h), styles.wordFront]}>
    <View style={[styles.wordHead, center]}>
      <DecorativeText style={getHeavyTextStyle(8.5, 11, '#CCFBF1', 1)}>KELİME</DecorativeText>
    </View>
    <Svg
      width={56}
      height={40}
      fill="none"
      stroke={DEEP_TEAL}
      strokeWidth={2.2}
      strokeLinecap="round"
      strokeLinejoin="round"
      style={styles.wordPicture}
    >
      {PICTURES[word]}
    </Svg>
    <DecorativeText style={getHeavyTextStyle(13, 16, '#134E4A')}>{word}</DecorativeText>
    <DecorativeText
      style={[getHeavyTextStyle(9.5, 12, SLATE), styles.lighter]}
    >{`${[...word].length} harf`}</DecorativeText>
  </View>
);

interface WordCardProps {
  word: string;
  /**
   * Typed from the return value of `flipKf`, so the card accepts whatever that function produces.
   */
  flip: ReturnType<typeof flipKf>;
}
export const WordCard = ({ word, flip }: WordCardProps) => (
  <FlipCard {...CARD} flip={flip} back={<WordBack />} front={<WordFront word={word} />} />
);

// ---- 4: guesses

const typing = (a: number, b: number, width: number) =>
  keyframes({ [`0%, ${a}%`]: { width: 0 }, [`${b}%, 100%`]: { width } });

/** Creates a text that appears from left to right, as if somebody were typing it. */
export function createTypewriterText(text: string, color: string, a: number, b: number, w: number) {
  // Made once per call of the outer function, not on each render. Call that function outside any
  // component: calling it during a render would give React a new component type each time and
  // remount the text. With a = 10, b = 30 and w = 90, the visible width is 0 until 10%, 45 at 20%
  // and 90 from 30% on. The text has a minimum width of `w`, so the growing box uncovers it
  // instead of squeezing it.
  const kf = typing(a, b, w);
  return () => (
    <View style={{ width: w, height: 18 }}>
      <A kf={kf} dur={LOOP_MS} ease="linear" style={[at(0, 0, w, 18), styles.clip]}>
        <DecorativeText numberOfLines={1} style={[getHeavyTextStyle(13.5, 18, color), styles.lighter, { minWidth: w }]}>
          {text}
        </DecorativeText>
      </A>
    </View>
  );
}

interface GuessAvatarProps {
  name: string;
  y: number;
  /**
   * Rendered after the face, so it lies on top; it has to bring its own position within the 44 by
   * 44 box.
   */
  badge: ReactNode;
}
export const GuessAvatar = ({ name, y, badge }: GuessAvatarProps) => (
  <View style={at(22, y, 44, 44)}>
    <Face name={name} size={44} ring="#FFFFFF" style={styles.faceShadow} />
    {badge}
  </View>
);

// ---- 5: the quickest players

const MEDALS = [
  { pill: '#FFE08A 0%, #F5C542 100%', badge: '#FFE08A 0%, #F0A92A 100%', ink: BROWN },
  { pill: '#F8FAFC 0%, #CBD5E1 100%', badge: '#F1F5F9 0%, #94A3B8 100%', ink: '#1E293B' },
  { pill: '#F3C29B 0%, #CD8A55 100%', badge: '#E7A36B 0%, #B87333 100%', ink: '#2B1300' },
];
/**
 * Expects bare stops such as "#FFE08A 0%, #F5C542 100%" and runs them from top to bottom.
 */
const down = (colors: string) => bg(`linear-gradient(180deg, ${colors})`);

/**
 * Timetable of the "+25" that leaves a player once their face has appeared. With `pops` = 20 it is
 * hidden until 23%, jumps up by 8 at 25%, arrives `x` across and 81 up at 31%, and is gone by 33%.
 * The last stop is `pops` + 13, so `pops` must stay below 87 to keep the stops in order within the
 * loop.
 */
const flies = (pops: number, x: number) =>
  keyframesFromRows({
    [`0%, ${pops + 3}%`]: [0, 0, 0, 0, 0.8],
    [`${pops + 5}%`]: [1, 0, -8, 0, 1.05],
    [`${pops + 11}%`]: [1, x, -81, 0, 0.85],
    [`${pops + 13}%, 100%`]: [0, x, -81, 0, 0.6],
  });

interface GuesserProps {
  /**
   * Left edge of the 38-wide face. The points pill, the stem and the flying score are all centred
   * on `x` + 19, so this one number moves the whole mark.
   */
  x: number;
  name: string;
  place: 1 | 2 | 3;
  pts: string;
  /** Percentages of the loop at which the face and its points appear. */
  appearsAt: readonly [face: number, points: number];
  /** Horizontal distance from this player to the score of the one who draws. */
  fly: number;
}

/** Creates a player who has guessed the word. On the time bar, they stand at the moment of their guess. */
export function createTimeBarGuesserMark({ x, name, place, pts, appearsAt, fly }: GuesserProps) {
  // Places count from 1 and the list from 0. The type of `place` limits it to 1, 2 or 3, which
  // keeps the index inside the three medals.
  const { pill, badge, ink } = MEDALS[place - 1];
  // Tied to the face's moment rather than to that of the points, so the score starts to fly 3% of
  // the loop after the face appears.
  const kfFly = flies(appearsAt[0], fly);
  return () => (
    <>
      <A
        kf={kfPopAt(appearsAt[1])}
        dur={LOOP_MS}
        ease="ease-out"
        still={{ opacity: 1 }}
        style={[at(x - 4, 132, 46, 22), center, styles.medalPill, down(pill)]}
      >
        <DecorativeText style={getHeavyTextStyle(12, 15, ink)}>{pts}</DecorativeText>
      </A>
      <A kf={kfPopAt(appearsAt[0])} dur={LOOP_MS} ease="ease-out" still={{ opacity: 1 }} style={at(x, 160, 38, 52)}>
        <View style={[at(18, 40, 2, 12), styles.stem]} />
        <Face name={name} size={38} ring="#FFFFFF" style={styles.faceShadow} />
        <View style={[at(26, 22), circle(18), center, styles.placeBadge, down(badge)]}>
          <DecorativeText style={getHeavyTextStyle(10, 12, ink)}>{place}</DecorativeText>
        </View>
      </A>
      <A kf={kfFly} dur={LOOP_MS} still={false} style={[at(x + 1, 150, 36, 20), center, styles.flying]}>
        <DecorativeText style={getHeavyTextStyle(11, 14, '#FFFFFF')}>+25</DecorativeText>
      </A>
    </>
  );
}

// ---- 6: the winners

interface PodiumProps {
  x: number;
  y: number;
  h: number;
  /**
   * Colour stops only, since `down` puts them into the gradient.
   */
  grad: string;
  place: string;
  name: string;
  pts: string;
  ink: string;
  sub: string;
  /**
   * Runs over `LOOP_MS`. Scaling is anchored at the bottom edge, so a step grows up from its foot.
   */
  kf: Keyframes;
  style?: StyleProp<ViewStyle>;
}

export function Podium({ x, y, h, grad, place, name, pts, ink, sub, kf }: PodiumProps) {
  // The place is text here, unlike in `GuesserProps`, and only the exact string "1" gets the
  // larger type.
  const first = place === '1';
  return (
    <A kf={kf} dur={LOOP_MS} ease="ease-out" style={[at(x, y, 80, h), styles.podium, down(grad)]}>
      <DecorativeText style={first ? getHeavyTextStyle(28, 31, ink) : getHeavyTextStyle(24, 26, ink)}>
        {place}
      </DecorativeText>
      <DecorativeText numberOfLines={1} style={first ? getHeavyTextStyle(12, 15, ink) : getHeavyTextStyle(11, 13, ink)}>
        {name}
      </DecorativeText>
      <DecorativeText style={[getHeavyTextStyle(11, 13, sub), styles.lighter]}>{pts}</DecorativeText>
    </A>
  );
}

/**
 * Pills have a corner radius of half their height, for example 20 and 10 or 26 and 13, so a new
 * height needs a new radius. `lighter` has to follow the heavy text style in an array, because the
 * later `fontWeight` wins.
 */
const styles = StyleSheet.create({
  lighter: { fontWeight: '700' },
  clip: { overflow: 'hidden' },
  eye: { backgroundColor: NAVY },
  gold: {
    height: 20,
    justifyContent: 'center',
    paddingHorizontal: 8,
    borderRadius: 10,
    boxShadow: '0 3px 8px rgba(245, 197, 66, 0.5)',
    ...bg(GOLD_GRAD),
  },
  bigGold: { height: 26, paddingHorizontal: 11, borderRadius: 13 },
  station: { alignItems: 'center' },
  stop: {
    borderWidth: 2,
    borderColor: MINT,
    backgroundColor: '#FFFFFF',
    boxShadow: '0 6px 14px rgba(15, 118, 110, 0.18)',
  },
  lit: { borderWidth: 2, borderColor: TEAL, boxShadow: '0 0 18px 5px rgba(45, 212, 191, 0.55)' },
  stopTag: {
    height: 20,
    justifyContent: 'center',
    marginTop: 6,
    paddingHorizontal: 9,
    borderRadius: 10,
    backgroundColor: DEEP_TEAL,
  },
  wordBack: {
    ...center,
    gap: 7,
    overflow: 'hidden',
    borderRadius: 12,
    borderWidth: 2,
    borderColor: MINT,
    backgroundColor: DEEP_TEAL,
  },
  secret: { borderWidth: 1.5, borderColor: MINT, backgroundColor: '#134E4A' },
  wordFront: {
    alignItems: 'center',
    overflow: 'hidden',
    borderRadius: 12,
    backgroundColor: '#FFFDF7',
    boxShadow: '0 8px 18px rgba(19, 78, 74, 0.22)',
  },
  wordHead: { width: '100%', height: 22, ...bg('linear-gradient(90deg, #14B8A6 0%, #0F766E 100%)') },
  wordPicture: { marginTop: 9 },
  faceShadow: { boxShadow: '0 4px 10px rgba(27, 42, 74, 0.18)' },
  medalPill: { borderRadius: 11, boxShadow: '0 3px 8px rgba(27, 42, 74, 0.18)' },
  stem: { backgroundColor: TEAL },
  placeBadge: { borderWidth: 1.5, borderColor: '#FFFFFF' },
  flying: { borderRadius: 10, backgroundColor: TEAL },
  podium: {
    alignItems: 'center',
    paddingTop: 6,
    borderTopLeftRadius: 14,
    borderTopRightRadius: 14,
    borderBottomLeftRadius: 6,
    borderBottomRightRadius: 6,
    transformOrigin: 'bottom',
    boxShadow: '0 6px 14px rgba(27, 42, 74, 0.18)',
  },
});
