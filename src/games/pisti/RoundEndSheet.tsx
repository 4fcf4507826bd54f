/*
 * Shows the counted result of a finished pişti round as a modal panel over a dimmed table. One
 * props object is passed whole from the panel to the header, the table of points and the totals,
 * so a value such as the scale or the seat is read from the same place in all of them. Without a
 * layout the three parts are stacked in one column; with one, the table stands on the left and the
 * header and totals on the right. The seat picks the player's own tally and one minus the seat
 * picks the opponent's. The totals part also holds the button for the next round and composes the
 * sentence that is read out.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { memo, type ReactNode, useEffect } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withDelay, withTiming } from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';
import { NextRound } from '../../table/match/NextRound';
import { RoundEndLayer } from '../../table/match/RoundEndLayer';
import { TableText } from '../../table/match/tableText';
import { useReadOut } from '../../ui/useReadOut';
import { CardBack, CardChip } from '../cards/CardFace';
import type { CardTableScale } from '../cards/layers';
import { PANEL_LAND_H, PANEL_LAND_W, type RoundEndPanelLayout } from './geometry';
import { GOLD, GREEN_RAMP, MINT } from './look';
import { makeCard, type PistiTally } from './rules/cards';
import { Star } from './Twinkle';

/**
 * Some of these props are not read by name here: matchOver, secondsLeft, ready and onNext reach
 * NextRound only because Totals spreads its props into it. Renaming one must therefore match what
 * NextRound takes.
 */
export interface PistiRoundEndProps {
  st: CardTableScale;
  /** Undefined in portrait. */
  layout?: RoundEndPanelLayout;
  round: number;
  /**
   * Indexed by seat, with one entry per player. It must hold entries 0 and 1, since both are read
   * without a check.
   */
  tally: readonly PistiTally[];
  /**
   * Must be 0 or 1, because the opponent is found as 1 - mySeat.
   */
  mySeat: number;
  oppName: string;
  /**
   * The cards that went to the last taker at the end of the round: which seat got them and how
   * many. Null leaves the row out of the table.
   */
  leftover: { seat: number; count: number } | null;
  /**
   * Named from the player's point of view, unlike tally, so these need no lookup by seat.
   */
  scores: { me: number; opp: number };
  target: number;
  matchOver: boolean;
  secondsLeft?: number;
  /** Disables the button for the next round, because the player is already waiting for it. */
  ready: boolean;
  onNext: () => void;
}

/**
 * The portrait row height in design units, and also the height that the icons are drawn for. Table
 * divides by it to scale the icons, so changing it resizes them in landscape too.
 */
const ROW_H = 34;
/**
 * Six point rows take 180 units at this height instead of 204, which makes the table 24 units
 * shorter on a low screen.
 */
const LANDSCAPE_ROW_H = 30;

/** Shows both players' points of a finished round, side by side. */
export const PistiRoundEnd = memo(function PistiRoundEnd(props: PistiRoundEndProps) {
  const { st, layout } = props;
  const { px } = st;
  const progress = useSharedValue(0);
  // Runs once per mount, since the shared value keeps its identity between renders. The panel
  // waits 150 ms, then takes 280 ms to fade in, so it stands still after 430 ms, and later prop
  // changes such as a running countdown don't replay the entrance.
  useEffect(() => {
    progress.value = withDelay(150, withTiming(1, { duration: 280, easing: Easing.out(Easing.cubic) }));
  }, [progress]);
  // Scaled outside the animated style, so the worklet captures a plain number instead of calling
  // px on every frame.
  const rise = px(18);
  const rising = useAnimatedStyle(() => ({
    opacity: progress.value,
    transform: [{ translateY: rise * (1 - progress.value) }],
  }));
  const frame = { borderRadius: px(22), padding: px(14) };

  // Portrait. The panel is px(350) wide at most and leaves at least 24 unscaled points of the
  // screen's width free, so it can't touch both edges on a small phone.
  if (!layout) {
    return (
      <RoundEndLayer>
        <View style={styles.scrim} />
        <Animated.View
          accessibilityViewIsModal
          aria-modal
          style={[styles.card, frame, { width: Math.min(st.W - 24, px(350)) }, rising]}
        >
          <Header {...props} />
          <Table {...props} rowH={px(ROW_H)} />
          <Totals {...props} />
        </Animated.View>
      </RoundEndLayer>
    );
  }

  const width = Math.min(layout.maxW, px(PANEL_LAND_W));
  // Decided from the designed height and not by measuring, so the choice is already right on the
  // first render. If the panel doesn't fit, only the table scrolls, while the totals and the
  // button stay in view beside it. The scroll area gets maxH less px(30), because the frame's
  // padding alone uses px(14) above and px(14) below.
  const scrolls = px(PANEL_LAND_H) > layout.maxH;
  const table = <Table {...props} rowH={px(LANDSCAPE_ROW_H)} />;
  return (
    <RoundEndLayer style={{ paddingLeft: layout.left, paddingRight: layout.right }}>
      <View style={styles.scrim} />
      <Animated.View
        accessibilityViewIsModal
        aria-modal
        style={[styles.card, styles.sideBySide, frame, { width, maxHeight: layout.maxH, gap: px(16) }, rising]}
      >
        <View style={{ width: px(350) }}>
          {scrolls ? (
            <ScrollView showsVerticalScrollIndicator={false} style={{ maxHeight: layout.maxH - px(30) }}>
              {table}
            </ScrollView>
          ) : (
            table
          )}
        </View>
        <View style={styles.fill}>
          <Header {...props} />
          <Totals {...props} />
        </View>
      </Animated.View>
    </RoundEndLayer>
  );
});

const Header = ({ st: { px }, round }: PistiRoundEndProps) => (
  <View style={[styles.row, { marginBottom: px(6) }]}>
    <TableText size={px(13)} style={[styles.fill, styles.title]}>
      EL SONU SAYIMI
    </TableText>
    <TableText size={px(12)} style={styles.muted}>{`${round}. el`}</TableText>
  </View>
);

/**
 * The fields of a tally that get a row of their own. Because POINT_ROWS is a Record over this
 * type, a new field in PistiTally fails to compile until it has a row or is excluded here.
 */
type PointKey = Exclude<keyof PistiTally, 'cards' | 'total'>;

interface PointRow {
  label: string;
  /**
   * A function and not a finished element, so that Table can pass in its own scale and shrink the
   * icon together with the row.
   */
  icon(px: CardTableScale['px']): ReactNode;
  /** Which count is shown below the label, to explain the points. */
  counts?: 'cards' | 'aces' | 'jacks';
}

/**
 * The order of the keys is the order of the rows on screen, because Table walks them with
 * Object.keys. For aces and jacks the count and the points come from the same tally field, so a
 * count of 3 – 1 stands beside +3 and +1.
 */
const POINT_ROWS: Record<PointKey, PointRow> = {
  most: { label: 'En çok kart', icon: (px) => <TwoBacks px={px} />, counts: 'cards' },
  club2: { label: 'Sinek ikilisi', icon: (px) => <CardChip card={makeCard('C', '2')} width={px(22)} /> },
  diamond10: { label: 'Karo onlusu', icon: (px) => <CardChip card={makeCard('D', '10')} width={px(22)} /> },
  aces: { label: 'As', icon: (px) => <TwoAces px={px} />, counts: 'aces' },
  jacks: { label: 'Vale', icon: (px) => <CardChip card={makeCard('C', 'J')} width={px(22)} />, counts: 'jacks' },
  pisti: { label: 'Pişti', icon: (px) => <Star size={px(20)} color={GOLD} /> },
};

/**
 * Builds the heading, the optional row for leftover cards and one row per entry of POINT_ROWS.
 * Icons are scaled by rowH / ROW_H: at a scale of 1, a chip 22 wide stays 22 in portrait and
 * becomes 22 × 30 / 34, about 19.4, in landscape.
 */
function Table({ st: { px }, tally, mySeat, oppName, leftover, rowH }: PistiRoundEndProps & { rowH: number }) {
  // Icons shrink with the rows. Otherwise, the icons of short rows would touch each other.
  const iconPx = (u: number) => (u * rowH) / ROW_H;
  const mine = tally[mySeat];
  const theirs = tally[1 - mySeat];
  const row = { height: rowH, paddingHorizontal: px(8), gap: px(10) };
  // Has the same width as Value, so the names stand above their points. The leftover row also
  // renders an empty cell for the player who got nothing, which keeps the other cell in its own
  // column.
  const column = { width: px(64) };
  return (
    <View>
      <View style={[styles.row, { height: px(24), paddingHorizontal: px(8), gap: px(10) }]}>
        <View style={styles.fill} />
        <TableText size={px(12)} style={[styles.centred, styles.mint, column]}>
          Sen
        </TableText>
        <View style={column}>
          <TableText size={px(12)} adjustsFontSizeToFit minimumFontScale={0.7} style={styles.centred}>
            {oppName}
          </TableText>
        </View>
      </View>
      {leftover ? (
        <View style={[styles.row, styles.leftover, row, { borderRadius: px(10), marginBottom: px(4) }]}>
          <Svg width={px(22)} height={px(22)} viewBox="0 0 24 24">
            <Path
              d="M4 14V18A2 2 0 0 0 6 20H18A2 2 0 0 0 20 18V14M12 3V14M8 10L12 14L16 10"
              fill="none"
              stroke={MINT}
              strokeWidth={2.2}
              strokeLinecap="round"
              strokeLinejoin="round"
            />
          </Svg>
          <TableText size={px(12)} numberOfLines={1} adjustsFontSizeToFit style={styles.fill}>
            Son alan kalanları alır
          </TableText>
          {[mySeat, 1 - mySeat].map((seat) => (
            <TableText key={seat} size={px(12)} numberOfLines={1} style={[styles.centred, styles.mint, column]}>
              {leftover.seat === seat ? `+${leftover.count} kart` : ''}
            </TableText>
          ))}
        </View>
      ) : null}
      {(Object.keys(POINT_ROWS) as PointKey[]).map((key) => {
        const { label, icon, counts } = POINT_ROWS[key];
        const pair = counts && [mine[counts], theirs[counts]];
        // The card count is shown even at 0 – 0, but aces and jacks get the line only if somebody
        // took one. A row without counts has no pair, so this is undefined and nothing is drawn.
        const showsCounts = pair && (counts === 'cards' || pair[0] + pair[1] > 0);
        return (
          <View key={key} style={[styles.row, row]}>
            <View style={[styles.icon, { width: px(28) }]}>{icon(iconPx)}</View>
            <View style={styles.fill}>
              <TableText size={px(13)} numberOfLines={1}>
                {label}
              </TableText>
              {showsCounts ? (
                <TableText size={px(10)} numberOfLines={1} style={styles.muted}>
                  {pair.join(' – ')}
                </TableText>
              ) : null}
            </View>
            <Value px={px} points={mine[key]} />
            <Value px={px} points={theirs[key]} />
          </View>
        );
      })}
    </View>
  );
}

/**
 * Zero points become a faint dash instead of +0, so the rows that earned something stand out. The
 * outer width is fixed, so the column doesn't shift with the number of digits.
 */
const Value = ({ px, points }: { px: CardTableScale['px']; points: number }) => (
  <View style={[styles.icon, { width: px(64) }]}>
    {points > 0 ? (
      <View style={[styles.earned, { height: px(22), borderRadius: px(11), paddingHorizontal: px(9) }]}>
        <TableText size={px(13)} style={styles.mint}>{`+${points}`}</TableText>
      </View>
    ) : (
      <TableText size={px(13)} style={styles.faint}>
        –
      </TableText>
    )}
  </View>
);

/**
 * Both backs are positioned absolutely and add nothing to the layout, so the outer view needs a
 * size of its own. The tilted back comes first and the straight one is drawn over it.
 */
const TwoBacks = ({ px }: { px: CardTableScale['px'] }) => (
  <View style={{ width: px(26), height: px(30) }}>
    <CardBack
      width={px(20)}
      height={px(27)}
      style={[styles.piece, { left: px(6), top: px(3), transform: [{ rotate: '10deg' }] }]}
    />
    <CardBack width={px(20)} height={px(27)} style={[styles.piece, { left: px(1), top: px(1) }]} />
  </View>
);

/**
 * The second chip starts at 6 and is 22 wide, which gives the box its width of 28, the same as the
 * icon column in Table. The chips lean 8 degrees in opposite directions, and the hearts ace lies
 * on top.
 */
const TwoAces = ({ px }: { px: CardTableScale['px'] }) => (
  <View style={{ width: px(28), height: px(30) }}>
    <CardChip card={makeCard('S', 'A')} width={px(22)} rotate={-8} style={styles.piece} />
    <CardChip card={makeCard('H', 'A')} width={px(22)} rotate={8} style={[styles.piece, { left: px(6), top: px(1) }]} />
  </View>
);

/**
 * The spoken form leaves out the ellipsis, which is only meant for the eye.
 */
const WAITING = { text: 'Rakip bekleniyor…', spokenText: 'Rakip bekleniyor' };

/**
 * Mounted once in either layout, so the result is handed to useReadOut from a single place. Unlike
 * the rows above, a total of zero is written as +0.
 */
function Totals(props: PistiRoundEndProps) {
  const { st, tally, mySeat, oppName, scores, target } = props;
  const { px } = st;
  // Serves twice: as the label of the totals bar, and as the start of the read-out, which adds the
  // match score after it.
  const spokenText = `El puanı: Sen ${tally[mySeat].total}, ${oppName} ${tally[1 - mySeat].total}`;
  useReadOut(`${spokenText}. Maç: Sen ${scores.me}, ${oppName} ${scores.opp}`);
  const total = { width: px(64), height: px(32), borderRadius: px(16) };
  // In the line with the target, the no-break space keeps the suffix and the word after it
  // together when the text wraps.
  return (
    <>
      <View
        accessibilityLabel={spokenText}
        style={[styles.row, styles.total, { height: px(44), borderRadius: px(22), marginTop: px(8), padding: px(5) }]}
      >
        <TableText size={px(13)} style={[styles.fill, styles.totalText, { paddingLeft: px(10) }]}>
          EL PUANI
        </TableText>
        <LinearGradient colors={GREEN_RAMP} style={[styles.icon, total]}>
          <TableText size={px(17)} style={styles.digits}>{`+${tally[mySeat].total}`}</TableText>
        </LinearGradient>
        <View style={[styles.icon, styles.theirTotal, total, { marginLeft: px(6) }]}>
          <TableText size={px(17)} style={styles.digits}>{`+${tally[1 - mySeat].total}`}</TableText>
        </View>
      </View>
      <TableText size={px(13)} style={[styles.centred, { marginTop: px(10) }]}>
        {'Maç: '}
        <TableText style={styles.mint}>{`Sen ${scores.me}`}</TableText>
        {` – ${scores.opp} ${oppName}`}
        <TableText style={styles.muted}>{`  ·  ${target}'e\u00A0kadar`}</TableText>
      </TableText>
      <View style={{ marginTop: px(12) }}>
        <NextRound
          {...props}
          p={px}
          waiting={WAITING}
          ramp={GREEN_RAMP}
          dullRamp={['#335C4C', '#24463A']}
          ink="#FFE9A8"
        />
      </View>
    </>
  );
}

/**
 * Holds only what doesn't depend on the screen. Sizes that scale are added inline, because px is
 * known only while rendering.
 */
const styles = StyleSheet.create({
  // Extends to the bottom edge of the screen, past the space that the table keeps free for the navigation bar.
  scrim: { ...StyleSheet.absoluteFill, bottom: -80, backgroundColor: 'rgba(1, 22, 14, 0.68)' },
  card: {
    backgroundColor: '#0A3F2D',
    borderWidth: 1,
    borderColor: 'rgba(110, 231, 183, 0.28)',
    boxShadow: '0px 18px 40px rgba(0, 0, 0, 0.5)',
  },
  sideBySide: { flexDirection: 'row', alignItems: 'flex-start' },
  fill: { flex: 1 },
  row: { flexDirection: 'row', alignItems: 'center' },
  icon: { alignItems: 'center', justifyContent: 'center' },
  piece: { position: 'absolute' },
  title: { color: MINT, letterSpacing: 1 },
  centred: { textAlign: 'center' },
  mint: { color: MINT },
  muted: { color: 'rgba(209, 250, 229, 0.7)', fontWeight: '600' },
  faint: { color: 'rgba(209, 250, 229, 0.4)' },
  digits: { fontWeight: '900', fontVariant: ['tabular-nums'] },
  leftover: { backgroundColor: 'rgba(110, 231, 183, 0.1)' },
  earned: { alignItems: 'center', justifyContent: 'center', backgroundColor: 'rgba(110, 231, 183, 0.16)' },
  total: {
    backgroundColor: 'rgba(245, 197, 66, 0.12)',
    borderWidth: 1,
    borderColor: 'rgba(245, 197, 66, 0.55)',
    boxShadow: '0px 0px 14px rgba(245, 197, 66, 0.2)',
  },
  totalText: { color: '#FFE9A8', letterSpacing: 0.8 },
  theirTotal: { backgroundColor: 'rgba(255, 255, 255, 0.1)' },
});
