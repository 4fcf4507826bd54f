/*
 * Builds the cards, value pills, point rows, sample ranking and prize card that make up a guide's
 * points and rules tabs. The components keep no state: they turn props into views and leave out an
 * optional text that is missing or empty. Larger pieces are composed from smaller ones, so
 * `InfoCard` wraps its content in `Card`, `PointRow` ends in a `ValuePill`, and `PrizeCard` shows
 * a `Coin`. Their looks come from two style sheets, the exported `p` and the private `styles`.
 */
import { Children, type ReactNode } from 'react';
import {
  Image,
  type StyleProp,
  StyleSheet,
  Text,
  type TextProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import Svg, { Polygon } from 'react-native-svg';
import { COIN_IMAGE } from '../../ui/Coin';
import { kfTwinkle } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { Face } from './Face';
import { at, bg } from './sceneStyles';

// ---- Cards of the points and rules tabs

interface CardProps {
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/**
 * `style` comes after `p.card`, so a caller can override a single value, such as the gap of 12
 * between children, and keep the rest.
 */
export const Card = ({ children, style }: CardProps) => <View style={[p.card, style]}>{children}</View>;

/**
 * The role makes screen readers announce the text as a heading. The props are spread after it, so
 * a caller that passes its own role replaces this one.
 */
const Heading = (props: TextProps) => <Text accessibilityRole="header" {...props} />;

interface CardTitleProps {
  title: string;
  sub?: string;
  kicker?: boolean;
  /** Colour of a title with `kicker`. Other titles ignore it. */
  color?: string;
}

/**
 * With `kicker`, the title takes the small navy style, and `color` replaces only the navy because
 * it comes later in the array. An empty `sub` counts as missing, so it adds neither a blank line
 * nor the gap of 2.
 */
export const CardTitle = ({ title, sub, kicker = false, color }: CardTitleProps) => (
  <View style={styles.lines}>
    <Heading style={kicker ? [p.kicker, color ? { color } : null] : p.h3}>{title}</Heading>
    {sub ? <Text style={p.sub}>{sub}</Text> : null}
  </View>
);

interface InfoCardProps extends CardProps {
  icon: ReactNode;
  title: string;
  text?: string;
}

/**
 * The children go below the row with the icon and texts, across the full width of the card and
 * separated by the card's own gap. The texts take the width that the icon leaves, so a long text
 * wraps inside the card.
 */
export const InfoCard = ({ icon, title, text, children, style }: InfoCardProps) => (
  <Card style={style}>
    <View style={styles.info}>
      {icon}
      <View style={styles.grow}>
        <Heading style={p.h3}>{title}</Heading>
        {text ? <Text style={p.body}>{text}</Text> : null}
      </View>
    </View>
    {children}
  </Card>
);

interface IconBoxProps {
  children?: ReactNode;
  /**
   * Replaces background and border together, so both colours are required. Without it the box
   * keeps the pale grey of `p.iconBox`.
   */
  tint?: { bg: string; border: string };
}

export const IconBox = ({ children, tint }: IconBoxProps) => (
  <View style={[p.iconBox, tint ? { backgroundColor: tint.bg, borderColor: tint.border } : null]}>{children}</View>
);

// ---- Chips

export const Coin = ({ size = 20, style }: { size?: number; style?: StyleProp<ViewStyle> }) => (
  <View style={[{ width: size, height: size }, style]}>
    <Image source={COIN_IMAGE} resizeMode="contain" style={{ width: size, height: size }} />
  </View>
);

interface ChipAmountProps {
  value: string;
  big?: boolean;
  color?: string;
}

/**
 * The default `NAVY` is declared further down. That works because a default value is evaluated
 * when the component renders, after the whole module has loaded. `big` enlarges only the text,
 * from 14 to 16, while the coin stays at 18.
 */
export const ChipAmount = ({ value, big = false, color = NAVY }: ChipAmountProps) => (
  <View style={styles.amount}>
    <Coin size={18} />
    <Text style={[styles.heavy, big ? styles.bigAmount : styles.smallAmount, { color }]}>{value}</Text>
  </View>
);

/** Operators and words in a formula. */
export const Op = ({ children, style }: { children: ReactNode; style?: StyleProp<TextStyle> }) => (
  <Text style={[styles.heavy, styles.smallAmount, styles.op, style]}>{children}</Text>
);

// ---- Rows of points

/** Colours of the value in a row of points. Red is for losses and penalties. */
const TONES = {
  red: { backgroundColor: '#FEF2F2', borderColor: '#FECACA', color: '#DC2626' },
  gold: { backgroundColor: '#FFFBEB', borderColor: '#FDE68A', color: '#B45309' },
  green: { backgroundColor: '#ECFDF5', borderColor: '#A7F3D0', color: '#059669' },
  plain: { backgroundColor: '#F1F5F9', borderColor: '#E2E8F0', color: '#1B2A4A' },
  blue: { backgroundColor: '#EFF6FF', borderColor: '#BFDBFE', color: '#1D4ED8' },
  violet: { backgroundColor: '#F5F3FF', borderColor: '#DDD6FE', color: '#6D28D9' },
  pink: { backgroundColor: '#FDF2F8', borderColor: '#FBCFE8', color: '#BE185D' },
} as const;
/**
 * Derived from the keys of `TONES`, so a new entry there becomes a valid tone without another
 * edit.
 */
export type ValuePillTone = keyof typeof TONES;

export function ValuePill({ tone = 'plain', children }: { tone?: ValuePillTone; children: ReactNode }) {
  // The text colour is split from the box colours because a `View` does not pass a colour on to
  // the `Text` inside it. For `red`, the box gets #FEF2F2 with the border #FECACA, and the text
  // gets #DC2626.
  const { color, ...box } = TONES[tone];
  return (
    <View style={[p.pill, box]}>
      <Text numberOfLines={1} style={[p.pillText, { color }]}>
        {children}
      </Text>
    </View>
  );
}

interface PointRowProps {
  icon?: ReactNode;
  title: string;
  sub?: string;
  /**
   * Null or undefined leaves out the pill. Zero still gets one, because the row compares with null
   * instead of testing for a truthy value.
   */
  value?: string | number | null;
  tone?: ValuePillTone;
}

/**
 * A missing `tone` is handed on as undefined, which the default in `ValuePill` turns into `plain`.
 * The texts flex and the pill does not shrink, so a long title wraps instead of squeezing the
 * value.
 */
export const PointRow = ({ icon, title, sub, value, tone }: PointRowProps) => (
  <View style={p.row}>
    {icon}
    <View style={styles.rowTexts}>
      <Text style={p.rowTitle}>{title}</Text>
      {sub ? <Text style={p.rowSub}>{sub}</Text> : null}
    </View>
    {value == null ? null : <ValuePill tone={tone}>{value}</ValuePill>}
  </View>
);

// ---- A sample ranking

export interface SampleRankingEntry {
  /**
   * Also serves as the React key of the row, so names must be unique within a list.
   */
  name: string;
  value: string;
  /**
   * Adds the green background, the crown and the heavier name. The rank does not depend on it, so
   * several entries may have it.
   */
  win?: boolean;
  /**
   * Colours only the value. It is applied after `win`, so red prevails if both are set.
   */
  bad?: boolean;
  note?: string;
}

/**
 * Points in a view box of 24 by 21. They stay at least 2 units from its edges, which leaves room
 * for the half of the 1.4 wide outline that lies outside the shape.
 */
const CROWN = '2,6 7,10.5 12,2 17,10.5 22,6 19.8,18.5 4.2,18.5';

/**
 * The drawing is scaled evenly to fit the given size. At 18 by 16 the width decides: 18 / 24 gives
 * 0.75, while the height would allow 0.76.
 */
export const Crown = ({ width = 18, height = 16 }: { width?: number; height?: number }) => (
  <Svg width={width} height={height} viewBox="0 0 24 21">
    <Polygon points={CROWN} fill="#F5C542" stroke="#B45309" strokeWidth={1.4} strokeLinejoin="round" />
  </Svg>
);

/**
 * The rank is the position in `rows`, so the caller must pass the entries already in order. The
 * first gets 1 and no divider above it. The note is nested in the `Text` of the name, so both
 * share one line and are cut off together when space runs out.
 */
export const RankList = ({ rows, caption }: { rows: readonly SampleRankingEntry[]; caption?: string }) => (
  <View style={styles.ranking}>
    <View style={p.rankBox}>
      {rows.map(({ name, value, win, bad, note }, index) => (
        <View key={name} style={[p.rankRow, index > 0 && p.rankDivider, win && styles.winRow]}>
          <Text style={[p.rankNo, win && styles.win]}>{index + 1}</Text>
          <Face name={name} size={28} />
          <Text numberOfLines={1} style={[p.rankName, win && styles.heavy]}>
            {name}
            {note ? <Text style={p.rankNote}>{`  ${note}`}</Text> : null}
          </Text>
          {win ? <Crown /> : null}
          <Text style={[p.rankValue, win && styles.win, bad && styles.bad]}>{value}</Text>
        </View>
      ))}
    </View>
    {caption ? <Text style={p.caption}>{caption}</Text> : null}
  </View>
);

// ---- The card about the prize

interface PrizeCardProps {
  kicker?: string;
  title: string;
  text?: string;
  formula?: ReactNode;
  /**
   * End colour of the background gradient. It is inserted into a CSS gradient string, so it must
   * be a colour that is valid there.
   */
  tint?: string;
}

/**
 * `Children.toArray` flattens arrays in `formula`, gives their elements keys and drops null and
 * booleans, so the pieces line up in the centred row with a gap of 8. Plain strings must be
 * wrapped, for example in `Op`, because React Native allows text only inside a `Text`.
 */
export const PrizeCard = ({ kicker = 'ÖDÜL', title, text, formula, tint = '#FFEFE8' }: PrizeCardProps) => (
  <View style={[p.prize, bg(`linear-gradient(100deg, #FFF7E0 0%, ${tint} 100%)`)]}>
    <View style={p.row}>
      <View style={p.prizeIcon}>
        <Coin size={28} />
      </View>
      <View style={styles.rowTexts}>
        <Text style={p.prizeKicker}>{kicker}</Text>
        <Heading style={p.prizeTitle}>{title}</Heading>
      </View>
    </View>
    {text ? <Text style={p.prizeText}>{text}</Text> : null}
    {formula ? <View style={p.formula}>{Children.toArray(formula)}</View> : null}
  </View>
);

// ---- Light

interface SparkleProps {
  x: number;
  y: number;
  size?: number;
  color?: string;
  dur?: number;
  delay?: number;
}

/**
 * Eight points in a view box of 10 by 10. Four tips touch the middle of the edges, and the four
 * points between them lie only 1.2 units from the centre on each axis, which keeps the rays thin.
 */
const STAR = '5,0 6.2,3.8 10,5 6.2,6.2 5,10 3.8,6.2 0,5 3.8,3.8';

/**
 * `x` and `y` are the top left corner. To centre a sparkle of size 8 on (100, 60), pass 96 and 56.
 */
export const Sparkle = ({ x, y, size = 8, color = '#FFE08A', dur = 2600, delay = 0 }: SparkleProps) => (
  <A kf={kfTwinkle} dur={dur} delay={delay} still={{ opacity: 0.6 }} style={at(x, y, size, size)}>
    <Svg width={size} height={size} viewBox="0 0 10 10">
      <Polygon points={STAR} fill={color} />
    </Svg>
  </A>
);

/**
 * Must stay above `p`, which reads both constants while the module loads. Below it, the import
 * would throw.
 */
const NAVY = '#1B2A4A';
const INK = '#121826';

/** Styles shared by the points and rules tabs. */
export const p = StyleSheet.create({
  card: {
    gap: 12,
    padding: 16,
    borderRadius: 20,
    backgroundColor: '#FFFFFF',
    boxShadow: '0 4px 14px rgba(27, 42, 74, 0.07)',
  },
  kicker: { color: NAVY, fontSize: 11, lineHeight: 14, fontWeight: '900', letterSpacing: 1.2 },
  h3: { color: INK, fontSize: 15, lineHeight: 19, fontWeight: '900' },
  sub: { color: '#64748B', fontSize: 12.5, lineHeight: 16, fontWeight: '500' },
  body: { color: '#475569', fontSize: 13.5, lineHeight: 19, fontWeight: '500' },
  caption: { color: '#7C8AA0', fontSize: 12, lineHeight: 16 },
  pill: {
    height: 26,
    flexShrink: 0,
    justifyContent: 'center',
    paddingHorizontal: 10,
    borderRadius: 13,
    borderWidth: 1,
  },
  pillText: { fontSize: 12.5, lineHeight: 14, fontWeight: '900' },
  iconBox: {
    width: 40,
    height: 40,
    flexShrink: 0,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    borderWidth: 1,
    borderColor: '#E2E8F0',
    backgroundColor: '#F8FAFC',
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  rowTitle: { color: INK, fontSize: 14, lineHeight: 18, fontWeight: '900' },
  rowSub: { color: '#64748B', fontSize: 12.5, lineHeight: 16, fontWeight: '500' },
  rankBox: {
    overflow: 'hidden',
    borderRadius: 14,
    borderWidth: 1,
    borderColor: '#E2E8F0',
    backgroundColor: '#F8FAFC',
  },
  rankRow: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingVertical: 8, paddingHorizontal: 12 },
  rankDivider: { borderTopWidth: 1, borderTopColor: '#E2E8F0' },
  rankNo: { width: 18, color: '#7C8AA0', fontSize: 13, fontWeight: '900' },
  rankName: { flex: 1, color: NAVY, fontSize: 14, fontWeight: '700' },
  rankNote: { color: '#7C8AA0', fontSize: 12, fontWeight: '500' },
  rankValue: { minWidth: 48, color: NAVY, fontSize: 14, fontWeight: '900', textAlign: 'right' },
  prize: { gap: 12, padding: 16, borderRadius: 20, borderWidth: 1, borderColor: '#F3DE9E' },
  prizeIcon: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    backgroundColor: '#FFFFFF',
  },
  prizeKicker: { color: '#8A6416', fontSize: 12, lineHeight: 14, fontWeight: '900', letterSpacing: 1.2 },
  prizeTitle: { color: INK, fontSize: 18, lineHeight: 23, fontWeight: '900' },
  prizeText: { color: '#6B5A33', fontSize: 13.5, lineHeight: 19, fontWeight: '500' },
  formula: {
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    borderRadius: 14,
    backgroundColor: 'rgba(255, 255, 255, 0.7)',
  },
});

/**
 * `smallAmount` is shared by `ChipAmount` and `Op`, so amounts and operators in a formula have the
 * same height. `winRow`, `win` and `bad` repeat the green and red of `TONES`; change them
 * together.
 */
const styles = StyleSheet.create({
  lines: { gap: 2 },
  info: { flexDirection: 'row', gap: 12 },
  grow: { flex: 1, gap: 4 },
  rowTexts: { flex: 1, gap: 1 },
  amount: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  heavy: { fontWeight: '900' },
  smallAmount: { fontSize: 14, lineHeight: 16 },
  bigAmount: { fontSize: 16, lineHeight: 18 },
  op: { color: '#94A3B8' },
  ranking: { gap: 8 },
  winRow: { backgroundColor: '#ECFDF5' },
  win: { color: '#059669' },
  bad: { color: '#DC2626' },
});
