/*
 * Draws the badges of the batak table: the bid chip, the trump badge, the bid badge and the score
 * table. Each takes its position from `geo` and its contents from props, and keeps no state. They
 * are memoized, so they render again only if a prop changes identity, which includes `geo` and
 * `rows`. Each badge is a single accessible element with its own spoken label, because the visible
 * texts are shortened or split up.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { memo, type ReactNode, useId } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { interpolate, type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import Svg, { Circle, Defs, Path, RadialGradient, Stop } from 'react-native-svg';
import { GavelIcon } from '../../table/lobby/lobbyIcons';
import { briefName, nameThatFits, SEAT_NAME_MAX } from '../../table/match/seatNames';
import { TableText } from '../../table/match/tableText';
import { SuitIcon } from '../cards/suits';
import type { Suit } from '../cards/suitsAndRanks';
import type { BatakGeometry } from './geometry';
import {
  BATAK_BORDER_COLOR,
  CAPSULE_FILL,
  centredContentStyle,
  DIM_TEXT,
  GOLD,
  LOSS_COLOR,
  PALE_GOLD,
  VIOLET,
} from './look';
import { type ScoreLineData, scoreText } from './tableTexts';

interface CoinBgProps {
  size: number;
  /**
   * Width of the gold ring, in the same unit as `size`. 0 draws no ring.
   */
  rim?: number;
  children?: ReactNode;
}

/** A cream coin, used for the bid chip and for trumps. */
export function CoinBg({ size, rim = 0, children }: CoinBgProps) {
  // Each coin needs its own gradient id, because ids are shared by the whole page in a browser.
  // React's ids can contain punctuation that would break the `url(#…)` reference, so it is
  // removed.
  const id = useId().replace(/\W/g, '');
  // The drawing is 100 units wide at any size, so the rim is converted. For size 76 and rim 2, the
  // stroke is 2.63 wide and its radius 48.68. Half the stroke reaches outwards, so the ring ends
  // exactly at the coin's edge, at 50, and isn't clipped.
  return (
    <View style={{ width: size, height: size }}>
      <Svg width={size} height={size} viewBox="0 0 100 100" style={StyleSheet.absoluteFill}>
        <Defs>
          <RadialGradient id={id} cx="36%" cy="30%" r="75%">
            <Stop offset={0} stopColor="#FFFFFF" />
            <Stop offset={0.5} stopColor="#FFFDF7" />
            <Stop offset={1} stopColor="#EADFC8" />
          </RadialGradient>
        </Defs>
        <Circle cx={50} cy={50} r={50} fill={`url(#${id})`} />
        {rim > 0 ? (
          <Circle
            cx={50}
            cy={50}
            r={50 - (50 * rim) / size}
            fill="none"
            stroke={GOLD}
            strokeWidth={(100 * rim) / size}
          />
        ) : null}
      </Svg>
      {/* As large as the coin, to centre the children on it. */}
      <View style={[StyleSheet.absoluteFill, centredContentStyle]}>{children}</View>
    </View>
  );
}

/**
 * In design units. The chip's `viewBox` and the 46 in its circle and wedges, which is half of
 * this, have to change with it.
 */
const CHIP_SIZE = 92;
/**
 * Leaves a ring of (92 - 76) / 2 = 8 units around the coin, the only part of the wedges that stays
 * visible.
 */
const COIN_SIZE = 76;

/** Light wedges around the rim, as on a casino chip. */
const WEDGES = Array.from({ length: 8 }, (_, i) => {
  // Returns a point on the rim, clockwise from the top: 0 degrees gives "46.00 0.00" and 90
  // degrees "92.00 46.00". The cosine is subtracted because y grows downwards in SVG.
  const pointAt = (degrees: number) => {
    const angle = (degrees * Math.PI) / 180;
    return `${(46 + 46 * Math.sin(angle)).toFixed(2)} ${(46 - 46 * Math.cos(angle)).toFixed(2)}`;
  };
  // Goes from the centre to the rim, 14 degrees clockwise along it, and back. Wedge 1 spans 45 to
  // 59 degrees, which leaves a gap of 31 degrees before the next one.
  return `M46 46L${pointAt(i * 45)}A46 46 0 0 1 ${pointAt(i * 45 + 14)}Z`;
}).join('');

interface BidChipProps {
  geo: BatakGeometry;
  /** 0 if nobody has bid yet. */
  value: number;
  /**
   * Text of the capsule below the chip. It isn't part of the chip's spoken label.
   */
  sub: string;
}

/**
 * A value of 0 shows a dash and is spoken as no bid yet. The capsule is a sibling of the chip in a
 * row of its own, which keeps it centred whatever the length of its text.
 */
export const BidChip = memo(function BidChip({ geo, value, sub }: BidChipProps) {
  const { p, chip, chipRow } = geo;
  return (
    <>
      <View
        accessible
        accessibilityRole="text"
        accessibilityLabel={value ? `İhale ${value}` : 'İhale henüz yok'}
        style={[
          styles.chip,
          { left: chip.cx - p(CHIP_SIZE / 2), top: chip.top, width: p(CHIP_SIZE), height: p(CHIP_SIZE) },
        ]}
      >
        <Svg width={p(CHIP_SIZE)} height={p(CHIP_SIZE)} viewBox="0 0 92 92" style={StyleSheet.absoluteFill}>
          <Circle cx={46} cy={46} r={46} fill="#6D28D9" />
          <Path d={WEDGES} fill="#F5F3FF" />
        </Svg>
        <CoinBg size={p(COIN_SIZE)} rim={p(2)}>
          <TableText size={p(9.5)} style={styles.chipWord}>
            İHALE
          </TableText>
          <TableText size={p(34)} style={[styles.chipValue, { lineHeight: p(38) }]}>
            {value || '–'}
          </TableText>
        </CoinBg>
      </View>
      <View style={[styles.row, { ...chipRow, top: chip.subTop, height: p(22) }]}>
        <View style={[styles.capsule, { height: p(22), borderRadius: p(11), paddingHorizontal: p(11) }]}>
          <TableText size={p(11.5)} numberOfLines={1} style={styles.shrinks}>
            {sub}
          </TableText>
        </View>
      </View>
    </>
  );
});

interface TrumpBadgeProps {
  geo: BatakGeometry;
  trump: Suit | null;
  /**
   * Also the whole spoken label after "Koz:", so it has to make sense without the suit icon.
   */
  sub: string;
  /** Runs from 0 to 1 when the trump is announced. */
  pop: SharedValue<number>;
}

export const TrumpBadge = memo(function TrumpBadge({ geo, trump, sub, pop }: TrumpBadgeProps) {
  const { p } = geo;
  // The scale is 1 at both ends, so the badge has its normal size before and after the animation.
  // In between it grows to 1.12 at 0.35 and dips to 0.97 at 0.7; at 0.175 it is 1.06. Reanimated
  // applies this without rendering the component again.
  const popping = useAnimatedStyle(() => ({
    transform: [{ scale: interpolate(pop.value, [0, 0.35, 0.7, 1], [1, 1.12, 0.97, 1]) }],
  }));
  // Until a trump is known, the coin shows a question mark. The texts fill the space that the coin
  // leaves, so the coin stays at the right end.
  return (
    <Animated.View
      accessible
      accessibilityRole="text"
      accessibilityLabel={`Koz: ${sub}`}
      style={[styles.place, { left: geo.trump.x, top: geo.trump.y, width: geo.trump.w, height: p(50) }, popping]}
    >
      <LinearGradient
        colors={['rgba(139, 92, 246, 0.62)', 'rgba(91, 33, 182, 0.62)']}
        style={[styles.trump, { borderRadius: p(25), paddingLeft: p(13), paddingRight: p(6), gap: p(3) }]}
      >
        <View style={styles.fill}>
          <TableText size={p(17)} style={{ lineHeight: p(20) }}>
            Koz
          </TableText>
          <TableText size={p(9.5)} numberOfLines={1} adjustsFontSizeToFit style={styles.muted}>
            {sub}
          </TableText>
        </View>
        <CoinBg size={p(36)} rim={p(1.5)}>
          {trump ? (
            <SuitIcon suit={trump} size={p(21)} />
          ) : (
            <TableText size={p(20)} style={styles.unknown}>
              ?
            </TableText>
          )}
        </CoinBg>
      </LinearGradient>
    </Animated.View>
  );
});

interface BidBadgeProps {
  geo: BatakGeometry;
  /**
   * The bidder's full name as it is spoken. The badge shows a shortened form.
   */
  text: string;
  /**
   * An empty string leaves out the bid, both on screen and in the spoken label.
   */
  value: string;
}

/**
 * Longest name that leaves space for the word "İhale:", in characters. The badge omits the word before a longer name,
 * because its gavel icon means the same.
 */
const MAX_SHORT_NAME_LENGTH = 5;

export const BidBadge = memo(function BidBadge({ geo, text, value }: BidBadgeProps) {
  const { p, bidBadge, trump } = geo;
  // `trim` removes the space that an empty value would leave at the end.
  const spokenText = `${text} ${value}`.trim();
  // The length is checked after shortening, so a long name can still keep the word "İhale:" if its
  // short form has at most 5 characters.
  const name = briefName(text, SEAT_NAME_MAX);
  // The spoken label starts with "İhale:" even if the visible word is left out, because the icon
  // says nothing to a screen reader. The badge is as wide as the trump badge.
  return (
    <View
      accessible
      accessibilityRole="text"
      accessibilityLabel={`İhale: ${spokenText}`}
      style={[
        styles.bid,
        { left: bidBadge.x, top: bidBadge.y, width: trump.w, height: p(30) },
        { borderRadius: p(15), paddingHorizontal: p(7), gap: p(3.5) },
      ]}
    >
      <GavelIcon size={p(13)} color={GOLD} />
      {name.length > MAX_SHORT_NAME_LENGTH ? null : <TableText size={p(11.5)}>İhale:</TableText>}
      {/* A long name shrinks, but the bid after it never does. */}
      <TableText size={p(11.5)} adjustsFontSizeToFit minimumFontScale={0.75} style={[styles.gold, styles.shrinks]}>
        {name}
      </TableText>
      {value ? (
        <TableText size={p(11.5)} style={styles.gold}>
          {value}
        </TableText>
      ) : null}
    </View>
  );
});

interface ScoreTableProps {
  geo: BatakGeometry;
  round: number;
  deals: number;
  /**
   * Shown in the given order. The first row gets the crown if its score is above 0, so the leader
   * has to come first.
   */
  rows: readonly ScoreLineData[];
}

/** Approximate width of a row's padding and its score, in design units. */
const BESIDE_NAME_W = 34;

/**
 * Names are cut to the width beside the score, assuming that the text may shrink to 0.75. That
 * number has to match `minimumFontScale`, or names would be cut too early or too late. Rows are
 * keyed by position, which is enough because they hold no state.
 */
export const ScoreTable = memo(function ScoreTable({ geo, round, deals, rows }: ScoreTableProps) {
  const { p, score } = geo;
  // Uses the full names, whereas the visible ones may be cut to fit.
  const spokenText = rows.map((row) => `${row.name} ${scoreText(row.score)}`).join(', ');
  return (
    <View
      accessible
      accessibilityRole="text"
      accessibilityLabel={`Puan tablosu. ${spokenText}. El ${round} / ${deals}`}
      style={[
        styles.scores,
        { left: score.x, top: score.y, width: score.w, borderRadius: p(12) },
        { paddingHorizontal: p(4), paddingTop: p(4), paddingBottom: p(4) },
      ]}
    >
      <View style={[styles.line, { height: p(17), paddingHorizontal: p(4) }]}>
        <TableText size={p(9)} style={[styles.fill, styles.spaced]}>
          PUAN
        </TableText>
        <View style={[styles.dealNo, { height: p(14), borderRadius: p(7), paddingHorizontal: p(5) }]}>
          <TableText size={p(8.5)}>{`El ${round} / ${deals}`}</TableText>
        </View>
      </View>
      {rows.map((row, index) => (
        <View
          key={index}
          style={[
            styles.line,
            row.me && styles.myLine,
            { height: p(18), paddingHorizontal: p(4), gap: p(3), borderRadius: p(6) },
          ]}
        >
          {index === 0 && row.score > 0 ? <Crown w={p(11)} h={p(7)} color={GOLD} /> : null}
          <TableText
            size={p(10.5)}
            adjustsFontSizeToFit
            minimumFontScale={0.75}
            style={[styles.fill, row.me && styles.pale]}
          >
            {nameThatFits(row.name, score.w - p(BESIDE_NAME_W), p(10.5), 0.75)}
          </TableText>
          <TableText size={p(11.5)} style={[styles.digits, row.score < 0 && styles.loss]}>
            {scoreText(row.score)}
          </TableText>
        </View>
      ))}
    </View>
  );
});

/**
 * The path is drawn in a box of 24 by 14 units and keeps its proportions. At 11 by 7, the width is
 * the limit, so the crown is scaled by 0.46 and centred vertically.
 */
export const Crown = ({ w, h, color }: { w: number; h: number; color: string }) => (
  <Svg width={w} height={h} viewBox="0 0 24 14">
    <Path d="M1 3.2L6.4 6.6L12 .6L17.6 6.6L23 3.2L20.6 13.4H3.4Z" fill={color} />
  </Svg>
);

/**
 * Holds only what doesn't depend on the table's size. Scaled lengths are set inline from `geo`.
 * `tabular-nums` gives all digits the same width, so scores line up across rows.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  shrinks: { flexShrink: 1 },
  place: { position: 'absolute' },
  row: { position: 'absolute', ...centredContentStyle },
  muted: { color: DIM_TEXT, fontWeight: '700' },
  gold: { color: GOLD },
  pale: { color: PALE_GOLD },
  loss: { color: LOSS_COLOR },
  spaced: { letterSpacing: 0.8, color: DIM_TEXT },
  digits: { fontWeight: '900', fontVariant: ['tabular-nums'] },

  chip: {
    position: 'absolute',
    ...centredContentStyle,
    borderRadius: 999,
    boxShadow: '0px 8px 18px rgba(6, 2, 16, 0.5)',
  },
  chipWord: { color: VIOLET, letterSpacing: 0.8 },
  chipValue: { color: '#4C1D95', fontWeight: '900' },
  capsule: { ...centredContentStyle, backgroundColor: CAPSULE_FILL, borderWidth: 1, borderColor: BATAK_BORDER_COLOR },

  trump: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    borderWidth: 1,
    borderColor: 'rgba(245, 197, 66, 0.7)',
  },
  unknown: { color: VIOLET },
  bid: {
    position: 'absolute',
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: CAPSULE_FILL,
    borderWidth: 1,
    borderColor: 'rgba(245, 197, 66, 0.55)',
  },
  scores: { position: 'absolute', backgroundColor: CAPSULE_FILL, borderWidth: 1, borderColor: BATAK_BORDER_COLOR },
  line: { flexDirection: 'row', alignItems: 'center' },
  myLine: { backgroundColor: 'rgba(245, 197, 66, 0.14)' },
  dealNo: { ...centredContentStyle, backgroundColor: 'rgba(139, 92, 246, 0.5)' },
});
