/*
 * Draws the texts around the pişti table: the score with its target, who took last, what was just
 * played, whose turn it is, and tags over hand cards. The components keep no state; they turn
 * props into positions through the table's scale, where px converts lengths and the x and y
 * functions convert places. Where a column is narrow, an optional width makes texts shrink, wrap
 * or drop out. Visible names may be shortened, while the spoken labels of the score and the last
 * taker use the full name.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { interpolate, type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';
import { briefRivalName, nameWidthInEms, SEAT_NAME_MAX } from '../../table/match/seatNames';
import { TableText } from '../../table/match/tableText';
import { Avatar } from '../../ui/Avatar';
import type { backAndForthAnimation } from '../../ui/bakedAnimation';
import { useReadOut } from '../../ui/useReadOut';
import { CardTag } from '../cards/CardFace';
import type { CardTableScale } from '../cards/layers';
import { HAND_W } from './geometry';
import {
  CAPSULE_FILL,
  centredContentStyle,
  DIM_TEXT,
  GOLD,
  GOLD_RAMP,
  GREEN_RAMP,
  MINT,
  pistiTextStyles,
} from './look';
import { Star } from './Twinkle';
import type { PlayedCardTexts } from './tableTexts';

interface ScoreBarProps {
  st: CardTableScale;
  me: number;
  opp: number;
  oppName: string;
  /** Progress of a pişti celebration, from 0 to 1. Its points reach the score bar near the end. */
  glow?: SharedValue<number>;
  /**
   * The score that wins the game, shown in the pill below the bar and spoken with the score.
   */
  target: number;
  /**
   * Width of the bar in pixels, already scaled, unlike the design units passed to px. If left out,
   * it is 200 design units.
   */
  width?: number;
}

/** Maximum width of the name, as a multiple of the font size. A wider one is replaced by "Rakip". */
const MAX_NAME_WIDTH = 4.8;

export const ScoreBar = memo(function ScoreBar({ st, me, opp, oppName, glow, target, width }: ScoreBarProps) {
  const { px } = st;
  const brief = briefRivalName(oppName, 7);
  // Shortening by letters isn't enough, since wide letters take more room. At the font size of 11,
  // the limit of 4.8 allows 52.8 units, about the 52 that the name's box offers; the text may
  // still shrink to 75% there.
  const shortName = nameWidthInEms(brief) > MAX_NAME_WIDTH ? 'Rakip' : brief;
  // The target pill is centred under the bar with this width, so both follow a narrower bar: at
  // 200 the 140 wide pill starts 30 units in.
  const w = width ?? px(200);
  // At scale 1, the bar's 40 units less 3 of padding and 1 of border on both sides leave exactly
  // these 32 for the halves.
  const half = { height: px(32), borderRadius: px(16), paddingHorizontal: px(6), gap: px(4) };
  return (
    <>
      <View
        accessible
        accessibilityRole="text"
        accessibilityLabel={`Skor: Sen ${me}, ${oppName} ${opp}. ${target} puana ilk ulaşan kazanır`}
        style={[
          styles.scoreBar,
          { left: st.x(95), top: st.yTop(158), width: w, height: px(40), borderRadius: px(20), padding: px(3) },
        ]}
      >
        <LinearGradient colors={GREEN_RAMP} style={[styles.half, half]}>
          <TableText size={px(11)}>Sen</TableText>
          <TableText size={px(19)} style={pistiTextStyles.digits}>
            {me}
          </TableText>
        </LinearGradient>
        <TableText size={px(14)} style={[styles.dash, { width: px(18) }]}>
          –
        </TableText>
        <View style={[styles.half, styles.faint, half]}>
          <TableText size={px(19)} style={pistiTextStyles.digits}>
            {opp}
          </TableText>
          <View style={[pistiTextStyles.shrinks, { maxWidth: px(52) }]}>
            <TableText size={px(11)} adjustsFontSizeToFit minimumFontScale={0.75}>
              {shortName}
            </TableText>
          </View>
        </View>
        {glow ? <ScoreGlow glow={glow} radius={px(20)} /> : null}
      </View>
      <View
        style={[
          styles.targetPill,
          { left: st.x(95) + (w - px(140)) / 2, top: st.yTop(203), width: px(140), height: px(18), gap: px(4) },
        ]}
      >
        <Svg width={px(10)} height={px(10)} viewBox="0 0 24 24">
          <Path {...line} stroke={GOLD} strokeWidth={2.6} d="M5 21V4H16L14 8L16 12H5" />
        </Svg>
        <TableText size={px(9.5)} numberOfLines={1} style={styles.target}>{`${target}'E KADAR`}</TableText>
      </View>
    </>
  );
});

function ScoreGlow({ glow, radius }: { glow: SharedValue<number>; radius: number }) {
  // Dark until 0.74 of the celebration, brightest at 0.82, dark again at the end. At 0.78 the
  // opacity is 0.5. These fractions must fit the moment when the points chip arrives.
  const lit = useAnimatedStyle(() => ({ opacity: interpolate(glow.value, [0, 0.74, 0.82, 1], [0, 0, 1, 0]) }));
  return <Animated.View style={[styles.scoreGlow, { borderRadius: radius }, lit]} />;
}

interface Face {
  uri?: string | null;
  gender?: string | null;
}

/**
 * The avatar sits in a ring made by a larger gradient circle: 36 minus 32 leaves a rim of 2 units
 * around it. The whole column is read out as one text.
 */
export const LastTaker = memo(function LastTaker({
  st,
  name,
  uri,
  gender,
}: Face & { st: CardTableScale; name: string }) {
  const { px } = st;
  return (
    <View
      accessible
      accessibilityRole="text"
      accessibilityLabel={`Son alan: ${name}`}
      style={[styles.lastTaker, { left: st.x(290), top: st.yMid(318), width: px(76), gap: px(4) }]}
    >
      <LinearGradient
        colors={GREEN_RAMP}
        start={{ x: 0, y: 0 }}
        end={{ x: 1, y: 1 }}
        style={[styles.ring, { width: px(36), height: px(36), borderRadius: px(18) }]}
      >
        <Avatar uri={uri} gender={gender} size={px(32)} />
      </LinearGradient>
      <TableText size={px(9)} style={[pistiTextStyles.spaced, pistiTextStyles.dimText]}>
        SON ALAN
      </TableText>
      <TableText size={px(11.5)} numberOfLines={1} style={pistiTextStyles.shrinks}>
        {briefRivalName(name, SEAT_NAME_MAX)}
      </TableText>
    </View>
  );
});

/**
 * Returns the text size, and whether there is space for the avatar and the name. In a narrow column, the avatar is the
 * first to go, and then the text shrinks. If the text would get illegible, there is no space for the name either.
 */
function pillFit(px: CardTableScale['px'], width: number | undefined, name: string, text: string) {
  const full = px(12);
  // No width means a free row, where everything is shown at full size.
  if (width === undefined) return { size: full, face: true, named: true };
  // Estimates the font size at which the letters fit, taking a letter as 0.54 of the font size
  // wide. The second argument is what the other parts of the pill need, in design units. It never
  // exceeds the full size.
  const sizeFor = (letters: number, otherWidth: number) => Math.min(full, (width - px(otherWidth)) / (0.54 * letters));
  const letters = name.length + text.length;
  // Comparing with === works here because Math.min returns the very same number when the text
  // fits. The 90 units include the avatar; the 58 below don't.
  if (sizeFor(letters, 90) === full) return { size: full, face: true, named: true };
  // The limit of 9 is in real pixels, not scaled, because legibility doesn't depend on the table's
  // size. For width 150 at scale 1 and 18 letters, the size is 92 / 9.72, about 9.5, so the name
  // stays.
  const named = sizeFor(letters, 58) >= 9;
  // Without the name, only the text's letters count and 53 units are reserved. At width 140 the 18
  // letters would get 8.4, so the name goes, and 10 letters of text alone get the full 12. The
  // result is never below 9, even if the text then overflows.
  return { size: Math.max(9, sizeFor(named ? letters : text.length, named ? 58 : 53)), face: false, named };
}

interface EventPillProps extends Face, PlayedCardTexts {
  st: CardTableScale;
  /**
   * The column to stay within, in pixels. Without it the pill is centred across the whole table.
   */
  row?: { x: number; w: number };
}

export const EventPill = memo(function EventPill(props: EventPillProps) {
  const { st, row, who, mine, uri, gender, card, verb, extra, pisti, text, spokenText } = props;
  const { px } = st;
  // The band only positions the pill and takes no touches; the pill inside is as wide as its
  // content, up to the row's width.
  const band = row ? { left: row.x, width: row.w } : { left: 0, right: 0 };
  const pill = { height: px(26), borderRadius: px(13), paddingHorizontal: px(10), gap: px(5), maxWidth: row?.w };
  // The measured text has to match what is rendered below, separator included. The gold pişti pill
  // uses just the size: it has no avatar, always keeps the rival's name, and relies on
  // adjustsFontSizeToFit in a row.
  const { size, face, named } = pillFit(px, row?.w, who, extra ? `${verb} · ${extra}` : verb);
  // Called before the choice between the two pills, so the hook runs in the same order whichever
  // one is drawn.
  useReadOut(spokenText);
  return (
    <View style={[styles.eventBand, band, { top: st.yMid(498), height: px(26) }]}>
      {pisti > 0 ? (
        <View
          accessible
          accessibilityRole="text"
          accessibilityLabel={text}
          style={[styles.pill, styles.goldPill, pill]}
        >
          <Star size={px(14)} color={GOLD} />
          <TableText
            size={size}
            numberOfLines={1}
            adjustsFontSizeToFit={row !== undefined}
            style={pistiTextStyles.shrinks}
          >
            {mine ? '' : `${who} `}
            <TableText style={pistiTextStyles.goldText}>PİŞTİ</TableText>
            {mine ? ' yaptın! ' : ' yaptı! '}
            <TableText style={pistiTextStyles.mintText}>{`+${pisti} puan`}</TableText>
          </TableText>
        </View>
      ) : (
        <View style={[styles.pill, styles.greenPill, pill]}>
          {face ? <Avatar uri={uri} gender={gender} size={px(18)} /> : null}
          {named ? (
            <TableText size={size} numberOfLines={1} style={pistiTextStyles.shrinks}>
              {who}
            </TableText>
          ) : null}
          <CardTag card={card} size={size} />
          <TableText size={size} numberOfLines={1}>
            {verb}
            {extra ? <TableText style={pistiTextStyles.mintText}>{` · ${extra}`}</TableText> : null}
          </TableText>
        </View>
      )}
    </View>
  );
});

interface TurnStatusProps {
  st: CardTableScale;
  mine: boolean;
  label: string;
  spokenText?: string;
  /** Time left in the player's own turn. */
  seconds: string;
  /**
   * Line of advice under the status. It is green with a star in the player's own turn, dimmed
   * otherwise.
   */
  hint: string;
  /**
   * Room for the row in pixels. Merely setting it switches to the narrow layout, where the label
   * shrinks on one line and the hint may take two.
   */
  maxW?: number;
}

export const TurnStatus = memo(function TurnStatus(props: TurnStatusProps) {
  const { st, mine, label, spokenText, seconds, hint, maxW } = props;
  const { px } = st;
  useReadOut(spokenText);
  const narrow = maxW !== undefined;
  // In the player's own turn a star of 12 and a gap of 5 stand before the hint, so 17 units are
  // taken off. With 150 available at scale 1 the hint gets 133, and 150 in the rival's turn.
  const hintW = narrow ? Math.min(px(196), maxW - (mine ? px(17) : 0)) : px(196);
  return (
    <>
      <View style={[styles.row, { left: st.x(80), top: st.yBot(544), height: px(26), gap: px(8), maxWidth: maxW }]}>
        <View
          style={[
            styles.pill,
            styles.turnPill,
            mine && styles.myTurn,
            { height: px(24), borderRadius: px(12), paddingHorizontal: px(10), gap: px(6) },
          ]}
        >
          <View style={[mine ? styles.liveDot : styles.dot, { width: px(7), height: px(7), borderRadius: px(4) }]} />
          <TableText
            size={px(11)}
            numberOfLines={narrow ? 1 : undefined}
            adjustsFontSizeToFit={narrow}
            style={[styles.turnText, !mine && pistiTextStyles.dimText]}
          >
            {label}
          </TableText>
        </View>
        {mine && seconds ? (
          <TableText size={px(17)} style={pistiTextStyles.digits}>
            {seconds}
          </TableText>
        ) : null}
      </View>
      <View style={[styles.row, { left: st.x(80), top: st.yBot(576), gap: px(5) }]}>
        {mine ? <Star size={px(12)} color={MINT} /> : null}
        <TableText
          size={px(11.5)}
          numberOfLines={narrow ? 2 : 1}
          style={[{ maxWidth: hintW }, mine ? pistiTextStyles.mintText : pistiTextStyles.dimText]}
        >
          {hint}
        </TableText>
      </View>
    </>
  );
});

interface BobTagProps {
  text: string;
  /** In design units. */
  width: number;
  /**
   * The scale function of the hand card's surroundings; positions are relative to the card's own
   * corner.
   */
  p: CardTableScale['px'];
  /** Floating animation. */
  bob?: ReturnType<typeof backAndForthAnimation> | false;
  /**
   * Picks the gold ramp with matching text colour instead of the green one.
   */
  gold: boolean;
}

/** A tag that floats over a hand card and says what the card would do. */
export function BobTag({ text, width, p, bob, gold }: BobTagProps) {
  // On a small table, text shrinks less than everything else, so it may widen the tag.
  const position = { left: p(-HAND_W), top: p(-27), width: p(3 * HAND_W), height: p(20) };
  // A minimum, not a fixed width: longer text widens the coloured part. It stays centred, as the
  // invisible box around it reaches one card width to either side. For a card 60 wide the box runs
  // from −60 to 120, with its middle at 30, the card's own middle.
  const fill = { minWidth: p(width), paddingHorizontal: p(6), borderRadius: p(10) };
  return (
    <Animated.View style={[styles.tag, position, bob]}>
      <LinearGradient colors={gold ? GOLD_RAMP : GREEN_RAMP} style={[styles.tagFill, fill]}>
        <TableText size={text.length > 6 ? p(10) : p(10.5)} style={[styles.tagText, gold && pistiTextStyles.onGold]}>
          {text}
        </TableText>
      </LinearGradient>
    </Animated.View>
  );
}

/**
 * Stroke settings for the flag icon. Declared below ScoreBar, which is fine because it is read
 * only when the component renders.
 */
const line = { fill: 'none', strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

/**
 * Pieces such as pill and half set the shared shape and are combined with a colour style. In those
 * lists the later entry wins, so myTurn has to follow turnPill to change its border.
 */
const styles = StyleSheet.create({
  row: { position: 'absolute', flexDirection: 'row', alignItems: 'center' },
  scoreBar: {
    position: 'absolute',
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: CAPSULE_FILL,
    borderWidth: 1,
    borderColor: 'rgba(245, 197, 66, 0.45)',
    boxShadow: '0px 4px 12px rgba(0, 0, 0, 0.3)',
  },
  half: { flex: 1, flexDirection: 'row', ...centredContentStyle },
  faint: { backgroundColor: 'rgba(255, 255, 255, 0.08)' },
  dash: { textAlign: 'center', color: DIM_TEXT },
  scoreGlow: {
    position: 'absolute',
    left: -2,
    top: -2,
    right: -2,
    bottom: -2,
    borderWidth: 2,
    borderColor: GOLD,
    boxShadow: '0px 0px 18px rgba(245, 197, 66, 0.9)',
    pointerEvents: 'none',
  },
  targetPill: { position: 'absolute', flexDirection: 'row', ...centredContentStyle },
  target: { color: GOLD, letterSpacing: 0.6 },
  lastTaker: { position: 'absolute', alignItems: 'center' },
  ring: { ...centredContentStyle, boxShadow: '0px 0px 12px rgba(52, 211, 153, 0.55)' },
  eventBand: { position: 'absolute', ...centredContentStyle, pointerEvents: 'none' },
  pill: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  goldPill: { backgroundColor: 'rgba(74, 42, 5, 0.88)', borderColor: 'rgba(245, 197, 66, 0.7)' },
  greenPill: { backgroundColor: CAPSULE_FILL, borderColor: 'rgba(110, 231, 183, 0.3)' },
  turnPill: { flexShrink: 1, backgroundColor: CAPSULE_FILL, borderColor: 'rgba(255, 255, 255, 0.14)' },
  myTurn: { borderColor: 'rgba(110, 231, 183, 0.6)' },
  turnText: { flexShrink: 1, letterSpacing: 0.3 },
  dot: { backgroundColor: '#94A3B8' },
  liveDot: { backgroundColor: MINT, boxShadow: '0px 0px 8px #6EE7B7' },
  tag: { position: 'absolute', alignItems: 'center', pointerEvents: 'none' },
  tagFill: { flex: 1, ...centredContentStyle, boxShadow: '0px 3px 8px rgba(0, 0, 0, 0.35)' },
  tagText: { fontWeight: '900', letterSpacing: 0.3 },
});
