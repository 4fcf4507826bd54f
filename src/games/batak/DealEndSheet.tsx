/*
 * Draws the card that closes a deal: the contract, a row for each player or pair, a note on how
 * the contract was scored, and the control for going on. The texts come ready-made as props and
 * the measurements come from the layout. The countdown and the player's readiness are kept by the
 * caller, so the only state here is the progress of the entrance animation. The card reports the
 * wish to go on through `onNext`.
 */
import { memo, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import { GavelIcon } from '../../table/lobby/lobbyIcons';
import { NextRound } from '../../table/match/NextRound';
import { RoundEndLayer } from '../../table/match/RoundEndLayer';
import { briefName, SEAT_NAME_MAX } from '../../table/match/seatNames';
import { TableText } from '../../table/match/tableText';
import { Avatar } from '../../ui/Avatar';
import { useReadOut } from '../../ui/useReadOut';
import { SuitIcon } from '../cards/suits';
import type { DealEndLayout } from './geometry';
import { centredContentStyle, DIM_TEXT, GOLD, LOSS_COLOR, PALE_GOLD } from './look';
import type { FinishedDeal } from './rules/match';
import { type DealResultRowData, formatScoreDelta } from './tableTexts';

interface BatakDealEndProps {
  layout: DealEndLayout;
  /**
   * Supplies the round, the bid, the trump and whether the bid was made. The bidder's name is
   * passed separately.
   */
  summary: FinishedDeal;
  bidderName: string;
  rows: readonly DealResultRowData[];
  /** How the contract was scored. */
  note: string;
  /**
   * Number of deals in the match. The second deal of five is headed 2/5.
   */
  deals: number;
  matchOver: boolean;
  /**
   * Whole seconds, already rounded up by the caller, or null if there is no time to show.
   */
  secondsLeft: number | null;
  /** Whether the player is ready for the next deal. */
  ready: boolean;
  onNext: () => void;
}

/**
 * The drawn text ends in an ellipsis, while the spoken one is a plain phrase for screen readers.
 */
const WAITING = { text: 'Diğerleri bekleniyor…', spokenText: 'Diğer oyuncular bekleniyor' };

/** Shows what each player or pair scored in a deal. */
export const BatakDealEnd = memo(function BatakDealEnd(props: BatakDealEndProps) {
  const { layout, summary, bidderName, rows, note, deals, matchOver, secondsLeft, ready, onNext } = props;
  // `p` scales a design size to the current layout. Lengths that should grow with the card go
  // through it, whereas border widths stay fixed.
  const { p, width, cols, padL, padR } = layout;
  // Read out only the names and the points of this deal. The full rows could take so long that the next deal would
  // begin.
  useReadOut(rows.map(({ name, delta }) => `${name}: ${formatScoreDelta(delta)}`).join(', '));
  // Progress of the entrance, from 0 to 1. At 0 the card is fully transparent, so it is not
  // visible during the delay.
  const shown = useSharedValue(0);
  // The card waits 120 ms and then takes 280 ms, so it is fully there after 400 ms. The animation
  // is cancelled if the card goes away earlier.
  useEffect(() => {
    shown.value = withDelay(120, withTiming(1, { duration: 280, easing: Easing.out(Easing.cubic) }));
    return () => cancelAnimation(shown);
  }, [shown]);
  // The card grows slightly while it fades in: the scale is 0.94 at the start, 0.97 halfway and 1
  // at the end.
  const growing = useAnimatedStyle(() => ({ opacity: shown.value, transform: [{ scale: 0.94 + 0.06 * shown.value }] }));
  // Half of the space inside the card: the width less the padding on both sides (12 + 12), the two
  // borders of 1 and the gap of 8. With `p` leaving sizes unchanged and a width of 400, that is
  // (400 - 24 - 2 - 8) / 2 = 183, and 183 + 8 + 183 fills the inner 374 exactly. If the padding,
  // border or gap changes, this must change too, or the second row wraps onto a new line.
  const rowW = cols === 2 ? (width - p(24) - 2 - p(8)) / 2 : undefined;
  // The bid stands in a text of its own after the bidder's name. Only the name may shrink, so a
  // long name is cut short without hiding the bid or the trump. The card is marked as modal to
  // keep screen readers off the table behind it.
  return (
    <RoundEndLayer style={{ paddingLeft: padL, paddingRight: padR }}>
      <View style={styles.scrim} />
      <Animated.View
        accessibilityViewIsModal
        aria-modal
        style={[styles.card, { width, borderRadius: p(22), padding: p(12), gap: p(8) }, growing]}
      >
        <View style={[styles.row, styles.head, { gap: p(8) }]}>
          <TableText size={p(13)} style={styles.title}>{`EL SONU · ${summary.round}/${deals}`}</TableText>
          <View style={[styles.row, styles.contract, { height: p(24), borderRadius: p(12), paddingHorizontal: p(9) }]}>
            <GavelIcon size={p(12)} color={GOLD} />
            <TableText size={p(11.5)} numberOfLines={1} style={[styles.shrinks, { marginLeft: p(5) }]}>
              {'İhale: '}
              <TableText style={styles.gold}>{briefName(bidderName, SEAT_NAME_MAX)}</TableText>
            </TableText>
            <TableText size={p(11.5)} style={[styles.gold, { marginRight: p(5) }]}>{` ${summary.bid}`}</TableText>
            <View style={[styles.suit, { width: p(17), height: p(17), borderRadius: p(9) }]}>
              <SuitIcon suit={summary.trump} size={p(11)} />
            </View>
          </View>
        </View>
        <View style={[styles.rows, { gap: p(cols === 2 ? 8 : 6) }]}>
          {rows.map((row) => (
            <ResultRow key={row.key} p={p} row={row} width={rowW} />
          ))}
        </View>
        <View
          style={[
            summary.made ? styles.made : styles.failed,
            { borderRadius: p(14), paddingHorizontal: p(12), paddingVertical: p(7) },
          ]}
        >
          <TableText size={p(12)} style={[styles.centredText, summary.made ? styles.madeText : styles.failedText]}>
            {note}
          </TableText>
        </View>
        <NextRound
          p={p}
          waiting={WAITING}
          ramp={['#8B5CF6', '#6D28D9']}
          dullRamp={['#4C3A72', '#3A2A5C']}
          ink={PALE_GOLD}
          {...{ matchOver, secondsLeft, ready, onNext }}
        />
      </Animated.View>
    </RoundEndLayer>
  );
});

/** Longest name that fits beside the stamp, in characters. */
const MAX_STAMPED_NAME_LENGTH = 16;

interface ResultRowProps {
  p(u: number): number;
  row: DealResultRowData;
  /**
   * Left out when there is one column, in which case the row takes the full width.
   */
  width?: number;
}

/**
 * One line of the result. The style for a missed bid follows the style for the player's own row
 * and overrides its colours, so the player's own loss looks like a loss. First names replace the
 * name only beside the stamp: a name of 16 characters still fits, one of 17 is replaced. A change
 * of 0 points is coloured like a gain.
 */
const ResultRow = ({ p, row, width = undefined }: ResultRowProps) => (
  <View
    style={[
      styles.row,
      styles.line,
      row.me && styles.mine,
      row.batak && styles.lost,
      { width: width ?? '100%', height: p(46), borderRadius: p(14), paddingHorizontal: p(10), gap: p(9) },
    ]}
  >
    <Avatar uri={row.uri} gender={row.gender} size={p(30)} />
    <View style={styles.names}>
      <View style={[styles.row, { gap: p(6) }]}>
        <TableText size={p(13)} numberOfLines={1} adjustsFontSizeToFit style={[styles.shrinks, row.me && styles.pale]}>
          {row.batak && row.name.length > MAX_STAMPED_NAME_LENGTH ? row.firstNames : row.name}
        </TableText>
        {row.batak ? (
          <View style={[styles.stamp, { borderRadius: p(5), paddingHorizontal: p(4) }]}>
            <TableText size={p(9.5)} style={styles.stampText}>
              BATAK!
            </TableText>
          </View>
        ) : null}
      </View>
      <TableText size={p(10.5)} numberOfLines={1} adjustsFontSizeToFit style={row.batak ? styles.lostSub : styles.sub}>
        {row.sub}
      </TableText>
    </View>
    <TableText size={p(20)} style={[styles.digits, row.delta < 0 ? styles.minus : styles.plus]}>
      {formatScoreDelta(row.delta)}
    </TableText>
  </View>
);

/**
 * The scrim's `bottom` has to follow the spread, which would otherwise set it back to 0.
 * `tabular-nums` gives the digits equal widths, so the points line up between rows. The shadow of
 * negative points has no offset, which makes it a glow around the digits.
 */
const styles = StyleSheet.create({
  // Also covers the inset that the table leaves for the system's navigation bar.
  scrim: { ...StyleSheet.absoluteFill, bottom: -80, backgroundColor: 'rgba(10, 4, 24, 0.68)' },
  card: {
    backgroundColor: '#2A1457',
    borderWidth: 1,
    borderColor: 'rgba(196, 181, 253, 0.35)',
    boxShadow: '0px 18px 40px rgba(6, 2, 16, 0.6)',
  },
  row: { flexDirection: 'row', alignItems: 'center' },
  shrinks: { flexShrink: 1 },
  head: { justifyContent: 'space-between' },
  title: { letterSpacing: 0.8, color: '#DDD6FE' },
  contract: { flexShrink: 1, backgroundColor: 'rgba(10, 4, 24, 0.5)', borderWidth: 1, borderColor: GOLD },
  gold: { color: GOLD },
  pale: { color: PALE_GOLD },
  suit: { ...centredContentStyle, backgroundColor: '#FFFFFF' },
  rows: { flexDirection: 'row', flexWrap: 'wrap' },
  line: { backgroundColor: 'rgba(237, 233, 254, 0.08)', borderWidth: 1, borderColor: 'rgba(237, 233, 254, 0.1)' },
  mine: { backgroundColor: 'rgba(245, 197, 66, 0.14)', borderColor: 'rgba(245, 197, 66, 0.5)' },
  lost: { backgroundColor: 'rgba(239, 68, 68, 0.2)', borderColor: 'rgba(252, 165, 165, 0.5)' },
  names: { flex: 1 },
  sub: { color: DIM_TEXT, fontWeight: '600' },
  lostSub: { color: '#FECACA', fontWeight: '600' },
  stamp: { borderWidth: 1.5, borderColor: LOSS_COLOR, transform: [{ rotate: '-6deg' }] },
  stampText: { color: LOSS_COLOR, fontWeight: '900', letterSpacing: 0.4 },
  digits: { fontWeight: '900', fontVariant: ['tabular-nums'] },
  plus: { color: '#6EE7B7' },
  minus: {
    color: LOSS_COLOR,
    textShadowColor: 'rgba(239, 68, 68, 0.8)',
    textShadowOffset: { width: 0, height: 0 },
    textShadowRadius: 8,
  },
  centredText: { textAlign: 'center' },
  made: { backgroundColor: 'rgba(16, 185, 129, 0.2)' },
  madeText: { color: '#A7F3D0' },
  failed: { backgroundColor: '#FEE2E2' },
  failedText: { color: '#991B1B' },
});
