/*
 * Shows the result of a round as a modal card over a darkened table. The caller supplies finished
 * texts, points and flags; nothing is scored here. The rows serve twice, as visible lines and as
 * the sentence for screen readers. The card fades and grows in once after mounting, and its lower
 * part hands the choice of what comes next to `NextRound`. Sizes in the card are mostly multiplied
 * by `k`, so it scales as a whole with the given `width`.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withDelay, withTiming } from 'react-native-reanimated';
import { NextRound } from '../../table/match/NextRound';
import { RoundEndLayer } from '../../table/match/RoundEndLayer';
import { TableText } from '../../table/match/tableText';
import { Avatar } from '../../ui/Avatar';
import { useReadOut } from '../../ui/useReadOut';
import { LAYER, TV } from './pieces';

/**
 * One player's line. `key` must be unique among the rows. `sub` is the text under the name and is
 * also read out, so it should make sense when heard.
 */
export interface RoundEndRowData {
  key: string;
  name: string;
  uri?: string | null;
  gender?: string | null;
  sub: string;
  /** Points won in this round. */
  delta: number;
  /**
   * `me` highlights the player's own row. `mars` gives a row the red background and the stamp; it
   * belongs to the side that lost this way.
   */
  me: boolean;
  mars: boolean;
}

/**
 * `mars` here controls only the label in the title row and is independent of the flags in `rows`,
 * so the caller has to keep them consistent. `matchOver`, `secondsLeft`, `ready` and `onNext` are
 * passed on to `NextRound` unchanged.
 */
interface TavlaRoundEndProps {
  k: number;
  width: number;
  round: number;
  rows: readonly RoundEndRowData[];
  note: string;
  mars: boolean;
  matchOver: boolean;
  secondsLeft: number | null;
  /** Whether the player is ready for the next round. */
  ready: boolean;
  onNext: () => void;
}

/**
 * The spoken text leaves out the ellipsis. As a constant outside the component, it stays the same
 * object across renders.
 */
const WAITING = { text: 'Rakip bekleniyor…', spokenText: 'Rakip bekleniyor' };

/** Shows who has won a round, and the points for it. */
export function TavlaRoundEnd(props: TavlaRoundEndProps) {
  const { k, width, round, rows, note, mars, matchOver, secondsLeft, ready, onNext } = props;
  // Two rows become "name: sub. name: sub", in the order of `rows`.
  useReadOut(rows.map(({ name, sub }) => `${name}: ${sub}`).join('. '));
  const progress = useSharedValue(0);
  // `progress` is the same object on each render, so the countdown's updates don't restart the
  // entrance. It is complete after 120 + 280 = 400 ms.
  useEffect(() => {
    progress.value = withDelay(120, withTiming(1, { duration: 280, easing: Easing.out(Easing.cubic) }));
  }, [progress]);
  // The card is invisible during the delay and grows from 94% to full size. Halfway, the opacity
  // is 0.5 and the scale 0.97.
  const growing = useAnimatedStyle(() => ({
    opacity: progress.value,
    transform: [{ scale: 0.94 + 0.06 * progress.value }],
  }));
  // `NextRound` sizes itself through `p`, which applies the same factor `k` as the rest of the
  // card.
  return (
    <RoundEndLayer style={[styles.scrim, LAYER.modal]}>
      <Animated.View
        accessibilityViewIsModal
        aria-modal
        style={[styles.card, { width, borderRadius: 22 * k, padding: 14 * k, gap: 8 * k }, growing]}
      >
        <View style={[styles.row, styles.head, { minHeight: 24 * k }]}>
          <TableText
            size={13 * k}
            style={[styles.title, { letterSpacing: 0.8 * k }]}
          >{`EL SONU · ${round}. EL`}</TableText>
          {mars ? (
            <LinearGradient
              colors={['#FF8A7A', TV.coral]}
              style={{ borderRadius: 12 * k, paddingHorizontal: 10 * k, paddingVertical: 4 * k }}
            >
              <TableText size={11 * k}>MARS · 2 PUAN</TableText>
            </LinearGradient>
          ) : null}
        </View>
        <View style={{ gap: 8 * k }}>
          {rows.map((row) => (
            <Line key={row.key} k={k} row={row} />
          ))}
        </View>
        <View style={[styles.note, { borderRadius: 14 * k, paddingHorizontal: 12 * k, paddingVertical: 7 * k }]}>
          <TableText size={12 * k} style={styles.noteText}>
            {note}
          </TableText>
        </View>
        <NextRound
          p={(u) => u * k}
          waiting={WAITING}
          ramp={['#F59E0B', '#B45309']}
          dullRamp={['#7A5A3A', '#5E4428']}
          ink={TV.goldSoft}
          {...{ matchOver, secondsLeft, ready, onNext }}
        />
      </Animated.View>
    </RoundEndLayer>
  );
}

/**
 * The order of the styles matters. If the player's own row has `mars`, the red background replaces
 * the gold one, but the gold border remains, because `lostMars` sets no border. Points appear with
 * a plus sign only above 0; any other value shows as a grey 0.
 */
const Line = ({ k, row }: { k: number; row: RoundEndRowData }) => (
  <View
    style={[
      styles.row,
      styles.line,
      row.me && styles.mine,
      row.mars && styles.lostMars,
      { height: 46 * k, borderRadius: 14 * k, paddingHorizontal: 10 * k, gap: 10 * k },
    ]}
  >
    <Avatar uri={row.uri} gender={row.gender} size={28 * k} />
    <View style={styles.names}>
      <TableText size={13 * k} numberOfLines={1} style={row.me && styles.gold}>
        {row.name}
      </TableText>
      <TableText size={10.5 * k} numberOfLines={1} style={row.mars ? styles.marsSub : styles.sub}>
        {row.sub}
      </TableText>
    </View>
    {row.mars ? (
      <View style={[styles.stamp, { borderRadius: 6 * k, paddingHorizontal: 6 * k, paddingVertical: 2 * k }]}>
        <TableText size={11 * k} style={styles.stampText}>
          MARS!
        </TableText>
      </View>
    ) : null}
    <TableText size={20 * k} style={row.delta > 0 ? styles.won : styles.nothing}>
      {row.delta > 0 ? `+${row.delta}` : '0'}
    </TableText>
  </View>
);

/**
 * `line` has a transparent border so that `mine` can colour it without changing the row's inner
 * space. In `names`, `flex: 1` with `minWidth: 0` lets a long name be cut off instead of pushing
 * the stamp and the points out of the row.
 */
const styles = StyleSheet.create({
  scrim: { backgroundColor: 'rgba(16, 7, 1, 0.7)' },
  card: {
    borderWidth: 1,
    borderColor: 'rgba(252, 211, 77, 0.35)',
    backgroundColor: '#3A2110',
    boxShadow: '0px 18px 40px rgba(0, 0, 0, 0.55)',
  },
  row: { flexDirection: 'row', alignItems: 'center' },
  head: { justifyContent: 'space-between' },
  title: { color: TV.goldSoft },
  line: { borderWidth: 1, borderColor: 'transparent', backgroundColor: 'rgba(255, 247, 234, 0.06)' },
  mine: { borderColor: 'rgba(252, 211, 77, 0.5)', backgroundColor: 'rgba(252, 211, 77, 0.12)' },
  lostMars: { backgroundColor: 'rgba(232, 93, 76, 0.2)' },
  names: { flex: 1, minWidth: 0 },
  gold: { color: TV.gold },
  sub: { color: 'rgba(255, 247, 234, 0.7)', fontWeight: '600' },
  marsSub: { color: '#FFC9C2', fontWeight: '600' },
  stamp: { borderWidth: 2, borderColor: '#F87171', transform: [{ rotate: '-6deg' }] },
  stampText: { color: '#FCA5A5', fontWeight: '900' },
  won: { color: '#4ADE80', fontWeight: '900' },
  nothing: { color: 'rgba(255, 247, 234, 0.45)', fontWeight: '900' },
  note: { alignSelf: 'center', backgroundColor: 'rgba(252, 211, 77, 0.16)' },
  noteText: { color: TV.goldSoft, textAlign: 'center' },
});
